import android.os.Looper;
import java.util.concurrent.atomic.AtomicBoolean;
import java.util.function.*;
import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.inside.QEInside;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.util.*;
import testing.Check;
import testing.Screen;

final class Listeners {
    private static final List<Object> heard = new ArrayList<>();
    private static final Runnable NOTHING = () -> {};

    private static void hear(Object... event) {
        heard.add(Looper.getMainLooper().isCurrentThread() ? Arrays.asList(event) : "on another thread");
    }

    /** Waits for these events, which must be all since the last call. */
    private static void expect(List<?>... events) {
        Screen.waitUntil(() -> heard.size() >= events.length, "missing: " + Arrays.toString(events));
        Check.equal(List.of(events), heard);
        heard.clear();
    }

    private static QELayerAnimationListener animationListener() {
        return new QELayerAnimationListener() {
            @Override
            public void onStarted(QELayer layer) {
                hear("started", layer);
            }

            @Override
            public void onFinished(QELayer layer) {
                hear("finished", layer);
            }
        };
    }

    private static QETraceRayListener tracer(BooleanSupplier answer) {
        return new QETraceRayListener() {
            @Override
            public boolean onLayer(QELayer layer) {
                hear(layer);
                return answer.getAsBoolean();
            }
        };
    }

    private static QEAsyncPickListener picker(Runnable then) {
        return new QEAsyncPickListener() {
            @Override
            public void onCompleted(QELayer[] layers) {
                hear((Object[]) layers);
                then.run();
            }
        };
    }

