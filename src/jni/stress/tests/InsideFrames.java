import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.*;
import com.corvane.android.sdk.zel.vi.*;
import java.util.*;
import java.util.concurrent.*;
import java.util.concurrent.atomic.AtomicReference;
import java.util.function.*;
import testing.Check;
import testing.Screen;

/** Call-backs that run inside a frame, and there pull away what the frame stands on. */
final class InsideFrames {
    private final Screen screen;
    private final QEWidget widget = new QEWidget(new QEVector2f(8, 8));
    private final AtomicReference<Runnable> pending = new AtomicReference<>();
    private QELayer layer = new QELayerImage();
    private QEProxy callBack;

    private static final Map<String, Consumer<InsideFrames>> KINDS = Map.of(
            "generator", InsideFrames::installGenerator,
            "indicator", InsideFrames::installIndicator,
            "bone listener", InsideFrames::installBoneListener,
            "timing function", InsideFrames::installTimingFunction,
            "interpolator", InsideFrames::installInterpolator,
            "OpenGL renderer", InsideFrames::installRenderer,
            "video renderer", InsideFrames::installVideoRenderer);

    private InsideFrames(boolean renderThread, String kind) {
        screen = new Screen(8, 8, Screen.configuration(renderThread));
        KINDS.get(kind).accept(this);
        layer.setSize(8, 8);
        screen.root.addL(layer);
        screen.surface.addW(widget);
    }

    static void cannotStopOrReenterTheFrame() throws Exception {
        forEachKind((stage, renderThread) -> {
            QESurface surface = stage.screen.surface;
            QESurfaceConfiguration configuration = Screen.configuration(renderThread);
            List<Runnable> refused = new ArrayList<>(List.of(surface::destroy, surface::suspend, surface::resume, surface::makeScreenShot,
                    stage.layer::makeScreenShot, () -> surface.setSize(new QEVector2f(4, 4)), () -> surface.pauseAnimations(true),
                    () -> surface.resumeAnimations(true), () -> surface.setFpsIndicator(null),
                    () -> surface.traceRay(new QERay(), new QETraceRayListenerBase() {}),
                    () -> surface.asyncTraceRay(new QERay(), new QEAsyncPickListenerBase() {}),
                    () -> Screen.context().detachFromNativeWindow(surface),
                    () -> Screen.context().attachToNativeWindow(surface, stage.screen.window, configuration),
                    () -> Screen.context().attachToSurface(surface, surface, 8, 8, configuration)));
            if (renderThread) {
                refused.addAll(List.of(stage.screen.root::removeAllL, () -> stage.layer.setOpacity(0), () -> surface.removeW(0)));
            }
            Screen other = new Screen(8, 8, configuration);
            refused.add(other.surface::destroy);
            stage.runInside(() -> refused.forEach(call -> Check.that(refusalOf(call).contains("inside a frame"), "call " + refused.indexOf(call))));
            stage.screen.draw();
            other.close();
        });
    }

    static void mayDeleteTheirSurface() throws Exception {
        forEachKind((stage, renderThread) -> {
            stage.runInside(stage.screen.surface::delete);
            // A window takes no second surface, so the first has ended when this succeeds.
            QESurface next = new QESurface(new QEVector2f(8, 8), Screen.configuration(false));
            Screen.waitUntil(() -> refusalOf(() -> Screen.context().attachToNativeWindow(next, stage.screen.window, Screen.configuration(false))).isEmpty(),
                    "the surface's end");
            next.delete();
        });
    }

    static void mayDeleteThemselvesAndTheirLayer() throws Exception {
        forEachKind((stage, renderThread) -> {
            stage.runInside(() -> {
                List.of(stage.callBack, stage.layer, stage.widget).forEach(QEProxy::delete);
                if (!renderThread) {
                    stage.screen.root.removeL(0);
                    stage.screen.surface.removeW(0);
                }
            });
            stage.screen.draw();
        });
    }

