package moons;

import android.os.Handler;
import com.corvane.android.sdk.zel.animation.QEAnimation;
import com.corvane.android.sdk.zel.animation.QEAnimationListenerBase;
import com.corvane.android.sdk.zel.animation.QEAnimationTimingFunction;
import com.corvane.android.sdk.zel.animation.QEAnimationTransaction;
import com.corvane.android.sdk.zel.animation.QETimingFunctionFactory;
import com.corvane.android.sdk.zel.vi.QESurface;
import com.corvane.android.sdk.zel.vi.QESurfaceChangesDrawnListenerBase;
import java.util.ArrayList;
import java.util.List;

/** Starts the application's animations, and knows when the last has ended. */
final class Motion {
    /**
     * Not every animation tells that it is over: one that another replaces before it has begun does not, nor one on a
     * layer that is hidden. It is waited for so much longer than it should take.
     */
    private static final int PATIENCE = 3000;

    private final Handler handler = new Handler();
    private final List<Runnable> waiting = new ArrayList<>();
    private int running;

    /** Implicit animations: each change is one setter with a new value, to which something on the surface glides. */
    void glide(int millis, Runnable... changes) {
        for (Runnable change : changes) {
            QEAnimationTransaction transaction = new QEAnimationTransaction();
            transaction.setDuration(millis);
            transaction.setTimingFunction(easing());
            transaction.setAnimationListener(new Run(millis));
            transaction.begin();
            change.run();
            transaction.end();
        }
    }

    /** Prepares an explicit animation, which the caller adds to a layer or a widget. */
    <A extends QEAnimation> A timed(int millis, A animation) {
        animation.setDuration(millis);
        animation.setTimingFunction(easing());
        animation.setAnimationListener(new Run(millis));
        return animation;
    }

    /** Runs the next thing when all changes so far are in the window. Until then the application is not at rest. */
    void whenDrawn(QESurface surface, Runnable next) {
        running++;
        surface.addChangesDrawnListener(new QESurfaceChangesDrawnListenerBase() {
            @Override
            public void onChangesDrawn() {
                next.run();
                finishOne();
            }
        });
    }

    boolean isAtRest() {
        return running == 0;
    }

    void whenAtRest(Runnable next) {
        waiting.add(next);
        wake();
    }

    private void finishOne() {
        running--;
        wake();
    }

    private void wake() {
        if (isAtRest()) {
            waiting.forEach(handler::post);
            waiting.clear();
        }
    }

    private static QEAnimationTimingFunction easing() {
        return QETimingFunctionFactory.createCubicBezierTimingFunction(0.4f, 0, 0.2f, 1);
    }

    /** One animation, from when it is made. If it is replaced or its widget removed, it is cancelled or discarded. */
    private final class Run extends QEAnimationListenerBase {
        private boolean over;

        Run(int millis) {
            running++;
            handler.postDelayed(this::end, millis + PATIENCE);
        }

        @Override
        public void onFinished(int id) {
            handler.post(this::end);
        }

        @Override
        public void onCancelled(int id) {
            onFinished(id);
        }

        @Override
        public void onDiscarded(int id) {
            onFinished(id);
        }

        private void end() {
            if (!over)
                finishOne();
            over = true;
        }
    }
}
