/*
 * Stores one given transformation for each node and derives the other from it and the parent when
 * asked. Setters and parent changes only mark values dirty; the getters call the update methods,
 * which climb through the parents as far as needed. Nodes whose given transformation has always
 * been the identity do without matrices and point at one further up, so whatever changes or
 * removes an ancestor's matrix has to mark the nodes below it dirty.
 */
#include "scene_model/nodes/group.h"

#include <algorithm>

namespace Mirath::EngineModel {

using Math::Matrix4f;

namespace {

// Shared by all nodes that have nothing of their own to show, and recognized by its address in
// `updateWorldTransformation`. Constant initialization makes it ready before any node with static
// storage is constructed.
constinit const Matrix4f identity = Matrix4f::identity();

} // namespace

Node::Node() : worldTransformation(&identity) {}

void Node::accept(Visitor& visitor) {
    visitor.onNode(*this);
}

const Matrix4f& Node::getLocalTransformation() const {
    if (mode == TransformationMode::Local)
        return getGivenTransformation();
    // Without matrices and not dirty is the state of a new scene, which is in world mode before
    // anything was given.
    return localDirty ? updateLocalTransformation() : matrices ? matrices->derived : identity;
}

const Matrix4f& Node::getWorldTransformation() const {
    if (mode == TransformationMode::World)
        return getGivenTransformation();
    return worldDirty ? updateWorldTransformation() : *worldTransformation;
}

const Matrix4f& Node::getGivenTransformation() const {
    return matrices ? matrices->given : identity;
}

Node::Matrices& Node::obtainMatrices() const {
    if (!matrices)
        matrices = std::make_unique<Matrices>();
    return *matrices;
}

void Node::setLocalTransformation(const Matrix4f& transformation) {
    giveTransformation(TransformationMode::Local, transformation);
}

void Node::setWorldTransformation(const Matrix4f& transformation) {
    giveTransformation(TransformationMode::World, transformation);
}

void Node::giveTransformation(TransformationMode newMode, const Matrix4f& transformation) {
    mode = newMode;
    // An identity needs no memory, but matrices that exist must be overwritten, or the old
    // transformation would stay.
    if (matrices || transformation.elements != identity.elements)
        obtainMatrices().given = transformation;
    localDirty = true;
    worldDirty = true;
    // The node's own box is in its own space and stays valid; only its place in the parent's box
    // has changed.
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
    // The old group calls `resetParent` on this node, which clears `parent`, and then drops its
    // reference. The caller must hold another one, as `Group::insertChild` does, or the node could
    // be destroyed before the next line.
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
    localDirty = false;
    if (mode == TransformationMode::Local)
        return getGivenTransformation();
    // Creates the matrices if there are none, which the use of `matrices->given` below relies on.
    Matrix4f& local = obtainMatrices().derived;
    // Takes the parent's part out of the world transformation: with the parent at x = 10 and a
    // given x = 12, the local x is 2.
    local =
        parent == nullptr ? matrices->given : parent->getWorldTransformation().inverted() * matrices->given;
    return local;
}

const Matrix4f& Node::updateWorldTransformation() const {
    worldDirty = false;
    if (mode == TransformationMode::World)
        return getGivenTransformation();
    // A reference into the parent or one of its ancestors, or to the shared identity. It is kept
    // as a pointer below, so it must not become a copy.
    const Matrix4f& outer = parent != nullptr ? parent->getWorldTransformation() : identity;
    if (!matrices) {
        worldTransformation = &outer;
    } else if (&outer == &identity) {
        // Nothing to multiply with, so the given matrix serves as it is. An identity stored
        // elsewhere fails this address test and takes the product below, with the same result.
        worldTransformation = &matrices->given;
    } else {
        // The parent's matrix stands on the left, so the node's own is applied first: a given x =
        // 2 under a parent at x = 10 ends at 12.
        matrices->derived = outer * matrices->given;
        worldTransformation = &matrices->derived;
    }
    return *worldTransformation;
}

Matrix4f Node::getParentWorldTransformation() const {
    return parent != nullptr ? parent->getWorldTransformation() : Matrix4f::identity();
}

void Node::copyNodeState(const Node& source) {
    mode = source.mode;
    if (source.matrices)
        obtainMatrices() = *source.matrices;
    else if (matrices)
        *matrices = {};
    // `worldTransformation` is not copied, as it may point into the source or its ancestors. The
    // flags make the getters find this node's own.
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
        // Each side starts at the translation and adds the smaller or larger product of each axis,
        // which spares transforming eight corners. For x' = -2x + 5 and x in 1..3 the products are
        // -6 and -2, giving -1..3.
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
