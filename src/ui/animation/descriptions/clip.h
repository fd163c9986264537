#pragma once

// A named track of key frames, each a time in [0, 1] and a value. Only its owner changes a clip, and only
// while it is open; a completed one never changes, so any number of animations and threads may share it.

#include "ui/animation/fwd.h"
#include "ui/base/exception.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace Mirath::UIEngine::Animations {

class AnimationClip {
public:
    AnimationClip(std::string name, const Duration& duration) : name(std::move(name)), duration(duration) {}
    virtual ~AnimationClip() = default;

    [[nodiscard]] const std::string& getName() const { return name; }
    [[nodiscard]] Duration getDuration() const { return duration; }

private:
    std::string name;
    Duration duration;
};

template <typename T>
class Clip : public AnimationClip {
public:
    using KeyFrame = std::pair<float, T>;

    // The two keys around a progress, and how far it lies from the first to the second.
    struct Segment {
        const T& from;
        const T& to;
        float fraction;
    };

    using AnimationClip::AnimationClip;

    // Replaces a key of exactly that time. False for a time outside [0, 1].
    bool addKeyFrame(float time, const T& value) {
        checkOpen();
        if (!(time >= 0 && time <= 1))
            return false;
        const auto place = std::lower_bound(keys.begin(), keys.end(), time, isBefore);
        if (place != keys.end() && place->first == time)
            place->second = value;
        else
            keys.insert(place, KeyFrame(time, value));
        return true;
    }

    bool removeKeyFrame(float time) {
        checkOpen();
        const auto key = find(time);
        if (key == keys.end())
            return false;
        keys.erase(key);
        return true;
    }

    [[nodiscard]] bool findKeyFrame(float time) const { return find(time) != keys.end(); }

    [[nodiscard]] const T& getKeyFrame(float time) const {
        const auto key = find(time);
        if (key == keys.end())
            throw Exception("Key frame was not found.");
        return key->second;
    }

    // By rising time.
    [[nodiscard]] const std::vector<KeyFrame>& getKeyFrames() const { return keys; }

    // Nothing is clamped: outside the span of the keys the first or last segment goes on. Without keys both
    // ends are `T{}`.
    [[nodiscard]] Segment findSegment(float progress) const {
        static const T nothing{};
        if (keys.empty())
            return {nothing, nothing, 0};
        if (keys.size() == 1)
            return {keys.front().second, keys.front().second, 0};
        const auto to = std::lower_bound(keys.begin() + 1, keys.end() - 1, progress, isBefore);
        const auto from = to - 1;
        return {from->second, to->second, (progress - from->first) / (to->first - from->first)};
    }

    void complete() { completed = true; }
    [[nodiscard]] bool isCompleted() const { return completed; }

private:
    static bool isBefore(const KeyFrame& key, float time) { return key.first < time; }

    [[nodiscard]] auto find(float time) const {
        const auto key = std::lower_bound(keys.begin(), keys.end(), time, isBefore);
        return key != keys.end() && key->first == time ? key : keys.end();
    }

    void checkOpen() const {
        if (completed)
            throw Exception("Clip is completed!");
    }

    std::vector<KeyFrame> keys;
    bool completed = false;
};

// The clip for a copy of its owner: a completed one is shared, an open one is copied.
template <typename T>
[[nodiscard]] SmartPtr<Clip<T>> shareOrCopy(const SmartPtr<Clip<T>>& clip) {
    return clip->isCompleted() ? clip : SmartPtr<Clip<T>>(new Clip<T>(*clip));
}

} // namespace Mirath::UIEngine::Animations
