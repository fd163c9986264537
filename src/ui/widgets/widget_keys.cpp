/*
 * Sends key events down the focusedChild links to the focused widget and moves the focus when they
 * come back unconsumed. On the way up each ancestor looks for a next widget among its own, so the
 * innermost container with a willing candidate wins. Arrow keys follow a configured id or compare
 * the centres of the children, and Tab goes back through the list. Without a focus below, such a
 * key focuses a first descendant.
 */
#include "ui/widgets/widget.h"

namespace Mirath::UIEngine {

using MessageController::KeyCode;

namespace {

constexpr float cosineOf45Degrees = 0.70710677F;

bool movesFocus(uint32_t keyCode) {
    // The range test needs Down and Left to lie between Up and Right.
    return (keyCode >= KeyCode::Up && keyCode <= KeyCode::Right) || keyCode == KeyCode::Tab;
}

// In the coordinates of its parent.
Vector3f getCentre(const Widget& widget) {
    const Vector2f size = widget.getSize();
    const Vector4f centre = widget.getFullTransform() * Vector4f(size.x / 2, size.y / 2, 0, 1);
    return {centre.x, centre.y, centre.z};
}

} // namespace

bool Widget::dispatchKeyEvent(const KeyEvent& event) {
    const SmartPtr<Widget> self = holdSelf();
    if (const SmartPtr<Widget> child = focusedChild.lock()) {
        if (child->dispatchKeyEvent(event))
            return true;
        const SmartPtr<Widget> next = findNextFocus(event);
        // A candidate that does not take the focus itself may still have a descendant that does.
        return next && (next->setFocus() || next->focusFirstDescendant());
    }
    if (focused)
        return handleKey(event);
    return movesFocus(event.getKeyCode()) && focusFirstDescendant();
}

bool Widget::handleKey(const KeyEvent& event) {
    // A disabled widget keeps the focus but refuses the key, which leaves its ancestors free to
    // move the focus away.
    if (!focused || !enabled)
        return false;
    const SmartPtr<Widget> self = holdSelf();
    return (keyEventListener != nullptr && keyEventListener->onKeyEvent(event, this)) || onKeyEvent(event);
}

SmartPtr<Widget> Widget::findNextFocus(const KeyEvent& event) {
    const SmartPtr<Widget> current = focusedChild.lock();
    if (!current)
        return current;
    switch (event.getKeyCode()) {
    case KeyCode::Up:
        return findFocusInDirection({0, -1, 0}, current->nextFocusUpId);
    case KeyCode::Down:
        return findFocusInDirection({0, 1, 0}, current->nextFocusDownId);
    case KeyCode::Left:
        return findFocusInDirection({-1, 0, 0}, current->nextFocusLeftId);
    case KeyCode::Right:
        return findFocusInDirection({1, 0, 0}, current->nextFocusRightId);
    case KeyCode::Tab:
        return findPreviousFocusableSibling();
    default:
        return nullptr;
    }
}

// The nearest child within 45 degrees of the direction; of two as near, the one in front.
SmartPtr<Widget> Widget::findFocusInDirection(const Vector3f& direction, int32_t nextId) {
    // A configured id is looked up among all descendants and goes before any geometry. Whether
    // that widget is visible and focusable is left to setFocus. An id that is not found falls back
    // to the search by direction.
    SmartPtr<Widget> best = nextId != noFocusId ? findWidgetById(uint32_t(nextId)) : nullptr;
    const SmartPtr<Widget> current = focusedChild.lock();
    if (best || !current)
        return best;
    const Vector3f origin = getCentre(*current);
    float bestDistance = 0;
    findChild(Order::FrontToBack, [&](const SmartPtr<Widget>& child) {
        if (!child->isVisible() || !child->isFocusable() || child == current)
            return false;
        // Y grows downwards. A way of (30, -40) has length 50 and direction (0.6, -0.8): its
        // product with Up is 0.8, which is ahead, but with Right only 0.6, which is not.
        const Vector3f way = getCentre(*child) - origin;
        const float distance = length(way);
        // One at the very same place lies in every direction.
        const bool isAhead = distance == 0 || dot(direction, normalized(way)) >= cosineOf45Degrees;
        if (isAhead && (!best || distance < bestDistance)) {
            best = child;
            bestDistance = distance;
        }
        // Refusing each child keeps the walk going, as the nearest is known only at the end.
        return false;
    });
    return best;
}

SmartPtr<Widget> Widget::findPreviousFocusableSibling() {
    const SmartPtr<Widget> self = holdSelf();
    // A copy of the children before the focused one, walked backwards: with A, B, C, D and the
    // focus in C, B is tried and then A, with no wrap to D. isFocusable may be overridden and
    // change the list, hence the copy and the check of the parent. Only children that have widgets
    // of their own qualify.
    const Widgets behind(children.cbegin(), findWidget(focusedChild.lock().get()));
    for (auto child = behind.rbegin(); child != behind.rend(); ++child) {
        if (isParentOf(*child) && (*child)->hasWidgets() && (*child)->isVisible() && (*child)->isFocusable())
            return *child;
    }
    return nullptr;
}

} // namespace Mirath::UIEngine
