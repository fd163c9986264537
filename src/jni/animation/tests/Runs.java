import static com.corvane.android.sdk.zel.animation.QEAnimationFactory.*;
import static testing.Check.equal;
import static testing.Check.that;

import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.lang.ref.WeakReference;
import java.util.*;
import java.util.concurrent.*;
import java.util.concurrent.atomic.AtomicInteger;
import java.util.function.Consumer;
import testing.Check;
import testing.Screen;

/** Animations that were made in Java, on a real surface. */
final class Runs {
    private static final int RED = 0xFFFF0000;
    private static final int HOUR = 3_600_000;

    private Runs() {}

    /** Keeps the last value that it was shown, with the name of the method. */
    private static class Receiver extends QEVisualValueReceiver {
        String kind;
        float[] value;

        void take(String name, float... components) {
            kind = name;
            value = components;
        }

        @Override public void onPosition(QEVector3f v) { take("position", v.getData()); }
        @Override public void onPositionPivot(QEVector3f v) { take("positionPivot", v.getData()); }
        @Override public void onRotation(QEQuaternion v) { take("rotation", v.getData()); }
        @Override public void onRotationPivot(QEVector3f v) { take("rotationPivot", v.getData()); }
        @Override public void onScale(QEVector3f v) { take("scale", v.getData()); }
        @Override public void onScalePivot(QEVector3f v) { take("scalePivot", v.getData()); }
        @Override public void onSize(QEVector2f v) { take("size", v.getData()); }
        @Override public void onOpacity(float v) { take("opacity", v); }
        @Override public void onSpriteRect(QEVector4f v) { take("sprite", v.getData()); }
        @Override public void onContentRect(QEVector4f v) { take("contentRect", v.getData()); }
        @Override public void onContentRectScale(QEVector2f v) { take("contentRectScale", v.getData()); }
        @Override public void onGeometryGeneratorParam(float v) { take("geometry", v); }
        @Override public void onCustomProperty(String name, float v) { take(name, v); }
        @Override public void onCustomProperty(String name, QEVector2f v) { take(name, v.getData()); }
        @Override public void onCustomProperty(String name, QEVector3f v) { take(name, v.getData()); }
        @Override public void onCustomProperty(String name, QEVector4f v) { take(name, v.getData()); }
        @Override public void onCustomProperty(String name, QEVector3f[] v) { take(name, Kit.flat(v)); }
        @Override public void onCustomProperty(String name, QEQuaternion[] v) { take(name, Kit.flat(v)); }
    }

    /** Asks for the value at each event. */
    private static class Watcher extends Kit.Listener {
        final Receiver last = new Receiver();
        final List<float[]> values = new ArrayList<>();

        @Override
        void hear(String event, int id) {
            getCurrentValue(last);
            values.add(last.value);
            super.hear(event, id);
        }
    }

    private static QELayerImage addSquare(Screen screen) {
        QELayerImage layer = new QELayerImage();
        layer.setSize(4, 4);
        layer.setColor(RED);
        screen.root.addL(layer);
        return layer;
    }

    private static Watcher run(QELayer layer, QEAnimation animation) {
        Watcher watcher = new Watcher();
        animation.setAnimationListener(watcher);
        int id = layer.addAnimation(animation);
        Screen.waitUntil(() -> watcher.ended, "no end");
        equal(Set.of(id), watcher.ids);
        return watcher;
    }

    private static void expectSquareAt(Screen screen, int left) {
        int[] picture = screen.draw();
        for (int x = 0; x < screen.width; x++) {
            equal(x >= left && x < left + 4, picture[screen.width + x] == RED);
        }
    }

    static void followAFunctionAndAnInterpolatorOfJava() {
        for (boolean renderThread : new boolean[] {true, false}) {
            try (Screen screen = new Screen(32, 4, Screen.configuration(renderThread))) {
                Deque<Float> times = new ConcurrentLinkedDeque<>();
                Queue<float[]> steps = new ConcurrentLinkedQueue<>(); // the time, the fraction, the value
                QEVector3fAnimation move = createPositionAnimation();
                move.setStartValue(Kit.vector(4, 0, 0));
                move.setEndValue(Kit.vector(44, 0, 0));
                move.setDuration(100);
                move.setRepeatCount(3);
                move.setTimingFunction(new Kit.Square() {
                    @Override
                    public float getInterpolationTime(float t) {
                        times.add(t);
                        return super.getInterpolationTime(t);
                    }
                });
                move.setValueInterpolator(new QEAnimationValueInterpolatorHolder() {
                    @Override
                    public QEVector3f interpolate3F(float t, float x0, float y0, float z0, float x1, float y1, float z1) {
                        float x = x0 + (x1 - x0) * t / 2;
                        steps.add(new float[] {times.getLast(), t, x});
                        return Kit.vector(x, y0, z0);
                    }
                });

                Watcher watcher = run(addSquare(screen), move);
                equal(List.of("started", "repeated", "repeated", "finished"), watcher.events);
                for (float[] step : steps) {
                    Kit.near(step, step[0], step[0] * step[0], 4 + 20 * step[0] * step[0]);
                }
                Kit.near(watcher.values.remove(0), 4, 0, 0); // the start is told before the first step
                for (float[] value : watcher.values) {
                    that(steps.stream().anyMatch(step -> step[2] == value[0]), "never computed: " + value[0]);
                }
                Kit.near(watcher.last.value, 24, 0, 0);
                expectSquareAt(screen, 24);
            }
        }
    }

