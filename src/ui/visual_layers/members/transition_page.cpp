/*
 * Swaps the children of a group node for the output of a transition and back: show parks them in
 * `waiting`, and hide returns them in the same order.
 */
#include "ui/visual_layers/members/transition_page.h"

#include "scene_model/nodes/group.h"
#include "ui/transitions/transition.h"

#include <utility>

namespace Mirath::UIEngine {

void TransitionPage::show(Transition& transition, Group& groupNode, const Matrix4f& transformation) {
    // Only the first call parks children; on a later one the group holds the previous page, which
    // must not get into `waiting`.
    if (!std::exchange(shown, true)) {
        for (std::size_t i = 0; i < groupNode.getChildCount(); ++i)
            waiting.push_back(groupNode.getChild(i));
    }
    groupNode.removeAllChildren();

    const SmartPtr<Group> page(new Group);
    page->addChild(transition.getOutputGroup());
    page->setLocalTransformation(transformation);
    groupNode.addChild(page);
}

void TransitionPage::hide(Group& groupNode) {
    if (!std::exchange(shown, false))
        return;
    groupNode.removeAllChildren();
    for (const SmartPtr<Node>& node : waiting)
        groupNode.addChild(node);
    waiting.clear();
}

} // namespace Mirath::UIEngine
