import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.lang.ref.WeakReference;
import java.util.*;
import java.util.concurrent.atomic.*;
import java.util.function.*;
import testing.Check;
import testing.Screen;

/** What canvas, skeleton and OpenGL layers call: a redraw listener, a bone listener and a renderer. */
final class LayerCallbacks {
    private enum Kind {
        CANVAS, SKELETON, OPEN_GL;

        /** It tells of each of its calls. */
        QEProxy makeListener(Consumer<QEProxy> called) {
            return switch (this) {
                case CANVAS -> new QELayerCanvasRedrawListener() {
                    @Override
                    public void onDraw(QELayer parent, Canvas canvas) {
                        called.accept(this);
                    }
                };
                case SKELETON -> new QEBoneParamsChangeListener() {
                    @Override
                    public void onBoneParamsChanged(QEBone root) {
                        called.accept(this);
                    }
                };
                case OPEN_GL -> new QERenderInterface() {
                    @Override
                    public boolean needRedraw() {
                        return true;
                    }

                    @Override
                    public void draw() {
                        called.accept(this);
                    }
                };
            };
        }

        QELayer addLayer(Screen screen, QEProxy listener) {
            QELayer layer = switch (this) {
                case CANVAS -> new QELayerCanvas();
                case SKELETON -> walker();
                case OPEN_GL -> new QELayerOGL((QERenderInterface) listener);
            };
            if (this != OPEN_GL) {
                install(layer, listener);
            }
            layer.setSize(4, 4);
            screen.root.addL(layer);
            return layer;
        }

        void install(QELayer layer, QEProxy listener) {
            switch (this) {
                case CANVAS -> ((QELayerCanvas) layer).setRedrawListener((QELayerCanvasRedrawListener) listener);
                case SKELETON -> ((QELayerSkeleton) layer).setBoneParamsChangeListener((QEBoneParamsChangeListener) listener);
                case OPEN_GL -> ((QELayerOGL) layer).setRenderer((QERenderInterface) listener);
            }
        }
    }

    private static final class Counter implements Consumer<QEProxy> {
        final AtomicInteger calls = new AtomicInteger();

        @Override
        public void accept(QEProxy listener) {
            calls.incrementAndGet();
        }

        void expectCall(Screen screen, QELayer layer) {
            int before = calls.get();
            if (layer instanceof QELayerCanvas canvas) {
                canvas.invalidate();
            }
            Screen.waitUntil(() -> screen.draw() != null && calls.get() > before, "no call from " + layer);
        }
    }

    /** It is posed in every frame. */
    private static QELayerSkeleton walker() {
        QELayerSkeleton layer = new QELayerSkeleton();
        Check.equal(null, layer.getSkeleton());
        layer.setSkeleton(new QEBone(0, "hip"));
        QEClipBoneParams clip = new QEClipBoneParams("walk", 1_000_000);
        clip.addKeyFrame(0, new QEBoneParams(1));
        clip.addKeyFrame(1, new QEBoneParams(1));
        clip.complete();
        layer.addAnimation(QEAnimationFactory.createSkeletalAnimation(clip));
        return layer;
    }

    /** Only the listener's first call does the mischief. Returns its layer. */
    private static QELayer provoke(Screen screen, Kind kind, Counter later, BiConsumer<QEProxy, QELayer> mischief) {
        AtomicReference<QELayer> layer = new AtomicReference<>();
        AtomicBoolean done = new AtomicBoolean();
        AtomicReference<String> thrown = new AtomicReference<>("mischief");
        layer.set(kind.addLayer(screen, kind.makeListener(listener -> {
            if (done.get()) {
                later.accept(listener);
                return;
            }
            try {
                mischief.accept(listener, layer.get());
            } catch (RuntimeException failure) {
                thrown.set(failure.getMessage()); // the engine only logs it
                throw failure;
            } finally {
                done.set(true);
            }
        })));
        Screen.waitUntil(done::get, "no call from " + kind);
        Check.equal("mischief", thrown.get());
        return layer.get();
    }

