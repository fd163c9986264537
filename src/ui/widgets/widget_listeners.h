#pragma once

// What a widget tells applications, on the UI thread. It owns none of them. Those that answer are asked
// before the widget's own handler, which true leaves out.

#include "ui/base/fwd.h"
#include "ui/widgets/events/key_event.h"
#include "ui/widgets/events/touch_event.h"
#include "ui/widgets/states.h"

namespace Mirath::UIEngine {

using MessageController::KeyEvent;
using MessageController::TouchEvent;

class Widget;

class TouchEventListener {
public:
    virtual ~TouchEventListener() = default;
    virtual bool onTouchEvent(const TouchEvent& event, Widget* widget) = 0;
};

class HoverEventListener {
public:
    virtual ~HoverEventListener() = default;
    virtual bool onHoverEvent(const TouchEvent& event, Widget* widget) = 0;
};

class KeyEventListener {
public:
    virtual ~KeyEventListener() = default;
    virtual bool onKeyEvent(const KeyEvent& event, Widget* widget) = 0;
};

class StatesChangeListener {
public:
    virtual ~StatesChangeListener() = default;
    virtual bool onStatesChanged(const std::vector<StatesItem>& items, Widget* widget) = 0;
};

// Hears of what is set through the widget, not of what is set on its root layer.
class WidgetTransformationListener {
public:
    virtual ~WidgetTransformationListener() = default;
    virtual void onSizeChanged(Widget* widget, const Vector2f& size) = 0;
    virtual void onPositionChanged(Widget* widget, const Vector3f& position) = 0;
    virtual void onRotationChanged(Widget* widget, const Quaternionf& rotation) = 0;
    virtual void onScaleChanged(Widget* widget, const Vector3f& scale) = 0;
    virtual void onLocalTransformChanged(Widget* widget, const Matrix4f& transform) = 0;
    virtual void onOpacityChanged(Widget* widget, float opacity) = 0;
};

} // namespace Mirath::UIEngine
