/*
 * Finds widgets among the children, the descendants and the ancestors. The getWidget variants
 * throw when nothing matches, while the find functions return null or the end of the list.
 * Children are found by address through findWidget, which also turns a raw pointer into the smart
 * pointer that the list holds.
 */
#include "ui/widgets/widget.h"

#include "core/runtime/exception.h"
#include "ui/base/exception.h"

#include <algorithm>
#include <iterator>

namespace Mirath::UIEngine {

namespace {

void requireWidget(const Widget* widget) {
    if (widget == nullptr)
        throw Runtime::NullPointerException("You are trying to get null widget");
}

Exception notInList(const std::string& name) {
    return Exception("Widget with name '" + name + "' is not in a list");
}

} // namespace

// Compares addresses only, so a null or foreign pointer simply yields end().
Widget::Widgets::const_iterator Widget::findWidget(Widget* widget) const {
    return std::ranges::find(children, widget, &SmartPtr<Widget>::get);
}

unsigned Widget::getWidgetPosition(Widget* widget) const {
    requireWidget(widget);
    const auto entry = findWidget(widget);
    if (entry == children.end())
        throw Exception("Widget::getWidgetPosition error, widget is not in the list");
    return getWidgetIndex(entry);
}

SmartPtr<Widget> Widget::getWidget(unsigned index) const {
    if (index >= children.size())
        throw Exception("Index is out of bounds");
    return children[index];
}

SmartPtr<Widget> Widget::getWidget(Widget* widget) const {
    requireWidget(widget);
    const auto entry = findWidget(widget);
    if (entry == children.end())
        throw notInList(widget->name);
    return *entry;
}

// foundIndex is written only on a match, and passing it plus one as from finds the next widget of
// that name. With the names a, b, a, looking for a from 0 gives 0, from 1 gives 2, and from 3
// throws.
SmartPtr<Widget> Widget::getWidget(const std::string& wanted, unsigned from, unsigned* foundIndex) const {
    for (unsigned index = from; index < children.size(); ++index) {
        if (children[index]->name != wanted)
            continue;
        if (foundIndex != nullptr)
            *foundIndex = index;
        return children[index];
    }
    throw notInList(wanted);
}

// Appends to the list without emptying it first.
void Widget::getEnabledWidgets(Widgets& found) const {
    std::ranges::copy_if(children, std::back_inserter(found), &Widget::isEnabled);
}

void Widget::getVisibleWidgets(Widgets& found) const {
    std::ranges::copy_if(children, std::back_inserter(found), &Widget::isVisible);
}

SmartPtr<Widget> Widget::findWidgetByName(const std::string& wanted) {
    // The smart pointer to this widget comes from its parent's list. A widget without a parent
    // therefore cannot return itself and goes on to its children.
    if (name == wanted && parent != nullptr)
        return parent->getWidget(this);
    SmartPtr<Widget> found;
    findChild(Order::BackToFront, [&](const SmartPtr<Widget>& child) {
        found = child->findWidgetByName(wanted);
        return found != nullptr;
    });
    return found;
}

// Goes depth first and does not compare this widget's own id. A match deep inside an earlier child
// comes before a later direct child.
SmartPtr<Widget> Widget::findWidgetById(uint32_t wanted) const {
    for (const SmartPtr<Widget>& child : children) {
        if (const SmartPtr<Widget> found = child->id == wanted ? child : child->findWidgetById(wanted))
            return found;
    }
    return nullptr;
}

void Widget::getAncestors(std::list<Widget*>& ancestors) const {
    // Adding at the front puts the topmost ancestor first, which findCommonAncestor relies on.
    for (Widget* above = parent; above != nullptr; above = above->parent)
        ancestors.push_front(above);
}

Widget* Widget::findCommonAncestor(Widget* a, Widget* b, Widget** branchA, Widget** branchB) {
    if (a == nullptr || b == nullptr)
        return nullptr;
    std::list<Widget*> aboveA;
    std::list<Widget*> aboveB;
    a->getAncestors(aboveA);
    b->getAncestors(aboveB);
    // The lists agree down to the last shared ancestor. With root, P, X above a and root, P, Y
    // above b, they part at X and Y: these become the branches and P the result. For siblings both
    // lists end together and the branches are left unset. In separate trees the result is null,
    // yet the branches receive the two roots if both widgets have ancestors.
    const auto [partA, partB] = std::ranges::mismatch(aboveA, aboveB);
    if (partA != aboveA.end() && partB != aboveB.end()) {
        if (branchA != nullptr)
            *branchA = *partA;
        if (branchB != nullptr)
            *branchB = *partB;
    }
    return partA != aboveA.begin() ? *std::prev(partA) : nullptr;
}

} // namespace Mirath::UIEngine
