#pragma once

// What widgets tell the application. Java implements and owns the listeners; the engine calls their adapters,
// on the UI thread. A widget is passed as its handle, null when it has none.

#include "api/base/adapter.h"
#include "api/base/value_types.h"

namespace Qenx {

class KeyEvent;
class Widget;

class WidgetTransformationListener : public virtual AdapterOwner {
public:
    virtual ~WidgetTransformationListener() = default;
    virtual void onSizeChanged(Widget* /*widget*/, const Vector2f& /*size*/) {}
    virtual void onPositionChanged(Widget* /*widget*/, const Vector3f& /*position*/) {}
    virtual void onRotationChanged(Widget* /*widget*/, const Quaternion& /*rotation*/) {}
    virtual void onScaleChanged(Widget* /*widget*/, const Vector3f& /*scale*/) {}
    virtual void onLocalTransformChanged(Widget* /*widget*/, const Matrix4f& /*transform*/) {}
    virtual void onOpacityChanged(Widget* /*widget*/, float /*opacity*/) {}
};

class KeyEventListener : public virtual AdapterOwner {
public:
    virtual ~KeyEventListener() = default;
    // True consumes the event.
    virtual bool onKeyEvent(const KeyEvent& event, Widget* widget) = 0;
};

class WidgetAnimationListener : public virtual AdapterOwner {
public:
    virtual ~WidgetAnimationListener() = default;
    virtual void onStarted(Widget* widget) = 0;
    virtual void onFinished(Widget* widget) = 0;
};

class WidgetListener : public WidgetTransformationListener,
                       public KeyEventListener,
                       public WidgetAnimationListener {
public:
    void onStarted(Widget* /*widget*/) override {}
    void onFinished(Widget* /*widget*/) override {}
};

} // namespace Qenx
