/*
 * Ties a clip of whole poses to an animation and to a weight for each bone. The constructor
 * completes the clip, takes over its duration and sizes the weight list by its keys. Progress is
 * looked up in the clip: one query copies the two surrounding poses out, the other mixes them
 * through the value interpolator. The weights are only stored here; neither query applies them.
 */
#include "ui/animation/descriptions/skeletal_animation.h"

#include <algorithm>

namespace Mirath::UIEngine::Animations {

SkeletalAnimation::SkeletalAnimation(const SmartPtr<Clip<BoneParams>>& clip) : clip(clip) {
    if (!clip)
        throw Exception("Could not create SkeletalAnimation. Clip is null.");
    clip->complete();
    setDuration(clip->getDuration());
    // The longest rotation list decides: keys with 20 and 35 rotations give 35 weights of 1.
    for (const auto& [time, pose] : clip->getKeyFrames())
        bonesWeights.resize(std::max(bonesWeights.size(), pose.rotations.size()), 1);
}

SmartPtr<AnimationBase> SkeletalAnimation::clone() const {
    return SmartPtr<AnimationBase>(new SkeletalAnimation(*this));
}

void SkeletalAnimation::setBoneWeight(unsigned index, float boneWeight) {
    // Checked before the list grows, so a refused index leaves the weights as they were.
    BoneParams::checkBoneId(int32_t(index)); // as Java gave it
    if (index >= bonesWeights.size())
        bonesWeights.resize(index + 1, 1);
    // The comparison is false for NaN too, so NaN is stored as 0; 1.5 becomes 1.
    bonesWeights[index] = boneWeight > 0 ? std::min(boneWeight, 1.0F) : 0;
}

void SkeletalAnimation::enableBone(unsigned index) {
    // A bone beyond the list reads as 1, so the write below only happens at an index the list has.
    if (Math::nearlyEqual(getBoneWeight(index), 0.0F))
        bonesWeights[index] = 1;
}

void SkeletalAnimation::setAnimationToBlend(unsigned animationId, const Duration& time) {
    animationToBlendId = animationId;
    timeToBlend = time;
}

bool SkeletalAnimation::findKeyFrames(BoneParams& from, BoneParams& to, float& fraction,
                                      float progress) const {
    if (clip->getKeyFrames().empty())
        return false;
    const auto segment = clip->findSegment(progress);
    from = segment.from;
    to = segment.to;
    // Compares addresses, not values: two keys with equal poses still yield a fraction.
    if (&segment.from != &segment.to)
        fraction = segment.fraction;
    return true;
}

bool SkeletalAnimation::evaluate(BoneParams& pose, float progress) const {
    if (!getValueInterpolator())
        return false;
    IAnimationValueInterpolator& interpolator = *getValueInterpolator();
    const auto [from, to, fraction] = clip->findSegment(progress);
    interpolateInto(pose.rotations, interpolator, from.rotations, to.rotations, fraction);
    interpolateInto(pose.translations, interpolator, from.translations, to.translations, fraction);
    interpolateInto(pose.scales, interpolator, from.scales, to.scales, fraction);
    return true;
}

} // namespace Mirath::UIEngine::Animations
