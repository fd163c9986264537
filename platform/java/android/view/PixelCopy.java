package android.view;

import android.graphics.Bitmap;
import android.os.Handler;

/** Reads what a window shows. */
public final class PixelCopy {
    public static final int SUCCESS = 0;
    /** Nothing has been drawn into the window. */
    public static final int ERROR_SOURCE_NO_DATA = 3;

    public interface OnPixelCopyFinishedListener {
        void onPixelCopyFinished(int copyResult);
    }

    private PixelCopy() {}

    /** Copies the last frame, scaled to the bitmap's size, and tells the listener on the handler's thread. */
    public static void request(Surface source, Bitmap dest, OnPixelCopyFinishedListener listener, Handler handler) {
        if (!source.isValid())
            throw new IllegalArgumentException("Surface isn't valid, source.isValid() == false");
        if (dest.isRecycled())
            throw new IllegalArgumentException("Bitmap is recycled");
        int[] frame = source.readLastFrame();
        if (frame != null)
            copy(frame, dest);
        handler.post(() -> listener.onPixelCopyFinished(frame != null ? SUCCESS : ERROR_SOURCE_NO_DATA));
    }

    private static void copy(int[] frame, Bitmap dest) {
        int width = frame[0];
        int height = frame[1];
        int[] colors = new int[dest.getWidth()];
        for (int y = 0; y < dest.getHeight(); ++y) {
            int row = 2 + y * height / dest.getHeight() * width;
            for (int x = 0; x < colors.length; ++x)
                colors[x] = unpremultiplied(frame[row + x * width / colors.length]);
            dest.setPixels(colors, 0, colors.length, 0, y, colors.length, 1);
        }
    }

    private static int unpremultiplied(int color) {
        int alpha = color >>> 24;
        if (alpha == 0 || alpha == 255)
            return color;
        int result = alpha << 24;
        for (int shift = 0; shift < 24; shift += 8)
            result |= Math.min(255, (color >> shift & 255) * 255 / alpha) << shift;
        return result;
    }
}
