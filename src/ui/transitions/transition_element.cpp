/*
 * Collects changes to an element's placement and turns them into the local matrix of its node. The
 * setters write the placement and mark it dirty; without animations the matrix follows at once,
 * otherwise it waits for commit, so that several setters in one step cost a single matrix.
 */
#include "ui/transitions/transition_element.h"

#include "scene_model/nodes/group.h"

#include <utility>

namespace Mirath::UIEngine {

TransitionElement::TransitionElement(TransitionProgramPropertyStorage* programStorage)
    : programStorage(programStorage), node(new EngineModel::Group) {}

TransitionElement::~TransitionElement() = default;

void TransitionElement::setPosition(const Vector3f& position) {
    placement.position = position;
    invalidateTransform();
}

void TransitionElement::setRotation(const Quaternionf& rotation) {
    placement.rotation = rotation;
    invalidateTransform();
}

void TransitionElement::setScale(const Vector3f& scale) {
    placement.scale = scale;
    invalidateTransform();
}

void TransitionElement::setPivot(const Vector3f& pivot) {
    placement.pivot = pivot;
    invalidateTransform();
}

void TransitionElement::setAspectRatio(float ratio) {
    aspectRatio = ratio;
    // Skips invalidateTransform, so the node follows at once even with animations.
    transformDirty = true;
    updateTransform();
}

void TransitionElement::addAnimation(const SmartPtr<AnimationProperty>& property) {
    animations.add(property);
    property->setHoldLastFrame(true);
}

void TransitionElement::invalidateTransform() {
    transformDirty = true;
    if (!isAnimating())
        updateTransform();
}

void TransitionElement::commit() {
    // Comes first, so that onCommit finds the node up to date.
    updateTransform();
    onCommit();
}

void TransitionElement::updateTransform() {
    // Tests and clears the mark in one go.
    if (!std::exchange(transformDirty, false))
        return;
    // The shorter side of the page is 1, and depth is measured in its longer side.
    const float a = aspectRatio;
    // A ratio of 2 gives the size (2, 1, 2), and 0.5 gives (1, 2, 2); the ratio must not be 0.
    node->setLocalTransformation(placement.toMatrix(a >= 1 ? Vector3f(a, 1, a) : Vector3f(1, 1 / a, 1 / a)));
}

} // namespace Mirath::UIEngine
