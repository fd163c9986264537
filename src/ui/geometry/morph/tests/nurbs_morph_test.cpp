/*
 * Checks the morphs of curves and surfaces against exact evaluation and hand-worked control
 * points. Seeded random shapes cover differing orders and knots near both ends, small curves show
 * paths and extrapolation, and a torn or empty partner shows what remains when matching fails.
 */
#include "ui/geometry/morph/nurbs_morph.h"
#include "ui/geometry/nurbs/tests/seeded_shapes.h"

namespace Mirath::Morphing {
namespace {

// One approximator serves all the morphs of a dimension, which works because it has no state.
template <std::size_t N>
const System::SmartPtr<Approximator<float, N>> onePath(new OnePathApproximator<float, N>);

TEST(NurbsMorph, ShapesOfDifferentOrdersAndKnotsLeaveTheSourceAndReachTheTarget) {
    // Stops after the first failing seed, which the trace names.
    for (unsigned seed = 0; seed < 40 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        SeededShapes seeded(seed);
        const auto order = [&] { return seeded.between(2, 7); };
        const NurbsCurve curves[] = {seeded.curve(order()), seeded.curve(order())};
        const NurbsSurface<float, 3> surfaces[] = {seeded.surface<3>(2 + seed % 5, order()),
                                                   seeded.surface<3>(order(), 2 + seed % 3)};
        const NurbsCurveMorph curveMorph(curves[0], curves[1], MorphPath<float, 2>::linear(), onePath<2>);
        const NurbsMorph<float, 3> morph(surfaces[0], surfaces[1], MorphPath<float, 3>::linear(), onePath<3>);

        // Just inside the ends the shape is a blend, and no copy.
        for (const float t : {0.0F, 1e-6F, 1 - 1e-6F, 1.0F}) {
            const float u = seeded.real(0, 1);
            const float v = seeded.real(0, 1);
            // The comparison is the index: 0 picks the source for the two small values of `t`, 1
            // the target for the others.
            EXPECT_TRUE(near(curveMorph.morph(t).pointAt(u), exactPoint(curves[t > 0.5], u)));
            EXPECT_TRUE(near(morph.morph(t).pointAt(u, v), exactPoint(surfaces[t > 0.5], u, v)));
        }
    }
}

TEST(NurbsMorph, PointsFollowThePathAndWeightsAStraightLine) {
    const NurbsCurve source({{0, 0}, {1, 0}}, {1, 1}, 2);
    const NurbsCurve target({{4, 8}, {1, 4}}, {1, 5}, 2);
    const NurbsCurveMorph linear(source, target, MorphPath<float, 2>::linear(), onePath<2>);
    // A quarter of the way from (0, 0) to (4, 8) is (1, 2). At 1.5 the same line runs on to (6,
    // 12).
    EXPECT_EQ(linear.morph(0.25).controlPoints(), (Points{{1, 2}, {1, 1}}));
    EXPECT_EQ(linear.morph(1.5).controlPoints(), (Points{{6, 12}, {1, 6}}));

    const NurbsCurve withoutPath = NurbsCurveMorph(source, target, {}, onePath<2>).morph(0.25);
    EXPECT_EQ(withoutPath.controlPoints(), source.controlPoints());
    // Weights do not depend on the path: 1 + 0.25 * (5 - 1) = 2, although the points stay put.
    EXPECT_EQ(withoutPath.weights(), (Floats{1, 2}));
}

TEST(NurbsMorph, SidesThatCannotBeMatchedShowOnlyAtTheEnds) {
    const NurbsCurve cubic = SeededShapes(1).curve(4);
    // The knot 0.5 occurs as often as the order, 2, so the curve jumps there from (1, 0) to (1,
    // 3).
    const NurbsCurve torn({{0, 0}, {1, 0}, {1, 3}, {2, 3}}, {}, 2, {0, 0, 0.5, 0.5, 1, 1});
    for (const NurbsCurve& other : {torn, NurbsCurve()}) {
        const NurbsCurveMorph morph(cubic, other, MorphPath<float, 2>::linear(), onePath<2>);
        EXPECT_TRUE(near(morph.morph(0).pointAt(0.3), cubic.pointAt(0.3)));
        EXPECT_FALSE(morph.morph(0.5).isValid());
        // At 1 the target comes back as it is, valid or not.
        EXPECT_EQ(morph.morph(1).isValid(), other.isValid());
    }
}

} // namespace
} // namespace Mirath::Morphing
