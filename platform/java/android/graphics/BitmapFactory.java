package android.graphics;

import java.awt.image.BufferedImage;
import java.io.ByteArrayInputStream;
import java.io.IOException;
import java.io.InputStream;
import javax.imageio.ImageIO;

/** Decodes picture files, compiled nine-patches among them. What cannot be decoded gives null. */
public final class BitmapFactory {
    private BitmapFactory() {}

    public static Bitmap decodeStream(InputStream stream) {
        try {
            byte[] file = stream.readAllBytes();
            return decodeByteArray(file, 0, file.length);
        } catch (IOException unreadable) {
            return null;
        }
    }

    public static Bitmap decodeByteArray(byte[] data, int offset, int length) {
        BufferedImage decoded;
        try {
            decoded = ImageIO.read(new ByteArrayInputStream(data, offset, length));
        } catch (IOException corrupted) {
            return null;
        }
        if (decoded == null)
            return null;
        int width = decoded.getWidth();
        byte[] ninePatch = NinePatchChunk.findInPng(data, offset, length);
        Bitmap bitmap = Bitmap.create(width, decoded.getHeight(), Bitmap.Config.ARGB_8888, ninePatch);
        int[] row = new int[width];
        for (int y = 0; y < decoded.getHeight(); ++y) {
            decoded.getRGB(0, y, width, 1, row, 0, width);
            bitmap.image().setRGB(0, y, width, 1, row, 0, width);
        }
        return bitmap;
    }
}
