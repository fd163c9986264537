#pragma once

// The handle of a widget, and the base of those of its kinds. The proxy owns it; a widget on show is touched
// on the UI thread alone. Overrides and listeners may end the handle, so whatever can run Java works on a
// copy of the shared pointer and leaves the handle alone afterwards.

#include "api/animation/animation.h"
#include "api/ui/key_event.h"
#include "api/ui/touch_event.h"
#include "api/ui/widget_listeners.h"
#include "api/vi/capturable.h"
#include "api/vi/conversions.h"
#include "api/vi/filter.h"
#include "core/math/rotations.h"
#include "ui/widgets/widget.h"

#include <cstdint>
#include <memory>
#include <string>

namespace Qenx {

class VISurface;

// An event of the engine as a KeyEvent or TouchEvent, and the way back.
template <typename Record, typename Event>
[[nodiscard]] Record toRecord(const Event& event) {
    Record record;
    fromNative(event, record);
    return record;
}
template <typename Event, typename Record>
[[nodiscard]] Event toEvent(const Record& record) {
    Event event;
    toNative(record, event);
    return event;
}

class Widget : public Capturable {
public:
    using Native = UIEngine::Widget;

    explicit Widget(const Vector2f& size);
    ~Widget() override;

    // Keeps the engine's widget alive whatever Java deletes meanwhile.
    [[nodiscard]] SmartPtr<Native> getNative() const { return body().getShared(); }

    // What the engine's widget calls in place of its own operations. These bodies name the engine's class,
    // since a virtual call would come back here.
    virtual void onSurfaceContextAttached() {}
    virtual bool onTouchEvent(const TouchEvent& event);
    virtual void invalidate() { getNative()->Native::invalidate(); }
    virtual void invalidate(const Rect& area) { getNative()->Native::invalidate(toNativeRect(area)); }
    virtual bool dispatchTouchEvent(const TouchEvent& event);
    virtual void onHoverChanged(bool /*hovered*/) {}
    virtual bool onHoverEvent(const TouchEvent& /*event*/) { return false; }
    virtual bool onKeyEvent(const KeyEvent& event);
    virtual bool dispatchKeyEvent(const KeyEvent& event);
    virtual bool isFocusable() { return getNative()->Native::isFocusable(); }
    virtual void setFocusable(bool focusable) { getNative()->Native::setFocusable(focusable); }
    virtual bool isInFocus() { return native().Native::isInFocus(); }
    virtual void clearFocus() { getNative()->Native::clearFocus(); }
    virtual void onFocusChanged() { getNative()->Native::onFocusChanged(); }

    bool setFocus() { return getNative()->setFocus(); }
    [[nodiscard]] bool isTouchFocusable() const { return native().isTouchFocusable(); }
    void setTouchFocusable(bool focusable) { native().setTouchFocusable(focusable); }

    // widget.cpp: the tree. Adding gives the child's id, or -1 when it was at that place already.
    void setName(const std::string& name) { native().setName(name); }
    [[nodiscard]] std::string getName() const { return native().getName(); }
    int addW(Widget& child);
    int addW(Widget& child, std::uint32_t position);
    void removeW(Widget& child) { getNative()->removeWidget(child.getNative()); }
    void removeW(std::uint32_t index) { getNative()->removeWidget(index); }
    void removeAllW() { getNative()->removeAllWidgets(); }
    void swapW(Widget& a, Widget& b) { getNative()->swapWidgets(a.getNative(), b.getNative()); }
    void bringToF();
    void bringWToF(std::uint32_t index) { getNative()->bringWidgetToFront(index); }
    void bringWToF(const Widget& child) { getNative()->bringWidgetToFront(child.getNative()); }
    void sendToB();
    void sendWToB(std::uint32_t index) { getNative()->sendWidgetToBack(index); }
    void sendWToB(const Widget& child) { getNative()->sendWidgetToBack(child.getNative()); }
    [[nodiscard]] Widget* getChild(std::uint32_t index) const;
    [[nodiscard]] Widget* getParent() const;
    [[nodiscard]] VISurface* getSurface() const;
    [[nodiscard]] bool isAddedToSurface() const { return native().isAddedToSurface(); }

