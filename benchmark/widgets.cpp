// What input costs in a large tree of widgets, and what a widget adds to the setters of its layer.

#include "benchmark/group.h"
#include "benchmark/table.h"
#include "testing/engine/layer_window.h"
#include "ui/widgets/surface.h"

namespace benchmark {

namespace {

using namespace Mirath::UIEngine;
using Mirath::MessageController::KeyCode;

constexpr int columns = 40;
constexpr int rows = 25;
constexpr float side = 10;

struct Button : Widget {
    Button() : Widget({side, side}) { setFocusable(true); }
    // Returning true claims the touch, which makes the button the target of the gesture.
    bool onTouchEvent(const TouchEvent& /*event*/) override { return true; }
};

SmartPtr<Widget> addButton(Widget& parent, const Vector2f& position) {
    const SmartPtr<Widget> button(new Button);
    button->setPosition(position);
    parent.addWidget(button);
    return button;
}

TouchEvent touchAt(float x, float y) {
    TouchEvent event;
    event.setPointers({{.rawX = x, .rawY = y}});
    return event;
}

void measureWidgets() {
    const zel_testing::JavaVm vm(zel_testing::JavaVm::Checks::Off);
    // 40 x 10 by 25 x 10 gives 400 x 250, so the grid fills the window exactly.
    zel_testing::SurfaceWindow<Surface> stage({.width = int(columns * side), .height = int(rows * side)});
    Surface& surface = *stage.surface;
    const SmartPtr<Screen> screen(new Screen(surface.getSize(), {0, 0}));
    surface.addScreen(screen);
    for (int i = 0; i < columns * rows; ++i)
        addButton(*screen, {float(i % columns) * side, float(i / columns) * side});
    // The second button is the first of five levels. Each further one lies at 0, 0 in its parent
    // and has the same size, so one point hits the whole chain.
    SmartPtr<Widget> deepest = screen->getWidget(1U);
    for (int level = 1; level < 5; ++level)
        deepest = addButton(*deepest, {0, 0});
    screen->getWidget(unsigned(columns * rows / 2))->setFocus();
    stage.waitUntilDrawn();

    // The point 5, 5 is the middle of the first button added; 15, 5 below is the middle of the
    // second, which holds the chain.
    const TouchEvent onBackMost = touchAt(side / 2, side / 2);
    const TouchEvent onDeepest = touchAt(side * 3 / 2, side / 2);
    // If the deepest widget still has the gesture, there is nothing to do. Otherwise the first
    // touch happens here, untimed, so that the step measures only the events that follow it.
    const auto beginDeepGesture = [&] {
        if (surface.getTouchTarget() == deepest.get())
            return;
        surface.resetTouchedScreen();
        surface.onTouchEvent(onDeepest);
    };
    // Right and left take turns, so the focus is back at button 500 after two presses and never
    // runs to the edge.
    const KeyEvent arrows[] = {{KeyCode::Right, 0, "", 0}, {KeyCode::Left, 0, "", 0}};
    unsigned presses = 0;
    measure(
        "Input among 1,000 widgets",
        {{"a touch that hits the back-most", [&] { surface.onTouchEvent(onBackMost); },
          [&] { surface.resetTouchedScreen(); }},
         {"a move in a gesture five levels deep", [&] { surface.onTouchEvent(onDeepest); }, beginDeepGesture},
         {"an arrow key", [&] { surface.onKeyEvent(arrows[presses++ % 2]); }}});

    // One call is too short to time well, so a step makes 1,000 and reports them as units. Each x
    // differs from the one before, also from 999 to 0 between two steps.
    constexpr int calls = 1000;
    const auto moveOften = [](auto& moved) {
        for (int i = 0; i < calls; ++i)
            moved.setPosition(Vector2f(float(i), 0));
    };
    const SmartPtr<WidgetLayer> layer = stage.add({0, 0}, {side, side});
    measure("setPosition", {{.name = "of a layer", .step = [&] { moveOften(*layer); }, .units = calls},
                            {.name = "of a widget", .step = [&] { moveOften(*deepest); }, .units = calls}});
}

const Group group("widgets", "touches and keys among many widgets", measureWidgets);

} // namespace

} // namespace benchmark
