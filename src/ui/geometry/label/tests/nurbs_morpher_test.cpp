/*
 * Checks how spans, morphers and glyph morphers turn a progress into a list of surfaces. The
 * helpers build shapes from plain boxes and reduce results to boxes or an area, so that
 * expectations can be worked out by hand. Squares sliding along x show which span a group picks
 * and whose path it follows. The glyph cases show how shapes pair, where one without a partner
 * shrinks to or grows from, and how outlines combine around a hole.
 */
#include "ui/geometry/label/nurbs_morpher.h"
#include "ui/geometry/nurbs/shape_building.h"

#include <cmath>
#include <gtest/gtest.h>

namespace Mirath::UIEngine {
namespace {

using namespace Morphing;
using Box = std::array<float, 4>; // the smallest x and y, then the largest
using Boxes = std::vector<Box>;

SurfacePtr filled(const Box& box) {
    // Both edges run upwards, so the ruling between them does not cross itself. A box without
    // width and height collapses into a point.
    return ruledSurface(*makeLine({box[0], box[1]}, {box[0], box[3]}),
                        *makeLine({box[2], box[1]}, {box[2], box[3]}), 0);
}

SurfaceList regions(const Boxes& boxes) {
    SurfaceList result;
    for (const Box& box : boxes)
        result.push_back(filled(box));
    return result;
}

CurvePtr outline(const Box& b) {
    return CurvePtr(
        new NurbsCurve({{b[0], b[1]}, {b[2], b[1]}, {b[2], b[3]}, {b[0], b[3]}, {b[0], b[1]}}, {}, 2));
}

// To a hundredth, which makes the shapes that stand for points into points.
Boxes boxesOf(const SurfaceList& surfaces) {
    Boxes boxes;
    for (const SurfacePtr& surface : surfaces) {
        const auto& [min, max] = surface->controlBounds();
        // The loop rounds the box that has just been stored, in place.
        for (float& edge : boxes.emplace_back(Box{min.x, min.y, max.x, max.y}))
            edge = std::round(edge * 100) / 100;
    }
    return boxes;
}

// For surfaces with straight edges.
float areaOf(const SurfaceList& surfaces) {
    float area = 0;
    for (const SurfacePtr& surface : surfaces) {
        const auto grid = surface->sample(1, 1);
        for (std::size_t i = 0; i + grid.columns < grid.points.size(); ++i) {
            // The last sample of a row starts no cell.
            if ((i + 1) % grid.columns == 0)
                continue;
            // Half the cross product of a cell's diagonals is its area: (1, 1) and (1, -1) give 1
            // for a unit square.
            const Math::Vector2f a = grid.points[i + grid.columns + 1] - grid.points[i];
            const Math::Vector2f b = grid.points[i + grid.columns] - grid.points[i + 1];
            area += std::abs(a.x * b.y - a.y * b.x) / 2;
        }
    }
    return area;
}

// A unit square that moves along x.
System::SmartPtr<NurbsMorphSpan> slide(float fromX, float toX, float start, float end) {
    // The second source region has no partner in the target, and the expected results hold one
    // square per span.
    return System::SmartPtr<NurbsMorphSpan>(new NurbsMorphSpanSurface(
        regions({{fromX, 0, fromX + 1, 1}, {9, 9, 9, 9}}), regions({{toX, 0, toX + 1, 1}}), start, end));
}

TEST(NurbsMorpher, AGroupShowsTheFirstSpanThatCoversTheProgressOrElseItsLast) {
    NurbsMorpher morpher({{}, {slide(0, 10, -1, 0.5), slide(20, 30, 0.5, 2)}, {slide(40, 50, 0.5, 0.5)}});
    // A span counts only within 0 to 1: -1 to 0.5 acts as 0 to 0.5, so 0.25 is halfway and gives
    // 5. At 0.5 both spans fit and the first wins. 1.2 holds the last span at its end, -0.3 and
    // NAN at its start.
    const std::pair<float, float> lefts[] = {{0.25, 5}, {0.5, 10},  {0.75, 25},
                                             {1.2, 30}, {-0.3, 20}, {NAN, 20}};
    for (const auto& [progress, left] : lefts)
        EXPECT_EQ(boxesOf(morpher.morph(progress)), (Boxes{{left, 0, left + 1, 1}, {40, 0, 41, 1}}))
            << progress;
}

TEST(NurbsMorpher, ASpanNeedsAPathAndAnApproximatorAndKeepsItsOwn) {
    const auto span = slide(0, 10, 0, 1);
    SurfaceList out = regions({{1, 2, 3, 4}});
    EXPECT_FALSE(span->morph(out, 0.5));
    // A refused morph leaves the output alone, whereas an empty curve span succeeds and clears it.
    EXPECT_EQ(boxesOf(out), (Boxes{{1, 2, 3, 4}}));
    EXPECT_TRUE(NurbsMorphSpanCurve({}, {}, 0, 1).morph(out, 0.5) && out.empty());

    NurbsMorpher morpher({{span}});
    EXPECT_EQ(boxesOf(morpher.morph(0.5)), (Boxes{{5, 0, 6, 1}}));
    EXPECT_TRUE(span->path() == NurbsMorpher({}).defaultInterpolators());
    // A path without interpolators keeps points at the source, so the square goes back from 5 to
    // 0. The morpher does not put its default in place of a path that is set.
    span->setPath(NurbsMorphSpan::PathPtr(new MorphPath<float, 2>));
    EXPECT_EQ(boxesOf(morpher.morph(0.5)), (Boxes{{0, 0, 1, 1}}));
}

TEST(GlyphNurbsMorpher, InOrderOuterShapesPairBeforeInnerOnesAndTheRestGrowFromPoints) {
    // A point keeps the relative height of its shape's centre, but only a tenth of the sideways
    // distance from the middle. In the first case the hole's centre (2, 2) lies at 0.25 and 0.2 of
    // 8 by 10, so in the 10 by 20 glyph x = 5 - 0.1 * 2.5 = 4.75 and y = 0.2 * 20 = 4.
    const struct {
        Boxes a, b;
        Boxes first, last;
    } cases[] = {
        // The hole is a quarter across and a fifth up its glyph.
        {{{0, 0, 10, 20}},
         {{1, 1, 3, 3}, {0, 0, 8, 10}},
         {{0, 0, 10, 20}, {4.75, 4, 4.75, 4}},
         {{0, 0, 8, 10}, {1, 1, 3, 3}}},
        // Of two equal boxes neither is inner, and a glyph's box always holds the origin.
        {{{2, 2, 4, 4}, {2, 2, 4, 4}},
         {{4, 4, 6, 6}, {4, 4, 8, 8}},
         {{2, 2, 4, 4}, {2, 2, 4, 4}, {2.05, 2.5, 2.05, 2.5}},
         {{4, 4, 8, 8}, {4.2, 6, 4.2, 6}, {4, 4, 6, 6}}},
        {{{1, 1, 2, 2}}, {}, {{1, 1, 2, 2}}, {{0, 0, 0, 0}}},
        // Without width or height a glyph has its shapes in the middle.
        {{{0, 0, 0, 0}, {0, 0, 0, 0}},
         {{0, 0, 4, 6}},
         {{0, 0, 0, 0}, {0, 0, 0, 0}},
         {{0, 0, 4, 6}, {2, 3, 2, 3}}},
    };
    for (const auto& each : cases) {
        GlyphNurbsMorpher plain(regions(each.a), regions(each.b));
        GlyphNurbsMorpher withoutReference(regions(each.a), regions(each.b), {}, 0.5);
        for (NurbsMorpher* morpher : {&plain, &withoutReference}) {
            EXPECT_EQ(boxesOf(morpher->morph(0)), each.first);
            EXPECT_EQ(boxesOf(morpher->morph(1)), each.last);
        }
    }
}

TEST(GlyphNurbsMorpher, TheLargestShapesPassThroughTheReferenceAndTheOthersThroughPoints) {
    const SurfaceList a = regions({{0, 0, 2, 1}, {3, 0, 6, 3}, {7, 0, 9, 2}});
    const SurfaceList b = regions({{4, 4, 5, 5}, {0, 6, 5, 7}});
    const SurfacePtr reference = filled({-4, -4, -2, -2});
    GlyphNurbsMorpher morpher(a, b, reference, 0.25);
    EXPECT_EQ(boxesOf(morpher.morph(0)), (Boxes{{3, 0, 6, 3}, {0, 0, 2, 1}, {7, 0, 9, 2}}));
    // Halfway between the centres (1, 0.5) and (4.5, 4.5) lies (2.75, 2.5). The third shape has no
    // partner and shrinks to its own centre.
    EXPECT_EQ(boxesOf(morpher.morph(0.25)), (Boxes{{-4, -4, -2, -2}, {2.75, 2.5, 2.75, 2.5}, {8, 1, 8, 1}}));
    // 0.625 is halfway from the reference at 0.25 to the end at 1.
    EXPECT_EQ(boxesOf(morpher.morph(0.625))[0], (Box{-2, 1, 1.5, 2.5}));
    EXPECT_EQ(boxesOf(morpher.morph(1)), (Boxes{{0, 6, 5, 7}, {4, 4, 5, 5}, {8, 1, 8, 1}}));

    // Without a source there is no largest pair, so the reference is not shown.
    EXPECT_EQ(boxesOf(GlyphNurbsMorpher({}, b, reference, 0.5).morph(0.5)),
              (Boxes{{4.5, 4.5, 4.5, 4.5}, {2.5, 6.5, 2.5, 6.5}}));
}

TEST(GlyphNurbsMorpher, OutlinesAreFilledTogetherSoThatAHoleOpens) {
    GlyphNurbsMorpher morpher(CurveList{outline({0, 0, 8, 8})},
                              CurveList{outline({2, 2, 10, 10}), outline({0, 0, 12, 12})});
    EXPECT_NEAR(areaOf(morpher.morph(0)), 64, 0.01);
    // Halfway the outer square is 10 wide, and the hole has grown from a point to half of its 8.
    EXPECT_NEAR(areaOf(morpher.morph(0.5)), 10 * 10 - 4 * 4, 0.01);
    EXPECT_NEAR(areaOf(morpher.morph(1)), 12 * 12 - 8 * 8, 0.01);
}

} // namespace
} // namespace Mirath::UIEngine
