package moons;

import android.graphics.Bitmap;
import android.os.Handler;
import android.view.PixelCopy;
import android.view.Surface;
import com.corvane.android.sdk.zel.vi.QESurface;
import com.corvane.android.sdk.zel.vi.QESurfaceListenerBase;
import java.awt.image.BufferedImage;
import java.io.IOException;
import java.io.OutputStream;
import java.io.UncheckedIOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;
import java.util.function.Consumer;
import javax.imageio.IIOImage;
import javax.imageio.ImageIO;
import javax.imageio.ImageTypeSpecifier;
import javax.imageio.ImageWriter;
import javax.imageio.metadata.IIOMetadata;
import javax.imageio.metadata.IIOMetadataNode;
import javax.imageio.stream.ImageOutputStream;

/** Copies what the window shows, and writes it as stills and as one animated GIF. */
final class Recorder {
    private static final int FRAME_MILLIS = 40;

    private record Frame(Bitmap picture, long millis) {}

    private final Surface window;
    private final Path folder;
    private final Handler handler = new Handler();
    private final List<Frame> film = new ArrayList<>();
    private long lastCopy = now();

    Recorder(QESurface surface, Surface window, Path folder) {
        this.window = window;
        this.folder = folder;
        surface.setDrawFrameListener(new QESurfaceListenerBase() {
            @Override
            public void onFrameEnd() {
                long elapsed = now() - lastCopy;
                if (!film.isEmpty() && elapsed >= FRAME_MILLIS)
                    hold(Math.min(elapsed, 2 * FRAME_MILLIS), picture -> {});
            }
        });
    }

    /** The film shows the window's present picture for so long; nobody waits meanwhile. */
    void hold(long millis, Consumer<Bitmap> next) {
        lastCopy = now();
        Bitmap picture = Bitmap.createBitmap(Main.WIDTH, Main.HEIGHT, Bitmap.Config.ARGB_8888);
        PixelCopy.request(window, picture, result -> {
            if (result != PixelCopy.SUCCESS)
                throw new IllegalStateException("The window shows nothing");
            film.add(new Frame(picture, millis));
            next.accept(picture);
        }, handler);
    }

    void writeStill(Bitmap picture, String name) {
        try (OutputStream file = Files.newOutputStream(folder.resolve(name))) {
            if (!picture.compress(Bitmap.CompressFormat.PNG, 100, file))
                throw new IOException("Cannot write " + name);
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        }
    }

    void writeFilm(String name) throws IOException {
        ImageWriter writer = ImageIO.getImageWritersByFormatName("gif").next();
        try (OutputStream file = Files.newOutputStream(folder.resolve(name));
                ImageOutputStream stream = ImageIO.createImageOutputStream(file)) {
            writer.setOutput(stream);
            writer.prepareWriteSequence(null);
            for (Frame frame : film) {
                BufferedImage image = toImage(frame.picture);
                writer.writeToSequence(new IIOImage(image, null, describe(writer, image, frame)), null);
            }
            writer.endWriteSequence();
        }
    }

    private IIOMetadata describe(ImageWriter writer, BufferedImage image, Frame frame) throws IOException {
        IIOMetadata metadata = writer.getDefaultImageMetadata(new ImageTypeSpecifier(image), null);
        IIOMetadataNode root = new IIOMetadataNode(metadata.getNativeMetadataFormatName());
        addNode(root, "GraphicControlExtension", "delayTime", Long.toString(frame.millis / 10), "disposalMethod", "none",
                "userInputFlag", "FALSE", "transparentColorFlag", "FALSE", "transparentColorIndex", "0");
        if (frame == film.get(0)) // the format's way to say "repeat for ever"
            addNode(addNode(root, "ApplicationExtensions"), "ApplicationExtension",
                    "applicationID", "NETSCAPE", "authenticationCode", "2.0").setUserObject(new byte[] {1, 0, 0});
        metadata.setFromTree(root.getNodeName(), root);
        return metadata;
    }

    private static IIOMetadataNode addNode(IIOMetadataNode parent, String name, String... attributes) {
        IIOMetadataNode node = new IIOMetadataNode(name);
        for (int i = 0; i < attributes.length; i += 2)
            node.setAttribute(attributes[i], attributes[i + 1]);
        parent.appendChild(node);
        return node;
    }

    private static BufferedImage toImage(Bitmap picture) {
        BufferedImage image = new BufferedImage(picture.getWidth(), picture.getHeight(), BufferedImage.TYPE_INT_RGB);
        for (int y = 0; y < picture.getHeight(); y++)
            for (int x = 0; x < picture.getWidth(); x++)
                image.setRGB(x, y, picture.getPixel(x, y));
        return image;
    }

    private static long now() {
        return System.nanoTime() / 1_000_000;
    }
}
