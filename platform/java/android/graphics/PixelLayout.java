package android.graphics;

import java.awt.Point;
import java.awt.color.ColorSpace;
import java.awt.image.BufferedImage;
import java.awt.image.DataBuffer;
import java.awt.image.DirectColorModel;
import java.awt.image.Raster;
import java.awt.image.SinglePixelPackedSampleModel;
import java.awt.image.WritableRaster;
import java.nio.ByteBuffer;

/** How the pixels of a bitmap lie in memory, and the view through which java.awt draws on them in place. */
enum PixelLayout {
    RGBA_8888(4, DataBuffer.TYPE_INT, 0xff, 0xff00, 0xff0000, 0xff000000),
    RGB_565(2, DataBuffer.TYPE_USHORT, 0xf800, 0x7e0, 0x1f, 0),
    RGBA_4444(2, DataBuffer.TYPE_USHORT, 0xf000, 0xf00, 0xf0, 0xf),
    A_8(1, DataBuffer.TYPE_BYTE, 0, 0, 0, 0xff);

    final int bytesPerPixel;
    private final int dataType;
    private final int[] masks;

    PixelLayout(int bytesPerPixel, int dataType, int... masks) {
        this.bytesPerPixel = bytesPerPixel;
        this.dataType = dataType;
        this.masks = masks;
    }

    BufferedImage createImage(ByteBuffer pixels, int width, int height, int rowBytes) {
        boolean hasAlpha = masks[3] != 0;
        int[] usedMasks = hasAlpha ? masks : new int[] {masks[0], masks[1], masks[2]};
        var samples =
            new SinglePixelPackedSampleModel(dataType, width, height, rowBytes / bytesPerPixel, usedMasks);
        WritableRaster raster = Raster.createWritableRaster(samples, new Pixels(dataType, bytesPerPixel, pixels), new Point());
        var colors = new DirectColorModel(ColorSpace.getInstance(ColorSpace.CS_sRGB), 8 * bytesPerPixel, masks[0],
            masks[1], masks[2], masks[3], hasAlpha, dataType);
        return new BufferedImage(colors, raster, hasAlpha, null);
    }

    private static final class Pixels extends DataBuffer {
        private final int bytesPerPixel;
        private final ByteBuffer bytes;

        Pixels(int dataType, int bytesPerPixel, ByteBuffer bytes) {
            super(dataType, bytes.capacity() / bytesPerPixel);
            this.bytesPerPixel = bytesPerPixel;
            this.bytes = bytes;
        }

        @Override
        public int getElem(int bank, int i) {
            return switch (bytesPerPixel) {
                case 4 -> bytes.getInt(4 * i);
                case 2 -> bytes.getShort(2 * i) & 0xffff;
                default -> bytes.get(i) & 0xff;
            };
        }

        @Override
        public void setElem(int bank, int i, int value) {
            switch (bytesPerPixel) {
                case 4 -> bytes.putInt(4 * i, value);
                case 2 -> bytes.putShort(2 * i, (short) value);
                default -> bytes.put(i, (byte) value);
            }
        }
    }
}
