#pragma once

// Describes how the bones of a skeleton layer move through a clip of whole poses, how much each bone follows
// it, and over which running animation it fades in. Copies share the clip. Threads as for `AnimationBase`.

#include "ui/animation/descriptions/property_animation.h"
#include "ui/animation/skeleton/bone_params.h"

#include <vector>

namespace Mirath::UIEngine::Animations {

class SkeletalAnimation : public PropertyAnimation {
public:
    // Completes the clip and takes its duration. Throws for an empty pointer. Whoever makes the animation
    // sets its property type and value type.
    explicit SkeletalAnimation(const SmartPtr<Clip<BoneParams>>& clip);

    [[nodiscard]] SmartPtr<AnimationBase> clone() const override;

    // In [0, 1]; 1 for a bone beyond the list.
    [[nodiscard]] float getBoneWeight(unsigned index) const {
        return index < bonesWeights.size() ? bonesWeights[index] : 1;
    }
    [[nodiscard]] const std::vector<float>& getBonesWeights() const { return bonesWeights; }
    // These two throw std::out_of_range above `BoneParams::maxBoneId`.
    void setBoneWeight(unsigned index, float boneWeight);
    void disableBone(unsigned index) { setBoneWeight(index, 0); }
    // A bone that has a weight keeps it.
    void enableBone(unsigned index);
    [[nodiscard]] bool isBoneEnabled(unsigned index) const { return getBoneWeight(index) > 0; }

    // Of the whole animation among those that run with it.
    void setWeight(float newWeight) { weight = newWeight; }
    [[nodiscard]] float getWeight() const { return weight; }

    void setAnimationToBlend(unsigned animationId, const Duration& time);
    [[nodiscard]] unsigned getAnimationToBlendId() const { return animationToBlendId; }
    [[nodiscard]] const Duration& getTimeToBlend() const { return timeToBlend; }

    [[nodiscard]] const SmartPtr<Clip<BoneParams>>& getClip() const { return clip; }
    // Copies the poses around a progress. False for an empty clip; with one key the fraction is not written.
    bool findKeyFrames(BoneParams& from, BoneParams& to, float& fraction, float progress) const;
    // The pose at an eased progress. False without a value interpolator.
    bool evaluate(BoneParams& pose, float progress) const;

private:
    std::vector<float> bonesWeights;
    SmartPtr<Clip<BoneParams>> clip;
    float weight = 1;
    unsigned animationToBlendId = getInvalidId();
    Duration timeToBlend;
};

} // namespace Mirath::UIEngine::Animations
