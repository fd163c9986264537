package testing;

import android.app.Application;
import android.os.Looper;
import android.view.Surface;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.vi.QEContext;
import com.corvane.android.sdk.zel.vi.QELayer;
import com.corvane.android.sdk.zel.vi.QESurface;
import com.corvane.android.sdk.zel.vi.QESurfaceChangesDrawnListenerBase;
import com.corvane.android.sdk.zel.vi.QESurfaceConfiguration;
import java.util.function.BooleanSupplier;

/**
 * A surface that draws into a window, made as an application makes it. The test's thread is the UI thread, and its
 * message loop turns only while the test waits. Pictures are rows of 0xAARRGGBB, the top one first.
 */
public final class Screen implements AutoCloseable {
    private static final long PATIENCE_NANOS = 60_000_000_000L;
    private static QEContext context;

    public final int width;
    public final int height;
    public final Surface window;
    public final QESurface surface;
    public final QELayer root;

    public Screen(int width, int height) {
        this(width, height, configuration(true));
    }

    public Screen(int width, int height, QESurfaceConfiguration configuration) {
        this.width = width;
        this.height = height;
        context();
        window = new Surface(width, height);
        surface = new QESurface(new QEVector2f(width, height), configuration);
        root = surface.getRoot();
        context.attachToNativeWindow(surface, window, configuration);
        surface.setSize(surface.getSize());
    }

    /** The one of this process; the first call starts the engine. */
    public static QEContext context() {
        startEngine();
        return context;
    }

    /** The same for tests that are written in C++. */
    public static void startEngine() {
        if (context == null) {
            context = new QEContext(new Application());
            showToLeakSanitizer(QEContext.getCPtr(context));
        }
    }

    /** Its frames wait for nothing. */
    public static QESurfaceConfiguration configuration(boolean renderThread) {
        QESurfaceConfiguration configuration = new QESurfaceConfiguration();
        configuration.mSeparateThreads = renderThread;
        configuration.mVSync = false;
        return configuration;
    }

    /** Turns the message loop until the condition holds. */
    public static void waitUntil(BooleanSupplier condition, String what) {
        long start = System.nanoTime();
        while (!condition.getAsBoolean()) {
            Check.that(System.nanoTime() - start < PATIENCE_NANOS, what);
            Looper.myLooper().runNext(1);
        }
    }

    /** Returns when all changes made so far are in the surface's window. */
    public static void waitUntilDrawn(QESurface surface) {
        boolean[] drawn = {false};
        surface.addChangesDrawnListener(new QESurfaceChangesDrawnListenerBase() {
            @Override
            public void onChangesDrawn() {
                drawn[0] = true;
            }
        });
        waitUntil(() -> drawn[0], "no frame");
    }

    /** The window with all changes made so far. */
    public int[] draw() {
        waitUntilDrawn(surface);
        return readWindow(window);
    }

    /** Channels may differ by the tolerance. Otherwise both pictures and their difference are written as files. */
    public void expect(int[] expected, int[] actual, int tolerance) {
        String difference = compare(width, expected, actual, tolerance);
        Check.that(difference == null, difference);
    }

    @Override
    public void close() {
        surface.delete();
        window.release();
    }

    /** The last frame that was swapped. */
    public static native int[] readWindow(Surface window);

    /** What the platform's log has got while the action ran, one line for each record. */
    public static native String logOf(Runnable action);

    private static native void showToLeakSanitizer(long address);

    private static native String compare(int width, int[] expected, int[] actual, int tolerance);
}
