#pragma once

// A bone that an animation begins to drive fades from where it stood into the animated pose. Its fade stays,
// and is not begun again, as long as any animator that drives the bone holds it. Part of the skeletal
// blender.

#include "ui/animation/fwd.h"
#include "ui/animation/skeleton/bone_params.h"

#include <cstddef>
#include <vector>

namespace Mirath::UIEngine::Animations {

class BoneFades {
public:
    explicit BoneFades(std::size_t boneCount) : fades(boneCount) {}

    // For the bones that the animation weights, from where `pose` has them.
    void start(const Animator& holder, const SkeletalAnimation& animation, const BoneParams& pose);
    void release(const Animator& holder);
    // The pose's three arrays must be of one length.
    void apply(BoneParams& pose, const Duration& now);
    void delay(const Duration& time);

private:
    struct BoneFade {
        std::vector<const Animator*> holders; // idle without any
        Duration startTime;
        Duration fadeTime;
        Math::Quaternionf fromRotation = BoneParams::defaultRotation;
        Math::Vector3f fromTranslation = BoneParams::defaultTranslation;
        Math::Vector3f fromScale = BoneParams::defaultScale;
    };

    std::vector<BoneFade> fades; // by bone id
};

// Moves a rotation by a share towards another one, the shorter way, and normalises it.
[[nodiscard]] Math::Quaternionf pullTowards(const Math::Quaternionf& rotation, const Math::Quaternionf& other,
                                            float share);

} // namespace Mirath::UIEngine::Animations
