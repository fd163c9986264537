// What an application does most with widgets, from Java and beside the same on the engine's widgets in C++.

#include "benchmark/group.h"
#include "benchmark/table.h"
#include "jni/java_lookup.h"
#include "testing/engine/layer_window.h"
#include "ui/widgets/kinds/widget_bitmap.h"
#include "ui/widgets/surface.h"

#include <functional>
#include <vector>

namespace benchmark {

namespace {

using namespace Mirath::UIEngine;
using namespace Qenx::JavaWrapper;

constexpr int side = 512;
constexpr int widgetCount = 1'000;
constexpr int depth = 5;

// Constant initialisation runs no code at program start; the class is asked for later, through
// get(env), once a virtual machine exists.
constinit JavaClass callsClass("WidgetCalls");

// The same as WidgetCalls.java, except that the canvas paints nothing.
class EngineWidgets {
public:
    // Builds three things under one screen: a parent with 1,000 children in a row, a chain of
    // nested widgets, and the canvas on top.
    EngineWidgets() {
        stage.surface->addScreen(screen);
        const SmartPtr<Widget> parent = add(*screen);
        for (int i = 0; i < widgetCount; ++i)
            row.push_back(add(*parent));
        // Gives the row its first places, 1, 7, 13 and so on, since turn goes from 0 to 1 here.
        move();
        deepest = add(*screen);
        // Starts at 1 because the widget added to the screen is the first level: one and four more
        // make five.
        for (int level = 1; level < depth; ++level)
            deepest = add(*deepest);
        canvas->setSize({side, side});
        screen->addWidget(canvas);
    }

    void move() {
        // Flips between 0 and 1, so each call gives every widget a position other than its last:
        // the third goes from 12 to 13 and back. Without it, a repeated call would set the same
        // values again.
        turn ^= 1;
        for (std::size_t i = 0; i < row.size(); ++i)
            row[i]->setPosition(Vector2f(float(i * 6 + turn), 0));
    }
    void focusDeepest() { deepest->setFocus(); }
    void pressLetter() { stage.surface->onKeyEvent(KeyEvent(30, 1, "", 0)); }
    // Widget 500 of 1,000, so that the focus has siblings on both sides.
    void focusRow() { row[row.size() / 2]->setFocus(); }
    // The codes 21 and 22 take turns, so presses undo each other and the focus does not wander to
    // an end of the row. The same turn serves move, so the first code depends on the calls before.
    void pressArrow() { stage.surface->onKeyEvent(KeyEvent(21 + (turn ^= 1), 1, "", 0)); }
    void draw() { stage.waitUntilDrawn(); }
    void redrawPatch() {
        // The rectangle is given by its edges: from 64 to 96 is 32 pixels each way.
        canvas->invalidate({64, 64, 96, 96});
        draw();
    }

private:
    struct BlankCanvas final : WidgetBitmap {
        BlankCanvas() : WidgetBitmap({side, side}, 0) {}
        void onDraw(jobject /*bitmap*/) override {}
    };

    static SmartPtr<Widget> add(Widget& parent) {
        const SmartPtr<Widget> widget(new Widget({4, 4}));
        // The key rows give these widgets the focus, so they must be able to take it.
        widget->setFocusable(true);
        parent.addWidget(widget);
        return widget;
    }

    zel_testing::SurfaceWindow<Surface> stage{{.width = side, .height = side}};
    const SmartPtr<Screen> screen{new Screen({side, side}, {0, 0})};
    std::vector<SmartPtr<Widget>> row;
    SmartPtr<Widget> deepest;
    const SmartPtr<Widget> canvas{new BlankCanvas};
    unsigned turn = 0;
};

const Group group("ui", "widgets from Java, beside the same from C++", [] {
    // Comes first in the block, so that it is destroyed last, after the Java references and the
    // engine's window.
    const zel_testing::JavaVm vm(zel_testing::JavaVm::Checks::Off);
    JNIEnv* const env = vm.env();
    const jmethodID constructor = JavaMethod(callsClass, "<init>", "(IIIZ)V").get(env);
    const auto make = [&](jboolean busy) {
        return checkedRef(env,
                          env->NewObject(callsClass.get(env), constructor, side, widgetCount, depth, busy));
    };
    const auto plain = make(JNI_FALSE);
    const auto busy = make(JNI_TRUE);
    const auto inJava = [env](const auto& object, const char* method) {
        // The method is looked up once, when the row is built, so the lookup is not timed. The
        // target is a plain reference, valid only while plain or busy holds the object.
        return [env, target = object.get(), id = JavaMethod(callsClass, method, "()V").get(env)] {
            env->CallVoidMethod(target, id);
            // JNI allows few calls while an exception is pending, so each call is checked before
            // the next one.
            throwIfJavaExceptionPending(env);
        };
    };
    EngineWidgets engine;

    struct Step {
        void (EngineWidgets::*native)();
        const char* java;
    };
    // All three rows run the same pair of steps, each on its own object. The units say how many
    // operations one step holds: 1,000 for move, which sets that many positions.
    const auto compare = [&](const char* title, Step prepare, Step step, double units) {
        measure(
            title,
            {{"C++", std::bind_front(step.native, &engine), std::bind_front(prepare.native, &engine), units},
             {"Java", inJava(plain, step.java), inJava(plain, prepare.java), units},
             {"Java, listener and overrides", inJava(busy, step.java), inJava(busy, prepare.java), units}});
    };
    // As preparation it draws what the last step changed, so that this work does not fall into the
    // next timing.
    const Step draw{&EngineWidgets::draw, "draw"};
    compare("setPosition on 1,000 widgets, for each", draw, {&EngineWidgets::move, "move"}, widgetCount);
    compare("A key through five levels", {&EngineWidgets::focusDeepest, "focusDeepest"},
            {&EngineWidgets::pressLetter, "pressLetter"}, 1);
    compare("An arrow key among 1,000 siblings", {&EngineWidgets::focusRow, "focusRow"},
            {&EngineWidgets::pressArrow, "pressArrow"}, 1);
    compare("A frame that redraws 32 x 32 pixels of a canvas of 512 x 512", draw,
            {&EngineWidgets::redrawPatch, "redrawPatch"}, 1);
    // Both are closed while the virtual machine and the references still live.
    inJava(plain, "close")();
    inJava(busy, "close")();
});

} // namespace

} // namespace benchmark