    // widget.cpp: points of the window. `planar` leaves out rotations and the camera.
    [[nodiscard]] Widget* getWidgetAtPoint(const Vector2f& point) const;
    [[nodiscard]] Vector2f getLocationInWindow(const Vector2f& point, bool planar) const {
        return native().getLocationInWindow(point, planar);
    }
    [[nodiscard]] Vector2f getLocationInWindow(float x, float y, bool planar) const {
        return getLocationInWindow(Vector2f(x, y), planar);
    }
    [[nodiscard]] bool isRawPointOnWidget(const Vector2f& point, bool planar) const;
    [[nodiscard]] bool isRawPointOnWidget(float x, float y, bool planar) const {
        return isRawPointOnWidget(Vector2f(x, y), planar);
    }
    [[nodiscard]] bool isLocalPointOnWidget(const Vector2f& point) const {
        return getNative()->isLocalPointOnWidget(point);
    }
    [[nodiscard]] bool isLocalPointOnWidget(float x, float y) const {
        return isLocalPointOnWidget(Vector2f(x, y));
    }

    // Its place
    void setSize(const Vector2f& size) { getNative()->setSize(size); }
    void setSize(float width, float height) { setSize(Vector2f(width, height)); }
    [[nodiscard]] Vector2f getSize() const { return native().getSize(); }
    // Unlike the engine's, it leaves the content's pivot alone.
    void setPivots(const Vector3f& pivot);
    void setPivots(const Vector2f& pivot) { setPivots(pivot.x, pivot.y); }
    void setPivots(float x, float y, float z = 0) { setPivots(Vector3f(x, y, z)); }
    void setRotation(const Quaternion& rotation) { getNative()->setRotation(rotation); }
    void setRotation(float x, float y, float z) { setRotation(Vector3f(x, y, z)); }
    void setRotation(const Vector3f& angles) {
        setRotation(eulerQuaternion(angles, Mirath::Math::RotationOrder::XYZ));
    }
    void setRotationX(float angle) { setRotation(axisQuaternion(Mirath::Math::Axis::X, angle)); }
    void setRotationY(float angle) { setRotation(axisQuaternion(Mirath::Math::Axis::Y, angle)); }
    void setRotationZ(float angle) { setRotation(axisQuaternion(Mirath::Math::Axis::Z, angle)); }
    [[nodiscard]] Quaternion getRotation() const { return native().getRotation(); }
    [[nodiscard]] Vector3f getRotation3f() const { return eulerAnglesXYZ(native().getRotation()); }
    void setLocalTransform(const Matrix4f& transform) { getNative()->setLocalTransform(transform); }
    [[nodiscard]] Matrix4f getLocalTransform() const { return native().getLocalTransform(); }
    [[nodiscard]] Matrix4f getFullTransform() const { return native().getFullTransform(); }
    [[nodiscard]] Matrix4f getRelativeTransform(const Widget* ancestor) const;
    [[nodiscard]] Matrix4f getRelativeToAnotherParentTransform(const Widget& other) const {
        return native().getRelativeToAnotherParentTransform(&other.native());
    }
    void setTransformationHint(std::uint32_t hint) {
        native().setTransformationHint(toNativeTransformationHint(hint));
    }
    [[nodiscard]] std::uint32_t getTransformationHint() const {
        return toJavaTransformationHint(native().getTransformationHint());
    }

    // How it shows
    void setOpacity(float opacity) { getNative()->setOpacity(opacity); }
    [[nodiscard]] float getOpacity() const { return native().getOpacity(); }
    void setInheritOpacity(bool inherit) { getNative()->setInheritOpacity(inherit); }
    [[nodiscard]] bool isInheritOpacity() const { return native().isInheritOpacity(); }
    void setVisibility(std::uint32_t visibility) {
        getNative()->setVisibility(UIEngine::Visibility(visibility));
    }
    [[nodiscard]] std::uint32_t getVisibility() const { return std::uint32_t(native().getVisibility()); }
    [[nodiscard]] bool isVisible() const { return native().isVisible(); }
    void setVisibilityMask(std::uint64_t mask) { getNative()->setVisibilityMask(mask); }
    [[nodiscard]] std::uint64_t getVisibilityMask() const { return native().getVisibilityMask(); }
    void setChildrenClipping(bool enabled) { getNative()->setChildrenClipping(enabled); }
    [[nodiscard]] bool isChildrenClippingEnabled() const { return native().isChildrenClippingEnabled(); }
    void setFiltersOptions(bool depth, bool stencil) {
        native().setFiltersOptions(toFilterOptions(depth, stencil));
    }
    [[nodiscard]] bool isFiltersAttachDepthBuffer() const {
        return hasDepthBuffer(native().getFiltersOptions());
    }
    [[nodiscard]] bool isFiltersAttachStencilBuffer() const {
        return hasStencilBuffer(native().getFiltersOptions());
    }

