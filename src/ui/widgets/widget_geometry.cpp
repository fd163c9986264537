// A write to the root layer may discard an animation, whose listener may let the widget go: so the setters
// hold it from their start.

#include "ui/widgets/widget.h"

#include "core/logging/logging.h"
#include "core/math/saturate.h"
#include "core/runtime/exception.h"
#include "ui/base/exception.h"

#include <algorithm>
#include <cmath>

namespace Mirath::UIEngine {

// Negative extents become 0, so (-5, 20) asks for (0, 20). The layer is written on every call, but
// the listener and onSizeChanged hear only of a change.
void Widget::setSize(const Vector2f& size) {
    const SmartPtr<Widget> self = holdSelf();
    const Vector2f wanted(std::max(size.x, 0.0F), std::max(size.y, 0.0F));
    // Has to be worked out before the layer is written. It compares the size asked for, before
    // adjustSize has had its say, while the listener is given the adjusted one.
    const bool changed = wanted != getSize();
    const Vector2f adjusted = adjustSize(wanted);
    rootLayer->setSize(adjusted);
    if (Logging::Logging::isDebugInfoEnabled())
        Logging::getModule("Widget").debug("Size set for %p (%f, %f)", static_cast<void*>(this), adjusted.x,
                                           adjusted.y);
    if (!changed)
        return;
    if (transformationListener != nullptr)
        transformationListener->onSizeChanged(this, adjusted);
    onSizeChanged();
}

// Unlike setSize, this reports every call to the listener, even one that sets the position the
// widget already has.
void Widget::setPosition(const Vector3f& position) {
    const SmartPtr<Widget> self = holdSelf();
    rootLayer->setPosition(position);
    if (transformationListener != nullptr)
        transformationListener->onPositionChanged(this, position);
}

Vector2f Widget::getPosition() const {
    const Vector3f position = getPosition3f();
    return {position.x, position.y};
}

void Widget::setScale(const Vector3f& scale) {
    const SmartPtr<Widget> self = holdSelf();
    rootLayer->setScale(scale);
    if (transformationListener != nullptr)
        transformationListener->onScaleChanged(this, scale);
    onScaleChanged();
}

void Widget::setRotation(const Quaternionf& rotation) {
    const SmartPtr<Widget> self = holdSelf();
    rootLayer->setRotation(rotation);
    if (transformationListener != nullptr)
        transformationListener->onRotationChanged(this, rotation);
}

// Takes radians and turns about the Z axis. The quaternion holds the half angle, so pi/2 gives z =
// w = 0.7071. The pivot is moved to (0.5, 0.5) first and is not put back afterwards.
void Widget::setRotation(float angle) {
    const SmartPtr<Widget> self = holdSelf();
    setRotationPivot(Vector2f(0.5F, 0.5F));
    setRotation(Quaternionf{0, 0, std::sin(angle / 2), std::cos(angle / 2)});
}

// For a pure Z turn the arguments reduce to the sine and cosine of the angle, so the result lies
// between -pi and pi. An angle of 3*pi/2 set above comes back as -pi/2.
float Widget::getRotationAngleZ() const {
    const Quaternionf q = getRotation();
    return std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.y * q.y + q.z * q.z));
}

void Widget::setLocalTransform(const Matrix4f& transform) {
    const SmartPtr<Widget> self = holdSelf();
    rootLayer->setLocalTransform(transform);
    if (transformationListener != nullptr)
        transformationListener->onLocalTransformChanged(this, transform);
}

void Widget::setOpacity(float opacity) {
    const SmartPtr<Widget> self = holdSelf();
    // The listener hears the clamped value too: 1.5 is reported as 1.
    const float clamped = std::clamp(opacity, 0.0F, 1.0F);
    rootLayer->setOpacity(clamped);
    if (transformationListener != nullptr)
        transformationListener->onOpacityChanged(this, clamped);
}

void Widget::setVisibility(Visibility newVisibility) {
    const SmartPtr<Widget> self = holdSelf();
    visibility = newVisibility;
    rootLayer->setVisibility(isVisible());
    // A widget made Invisible lets go of a running touch gesture. The qualified call runs this
    // class's reset even if a subclass has its own.
    if (newVisibility == Visibility::Invisible)
        Widget::resetTouchTarget();
    onVisibilityChanged();
}

// Returns whether position or size differed. It writes to the root layer directly, so
// transformationListener is not told, though onSizeChanged still runs for a new size. The depth z
// is kept.
bool Widget::setBounds(const Vector2f& position, const Vector2f& size) {
    const SmartPtr<Widget> self = holdSelf();
    const bool moved = position != getPosition();
    if (moved)
        rootLayer->setPosition(Vector3f(position.x, position.y, getPosition3f().z));
    if (size == getSize())
        return moved;
    rootLayer->setSize(adjustSize(size));
    onSizeChanged();
    return true;
}

void Widget::offsetChildren(int dx, int dy) {
    const SmartPtr<Widget> self = holdSelf();
    // setBounds can run handlers that change the list of children, so the loop walks a copy and
    // skips those that have left. Invisible children stay where they are.
    Widgets visible;
    getVisibleWidgets(visible);
    for (const SmartPtr<Widget>& child : visible) {
        if (isParentOf(child))
            child->setBounds(child->getPosition() + Vector2f(float(dx), float(dy)), child->getSize());
    }
}

// Position plus width, without regard to rotation or scale.
int Widget::getRight() const {
    return Math::saturate<int>(getPosition().x + getSize().x);
}

int Widget::getBottom() const {
    return Math::saturate<int>(getPosition().y + getSize().y);
}

// Each parent's matrix is multiplied from the left, so a point passes through the innermost
// transform first. For a widget in P in G, asking for G gives P * own, without G's transform. A
// null ancestor takes in the whole chain up to the top. A widget that is not above this one,
// itself included, ends in the exception.
Matrix4f Widget::getRelativeTransform(const Widget* ancestor) const {
    Matrix4f combined = getFullTransform();
    for (const Widget* above = parent; above != ancestor; above = above->parent) {
        if (above == nullptr)
            throw Exception("Widget getRelativeTransform error, - requested parent was not found");
        combined = above->getFullTransform() * combined;
    }
    return combined;
}

Matrix4f Widget::getRelativeToAnotherParentTransform(const Widget* destination) const {
    if (destination == nullptr)
        throw Runtime::NullPointerException("a destination parent widget can not be null");
    return rootLayer->getRelativeToAnotherParentTransform(destination->rootLayer.get());
}

// Children are asked before the widget's own layer, from the front, so the deepest hit in the
// frontmost branch wins. They are asked even if the point misses this widget. An invisible child
// hides its whole subtree from the search.
Widget* Widget::getWidgetAtPoint(const Vector2f& raw) {
    Widget* found = nullptr;
    findChild(Order::FrontToBack, [&](const SmartPtr<Widget>& child) {
        found = child->isVisible() ? child->getWidgetAtPoint(raw) : nullptr;
        // A generator of the application's may have removed it, and then it may end with the walk.
        if (!isParentOf(child))
            found = nullptr;
        return found != nullptr;
    });
    if (found != nullptr)
        return found;
    Vector3f local;
    return getRootLayer()->hitsRawPoint(raw, local) ? this : nullptr;
}

Vector2f Widget::getLocationInWindow(const Vector2f& raw, bool use2D) const {
    Vector3f local;
    rootLayer->getLocationInWindow(raw, local, use2D);
    return {local.x, local.y};
}

} // namespace Mirath::UIEngine
