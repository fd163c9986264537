#pragma once

// Describes how the weights of a geometry's pose targets change: one clip for each target. Threads as for
// `AnimationBase`.

#include "ui/animation/descriptions/property_animation.h"

#include <cstddef>
#include <string>
#include <utility>
#include <vector>

namespace Mirath::UIEngine::Animations {

// Whoever makes the animation sets its property type and value type.
class PoseAnimation : public PropertyAnimation {
public:
    using NamedClip = std::pair<std::string, SmartPtr<Clip<float>>>;

    PoseAnimation() = default;
    // Completes the clips and takes their duration; skips empty pointers. Throws when a name comes twice or
    // the durations differ.
    explicit PoseAnimation(const std::vector<NamedClip>& namedClips);
    PoseAnimation(const PoseAnimation& source);
    PoseAnimation& operator=(const PoseAnimation&) = delete;

    [[nodiscard]] SmartPtr<AnimationBase> clone() const override;

    // An empty pointer removes the target. The clip is neither checked nor completed.
    void setClip(const std::string& targetName, const SmartPtr<Clip<float>>& clip);
    // Empty for an unknown name.
    [[nodiscard]] const SmartPtr<Clip<float>>& getClip(const std::string& targetName) const;
    [[nodiscard]] const SmartPtr<Clip<float>>& getClip(std::size_t index) const { return at(index).second; }
    [[nodiscard]] const std::string& getTargetName(std::size_t index) const { return at(index).first; }
    [[nodiscard]] std::size_t getClipsCount() const { return clips.size(); }

    void setTimeToBlend(const Duration& time) { timeToBlend = time; }
    [[nodiscard]] const Duration& getTimeToBlend() const { return timeToBlend; }

    // The weights at an eased progress, without those that are 0. False without a value interpolator.
    bool evaluate(PoseWeights& weights, float progress) const;

private:
    [[nodiscard]] const NamedClip& at(std::size_t index) const;
    // The count, for an unknown name.
    [[nodiscard]] std::size_t getIndex(const std::string& targetName) const;

    std::vector<NamedClip> clips;
    Duration timeToBlend;
};

} // namespace Mirath::UIEngine::Animations
