/*
 * Remembers for each bone the transform it had when a fade began and mixes a shrinking share of it
 * into later poses. Holders are plain pointers that are compared and never followed here, so
 * `release` has to be called for a holder before its address can be reused.
 */
#include "ui/animation/blending/bone_fades.h"

#include "ui/animation/blending/animation_blender_base.h"
#include "ui/animation/descriptions/skeletal_animation.h"

#include <algorithm>

namespace Mirath::UIEngine::Animations {

using Math::Quaternionf;

Quaternionf pullTowards(const Quaternionf& rotation, const Quaternionf& other, float share) {
    // A quaternion and its negative are the same rotation; flipping the sign on a negative dot
    // product takes the shorter way. The weighted sum loses unit length, hence the normalising.
    return normalized((dot(other, rotation) < 0 ? -share : share) * other + (1 - share) * rotation);
}

void BoneFades::start(const Animator& holder, const SkeletalAnimation& animation, const BoneParams& pose) {
    const Duration now = AnimationClock::now();
    // A late first frame does not keep the clip from the last pose that it would have reached.
    const Duration wanted = animation.getTimeToBlend();
    const Duration late = std::max(now - holder.getFirstValueTime(), Duration());
    // With 200 ms wanted, 50 ms late and 100 ms left, the fade takes 150 ms; with 300 ms left it
    // takes the full 200 ms.
    const Duration fadeTime = std::min(wanted, std::max(holder.getTimeLeft(now), wanted - late));
    for (unsigned bone = 0; bone < fades.size(); ++bone) {
        if (!animation.isBoneEnabled(bone))
            continue;
        BoneFade& fade = fades[bone];
        if (fade.holders.empty()) {
            fade.startTime = now;
            fade.fadeTime = fadeTime;
            fade.fromRotation = pose.getRotation(bone);
            fade.fromTranslation = pose.getTranslation(bone);
            fade.fromScale = pose.getScale(bone);
        }
        fade.holders.push_back(&holder);
    }
}

void BoneFades::release(const Animator& holder) {
    for (BoneFade& fade : fades)
        std::erase(fade.holders, &holder);
}

void BoneFades::apply(BoneParams& pose, const Duration& now) {
    // Added bones start out idle; bones cut off lose their fade and holders.
    fades.resize(pose.rotations.size());
    for (std::size_t bone = 0; bone < fades.size(); ++bone) {
        const BoneFade& fade = fades[bone];
        if (fade.holders.empty())
            continue;
        const float oldShare = 1 - AnimationBlenderBase::blendFactor(fade.startTime, now, fade.fadeTime);
        pose.rotations[bone] = pullTowards(pose.rotations[bone], fade.fromRotation, oldShare);
        // At 50 of 200 ms the old share is 0.75, so a translation from 0 towards 8 stands at 2.
        pose.translations[bone] += oldShare * (fade.fromTranslation - pose.translations[bone]);
        pose.scales[bone] += oldShare * (fade.fromScale - pose.scales[bone]);
    }
}

void BoneFades::delay(const Duration& time) {
    for (BoneFade& fade : fades)
        fade.startTime += time;
}

} // namespace Mirath::UIEngine::Animations