    static void hearOfSizesAndFrames() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            try (Screen screen = new Screen(8, 8, Screen.configuration(renderThread))) {
                QESurface surface = screen.surface;
                QESurfaceListenerBase listener = new QESurfaceListenerBase() {
                    @Override
                    public void onResize(QEVector2f size) {
                        hear(size);
                    }

                    @Override
                    public void onFrameEnd() {
                        surface.setDrawFrameListener(null);
                        hear("frame");
                    }
                };
                surface.setSizeChangeListener(listener);
                surface.setSizeChangeListener(listener);
                surface.setSize(new QEVector2f(8.5f, 8));
                surface.setSize(new QEVector2f(6, 7));
                expect(List.of(new QEVector2f(6, 7)));

                surface.setDrawFrameListener(listener);
                Kit.addRectangle(screen.root, 0, 0, 1, 1, Kit.RED);
                expect(List.of("frame"));

                QESurfaceChangesDrawnListenerBase drawn = new QESurfaceChangesDrawnListenerBase() {
                    @Override
                    public void onChangesDrawn() {
                        hear("drawn");
                    }
                };
                surface.addChangesDrawnListener(drawn);
                surface.addChangesDrawnListener(drawn);
                expect(List.of("drawn"), List.of("drawn"));

                surface.addChangesDrawnListener(drawn);
                drawn.delete();
                listener.delete();
                surface.setSize(new QEVector2f(8, 8));
                screen.draw();
                expect();
            }
        }
    }

    static void hearOfAnimations() {
        try (Screen screen = new Screen(8, 8)) {
            QELayer layer = Kit.addRectangle(screen.root, 0, 0, 8, 8, Kit.RED);
            QELayerAnimationListener listener = animationListener();
            for (QELayer animated : List.of(layer, screen.root)) {
                animated.setLayerAnimationListener(listener);
                animated.addAnimation(Kit.fade(20));
                expect(List.of("started", animated), List.of("finished", animated));
            }

            int id = layer.addAnimation(Kit.fade(1_000_000));
            expect(List.of("started", layer));
            layer.removeAnimation(id);
            expect(List.of("finished", layer));

            QEMaterial material = new QEMaterial();
            material.setProperty("own", new QEFloatProperty(0));
            layer.addMaterial(material);
            QEFloatAnimation own = QEAnimationFactory.createCustomFloatAnimation("own");
            own.setDuration(1_000_000);
            Kit.refused("", () -> layer.addAnimation(own));
            layer.addAnimation(own, material.getId());
            expect(List.of("started", layer));
            layer.removeAllAnimations();
            expect(List.of("finished", layer));

            layer.setLayerAnimationListener(null);
            layer.addAnimation(Kit.fade(1));
            screen.root.addAnimation(Kit.fade(20));
            expect(List.of("started", screen.root), List.of("finished", screen.root));
        }
    }

    static void hearOfRays() {
        try (Screen screen = new Screen(16, 16)) {
            QELayer back = Kit.addRectangle(screen.root, 0, 0, 8, 8, Kit.RED);
            Kit.addRectangle(screen.root, 0, 0, 8, 8, Kit.RED).delete();
            QELayer front = Kit.addRectangle(screen.root, 0, 0, 4, 4, Kit.GREEN);
            back.setVisibilityMask(1L << 40);
            screen.draw();

            QERay ray = Kit.rayAt(2, 2);
            screen.surface.traceRay(ray, tracer(() -> true));
            expect(List.of(back), List.of(front));
            screen.surface.traceRay(ray, tracer(() -> false));
            expect(List.of(back));
            front.traceRay(ray, tracer(() -> true));
            expect(List.of(front));

            screen.surface.asyncTraceRay(ray, picker(NOTHING));
            Check.collectGarbage();
            expect(Arrays.asList(back, null, front));
            ray.mObjectVisibilityMask = 1;
            back.asyncTraceRay(ray, picker(NOTHING));
            expect(List.of());
        }
    }

    static void getBackgroundTextures() {
        QESurfaceConfiguration configuration = Screen.configuration(true);
        configuration.mBackgroundThreadCount = 1;
        try (Screen screen = new Screen(2, 1, configuration)) {
            QEBackgroundPropertyListener listener = new QEBackgroundPropertyListener() {
                @Override
                public void onFinish(QEBitmapTexture2DProperty texture, int id) {
                    Kit.addRectangle(screen.root, id, 0, 1, 1, 0xFFFFFFFF).setTexture(texture);
                    hear(id);
                }
            };
            int[] colors = {Kit.BLUE, Kit.GREEN};
            for (int id = 0; id < colors.length; id++) {
                Bitmap bitmap = Kit.bitmap(2, 2);
                bitmap.eraseColor(colors[id]);
                screen.surface.enqueueTexture(bitmap, true, listener, id);
            }
            screen.surface.pushQueue();
            expect(List.of(0), List.of(1));

            // Nobody takes this texture; the leak sanitizer would find it.
            screen.surface.enqueueTexture(Kit.bitmap(2, 2), true, new QEBackgroundPropertyListenerBase(), 0);
            screen.surface.enqueueTexture(Kit.bitmap(2, 2), true, listener, 2);
            screen.surface.pushQueue();
            expect(List.of(2));
            screen.expect(colors, screen.draw(), 0);
        }
    }

    /** Causes one event, whose listener runs the mischief with itself. */
    private interface Event {
        void cause(Screen screen, QELayer layer, Consumer<QEProxy> mischief);
    }

    private static QESurfaceListenerBase surfaceListener(Consumer<QEProxy> mischief) {
        return new QESurfaceListenerBase() {
            @Override
            public void onResize(QEVector2f size) {
                mischief.accept(this);
            }

            @Override
            public void onFrameEnd() {
                mischief.accept(this);
            }
        };
    }

    private static final List<Event> EVENTS = List.of(
            (screen, layer, mischief) -> {
                screen.surface.setSizeChangeListener(surfaceListener(mischief));
                screen.surface.setSize(new QEVector2f(screen.surface.getSize().getData()[0] - 1, 8));
            },
            (screen, layer, mischief) -> {
                screen.surface.setDrawFrameListener(surfaceListener(mischief));
                Kit.addRectangle(layer, 0, 0, 1, 1, Kit.BLUE);
            },
            (screen, layer, mischief) -> screen.surface.addChangesDrawnListener(new QESurfaceChangesDrawnListenerBase() {
                @Override
                public void onChangesDrawn() {
                    mischief.accept(this);
                }
            }),
            (screen, layer, mischief) -> {
                layer.setLayerAnimationListener(new QELayerAnimationListener() {
                    @Override
                    public void onStarted(QELayer animated) {
                        mischief.accept(this);
                    }
                });
                layer.addAnimation(Kit.fade(1_000_000));
            },
            (screen, layer, mischief) -> {
                Kit.addRectangle(layer, 0, 0, 4, 4, Kit.BLUE); // a second hit
                screen.root.traceRay(Kit.rayAt(1, 1), new QETraceRayListener() {
                    @Override
                    public boolean onLayer(QELayer hit) {
                        mischief.accept(this);
                        return true;
                    }
                });
            },
            (screen, layer, mischief) -> layer.asyncTraceRay(Kit.rayAt(1, 1), new QEAsyncPickListener() {
                @Override
                public void onCompleted(QELayer[] layers) {
                    mischief.accept(this);
                }
            }),
            (screen, layer, mischief) -> layer.makeScreenShot(new QEScreenshotPropertyListener() {
                @Override
                public void onCompleted(QETexture2DAttachmentProperty texture) {
                    mischief.accept(this);
                }
            }),
            (screen, layer, mischief) -> layer.makeScreenShot(Kit.bitmap(4, 4), new QEGraphicBufferScreenshotListenerBase() {
                @Override
                public void onCompleted(Bitmap bitmap) {
                    mischief.accept(this);
                }
            }),
            (screen, layer, mischief) -> {
                screen.surface.enqueueTexture(Kit.bitmap(1, 1), true, new QEBackgroundPropertyListener() {
                    @Override
                    public void onFinish(QEBitmapTexture2DProperty texture, int id) {
                        mischief.accept(this);
                    }
                }, 0);
                screen.surface.pushQueue();
            },
            (screen, layer, mischief) -> {
                layer.setGeometryGenerator(new Generators.Strip() {
                    @Override
                    public boolean isBelongsToGeometry(QEVector2f point) {
                        mischief.accept(this);
                        return true;
                    }
                });
                screen.root.getLayerAtPoint(new QEVector2f(1, 1));
            },
            (screen, layer, mischief) -> { // inside an operation of the root layer
                QEAnimation fade = Kit.fade(1_000_000);
                fade.setAnimationListener(new QEAnimationListenerBase() {
                    @Override
                    public void onDiscarded(int id) {
                        mischief.accept(this);
                    }
                });
                layer.addAnimation(fade);
                screen.root.removeL(layer);
            });

    /** Only its first call does the mischief. What it throws comes out of the call or out of the message loop. */
    private static void provoke(Screen screen, Event event, BiConsumer<QEProxy, QELayer> mischief) {
        QELayer layer = Kit.addRectangle(screen.root, 0, 0, 4, 4, Kit.RED);
        AtomicBoolean done = new AtomicBoolean();
        try {
            event.cause(screen, layer, listener -> {
                if (!done.getAndSet(true)) {
                    mischief.accept(listener, layer);
                }
            });
            Screen.waitUntil(done::get, "no call for event " + EVENTS.indexOf(event));
        } catch (RuntimeException thrown) {
            Check.that(done.get() && thrown.getMessage().contains("mischief"), thrown.toString());
        }
    }

    static void mayThrowAndDeleteAnything() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            QESurfaceConfiguration configuration = Screen.configuration(renderThread);
            configuration.mBackgroundThreadCount = 1;
            for (Event event : EVENTS) {
                try (Screen screen = new Screen(8, 8, configuration)) {
                    provoke(screen, event, (listener, layer) -> {
                        throw new IllegalStateException("mischief");
                    });
                    provoke(screen, event, (listener, layer) -> listener.delete());
                    provoke(screen, event, (listener, layer) -> {
                        screen.root.removeAllL();
                        layer.delete();
                    });
                    Kit.addRectangle(screen.root, 0, 0, 8, 8, Kit.GREEN);
                    Check.equal(Kit.GREEN, screen.draw()[8 * 4 + 2]);
                    provoke(screen, event, (listener, layer) -> screen.surface.delete());
                }
                Check.collectGarbage();
            }
        }
    }

    /** These come in the middle of a frame, where they may delete but call nothing. */
    private static final List<Event> EVENTS_OF_FRAMES = List.of(
            (screen, layer, mischief) -> {
                Generators.Strip generator = new Generators.Strip();
                UnaryOperator<QEGeometry> answer = generator.answer;
                generator.answer = current -> {
                    mischief.accept(generator);
                    return answer.apply(current);
                };
                layer.setGeometryGenerator(generator);
            },
            (screen, layer, mischief) -> screen.surface.setFpsIndicator(new QEFpsIndicator(true) {
                @Override
                public void onDraw(Bitmap bitmap) {
                    mischief.accept(this);
                }
            }));

    static void mayDeleteAnythingInAFrame() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            for (Event event : EVENTS_OF_FRAMES) {
                try (Screen screen = new Screen(8, 8, Screen.configuration(renderThread))) {
                    provoke(screen, event, (listener, layer) -> listener.delete());
                    provoke(screen, event, (listener, layer) -> layer.delete());
                    Kit.addRectangle(screen.root, 0, 0, 8, 8, Kit.GREEN);
                    Check.equal(Kit.GREEN, screen.draw()[8 * 4 + 2]);
                    provoke(screen, event, (listener, layer) -> screen.surface.delete());
                    Screen.waitUntil(() -> QEProxy.getCPtr(screen.surface) == 0, "the surface's end");
                }
            }
        }
    }
}
