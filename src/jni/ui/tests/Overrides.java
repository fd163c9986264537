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

final class Overrides {
    private enum Mode { SUPER, REPLACE, THROW }

    /** Counts one method, and treats it by the mode; all others call super. */
    private static final class Spy {
        String watched = "";
        Mode mode;
        int calls;

        boolean ask(String method, BooleanSupplier inherited) {
            if (!method.equals(watched)) {
                return inherited.getAsBoolean();
            }
            calls++;
            if (mode == Mode.THROW) {
                throw new IllegalStateException("thrown by the test");
            }
            return mode == Mode.SUPER && inherited.getAsBoolean();
        }

        void run(String method, Runnable inherited) {
            ask(method, () -> {
                inherited.run();
                return true;
            });
        }
    }

    private static final List<Function<Spy, QEWidget>> KINDS = List.of(
        spy -> new QEWidget(Kit.SIZE) {
            @Override public void invalidate() { spy.run("invalidate", super::invalidate); }
            @Override public void invalidate(RectF r) { spy.run("area " + r.left + r.bottom, () -> super.invalidate(r)); }
            @Override public boolean onKeyEvent(QEKeyEvent e) { return !spy.ask("onKeyEvent", () -> !super.onKeyEvent(e)); }
            @Override public boolean dispatchKeyEvent(QEKeyEvent e) { return spy.ask("dispatch", () -> super.dispatchKeyEvent(e)); }
            @Override public boolean isFocusable() { return spy.ask("isFocusable", super::isFocusable); }
            @Override public void setFocusable(boolean on) { spy.run("setFocusable", () -> super.setFocusable(on)); }
            @Override public boolean isInFocus() { return spy.ask("isInFocus", super::isInFocus); }
            @Override public void clearFocus() { spy.run("clearFocus", super::clearFocus); }
            @Override public void onFocusChanged() { spy.run("onFocusChanged", super::onFocusChanged); }
        },
        spy -> new QEWidgetCanvas(Kit.SIZE, Kit.ARGB) {
            @Override public void onDraw(Canvas canvas) {}
            @Override public void invalidate() { spy.run("invalidate", super::invalidate); }
            @Override public void invalidate(RectF r) { spy.run("area " + r.left + r.bottom, () -> super.invalidate(r)); }
            @Override public boolean onKeyEvent(QEKeyEvent e) { return !spy.ask("onKeyEvent", () -> !super.onKeyEvent(e)); }
            @Override public boolean dispatchKeyEvent(QEKeyEvent e) { return spy.ask("dispatch", () -> super.dispatchKeyEvent(e)); }
            @Override public boolean isFocusable() { return spy.ask("isFocusable", super::isFocusable); }
            @Override public void setFocusable(boolean on) { spy.run("setFocusable", () -> super.setFocusable(on)); }
            @Override public boolean isInFocus() { return spy.ask("isInFocus", super::isInFocus); }
            @Override public void clearFocus() { spy.run("clearFocus", super::clearFocus); }
            @Override public void onFocusChanged() { spy.run("onFocusChanged", super::onFocusChanged); }
        },
        spy -> new QEWidgetImage(Kit.SIZE, Kit.RED) {
            @Override public void invalidate() { spy.run("invalidate", super::invalidate); }
            @Override public void invalidate(RectF r) { spy.run("area " + r.left + r.bottom, () -> super.invalidate(r)); }
            @Override public boolean onKeyEvent(QEKeyEvent e) { return !spy.ask("onKeyEvent", () -> !super.onKeyEvent(e)); }
            @Override public boolean dispatchKeyEvent(QEKeyEvent e) { return spy.ask("dispatch", () -> super.dispatchKeyEvent(e)); }
            @Override public boolean isFocusable() { return spy.ask("isFocusable", super::isFocusable); }
            @Override public void setFocusable(boolean on) { spy.run("setFocusable", () -> super.setFocusable(on)); }
            @Override public boolean isInFocus() { return spy.ask("isInFocus", super::isInFocus); }
            @Override public void clearFocus() { spy.run("clearFocus", super::clearFocus); }
            @Override public void onFocusChanged() { spy.run("onFocusChanged", super::onFocusChanged); }
        },
        spy -> new QEWidgetSurface(Kit.SIZE, new Kit.Renderer()) {
            @Override public void invalidate() { spy.run("invalidate", super::invalidate); }
            @Override public void invalidate(RectF r) { spy.run("area " + r.left + r.bottom, () -> super.invalidate(r)); }
            @Override public boolean onKeyEvent(QEKeyEvent e) { return !spy.ask("onKeyEvent", () -> !super.onKeyEvent(e)); }
            @Override public boolean dispatchKeyEvent(QEKeyEvent e) { return spy.ask("dispatch", () -> super.dispatchKeyEvent(e)); }
            @Override public boolean isFocusable() { return spy.ask("isFocusable", super::isFocusable); }
            @Override public void setFocusable(boolean on) { spy.run("setFocusable", () -> super.setFocusable(on)); }
            @Override public boolean isInFocus() { return spy.ask("isInFocus", super::isInFocus); }
            @Override public void clearFocus() { spy.run("clearFocus", super::clearFocus); }
            @Override public void onFocusChanged() { spy.run("onFocusChanged", super::onFocusChanged); }
        });

