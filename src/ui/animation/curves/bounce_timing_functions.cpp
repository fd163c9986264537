/*
 * Computes the bounce curves from a single function, bounceOut; the ease-in is its mirror image,
 * and the combined curve joins both at half size.
 */
#include "ui/animation/curves/bounce_timing_functions.h"

namespace Mirath::UIEngine::Animations {

// A fall and three ever lower bounces, all parts of the same parabola.
static float bounceOut(float t) {
    const auto arc = [t](float middle, float height) {
        return 7.5625F * (t - middle) * (t - middle) + height;
    };
    // Neighbouring arcs meet at height 1, because 7.5625 is 2.75 squared: at t = 1 / 2.75 the
    // first gives 1, the second 0.25 + 0.75.
    if (t < 1 / 2.75F)
        return arc(0, 0);
    if (t < 2 / 2.75F)
        return arc(1.5F / 2.75F, 0.75F);
    if (t < 2.5F / 2.75F)
        return arc(2.25F / 2.75F, 0.9375F);
    return arc(2.625F / 2.75F, 0.984375F);
}

static float bounceIn(float t) {
    return 1 - bounceOut(1 - t);
}

float BounceEaseInTimingFunction::getInterpolationTime(float t) {
    return bounceIn(t);
}

float BounceEaseOutTimingFunction::getInterpolationTime(float t) {
    return bounceOut(t);
}

float BounceEaseInOutTimingFunction::getInterpolationTime(float t) {
    return t < 0.5F ? bounceIn(2 * t) * 0.5F : bounceOut(2 * t - 1) * 0.5F + 0.5F;
}

} // namespace Mirath::UIEngine::Animations
