/*
 * Holds a list of named clips and turns a progress into one weight for each name. The stored
 * pointers are never empty, since both the constructor and setClip drop empty ones, and evaluate
 * relies on that. Names are unique because each way in looks the name up first.
 */
#include "ui/animation/descriptions/pose_animation.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine::Animations {

PoseAnimation::PoseAnimation(const std::vector<NamedClip>& namedClips) {
    clips.reserve(namedClips.size());
    for (const auto& [name, clip] : namedClips) {
        if (!clip)
            continue;
        // An index below the count means that the name is already stored.
        if (getIndex(name) < clips.size())
            throw Exception("List of the animation clips must have to the unique clip names.");
        clip->complete();
        // The first clip that is kept sets the duration, and the later ones must match it: 300,
        // 300 and 500 ms throw at the third.
        if (clips.empty())
            setDuration(clip->getDuration());
        if (clip->getDuration() != getDuration())
            throw Exception("All of the animation clips must have to the same duration.");
        clips.emplace_back(name, clip);
    }
}

PoseAnimation::PoseAnimation(const PoseAnimation& source)
    : PropertyAnimation(source), timeToBlend(source.timeToBlend) {
    clips.reserve(source.clips.size());
    // A clip given to setClip may still be open, and then the copy needs its own, or later key
    // changes would show in both animations.
    for (const auto& [name, clip] : source.clips)
        clips.emplace_back(name, shareOrCopy(clip));
}

SmartPtr<AnimationBase> PoseAnimation::clone() const {
    return SmartPtr<AnimationBase>(new PoseAnimation(*this));
}

std::size_t PoseAnimation::getIndex(const std::string& targetName) const {
    const auto entry = std::find_if(clips.begin(), clips.end(),
                                    [&](const NamedClip& named) { return named.first == targetName; });
    return static_cast<std::size_t>(entry - clips.begin());
}

const PoseAnimation::NamedClip& PoseAnimation::at(std::size_t index) const {
    if (index >= clips.size())
        throw Exception("PoseAnimation: Index out of bounds.");
    return clips[index];
}

// A replaced clip keeps its index; removing one moves the later indexes down by one. An empty
// pointer for an unknown name does nothing.
void PoseAnimation::setClip(const std::string& targetName, const SmartPtr<Clip<float>>& clip) {
    const std::size_t index = getIndex(targetName);
    const bool known = index < clips.size();
    if (known && clip)
        clips[index].second = clip;
    else if (known)
        clips.erase(clips.begin() + static_cast<std::ptrdiff_t>(index));
    else if (clip)
        clips.emplace_back(targetName, clip);
}

const SmartPtr<Clip<float>>& PoseAnimation::getClip(const std::string& targetName) const {
    static const SmartPtr<Clip<float>> none;
    const std::size_t index = getIndex(targetName);
    return index < clips.size() ? clips[index].second : none;
}

bool PoseAnimation::evaluate(PoseWeights& weights, float progress) const {
    if (!getValueInterpolator())
        return false;
    // Starting from an empty map drops the targets that have no weight this time.
    PoseWeights former = std::exchange(weights, {}); // its entries are used again: this runs in every frame
    for (const auto& [name, clip] : clips) {
        if (clip->getKeyFrames().empty())
            continue;
        const auto [from, to, fraction] = clip->findSegment(progress);
        const float weight = getValueInterpolator()->interpolate(from, to, fraction);
        if (Math::nearlyEqual(weight, 0.0F))
            continue;
        // Moves the old entry over without a new allocation. If there was none, the handle is
        // empty and inserting it does nothing; the next line then creates the entry.
        weights.insert(former.extract(name));
        weights[name] = weight;
    }
    return true;
}

} // namespace Mirath::UIEngine::Animations
