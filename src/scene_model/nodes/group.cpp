/*
 * Keeps a group's child list in step with the parent pointers of its children and spreads
 * staleness through the tree. Transformation changes travel down through `notifyChildren`, box
 * changes travel up through `invalidateBoundingBox`. Both only set flags, and each stops at a
 * group that is already marked; matrices and boxes are worked out when a getter asks for them.
 */
#include "scene_model/nodes/group.h"

#include <algorithm>

namespace Mirath::EngineModel {

// A child without matrices may show a matrix that lives in this group. `resetParent` marks its
// world transformation dirty, so that pointer is not followed once the group is gone.
Group::~Group() {
    for (const SmartPtr<Node>& child : children)
        child->resetParent(this);
}

void Group::setLocalTransformation(const Math::Matrix4f& transformation) {
    Node::setLocalTransformation(transformation);
    notifyChildren();
}

void Group::setWorldTransformation(const Math::Matrix4f& transformation) {
    Node::setWorldTransformation(transformation);
    notifyChildren();
}

const BoundingBox& Group::getBoundingBox() const {
    if (boundingBoxDirty)
        updateBoundingBox();
    return boundingBox;
}

bool Group::setParent(Group* group) {
    const bool accepted = Node::setParent(group);
    if (accepted)
        notifyChildren();
    return accepted;
}

bool Group::resetParent(Group* group) {
    const bool accepted = Node::resetParent(group);
    if (accepted)
        notifyChildren();
    return accepted;
}

void Group::parentTransformationChanged(Group* group) {
    // Read before the base call, which may set the flag. A group whose world transformation is
    // still dirty has not been asked for it since its children were last told, so the walk down
    // can end here.
    const bool childrenKnow = worldDirty;
    Node::parentTransformationChanged(group);
    if (!childrenKnow)
        notifyChildren();
}

bool Group::addChild(const SmartPtr<Node>& child) {
    return insertChild(child, getChildCount());
}

bool Group::insertChild(const SmartPtr<Node>& child, std::size_t index) {
    if (!child || index > children.size() || child->isParent(this))
        return false;
    // Taking in an ancestor, or the group itself, would close a cycle, and walks up or down the
    // tree would not end.
    for (const Node* ancestor = this; ancestor != nullptr; ancestor = ancestor->getParent())
        if (ancestor == child.get())
            return false;

    // The caller's pointer may be the entry that the previous group is about to drop.
    const SmartPtr<Node> inserted = child;
    // This may erase the node from its old group. That is a different group, as `isParent` was
    // ruled out above, so `index` still fits this list.
    if (!inserted->setParent(this))
        return false;
    children.insert(children.begin() + static_cast<std::ptrdiff_t>(index), inserted);
    invalidateBoundingBox();
    return true;
}

// For a node that is no child the index equals the count, which `removeChildAt` refuses.
bool Group::removeChild(const SmartPtr<Node>& child) {
    return removeChildAt(getChildIndex(child.get()));
}

void Group::removeAllChildren() {
    for (const SmartPtr<Node>& child : children)
        child->resetParent(this);
    children.clear();
    invalidateBoundingBox();
}

bool Group::removeChildAt(std::size_t index) {
    if (index >= children.size())
        return false;
    // Holds the node until the method ends, even if the list had the last reference.
    const SmartPtr<Node> removed = children[index];
    removed->resetParent(this);
    children.erase(children.begin() + static_cast<std::ptrdiff_t>(index));
    invalidateBoundingBox();
    return true;
}

std::size_t Group::getChildIndex(const Node* child) const {
    const auto entry = std::find_if(children.begin(), children.end(),
                                    [child](const SmartPtr<Node>& node) { return node.get() == child; });
    return static_cast<std::size_t>(entry - children.begin());
}

// A dirty group has already told its ancestors: none of them can have become clean without asking
// this group for its box, which would have cleared the flag.
void Group::invalidateBoundingBox() {
    if (boundingBoxDirty)
        return;
    boundingBoxDirty = true;
    invalidateParentBoundingBox();
}

void Group::updateBoundingBox() const {
    boundingBox = BoundingBox::none();
    for (const SmartPtr<Node>& child : children) {
        BoundBoxVisitor kind;
        child->accept(kind);
        // The order of the tests matters. A light answers `getBoundingBox` with the box of its
        // parent, which is still dirty here, so asking it would recurse without end.
        if (!kind.isFound() || !child->hasBoundingBox() || !child->getBoundingBox().isDefined())
            continue;
        const BoundingBox box = child->getLocalBoundingBox();
        if (!box.isDefined())
            continue;
        // The first box is taken whole, as there is nothing to merge with yet. Later ones widen
        // it: 0..1 and 3..5 on an axis give 0..5.
        if (!boundingBox.isDefined()) {
            boundingBox = box;
            continue;
        }
        for (std::size_t axis = 0; axis < 3; ++axis) {
            boundingBox.minimum[axis] = std::min(boundingBox.minimum[axis], box.minimum[axis]);
            boundingBox.maximum[axis] = std::max(boundingBox.maximum[axis], box.maximum[axis]);
        }
    }
    boundingBoxDirty = false;
}

void Group::notifyChildren() {
    for (const SmartPtr<Node>& child : children)
        child->parentTransformationChanged(this);
}

} // namespace Mirath::EngineModel
