/*
 * Keeps a touch gesture with whoever consumed it: a child through touchTarget, or the widget
 * itself through selfTouched. While one of them is set, dispatchTouchEvent goes straight there.
 * Otherwise touchDispatchMode decides whether the widget or its children are asked first.
 * concludeTouch resets the chain on a refusal or when all pointers end.
 */
#include "ui/widgets/widget.h"

#include "core/logging/log_always.h"

#include <algorithm>

namespace Mirath::UIEngine {

using MessageController::TouchAction;

bool Widget::mapPointersIfHit(TouchEvent& event) const {
    for (TouchEvent::Pointer& pointer : event.getPointers()) {
        Vector3f local;
        // All pointers have to hit. On a miss the earlier ones have already been rewritten, so the
        // event's local positions are of no use after false.
        if (!rootLayer->hitsRawPoint({pointer.rawX, pointer.rawY}, local))
            return false;
        pointer.x = local.x;
        pointer.y = local.y;
    }
    return true;
}

void Widget::convertPointersToLocal(TouchEvent& event, bool use2D) const {
    for (TouchEvent::Pointer& pointer : event.getPointers()) {
        const Vector2f local = getLocationInWindow({pointer.rawX, pointer.rawY}, use2D);
        pointer.x = local.x;
        pointer.y = local.y;
    }
}

bool Widget::dispatchTouchEvent(const TouchEvent& event) {
    const SmartPtr<Widget> self = holdSelf();
    if (const SmartPtr<Widget> target = touchTarget.lock()) {
        TouchEvent local = event;
        // There is no hit test here, so the target goes on receiving the gesture when a pointer
        // leaves it.
        target->convertPointersToLocal(local, false);
        return concludeTouch(event, target->dispatchTouchEvent(local));
    }
    if (selfTouched)
        return dispatchTouchToSelf(event);
    if (touchDispatchMode == TouchDispatchMode::SelfFirst) {
        if (dispatchTouchToSelf(event))
            return true;
        const SmartPtr<Widget> receiver = dispatchTouchToChildren(event);
        return concludeTouch(event, receiver != nullptr);
    }
    if (touchDispatchMode == TouchDispatchMode::ChildrenFirst) {
        const SmartPtr<Widget> receiver = dispatchTouchToChildren(event);
        return receiver ? concludeTouch(event, true) : dispatchTouchToSelf(event);
    }
    // In any other mode nobody is asked and the event counts as refused.
    return concludeTouch(event, false);
}

SmartPtr<Widget> Widget::dispatchTouchToChildren(const TouchEvent& event) {
    const auto offer = [this](const SmartPtr<Widget>& child, const TouchEvent& local) {
        child->prepareForNewGesture();
        // The link is set before the child is asked, so that handlers running meanwhile already
        // find it as the target.
        touchTarget.set(child);
        const bool consumed = child->dispatchTouchEvent(local);
        if (!consumed)
            touchTarget.clear();
        return consumed;
    };
    return offerToChildren(
        event, [](const Widget&) { return true; }, offer);
}

// The end of the last gesture has not reached a widget whose chain a handler cut above it. What it still
// holds would misdirect this one, or even lead back to an ancestor.
void Widget::prepareForNewGesture() {
    Widget::resetTouchTarget();
}

bool Widget::dispatchTouchToSelf(const TouchEvent& event) {
    // Takes the answer to each event, so a refusal frees the widget at once. The end of a gesture
    // is not noticed here. A parent whose target this is resets it through concludeTouch.
    selfTouched = handleTouchIfEnabled(event);
    return selfTouched;
}

// A refusal ends the gesture, as does an event in which all pointers end.
bool Widget::concludeTouch(const TouchEvent& event, bool consumed) {
    if (!consumed ||
        std::ranges::all_of(event.getPointers(), TouchAction::endsPointer, &TouchEvent::Pointer::action))
        resetTouchTarget();
    return consumed;
}

bool Widget::handleTouch(const TouchEvent& event) {
    const SmartPtr<Widget> self = holdSelf();
    return (touchListener != nullptr && touchListener->onTouchEvent(event, this)) || onTouchEvent(event);
}

bool Widget::onTouchEvent(const TouchEvent& /*event*/) {
    Logging::logAlways(Logging::Priority::Information, "Nurbs Morphing Geometry generator ",
                       "Widget::onTouchEvent");
    return false;
}

// Follows the links to the deepest target, stopping at one that cannot receive touch or has no
// target of its own. It gives null when no child is the target, even if the widget itself holds
// the gesture.
Widget* Widget::getTouchTarget() const {
    SmartPtr<Widget> target = touchTarget.lock();
    while (target && target->canReceiveTouch() && target->getDirectTouchTarget() != nullptr)
        target = target->touchTarget.lock();
    return target.get();
}

void Widget::resetTouchTarget() {
    selfTouched = false;
    // The link is emptied before the call goes down, so a call that leads back here finds nothing
    // more to reset.
    const SmartPtr<Widget> target = touchTarget.take();
    if (target && target->canReceiveTouch())
        target->resetTouchTarget();
}

void Widget::releaseTouchTarget(Widget* widget) {
    // Only a direct target is released. For a widget further down the chain nothing happens here.
    if (getDirectTouchTarget() == widget)
        resetTouchTarget();
}

} // namespace Mirath::UIEngine
