#pragma once

// Moves the weights of a geometry's pose targets, each by a clip of its own. Threads as for `Animation`.

#include "api/animation/animation.h"
#include "api/animation/skeleton/animation_clip.h"
#include "ui/animation/descriptions/pose_animation.h"

#include <cstddef>
#include <map>
#include <string>

namespace Qenx {

// By the name of the target. The clips may be of any class: who takes them checks.
using PoseClipMap = std::map<std::string, AnimationClip>;

class PoseAnimation : public HandleOf<Animations::PoseAnimation, PropertyAnimation> {
public:
    PoseAnimation() = default;
    explicit PoseAnimation(const Handle& handle) : HandleOf(handle) {}

    void setClip(const std::string& targetName, const PoseAnimationClip& clip) {
        native().setClip(targetName, toNative<Animations::Clip<float>>(clip));
    }
    // Empty for an unknown name.
    [[nodiscard]] PoseAnimationClip getClip(const std::string& targetName) const {
        return PoseAnimationClip(makeHandle(native().getClip(targetName)));
    }
    [[nodiscard]] PoseAnimationClip getClip(unsigned index) const {
        return PoseAnimationClip(makeHandle(native().getClip(std::size_t{index})));
    }
    [[nodiscard]] int getClipsCount() const { return int(native().getClipsCount()); }
    [[nodiscard]] std::string getTargetName(unsigned index) const { return native().getTargetName(index); }

    void setTimeToBlend(int milliseconds) {
        native().setTimeToBlend(Animations::Duration::fromMilliseconds(milliseconds));
    }
    [[nodiscard]] int getTimeToBlend() const {
        return AnimationWrapper::toMilliseconds(native().getTimeToBlend());
    }
};

} // namespace Qenx
