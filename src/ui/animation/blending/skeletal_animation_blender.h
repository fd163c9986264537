#pragma once

// Mixes the skeletal animations of a layer bone by bone. An animation joins the queue of the one that it
// names to blend into, or opens a queue of its own. An animation list owns it; threads as there.

#include "ui/animation/blending/animation_blender_base.h"
#include "ui/animation/blending/bone_fades.h"

#include <span>

namespace Mirath::UIEngine::Animations {

class SkeletalAnimationBlender final : public AnimationBlenderBase {
public:
    SkeletalAnimationBlender(const SmartPtr<IPropertyAnimationHandle>& targetHandle,
                             const BoneParams& startPose);

private:
    SmartPtr<Animator> createAnimator(const SmartPtr<AnimationBase>& animation,
                                      const Duration& startTime) override;
    void onAnimatorAdded(const SmartPtr<Animator>& animator) override;
    [[nodiscard]] Duration getTimeToBlend(const Animator& animator) const override;
    void update(const Frame& frame, const Duration& now) override;
    void skipTime(const Duration& suspended) override { boneFades.delay(suspended); }

    void mixContributions(std::span<const Input> inputs);
    void mixBone(std::span<const Input> inputs, unsigned bone);
    [[nodiscard]] static float getWeight(const Input& input, unsigned bone);

    BoneParams blendedPose; // what the layer shows, then the mix
    BoneFades boneFades;
};

} // namespace Mirath::UIEngine::Animations
