package android.graphics;

import java.awt.image.BufferedImage;
import java.io.IOException;
import java.io.OutputStream;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.nio.IntBuffer;
import javax.imageio.ImageIO;

/**
 * A picture whose pixels stand in one block of native memory: what Java draws and what native code writes between lock
 * and unlock is the same. Rows begin at multiples of 16 bytes, so most widths leave a gap after each row.
 */
public final class Bitmap {
    private static final int ROW_ALIGNMENT = 16;

    public enum Config {
        ALPHA_8(8, PixelLayout.A_8),
        RGB_565(4, PixelLayout.RGB_565),
        ARGB_4444(7, PixelLayout.RGBA_4444),
        ARGB_8888(1, PixelLayout.RGBA_8888);

        final int nativeFormat;
        final PixelLayout layout;

        Config(int nativeFormat, PixelLayout layout) {
            this.nativeFormat = nativeFormat;
            this.layout = layout;
        }
    }

    public enum CompressFormat { PNG }

    private final int width;
    private final int height;
    private final int rowBytes;
    private final int nativeFormat;
    private final Config config; // null for compressed blocks
    private final byte[] ninePatchChunk;
    private ByteBuffer pixels; // null once recycled and unlocked
    private BufferedImage image; // null once recycled, and for compressed blocks
    private int lockCount;
    private boolean recycled;

    private Bitmap(int width, int height, int rowBytes, int nativeFormat, Config config, byte[] ninePatchChunk) {
        this.width = width;
        this.height = height;
        this.rowBytes = rowBytes;
        this.nativeFormat = nativeFormat;
        this.config = config;
        this.ninePatchChunk = ninePatchChunk;
        pixels = ByteBuffer.allocateDirect(Math.multiplyExact(rowBytes, height)).order(ByteOrder.nativeOrder());
        if (config != null)
            image = config.layout.createImage(pixels, width, height, rowBytes);
    }

    public static Bitmap createBitmap(int width, int height, Config config) {
        return create(width, height, config, null);
    }

    static Bitmap create(int width, int height, Config config, byte[] ninePatchChunk) {
        if (width <= 0 || height <= 0)
            throw new IllegalArgumentException("width and height must be > 0");
        int packed = Math.multiplyExact(width, config.layout.bytesPerPixel);
        int rowBytes = Math.addExact(packed, ROW_ALIGNMENT - 1) / ROW_ALIGNMENT * ROW_ALIGNMENT;
        return new Bitmap(width, height, rowBytes, config.nativeFormat, config, ninePatchChunk);
    }

    /**
     * A bitmap that carries compressed blocks, as some devices' decoders make them; its format is then the OpenGL ES
     * code of the compression. Nothing can be drawn on it.
     */
    public static Bitmap createCompressed(int width, int height, int format, byte[] blocks) {
        int rowBytes = (blocks.length + height - 1) / height;
        Bitmap bitmap = new Bitmap(width, height, rowBytes, format, null, null);
        bitmap.pixels.put(0, blocks);
        return bitmap;
    }

    public int getWidth() {
        return width;
    }

    public int getHeight() {
        return height;
    }

    public int getRowBytes() {
        return rowBytes;
    }

    public Config getConfig() {
        return config;
    }

    /** The stretchable areas of a nine-patch, in the byte order of the machine, or null for a plain bitmap. */
    public byte[] getNinePatchChunk() {
        return ninePatchChunk == null ? null : ninePatchChunk.clone();
    }

    /** The colour 0xAARRGGBB of one pixel, not multiplied by its alpha. */
    public int getPixel(int x, int y) {
        return image().getRGB(x, y);
    }

    public void setPixel(int x, int y, int color) {
        image().setRGB(x, y, color);
    }

    /** The colours of a rectangle, whose rows lie a stride apart in the array. */
    public void getPixels(int[] colors, int offset, int stride, int x, int y, int width, int height) {
        BufferedImage source = image();
        IntBuffer words = wordsOf(x, y, width, height);
        for (int row = 0; row < height; ++row) {
            for (int column = 0; column < width; ++column) {
                int word = words == null ? 0 : words.get((y + row) * rowBytes / 4 + x + column);
                colors[offset + row * stride + column] =
                    isOpaque(word) ? swapRedAndBlue(word) : source.getRGB(x + column, y + row);
            }
        }
    }

    public void setPixels(int[] colors, int offset, int stride, int x, int y, int width, int height) {
        BufferedImage target = image();
        IntBuffer words = wordsOf(x, y, width, height);
        for (int row = 0; row < height; ++row) {
            for (int column = 0; column < width; ++column) {
                int color = colors[offset + row * stride + column];
                if (words != null && isOpaque(color))
                    words.put((y + row) * rowBytes / 4 + x + column, swapRedAndBlue(color));
                else
                    target.setRGB(x + column, y + row, color);
            }
        }
    }

    public void eraseColor(int color) {
        BufferedImage target = image();
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                target.setRGB(x, y, color);
    }

    /** Writes the picture as a file, and leaves the stream open; false if that failed. PNG has no use for the quality. */
    public boolean compress(CompressFormat format, int quality, OutputStream stream) {
        if (quality < 0 || quality > 100)
            throw new IllegalArgumentException("quality must be 0..100");
        BufferedImage plain = new BufferedImage(width, height, BufferedImage.TYPE_INT_ARGB);
        plain.setRGB(0, 0, width, height, image().getRGB(0, 0, width, height, null, 0, width), 0, width);
        try {
            return ImageIO.write(plain, format.name(), stream);
        } catch (IOException failure) {
            return false;
        }
    }

    public synchronized boolean isRecycled() {
        return recycled;
    }

    /** Gives up the pixels; native code that has them locked keeps them until it unlocks. */
    public synchronized void recycle() {
        recycled = true;
        image = null;
        if (lockCount == 0)
            pixels = null;
    }

    synchronized BufferedImage image() {
        if (image == null)
            throw new IllegalStateException(recycled ? "bitmap is recycled" : "bitmap holds compressed blocks");
        return image;
    }

    /** The pixels if each is one word, else null. The way through java.awt is too slow for a film. */
    private synchronized IntBuffer wordsOf(int x, int y, int columns, int rows) {
        if ((x | y | columns | rows) < 0 || columns > width - x || rows > height - y)
            throw new IllegalArgumentException("the rectangle must lie inside the bitmap");
        return config == Config.ARGB_8888 ? pixels.asIntBuffer() : null;
    }

    private static boolean isOpaque(int color) {
        return color >>> 24 == 255;
    }

    private static int swapRedAndBlue(int color) {
        return Integer.rotateRight(Integer.reverseBytes(color), 8);
    }

    // The rest is what libjnigraphics.so calls.

    private int[] describe() {
        return new int[] {width, height, rowBytes, nativeFormat};
    }

    private synchronized ByteBuffer lockPixels() {
        if (recycled)
            return null;
        ++lockCount;
        return pixels;
    }

    private synchronized boolean unlockPixels() {
        if (lockCount == 0)
            return false;
        if (--lockCount == 0 && recycled)
            pixels = null;
        return true;
    }
}
