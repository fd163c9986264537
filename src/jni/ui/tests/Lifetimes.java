import android.graphics.*;
import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.ui.*;
import com.corvane.android.sdk.zel.vi.*;
import com.corvane.android.sdk.zel.within.QEWithin;
import java.util.*;
import java.util.concurrent.CompletableFuture;
import java.util.function.*;
import testing.Check;
import testing.Screen;

final class Lifetimes {
    private static final Set<String> HEARD = Collections.synchronizedSet(new TreeSet<>());

    /** Only weak references to what it adds come back. */
    private static List<java.lang.ref.WeakReference<Object>> populate(QEWidget parent) {
        QEWidget child = Kit.add(parent, new QEWidgetSurface(Kit.SIZE, new Kit.Renderer() {
            @Override public void onDraw(int texture) { HEARD.add("renderer"); }
        }) {
            @Override public boolean onKeyEvent(QEKeyEvent event) { return HEARD.add("override"); }
        });
        QEWidgetListener listener = new QEWidgetListener() {
            @Override public boolean onKeyEvent(QEKeyEvent event, QEWidget from) { return !HEARD.add("listener"); }
        };
        child.setKeyEventListener(listener);
        child.setWidgetTransformationListener(listener);
        child.setWidgetTransformationListener(null); // it still stands in the other place
        Kit.focus(child);
        QEWithin.watchEnd(child);
        new QEWidget(Kit.SIZE).removeW(child);
        parent.getSurface().removeW(child);
        QELayer layer = new QELayer();
        layer.setName("own");
        new QEWidgetDecorator(parent).addL(layer);
        return List.of(new java.lang.ref.WeakReference<>(child), new java.lang.ref.WeakReference<>(layer));
    }

    static void whatAShownTreeHoldsSurvivesUntilItIsRemoved() {
        QEVector2f point = new QEVector2f(1, 1);
        List<Consumer<QEWidget>> ofWidgets = List.of(p -> p.removeW(p.getWidgetAtPoint(point)), p -> p.removeW(0),
                QEWidget::removeAllW, p -> {
                    p.getWidgetAtPoint(point).delete();
                    p.removeW(0);
                });
        List<Consumer<QEWidgetDecorator>> ofLayers = List.of(d -> d.removeL(d.findLayerByName("own")), d -> d.removeL(0),
                QEWidgetDecorator::removeAllL, d -> {
                    d.findLayerByName("own").delete();
                    d.removeL(0);
                });
        try (Screen screen = new Screen(16, 8)) {
            QEWithin.watchEnd(Kit.add(screen, new QEWidget(Kit.SIZE)));
            Supplier<QEWidget> parent = () -> {
                QEWidget front = screen.surface.getWidgetAtPoint(point);
                return front.getParent() != null ? front.getParent() : front;
            };
            int ends = QEWithin.getEndsOnUiThread();
            for (int way = 0; way < ofWidgets.size(); way++) {
                var dropped = populate(parent.get());
                for (int i = 0; i < 10; i++) {
                    Check.collectGarbage();
                }
                screen.draw();
                HEARD.clear();
                Kit.press(screen, Kit.LETTER);
                parent.get().invalidate();
                screen.draw();
                Check.equal(Set.of("listener", "override", "renderer"), HEARD);

                ofWidgets.get(way).accept(parent.get());
                int expected = ++ends;
                Check.eventually(() -> screen.draw() != null && QEWithin.getEndsOnUiThread() == expected, "the child ends");
                Check.eventually(() -> dropped.get(0).get() == null, "the child goes");
                Check.that(dropped.get(1).get() != null, "the layer stays");
                ofLayers.get(way).accept(new QEWidgetDecorator(parent.get()));
                Check.eventually(() -> dropped.get(1).get() == null, "the layer goes");
            }
            screen.surface.removeW(0);
            int expected = ends + 1;
            Check.eventually(() -> QEWithin.getEndsOnUiThread() == expected, "the parent ends");
            Check.equal(0, QEWithin.getEndsElsewhere());
        }
    }

    /** The UI thread deletes the object when another has begun to report a matrix to it, and has yet to read that. */
    private static Object deleteWhileInUse(QEProxy object, BooleanSupplier isWhole) {
        CompletableFuture<Void> begun = new CompletableFuture<>();
        CompletableFuture<Void> deleted = new CompletableFuture<>();
        QEMatrix4f matrix = new QEMatrix4f() {
            @Override public float[] getData() {
                begun.complete(null);
                deleted.join();
                return super.getData();
            }
        };
        CompletableFuture<Object> answer = CompletableFuture.supplyAsync(
                () -> Settings.call(object, "updateTextureMatrix", matrix), work -> new Thread(work).start());
        begun.join();
        object.delete();
        Check.that(isWhole.getAsBoolean(), object + " is in use");
        deleted.complete(null);
        return answer.join();
    }

