/*
 * Turns an input such as a time into an output value in three steps: getWindowPosition scales it
 * to 0 to 1, interpolate splits that into repeated runs, and the virtual curve shapes the position
 * within a run. The settings are only read here, apart from the steepness that setPlateau changes,
 * so configure an interpolator before sharing it.
 */
#include "ui/transitions/timing/interpolator.h"

#include "core/math/interpolation.h"
#include "core/math/saturate.h"
#include "ui/transitions/timing/exception.h"

#include <cstdint>
#include <locale>
#include <sstream>

namespace Mirath::Animation {

using System::SmartPtr;

float Interpolator::getWindowPosition(float x) const {
    // Testing the end first keeps the division below from ever seeing a zero length, and turns a
    // window whose start lies after its end into a step at endTime.
    if (startTime == endTime || x >= endTime)
        return reverseTime ? 0 : 1;
    if (x <= startTime)
        return reverseTime ? 1 : 0;
    // In a window from 2 to 4, x = 2.5 gives 0.25, or 0.75 with reversed time.
    return (reverseTime ? endTime - x : x - startTime) / (endTime - startTime);
}

float Interpolator::interpolate(float x) const {
    // With repeatCount 2, the end of the window gives runs = 2 and a fraction of 0, which becomes
    // 1 so that the output rests on the final value; at the very start wholeRuns is 0 and the
    // fraction stays 0.
    const float runs = getWindowPosition(x) * repeatCount;
    const auto wholeRuns = Math::saturate<int32_t>(runs);
    float fraction = runs - float(wholeRuns);
    // The end of one run is not the start of the next.
    if (fraction == 0 && wholeRuns > 0)
        fraction = 1;
    const float distance = (endValue - startValue) * curve(fraction);
    // This mirrors the output, not the time: for 10 to 20 and a curve value of 0.25, the result is
    // 12.5, or 17.5 reversed.
    return reverseValue ? endValue - distance : startValue + distance;
}

std::string Interpolator::describe() const {
    std::ostringstream text;
    // The classic locale keeps the decimal point and omits digit grouping, whatever the global
    // locale is.
    text.imbue(std::locale::classic());
    text << "start time - " << startTime << ", end time - " << endTime << ", start value - " << startValue
         << ", end value - " << endValue << ", repeat count - " << repeatCount << ", reverse time - "
         << reverseTime << ", reverse value - " << reverseValue;
    return text.str();
}

bool Interpolator::operator==(const Interpolator& other) const {
    return startTime == other.startTime && endTime == other.endTime && startValue == other.startValue &&
           endValue == other.endValue && repeatCount == other.repeatCount && reverseTime == other.reverseTime;
}

float AccelerateDecelerateInterpolator::curve(float t) const {
    return Math::sCurve(t, steepness);
}

void AccelerateDecelerateInterpolator::setPlateau(float plateau) {
    // Written as a negation so that NaN is rejected too; the throw comes before steepness changes.
    if (!(plateau < 0.5F))
        throw Exception(this, Exception::InvalidArgument, "a plato value must be less than 0.5");
    // A plateau of 0.25 gives 1 / 0.25 = 4, the default steepness, and getPlateau inverts this.
    steepness = 1 / (0.5F - plateau);
}

const SmartPtr<Interpolator>& getDefaultInterpolator() {
    static const auto& linear =
        *new SmartPtr<Interpolator>(new LinearInterpolator); // outlives the threads that run at exit
    return linear;
}

SmartPtr<Interpolator> createEasing(float plateau) {
    const SmartPtr<AccelerateDecelerateInterpolator> easing(new AccelerateDecelerateInterpolator);
    easing->setPlateau(plateau);
    return easing;
}

} // namespace Mirath::Animation
