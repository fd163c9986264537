/*
 * Both setters note which value leads and then run setDuration() with the unchanged duration, so
 * the value that follows is worked out in one place.
 */
#include "ui/transitions/timing/animation_param.h"

namespace Mirath::UIEngine {

void AnimationParam::setDuration(const Duration& newDuration) {
    duration = newDuration;
    // Whole milliseconds, rounded down: 1000 ms at a period of 300 ms gives 3 repeats. A divisor
    // of 0 gives 0 instead of dividing by it.
    const auto divide = [this](int64_t divisor) {
        return divisor != 0 ? duration.toMilliseconds() / divisor : 0;
    };
    if (periodFromCount)
        period = Duration::fromMilliseconds(divide(repeatCount));
    else
        repeatCount = divide(period.toMilliseconds());
}

void AnimationParam::setPeriod(const Duration& newPeriod) {
    period = newPeriod;
    periodFromCount = false;
    setDuration(duration);
}

void AnimationParam::setRepeatCount(int64_t count) {
    repeatCount = count;
    periodFromCount = true;
    setDuration(duration);
}

} // namespace Mirath::UIEngine
