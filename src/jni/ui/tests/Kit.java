import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.*;
import com.corvane.android.sdk.zel.vi.*;
import com.corvane.android.sdk.zel.within.QEWithin;
import java.util.*;
import java.util.function.*;
import testing.Check;
import testing.Screen;

/** What the tests of widgets share. */
final class Kit {
    static final int RED = 0xFFFF0000;
    static final int GREEN = 0xFF00FF00;
    static final int BLUE = 0xFF0000FF;
    static final int WHITE = 0xFFFFFFFF;
    static final int RIGHT = 22;
    static final int LETTER = 30;
    static final QEVector2f SIZE = new QEVector2f(16, 8);
    static final Bitmap.Config ARGB = Bitmap.Config.ARGB_8888;

    private Kit() {}

    static class Renderer extends QESurfaceRendererBase {
        final java.util.concurrent.atomic.AtomicInteger frames = new java.util.concurrent.atomic.AtomicInteger();

        @Override public void onDraw(int texture) { frames.incrementAndGet(); }
        @Override public void onCreateTexture(int texture) {}
        @Override public void onDestroyTexture() {}
    }

    static <T extends QEWidget> T add(QEWidget parent, T child) {
        parent.addW(child);
        return child;
    }

    static <T extends QEWidget> T add(Screen screen, T child) {
        screen.surface.addW(child);
        return child;
    }

    static void focus(QEWidget widget) {
        widget.setFocusable(true);
        Check.that(widget.setFocus(), "no focus");
    }

    static boolean press(Screen screen, int code) {
        return screen.surface.onKeyEvent(new QEKeyEvent(code, QEKeyEvent.ACTION_DOWN));
    }

    static QEFloatAnimation fade(int milliseconds) {
        QEFloatAnimation fade = QEAnimationFactory.createOpacityAnimation();
        fade.setStartValue(1);
        fade.setEndValue(0.5f);
        fade.setDuration(milliseconds);
        return fade;
    }

    /** It throws with this text in its message. */
    static void refused(String text, Runnable action) {
        try {
            action.run();
        } catch (RuntimeException thrown) {
            Check.that(thrown.getMessage().contains(text), text + ", got " + thrown);
            return;
        }
        throw new AssertionError("not refused: " + text);
    }
}
