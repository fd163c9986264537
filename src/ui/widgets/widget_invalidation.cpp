/*
 * Passes invalidation and two inherited flags down through the widget tree.
 */
#include "ui/widgets/widget.h"

#include <utility>

namespace Mirath::UIEngine {

void Widget::invalidate() {
    const SmartPtr<Widget> self = holdSelf();
    forEachChild([](const SmartPtr<Widget>& child) { child->invalidate(); });
    rootLayer->invalidate();
}

void Widget::setInheritedFlag1(bool flag) {
    // The exchange stores the new value and yields the old one, so a flag that does not change
    // stops here, without invalidating or visiting the subtree.
    if (std::exchange(inheritedFlag1, flag) == flag)
        return;
    const SmartPtr<Widget> self = holdSelf();
    invalidate();
    propagateInheritedFlag1(flag);
}

void Widget::propagateInheritedFlag1(bool flag) {
    // Each child compares for itself, so branches that already have the value are not descended
    // into.
    forEachChild([flag](const SmartPtr<Widget>& child) { child->setInheritedFlag1(flag); });
}

void Widget::setInheritedFlag2(bool flag) {
    if (std::exchange(inheritedFlag2, flag) == flag)
        return;
    const SmartPtr<Widget> self = holdSelf();
    invalidate();
    propagateInheritedFlag2(flag);
}

void Widget::propagateInheritedFlag2(bool flag) {
    forEachChild([flag](const SmartPtr<Widget>& child) { child->setInheritedFlag2(flag); });
}

} // namespace Mirath::UIEngine
