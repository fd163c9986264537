import android.os.Looper;
import android.view.Surface;
import java.lang.ref.WeakReference;
import java.util.function.*;
import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.inside.QEInside;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.*;
import com.corvane.android.sdk.zel.vi.*;
import java.util.*;
import testing.Check;
import testing.Screen;

final class Lifetimes {
    private static int events;

    private static void collectTenTimes() {
        for (int i = 0; i < 10; i++) {
            Check.collectGarbage();
        }
    }

    /** A layer named "leaf" below another; it has a generator, and a listener that knows it. Returns the upper one. */
    private static QELayer addBranch(QELayer parent, List<WeakReference<Object>> made) {
        QELayer branch = new QELayer();
        parent.addL(branch);
        QELayer leaf = Kit.addRectangle(branch, 0, 0, 4, 4, Kit.RED);
        leaf.setName("leaf");
        QELayerAnimationListener listener = new QELayerAnimationListener() {
            @Override
            public void onStarted(QELayer layer) {
                events += layer == leaf ? 1 : 0;
            }
        };
        leaf.setLayerAnimationListener(listener);
        QEGeometryGenerator generator = new Generators.Strip();
        leaf.setGeometryGenerator(generator);
        QEInside.watchEnd(leaf);
        List.of(branch, leaf, listener, generator).forEach(object -> made.add(new WeakReference<>(object)));
        return branch;
    }

    private static void animateLeaf(QELayer root) {
        int before = events;
        root.findLayerByName("leaf").addAnimation(Kit.fade(1_000_000));
        Screen.waitUntil(() -> events > before, "the leaf's listener");
    }

    /** The action runs inside the removal of the layer. */
    private static void whenRemoved(QELayer layer, Runnable action) {
        QEAnimation fade = Kit.fade(1_000_000);
        fade.setAnimationListener(new QEAnimationListenerBase() {
            @Override
            public void onDiscarded(int id) {
                action.run();
            }
        });
        layer.addAnimation(fade);
    }

    private static void removeThoughAListenerThrows(QELayer layer, Runnable removal) {
        whenRemoved(layer, () -> {
            throw new IllegalStateException("too late");
        });
        Kit.refused("too late", removal);
    }

    private static QEWidgetDecorator moveToAWidget(Screen screen, QELayer layer) {
        QEWidget widget = new QEWidget(new QEVector2f(4, 4));
        screen.surface.addW(widget);
        QEWidgetDecorator decorator = new QEWidgetDecorator(widget);
        decorator.addL(layer);
        return decorator;
    }

    static void whatAShownTreeHoldsSurvives() {
        List<Consumer<QELayer>> treatments = List.of(
                branch -> {},
                QELayer::delete,
                branch -> branch.getParent().removeL(1), // a sibling
                branch -> {
                    whenRemoved(Kit.addRectangle(branch, 0, 0, 1, 1, Kit.RED), branch::delete);
                    branch.removeL(1);
                },
                branch -> Kit.refused("Layer is not in the list", () -> new QELayer().removeL(branch)),
                branch -> Kit.refused("out of range", () -> new QELayer().addL(branch, 1)),
                branch -> {
                    QELayer root = branch.getParent();
                    QELayer between = new QELayer();
                    between.addL(branch);
                    root.addL(branch);
                    between.removeAllL();
                });
        for (Consumer<QELayer> treatment : treatments) {
            try (Screen screen = new Screen(8, 8)) {
                screen.root.addL(new QELayer());
                treatment.accept(addBranch(screen.root, new ArrayList<>()));
                screen.surface.setSizeChangeListener(new QESurfaceListenerBase() {
                    @Override
                    public void onResize(QEVector2f size) {
                        events = -1;
                    }
                });
                screen.surface.setDrawFrameListener(null);
                collectTenTimes();
                animateLeaf(screen.root);
                screen.surface.setSize(new QEVector2f(7, 7));
                Check.equal(-1, events);
            }
        }
    }

    private static void expectEnd(List<WeakReference<Object>> made, int endsBefore) {
        Check.eventually(() -> {
            return made.stream().allMatch(object -> object.get() == null) && QEInside.getEndsOnUiThread() > endsBefore;
        }, "collected and ended");
        Check.equal(0, QEInside.getEndsElsewhere());
    }

