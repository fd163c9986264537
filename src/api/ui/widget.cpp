/*
 * Passes calls on a widget's handle to the engine's widget, and turns the widgets that the engine
 * returns into their handles. A body links the two: the constructor installs it and the destructor
 * cuts it off from the handle, while shared pointers may keep the engine's widget alive for
 * longer. Calls that can run Java hold such a pointer until they are done.
 */
#include "api/ui/widget.h"

#include "api/ui/widget_ext.h"
#include "api/vi/surface_ext.h"

#include <stdexcept>
#include <utility>

namespace Qenx {

namespace {

constexpr int unchanged = -1;

} // namespace

SmartPtr<UIEngine::Widget> toNative(const Widget* widget) {
    if (widget == nullptr)
        throw std::logic_error("Widget is null");
    return widget->getNative();
}

Widget::Widget(const Vector2f& size) : Widget(makeBound<WidgetExt>(size)) {}

Widget::Widget(std::unique_ptr<Native> widget) {
    // The body comes first, because native() and getNative() both read it.
    setBody(new Body(*this, std::move(widget)));
    native().setWeakThis(getNative());
}

Widget::~Widget() {
    // With the owner cleared first, fromNative no longer finds this handle while the listeners are
    // taken off.
    body().clearOwner();
    removeListeners();
}

bool Widget::onTouchEvent(const TouchEvent& event) {
    // The event is converted into one of the engine's that lasts for this call. The temporary
    // pointer lives to the end of the statement, so a handler may end this handle meanwhile.
    return getNative()->Native::onTouchEvent(toEvent<UIEngine::TouchEvent>(event));
}

bool Widget::dispatchTouchEvent(const TouchEvent& event) {
    return getNative()->Native::dispatchTouchEvent(toEvent<UIEngine::TouchEvent>(event));
}

bool Widget::onKeyEvent(const KeyEvent& event) {
    return getNative()->Native::onKeyEvent(toEvent<UIEngine::KeyEvent>(event));
}

bool Widget::dispatchKeyEvent(const KeyEvent& event) {
    return getNative()->Native::dispatchKeyEvent(toEvent<UIEngine::KeyEvent>(event));
}

int Widget::addW(Widget& child) {
    // Held across the call, since adding may run Java that ends the child's handle. The id is then
    // read from the pointer, not from the child.
    const SmartPtr<Native> added = child.getNative();
    return getNative()->addWidget(added) ? int(added->getId()) : unchanged;
}

int Widget::addW(Widget& child, std::uint32_t position) {
    const SmartPtr<Native> added = child.getNative();
    return getNative()->addWidget(added, position) ? int(added->getId()) : unchanged;
}

void Widget::bringToF() {
    // A widget without a parent has no siblings to pass, so nothing happens.
    if (Native* const parent = native().getParent())
        parent->bringWidgetToFront(getNative());
}

void Widget::sendToB() {
    if (Native* const parent = native().getParent())
        parent->sendWidgetToBack(getNative());
}

Widget* Widget::getChild(std::uint32_t index) const {
    return fromNative(getNative()->getWidget(index));
}

Widget* Widget::getParent() const {
    return fromNative(native().getParent());
}

VISurface* Widget::getSurface() const {
    return VISurfaceExt::getSurfaceObject(native().getRootLayer()->getSurface());
}

// A generator, which may be Java's, says which points lie on a widget.
Widget* Widget::getWidgetAtPoint(const Vector2f& point) const {
    // Not read again, but it must stay a named variable: it holds the surface until the search is
    // over, even if the generator lets go of it.
    const SmartPtr<VISurfaceExt> surface = VISurfaceExt::holdSurfaceOf(*native().getRootLayer());
    return fromNative(getNative()->getWidgetAtPoint(point));
}

bool Widget::isRawPointOnWidget(const Vector2f& point, bool planar) const {
    const SmartPtr<VISurfaceExt> surface = VISurfaceExt::holdSurfaceOf(*native().getRootLayer());
    return getNative()->isRawPointOnWidget(point, planar);
}

void Widget::setPivots(const Vector3f& pivot) {
    // One pointer for all three calls, as the first may already run Java that ends this handle.
    const SmartPtr<Native> widget = getNative();
    widget->setScalePivot(pivot);
    widget->setRotationPivot(pivot);
    widget->setPositionPivot(pivot);
}

Matrix4f Widget::getRelativeTransform(const Widget* ancestor) const {
    // A null ancestor goes on as null, where toNative would throw.
    return native().getRelativeTransform(toNativeRaw(ancestor));
}

} // namespace Qenx
