/*
 * Builds the effect of a transition from its number, both for a new description and for each
 * clone. The base is set up first, because `createTransition` reads direction, duration and
 * blending from it.
 */
#include "api/animation/kinds/transition_animation.h"

#include "ui/transitions/effects/transition_kinds.h"
#include "ui/transitions/transition.h"

namespace Qenx {

TransitionEffectExt::TransitionEffectExt(unsigned transitionType, unsigned direction,
                                         const Animations::Duration& duration)
    : TransitionAnimation(direction, duration), transitionType(transitionType) {
    createTransition();
}

TransitionEffectExt::TransitionEffectExt(const TransitionEffectExt& source)
    : TransitionAnimation(source), transitionType(source.transitionType) {
    createTransition();
}

SmartPtr<Animations::AnimationBase> TransitionEffectExt::clone() const {
    return SmartPtr<AnimationBase>(new TransitionEffectExt(*this));
}

void TransitionEffectExt::createTransition() {
    const auto kinds = UIEngine::getTransitionKinds();
    // An unknown number leaves here without setting an effect.
    if (transitionType >= kinds.size())
        return;
    const auto effect = kinds[transitionType].create(getTransitionDirection(), getDuration());
    // `create` is not given the blending flag, so without this line a clone's effect would not
    // follow its source's setting.
    effect->setAlphaBlendingEnabled(isAlphaBlendingEnabled());
    setTransition(effect);
}

} // namespace Qenx