    static void whatIsRemovedEndsOnTheUiThread() throws InterruptedException {
        List<QELayer> kept = new ArrayList<>();
        List<BiConsumer<Screen, QELayer>> removals = List.of(
                (screen, branch) -> screen.root.removeL(branch),
                (screen, branch) -> screen.root.removeL(1),
                (screen, branch) -> screen.root.removeAllL(),
                (screen, branch) -> new QELayer().addL(branch),
                (screen, branch) -> removeThoughAListenerThrows(branch, () -> screen.root.removeL(branch)),
                (screen, branch) -> removeThoughAListenerThrows(branch, screen.root::removeAllL),
                (screen, branch) -> removeThoughAListenerThrows(branch, () -> new QELayer().addL(branch)),
                (screen, branch) -> removeThoughAListenerThrows(branch,
                        () -> new QEWidgetDecorator(new QEWidget(new QEVector2f(4, 4))).addL(branch)),
                (screen, branch) -> {
                    QEWidgetDecorator decorator = moveToAWidget(screen, branch);
                    removeThoughAListenerThrows(branch, () -> decorator.removeL(0));
                },
                (screen, branch) -> removeThoughAListenerThrows(branch, moveToAWidget(screen, branch)::removeAllL),
                (screen, branch) -> {
                    branch.delete();
                    screen.root.removeAllL();
                },
                (screen, branch) -> {
                    branch.delete();
                    screen.root.removeL(1);
                },
                (screen, branch) -> {
                    kept.add(Kit.addRectangle(branch, 0, 0, 1, 1, Kit.RED)); // it does not keep the others
                    branch.delete();
                    screen.root.removeAllL();
                },
                (screen, branch) -> {
                    QELayer leaf = branch.findLayerByName("leaf");
                    QEInside.hold(leaf);
                    screen.root.removeL(branch);
                    branch.removeAllL();
                    Kit.onAnotherThread(leaf::delete);
                    screen.draw();
                    QEInside.letGoOnAnotherThread();
                },
                (screen, branch) -> Kit.onAnotherThread(screen.surface::delete));
        for (BiConsumer<Screen, QELayer> removal : removals) {
            try (Screen screen = new Screen(8, 8)) {
                Check.endDroppedProxies();
                int endsBefore = QEInside.getEndsOnUiThread();
                List<WeakReference<Object>> made = new ArrayList<>();
                addBranch(screen.root, made);
                screen.draw(); // its generator has done
                animateLeaf(screen.root);
                removal.accept(screen, (QELayer) made.get(0).get());
                expectEnd(made, endsBefore);
            }
        }
    }

    /** The collector sees some bytes of each, where the engine has thousands or millions. */
    static void whatIsDroppedEndsBeforeItFillsTheMemory() {
        QESurfaceConfiguration configuration = Screen.configuration(true);
        configuration.mBackgroundThreadCount = 1;
        try (Screen screen = new Screen(8, 8, configuration)) {
            QELayer page = Kit.addRectangle(screen.root, 0, 0, 1000, 1000, Kit.RED);
            expectEnds(20_000, QELayer::new);
            expectEnds(60, page::makeScreenShot);
            expectEnds(60, () -> shootLater(page));
            expectEnds(60, () -> new QESharedTextureProperty(1000, 1000, Bitmap.Config.ARGB_8888));
            expectEnds(60, () -> new QEVertexBuffer(4, QEBuffer.BUFFER_DATA_TYPE_FLOAT, QEBuffer.BUFFER_USAGE_STATIC_DRAW,
                    250_000));
            expectEnds(60, () -> loadLater(screen.surface));
            expectEnds(60, () -> showOn(screen, canvas()));
            List<Consumer<QELayerImage>> pictures = List.of(
                    viewer -> forget(page.makeScreenShot(), viewer::setTexture),
                    viewer -> forget(texture(), viewer::setTexture),
                    viewer -> forget(texture(), texture -> {
                        QEMaterial material = new QEMaterial();
                        material.setProperty("picture", texture);
                        viewer.addMaterial(material);
                    }),
                    viewer -> forget(cubeMap(), texture -> {
                        QEFilterPass pass = new QEFilterPass();
                        pass.setProperty("picture", texture);
                        QEFilter filter = new QEFilter();
                        filter.addFilterPass(pass);
                        viewer.addFilter(filter);
                    }),
                    viewer -> {
                        viewer.setBitmap(Kit.bitmap(1000, 1000), true);
                        viewer.setBitmap(null, false); // the layer keeps it
                    });
            for (Consumer<QELayerImage> picture : pictures) {
                expectEnds(60, () -> {
                    QELayerImage viewer = new QELayerImage();
                    picture.accept(viewer);
                    return viewer;
                });
            }
            expectEnds(60, () -> showOn(screen, filtered())); // the heaviest, of which half may stay
        }
    }

    /** Java then allows no more memory for bitmaps either. */
    static void droppedPhotosFitIntoASmallHeap() {
        try (Screen screen = new Screen(8, 8)) {
            expectEnds(7, () -> {
                QELayerImage photo = Kit.addRectangle(screen.root, 0, 0, 8, 8, Kit.RED);
                photo.setBitmap(Kit.bitmap(1000, 2000), true);
                screen.root.removeL(photo);
                return photo;
            });
        }
    }

