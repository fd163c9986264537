/*
 * Makes the engine's curves and hands each one out inside a new holder object. A factory method
 * sets up a curve on the stack or picks a class from a list by number, and `hold` copies it to the
 * heap and gives the copy to a `TimingFunctionHolder`. The list methods answer null for a number
 * outside their list; the others return a holder for every number. No state is shared between
 * calls.
 */
#include "api/animation/callbacks/timing_function_factory.h"

#include "ui/animation/curves/bounce_timing_functions.h"
#include "ui/animation/curves/cubic_bezier_timing_function.h"
#include "ui/animation/curves/simple_timing_function.h"
#include "ui/animation/curves/sine.h"

#include <array>
#include <cstddef>

namespace Qenx {

using namespace Animations;

namespace {

// The argument is a local or a temporary of the caller, so the holder gets a copy. `Curve` has to
// be the concrete class, or the copy would lose part of the curve.
template <typename Curve>
AnimationTimingFunction* hold(const Curve& curve) {
    return new TimingFunctionHolder(std::make_unique<Curve>(curve));
}

// The curve at this place of the list, or null.
template <typename... Curves>
AnimationTimingFunction* holdOneOf(int type) {
    // The plus turns each captureless lambda into a plain function pointer, which gives the array
    // one element type. Only the chosen curve is then built.
    constexpr std::array makers{+[] { return hold(Curves()); }...};
    // The cast makes a negative number huge, so one comparison refuses both ends: with three
    // curves 2 gives the last, while 3 and -1 give null.
    return std::size_t(type) < makers.size() ? makers[std::size_t(type)]() : nullptr;
}

SimpleTimingFunction makeSimple(unsigned kind) {
    SimpleTimingFunction curve;
    curve.setKind(kind);
    return curve;
}

} // namespace

AnimationTimingFunction* TimingFunctionFactory::createLinearTimingFunction() {
    return hold(makeSimple(SimpleTimingFunction::Identity));
}

AnimationTimingFunction* TimingFunctionFactory::createAccelerateTimingFunction(int type) {
    // The engine's kinds are one ahead of the interface's types: type 0 asks for kind 1, type 2
    // for kind 3.
    return hold(makeSimple(unsigned(type) + 1));
}

AnimationTimingFunction* TimingFunctionFactory::createAccelerateTimingFunction(int type, float factor) {
    SimpleTimingFunction curve = makeSimple(unsigned(type) + 1);
    curve.setParameter(factor);
    return hold(curve);
}

AnimationTimingFunction* TimingFunctionFactory::createBounceEaseTimingFunction(int type) {
    return holdOneOf<BounceEaseInTimingFunction, BounceEaseOutTimingFunction, BounceEaseInOutTimingFunction>(
        type);
}

AnimationTimingFunction* TimingFunctionFactory::createCubicBezierTimingFunction(int type) {
    CubicBezierTimingFunction curve;
    // No shift by one here, unlike the accelerate types: type 0 is preset 0.
    curve.setPreset(unsigned(type));
    return hold(curve);
}

AnimationTimingFunction* TimingFunctionFactory::createCubicBezierTimingFunction(float x1, float y1, float x2,
                                                                                float y2) {
    CubicBezierTimingFunction curve;
    curve.setPreset(CubicBezierTimingFunction::Custom);
    curve.setControlPoints(x1, y1, x2, y2);
    return hold(curve);
}

AnimationTimingFunction* TimingFunctionFactory::createPredefinedTimingFunction(int type) {
    // 1 and 2 are the same curve.
    return holdOneOf<Sine<DataSineIn33>, Sine<DataSineOut33>, Sine<DataSineOut33>, Sine<DataSineInOut50>,
                     Sine<DataSineInOut60>, Sine<DataSineInOut70>, Sine<DataSineInOut80>,
                     Sine<DataSineInOut90>, Sine<DataQuintOut50>, Sine<DataQuintOut80>>(type);
}

} // namespace Qenx
