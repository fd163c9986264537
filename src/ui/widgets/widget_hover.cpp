/*
 * Routes hover events to a child that consumes them, or to the widget itself when none does or
 * when it intercepts them. Between events, hoveredChild remembers the child that was entered and
 * selfHovered that the widget consumed the hover itself. When the hover passes from one to the
 * other, the former receiver is sent a HoverExit made from the current event. Consumed entries and
 * exits end in setHovered, which updates the states.
 */
#include "ui/widgets/widget.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

using MessageController::TouchAction;

bool Widget::dispatchGenericMotionEvent(const TouchEvent& event) {
    return TouchAction::isHover(event.getAction()) && dispatchHoverEvent(event);
}

bool Widget::dispatchHoverEvent(const TouchEvent& event) {
    const SmartPtr<Widget> self = holdSelf();
    if (onInterceptHoverEvent(event)) {
        // The child is told to leave when the interception begins. Once selfHovered is set, later
        // events do not repeat it.
        if (!selfHovered)
            sendHoverExit(hoveredChild.lock(), event);
        const bool consumed = handleHover(event);
        selfHovered = consumed && event.getAction() != TouchAction::HoverExit;
        return consumed;
    }
    // An exit goes to the remembered child without a hit test, since the pointer may already be
    // outside it.
    if (event.getAction() == TouchAction::HoverExit) {
        const SmartPtr<Widget> child = hoveredChild.take();
        const bool consumed = child ? sendHoverExit(child, event) : handleHover(event);
        selfHovered = false;
        return consumed;
    }
    if (!dispatchHoverToChildren(event)) {
        // The former child hears its exit before this widget handles the event.
        sendHoverExit(hoveredChild.take(), event);
        selfHovered = handleHover(event);
        return selfHovered;
    }
    // A child has taken over, so the widget itself is sent one exit. Its answer does not matter,
    // as the child has consumed the event.
    if (std::exchange(selfHovered, false))
        handleHover(event.withAction(TouchAction::HoverExit));
    return true;
}

bool Widget::dispatchHoverToChildren(const TouchEvent& event) {
    const auto offer = [&](const SmartPtr<Widget>& child, const TouchEvent& local) {
        return offerHover(child, local, event);
    };
    return offerToChildren(
               event, [](const Widget& child) { return child.enabled; }, offer) != nullptr;
}

bool Widget::offerHover(const SmartPtr<Widget>& child, const TouchEvent& local, const TouchEvent& event) {
    if (hoveredChild.leadsTo(child.get())) {
        const bool consumed = child->dispatchGenericMotionEvent(local);
        if (!consumed)
            hoveredChild.clear();
        return consumed;
    }
    if (!child->acceptsHoverEntry(local))
        return false;
    // Keeps the former child at hand while the link moves on. It gets its exit only after the new
    // one has accepted the entry, so a refused entry leaves the link as it was.
    const SmartPtr<Widget> previous = hoveredChild.lock();
    hoveredChild.set(child);
    sendHoverExit(previous, event);
    return true;
}

// A widget is entered when it consumes both an entry and the event itself.
bool Widget::acceptsHoverEntry(const TouchEvent& local) {
    return dispatchGenericMotionEvent(local.withAction(TouchAction::HoverEnter)) &&
           dispatchGenericMotionEvent(local);
}

bool Widget::sendHoverExit(const SmartPtr<Widget>& receiver, const TouchEvent& event) {
    if (!receiver)
        return false;
    TouchEvent exit = event.withAction(TouchAction::HoverExit);
    // The pointers still hold positions local to another widget and are worked out anew from the
    // raw ones.
    receiver->convertPointersToLocal(exit, false);
    return receiver->dispatchGenericMotionEvent(exit);
}

bool Widget::handleHover(const TouchEvent& event) {
    if (!isHoverEnabled())
        return false;
    const SmartPtr<Widget> self = holdSelf();
    const bool consumed =
        (hoverListener != nullptr && hoverListener->onHoverEvent(event, this)) || onHoverEvent(event);
    if (!consumed)
        return false;
    const uint32_t action = event.getAction();
    // Other actions, such as a move, leave the hovered state alone.
    if (action == TouchAction::HoverEnter || action == TouchAction::HoverExit)
        setHovered(action == TouchAction::HoverEnter);
    return true;
}

void Widget::setHovered(bool newHovered) {
    if (!isHoverEnabled() || hovered == newHovered)
        return;
    const SmartPtr<Widget> self = holdSelf();
    std::vector<StatesItem> items = getStates();
    if (const auto item = std::ranges::find(items, StatesItem::Hovered, &StatesItem::kind);
        item != items.end())
        item->flag = newHovered;
    else
        items.emplace_back(StatesItem::Hovered, newHovered);
    // Whoever is called from setStates still finds the old value in hovered. onHoverChanged comes
    // last and sees both updated.
    setStates(items);
    hovered = newHovered;
    onHoverChanged(newHovered);
}

} // namespace Mirath::UIEngine
