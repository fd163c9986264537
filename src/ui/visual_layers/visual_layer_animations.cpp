/*
 * Runs a layer's animations through a list that is created by the first addition and destroyed
 * once a step or an interruption leaves nothing to run. Adding or starting an animation also
 * enters the layer with the visual logic as an animated one. Each frame step goes through
 * animate(), which hands the list a set for the changed animators and then tells the state
 * listener if the layer began or ceased to be animated. Without a list there is nothing to run,
 * and the calls that report completion answer true.
 */
#include "ui/visual_layers/visual_layer.h"

#include "ui/animation/animation_list.h"
#include "ui/frame/visual_logic.h"

#include <utility>

namespace Mirath::UIEngine {

using Animations::AnimationBase;

void VisualLayer::addAnimation(const SmartPtr<AnimationBase>& animation, uint32_t slot) {
    // The logic is held weakly. Once it is gone the animation is dropped, as there is neither a
    // time to register it with nor a frame to run it.
    const SmartPtr<VisualLogic> logic = visualLogic.lock();
    if (!logic)
        return;
    if (!animations)
        animations = std::make_unique<Animations::AnimationList>(this);
    if (animations->registerAnimation(animation, logic->getLastUIChangeTime(), slot))
        logic->addAnimatedLayer(this);
}

void VisualLayer::addAnimations(const std::vector<SmartPtr<AnimationBase>>& list) {
    for (const SmartPtr<AnimationBase>& animation : list)
        addAnimation(animation, 0);
}

void VisualLayer::removeAnimation(uint32_t id) {
    if (animations)
        animations->removeAnimation(id);
}

void VisualLayer::removeAllAnimations() {
    if (animations)
        animations->removeAllAnimations();
}

void VisualLayer::removeCustomPropertyAnimator(const std::string& name, uint32_t slot) {
    if (animations)
        animations->removePropertyAnimator(slot, name);
}

void VisualLayer::settleImplicitAnimations() {
    if (animations)
        animations->settleImplicitAnimators();
}

// The layer is entered as animated only if the list has really started something under this id.
void VisualLayer::startSlotAnimation(uint32_t id) {
    if (!animations || !animations->startAnimation(id))
        return;
    if (const SmartPtr<VisualLogic> logic = visualLogic.lock())
        logic->addAnimatedLayer(this);
}

Animations::StepResult VisualLayer::animate(const Duration& frameTime, const Duration& now,
                                            AnimatorList& changed) {
    if (!animations)
        return {};
    // Animations added since the last step are announced here, so one that also ends in this step
    // still gives the listener a true and then a false.
    updateAnimationState();
    // A hidden layer keeps this result: its list stays alive while hidden and only the stopped
    // animators are flushed.
    Animations::StepResult result{.applied = false, .active = true};
    if (visible)
        result = animations->animate(frameTime, now, changed);
    else
        animations->flushStoppedAnimators(frameTime, now, changed);
    if (!result.active)
        animations.reset();
    updateAnimationState();
    return result;
}

bool VisualLayer::interruptAnimations(AnimatorList& changed) {
    if (!animations)
        return true;
    updateAnimationState();
    const bool noneLeft = animations->interruptAnimations(changed);
    if (noneLeft)
        animations.reset();
    updateAnimationState();
    return noneLeft;
}

bool VisualLayer::suspendAnimations(AnimatorList& changed) {
    return !animations || animations->suspendAnimations(changed);
}

bool VisualLayer::resumeAnimations(AnimatorList& changed) {
    return !animations || animations->resumeAnimations(changed);
}

bool VisualLayer::hasAnimations() const {
    return animations && animations->getAnimationsCount() != 0;
}

void VisualLayer::forEachAnimatedTwin(const std::function<void(const Property&)>& visit) const {
    if (animations)
        animations->forEachAnimatedTwin(visit);
}

bool VisualLayer::hasTransitionAnimator() const {
    return animations && animations->hasTransitionAnimation();
}

void VisualLayer::onSynchronizationPhase(bool before) {
    if (animations)
        animations->updateTransition(before);
}

void VisualLayer::updateAnimationState() {
    // The exchange stores the new state and compares it with the old one, so repeated calls with
    // the same state stay silent.
    if (const bool running = hasAnimations(); std::exchange(animating, running) != running)
        notifyAnimationState(running);
}

void VisualLayer::notifyAnimationState(bool running) {
    if (animationStateListener != nullptr)
        animationStateListener->onVisualLayerAnimationsStateChanged(running);
}

TransitionProgramPropertyStorage* VisualLayer::getTransitionProgramStorage() const {
    const SmartPtr<VisualLogic> logic = visualLogic.lock();
    return logic ? &logic->getTransitionProgramStorage() : nullptr;
}

} // namespace Mirath::UIEngine
