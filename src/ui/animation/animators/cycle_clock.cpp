/*
 * Turns the time since an animation's start into a raw progress within the current cycle, taking
 * account of delay, direction and repeats. The cycle is remembered between calls, and the
 * direction and the delay are judged by it.
 */
#include "ui/animation/animators/cycle_clock.h"

#include "ui/animation/descriptions/animation_base.h"

#include <algorithm>
#include <limits>

namespace Mirath::UIEngine::Animations {

static constexpr Ticks never = std::numeric_limits<Ticks>::max();

// Saturates, so that an endless time stays at the largest value instead of wrapping round.
static Duration toDuration(Ticks ticks) {
    return Duration(saturatingProduct(ticks, microsecondsPerTick));
}

CycleClock::CycleClock(const AnimationBase& animation)
    : cycleTicks(std::max<Ticks>(toTicks(animation.getDuration()), 0)),
      offsetTicks(std::min(toTicks(animation.getOffset()), cycleTicks)),
      totalTicks(saturatingProduct(cycleTicks, animation.isEndless() ? never : animation.getRepeatCount())),
      startsReversed(animation.getDirection() != AnimationDirection::Forward),
      autoReverse(animation.isAutoReverseEnabled()),
      evenCount(animation.getRepeatCount() % 2 == 0),
      fillBefore(animation.isFillBeforeEnabled()) {}

void CycleClock::removeEnd(Duration offset) {
    // A single cycle without an end, so here the delay isn't capped by a cycle's length.
    cycleTicks = totalTicks = never;
    offsetTicks = std::max<Ticks>(toTicks(offset), 0);
}

// A reversed cycle is the forward one mirrored in time, so its delay comes last.
bool CycleClock::isInDelay(Ticks ticks) const {
    // With a cycle of 1000 and a delay of 200, a forward cycle waits from 0 up to 200, a reversed
    // one after 800.
    const Ticks inCycle = ticks - getCycleStart();
    return isReversed() ? cycleTicks - offsetTicks < inCycle && inCycle <= cycleTicks : inCycle < offsetTicks;
}

float CycleClock::advanceTo(Ticks ticks) {
    if (ticks < 0)
        return isReversed() ? noProgress : getProgressInDelay();
    if (isInDelay(ticks))
        return getProgressInDelay();

    // The cycle does not go back, even if an earlier time is passed in.
    cycle = std::max(cycle, ticks / cycleTicks);
    const auto activeTicks = static_cast<float>(cycleTicks - offsetTicks);
    // The delay fills the whole cycle; this avoids a division by zero.
    if (activeTicks == 0)
        return getProgressInDelay();
    // Again with 1000 and 200: at 600 a forward cycle gives 400 / 800 = 0.5, a reversed one 1 -
    // 600 / 800 = 0.25.
    const Ticks inCycle = ticks - getCycleStart();
    if (isReversed())
        return 1 - std::clamp(static_cast<float>(inCycle) / activeTicks, 0.0F, 1.0F);
    // Negative in a step that has entered a cycle during its delay.
    return std::min(static_cast<float>(inCycle - offsetTicks) / activeTicks, 1.0F);
}

Duration CycleClock::getDelayEnd() const {
    return toDuration(getCycleStart() + offsetTicks);
}

Duration CycleClock::getBlankTime() const {
    return startsReversed || fillBefore ? Duration() : toDuration(std::max<Ticks>(offsetTicks, 0));
}

Duration CycleClock::getTotalTime() const {
    return toDuration(totalTicks);
}

float CycleClock::getNaturalEnd() const {
    // A forward animation with auto-reverse ends at 0 after two cycles and at 1 after three.
    const bool endsReversed = startsReversed != (autoReverse && evenCount);
    return endsReversed ? 0 : 1;
}

} // namespace Mirath::UIEngine::Animations
