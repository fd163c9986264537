/*
 * Tests curves by changing them and comparing the outcome with the original. Seeded curves serve
 * the properties that must hold for all shapes: insertion, elevation, splitting, joining, reversal
 * and removal. Hand-made curves pin exact errors, refusals and knot vectors. `follows` compares a
 * curve with `exactPoint` of the untouched original, so a fault in an edit cannot hide in the
 * expected values.
 */
#include "ui/geometry/nurbs/curve_editing.h"
#include "ui/geometry/nurbs/shape_building.h"
#include "ui/geometry/nurbs/tests/seeded_shapes.h"

#include <cfloat>
#include <cmath>
#include <numbers>

namespace Mirath::Morphing {
namespace {

using Math::Vector2f;

constexpr float pi = std::numbers::pi_v<float>;

// Whether `curve` is the part of `original` between two parameters.
testing::AssertionResult follows(const NurbsCurve& curve, const NurbsCurve& original, double from = 0,
                                 double to = 1) {
    // Sixteenths are exact in a float, so the loop does reach 1. With `from` 1 and `to` 0 the
    // comparison runs backwards, as a reversed curve needs.
    for (float u = 0; u <= 1; u += 1.0F / 16)
        if (auto result = near(curve.pointAt(u), exactPoint(original, from + u * (to - from))); !result)
            return result << " at " << u;
    return testing::AssertionSuccess();
}

template <typename Check>
void forSeededCurves(Check check) {
    // The values 2 to 12 come up 20 times each. The loop ends at the first seed that fails, so
    // that one fault does not fill the log.
    for (unsigned seed = 0; seed < 220 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        SeededShapes seeded(seed);
        check(seeded.curve(2 + seed % 11), seeded);
    }
}

TEST(NurbsCurve, InsertionAndElevationKeepTheShape) {
    forSeededCurves([](const NurbsCurve& original, SeededShapes& seeded) {
        // The unchanged curve is checked first; a later mismatch must then come from the edit.
        ASSERT_TRUE(follows(original, original));

        NurbsCurve curve = original;
        const float u = float(seeded.between(1, 15)) / 16;
        const std::size_t times = seeded.between(1, 12);
        curve.insertKnot(u, times);
        // `u` may already be a knot of the original, and insertion stops at a multiplicity of
        // order - 1. At order 3 a knot asked for 12 times ends up double.
        EXPECT_EQ(curve.basis().multiplicity(u),
                  std::min(original.basis().multiplicity(u) + times, curve.order() - 1));
        EXPECT_TRUE(follows(curve, original));

        curve = original;
        const std::size_t order = seeded.between(original.order(), maxOrder);
        curve.elevateOrder(order);
        // Raising the order by n repeats each distinct knot n more times, which keeps the
        // smoothness there as it was. The order drawn may equal the present one, and then nothing
        // may change.
        for (const float knot : original.knots())
            EXPECT_EQ(curve.basis().multiplicity(knot),
                      original.basis().multiplicity(knot) + order - original.order());
        EXPECT_TRUE(follows(curve, original));
    });
}

TEST(NurbsCurve, SplittingJoiningAndReversalKeepTheShape) {
    forSeededCurves([](const NurbsCurve& original, SeededShapes& seeded) {
        const float u = float(seeded.between(1, 15)) / 16;
        CurvePtr before;
        CurvePtr after;
        ASSERT_TRUE(splitCurve(original, before, after, u));
        EXPECT_TRUE(follows(*before, original, 0, u));
        EXPECT_TRUE(follows(*after, original, u, 1));

        // The halves now differ in order, so the join has to match them first. It also writes to
        // the pointer that holds its first input.
        after->elevateOrder(after->order() + 1);
        ASSERT_TRUE(joinCurves(*before, *after, before, u));
        EXPECT_TRUE(follows(*before, original));
        before->reverse();
        EXPECT_TRUE(follows(*before, original, 1, 0));
    });
}

TEST(NurbsCurve, RemovalUndoesInsertion) {
    forSeededCurves([](const NurbsCurve& original, SeededShapes& seeded) {
        NurbsCurve curve = original;
        const float u = float(2 * seeded.between(1, 6) + 1) / 16;
        curve.insertKnot(u, seeded.between(1, 3));
        const float allowed = removalTolerance(curve.order());
        // `removeKnot` reads the permitted error from this variable and writes the actual one
        // back, so the limit is kept separately for the comparisons below.
        float tolerance = allowed;
        const auto index = std::ranges::find(curve.knots(), u) - curve.knots().begin();
        // A count of 0 has to remove all the copies just inserted, be it one or three, for the
        // knots to equal the original's again.
        ASSERT_TRUE(curve.removeKnot(index, tolerance, 0, false)) << tolerance;
        ASSERT_EQ(curve.knots(), original.knots()) << tolerance;
        for (std::size_t i = 0; i < curve.weights().size(); ++i) {
            EXPECT_TRUE(near(curve.controlPoints()[i], original.controlPoints()[i], allowed));
            EXPECT_NEAR(curve.weights()[i], original.weights()[i], allowed);
        }
    });
}

TEST(NurbsCurve, ElevationBearsKnotsThatAlmostCoincide) {
    forSeededCurves([](NurbsCurve original, SeededShapes&) {
        // The knots lie just inside both ends and on two neighbouring floats at 0.3. The spans
        // between them are tiny, which puts any division by a span's length to the test.
        original.insertKnots(Floats{1e-6, 0.3, std::nextafter(0.3F, 1.0F), 0.999999});
        NurbsCurve curve = original;
        curve.elevateOrder(maxOrder);
        EXPECT_TRUE(follows(curve, original));
    });
}

TEST(NurbsCurve, RemovalTellsItsErrorAndKeepsToTheTolerance) {
    // Removing the middle knot of `corner` leaves the line from (0, 0) to (2, 0), which passes (1,
    // 1) at a distance of 1. For `wave` the new middle point is 2 * (1, 1) - (0, 0) = (2, 2) seen
    // from the left and 2 * (3, 1) - (4, 2) = (2, 0) from the right, 2 apart.
    const NurbsCurve corner({{0, 0}, {1, 1}, {2, 0}}, {}, 2);
    const NurbsCurve wave({{0, 0}, {1, 1}, {3, 1}, {4, 2}}, {}, 3);
    // The same extrapolation gives the new middle point a weight of 2 * 0.1 - 1 = -0.8. No
    // tolerance admits that, so the error is reported as FLT_MAX.
    const NurbsCurve light({{0, 0}, {1, 1}, {3, 1}, {4, 0}}, {1, 0.1, 0.1, 1}, 3);
    const NurbsCurve torn({{0, 0}, {1, 0}, {1, 3}, {2, 3}}, {}, 2, {0, 0, 0.5, 0.5, 1, 1});
    const struct {
        const NurbsCurve& curve;
        std::size_t index;
        float tolerance;
        bool testOnly;
        bool result;
        float error;
    } cases[] = {
        {corner, 2, 0.9, false, false, 1},   {corner, 2, 1, false, true, 1},
        {corner, 2, 0, true, true, 1},       {corner, 1, 1, false, false, -1},
        {corner, 3, 1, false, false, -1},    {corner, 2, -2, true, false, -2},
        {wave, 3, 1, false, false, 2},       {wave, 3, 2, false, true, 2},
        {torn, 2, 3, false, true, 3},        {light, 3, 99, false, false, FLT_MAX},
        {light, 3, 99, true, true, FLT_MAX},
    };
    // An error equal to the tolerance is accepted. A test-only call succeeds whatever the error,
    // but not for end knots or a negative tolerance.
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        NurbsCurve curve = each.curve;
        float tolerance = each.tolerance;
        EXPECT_EQ(curve.removeKnot(each.index, tolerance, 1, each.testOnly), each.result);
        EXPECT_EQ(tolerance, each.error);
        // The knot vector gets shorter by one only where a removal succeeded and was not a mere
        // test.
        EXPECT_EQ(curve.knots().size(), each.curve.knots().size() - (each.result && !each.testOnly));
    }
}

TEST(NurbsCurve, RefusedChangesLeaveItAlone) {
    const NurbsCurve original = SeededShapes(1).curve(3);
    NurbsCurve curve = original;
    for (const float u : {0.0F, 1.0F, -1.0F, 2.0F, NAN}) {
        curve.insertKnot(u, 1);
        CurvePtr out;
        // The last operand checks that neither refusal has stored anything in `out`.
        EXPECT_FALSE(splitCurve(curve, out, out, u) || joinCurves(curve, curve, out, u) || out);
    }
    // 0.3 alone would be accepted. One value outside the range, wherever it stands in the list,
    // must turn down the whole list.
    curve.insertKnots(Floats{0.3, 1.1});
    curve.insertKnots(Floats{-0.1, 0.3});
    curve.elevateOrder(2);
    curve.elevateOrder(13);
    EXPECT_EQ(curve.knots(), original.knots());
    EXPECT_EQ(curve.controlPoints(), original.controlPoints());

    // One weight for two points makes the curve invalid, and its points are dropped as well.
    NurbsCurve invalid({{0, 0}, {1, 1}}, {1}, 2);
    invalid.reverse();
    invalid.insertKnot(0.5, 1);
    invalid.elevateOrder(3);
    EXPECT_TRUE(!invalid.isValid() && invalid.controlPoints().empty());
    EXPECT_FALSE(makeSameOrder(invalid, curve) || makeSameKnots(curve, invalid, 0));
    EXPECT_FALSE(ruledSurface(curve, invalid, 0)->isValid() ||
                 sweepSurface(curve, invalid, {}, true)->isValid() ||
                 sweepSurface(invalid, curve, {}, true)->isValid());
}

TEST(NurbsCurve, KnotsThatRepeatTooOftenStopElevationButNotInsertion) {
    // Seven points at order 3 need ten knots. Each list repeats an end knot or an inner one more
    // often than the order calls for, or tears the curve at 0.3.
    const Points points{{0, 0}, {1, 2}, {2, 0}, {3, 1}, {4, 0}, {5, 3}, {6, 1}};
    for (const Floats& knots :
         {Floats{0, 0, 0, 0, 0, 0.5, 0.7, 1, 1, 1}, Floats{0, 0, 0, 0.5, 1, 1, 1, 1, 1, 1},
          Floats{0, 0, 0, 0.3, 0.3, 0.3, 0.6, 1, 1, 1}, Floats{0, 0, 0, 0.3, 0.3, 0.3, 0.3, 1, 1, 1}}) {
        const NurbsCurve original(points, {}, 3, knots);
        NurbsCurve curve = original;
        curve.elevateOrder(4);
        EXPECT_EQ(curve.knots(), knots);
        curve.insertKnots(Floats{0.2, 0.2, 0.8});
        EXPECT_EQ(curve.knots().size(), knots.size() + 3);
        for (std::size_t index = 0; index < curve.knots().size(); ++index) {
            // The answers are ignored: what counts is that a test at any index, ends included,
            // leaves the curve as it is.
            float tolerance = 1;
            curve.removeKnot(index, tolerance, 0, true);
        }
        EXPECT_TRUE(follows(curve, original));
    }
}

TEST(NurbsCurve, MatchingMergesKnotsOrChangesNothing) {
    const Points points{{0, 0}, {1, 2}, {2, 0}, {3, 1}};
    NurbsCurve a(points, {}, 3, {0, 0, 0, 0.5, 1, 1, 1});
    NurbsCurve b(points, {}, 3, {0, 0, 0, 0.49, 1, 1, 1});
    // Knots 0.01 apart count as one within 0.02, and both curves keep their own. With a tolerance
    // of 0 each receives the other's, giving eight.
    EXPECT_TRUE(makeSameKnots(a, b, 0.02));
    EXPECT_EQ(a.knots().size(), 7u);
    EXPECT_TRUE(makeSameKnots(a, b, 0));
    EXPECT_EQ(a.knots(), (Floats{0, 0, 0, 0.49, 0.5, 1, 1, 1}));
    EXPECT_EQ(b.knots(), a.knots());

    // No line can be given the double knot of one that is torn.
    NurbsCurve torn(points, {}, 2, {0, 0, 0.3, 0.3, 1, 1});
    NurbsCurve line = *makeLine({0, 0}, {1, 0});
    EXPECT_FALSE(makeSameKnots(torn, line, 0));
    EXPECT_EQ(line.knots(), (Floats{0, 0, 1, 1}));
    // `makeCompatible` falls back to equal numbers of points. The line has two and needs four, so
    // its widest span is halved twice, at 0.5 and then at 0.25.
    EXPECT_TRUE(makeCompatible(torn, line, 0));
    EXPECT_EQ(line.knots(), (Floats{0, 0, 0.25, 0.5, 1, 1}));
}

TEST(NurbsCurve, ArcsLieAtTheirRadiusWithTheTangentAcrossIt) {
    // A sweep of exactly pi / 2 still fits in one piece of three points. -7 goes beyond a full
    // turn and is cut to -2 * pi.
    const std::pair<float, std::size_t> sweeps[] = {{1, 3}, {pi / 2, 3}, {-pi, 5},
                                                    {4, 7}, {2 * pi, 9}, {-7, 9}};
    for (const auto& [sweep, pointCount] : sweeps) {
        SCOPED_TRACE(sweep);
        const CurvePtr arc = makeArc(2, sweep, 0.5);
        EXPECT_EQ(arc->controlPoints().size(), pointCount);
        const float end = 0.5F + std::max(sweep, -2 * pi);
        EXPECT_TRUE(near(arc->pointAt(1), 2 * Vector2f(std::cos(end), std::sin(end))));
        for (float u = 0; u <= 1; u += 1.0F / 64) {
            Vector2f point;
            Vector2f tangent;
            arc->pointAndTangentAt(u, point, tangent);
            EXPECT_NEAR(Math::length(point), 2, 1e-5);
            // Turning the point by a right angle and dividing by the radius gives a tangent of
            // length 1; the sign of the sweep turns it round for clockwise arcs.
            EXPECT_TRUE(near(tangent, Vector2f(-point.y, point.x) / std::copysign(2.0F, sweep)));
        }
    }
}

TEST(NurbsCurve, RotationMovesThePointsAndTheirBounds) {
    // An axis need not have length 1. In the fourth case the pivot lies at z = 1, so the point
    // starts at z = -1 relative to it, and a quarter turn about y carries that to x = -1.
    const struct {
        Math::Vector3f axis;
        Math::Vector3f pivot;
        float angle;
        Vector2f expected;
    } cases[] = {{{0, 0, 2}, {}, pi / 2, {-1, 2}},
                 {{0, 0, 1}, {1, 1, 0}, pi, {0, 1}},
                 {{1, 0, 0}, {}, pi, {2, -1}},
                 {{0, 1, 0}, {0, 0, 1}, pi / 2, {-1, 1}},
                 {{}, {}, pi / 3, {1, 0.5}}};
    for (const auto& each : cases) {
        // Both ends lie on one point, so the minimum of the bounds is that point itself. Reading
        // the bounds before the rotation would expose a box that is remembered and not renewed.
        NurbsCurve curve = *makeLine({2, 1}, {2, 1});
        EXPECT_EQ(curve.controlBounds().min, Vector2f(2, 1));
        rotateCurveAboutAxis(curve, each.axis, each.pivot, each.angle);
        EXPECT_TRUE(near(curve.controlBounds().min, each.expected));
    }
    NurbsCurve curve = *makeLine({1, 0}, {2, 0});
    // Only the directions count, not their lengths: the turn is a clockwise quarter about (1, 0),
    // which takes (2, 0) to (1, -1).
    rotateCurveBetween(curve, {3, 0}, {0, -2}, {1, 0});
    EXPECT_TRUE(near(curve.pointAt(1), {1, -1}));
}

} // namespace
} // namespace Mirath::Morphing