    static void mayThrowAndDeleteAnything() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            for (Kind kind : Kind.values()) {
                try (Screen screen = new Screen(8, 8, Screen.configuration(renderThread))) {
                    Counter thrower = new Counter();
                    QELayer throwing = provoke(screen, kind, thrower, (listener, layer) -> {
                        throw new IllegalStateException("mischief");
                    });
                    provoke(screen, kind, new Counter(), (listener, layer) -> listener.delete());
                    provoke(screen, kind, new Counter(), (listener, layer) -> layer.delete());
                    if (!renderThread || kind == Kind.CANVAS) { // on the UI thread
                        provoke(screen, kind, new Counter(), (listener, layer) -> {
                            screen.root.removeL(layer);
                            layer.delete();
                            listener.delete();
                        });
                    }
                    thrower.expectCall(screen, throwing);
                    Kit.addRectangle(screen.root, 0, 0, 8, 8, Kit.GREEN);
                    Check.equal(Kit.GREEN, screen.draw()[0]);

                    provoke(screen, kind, new Counter(), (listener, layer) -> screen.surface.delete());
                }
                Check.collectGarbage();
            }
        }
    }

    /** Without a render thread, a screenshot calls them on the UI thread. */
    static void mayDeleteTheirSurfaceInAScreenShot() {
        List<Consumer<QELayer>> shots = List.of(layer -> layer.getParent().makeScreenShot(Kit.bitmap(8, 8)), QELayer::makeScreenShot);
        for (Kind kind : List.of(Kind.CANVAS, Kind.OPEN_GL)) {
            for (Consumer<QELayer> shot : shots) {
                try (Screen screen = new Screen(8, 8, Screen.configuration(false))) {
                    Runnable[] mischief = {() -> {}};
                    QELayer layer = kind.addLayer(screen, kind.makeListener(listener -> mischief[0].run()));
                    screen.draw();
                    mischief[0] = screen.surface::delete;
                    layer.setSize(5, 5);
                    shot.accept(layer);
                    Check.equal(0L, QEProxy.getCPtr(screen.surface));
                    Screen.waitUntil(() -> !layer.isAddedToSurface(), "the surface's end");
                }
            }
        }
    }

    static void fallSilentWithTheirLayerButServeAnother() {
        for (Kind kind : Kind.values()) {
            try (Screen screen = new Screen(8, 8)) {
                Counter counter = new Counter();
                QEProxy listener = kind.makeListener(counter);
                QELayer first = kind.addLayer(screen, listener);
                QELayer second = kind.addLayer(screen, listener);
                kind.install(second, listener);
                counter.expectCall(screen, first);
                first.delete();
                screen.draw();
                counter.expectCall(screen, second);

                second.setSize(5, 5); // has a canvas redrawn
                int calls = counter.calls.get();
                second.delete();
                screen.draw();
                calls = kind == Kind.CANVAS ? calls : counter.calls.get(); // a frame was under way
                screen.draw();
                Check.equal(calls, counter.calls.get());
            }
        }
    }

    private static WeakReference<QEProxy> addUnknownListener(Screen screen, Kind kind, Counter counter, boolean afterwards) {
        QEProxy listener = kind.makeListener(counter);
        QELayer layer = kind.addLayer(screen, afterwards ? null : listener);
        if (afterwards) {
            kind.install(layer, listener);
        }
        layer.setName("it");
        return new WeakReference<>(listener);
    }

    static void liveAsLongAsTheirLayersHaveThem() {
        List<BiConsumer<Kind, QELayer>> removals = List.of(
                (kind, layer) -> kind.install(layer, null),
                (kind, layer) -> kind.install(layer, kind.makeListener(new Counter())),
                (kind, layer) -> layer.getParent().removeL(layer),
                (kind, layer) -> {
                    QELayer parent = layer.getParent();
                    layer.delete();
                    parent.removeAllL();
                },
                (kind, layer) -> layer.getSurface().delete());
        for (Kind kind : Kind.values()) {
            for (int i = 0; i < removals.size(); i++) {
                try (Screen screen = new Screen(8, 8)) {
                    Counter counter = new Counter();
                    WeakReference<QEProxy> listener = addUnknownListener(screen, kind, counter, i % 2 == 1);
                    for (int collections = i < 2 ? 10 : 1; collections > 0; collections--) {
                        Check.collectGarbage();
                    }
                    counter.expectCall(screen, screen.root.findLayerByName("it"));
                    Check.that(listener.get() != null, "kept by its " + kind);
                    removals.get(i).accept(kind, screen.root.findLayerByName("it"));
                    Check.eventually(() -> listener.get() == null, kind + " after removal " + i);
                }
            }
        }
    }

    static void areReplacedAndDeletedDuringAnAnimation() {
        try (Screen screen = new Screen(8, 8)) {
            QELayerSkeleton layer = walker();
            screen.root.addL(layer);
            Thread ui = Thread.currentThread();
            for (int round = 0; round < 10; round++) {
                AtomicReference<QEBone> lent = new AtomicReference<>();
                QEBoneParamsChangeListener listener = new QEBoneParamsChangeListener() {
                    @Override
                    public void onBoneParamsChanged(QEBone root) {
                        if (root.getName().equals("hip") && Thread.currentThread() != ui) {
                            lent.set(root);
                        }
                    }
                };
                layer.setBoneParamsChangeListener(listener);
                Screen.waitUntil(() -> lent.get() != null, "a pose on the render thread");
                if (round % 2 == 0) {
                    layer.setBoneParamsChangeListener(null);
                }
                listener.delete();
                Check.equal(0L, QEBone.getCPtr(lent.get()));
            }
        }
    }
}