    /** A widget between a parent and a child that notes what reaches it. */
    private static final class Tree {
        final Spy spy = new Spy();
        final Screen screen;
        final QEWidget parent;
        final QEWidget widget;
        final QEWidget child;
        boolean reached;

        Tree(Screen screen, Function<Spy, QEWidget> kind) {
            this.screen = screen;
            parent = Kit.add(screen, new QEWidget(Kit.SIZE));
            widget = Kit.add(parent, kind.apply(spy));
            child = Kit.add(widget, new QEWidget(Kit.SIZE) {
                @Override public void invalidate() { reached = true; }
                @Override public boolean onKeyEvent(QEKeyEvent event) { return reached = true; }
            });
        }
    }

    /** Without an effect the engine's own method does nothing. */
    private record Case(String method, Consumer<Tree> prepare, Consumer<Tree> cause, Predicate<Tree> effect) {}

    private static final List<Case> CASES = List.of(
        new Case("invalidate", t -> {}, t -> t.parent.invalidate(), t -> t.reached),
        new Case("area 1.04.0", t -> {}, t -> QEWithin.invalidateArea(t.widget), t -> t.reached),
        new Case("onKeyEvent", t -> Kit.focus(t.widget), t -> t.reached = !Kit.press(t.screen, Kit.LETTER), t -> t.reached),
        new Case("dispatch", t -> Kit.focus(t.child), t -> Kit.press(t.screen, Kit.LETTER), t -> t.reached),
        new Case("isFocusable", t -> t.widget.setFocusable(true), t -> t.widget.setFocus(), t -> t.widget.isInFocus()),
        new Case("setFocusable", t -> {}, t -> QEWithin.setFocusable(t.widget), t -> t.widget.isFocusable()),
        new Case("isInFocus", t -> Kit.focus(t.widget), t -> t.widget.showCursor(Kit.SIZE, Kit.SIZE, Kit.RED),
                t -> QEWithin.getLayersCount(t.widget) == 1),
        new Case("clearFocus", t -> Kit.focus(t.widget), t -> t.widget.setFocusable(false), t -> !t.widget.isInFocus()),
        new Case("onFocusChanged", t -> t.widget.setFocusable(true), t -> t.widget.setFocus(), null));

    static void areReachedByTheEngine() {
        try (Screen screen = new Screen(16, 8)) {
            for (Function<Spy, QEWidget> kind : KINDS) {
                for (Case c : CASES) {
                    for (Mode mode : Mode.values()) {
                        check(new Tree(screen, kind), c, mode);
                    }
                }
            }
        }
    }

    private static void check(Tree tree, Case c, Mode mode) {
        String what = tree.widget.getClass().getSuperclass().getSimpleName() + " " + c.method + " " + mode;
        c.prepare.accept(tree);
        tree.reached = false;
        tree.spy.watched = c.method;
        tree.spy.mode = mode;
        if (mode == Mode.THROW) {
            Kit.refused("thrown by the test", () -> c.cause.accept(tree));
        } else {
            c.cause.accept(tree);
            Check.that(c.effect == null || c.effect.test(tree) == (mode == Mode.SUPER), what);
        }
        Check.that(tree.spy.calls == 1, what + ": " + tree.spy.calls + " calls");
        tree.spy.watched = "";
        tree.screen.surface.removeW(tree.parent);
    }

