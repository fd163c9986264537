/*
 * Blends skeletal animations in several queues at once, each a chain of animations that fade into
 * one another. A frame starts from the pose that the layer shows, registers animators that end or
 * start with the bone fades, mixes the inputs bone by bone, lets the fades adjust the mix and
 * writes it back. The member blendedPose carries the data through all these steps, so their order
 * in update matters.
 */
#include "ui/animation/blending/skeletal_animation_blender.h"

#include "ui/animation/blending/blended_animators.h"
#include "ui/animation/descriptions/description_cast.h"
#include "ui/animation/guarded.h"

#include <algorithm>
#include <cmath>

namespace Mirath::UIEngine::Animations {

using Math::nearlyEqual;

static const BoneParams& poseOf(const Animator& animator) {
    return static_cast<const BoneParamsPropertyAnimator&>(animator).getPose();
}

static SkeletalAnimation& animationOf(const Animator& animator) {
    return static_cast<const BoneParamsPropertyAnimator&>(animator).getDescription();
}

// The start pose also fixes how many bones the fades are created for.
SkeletalAnimationBlender::SkeletalAnimationBlender(const SmartPtr<IPropertyAnimationHandle>& targetHandle,
                                                   const BoneParams& startPose)
    : AnimationBlenderBase(targetHandle), blendedPose(startPose), boneFades(startPose.rotations.size()) {}

SmartPtr<Animator> SkeletalAnimationBlender::createAnimator(const SmartPtr<AnimationBase>& animation,
                                                            const Duration& startTime) {
    const auto skeletal = descriptionCast<SkeletalAnimation>(animation);
    return SmartPtr<Animator>(new BoneParamsPropertyAnimator(skeletal, startTime, getDefaultHandle(), {}));
}

void SkeletalAnimationBlender::onAnimatorAdded(const SmartPtr<Animator>& animator) {
    SkeletalAnimation& animation = animationOf(*animator);
    const unsigned wanted = animation.getAnimationToBlendId();
    const auto isWanted = [wanted](const SmartPtr<Animator>& other) {
        // The invalid id means that no partner is named. It must match nothing, so that such an
        // animation opens its own queue.
        return wanted != AnimationBase::getInvalidId() && other->getAnimation()->getId() == wanted;
    };
    const auto queue = std::find_if(queues.begin(), queues.end(), [&](const Queue& candidate) {
        return std::any_of(candidate.begin(), candidate.end(), isWanted);
    });
    if (queue == queues.end()) {
        queues.push_back({animator});
        return;
    }
    // The fade runs from the end of the queue, which need not be the animation that was named. If
    // 7 is named but 9 has joined behind it, the id is rewritten to 9.
    if (const Animator& last = *queue->back(); !last.isFinished())
        animation.setAnimationToBlend(last.getAnimation()->getId(), fitTimeToBlend(*animator, last));
    queue->push_back(animator);
}

Duration SkeletalAnimationBlender::getTimeToBlend(const Animator& animator) const {
    return animationOf(animator).getTimeToBlend();
}

// An animator that has finished holds its bones through this frame, in which its last pose still counts.
void SkeletalAnimationBlender::update(const Frame& frame, const Duration& now) {
    getTargetHandle()->getBoneParams(blendedPose); // the application may have moved bones
    // Animators that ended without finishing let go of their bones before the new ones start.
    // Finished ones are released at the end of the frame, after the fades have been applied.
    for (const SmartPtr<Animator>& animator : frame.ended)
        if (animator->getState() != Animator::State::Finished)
            boneFades.release(*animator);
    for (const Animator* animator : frame.started)
        boneFades.start(*animator, animationOf(*animator), blendedPose);

    // Without inputs the layer is not written, but the ended animators are still released below.
    if (!frame.inputs.empty()) {
        mixContributions(frame.inputs);
        boneFades.apply(blendedPose, now);
        guarded("The pose of a skeletal animation",
                [this] { getTargetHandle()->setBoneParams(blendedPose); });
    }
    for (const SmartPtr<Animator>& animator : frame.ended)
        boneFades.release(*animator);
}

// The first input decides how many bones there are.
void SkeletalAnimationBlender::mixContributions(std::span<const Input> inputs) {
    // Inputs with more bones than the first are cut off here; those with fewer get weight 0 for
    // the bones that they lack.
    blendedPose.resize(poseOf(*inputs.front().animator).rotations.size());
    for (unsigned bone = 0; bone < blendedPose.rotations.size(); ++bone)
        mixBone(inputs, bone);
}

// What is no ratio counts as 0.
float SkeletalAnimationBlender::getWeight(const Input& input, unsigned bone) {
    // This check must come before any pose access for the bone, since mixBone skips an input only
    // through its zero weight.
    if (bone >= poseOf(*input.animator).rotations.size())
        return 0;
    const SkeletalAnimation& animation = animationOf(*input.animator);
    const float weight = input.fraction * animation.getWeight() * animation.getBoneWeight(bone);
    // A NaN, infinite or negative product would spoil the total by which mixBone divides.
    return std::isfinite(weight) && weight > 0 ? weight : 0;
}

// Translations and scales are weighted averages; rotations are folded in one after another.
void SkeletalAnimationBlender::mixBone(std::span<const Input> inputs, unsigned bone) {
    Math::Quaternionf& rotation = blendedPose.rotations[bone];
    Math::Vector3f& translation = blendedPose.translations[bone];
    Math::Vector3f& scale = blendedPose.scales[bone];

    float total = 0;
    // The total is needed before anything is written: when it is about 0, the bone must keep its
    // present value, and the division below would blow up.
    for (const Input& input : inputs)
        total += getWeight(input, bone);

    if (nearlyEqual(total, 0.0F))
        return; // nobody moves it

    const BoneParams& first = poseOf(*inputs.front().animator);
    const float firstWeight = getWeight(inputs.front(), bone);
    rotation = firstWeight * first.getRotation(bone);
    translation = firstWeight * first.getTranslation(bone);
    scale = firstWeight * first.getScale(bone);
    for (const Input& input : inputs.subspan(1)) {
        const BoneParams& pose = poseOf(*input.animator);
        const float weight = getWeight(input, bone);
        rotation = pullTowards(rotation, pose.getRotation(bone), weight);
        translation += weight * pose.getTranslation(bone);
        scale += weight * pose.getScale(bone);
    }
    // Weights need not add up to 1. With x at 0 and 10 and weights 1 and 3, the sum is 30 and the
    // result 30 / 4 = 7.5.
    translation *= 1 / total;
    scale *= 1 / total;
}

} // namespace Mirath::UIEngine::Animations
