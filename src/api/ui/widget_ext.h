#pragma once

// The engine's widgets behind the handles. They hand the engine's calls to the handle, where Java may
// override them, and behave as the engine's own once it has ended. Their bodies own them. UI thread only.

#include "api/ui/widget.h"

namespace Qenx {

template <typename Engine>
class WidgetExtOf : public Engine {
public:
    using Engine::Engine;

    bool dispatchTouchEvent(const UIEngine::TouchEvent& event) override {
        Qenx::Widget* const owner = getOwner();
        return owner ? owner->dispatchTouchEvent(toRecord<TouchEvent>(event))
                     : Engine::dispatchTouchEvent(event);
    }
    bool onTouchEvent(const UIEngine::TouchEvent& event) override {
        Qenx::Widget* const owner = getOwner();
        return owner ? owner->onTouchEvent(toRecord<TouchEvent>(event)) : Engine::onTouchEvent(event);
    }
    bool onHoverEvent(const UIEngine::TouchEvent& event) override {
        Qenx::Widget* const owner = getOwner();
        return owner ? owner->onHoverEvent(toRecord<TouchEvent>(event)) : Engine::onHoverEvent(event);
    }
    bool onKeyEvent(const UIEngine::KeyEvent& event) override {
        Qenx::Widget* const owner = getOwner();
        return owner ? owner->onKeyEvent(toRecord<KeyEvent>(event)) : Engine::onKeyEvent(event);
    }
    bool dispatchKeyEvent(const UIEngine::KeyEvent& event) override {
        Qenx::Widget* const owner = getOwner();
        return owner ? owner->dispatchKeyEvent(toRecord<KeyEvent>(event)) : Engine::dispatchKeyEvent(event);
    }
    void invalidate(const Mirath::Math::Rectangle& area) override {
        Qenx::Widget* const owner = getOwner();
        return owner ? owner->invalidate(toJavaRect(area)) : Engine::invalidate(area);
    }

#define QENX_FORWARD(Result, name, parameters, arguments)                                                    \
    Result name parameters override {                                                                        \
        Qenx::Widget* const owner = getOwner();                                                              \
        return owner ? owner->name arguments : Engine::name arguments;                                       \
    }
    QENX_FORWARD(void, onSurfaceContextAttached, (), ())
    QENX_FORWARD(void, invalidate, (), ())
    QENX_FORWARD(void, onHoverChanged, (bool on), (on))
    QENX_FORWARD(bool, isFocusable, (), ())
    QENX_FORWARD(void, setFocusable, (bool on), (on))
    QENX_FORWARD(void, onFocusChanged, (), ())
    QENX_FORWARD(bool, isInFocus, (), ())
    QENX_FORWARD(void, clearFocus, (), ())
#undef QENX_FORWARD

protected:
    // Anew for each call, since any may end the handle.
    [[nodiscard]] Qenx::Widget* getOwner() const {
        return fromNative(this);
    }
};

class WidgetExt final : public WidgetExtOf<UIEngine::Widget> {
public:
    using WidgetExtOf::WidgetExtOf;
};

} // namespace Qenx
