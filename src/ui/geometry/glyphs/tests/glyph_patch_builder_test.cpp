/*
 * Follows small hand-made outlines through the stages that turn them into triangles: contours
 * split into segments, scan levels, patches that are filled, joined and split, and finally the
 * mesh. The shapes are simple enough for the expected control points, knots and indices to be
 * worked out by hand. The outlines enter as font points through `analyze`, or as ready curves and
 * boxes.
 */
#include "ui/geometry/glyphs/glyph_patch_builder.h"

#include "ui/geometry/glyphs/glyph_mesh.h"
#include "ui/geometry/glyphs/glyph_patches.h"
#include "ui/geometry/nurbs/shape_building.h"

#include <gtest/gtest.h>

namespace Mirath::UIEngine {
namespace {

using Math::Vector2f;
using Morphing::Direction;
using Morphing::SurfaceList;
using Morphing::SurfacePtr;
using Points = std::vector<Vector2f>;

struct OutlinePoint {
    int16_t x;
    int16_t y;
    bool isOnCurve = true;
};

// Builds a glyph from font points and returns its contours. In the results 100 font units have
// become 1.
GlyphContours analyze(const std::vector<std::vector<OutlinePoint>>& contours) {
    Image::TtfGlyph glyph;
    for (const std::vector<OutlinePoint>& contour : contours) {
        for (const OutlinePoint& point : contour) {
            glyph.xCoordinates.push_back(point.x);
            glyph.yCoordinates.push_back(point.y);
            glyph.flags.push_back({point.isOnCurve});
        }
        // Names the contour's last point, not the one after it, so a contour must have at least
        // one point.
        glyph.endPtsOfContours.push_back(glyph.flags.size() - 1);
    }
    return GlyphPatchBuilder({glyph}, GlyphStyle::Filled).getContours();
}

// A ruled surface between the left and the right edge, both running upwards, so V points up and U
// to the right.
SurfacePtr makeBox(float left, float bottom, float right, float top) {
    return Morphing::ruledSurface(*Morphing::makeLine({left, bottom}, {left, top}),
                                  *Morphing::makeLine({right, bottom}, {right, top}), 0);
}

TEST(GlyphContours, ReadsEveryWayInWhichAContourMayStartAndEnd) {
    // The first contour has no point on the curve, so it starts halfway between its last and first
    // points, at (0, 1). The single point of the second gives no contour. The arch of the third is
    // cut at its top, (1, 1), and the repeated last point of the fourth adds no segment.
    const GlyphContours contours = analyze({
        {{0, 0, false}, {200, 0, false}, {200, 200, false}, {0, 200, false}},
        {{50, 50}},
        {{100, 200, false}, {200, 0}, {0, 0}}, // starts at its last point, and turns in y
        {{0, 0}, {100, 0}, {0, 100}, {0, 0}},
    });
    Points starts;
    for (const ContourSegment& segment : contours.segments)
        starts.push_back(segment.start());
    EXPECT_EQ(starts,
              (Points{{0, 1}, {1, 0}, {2, 1}, {1, 2}, {0, 0}, {1, 1}, {2, 0}, {0, 0}, {1, 0}, {0, 1}}));
    // These are the indices of the last segments, so the contours have 4, 3 and 3 of them.
    EXPECT_EQ(contours.contourEnds, (std::vector<std::size_t>{3, 6, 9}));
    EXPECT_EQ(contours.groupEnds, std::vector<std::size_t>{9});
    EXPECT_EQ(contours.contourCurves.size(), 3U);

    using enum ChordQuadrant;
    // The quadrants are centred on the axes, and a chord on the exact diagonal goes to the next
    // one counter-clockwise: from (0, 0) to (1, 1) is Up, from (1, 0) to (0, 1) is Left.
    const ChordQuadrant quadrants[] = {Right, Up, Left, Down, Up, Right, Left, Right, Left, Down};
    for (std::size_t i = 0; i < contours.segments.size(); ++i)
        EXPECT_EQ(contours.segments[i].quadrant, quadrants[i]) << i;
}

TEST(GlyphContours, CurvesRunCounterClockwiseFromTheLowestPointAtThePaceOfTheChords) {
    const GlyphContours contours =
        analyze({{{400, 300}, {400, 300}, {0, 0}, {0, 300}}, {{0, 300}, {0, 0}, {400, 300}}});
    // The same triangle is given in both directions. The directions are remembered, while the
    // curves come out alike.
    EXPECT_EQ(contours.contourDirections,
              (std::vector{ContourDirection::Clockwise, ContourDirection::CounterClockwise}));
    for (const Morphing::CurvePtr& curve : contours.contourCurves) {
        ASSERT_EQ(curve->controlPoints(), (Points{{0, 0}, {4, 3}, {0, 3}, {0, 0}}));
        // The sides are 5, 4 and 3 long, 12 in all, so the corners lie at 5/12 and 9/12.
        EXPECT_FLOAT_EQ(curve->knots()[2], 5 / 12.F);
        EXPECT_FLOAT_EQ(curve->knots()[3], 9 / 12.F);
    }
}

TEST(GlyphContours, CurvesFallIntoPiecesEvenWithKnotsOneRoundingStepApart) {
    const float knot = 0.7F;
    const float nextKnot = std::nextafter(knot, 1.F);
    const Points points{{0, 0}, {1, 0}, {2, 0}, {4, 1}, {3, 4}, {0, 3}, {0, 0}};
    // The double knot at 0.1 makes the curve pass through (2, 0), so its first piece lies on a
    // straight line and needs only two points. The span between the last two inner knots is the
    // smallest that a float can express.
    const Morphing::CurvePtr curve(
        new Morphing::NurbsCurve(points, {}, 3, {0, 0, 0, 0.1F, 0.1F, knot, nextKnot, 1, 1, 1}));
    // The empty curve in front must not count as a contour.
    const GlyphContours contours =
        GlyphPatchBuilder({Morphing::CurvePtr(new Morphing::NurbsCurve), curve}).getContours();
    EXPECT_EQ(contours.contourEnds.size(), 1U);
    EXPECT_EQ(contours.segments.front().curve->controlPoints(), (Points{{0, 0}, {2, 0}})) << "straight";
    // The ends must match exactly, and the last segment has to close the contour.
    for (std::size_t i = 0; i < contours.segments.size(); ++i)
        EXPECT_EQ(contours.segments[i].end(), contours.segments[(i + 1) % contours.segments.size()].start());
}

TEST(ScanSlabs, EndsThatAreCloseShareALevel) {
    const auto countLevels = [](const std::vector<float>& heights) {
        std::vector<ContourSegment> segments;
        for (const float y : heights)
            segments.emplace_back(Morphing::makeLine({0, y}, {1, y}));
        return collectScanLevels(segments).size();
    };
    // Sorted, the neighbours are 0.004 apart and stay together, while a gap of 0.005 starts a new
    // level.
    EXPECT_EQ(countLevels({0.008F, 0, 0.004F}), 1U);
    EXPECT_EQ(countLevels({0, 0.005F}), 2U);
}

TEST(GlyphPatches, TheTipOfACellIsOpenedToTheLeft) {
    const SurfaceList patches = fillContours(analyze({{{0, 0}, {100, 100}, {-100, 100}}}).contourCurves);
    ASSERT_EQ(patches.size(), 1U);
    // Both sides would start at (0, 0). Moving the left one by 0.0001 gives the lower edge a
    // length.
    EXPECT_EQ(patches[0]->controlRows(), (std::vector<Points>{{{-0.0001F, 0}, {-1, 1}}, {{0, 0}, {1, 1}}}));
}

TEST(GlyphPatches, StackedPatchesJoinAndLoseTheKnotsThatTheyDoNotNeed) {
    const SurfacePtr slanted =
        Morphing::ruledSurface(*Morphing::makeLine({0, 3}, {1, 4}), *Morphing::makeLine({1, 3}, {2, 4}), 0);
    // This box starts 0.0002 above the first one's top, which is too far to join, so it must come
    // back as the same object.
    const SurfacePtr apart = makeBox(0, 1.0002F, 1, 2);
    const SurfaceList joined =
        joinPatchChains({makeBox(0, 0, 1, 1), apart, makeBox(0, 1, 1, 3), slanted}, Direction::V);
    ASSERT_EQ(joined.size(), 2U);
    // The two boxes form one straight piece up to height 3 of 4, so the knot at 1/4 goes. The one
    // at 3/4 stays, since the slanted patch bends away there.
    EXPECT_EQ(joined[0]->knots(Direction::V), (std::vector<float>{0, 0, 0.75F, 1, 1}));
    EXPECT_TRUE(joined[1] == apart);
    EXPECT_EQ(joinPatchChains({makeBox(0, 0, 1, 1), makeBox(1, 0, 3, 1)}, Direction::U).size(), 1U);
}

TEST(GlyphPatches, APatchIsSplitWhereTwoOthersMeetOnIt) {
    // The upper boxes meet at x = 1 in the middle of the lower one's top edge. The lower box
    // becomes two, and its right part follows directly after the left.
    SurfaceList patches{makeBox(0, 0, 3, 1), makeBox(0, 1, 1, 2), makeBox(1, 1, 3, 2)};
    EXPECT_TRUE(splitAtTJunctions(patches));
    // A second call has nothing left to split.
    EXPECT_FALSE(splitAtTJunctions(patches));
    ASSERT_EQ(patches.size(), 4U);
    EXPECT_EQ(patches[1]->controlRows(), makeBox(1, 0, 3, 1)->controlRows());

    // Here the upper boxes meet only 0.00015 from the corner, and a split would leave a sliver.
    SurfaceList sliver{makeBox(0, 0, 3, 1), makeBox(0, 1, 0.00015F, 2), makeBox(0.00015F, 1, 3, 2)};
    EXPECT_FALSE(splitAtTJunctions(sliver));
}

TEST(GlyphMesh, SurfacesBecomeGridsOfTrianglesWithYDownwards) {
    const SurfacePtr invalid(new Morphing::PlanarSurface);
    // The step count 0 acts like 1, so each box gets four vertices. The invalid surface gets none,
    // which is why the second box's indices start at 4.
    const GlyphMesh mesh = tessellateGlyphSurfaces({makeBox(1, 2, 3, 4), invalid, makeBox(5, 6, 7, 8)}, 0, 1);
    EXPECT_TRUE(std::ranges::equal(mesh.getPositions().first(4), Points{{1, -2}, {1, -4}, {3, -2}, {3, -4}}));
    EXPECT_TRUE(std::ranges::equal(mesh.getIndices(), std::vector{1, 3, 0, 0, 3, 2, 5, 7, 4, 4, 7, 6}));
    EXPECT_EQ((Points{mesh.bounds.min, mesh.bounds.max}), (Points{{1, -8}, {7, -2}}));
    EXPECT_EQ(mesh.buffers.textureCoords->getVertexCount(), 8U);

    // Of the 20 steps asked for, 8 are used: 9 by 3 vertices.
    EXPECT_EQ(tessellateGlyphSurfaces({makeBox(1, 2, 3, 4)}, 20, 2).getPositions().size(), 9U * 3);
    const GlyphMesh empty = tessellateGlyphSurfaces({invalid}, 1, 1);
    EXPECT_EQ(empty.buffers.indices->getIndexCount(), 0U);
    EXPECT_EQ(empty.bounds.size(), Vector2f());
}

TEST(GlyphMesh, SurfacesBeyondTheReachOfItsIndicesGetNoTriangles) {
    // Each surface has 9 * 9 = 81 vertices. 809 of them need 65529, which 16-bit indices can
    // reach; the 810th would go up to 65610. All vertices are still stored, and only the triangles
    // stop.
    const GlyphMesh mesh = tessellateGlyphSurfaces(SurfaceList(811, makeBox(0, 0, 1, 1)), 8, 8);
    EXPECT_EQ(mesh.getPositions().size(), 811U * 81);
    EXPECT_EQ(mesh.getIndices().size(), 809U * 64 * 6);
}

} // namespace
} // namespace Mirath::UIEngine
