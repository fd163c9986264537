/*
 * Builds touch and key events by hand and sets up a widget tree for a test to send them through. A
 * `Probe` passes the name of a virtual call to `onHook`, then answers from its own fields or from
 * the base. `WidgetStage` makes the surface and its screen first, and `addChild` hangs probes
 * below them. `recordsOf` runs a step and returns what one module has logged.
 */
#pragma once

// A surface with one screen in a window, and widgets that tell a test of all that reaches them.

#include "core/logging/logging.h"
#include "platform/log/log_capture.h"
#include "testing/engine/layer_window.h"
#include "testing/engine/refusal.h"
#include "ui/widgets/surface.h"

#include <cmath>
#include <functional>

namespace Mirath::UIEngine {

using MessageController::KeyCode;
using MessageController::TouchAction;
using System::refusalOf;

inline constexpr uint32_t down = 0, move = 2, up = TouchAction::Up, hoverMove = 8;

// Only the action and the raw point are given; the members left out take their defaults.
inline TouchEvent::Pointer finger(uint32_t action, float x, float y) {
    return {.action = action, .rawX = x, .rawY = y};
}

inline TouchEvent touch(const std::vector<TouchEvent::Pointer>& pointers) {
    TouchEvent event;
    event.setPointers(pointers);
    return event;
}

inline TouchEvent touch(uint32_t action, float x, float y) {
    return touch({finger(action, x, y)});
}

inline KeyEvent key(uint32_t code, const std::string& character = {}) {
    return {code, 0, character, 0};
}

// Each hook is named to `onHook` before the base does its work.
template <typename Base = Widget>
struct Probe : Base {
    using Base::Base;
    using Base::invalidate;

    // The comma runs `tell` first, so a hook that throws keeps the event from `onEvent`. Touch and
    // hover share that handler, and without one the event counts as not consumed.
    bool onTouchEvent(const TouchEvent& event) override { return tell("touch"), onEvent && onEvent(event); }
    bool onHoverEvent(const TouchEvent& event) override { return tell("hover"), onEvent && onEvent(event); }
    bool onKeyEvent(const KeyEvent& /*event*/) override { return tell("key"), takesKeys; }
    bool requestChildFocus(Widget* child) override { return tell("request"), Base::requestChildFocus(child); }
    bool isFocusable() override { return tell("isFocusable"), Base::isFocusable(); }
    // With `claimsFocus` the base is not asked, so a probe can report a focus that the path does
    // not give it.
    bool isInFocus() override { return tell("isInFocus"), claimsFocus || Base::isInFocus(); }
    void clearFocus() override {
        tell("clearFocus");
        // Stands for an override that does not give up the focus when asked.
        if (!ignoresClearFocus)
            Base::clearFocus();
    }
    // The base's form with an area calls this one, so both are reported under the same name.
    void invalidate() override { tell("invalidate"), Base::invalidate(); }
    // From here down the base is not called, so `handleFocusChanged` does not run for a probe.
    void onFocusChanged() override { tell("focusChanged"); }
    void onHoverChanged(bool /*hovered*/) override { tell("hoverChanged"); }
    void onAttachedToParent() override { tell("attached"); }
    void onDetachedFromParent() override { tell("detached"); }
    void onSizeChanged() override { tell("size"); }
    void onScaleChanged() override { tell("scale"); }
    void onStatesChanged(const std::vector<StatesItem>& /*items*/) override { tell("states"); }
    void onSurfaceContextAttached() override { tell("context"); }

    void tell(const std::string& hook) {
        if (onHook)
            onHook(hook);
    }

    std::function<void(const std::string& hook)> onHook;
    std::function<bool(const TouchEvent&)> onEvent;
    bool takesKeys = false;
    bool claimsFocus = false;
    bool ignoresClearFocus = false;
};

// A new front-most child. The arguments are those of the kind's constructor before the size.
template <typename Kind = Probe<>, typename... Arguments>
SmartPtr<Kind> addChild(Widget& parent, const Vector2f& position, const Vector2f& size,
                        const Arguments&... arguments) {
    const SmartPtr<Kind> child(new Kind(arguments..., size));
    child->setPosition(position);
    parent.addWidget(child);
    return child;
}

inline SmartPtr<Probe<>> addFocusable(Widget& parent, const Vector2f& position = {},
                                      const Vector2f& size = {10, 10}) {
    const SmartPtr<Probe<>> child = addChild(parent, position, size);
    child->setFocusable(true);
    return child;
}

struct WidgetStage : zel_testing::SurfaceWindow<Surface> {
    explicit WidgetStage(const zel_testing::SurfaceOptions& options = {.width = 100, .height = 100})
        : SurfaceWindow(options) {}

    SmartPtr<Probe<Screen>> addScreen(const Vector2f& position, const Vector2f& size) {
        const SmartPtr<Probe<Screen>> added(new Probe<Screen>(size, position));
        surface->addScreen(added);
        return added;
    }

    // The base class is initialised before this member, so `surface` exists when `addScreen` uses
    // it.
    SmartPtr<Probe<Screen>> screen = addScreen({}, surface->getSize());
};

using Texts = std::vector<std::string>;

// What a module logs during a step, with debug information on.
inline Texts recordsOf(const std::string& module, const std::function<void()>& step) {
    // Has to be there before the step runs, and until its records are read.
    const platform::LogCapture capture;
    Logging::Logging::setDebugInfoEnabled(true);
    step();
    Logging::Logging::setDebugInfoEnabled(false);
    Texts texts;
    for (const platform::LogRecord& record : capture.records()) {
        // For `Widget` this takes the tags `Widget` and `UI.Widget`, but not `MyWidget`.
        if (record.tag == module || record.tag.ends_with("." + module))
            texts.push_back(record.text.substr(record.text.find(") ") + 2)); // after the thread
    }
    return texts;
}

} // namespace Mirath::UIEngine
