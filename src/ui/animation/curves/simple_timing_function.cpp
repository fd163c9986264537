/*
 * Eases by a formula chosen by kind, with an exponent or steepness that setParameter works out in
 * advance, so that evaluation only applies it.
 */
#include "ui/animation/curves/simple_timing_function.h"

#include "core/math/interpolation.h"

#include <cmath>

namespace Mirath::UIEngine::Animations {

float SimpleTimingFunction::getInterpolationTime(float t) {
    if (t == 0 || t == 1 || kind == Identity)
        return t;
    if (kind == Power || kind == InversePower)
        return static_cast<float>(std::pow(double{t}, double{kind == Power ? factor : 1 / factor}));
    return Math::sCurve(t, factor);
}

void SimpleTimingFunction::setKind(unsigned newKind) {
    // The kind must be set first, because setParameter chooses its formula by it.
    kind = newKind;
    setParameter(defaultParameter);
}

bool SimpleTimingFunction::setParameter(float newParameter) {
    if (kind == Power || kind == InversePower) {
        if (newParameter >= 1)
            return false;
        // A parameter of 0 gives exponent 1, a straight line; 0.25 gives 3 / 0.75 - 2 = 2, a
        // square.
        factor = 3 / (1 - newParameter) - 2;
    } else if (kind == SCurve) {
        if (newParameter >= 0.5F)
            return false;
        factor = 1 / (0.5F - newParameter);
    }
    parameter = newParameter;
    return true;
}

} // namespace Mirath::UIEngine::Animations
