package moons;

import android.os.Handler;
import com.corvane.android.sdk.zel.animation.QEAnimation;
import com.corvane.android.sdk.zel.animation.QEAnimationListenerBase;
import com.corvane.android.sdk.zel.animation.QEAnimationTimingFunction;
import com.corvane.android.sdk.zel.animation.QEAnimationTransaction;
import com.corvane.android.sdk.zel.animation.QETimingFunctionFactory;

/** Starts the application's animations, and knows when the last has ended. */
final class Motion {
    private final Handler handler = new Handler();
    private int running;
    private Runnable waiting;

    /** An implicit animation: what the change sets glides to its new value. For one setter at a time. */
    void glide(int millis, Runnable change) {
        QEAnimationTransaction transaction = new QEAnimationTransaction();
        transaction.setDuration(millis);
        transaction.setTimingFunction(easing());
        transaction.setAnimationListener(watch());
        transaction.begin();
        change.run();
        transaction.end();
    }

    /** Prepares an explicit animation, which the caller adds to a layer or a widget. */
    <A extends QEAnimation> A timed(int millis, A animation) {
        animation.setDuration(millis);
        animation.setTimingFunction(easing());
        animation.setAnimationListener(watch());
        return animation;
    }

    void whenAtRest(Runnable next) {
        waiting = next;
        wake();
    }

    private void wake() {
        if (running == 0 && waiting != null) {
            handler.post(waiting);
            waiting = null;
        }
    }

    private static QEAnimationTimingFunction easing() {
        return QETimingFunctionFactory.createCubicBezierTimingFunction(0.4f, 0, 0.2f, 1);
    }

    private QEAnimationListenerBase watch() {
        running++;
        return new QEAnimationListenerBase() {
            @Override
            public void onFinished(int id) {
                handler.post(() -> { // from the render thread to the UI thread
                    running--;
                    wake();
                });
            }
        };
    }
}
