#pragma once

// The animators of skeletal and pose animations. They keep their last value for the blender, which mixes it
// with those of the others. Threads as for `Animator`.

#include "ui/animation/animators/property_animator_base.h"
#include "ui/animation/animators/property_handles.h"
#include "ui/animation/descriptions/pose_animation.h"
#include "ui/animation/descriptions/skeletal_animation.h"

namespace Mirath::UIEngine::Animations {

class BoneParamsPropertyAnimator final : public PropertyAnimatorBase<BoneParams, SkeletalAnimation> {
public:
    // The start value is only what listeners see before the first step.
    BoneParamsPropertyAnimator(const SmartPtr<SkeletalAnimation>& animation, const Duration& startTime,
                               const SmartPtr<IBoneParamsPropertyHandle>& handle,
                               const BoneParams& startValue)
        : PropertyAnimatorBase(animation, startTime, makeBoneParamsValue(startValue)), handle(handle) {}

    bool applyValue(const BoneParams& value) override {
        visualValue->setValue(value);
        currentValue = value;
        return handle->setBoneParams(value);
    }

    [[nodiscard]] const BoneParams& getPose() const { return currentValue; }

private:
    const SmartPtr<IBoneParamsPropertyHandle> handle;
    BoneParams currentValue;
};

class PoseParamsPropertyAnimator final : public PropertyAnimatorBase<PoseWeights, PoseAnimation> {
public:
    // The start value is only what listeners see before the first step.
    PoseParamsPropertyAnimator(const SmartPtr<PoseAnimation>& animation, const Duration& startTime,
                               const SmartPtr<IPoseParamsPropertyHandle>& handle,
                               const PoseWeights& startValue)
        : PropertyAnimatorBase(animation, startTime, makePoseParamsValue(startValue)), handle(handle) {}

    bool applyValue(const PoseWeights& value) override {
        visualValue->setValue(value);
        weights = value;
        return handle->setPoseParams(value);
    }

    [[nodiscard]] const PoseWeights& getWeights() const { return weights; }

private:
    const SmartPtr<IPoseParamsPropertyHandle> handle;
    PoseWeights weights;
};

} // namespace Mirath::UIEngine::Animations
