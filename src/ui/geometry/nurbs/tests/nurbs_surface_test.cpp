/*
 * Tests surfaces in the plane and in space. Seeded surfaces go through insertion, removal,
 * elevation, splitting and joining and are then compared with `exactPoint` of the untouched
 * original. Small patches with known corners pin down knots, removal errors and refusals, and
 * further cases cover construction from arrays, sampling and swept strokes. In these nets u picks
 * the row and v runs along it.
 */
#include "ui/geometry/nurbs/shape_building.h"
#include "ui/geometry/nurbs/surface_editing.h"
#include "ui/geometry/nurbs/tests/seeded_shapes.h"

#include <numbers>

namespace Mirath::Morphing {
namespace {

using Math::Vector2f;
using Math::Vector3f;
using Surface3 = NurbsSurface<float, 3>;
using enum Direction;

// Whether `surface` is the part of `original` between two values of u.
template <typename Surface>
testing::AssertionResult follows(const Surface& surface, const Surface& original, double from = 0,
                                 double to = 1) {
    // The pairs take in both ends of u as well as inner values. Only u is mapped to the part
    // between `from` and `to`, since a split divides no other direction.
    for (const auto& [u, v] :
         {std::pair{0.0F, 1.0F}, {0.1, 0.5}, {0.375, 0.3}, {0.6, 0.875}, {0.9, 0.05}, {1, 0.7}})
        if (auto result = near(surface.pointAt(u, v), exactPoint(original, from + u * (to - from), v));
            !result)
            return result << " at " << u << ", " << v;
    return testing::AssertionSuccess();
}

template <std::size_t N, typename Check>
void forSeededSurfaces(Check check) {
    for (unsigned seed = 0; seed < 66 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        // The offset gives the plane and space different seeds, 200 to 265 and 300 to 365.
        SeededShapes seeded(seed + 100 * N);
        check(seeded.surface<N>(2 + seed % 11, seeded.between(2, 12)), seeded);
    }
}

TEST(NurbsSurface, InsertionAndElevationKeepTheShapeAndRemovalRestoresTheNet) {
    const auto check = [](const auto& original, SeededShapes& seeded) {
        ASSERT_TRUE(follows(original, original));
        auto surface = original;
        surface.insertKnot(V, 0.45, 1);
        const float allowed = removalTolerance(surface.order(V));
        float tolerance = allowed;
        // The knot is stored as a float, so the search needs 0.45F; the double 0.45 would equal
        // none.
        const auto index = std::ranges::find(surface.knots(V), 0.45F) - surface.knots(V).begin();
        ASSERT_TRUE(surface.removeKnotV(index, tolerance, false));
        ASSERT_EQ(surface.knots(V), original.knots(V));
        // The last row stands for all of them: a removal in v treats every row alike, and a single
        // knot vector serves the whole net.
        for (std::size_t i = 0; i < original.controlRows().back().size(); ++i)
            EXPECT_TRUE(near(surface.controlRows().back()[i], original.controlRows().back()[i], allowed));

        surface = original;
        surface.insertKnots(U, Floats{0.2, 0.7});
        surface.insertKnot(V, 0.5, 3);
        // Each knot inserted in u adds a row. The insertion in v lengthens the rows and leaves
        // their number alone.
        EXPECT_EQ(surface.controlRows().size(), original.controlRows().size() + 2);
        const std::size_t orderU = seeded.between(original.order(U), maxOrder);
        const std::size_t orderV = seeded.between(original.order(V), maxOrder);
        surface.elevateOrderU(orderU);
        surface.elevateOrderV(orderV);
        EXPECT_EQ(std::pair(surface.order(U), surface.order(V)), std::pair(orderU, orderV));
        EXPECT_TRUE(follows(surface, original));
    };
    forSeededSurfaces<2>(check);
    forSeededSurfaces<3>(check);
}

TEST(NurbsSurface, SplittingAndJoiningKeepTheShape) {
    forSeededSurfaces<2>([](const PlanarSurface& original, SeededShapes& seeded) {
        const float u = float(seeded.between(1, 15)) / 16;
        SurfacePtr before(new PlanarSurface(original));
        SurfacePtr after;
        // The first output is the pointer that holds the input, so the split must finish reading
        // before it stores. `original` remains for the comparison.
        ASSERT_TRUE(splitSurface(*before, before, after, u));
        EXPECT_TRUE(follows(*before, original, 0, u));
        EXPECT_TRUE(follows(*after, original, u, 1));

        // The parts now differ in v, one in its order and the other in its knots. The join has to
        // settle both before it can compare the rows that meet.
        before->elevateOrderV(original.order(V) + 1);
        after->insertKnot(V, 0.3, 1);
        ASSERT_TRUE(joinSurfaces(*before, *after, U, before, u));
        EXPECT_TRUE(follows(*before, original));
    });
}

SurfacePtr patch(float bottom, float top, float rightAtTop = 1) {
    // The left edge is the first row and the right edge the second, so v runs upwards.
    // `rightAtTop` shifts the upper right corner and thereby slants the right edge.
    return ruledSurface(*makeLine({0, bottom}, {0, top}), *makeLine({1, bottom}, {rightAtTop, top}), 0);
}

TEST(NurbsSurface, StackedPatchesJoinAndLoseTheKnotsThatNoRowNeeds) {
    SurfacePtr stack;
    // A fraction of 1 is not an inner parameter, so 0.5 takes its place. The next join squeezes
    // the stack into the first half, which moves its knot from 0.5 to 0.25.
    ASSERT_TRUE(joinSurfaces(*patch(0, 1), *patch(1, 2), V, stack, 1));
    ASSERT_TRUE(joinSurfaces(*stack, *patch(2, 4, 2), V, stack, 0.5));
    EXPECT_EQ(stack->knots(V), (Floats{0, 0, 0.25, 0.5, 1, 1}));

    float tolerance = 0.01;
    // The knot at 0.25 goes without error, for both edges are straight up to y = 2. The one at 0.5
    // stays: without it the right edge would pass y = 2 at x = 1.5 and not at 1.
    EXPECT_TRUE(stack->removeKnotsV(tolerance));
    EXPECT_EQ(tolerance, 0);
    EXPECT_EQ(stack->controlRows(), (PlanarSurface::Net{{{0, 0}, {0, 2}, {0, 4}}, {{1, 0}, {1, 2}, {2, 4}}}));

    tolerance = 0.01;
    // The refusal writes the error it would have made, 0.5, into `tolerance`. The next call takes
    // that as its limit and just succeeds.
    EXPECT_FALSE(stack->removeKnotsV(tolerance));
    EXPECT_EQ(tolerance, 0.5);
    EXPECT_TRUE(stack->removeKnotsV(tolerance));
    EXPECT_EQ(stack->knots(V), (Floats{0, 0, 1, 1}));
}

TEST(NurbsSurface, TheHalvesOfARingDoNotJoinAcrossItsHole) {
    const auto side = [](float bulge) { return makeQuadraticSegment({0, 0}, {bulge, 1}, {0, 2}); };
    // The last row here bulges to -1 and the first of the other half to 1. They share the end
    // points (0, 0) and (0, 2) but not the control point between them.
    const SurfacePtr left = ruledSurface(*side(-2), *side(-1), 0);
    SurfacePtr out;
    EXPECT_FALSE(joinSurfaces(*left, *ruledSurface(*side(1), *side(2), 0), U, out, 0.5));
    EXPECT_FALSE(joinSurfaces(*left, {}, V, out, 0.5) || splitSurface(*left, out, out, 1) ||
                 splitSurface({}, out, out, 0.5) || out);
    // -0.99995 differs from -1 by 0.00005, which is within the 0.0001 allowed for rows that meet.
    EXPECT_TRUE(joinSurfaces(*left, *ruledSurface(*side(-0.99995), *side(2), 0), U, out, 0.5));
}

TEST(NurbsSurface, NetsAndWeightsOfTheWrongShapeAreCleared) {
    const Points row{{0, 0}, {1, 1}};
    // In turn: no rows, rows without points, rows of unequal length, too few weight rows, a weight
    // row that is too short, two points where order 3 needs three, and knots that span no range.
    const PlanarSurface surfaces[] = {
        {{}, {}, 2, 2},
        {{{}, {}}, {}, 2, 2},
        {{row, {{0, 0}}}, {}, 2, 2},
        {{row, row}, {{1, 1}}, 2, 2},
        {{row, row}, {{1, 1}, {1}}, 2, 2},
        {{row, row}, {}, 2, 3},
        {{row, row}, {}, 2, 2, {1, 1, 1, 1}},
    };
    // Each surface is copied so that it can be changed. The edits come first, to show that they
    // neither fail on an empty surface nor bring it to life.
    for (PlanarSurface surface : surfaces) {
        surface.insertKnot(U, 0.5, 1);
        surface.elevateOrderV(3);
        EXPECT_FALSE(surface.isValid());
        EXPECT_TRUE(surface.weightRows().empty() && surface.knots(U).empty() && surface.knots(V).empty());
        EXPECT_EQ(surface.pointAt(0.5, 0.5), Vector2f());
        EXPECT_TRUE(surface.sample(1, 1).points.empty());
    }
}

TEST(NurbsSurface, ArraysOfRowsMakeOneToo) {
    const Vector3f points[2][3] = {{{0, 0, 0}, {1, 0, -1}, {2, 0, 0}}, {{0, 1, 0}, {1, 1, 5}, {2, 1, 0}}};
    const Vector3f* rows[] = {points[0], points[1]};
    const float weights[] = {1, 2, 1};
    const float* weightRows[] = {weights, weights};
    const float knots[] = {0, 0, 1, 4, 4};

    // The null pointer wins over its count of 4, so u gets uniform knots. The knots for v run from
    // 0 to 4 and are scaled to end at 1, which turns the 1 into 0.25.
    const Surface3 surface(rows, 2, 3, weightRows, 2, 3, 2, 2, nullptr, 4, knots, 5);
    EXPECT_EQ(surface.knots(V), (Floats{0, 0, 0.25, 1, 1}));
    EXPECT_EQ(surface.weightRows()[1], (Floats{1, 2, 1}));
    EXPECT_EQ(surface.controlBounds().size(), Vector3f(2, 1, 6));
    // Here the counts of 0 win over pointers that are not null, and null weights give weights of 1
    // whatever sizes come with them.
    EXPECT_EQ(Surface3(rows, 2, 3, nullptr, 2, 3, 2, 3, knots, 0, knots, 0).weightRows()[1],
              (Floats{1, 1, 1}));
    EXPECT_FALSE(Surface3(nullptr, 2, 3, nullptr, 0, 0, 2, 2, nullptr, 0, nullptr, 0).isValid());
    // A null row among good ones must give an invalid surface too.
    rows[1] = nullptr;
    EXPECT_FALSE(Surface3(rows, 2, 3, nullptr, 0, 0, 2, 2, nullptr, 0, nullptr, 0).isValid());
}

TEST(NurbsSurface, SamplesDivideTheIntervalsBetweenGrevilleAbscissae) {
    // The second row is repeated by a torn knot; the first control point of a row has no say.
    const Points row{{9, 9}, {0, 0}, {1, 2}, {3, 0}, {4, 1}};
    PlanarSurface::Net net(4, row);
    for (Vector2f& point : net[3])
        point.y += 5;
    // In u the abscissae are 0, 0.25, 0.25 and 1; the empty interval in the middle adds no row,
    // and the others are halved at 0.125 and 0.625. In v they are 0, 0, 0.25, 0.75 and 1, the
    // first two coinciding because 0 is there four times.
    const PlanarSurface surface(net, {}, 2, 3, {0, 0, 0.25, 0.25, 1, 1}, {0, 0, 0, 0, 0.5, 1, 1, 1});

    const Floats us{0, 0.125, 0.25, 0.625, 1};
    const Floats vs{0, 0.125, 0.25, 0.5, 0.75, 0.875, 1};
    const auto grid = surface.sample(2, 2);
    ASSERT_EQ(std::pair(grid.rows, grid.columns), std::pair(us.size(), vs.size()));
    for (std::size_t i = 0; i < grid.points.size(); ++i)
        EXPECT_TRUE(near(grid.points[i], exactPoint(surface, us[i / vs.size()], vs[i % vs.size()])));
}

TEST(NurbsSurface, ASweptStrokeKeepsItsWidthAtCornersAndOnCircles) {
    const CurvePtr profile = makeLine({0, -0.5}, {0, 0.5});
    SurfaceList strokes;
    // The path `{}` is invalid and appends nothing, which is why two strokes are expected from
    // three calls.
    addSweptStroke(strokes, *profile, {});
    addSweptStroke(strokes, *profile, {{{4, 0}, {4, 4}, {0, 4}, {0, 0}, {4, 0}}, {}, 2});
    addSweptStroke(strokes, *profile, *makeArc(3, 2 * std::numbers::pi_v<float>, 1));
    ASSERT_EQ(strokes.size(), 2u);

    // At a right angle the miter is 0.707, so half the width becomes 0.707 along the diagonal,
    // which is 0.5 in x and 0.5 in y. The square is closed, so its first and last rows agree.
    const Points outer{{4.5, -0.5}, {4.5, 4.5}, {-0.5, 4.5}, {-0.5, -0.5}, {4.5, -0.5}};
    for (std::size_t i = 0; i < outer.size(); ++i)
        EXPECT_TRUE(near(strokes[0]->controlRows()[i][0], outer[i]));
    for (float u = 0; u <= 1; u += 1.0F / 32) {
        // The path runs counter-clockwise, so the profile's start at y = -0.5 ends up on the
        // outside: 3 + 0.5 at v = 0 and 3 - 0.5 at v = 1.
        EXPECT_NEAR(Math::length(strokes[1]->pointAt(u, 0)), 3.5, 1e-3);
        EXPECT_NEAR(Math::length(strokes[1]->pointAt(u, 1)), 2.5, 1e-3);
    }

    // An open path ends square, and a hairpin widens the profile by 1 / 0.3 at most.
    const SurfacePtr open = sweepSurface(*profile, {{{0, 0}, {4, 0}, {0, 0.5}}, {}, 2}, {0, -0.5}, false);
    // The pivot, the profile's lower end, lands on the path's start, and the upper end lies one
    // unit above it, neither turned nor widened.
    EXPECT_TRUE(near(open->controlRows()[0][1], {0, 1}));
    EXPECT_NEAR(Math::length(open->controlRows()[1][1] - Vector2f(4, 0)), 1 / 0.3, 1e-4);
}

} // namespace
} // namespace Mirath::Morphing
