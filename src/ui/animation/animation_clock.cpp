/*
 * Reads the time through a function pointer kept in an atomic, so it can be replaced while other
 * threads read, and multiplies without wrapping.
 */
#include "ui/animation/animation_clock.h"

#include <atomic>
#include <limits>

namespace Mirath::UIEngine::Animations {

static std::atomic<AnimationClock::Source> clockSource = &Duration::monotonicNow;

Duration AnimationClock::now() {
    return clockSource.load()();
}

void AnimationClock::setSource(Source source) {
    clockSource = source;
}

std::int64_t saturatingProduct(std::int64_t a, std::int64_t b) {
    using Limits = std::numeric_limits<std::int64_t>;
    std::int64_t product = 0;
    // Factors of equal sign overflow upwards, others downwards.
    if (__builtin_mul_overflow(a, b, &product))
        return (a < 0) == (b < 0) ? Limits::max() : Limits::min();
    return product;
}

} // namespace Mirath::UIEngine::Animations