    private static QEProperty texture() {
        QEBitmapTexture2DProperty texture = new QEBitmapTexture2DProperty(
                QETextureProperty.TEXTURE_WRAP_CLAMP_TO_EDGE, QETextureProperty.TEXTURE_WRAP_CLAMP_TO_EDGE);
        texture.setBitmap(Kit.bitmap(1000, 1000), true);
        return texture;
    }

    private static QEProperty cubeMap() {
        Bitmap[] faces = new Bitmap[6];
        Arrays.setAll(faces, i -> Kit.bitmap(500, 500));
        QECubeMapTextureProperty texture = new QECubeMapTextureProperty();
        texture.setBitmaps(faces[0], faces[1], faces[2], faces[3], faces[4], faces[5], true);
        return texture;
    }

    /** The texture then ends with what shows it. */
    private static void forget(QEProperty texture, Consumer<QEProperty> show) {
        show.accept(texture);
        texture.delete();
    }

    private static QELayer canvas() {
        QELayerCanvas drawing = new QELayerCanvas(new RectF(0, 0, 1000, 1000));
        drawing.setRedrawListener(new QELayerCanvasRedrawListener() {
            @Override
            public void onDraw(QELayer parent, Canvas canvas) {}
        });
        return drawing;
    }

    private static QELayer filtered() {
        QELayerImage layer = new QELayerImage();
        layer.setSize(1000, 1000);
        QEFilter filter = new QEFilter();
        filter.addFilterPass(new QEFilterPass());
        layer.addFilter(filter);
        return layer;
    }

    private static QEProxy showOn(Screen screen, QELayer layer) {
        screen.root.addL(layer);
        Screen.waitUntilDrawn(screen.surface);
        screen.root.removeL(layer);
        return layer;
    }

    private static QEProxy loadLater(QESurface surface) {
        QEProxy[] loaded = {null};
        surface.enqueueTexture(Kit.bitmap(1000, 1000), true, new QEBackgroundPropertyListener() {
            @Override
            public void onFinish(QEBitmapTexture2DProperty texture, int id) {
                loaded[0] = texture;
            }
        }, 1);
        surface.pushQueue();
        Screen.waitUntil(() -> loaded[0] != null, "a texture");
        return loaded[0];
    }

    private static void expectEnds(int count, Supplier<QEProxy> maker) {
        List<WeakReference<QEProxy>> made = new ArrayList<>();
        for (int i = 0; i < count; i++) {
            made.add(new WeakReference<>(maker.get()));
            if (i % (1 + count / 100) == 0) {
                System.runFinalization(); // or on a busy machine dropped ones still count as used
            }
            Looper.myLooper().runNext(0);
        }
        Screen.waitUntil(() -> made.stream().filter(proxy -> proxy.get() == null).count() > count / 2, "half are gone");
    }

    private static QEProxy shootLater(QELayer layer) {
        QEProxy[] shot = {null};
        layer.makeScreenShot(new QEScreenshotPropertyListener() {
            @Override
            public void onCompleted(QETexture2DAttachmentProperty texture) {
                shot[0] = texture;
            }
        });
        Screen.waitUntil(() -> shot[0] != null, "a screenshot");
        return shot[0];
    }

