package android.emoji;

import android.graphics.Bitmap;

/** The pictures of emoji that older platforms keep in a range of private-use code points. */
public final class EmojiFactory {
    private static volatile EmojiFactory available;

    private final int minimum;
    private final int maximum;

    private EmojiFactory(int minimum, int maximum) {
        this.minimum = minimum;
        this.maximum = maximum;
    }

    /** Null, unless a test has set a range. */
    public static EmojiFactory newAvailableInstance() {
        return available;
    }

    /** For tests; the platform has no such method. */
    public static void setAvailableRange(int minimum, int maximum) {
        available = new EmojiFactory(minimum, maximum);
    }

    public int getMinimumAndroidPua() {
        return minimum;
    }

    public int getMaximumAndroidPua() {
        return maximum;
    }

    /** There are no pictures here: a blank row, whose width tells the place in the range, from 1. */
    public Bitmap getBitmapFromAndroidPua(int codePoint) {
        return Bitmap.createBitmap(codePoint - minimum + 1, 1, Bitmap.Config.ARGB_8888);
    }
}