    private static <T extends QEAnimation> void ends(QELayer layer, T animation, Consumer<T> setUp, String kind,
            float... value) {
        setUp.accept(animation);
        animation.setDuration(1);
        Watcher watcher = run(layer, animation);
        equal(kind, watcher.last.kind);
        Kit.near(watcher.last.value, value);
    }

    static void ofEachPropertyReachTheirOwnReceiverMethod() {
        try (Screen screen = new Screen(8, 8)) {
            QELayerImage layer = addSquare(screen);
            layer.setProperty("one", new QEFloatProperty());
            layer.setProperty("two", new QEVectorfProperty(2));
            layer.setProperty("three", new QEVectorfProperty(3));
            layer.setProperty("four", new QEVectorfProperty(4));
            layer.setProperty("points", new QEVectorfArrayProperty(new float[] {0, 0, 0}, 3));
            layer.setProperty("turns", new QEQuaternionArrayProperty(new QEQuaternion[] {new QEQuaternion()}));
            QEQuaternion turn = new QEQuaternion(0, 0, 0.6f, 0.8f);
            Consumer<QEFloatAnimation> one = a -> a.setEndValue(0.5f);
            Consumer<QEVector2fAnimation> two = a -> a.setEndValue(new QEVector2f(1, 2));
            Consumer<QEVector3fAnimation> three = a -> a.setEndValue(Kit.vector(1, 2, 3));
            Consumer<QEVector4fAnimation> four = a -> a.setEndValue(new QEVector4f(1, 2, 3, 4));

            ends(layer, createPositionAnimation(), three, "position", 1, 2, 3);
            ends(layer, createPositionPivotAnimation(), three, "positionPivot", 1, 2, 3);
            ends(layer, createRotationAnimation(), a -> a.setEndValue(turn), "rotation", turn.getData());
            ends(layer, createRotationPivotAnimation(), three, "rotationPivot", 1, 2, 3);
            ends(layer, createScaleAnimation(), three, "scale", 1, 2, 3);
            ends(layer, createScalePivotAnimation(), three, "scalePivot", 1, 2, 3);
            ends(layer, createSizeAnimation(), two, "size", 1, 2);
            ends(layer, createOpacityAnimation(), one, "opacity", 0.5f);
            ends(layer, createGeometryAnimation(), one, "geometry", 0.5f);
            ends(layer, createContentRectAnimation(), four, "contentRect", 1, 2, 3, 4);
            ends(layer, createContentRectScaleAnimation(), two, "contentRectScale", 1, 2);
            ends(layer, createCustomFloatAnimation("one"), one, "one", 0.5f);
            ends(layer, createCustomVector2fAnimation("two"), two, "two", 1, 2);
            ends(layer, createCustomVector3fAnimation("three"), three, "three", 1, 2, 3);
            ends(layer, createCustomVector4fAnimation("four"), four, "four", 1, 2, 3, 4);
            ends(layer, createCustomVector3fArrayAnimation("points"),
                    a -> a.setEndValue(new QEVector3f[] {Kit.vector(1, 2, 3)}), "points", 1, 2, 3);
            ends(layer, createCustomQuaternionArrayAnimation("turns"),
                    a -> a.setEndValue(new QEQuaternion[] {turn}), "turns", turn.getData());
            ends(layer, createSpriteAnimation(), a -> {
                a.setSourceSize(256, 128);
                a.setFrameSize(64, 64);
                a.addKeyFrame(5, 1);
            }, "sprite", 0.25f, 0.5f, 0.5f, 1);
        }
    }

