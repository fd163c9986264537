package android.view;

/** Where an application lets somebody draw: a window of a given size, read from native code. */
public class Surface {
    private static final int LONGEST_SIDE = 8192;

    private int width;
    private int height;
    private boolean released;

    /** The native window, which native code makes when it first asks for it, with one reference of ours. */
    private long window;

    /** Like setSize it refuses a size that no screen has. */
    public Surface(int width, int height) {
        checkSize(width, height);
        this.width = width;
        this.height = height;
    }

    public synchronized boolean isValid() {
        return !released;
    }

    public synchronized void setSize(int width, int height) {
        checkSize(width, height);
        this.width = width;
        this.height = height;
        if (window != 0) {
            resizeWindow(window, width, height);
        }
    }

    /** Whoever draws into the window keeps it until done; nobody gets it from this object any more. */
    public synchronized void release() {
        released = true;
        if (window != 0) {
            releaseWindow(window);
            window = 0;
        }
    }

    /** A dropped surface lets its window go, and so the last picture. */
    @Override
    @SuppressWarnings("deprecation")
    protected void finalize() {
        release();
    }

    /** The width and height of the last frame and then its premultiplied colours, or null if there is none. */
    synchronized int[] readLastFrame() {
        return window == 0 ? null : readWindow(window);
    }

    private static void checkSize(int width, int height) {
        if (Math.max(width, height) > LONGEST_SIDE) {
            throw new IllegalArgumentException("A window of " + width + " x " + height + " is too large");
        }
    }

    private static native int[] readWindow(long window);

    private static native void resizeWindow(long window, int width, int height);

    private static native void releaseWindow(long window);
}
