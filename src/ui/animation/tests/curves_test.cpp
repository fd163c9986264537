/*
 * Checks timing curves and interpolation by known values, by the shape of the tabulated curves and
 * by inverting Bezier curves. Small helpers make and configure a fresh function for each call, so
 * one sample cannot influence another. The Bezier test goes the other way round: it picks a curve
 * parameter, computes the exact point and asks the function for y at that x.
 */
#include "ui/animation/curves/bounce_timing_functions.h"
#include "ui/animation/curves/cubic_bezier_timing_function.h"
#include "ui/animation/curves/simple_timing_function.h"
#include "ui/animation/curves/sine.h"
#include "ui/animation/curves/value_interpolator.h"

#include <gtest/gtest.h>

#include <cmath>

namespace Mirath::UIEngine::Animations {
namespace {

template <typename Function>
float at(float t) {
    return Function().getInterpolationTime(t);
}

// A refused parameter leaves the earlier setting in force, so such rows must show the value of the
// kind without it.
float simple(unsigned kind, float parameter, float t) {
    SimpleTimingFunction function;
    function.setKind(kind);
    function.setParameter(parameter);
    return function.getInterpolationTime(t);
}

float preset(unsigned kind, float t) {
    CubicBezierTimingFunction function;
    function.setPreset(kind);
    return function.getInterpolationTime(t);
}

TEST(Curves, MeetKnownPoints) {
    // Several rows follow from others. Bounce-in is 1 - out(1 - t), so 1 - 0.765625 = 0.234375 at
    // 0.5; in-out at 0.25 is half of that, 0.1171875. Presets 0 and 1 mirror each other and add up
    // to 1 at 0.5. For kind 1, 0.0625 is 0.5 to the fourth power, and with the refused parameter
    // 0.25 is 0.5 squared.
    const std::pair<float, double> points[] = {
        {at<BounceEaseOutTimingFunction>(0.25F), 0.47265625},
        {at<BounceEaseOutTimingFunction>(0.5F), 0.765625},
        {at<BounceEaseOutTimingFunction>(0.75F), 0.97265625},
        {at<BounceEaseInTimingFunction>(0.5F), 0.234375},
        {at<BounceEaseInOutTimingFunction>(0.25F), 0.1171875},
        {at<BounceEaseInOutTimingFunction>(0.75F), 0.8828125},
        {at<CubicBezierTimingFunction>(0.5F), 0.8024},
        {preset(0, 0.5F), 0.31536},
        {preset(1, 0.5F), 0.68464},
        {preset(2, 0.5F), 0.5},
        {preset(3, 0.15625F), 0.27438},
        {at<SimpleTimingFunction>(0.25F), 0.10499},
        {simple(0, 9, 0.3F), 0.3},
        {simple(1, 0.5F, 0.5F), 0.0625},
        {simple(1, 1, 0.5F), 0.25}, // refused
        {simple(2, 0.25F, 0.25F), 0.5},
        {simple(3, 0.5F, 0.25F), 0.10499}, // refused
        {simple(3, 0, 0.25F), 0.19661},
        {simple(7, 0, 0.25F), 0.10499},
        {at<Sine<DataSineIn33>>(0.5F), 0.32},
        {at<Sine<DataSineInOut80>>(0.5F), 0.8},
        {at<Sine<DataQuintOut80>>(0), 0.04},
    };
    // Must be a reference: the row number is the distance of its address from the start of the
    // array.
    for (const auto& point : points)
        EXPECT_NEAR(point.first, point.second, 2e-5) << "row " << &point - points;
    // The ends must be exact, so that a finished animation rests precisely on its target.
    EXPECT_EQ(at<BounceEaseOutTimingFunction>(1), 1);
    EXPECT_EQ(at<BounceEaseInTimingFunction>(0), 0);
}

template <typename... Data>
void expectSmoothTables() {
    for (const auto curve : {&at<Sine<Data>>...}) {
        // Each thousandth may change the value by -0.00001 to 0.00301: practically no falling, and
        // at most about three times the average slope of a curve from 0 to 1.
        for (int i = 0; i < 1000; ++i)
            ASSERT_NEAR(curve((i + 1) / 1000.0F) - curve(i / 1000.0F), 0.0015, 0.00151) << i;
        // Only the end is fixed. The start need not be 0, as the 0.04 of DataQuintOut80 above
        // shows.
        EXPECT_NEAR(curve(1), 1, 1e-6);
        // What Java may ask goes on along the outer segments.
        EXPECT_NEAR(curve(-0.001F), curve(0), 0.003);
        // Inputs far outside the table must not lead to reads beyond it or to overflow, and NaN
        // must come through as NaN.
        EXPECT_TRUE(std::isfinite(curve(-1e6F)) && std::isfinite(curve(1e6F)) && std::isnan(curve(NAN)));
    }
}

TEST(Curves, TablesRiseWithoutJumps) {
    expectSmoothTables<DataSineIn33, DataSineOut33, DataSineInOut50, DataSineInOut60, DataSineInOut70,
                       DataSineInOut80, DataSineInOut90, DataQuintOut50, DataQuintOut80>();
}

double bezier(double first, double second, double s) {
    return 3 * (1 - s) * (1 - s) * s * first + 3 * (1 - s) * s * s * second + s * s * s;
}

// y rises with s, so y(s) must lie between the answers for the two floats around x(s).
TEST(Curves, BezierInvertsItsX) {
    CubicBezierTimingFunction function;
    for (int i = 0; i <= 100; ++i) {
        for (int j = 0; j <= 100; ++j) {
            const float x1 = i / 100.0F, x2 = j / 100.0F;
            ASSERT_TRUE(function.setControlPoints(x1, 0.2F, x2, 0.7F));
            for (const double s : {1e-7, 1e-4, 0.01, 0.2, 0.499, 0.5, 0.77, 0.99, 0.9999, 0.9999999}) {
                // Rounding x to float moves the point slightly, so y cannot be compared with a
                // single answer.
                const auto t = static_cast<float>(bezier(x1, x2, s));
                const double y = bezier(0.2F, 0.7F, s);
                const float below = function.getInterpolationTime(std::nextafter(t, 0.0F));
                const float above = function.getInterpolationTime(std::nextafter(t, 1.0F));
                // Near the edges of the range x(s) can stand almost still while y rises. With x1 =
                // 1 and x2 = 0 the slope of x is zero at s = 0.5, so neighbouring floats may lie
                // much further apart in y.
                const bool tight = x1 > 0.1F && x1 < 0.9F && x2 > 0.1F && x2 < 0.9F;
                ASSERT_TRUE(below - 1e-7 <= y && y <= above + 1e-7 && above - below < (tight ? 1e-5 : 0.01))
                    << x1 << " " << x2 << " " << s << ": " << below << " " << y << " " << above;
            }
        }
    }
}

TEST(Curves, BezierRefusesControlPoints) {
    CubicBezierTimingFunction function;
    // These two calls differ only in y1, 2 against 0.5, and that decides between refusal and
    // acceptance.
    EXPECT_FALSE(function.setControlPoints(2, 2, -1, 3));
    EXPECT_TRUE(function.setControlPoints(2, 0.5F, -1, 3));
    function.setPreset(0);
    EXPECT_FALSE(function.setControlPoints(0, 0, 1, 1));
    // With control points at the thirds, x and y both equal s, so the curve returns its input.
    EXPECT_TRUE(function.forceControlPoints(1 / 3.0F, 1 / 3.0F, 2 / 3.0F, 2 / 3.0F));
    EXPECT_FLOAT_EQ(function.getInterpolationTime(0.3F), 0.3F);
}

TEST(Curves, LinearInterpolatorExtrapolatesAndTakesTheShorterArc) {
    LinearInterpolator linear;
    // 2 + (4 - 2) * -0.5 = 1: progress outside 0 to 1 is not clamped.
    EXPECT_EQ(linear.interpolate(2.0F, 4.0F, -0.5F), 1);
    EXPECT_EQ(linear.interpolate(Math::Vector3f(2, 0, 1), Math::Vector3f(4, 2, 1), 1.5F),
              Math::Vector3f(5, 3, 1));
    // The first quaternion is the identity with its sign turned, the second a quarter turn about
    // z. The shorter way between them is 90 degrees, so halfway the angle is 45 degrees and z is
    // the sine of pi / 8.
    const Math::Quaternionf half = linear.interpolate(Math::Quaternionf(0, 0, 0, -1),
                                                      Math::Quaternionf(0, 0, M_SQRT1_2, M_SQRT1_2), 0.5F);
    EXPECT_NEAR(half.z, std::sin(M_PI / 8), 1e-6);
    EXPECT_NEAR(half.w, std::cos(M_PI / 8), 1e-6);
}

} // namespace
} // namespace Mirath::UIEngine::Animations