    // The text cursor. The engine takes the size first.
    void showCursor(const Vector2f& position, const Vector2f& size, std::uint32_t argb) {
        getNative()->showCursor(size, position, Mirath::Image::Color(argb));
    }
    void moveCursor(const Vector2f& position, const Vector2f& size, std::uint32_t argb) {
        getNative()->moveCursor(size, position, Mirath::Image::Color(argb));
    }
    void hideCursor() { getNative()->hideCursor(); }

    // Animations. The target is 0, or the id of one of its materials or filter passes.
    std::uint32_t addAnimation(const Animation& animation) { return addAnimation(0, animation); }
    std::uint32_t addAnimation(const FilterPass& pass, const Animation& animation) {
        return addAnimation(getFilterPassId(pass), animation);
    }
    std::uint32_t addAnimation(std::uint32_t target, const Animation& animation) {
        return getNative()->addAnimation(toNative<Animations::AnimationBase>(animation), target);
    }
    void removeAnimation(std::uint32_t id) { getNative()->removeAnimation(id); }
    void removeAllAnimations() { getNative()->removeAllAnimations(); }

    // widget_listeners.cpp. Null removes them.
    void setWidgetTransformationListener(WidgetTransformationListener* listener);
    void setKeyEventListener(KeyEventListener* listener);
    void setWidgetAnimationListener(WidgetAnimationListener* listener);

    // clang-format off
#define QENX_VECTOR(Name) \
    void set##Name(const Vector2f& value) { getNative()->set##Name(value); } \
    void set##Name(const Vector3f& value) { getNative()->set##Name(value); } \
    void set##Name(float x, float y) { set##Name(Vector2f(x, y)); } \
    void set##Name(float x, float y, float z) { set##Name(Vector3f(x, y, z)); } \
    [[nodiscard]] Vector2f get##Name() const { return native().get##Name(); } \
    [[nodiscard]] Vector3f get##Name##3f() const { return native().get##Name##3f(); }
    // clang-format on
    QENX_VECTOR(Position)
    QENX_VECTOR(Scale)
    QENX_VECTOR(PositionPivot)
    QENX_VECTOR(RotationPivot)
    QENX_VECTOR(ScalePivot)
#undef QENX_VECTOR

protected:
    // From `makeBound`, with one of the classes of widget_ext.h.
    explicit Widget(std::unique_ptr<Native> widget);

    // For what runs no Java.
    [[nodiscard]] Native& native() const {
        return body().native();
    }

private:
    struct Body final : BodyOf<Native> {
        using BodyOf::BodyOf;

        InstalledAdapter transformationListener;
        InstalledAdapter keyEventListener;
        InstalledAdapter animationListener;
    };

    [[nodiscard]] Body& body() const {
        return *static_cast<Body*>(getBody());
    }
    [[nodiscard]] SmartPtr<UIEngine::WidgetLayer> getCapturedLayer() const override {
        return {getNative(), native().getRootLayer().get()};
    }
    void removeListeners();
};

// Throws std::logic_error for null.
[[nodiscard]] SmartPtr<UIEngine::Widget> toNative(const Widget* widget);
[[nodiscard]] inline UIEngine::Widget* toNativeRaw(const Widget* widget) {
    return widget != nullptr ? widget->getNative().get() : nullptr;
}

// Null for null, for a widget that the engine made for itself, and when the handle has ended.
[[nodiscard]] inline Widget* fromNative(const UIEngine::Widget* widget) {
    return ContextBoundBody::ownerOf<Widget>(widget);
}
[[nodiscard]] inline Widget* fromNative(const SmartPtr<UIEngine::Widget>& widget) {
    return fromNative(widget.get());
}

} // namespace Qenx
