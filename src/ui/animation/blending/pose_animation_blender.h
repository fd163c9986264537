#pragma once

// Cross-fades the pose animations of a layer: all stand in one queue, and the layer is handed the weighted
// sum of their weights. An animation list owns it; threads as there.

#include "ui/animation/blending/animation_blender_base.h"

namespace Mirath::UIEngine::Animations {

class PoseAnimationBlender final : public AnimationBlenderBase {
public:
    using AnimationBlenderBase::AnimationBlenderBase;

private:
    SmartPtr<Animator> createAnimator(const SmartPtr<AnimationBase>& animation,
                                      const Duration& startTime) override;
    void onAnimatorAdded(const SmartPtr<Animator>& animator) override;
    [[nodiscard]] Duration getTimeToBlend(const Animator& animator) const override;
    void update(const Frame& frame, const Duration& now) override;

    PoseWeights blendedWeights;
};

} // namespace Mirath::UIEngine::Animations