    static void whatAnAttachedThreadMakesBelongsToTheUiThread() throws InterruptedException {
        QEContext context = Screen.context();
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            Check.endDroppedProxies();
            int endsBefore = QEInside.getEndsOnUiThread();
            QESurfaceConfiguration configuration = Screen.configuration(renderThread);
            List<WeakReference<Object>> made = new ArrayList<>();
            QESurface[] surface = {null};
            Kit.onAnotherThread(() -> {
                context.attachCurrentThread();
                surface[0] = new QESurface(new QEVector2f(8, 8), configuration);
                addBranch(surface[0].getRoot(), made);
                QELayerText text = new QELayerText(new RectF(4, 0, 8, 8));
                text.setText("a");
                surface[0].getRoot().addL(text);
                context.detachCurrentThread();
            });

            Surface window = new Surface(8, 8);
            context.attachToNativeWindow(surface[0], window, configuration);
            surface[0].setSize(surface[0].getSize());
            Screen.waitUntilDrawn(surface[0]);
            Check.equal(Kit.RED, Screen.readWindow(window)[0]);
            animateLeaf(surface[0].getRoot());
            surface[0].delete();
            window.release();
            expectEnd(made, endsBefore);
        }
    }

    /** Its listener may still be called until then. */
    static void aCollectedLayerIsUsableUntilItEnds() throws InterruptedException {
        Screen.context();
        java.util.concurrent.BlockingQueue<QELayer> finalized = new java.util.concurrent.LinkedBlockingQueue<>();
        new QELayer() {
            @Override
            @SuppressWarnings("deprecation")
            protected void finalize() {
                super.finalize();
                finalized.add(this);
            }
        };
        while (finalized.isEmpty()) {
            System.gc(); // the message loop does not turn
        }
        QELayer layer = finalized.take();
        layer.setOpacity(0.5f);
        Screen.waitUntil(() -> QEProxy.getCPtr(layer) == 0, "its end");
    }

    static void aSurfaceIsKeptWhileItHasAWindow() {
        List<Consumer<QESurface>> releases = List.of(Screen.context()::detachFromNativeWindow, QESurface::destroy, QESurface::delete);
        for (Consumer<QESurface> release : releases) {
            Surface window = new Surface(4, 4);
            WeakReference<QESurface> surface = show(window);
            collectTenTimes();
            release.accept(surface.get());
            Check.eventually(() -> surface.get() == null, "the surface is collected");
            window.release();
        }
    }

    static void aSurfacesEndTellsItsAnimations() {
        for (boolean renderThread : Kit.BOTH_CONTROLLERS) {
            for (Consumer<QESurface> end : List.<Consumer<QESurface>>of(QESurface::destroy, QESurface::delete)) {
                try (Screen screen = new Screen(8, 8, Screen.configuration(renderThread))) {
                    StringBuilder heard = new StringBuilder();
                    QEAnimation fade = Kit.fade(1_000_000);
                    fade.setAnimationListener(new QEAnimationListenerBase() {
                        @Override
                        public void onStarted(int id) {
                            heard.append('S');
                        }

                        @Override
                        public void onCancelled(int id) {
                            heard.append('C');
                            screen.surface.delete();
                        }

                        @Override
                        public void onDiscarded(int id) {
                            heard.append('D');
                            throw new IllegalStateException("the others hear all the same");
                        }
                    });
                    QEWidget widget = new QEWidget(new QEVector2f(4, 4));
                    screen.surface.addW(widget);
                    widget.addAnimation(fade);
                    Kit.addRectangle(screen.root, 0, 0, 4, 4, Kit.RED).addAnimation(fade);
                    Screen.waitUntil(() -> heard.length() == 2, "both run");
                    Kit.addRectangle(screen.root, 0, 0, 4, 4, Kit.RED).addAnimation(fade);
                    end.accept(screen.surface);
                    Check.equal("SSDCC", heard.toString());
                }
            }
        }
    }

    private static QESurfaceChangesDrawnListenerBase makeListenerThatMentions(QESurface surface) {
        return new QESurfaceChangesDrawnListenerBase() {
            @Override
            public void onChangesDrawn() {
                surface.setOpacity(events++);
            }
        };
    }

    private static void enqueueForAListenerThatMentions(QESurface surface) {
        surface.enqueueTexture(Kit.bitmap(1, 1), true, new QEBackgroundPropertyListener() {
            @Override
            public void onFinish(QEBitmapTexture2DProperty texture, int id) {
                surface.setOpacity(events++);
            }
        }, 0);
    }

    static void anUnansweredRequestKeepsNoSurfaceAlive() {
        QEContext context = Screen.context();
        List<Consumer<QESurface>> requests = List.of(
                surface -> surface.addChangesDrawnListener(makeListenerThatMentions(surface)),
                Lifetimes::enqueueForAListenerThatMentions);
        for (Consumer<QESurface> request : requests) {
            Surface window = new Surface(4, 4);
            WeakReference<QESurface> surface = show(window);
            context.detachFromNativeWindow(surface.get());
            request.accept(surface.get());
            Check.eventually(() -> surface.get() == null, "the surface is collected");
            window.release();
        }

        Surface window = new Surface(4, 4);
        QESurface surface = show(window).get();
        context.detachFromNativeWindow(surface);
        int before = events;
        surface.addChangesDrawnListener(makeListenerThatMentions(surface));
        collectTenTimes();
        context.attachToNativeWindow(surface, window, Screen.configuration(true));
        surface.setSize(surface.getSize());
        Screen.waitUntil(() -> events > before, "the request waits for the next window");
        surface.delete();
        window.release();
    }

    private static WeakReference<QESurface> show(Surface window) {
        QESurfaceConfiguration configuration = Screen.configuration(true);
        configuration.mBackgroundThreadCount = 1;
        QESurface surface = new QESurface(new QEVector2f(4, 4), configuration);
        Screen.context().attachToNativeWindow(surface, window, configuration);
        surface.setSize(surface.getSize());
        return new WeakReference<>(surface);
    }
}