    static void ofACanvasAreReached() {
        try (Screen screen = new Screen(16, 8)) {
            int[] draws = {0};
            QEWidgetCanvas canvas = Kit.add(screen, new QEWidgetCanvas(Kit.SIZE, Kit.ARGB) {
                @Override public void setCanvasScale(QEVector2f scale) {
                    if (scale.getX() < 3) {
                        super.setCanvasScale(scale);
                    }
                }
                @Override public void onDraw(Canvas on) {
                    super.onDraw(on);
                    draws[0]++;
                }
            });
            canvas.setCanvasScale(2, 1);
            canvas.setCanvasScale(3, 1);
            Check.equal(new QEVector2f(2, 1), canvas.getCanvasScale());
            screen.draw();
            Check.equal(1, draws[0]);

            QEWidgetCanvas bare = Kit.add(screen, new QEWidgetCanvas(Kit.SIZE, Kit.ARGB) {});
            Kit.refused("Attempted to invoke pure virtual method Qenx::WidgetCanvas::onDraw.", bare::makeScreenShot);
        }
    }

    static void ofAListenerGetTheVeryWidget() {
        try (Screen screen = new Screen(16, 8)) {
            QEWidget widget = Kit.add(screen, new QEWidgetImage(Kit.SIZE, Kit.RED));
            List<Object> heard = new ArrayList<>();
            QEWidgetListener listener = new QEWidgetListener() {
                private boolean note(QEWidget from, String what, Object value) {
                    return heard.addAll(List.of(from == widget ? what : "a stranger", value));
                }
                @Override public void onSizeChanged(QEWidget w, QEVector2f v) { note(w, "size", v); }
                @Override public void onPositionChanged(QEWidget w, QEVector3f v) { note(w, "position", v); }
                @Override public void onRotationChanged(QEWidget w, QEQuaternion v) { note(w, "rotation", v); }
                @Override public void onScaleChanged(QEWidget w, QEVector3f v) { note(w, "scale", v); }
                @Override public void onLocalTransformChanged(QEWidget w, QEMatrix4f v) { note(w, "transform", v); }
                @Override public void onOpacityChanged(QEWidget w, float v) { note(w, "opacity", v); }
                @Override public void onStarted(QEWidget w) { note(w, "started", 0); }
                @Override public void onFinished(QEWidget w) { note(w, "finished", 0); }
                @Override public boolean onKeyEvent(QEKeyEvent e, QEWidget w) { return note(w, "key", e.getKeyCode()); }
            };
            widget.setWidgetTransformationListener(listener);
            widget.setKeyEventListener(listener);
            widget.setWidgetAnimationListener(listener);
            widget.setSize(1, 2);
            widget.setPosition(3, 4);
            widget.setRotation(new QEQuaternion(0, 1, 0, 0));
            widget.setScale(5, 6);
            widget.setLocalTransform(QEMatrix4f.identity());
            widget.setOpacity(1.5f);
            Kit.focus(widget);
            Check.that(Kit.press(screen, Kit.LETTER), "consumed");
            widget.addAnimation(Kit.fade(20));
            Screen.waitUntil(() -> heard.contains("finished"), "no end");
            widget.setWidgetTransformationListener(null);
            widget.setSize(7, 7);
            listener.delete();
            Check.that(!Kit.press(screen, Kit.LETTER), "a deleted listener consumes nothing");
            Check.equal(List.of("size", new QEVector2f(1, 2), "position", new QEVector3f(3, 4, 0),
                    "rotation", new QEQuaternion(0, 1, 0, 0), "scale", new QEVector3f(5, 6, 1),
                    "transform", QEMatrix4f.identity(), "opacity", 1f, "key", Kit.LETTER, "started", 0, "finished", 0), heard);
        }
    }

    /** The machine's checks complain long before a thousand have piled up. */
    static void leaveNoLocalReferenceBehind() {
        try (Screen screen = new Screen(16, 8)) {
            int[] asked = {0};
            QEWidget parent = Kit.add(screen, new QEWidget(Kit.SIZE));
            List<QEWidget> row = new ArrayList<>();
            for (int i = 0; i < 1000; i++) {
                row.add(Kit.add(parent, new QEWidget(Kit.SIZE) {
                    @Override public boolean isFocusable() { return ++asked[0] > 0; }
                }));
                row.get(i).setPosition(20 * i, 0);
            }
            row.get(0).setFocus();
            Check.that(Kit.press(screen, Kit.RIGHT) && row.get(1).isInFocus() && asked[0] >= 1000, "the neighbour");
        }
    }
}
