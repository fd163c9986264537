/*
 * Maps the frame time to a fraction of the current period, lets the interpolator shape it and
 * hands the result to apply(), which the subclass provides. The last time is kept so that a step
 * before the start can tell whether a value from a later frame has to be undone.
 */
#include "ui/transitions/timing/animation_property.h"

#include <utility>

namespace Mirath::UIEngine {

bool AnimationProperty::step(const Duration& now) {
    if (now < startTime) {
        // The time has run backwards past the start: the holder must not keep the value of the last frame.
        if (std::exchange(lastTime, startTime) > startTime)
            applyEased(0);
        return true;
    }
    const int64_t total = param->getDuration().toMilliseconds();
    const int64_t period = param->getPeriod().toMilliseconds();
    // Also guards the modulo by the period below.
    if (total == 0 || period == 0)
        return true;

    lastTime = now;
    const int64_t elapsed = (now - startTime).toMilliseconds();
    if (elapsed < total) {
        // With a start of 300 and a period of 200, the time 550 gives 250 % 200 = 50, a fraction
        // of 0.25.
        applyEased((float(elapsed % period) / 1000) / (float(period) / 1000));
        return true;
    }
    if (holdLastFrame && !std::exchange(lastFrameApplied, true)) {
        apply(1);
        return true;
    }
    return !finish();
}

bool AnimationProperty::finish() {
    const Animation::Interpolator& interpolator = *param->getInterpolator();
    // Two reversals cancel out, so the curve ends at 1; with just one of them it ends at 0.
    apply(interpolator.isTimeReversed() == interpolator.isValueReversed() ? 1 : 0);
    return true;
}

void AnimationProperty::shiftStartTime(const Duration& delta) {
    startTime += delta;
    // As if it had not run yet: a step before the new start writes nothing.
    lastTime = startTime;
}

void AnimationProperty::adopt(const AnimationProperty& source) {
    startTime = source.startTime;
    lastTime = startTime;
    param = source.param;
    takeAnimator(source);
}

} // namespace Mirath::UIEngine
