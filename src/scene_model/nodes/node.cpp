#include "scene_model/nodes/group.h"

#include <algorithm>

namespace Mirath::EngineModel {

using Math::Matrix4f;

void Node::accept(Visitor& visitor) {
    visitor.onNode(*this);
}

const Matrix4f& Node::getLocalTransformation() const {
    if (mode == TransformationMode::Local)
        return givenTransformation;
    return localDirty ? updateLocalTransformation() : localTransformation;
}

const Matrix4f& Node::getWorldTransformation() const {
    if (mode == TransformationMode::World)
        return givenTransformation;
    return worldDirty ? updateWorldTransformation() : worldTransformation;
}

void Node::setLocalTransformation(const Matrix4f& transformation) {
    giveTransformation(TransformationMode::Local, transformation);
}

void Node::setWorldTransformation(const Matrix4f& transformation) {
    giveTransformation(TransformationMode::World, transformation);
}

void Node::giveTransformation(TransformationMode newMode, const Matrix4f& transformation) {
    mode = newMode;
    givenTransformation = transformation;
    localDirty = true;
    worldDirty = true;
    invalidateParentBoundingBox();
    markChanged();
}

const BoundingBox& Node::getBoundingBox() const {
    return boundingBox;
}

BoundingBox Node::getLocalBoundingBox() const {
    return transformBox(getBoundingBox(), getLocalTransformation());
}

BoundingBox Node::getWorldBoundingBox() const {
    return transformBox(getBoundingBox(), getWorldTransformation());
}

bool Node::setParent(Group* group) {
    if (parent == group)
        return true;
    if (parent != nullptr)
        parent->removeChildAt(parent->getChildIndex(this));
    parent = group;
    invalidateDerivedTransformation();
    return true;
}

bool Node::resetParent(Group* group) {
    if (parent != group)
        return false;
    parent = nullptr;
    invalidateDerivedTransformation();
    return true;
}

void Node::parentTransformationChanged(Group* group) {
    if (parent != group)
        return;
    invalidateDerivedTransformation();
    // A node that stays where it is in the world moves within its parent.
    if (mode == TransformationMode::World)
        invalidateParentBoundingBox();
}

void Node::invalidateParentBoundingBox() {
    if (parent != nullptr)
        parent->invalidateBoundingBox();
}

const Matrix4f& Node::updateLocalTransformation() const {
    const bool given = mode == TransformationMode::Local || parent == nullptr;
    localTransformation =
        given ? givenTransformation : parent->getWorldTransformation().inverted() * givenTransformation;
    localDirty = false;
    return localTransformation;
}

const Matrix4f& Node::updateWorldTransformation() const {
    const bool given = mode == TransformationMode::World || parent == nullptr;
    worldTransformation =
        given ? givenTransformation : parent->getWorldTransformation() * givenTransformation;
    worldDirty = false;
    return worldTransformation;
}

Matrix4f Node::getParentWorldTransformation() const {
    return parent != nullptr ? parent->getWorldTransformation() : Matrix4f::identity();
}

void Node::copyNodeState(const Node& source) {
    mode = source.mode;
    givenTransformation = source.givenTransformation;
    localDirty = true;
    worldDirty = true;
    boundingBox = source.boundingBox;
    boundingBoxDirty = source.boundingBoxDirty.load();
    transformationModification = source.transformationModification;
}

void Node::invalidateDerivedTransformation() {
    (mode == TransformationMode::Local ? worldDirty : localDirty) = true;
}

BoundingBox transformBox(const BoundingBox& box, const Matrix4f& transformation) {
    if (!box.isDefined())
        return box;
    BoundingBox result;
    for (size_t row = 0; row < 3; ++row) {
        result.minimum[row] = result.maximum[row] = transformation(row, 3);
        for (size_t axis = 0; axis < 3; ++axis) {
            const auto [low, high] = std::minmax({transformation(row, axis) * box.minimum[axis],
                                                  transformation(row, axis) * box.maximum[axis]});
            result.minimum[row] += low;
            result.maximum[row] += high;
        }
    }
    return result;
}

} // namespace Mirath::EngineModel
