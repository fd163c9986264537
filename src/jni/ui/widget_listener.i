// The listener of widgets, with addresses. Its subclass in java/ takes objects.

%{
#include "api/ui/widget.h"
%}

%rename(QEWidgetListenerBase) Qenx::WidgetListener;
%feature("director") Qenx::WidgetListener;

namespace Qenx {

/** The type that the engine calls, with native addresses. Extend {@link QEWidgetListener} instead. */
class WidgetListener {
public:
    /** For subclasses. */
    WidgetListener();
    virtual ~WidgetListener();
    /** @hidden The widget at this address has another size. */
    virtual void onSizeChanged(Widget* address, const Vector2f& size);
    /** @hidden The widget at this address was given a position. */
    virtual void onPositionChanged(Widget* address, const Vector3f& position);
    /** @hidden The widget at this address was given a rotation. */
    virtual void onRotationChanged(Widget* address, const Quaternion& rotation);
    /** @hidden The widget at this address was given a scale. */
    virtual void onScaleChanged(Widget* address, const Vector3f& scale);
    /** @hidden The widget at this address was given a local transform. */
    virtual void onLocalTransformChanged(Widget* address, const Matrix4f& transform);
    /** @hidden The widget at this address was given an opacity. */
    virtual void onOpacityChanged(Widget* address, float opacity);
    /** @hidden The widget at this address has begun to have animations. */
    virtual void onStarted(Widget* address);
    /** @hidden The widget at this address has no animations left. */
    virtual void onFinished(Widget* address);
    /** @hidden A key for the widget at this address. True consumes it. Override without calling super. */
    virtual bool onKeyEvent(const KeyEvent& event, Widget* address) = 0;
};

} // namespace Qenx
