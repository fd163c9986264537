#pragma once

// Time as animations count it. Any thread may read the clock.

#include "ui/animation/fwd.h"

#include <cstdint>

namespace Mirath::UIEngine::Animations {

// What animations read where they are not given the time of a frame.
class AnimationClock {
public:
    using Source = Duration (*)();

    [[nodiscard]] static Duration now();
    // The source is `Duration::monotonicNow` until it is replaced.
    static void setSource(Source source);
};

// Tenths of a millisecond.
using Ticks = std::int64_t;
inline constexpr std::int64_t microsecondsPerTick = 100;

[[nodiscard]] constexpr Ticks toTicks(Duration duration) {
    return duration.toMicroseconds() / microsecondsPerTick;
}

// Stops at the limits instead of wrapping.
[[nodiscard]] std::int64_t saturatingProduct(std::int64_t a, std::int64_t b);

} // namespace Mirath::UIEngine::Animations
