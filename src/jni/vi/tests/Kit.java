import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.inside.QEInside;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.util.*;
import testing.Check;
import testing.Screen;

/** What the tests of surfaces and layers share. */
final class Kit {
    static final int RED = 0xFFFF0000;
    static final int GREEN = 0xFF00FF00;
    static final int BLUE = 0xFF0000FF;
    static final boolean[] BOTH_CONTROLLERS = {true, false};

    private Kit() {}

    static QELayerImage addRectangle(QELayer parent, float x, float y, float width, float height, int color) {
        QELayerImage layer = new QELayerImage();
        layer.setPosition(x, y);
        layer.setSize(width, height);
        layer.setColor(color);
        parent.addL(layer);
        return layer;
    }

    /** Into the scene, through a pixel of the window. */
    static QERay rayAt(float x, float y) {
        return new QERay(new QEVector3f(x, y, -100), new QEVector3f(0, 0, 1));
    }

    static QEFloatAnimation fade(int milliseconds) {
        QEFloatAnimation fade = QEAnimationFactory.createOpacityAnimation();
        fade.setStartValue(1);
        fade.setEndValue(0.5f);
        fade.setDuration(milliseconds);
        return fade;
    }

    static int[] pixelsOf(Bitmap bitmap) {
        int[] pixels = new int[bitmap.getWidth() * bitmap.getHeight()];
        Arrays.setAll(pixels, i -> bitmap.getPixel(i % bitmap.getWidth(), i / bitmap.getWidth()));
        return pixels;
    }

    static Bitmap bitmap(int width, int height) {
        return Bitmap.createBitmap(width, height, Bitmap.Config.ARGB_8888);
    }

    /** The engine's refusal, whose text ends so. */
    static void refused(String text, Runnable action) {
        try {
            action.run();
        } catch (RuntimeException thrown) {
            String message = thrown.getMessage();
            Check.that(message.startsWith("ZEL Exception: ") && message.contains(text), text + ", got " + thrown);
            return;
        }
        throw new AssertionError("not refused: " + text);
    }

    static void near(float[] expected, float... actual) {
        for (int i = 0; i < expected.length; i++) {
            Check.that(Math.abs(expected[i] - actual[i]) < 1e-3f, Arrays.toString(expected) + Arrays.toString(actual));
        }
    }

    /** Waits for it, and throws what it threw. */
    static void onAnotherThread(Runnable action) {
        java.util.concurrent.FutureTask<?> task = new java.util.concurrent.FutureTask<>(action, null);
        Thread thread = new Thread(task);
        thread.start();
        try {
            thread.join();
            task.get();
        } catch (InterruptedException | java.util.concurrent.ExecutionException failure) {
            throw new AssertionError(failure);
        }
    }
}