    private static void forEachKind(BiConsumer<InsideFrames, Boolean> test) throws Exception {
        Watchdog.guard(watchdog -> {
            Screen.context();
            for (String kind : new TreeSet<>(KINDS.keySet())) {
                for (boolean renderThread : new boolean[] {true, false}) {
                    watchdog.note(kind + (renderThread ? " on the render thread" : " on the UI thread"));
                    InsideFrames stage = new InsideFrames(renderThread, kind);
                    test.accept(stage, renderThread);
                    stage.screen.close();
                    stage.callBack.delete(); // an animation that never ends would keep it, and it all the rest
                }
            }
        });
    }

    /** Empty when there is none. */
    private static String refusalOf(Runnable call) {
        try {
            call.run();
            return "";
        } catch (RuntimeException refusal) {
            return refusal.getMessage();
        }
    }

    /** Has the call-back's first call run it, and throws what it threw. */
    private void runInside(Runnable action) {
        FutureTask<?> task = new FutureTask<>(action, null);
        pending.set(task);
        Screen.waitUntil(task::isDone, "the call-back");
        try {
            task.get();
        } catch (InterruptedException | ExecutionException failure) {
            throw new AssertionError(failure);
        }
    }

    private <T> T called(T answer) {
        Optional.ofNullable(pending.getAndSet(null)).ifPresent(Runnable::run);
        return answer;
    }

    private <T extends QEProxy> T remember(T installed) {
        callBack = installed;
        return installed;
    }

    private void installGenerator() {
        layer.setGeometryGenerator(remember(new QEGeometryGenerator() {
            @Override
            public QEGeometry generate(float param, QEGeometry current, float height, float width) {
                return called(current);
            }
        }));
        QEFloatAnimation change = QEAnimationFactory.createGeometryAnimation();
        change.setEndValue(1000);
        change.setDuration(1_000_000);
        layer.addAnimation(change);
    }

    private void installIndicator() {
        screen.surface.setFpsIndicator(remember(new QEFpsIndicator(new RectF(0, 0, 4, 4), 1) {
            @Override
            public void onDraw(Bitmap bitmap) {
                called(null);
            }
        }));
        layer.addAnimation(Storm.fade(1_000_000, 0));
    }

    private void installBoneListener() {
        QELayerSkeleton skeleton = new QELayerSkeleton();
        skeleton.setSkeleton(new QEBone(0, "hip"));
        skeleton.addAnimation(Storm.walk(1_000_000));
        skeleton.setBoneParamsChangeListener(remember(new QEBoneParamsChangeListener() {
            @Override
            public void onBoneParamsChanged(QEBone root) {
                called(null);
            }
        }));
        layer = skeleton;
    }

    private void installTimingFunction() {
        QEFloatAnimation fade = Storm.fade(1_000_000, 0);
        fade.setTimingFunction(remember(new QEAnimationTimingFunction() {
            @Override
            public float getInterpolationTime(float time) {
                return called(time);
            }
        }));
        layer.addAnimation(fade);
    }

    private void installInterpolator() {
        QEFloatAnimation fade = Storm.fade(1_000_000, 0);
        fade.setValueInterpolator(remember(new QEAnimationValueInterpolatorHolder() {
            @Override
            public float interpolateF(float time, float from, float to) {
                return called(from);
            }
        }));
        layer.addAnimation(fade);
    }

    private void installRenderer() {
        layer = new QELayerOGL(remember(new QERenderInterface() {
            @Override
            public boolean needRedraw() {
                return true;
            }

            @Override
            public void draw() {
                called(null);
            }
        }));
        layer.addAnimation(Storm.fade(1_000_000, 0));
    }

    private void installVideoRenderer() {
        widget.addW(new QEWidgetSurface(new QEVector2f(8, 8), remember(new QESurfaceRendererBase() {
            @Override
            public void onCreateTexture(int texture) {}

            @Override
            public void onDraw(int texture) {
                called(null);
            }

            @Override
            public void onDestroyTexture() {}
        })));
    }
}
