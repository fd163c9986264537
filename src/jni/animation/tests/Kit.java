import static testing.Check.fails;
import static testing.Check.that;

import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import java.util.*;

/** What the tests of the animation package share. */
final class Kit {
    private Kit() {}

    /** Writes down its events as words. */
    static class Listener extends QEAnimationListenerBase {
        final List<String> events = new ArrayList<>();
        final Set<Integer> ids = new HashSet<>();
        boolean ended;

        void hear(String event, int id) {
            events.add(event);
            ids.add(id);
            ended = !event.equals("started") && !event.equals("repeated");
        }

        @Override public void onStarted(int id) { hear("started", id); }
        @Override public void onRepeated(int id) { hear("repeated", id); }
        @Override public void onCancelled(int id) { hear("cancelled", id); }
        @Override public void onFinished(int id) { hear("finished", id); }
        @Override public void onDiscarded(int id) { hear("discarded", id); }
    }

    static class Square extends QEAnimationTimingFunction {
        @Override public float getInterpolationTime(float t) { return t * t; }
    }

    /** Knows only numbers, and gets half as far as the straight line. */
    static class Halfway extends QEAnimationValueInterpolatorHolder {
        @Override public float interpolateF(float t, float start, float end) { return start + (end - start) * t / 2; }
    }

    static QEFloatAnimation fade(int milliseconds) {
        QEFloatAnimation fade = QEAnimationFactory.createOpacityAnimation();
        fade.setStartValue(1);
        fade.setEndValue(0);
        fade.setDuration(milliseconds);
        return fade;
    }

    static QEVector3f vector(float x, float y, float z) {
        return new QEVector3f(x, y, z);
    }

    static float[] flat(QEFloatValue... values) {
        float[] all = new float[0];
        for (QEFloatValue value : values) {
            float[] data = value.getData();
            all = Arrays.copyOf(all, all.length + data.length);
            System.arraycopy(data, 0, all, all.length - data.length, data.length);
        }
        return all;
    }

    static void near(float[] actual, float... expected) {
        boolean same = actual.length == expected.length;
        for (int i = 0; same && i < expected.length; i++) {
            same = Math.abs(expected[i] - actual[i]) < 1e-4f;
        }
        that(same, "expected " + Arrays.toString(expected) + ", got " + Arrays.toString(actual));
    }

    static void each(Class<? extends Throwable> type, String message, Runnable... calls) {
        for (Runnable call : calls) {
            fails(type, message, call);
        }
    }

    static void onAnotherThread(Runnable action) throws Exception {
        java.util.concurrent.FutureTask<?> task = new java.util.concurrent.FutureTask<>(action, null);
        Thread thread = new Thread(task);
        thread.start();
        thread.join();
        task.get();
    }
}