    static void startAndEndInEveryWay() {
        try (Screen screen = new Screen(32, 4)) {
            QELayerImage layer = addSquare(screen);
            screen.draw();

            Kit.Listener implicit = new Kit.Listener();
            QEAnimationTransaction transaction = new QEAnimationTransaction();
            transaction.setDuration(10);
            transaction.setSynchronizedStartEnabled(true);
            transaction.setAnimationListener(implicit);
            transaction.begin();
            layer.setPosition(8, 0);
            transaction.end();
            Screen.waitUntil(() -> implicit.ended, "a synchronised start was never released");
            equal("finished", implicit.events.get(implicit.events.size() - 1));
            equal(Set.of(transaction.getCurrentAnimationId()), implicit.ids);

            Kit.Listener early = new Kit.Listener();
            QEAnimation entrance = Kit.fade(10);
            entrance.setSynchronizedStartEnabled(true);
            entrance.setAnimationListener(early);
            QELayer newcomer = new QELayer();
            newcomer.addAnimation(entrance);
            screen.root.addL(newcomer);
            Screen.waitUntil(() -> early.ended, "one that came before the layer's parent was never released");

            QETransitionAnimation transition = createTransitionAnimation(QETransitionAnimation.TYPE_WIPE, 1);
            transition.setDuration(20);
            transition.overrideSourceTexture(null);
            for (int round = 0; round < 2; round++) {
                List<String> events = run(layer, transition).events;
                equal(List.of("started", "finished"), List.of(events.get(0), events.get(events.size() - 1)));
            }
            expectSquareAt(screen, 8);

            Kit.Listener stopped = new Kit.Listener();
            QEAnimation fade = Kit.fade(HOUR);
            fade.setAnimationListener(stopped);
            layer.removeAnimation(layer.addAnimation(fade));
            Screen.waitUntil(() -> stopped.ended, "not discarded");
            int id = layer.addAnimation(fade);
            Screen.waitUntil(() -> !stopped.ended, "not started");
            layer.removeAnimation(id);
            Screen.waitUntil(() -> stopped.ended, "not cancelled");
            equal(List.of("discarded", "started", "cancelled"), stopped.events);
        }
    }

    private static List<WeakReference<Object>> startWithCallbacksOfItsOwn(QELayer layer, AtomicInteger cancellations) {
        QEAnimation fade = Kit.fade(HOUR);
        fade.setTimingFunction(new Kit.Square());
        fade.setValueInterpolator(new Kit.Halfway());
        fade.setAnimationListener(new QEAnimationListenerBase() {
            @Override
            public void onCancelled(int id) {
                cancellations.incrementAndGet();
            }
        });
        layer.addAnimation(fade);
        return List.of(new WeakReference<>(fade.getTimingFunction()), new WeakReference<>(fade.getValueInterpolator()),
                new WeakReference<>(fade.getAnimationListener()));
    }

    static void keepTheirCallbacksAliveExactlyAsLong() throws Exception {
        try (Screen screen = new Screen(8, 8)) {
            QELayerImage layer = addSquare(screen);
            AtomicInteger cancellations = new AtomicInteger();
            List<WeakReference<Object>> callbacks = startWithCallbacksOfItsOwn(layer, cancellations);
            screen.draw();
            for (int round = 0; round < 10; round++) {
                Check.collectGarbage();
            }
            that(callbacks.stream().noneMatch(callback -> callback.refersTo(null)), "collected too early");
            layer.removeAllAnimations();
            Screen.waitUntil(() -> cancellations.get() == 1, "the listener was silenced");
            Check.eventually(() -> callbacks.stream().allMatch(callback -> callback.refersTo(null)), "kept for ever");
        }

        // A thread's defaults let go when the thread ends.
        List<WeakReference<Object>> defaults = new ArrayList<>();
        Kit.onAnotherThread(() -> {
            QEAnimationTransaction.setDefaultTimingFunction(new Kit.Square());
            Check.collectGarbage();
            defaults.add(new WeakReference<>(Objects.requireNonNull(QEAnimationTransaction.getDefaultTimingFunction())));
        });
        Check.eventually(() -> defaults.get(0).refersTo(null), "kept beyond its thread");
    }

    static void goOnWhenTheirCallbacksAreDeleted() {
        try (Screen screen = new Screen(8, 8)) {
            QELayerImage layer = addSquare(screen);
            for (int round = 0; round < 20; round++) {
                AtomicInteger calls = new AtomicInteger();
                QEAnimation fade = Kit.fade(HOUR);
                fade.setValueInterpolator(new Kit.Halfway());
                fade.setTimingFunction(new Kit.Square() {
                    @Override
                    public float getInterpolationTime(float t) {
                        calls.incrementAndGet();
                        java.util.concurrent.locks.LockSupport.parkNanos(2_000_000); // is deleted meanwhile
                        return t;
                    }
                });
                Kit.Listener listener = new Kit.Listener() {
                    @Override
                    void hear(String event, int id) {
                        super.hear(event, id);
                        Runnable deleteListener = this::delete;
                        getCurrentValue(new QEVisualValueReceiver() {
                            @Override
                            public void onOther() {
                                delete();
                                deleteListener.run();
                            }
                        });
                    }
                };
                fade.setAnimationListener(listener);
                int id = layer.addAnimation(fade);
                Screen.waitUntil(() -> calls.get() > 0 && !listener.events.isEmpty(), "not started");

                fade.getTimingFunction().delete();
                fade.getValueInterpolator().delete();
                int callsBefore = calls.get();
                screen.draw();
                layer.removeAnimation(id);
                screen.draw();
                equal(callsBefore, calls.get());
                equal(List.of("started"), listener.events);
                equal(new Object[3],
                        new Object[] {fade.getTimingFunction(), fade.getValueInterpolator(), fade.getAnimationListener()});
            }
        }
    }
}
