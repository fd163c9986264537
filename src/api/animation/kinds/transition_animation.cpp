#include "api/animation/kinds/transition_animation.h"

#include "ui/transitions/effects/cover_with_next_page_transition.h"
#include "ui/transitions/effects/cube2_transition.h"
#include "ui/transitions/effects/curtain_transition.h"
#include "ui/transitions/effects/curve_transition.h"
#include "ui/transitions/effects/fade_in_out_transition.h"
#include "ui/transitions/effects/flip3_transition.h"
#include "ui/transitions/effects/folding_transition.h"
#include "ui/transitions/effects/gallery_transition.h"
#include "ui/transitions/effects/pivot_transition.h"
#include "ui/transitions/effects/rotate_cube_transition.h"
#include "ui/transitions/effects/scale_transition.h"
#include "ui/transitions/effects/through_transition.h"
#include "ui/transitions/effects/wave_transition.h"
#include "ui/transitions/effects/wipe_transition.h"

#include <array>

namespace Qenx {

namespace {

using namespace UIEngine;

// By type.
constexpr std::array effectMakers{
    &CurtainTransition::create,    &FoldingTransition::create, &CoverWithNextPageTransition::create,
    &Cube2Transition::create,      &CurveTransition::create,   &FadeInOutTransition::create,
    &Flip3Transition::create,      &GalleryTransition::create, &PivotTransition::create,
    &RotateCubeTransition::create, &ScaleTransition::create,   &ThroughTransition::create,
    &WaveTransition::create,       &WipeTransition::create,
};

} // namespace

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
    if (transitionType >= effectMakers.size())
        return;
    const auto effect = effectMakers[transitionType](getTransitionDirection(), getDuration());
    effect->setAlphaBlendingEnabled(isAlphaBlendingEnabled());
    setTransition(effect);
}

} // namespace Qenx
