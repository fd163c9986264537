/*
 * Gives access to the weights, the bone switches and the blending of the engine's skeletal
 * animation. The calls go straight to the shared description, and this class keeps no settings
 * itself. Only the blend time changes its form, between whole milliseconds and the engine's
 * duration.
 */
#pragma once

// Plays a clip of poses on the bones of a skeleton layer. Threads as for `Animation`.

#include "api/animation/animation.h"
#include "api/animation/skeleton/animation_clip.h"
#include "ui/animation/descriptions/skeletal_animation.h"

#include <vector>

namespace Qenx {

class SkeletalAnimation : public HandleOf<Animations::SkeletalAnimation, PropertyAnimation> {
public:
    SkeletalAnimation() = default;
    explicit SkeletalAnimation(const Handle& handle) : HandleOf(handle) {}

    void setBoneWeight(unsigned bone, float weight) { native().setBoneWeight(bone, weight); }
    [[nodiscard]] float getBoneWeight(unsigned bone) const { return native().getBoneWeight(bone); }
    // A copy of the weights; changing it does not change the animation, which takes
    // `setBoneWeight` for that.
    [[nodiscard]] std::vector<float> getBonesWeights() const { return native().getBonesWeights(); }
    void enableBone(unsigned bone) { native().enableBone(bone); }
    void disableBone(unsigned bone) { native().disableBone(bone); }
    [[nodiscard]] bool isBoneEnabled(unsigned bone) const { return native().isBoneEnabled(bone); }

    void setWeight(float weight) { native().setWeight(weight); }
    [[nodiscard]] float getWeight() const { return native().getWeight(); }

    // The other animation is named by its id, not by a handle, and both settings are replaced in
    // one call. `getAnimationToBlendId` and `getTimeToBlend` read them back separately.
    void setAnimationToBlend(unsigned animationId, int milliseconds) {
        native().setAnimationToBlend(animationId, Animations::Duration::fromMilliseconds(milliseconds));
    }
    [[nodiscard]] unsigned getAnimationToBlendId() const { return native().getAnimationToBlendId(); }
    [[nodiscard]] int getTimeToBlend() const {
        return AnimationWrapper::toMilliseconds(native().getTimeToBlend());
    }
};

} // namespace Qenx
