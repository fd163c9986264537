// A child's entry in the list, its `parent` and the place of its root layer change together, with no handler
// in between. After each handler, all is looked up again.

#include "core/system/first_failure.h"
#include "ui/widgets/widget.h"

#include "core/runtime/exception.h"
#include "ui/base/exception.h"
#include "ui/widgets/surface.h"

#include <algorithm>

namespace Mirath::UIEngine {

void Widget::requireChild(const SmartPtr<Widget>& widget) const {
    if (!hasChild(widget.get()))
        throw Exception("Widget is not child");
}

// Walking from this widget to the top rejects the widget itself and each of its ancestors, which
// would close a loop. If A holds B, adding A to B meets B first, then A, and throws.
void Widget::requireAdoptable(const Widget& widget) const {
    for (const Widget* above = this; above != nullptr; above = above->parent) {
        if (above == &widget)
            throw Exception("Impossible to insert widget itself to itself");
    }
    rootLayer->checkInsertion(widget.rootLayer, 0);
}

bool Widget::addWidget(SmartPtr<Widget> widget) {
    // The position is the last one after the call: with three children, a newcomer gets 3 and a
    // present child gets 2.
    return addWidget(widget, getWidgetsCount() - (hasChild(widget.get()) ? 1 : 0));
}

// Returns false only when the widget is already a child at that position.
bool Widget::addWidget(SmartPtr<Widget> widget, unsigned position) {
    if (!widget)
        throw Runtime::NullPointerException("You are trying to add null widget");
    const bool isChild = hasChild(widget.get());
    // Moving a child does not lengthen the list, so the position equal to the count is open to
    // newcomers only.
    if (position > getWidgetsCount() || (isChild && position == getWidgetsCount()))
        throw Exception("Widget position is out of range");
    if (isChild)
        return moveChild(widget, position);
    // Checked before the old parent is touched, so a refused widget stays where it was.
    requireAdoptable(*widget);

    const SmartPtr<Widget> self = holdSelf();
    if (widget->parent != nullptr) {
        takeFromOtherParents(widget);
        // Handlers run by the removal may have rearranged the tree, so the first check no longer
        // holds.
        requireAdoptable(*widget);
        if (hasChild(widget.get())) { // by a handler's doing
            moveChild(widget, std::min(position, unsigned(children.size()) - 1));
            return true;
        }
    }
    // Handlers may also have shortened the list: position 3 becomes 1 if only one child is left.
    insertChild(widget, std::min(position, unsigned(children.size())));
    if (isParentOf(widget))
        widget->onAttachedToParent();
    return true;
}

// Ends with the widget either parentless or already a child of this one. The first eight rounds
// use the full removeWidget; later ones drop the focus and unlink directly, without
// onDetachedFromParent.
void Widget::takeFromOtherParents(const SmartPtr<Widget>& widget) {
    // A handler that finds the widget a new parent each time is not asked for ever.
    constexpr int patience = 8;
    for (int asked = 0; widget->parent != nullptr && widget->parent != this; ++asked) {
        Widget& owner = *widget->parent;
        // Keeps the owner alive while handlers run during the removal.
        const SmartPtr<Widget> held = owner.holdSelf();
        if (asked < patience) {
            owner.removeWidget(widget);
        } else {
            widget->dropFocus();
            owner.unlinkChild(widget);
        }
    }
}

void Widget::insertChild(const SmartPtr<Widget>& child, unsigned position) {
    // Child layers come after the widget's own: with two own layers, child 1 goes to layer
    // position 3.
    const unsigned layerPosition = getLayersCount() + position;
    children.insert(children.begin() + position, child);
    ++childListChanges;
    child->parent = this;
    child->setWeakThis(child);
    try {
        rootLayer->addLayer(child->rootLayer, layerPosition);
    } catch (...) {
        // The entry is taken back only if the layer did not get in; otherwise list and layers
        // already agree and the child stays, though the exception still goes on.
        if (!isChildLayer(child->rootLayer))
            eraseEntry(*child);
        throw;
    }
}

// The position is the final index, and the others keep their order. In [a, b, c, d], moving a to 2
// gives [b, c, a, d], and moving d to 1 gives [a, d, b, c].
bool Widget::moveChild(const SmartPtr<Widget>& child, unsigned position) {
    const auto from = children.begin() + getWidgetPosition(child);
    const auto to = children.begin() + position;
    if (from == to)
        return false;
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
    ++childListChanges;
    getRootLayer()->addLayer(child->rootLayer, getLayersCount() + position);
    return true;
}

void Widget::bringWidgetToFront(const SmartPtr<Widget>& widget) {
    // Without this check addWidget would adopt a stranger.
    requireChild(widget);
    addWidget(widget, getWidgetsCount() - 1);
}

void Widget::sendWidgetToBack(const SmartPtr<Widget>& widget) {
    requireChild(widget);
    addWidget(widget, 0);
}

bool Widget::swapWidgets(SmartPtr<Widget> first, SmartPtr<Widget> second) {
    // Equal arguments succeed before the membership check, even if they are not children.
    if (first == second)
        return true;
    if (!hasChild(first.get()) || !hasChild(second.get()))
        throw Exception("You are trying to swap widgets which are not in a list");
    // Layers go first, so a throw here leaves the list unchanged.
    rootLayer->swapLayers(first->rootLayer, second->rootLayer);
    children[getWidgetPosition(first)].swap(children[getWidgetPosition(second)]);
    ++childListChanges;
    return true;
}

bool Widget::removeWidget(SmartPtr<Widget> widget) {
    return hasChild(widget.get()) && removeChild(widget);
}

bool Widget::removeWidget(Widget* widget) {
    const auto entry = findWidget(widget);
    // The copy keeps the child alive; a reference into the list would not survive the erasing of
    // its entry.
    return entry != children.end() && removeChild(SmartPtr<Widget>(*entry));
}

// Both ends are included: from 1 to 2 removes two children. An empty list always throws.
bool Widget::removeWidgets(unsigned from, unsigned to) {
    if (from > to || to >= children.size())
        throw Exception("Position is out of range");
    const SmartPtr<Widget> self = holdSelf();
    // Walks a copy, as each removal changes the list. A child that a handler has already removed
    // is passed over.
    for (const SmartPtr<Widget>& child : Widgets(children.begin() + from, children.begin() + to + 1))
        removeWidget(child);
    return true;
}

void Widget::removeAllWidgets() {
    forEachChild([this](const SmartPtr<Widget>& child) {
        releaseInputOf(*child);
        // Releasing the input can run handlers that take the child away.
        if (isParentOf(child))
            detachChild(child);
    });
}

bool Widget::removeChild(const SmartPtr<Widget>& child) {
    const SmartPtr<Widget> self = holdSelf();
    releaseInputOf(*child);
    if (hasChild(child.get())) { // else a handler has done the rest
        child->inheritedFlag1 = false;
        detachChild(child);
    }
    return true;
}

void Widget::releaseInputOf(Widget& child) {
    if (child.isInFocus())
        child.clearFocus();
    // Fetched after clearFocus, whose handlers may change the surface or the child's parent.
    Surface* const surface = getSurface();
    if (surface != nullptr && isParentOf(&child) && surface->getTouchTarget() == &child)
        surface->resetTouchedScreen();
}

void Widget::detachChild(const SmartPtr<Widget>& child) {
    child->dropFocus();
    // The listeners of the animations that end here may throw, or give the child a new parent.
    System::FirstFailure failure;
    failure.run([&] { unlinkChild(child); });
    // Sent even if unlinking threw, but not when a listener has already given the child a new
    // parent.
    if (child->parent == nullptr)
        failure.run([&] { child->onDetachedFromParent(); });
    failure.rethrow();
}

void Widget::unlinkChild(const SmartPtr<Widget>& child) {
    // The entry goes before the layer, so listeners run by removeLayer find the child parentless
    // and may place it elsewhere.
    eraseEntry(*child);
    if (isChildLayer(child->rootLayer))
        getRootLayer()->removeLayer(child->rootLayer);
}

// The caller must hold the child, since the erased entry may be its last owner. The parent is
// cleared even if no entry is found, but only a real removal counts as a list change.
void Widget::eraseEntry(Widget& child) {
    child.parent = nullptr;
    const auto entry = std::ranges::find(children, &child, &SmartPtr<Widget>::get);
    if (entry == children.end())
        return;
    children.erase(entry);
    ++childListChanges;
}

} // namespace Mirath::UIEngine
