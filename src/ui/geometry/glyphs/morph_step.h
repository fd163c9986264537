#pragma once

// A progress rounded to one of 3 to 257 steps, so that the meshes of a morph can be kept. A plain value.

#include "core/math/saturate.h"

#include <algorithm>
#include <compare>
#include <cstdint>

namespace Mirath::UIEngine {

class MorphStep {
public:
    static constexpr uint64_t fewestSteps = 3;
    static constexpr uint64_t mostSteps = 257;

    MorphStep(uint64_t count, float progress) {
        setCount(count);
        setProgress(progress);
    }

    // Leaves the index as it is.
    void setCount(uint64_t steps) { count = std::clamp(steps, fewestSteps, mostSteps); }
    // Negative and NaN count as 0.
    void setProgress(float progress) {
        index = std::min(Math::saturate<uint64_t>(progress * float(count)), count - 1);
    }

    [[nodiscard]] uint64_t getCount() const { return count; }
    [[nodiscard]] uint64_t getIndex() const { return index; }
    [[nodiscard]] float getProgress() const { return std::min(float(index) / float(count - 1), 1.0F); }
    [[nodiscard]] bool equalsProgress(float progress) const { return *this == MorphStep(count, progress); }

    [[nodiscard]] bool isFirst() const { return index == 0; }
    [[nodiscard]] bool isLast() const { return index == count - 1; }
    [[nodiscard]] bool isInner() const { return !isFirst() && !isLast(); }

    void toFirst() { index = 0; }
    void toLast() { index = count - 1; }
    // False, and no move, at the end.
    bool next() {
        if (index >= count - 1)
            return false;
        ++index;
        return true;
    }
    bool previous() {
        if (index == 0)
            return false;
        --index;
        return true;
    }
    // The same place, counted from the other end.
    void mirror() { index = index < count ? count - 1 - index : count - 1; }

    // Steps compare as the fractions index / count.
    std::weak_ordering operator<=>(const MorphStep& other) const {
        return index * other.count <=> other.index * count;
    }
    bool operator==(const MorphStep& other) const { return compare(other) == 0; }
    [[nodiscard]] int compare(const MorphStep& other) const { return (*this > other) - (*this < other); }

private:
    uint64_t index = 0;
    uint64_t count = fewestSteps;
};

} // namespace Mirath::UIEngine
