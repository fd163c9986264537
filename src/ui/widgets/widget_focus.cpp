// Applications override the operations of the focus, so these call each other and do not read each other's
// fields. Only `dropFocus` goes by the fields.

#include "ui/widgets/widget.h"

#include "ui/widgets/surface.h"

#include <utility>

namespace Mirath::UIEngine {

// One visible focusable child is enough, so a container whose own flag is off can pass the test in
// setFocus.
bool Widget::isFocusable() {
    return focusable || findChild(Order::BackToFront, [](const SmartPtr<Widget>& child) {
               return child->isVisible() && child->isFocusable();
           });
}

bool Widget::isTouchFocusable() {
    return touchFocusable || findChild(Order::BackToFront, [](const SmartPtr<Widget>& child) {
               return child->isVisible() && child->isTouchFocusable();
           });
}

void Widget::setFocusable(bool newFocusable) {
    const SmartPtr<Widget> self = holdSelf();
    // Runs while the old flag still stands. As clearFocus follows the links downwards, switching
    // off a container also takes the focus from a descendant that holds it.
    if (focusable && !newFocusable)
        clearFocus();
    focusable = newFocusable;
}

bool Widget::isInFocus() {
    return focused || focusedChild.lock();
}

Widget* Widget::findFocusedDescendant() {
    if (focused)
        return this;
    const SmartPtr<Widget> child = focusedChild.lock();
    return child ? child->findFocusedDescendant() : nullptr;
}

Widget* Widget::findFocus() {
    // Climbs to the nearest widget on a focus path, then follows its links down. With B and C
    // under A and C focused, B asks A, which leads to C. The qualified calls pass by overrides.
    if (Widget::isInFocus())
        return Widget::findFocusedDescendant();
    return parent != nullptr ? parent->findFocus() : nullptr;
}

bool Widget::setFocus() {
    const SmartPtr<Widget> self = holdSelf();
    return isFocusable() && isVisible() && requestFocus();
}

bool Widget::setFocusFromTouch() {
    const SmartPtr<Widget> self = holdSelf();
    return isTouchFocusable() && isVisible() && requestFocus();
}

bool Widget::takeFocus() {
    const SmartPtr<Widget> self = holdSelf();
    if (Widget* const current = findFocus()) {
        // Handlers run by clearFocus may release the last reference to the old holder. It is
        // cleared before the parents are asked, so a refusal does not give the focus back.
        const SmartPtr<Widget> held = current->holdSelf();
        current->clearFocus();
    }
    const bool granted = askParentForFocus();
    if (granted) {
        focused = true;
        onFocusChanged();
    }
    if (cursor && cursor->shown)
        showCursor(cursor->size, cursor->position, cursor->color);
    return granted;
}

// A widget without a parent gets a refusal, so a grant has to come from an override further up.
bool Widget::askParentForFocus() {
    Widget* const asked = parent;
    if (asked == nullptr)
        return false;
    const SmartPtr<Widget> held = asked->holdSelf();
    // Handlers may have moved this widget meanwhile, and a grant from a former parent does not
    // count.
    return asked->requestChildFocus(this) && parent == asked;
}

bool Widget::requestChildFocus(Widget* child) {
    const SmartPtr<Widget> self = holdSelf();
    // The ancestors are asked first, so a refusal above leaves no link here.
    if (!askParentForFocus())
        return false;
    if (const auto entry = findWidget(child); entry != children.end())
        focusedChild.set(*entry);
    return true;
}

bool Widget::focusFirstDescendant() {
    const SmartPtr<Widget> first = findChild(Order::FrontToBack, [](const SmartPtr<Widget>& child) {
        return child->isVisible() && child->isFocusable();
    });
    return first && (first->requestFocus() || first->focusFirstDescendant());
}

// The call runs down the path to the focused widget, and from there up again, emptying the links.
void Widget::clearFocus() {
    const SmartPtr<Widget> self = holdSelf();
    // The flag has to fall before the parent is called, or the parent would find this child still
    // in focus and send the call down again. With root, A and focused B, B clears itself, then A
    // empties its link to B, then root its link to A.
    if (std::exchange(focused, false)) {
        clearParentFocus();
        hideSurfaceCursor();
        onFocusChanged();
    }
    const SmartPtr<Widget> child = focusedChild.lock();
    if (!child)
        return;
    if (child->isInFocus())
        return child->clearFocus();
    if (!focusedChild.leadsTo(child.get())) // the question has moved the focus
        return;
    focusedChild.clear();
    hideSurfaceCursor();
    clearParentFocus();
}

void Widget::clearParentFocus() {
    if (parent == nullptr)
        return;
    const SmartPtr<Widget> held = parent->holdSelf();
    parent->clearFocus();
}

// Climbs while the parent's link leads back here, then unlinks the whole path from the top without
// calling onFocusChanged or any override of clearFocus.
void Widget::dropFocus() {
    Widget* top = this;
    while (top->parent != nullptr && top->parent->focusedChild.leadsTo(top))
        top = top->parent;
    if (Surface* const surface = getSurface())
        surface->forgetFocusedScreen(top);
    if (!top->Widget::isInFocus())
        return;
    // take() empties each link as it is read.
    for (Widget* onPath = top; onPath != nullptr; onPath = onPath->focusedChild.take().get()) {
        onPath->focused = false;
        onPath->hideSurfaceCursor();
    }
}

} // namespace Mirath::UIEngine