    static void deletingWaitsForAMatrix() {
        Screen.context();
        QEWidget widget = new QEWidgetSurface(Kit.SIZE, new Kit.Renderer());
        QEWithin.watchEnd(widget);
        deleteWhileInUse(widget, () -> QEWithin.getEndsOnUiThread() == 0);
        Screen.waitUntil(() -> QEWithin.getEndsOnUiThread() == 1, "the widget ends");

        QETexture2DVideoProperty texture = new QETexture2DVideoProperty("part");
        QETexture2DVideoPropertyWeakRef reference = new QETexture2DVideoPropertyWeakRef(texture);
        Check.equal(true, deleteWhileInUse(new QETexture2DVideoPropertyWeakRef(texture), reference::textureUpdated));
        deleteWhileInUse(texture, reference::textureUpdated);
        Screen.waitUntil(() -> !reference.textureUpdated(), "the texture ends");
    }

    /** A child with an animation whose listener throws when a removal ends it. */
    private static QEWidget addComplainer(QEWidget parent) {
        QEWidget child = Kit.add(parent, new QEWidget(Kit.SIZE));
        QEAnimation fade = Kit.fade(1_000_000);
        fade.setAnimationListener(new QEAnimationListenerBase() {
            @Override public void onDiscarded(int id) { throw new IllegalStateException("too late"); }
        });
        child.addAnimation(fade);
        return child;
    }

    static void aChildThatLeftIsLetGoThoughAListenerThrows() {
        List<BiConsumer<Screen, QEWidget>> removals = List.of((screen, child) -> child.getParent().removeAllW(),
                (screen, child) -> new QEWidget(Kit.SIZE).addW(child), (screen, child) -> screen.surface.addW(child));
        for (BiConsumer<Screen, QEWidget> removal : removals) {
            try (Screen screen = new Screen(16, 8)) {
                QEWidget child = addComplainer(Kit.add(screen, new QEWidget(Kit.SIZE)));
                var dropped = new java.lang.ref.WeakReference<>(child);
                Kit.refused("too late", () -> removal.accept(screen, dropped.get()));
                Check.that(!child.isAddedToSurface(), "it has left");
                child = null;
                Check.eventually(() -> dropped.get() == null, "the child goes");
            }
        }
    }

    private static QEWidget doomed() {
        QEWidget widget = new QEWidgetCanvas(Kit.SIZE, Kit.ARGB) {
            private void end() {
                if (getParent() != null && getName().equals("leaves")) {
                    getParent().removeW(this);
                }
                delete();
            }
            @Override public void onDraw(Canvas canvas) { end(); }
            @Override public void invalidate() { end(); }
            @Override public boolean onKeyEvent(QEKeyEvent event) { end(); return false; }
        };
        QEWidgetListener listener = new QEWidgetListener() {
            @Override public void onScaleChanged(QEWidget from, QEVector3f scale) { from.invalidate(); }
            @Override public void onSizeChanged(QEWidget from, QEVector2f size) { from.invalidate(); delete(); }
        };
        widget.setWidgetTransformationListener(listener);
        widget.setWidgetAnimationListener(listener);
        QEWithin.watchEnd(widget);
        return widget;
    }

    static void handlersMayDeleteTheirWidget() {
        try (Screen screen = new Screen(16, 8)) {
            QEWidget parent = Kit.add(screen, new QEWidget(Kit.SIZE));
            List<Consumer<QEWidget>> anywhere = List.of(w -> w.setScale(2, 2), w -> w.setSize(3, 3));
            List<Consumer<QEWidget>> causes = new ArrayList<>(anywhere);
            causes.addAll(List.of(w -> parent.invalidate(), w -> screen.draw(), QEWidget::makeScreenShot,
                    w -> { Kit.focus(w); Kit.press(screen, Kit.RIGHT); }));
            int ends = QEWithin.getEndsOnUiThread();
            for (Consumer<QEWidget> cause : anywhere) {
                cause.accept(doomed());
                Check.equal(++ends, QEWithin.getEndsOnUiThread());
            }
            for (Consumer<QEWidget> cause : causes) {
                for (String name : List.of("stays", "leaves")) {
                    QEWidget widget = Kit.add(parent, doomed());
                    widget.setName(name);
                    widget.addAnimation(Kit.fade(60_000));
                    cause.accept(widget);
                    Check.equal(0L, QEProxy.getCPtr(widget));
                    screen.draw();
                    parent.removeAllW();
                    int expected = ++ends;
                    Screen.waitUntil(() -> QEWithin.getEndsOnUiThread() == expected, "no end");
                }
            }
        }
    }
}
