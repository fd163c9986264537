package moons.playback;

import android.graphics.Bitmap;
import java.awt.image.BufferedImage;
import java.io.IOException;
import java.io.OutputStream;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.concurrent.CompletableFuture;
import javax.imageio.IIOImage;
import javax.imageio.ImageIO;
import javax.imageio.ImageTypeSpecifier;
import javax.imageio.ImageWriter;
import javax.imageio.metadata.IIOMetadata;
import javax.imageio.metadata.IIOMetadataNode;
import javax.imageio.stream.ImageOutputStream;

/** An animated GIF. Each frame holds only the pixels that are out of date, and spends all its colours on those. */
final class Film {
    private static final int TOLERANCE = 2; // of 255, in each channel
    private static final int MOST_FRAMES_IN_WORK = 60;

    private record Frame(CompletableFuture<BufferedImage> changes, long millis) {}

    private final List<Frame> frames = new ArrayList<>();
    private CompletableFuture<BufferedImage> work = CompletableFuture.completedFuture(null);
    /** What a player shows after the frames so far. */
    private int[] shown;

    /** Another thread makes the frames, one after the other; the caller waits only if that falls far behind. */
    void add(Bitmap picture, long millis) {
        if (frames.size() >= MOST_FRAMES_IN_WORK)
            frames.get(frames.size() - MOST_FRAMES_IN_WORK).changes.join();
        work = work.thenApplyAsync(previous -> changesTo(picture));
        frames.add(new Frame(work, millis));
    }

    void write(Path path, long endMillis) throws IOException {
        ImageWriter writer = ImageIO.getImageWritersByFormatName("gif").next();
        try (OutputStream file = Files.newOutputStream(path);
                ImageOutputStream stream = ImageIO.createImageOutputStream(file)) {
            writer.setOutput(stream);
            writer.prepareWriteSequence(null);
            for (int i = 0; i < frames.size(); i++) {
                BufferedImage image = frames.get(i).changes.join();
                long next = i + 1 < frames.size() ? frames.get(i + 1).millis : endMillis;
                IIOMetadata metadata = writer.getDefaultImageMetadata(new ImageTypeSpecifier(image), null);
                // Players stretch what is shorter than two hundredths of a second to ten.
                describe(metadata, Math.max(2, next / 10 - frames.get(i).millis / 10), i == 0);
                writer.writeToSequence(new IIOImage(image, null, metadata), null);
            }
            writer.endWriteSequence();
        }
    }

    private BufferedImage changesTo(Bitmap picture) {
        int width = picture.getWidth();
        int[] pixels = new int[width * picture.getHeight()];
        picture.getPixels(pixels, 0, width, 0, 0, width, picture.getHeight());
        if (shown == null)
            shown = new int[pixels.length];
        Arrays.setAll(pixels, i -> isNear(shown[i], pixels[i]) ? 0 : pixels[i]);
        BufferedImage changes = Palette.reduce(pixels, width);
        Arrays.setAll(shown, i -> pixels[i] == 0 ? shown[i] : changes.getRGB(i % width, i / width));
        return changes;
    }

    private static boolean isNear(int color, int other) {
        for (int shift = 0; shift < 32; shift += 8)
            if (Math.abs((color >> shift & 255) - (other >> shift & 255)) > TOLERANCE)
                return false;
        return true;
    }

    private static void describe(IIOMetadata metadata, long hundredths, boolean first) throws IOException {
        IIOMetadataNode root = new IIOMetadataNode(metadata.getNativeMetadataFormatName());
        addNode(root, "GraphicControlExtension", "delayTime", Long.toString(hundredths), "disposalMethod", "doNotDispose",
                "userInputFlag", "FALSE", "transparentColorFlag", "TRUE", "transparentColorIndex", "0");
        // Not interlaced, which packs better. The writer fills in the size.
        addNode(root, "ImageDescriptor", "imageLeftPosition", "0", "imageTopPosition", "0", "imageWidth", "1",
                "imageHeight", "1", "interlaceFlag", "FALSE");
        if (first) // the format's way to say "repeat for ever"
            addNode(addNode(root, "ApplicationExtensions"), "ApplicationExtension",
                    "applicationID", "NETSCAPE", "authenticationCode", "2.0").setUserObject(new byte[] {1, 0, 0});
        metadata.mergeTree(root.getNodeName(), root);
    }

    private static IIOMetadataNode addNode(IIOMetadataNode parent, String name, String... attributes) {
        IIOMetadataNode node = new IIOMetadataNode(name);
        for (int i = 0; i < attributes.length; i += 2)
            node.setAttribute(attributes[i], attributes[i + 1]);
        parent.appendChild(node);
        return node;
    }
}
