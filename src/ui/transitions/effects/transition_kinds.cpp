#include "ui/transitions/effects/transition_kinds.h"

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

namespace Mirath::UIEngine {

namespace {

template <typename... Effect>
std::span<const TransitionKind> list() {
    static const TransitionKind kinds[] = {{Effect::getTypeName(), &Effect::create}...};
    return kinds;
}

} // namespace

std::span<const TransitionKind> getTransitionKinds() {
    return list<CurtainTransition, FoldingTransition, CoverWithNextPageTransition, Cube2Transition,
                CurveTransition, FadeInOutTransition, Flip3Transition, GalleryTransition, PivotTransition,
                RotateCubeTransition, ScaleTransition, ThroughTransition, WaveTransition, WipeTransition>();
}

} // namespace Mirath::UIEngine
