/*
 * Evaluates an easing curve whose x and y are both cubics of a hidden parameter s. For a progress
 * t it first solves the x cubic for s, then puts that s into the y cubic. The presets and the
 * setters only replace the four control coordinates, and the cubics are built anew in each
 * evaluation.
 */
#include "ui/animation/curves/cubic_bezier_timing_function.h"

#include <cmath>

namespace Mirath::UIEngine::Animations {

namespace {

// One coordinate of the curve over its parameter s, from 0 to 1. In double precision: where the curve is
// nearly upright, single precision loses s altogether.
class Cubic {
public:
    // The end points 0 and 1 are built in: there is no constant term, and a + b + c is 1.
    Cubic(double first, double second)
        : a(1 + 3 * first - 3 * second), b(3 * second - 6 * first), c(3 * first) {}

    [[nodiscard]] double at(double s) const { return ((a * s + b) * s + c) * s; }

    // For a value between 0 and 1. Newton's steps, and bisection for those that would leave the bracket.
    [[nodiscard]] double solve(double value) const {
        constexpr int mostSteps = 100;
        constexpr double tolerance = 1e-11;
        double low = 0;
        double high = 1;
        double s = value;
        // The root stays between low and high: the curve is below the value at low and above it at
        // high, as at(0) = 0 and at(1) = 1 ensure at the start.
        for (int i = 0; i < mostSteps && high - low > tolerance; ++i) {
            const double error = at(s) - value;
            if (error == 0)
                break;
            (error < 0 ? low : high) = s;
            // The slope may be 0. The infinite step then fails the comparisons below, and the
            // bracket is halved instead.
            const double next = s - error / ((3 * a * s + 2 * b) * s + c);
            if (std::abs(next - s) < tolerance)
                return next;
            s = next > low && next < high ? next : (low + high) / 2;
        }
        return s;
    }

private:
    double a, b, c;
};

bool liesOutside(float value) {
    return value < 0 || value > 1;
}

} // namespace

float CubicBezierTimingFunction::getInterpolationTime(float t) {
    // Written as a negation so that NaN also ends here and never reaches the solver.
    if (!(t > 0))
        return 0;
    if (t >= 1)
        return 1;
    return static_cast<float>(Cubic(points.y1, points.y2).at(Cubic(points.x1, points.x2).solve(t)));
}

void CubicBezierTimingFunction::setPreset(unsigned newKind) {
    static constexpr ControlPoints presets[Custom] = {
        {0.42F, 0, 1, 1}, {0, 0, 0.58F, 1}, {0.42F, 0, 0.58F, 1}, {0, 0.42F, 1, 0.58F}};
    kind = newKind;
    // The table has entries only for the kinds below Custom, so this test also guards the index.
    if (kind < Custom)
        points = presets[kind];
}

bool CubicBezierTimingFunction::setControlPoints(float x1, float y1, float x2, float y2) {
    return kind == Custom && forceControlPoints(x1, y1, x2, y2);
}

bool CubicBezierTimingFunction::forceControlPoints(float x1, float y1, float x2, float y2) {
    if (liesOutside(x1) && liesOutside(y1) && liesOutside(x2) && liesOutside(y2))
        return false;
    points = {x1, y1, x2, y2};
    return true;
}

bool CubicBezierTimingFunction::getControlPoints(float& x1, float& y1, float& x2, float& y2) const {
    x1 = points.x1;
    y1 = points.y1;
    x2 = points.x2;
    y2 = points.y2;
    return true;
}

} // namespace Mirath::UIEngine::Animations
