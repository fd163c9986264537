#pragma once

// The arithmetic of an animation's time: which cycle a moment lies in, and how far that cycle has got. Part
// of an animator, which knows about states, events and the moment that ticks are counted from.

#include "ui/animation/animation_clock.h"

#include <cstdint>

namespace Mirath::UIEngine::Animations {

// A progress below 0 means that nothing is to be shown.
inline constexpr float noProgress = -1;

class CycleClock {
public:
    explicit CycleClock(const AnimationBase& animation);

    // Makes the first cycle last for ever.
    void removeEnd(Duration offset);

    [[nodiscard]] bool isOver(Ticks ticks) const { return ticks >= totalTicks; }
    // Moves on to the cycle of a moment before the end, and answers the linear progress there.
    float advanceTo(Ticks ticks);

    // From 0.
    [[nodiscard]] std::int64_t getCycle() const { return cycle; }
    // From the start to where the delay of the current cycle ends, if it runs forward.
    [[nodiscard]] Duration getDelayEnd() const;
    // From the start to the first progress that is shown.
    [[nodiscard]] Duration getBlankTime() const;
    // From the start to the end of the last cycle.
    [[nodiscard]] Duration getTotalTime() const;
    // The progress that the last cycle leads to.
    [[nodiscard]] float getNaturalEnd() const;

private:
    [[nodiscard]] bool isReversed() const { return startsReversed != (autoReverse && cycle % 2 == 1); }
    [[nodiscard]] Ticks getCycleStart() const { return cycle * cycleTicks; }
    [[nodiscard]] bool isInDelay(Ticks ticks) const;
    [[nodiscard]] float getProgressInDelay() const { return isReversed() || fillBefore ? 0 : noProgress; }

    Ticks cycleTicks;
    Ticks offsetTicks; // at most a cycle
    Ticks totalTicks;
    bool startsReversed;
    bool autoReverse;
    bool evenCount;
    bool fillBefore;
    std::int64_t cycle = 0;
};

} // namespace Mirath::UIEngine::Animations
