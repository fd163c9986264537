#pragma once

// Paths of one value over a progress from 0 to 1: a straight segment, or segments in a row. They are built
// once and only read afterwards, so any number of animations may share one.

#include "core/math/interpolation.h"
#include "ui/base/fwd.h"
#include "ui/transitions/timing/exception.h"

#include <algorithm>
#include <initializer_list>
#include <vector>

namespace Mirath::UIEngine {

template <typename T>
class SegmentAnimator {
public:
    virtual ~SegmentAnimator() = default;

    [[nodiscard]] virtual T animate(float progress) const = 0;
};

// Rotations take the shorter arc.
template <typename T>
class LinearSegmentAnimator final : public SegmentAnimator<T> {
public:
    LinearSegmentAnimator(const T& start, const T& end) : start(start), end(end) {}

    [[nodiscard]] T animate(float progress) const override {
        return Math::mix(start, end, std::clamp(progress, 0.0F, 1.0F));
    }

private:
    const T start;
    const T end;
};

template <typename T>
class KeyAnimator final : public SegmentAnimator<T> {
public:
    // Its segment runs until the next key, the last one until 1.
    struct Key {
        float time = 0;
        SmartPtr<SegmentAnimator<T>> animator;
    };

    // Throws when it lies before the last key.
    void addKey(const Key& key) {
        if (!keys.empty() && key.time < keys.back().time)
            throw Animation::Exception(Animation::Exception::InvalidArgument,
                                       "KeyAnimator addKey error, keys must be sorted");
        keys.push_back(key);
    }

    // Throws without keys.
    [[nodiscard]] T animate(float progress) const override {
        if (keys.empty())
            throw Animation::Exception(Animation::Exception::IllegalState,
                                       "KeyAnimator, animate error, key list is empty");
        const float t = std::clamp(progress, 0.0F, 1.0F);
        const auto next =
            std::find_if(keys.begin(), keys.end(), [t](const Key& key) { return key.time > t; });
        const Key& key = next == keys.begin() ? *next : *(next - 1);
        const float end = next == keys.begin() || next == keys.end() ? 1 : next->time;
        return key.animator->animate(end == key.time ? 0 : (t - key.time) / (end - key.time));
    }

private:
    std::vector<Key> keys;
};

template <typename T>
[[nodiscard]] SmartPtr<SegmentAnimator<T>> createSegment(const T& start, const T& end) {
    return SmartPtr<SegmentAnimator<T>>(new LinearSegmentAnimator<T>(start, end));
}

template <typename T>
struct Waypoint {
    float time = 0;
    T value{};
};

// Straight from each point to the next. The last one is reached at 1.
template <typename T>
[[nodiscard]] SmartPtr<SegmentAnimator<T>> createPath(std::initializer_list<Waypoint<T>> points) {
    const SmartPtr<KeyAnimator<T>> path(new KeyAnimator<T>);
    for (const Waypoint<T>* point = points.begin(); point + 1 < points.end(); ++point)
        path->addKey({point->time, createSegment(point->value, point[1].value)});
    return path;
}

} // namespace Mirath::UIEngine
