/*
 * Drives a page transition from an animator's clock. The target has to be set first; then
 * `startTransition` takes the source page in one call, and in a later one takes the target page
 * and starts the transition. From then on updates run as for other animators, and the eased
 * progress is turned into a point in the transition's time.
 */
#include "ui/animation/animators/animator_transition.h"

#include "scene_model/textures/texture_2d_attachment_property.h"
#include "ui/animation/animators/visual_value.h"
#include "ui/animation/descriptions/transition_animation.h"
#include "ui/base/pass_on.h"
#include "ui/transitions/transition.h"
#include "ui/visual_layers/visual_layer.h"

#include <utility>

namespace Mirath::UIEngine::Animations {

AnimatorTransition::AnimatorTransition(const SmartPtr<TransitionAnimation>& animation,
                                       const Duration& startTime)
    : Animator(animation, startTime) {}

TransitionAnimation& AnimatorTransition::getDescription() const {
    return static_cast<TransitionAnimation&>(*getAnimation());
}

// An override from the description replaces the page; otherwise the target layer is rendered as it
// is now, so the source must be taken before the layer changes.
void AnimatorTransition::prepareTexture(unsigned page) {
    constexpr int ownSize = -1;
    if (const SmartPtr<EngineModel::Property> texture = getDescription().getTextureOverride(page))
        getDescription().getTransition()->setTexture(page, passOn(texture, target->getRenderSide()));
    else
        getDescription().setTexture(page, target->renderToTexture(nullptr, ownSize, ownSize, true));
}

void AnimatorTransition::startTransition(bool sourceOnly) {
    if (started || target == nullptr)
        return;
    prepareTexture(sourceOnly ? TransitionAnimation::sourcePage : TransitionAnimation::targetPage);
    // `started` stays false here, so that the call for the target page can still go through.
    if (sourceOnly)
        return;

    Transition& transition = *getDescription().getTransition();
    transitionStart = AnimationClock::now();
    transition.start(target, transitionStart);
    target->attachTo(&transition);
    setStartTime(transitionStart);
    started = true;
}

Animator::Progress AnimatorTransition::update(const Duration& frameTime, const Duration& now) {
    // Before the start the base class is not reached, so the state does not change and no event
    // arises.
    return started ? Animator::update(frameTime, now) : Progress{};
}

bool AnimatorTransition::applyProgress(float progress) {
    Transition& transition = *getDescription().getTransition();
    // Fixed at the first value shown. If the transition began at 100 and the animator at 130, the
    // transition is moved by 30.
    if (!baseTime) {
        // A deferred or synchronised start has begun later than the transition did.
        baseTime = getStartTime();
        transition.shiftStartTime(*baseTime - transitionStart);
    }
    // With a duration of 400 ms, a progress of 0.25 puts the transition 100 ms after `baseTime`.
    return !transition.update(*baseTime + getDescription().getDuration() * progress);
}

void AnimatorTransition::onRepeat() {
    getDescription().getTransition()->resetElements();
}

SmartPtr<VisualValue> AnimatorTransition::getCurrentValue() const {
    return makeOtherValue();
}

bool AnimatorTransition::canFinish() {
    // Returns the old flag: false the first time, true from then on.
    return std::exchange(finishRefused, true);
}

} // namespace Mirath::UIEngine::Animations
