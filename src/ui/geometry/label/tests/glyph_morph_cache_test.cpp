/*
 * Checks the glyph cache by what it hands out: meshes for a pair of glyphs at a progress, the
 * number of steps it keeps, outlines and patches. The first tests compare meshes to learn whether
 * a step is shared or made again. The later ones draw the patches in a window; one of them
 * compares the result with a picture of its own, made by blending outlines point by point and
 * filling the polygons.
 */
#include "ui/geometry/label/glyph_morph_cache.h"

#include "testing/engine/patch_window.h"
#include "testing/engine/system_fonts.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace Mirath::UIEngine {
namespace {

using namespace zel_testing;
using Math::Vector2f;
using Morphing::CurveList;
using Polygon = std::vector<Vector2f>;

class GlyphCache : public testing::Test {
protected:
    GlyphCache() { loadFont("Sans", "sans"); }

    static GlyphKey glyph(char code) { return {uint32_t(code), GlyphStyle::Filled, "sans"}; }
    static GlyphPairKey pair(char from, char to, int32_t variant = MorphVariant::Regions) {
        return {glyph(from), glyph(to), variant};
    }

    GlyphMorphCache cache;
};

TEST_F(GlyphCache, BothWaysShareTheirStepsAndTheEndsAreTheGlyphsAtRest) {
    const GlyphMesh x = cache.glyphMorphAt(GlyphPairKey(glyph('x')), 0);
    const GlyphMesh y = cache.glyphMorphAt(GlyphPairKey(glyph('y')), 0);
    // With 25 steps, 0.3 lies in step 7 and 0.7 in step 17, which is step 7 counted from the other
    // end.
    const GlyphMesh between = cache.glyphMorphAt(pair('x', 'y'), 0.3F);
    EXPECT_TRUE(between != x && between != y);
    EXPECT_EQ(cache.glyphMorphAt(pair('y', 'x'), 0.7F), between);
    // 0.01 still lies in the first of the 25 steps, which shows the glyph at rest.
    for (const float nearEnd : {0.F, 0.01F}) {
        EXPECT_EQ(cache.glyphMorphAt(pair('x', 'y'), nearEnd), x);
        EXPECT_EQ(cache.glyphMorphAt(pair('y', 'x'), nearEnd), y);
        EXPECT_EQ(cache.glyphMorphAt(pair('y', 'x'), 1 - nearEnd), x);
    }
    EXPECT_EQ(cache.glyphMorphAt(pair('x', 'x', MorphVariant::Outlines), 0.5F), x);
    EXPECT_EQ(cache.get(pair('x', 'y'))->cachedStepCount(), 1U);
}

TEST_F(GlyphCache, NoStepIsTessellatedTwiceInWhateverOrderTheyCome) {
    std::map<int, GlyphMesh> first;
    for (int round = 0; round < 50; ++round) {
        // 7 and 25 share no factor, so 50 rounds visit each step twice, in the order 0, 7, 14, 21,
        // 3 and so on.
        const int step = round * 7 % 25;
        const GlyphMesh mesh = cache.glyphMorphAt(pair('i', 'l'), (step + 0.5F) / 25);
        EXPECT_EQ(first.try_emplace(step, mesh).first->second, mesh);
    }
    // The first and the last of the 25 steps are glyphs at rest and aren't counted here.
    EXPECT_EQ(cache.get(pair('i', 'l'))->cachedStepCount(), 23U);
}

TEST_F(GlyphCache, WhatCannotBeBuiltDrawsNothing) {
    EXPECT_TRUE(cache.glyphMorphAt(GlyphPairKey(GlyphKey()), 0).getPositions().empty());
    EXPECT_TRUE(cache.glyphOutlines(GlyphKey()).empty());
    const GlyphPairKey withoutReference({'a', 1, -1}, glyph('b'), MorphVariant::ThroughReference);
    for (const GlyphPairKey& key : {withoutReference, pair('a', 'b', 4)}) {
        EXPECT_EQ(cache.glyphMorphAt(key, 0.5F), GlyphMesh());
        EXPECT_EQ(cache.get(key)->stepFor(0).getCount(), 33U);
    }
}

Picture fillEvenOdd(const std::vector<Polygon>& polygons) {
    std::vector<std::vector<float>> crossings(PatchWindow::size);
    for (const Polygon& polygon : polygons) {
        for (std::size_t i = 0; i < polygon.size(); ++i) {
            const Vector2f a = PatchWindow::toPixels(polygon[i]);
            const Vector2f b = PatchWindow::toPixels(polygon[(i + 1) % polygon.size()]);
            // A row counts when its centre lies between the ends of the edge: from 2.3 to 5.6
            // these are rows 2 to 5. The upper bound is left out, so two edges that meet at a
            // corner don't both claim a row, and a level edge gives no rows and so no division by
            // zero.
            for (long y = std::lround(std::min(a.y, b.y)); y < std::lround(std::max(a.y, b.y)); ++y)
                crossings.at(y).push_back(a.x + (y + 0.5F - a.y) / (b.y - a.y) * (b.x - a.x));
        }
    }
    Picture picture(PatchWindow::size, PatchWindow::size, GeometryWindow::paper);
    for (int y = 0; y < picture.height; ++y) {
        std::ranges::sort(crossings[y]);
        // Closed polygons cross a row an even number of times, so each crossing has a partner. Ink
        // goes from the first to the second and from the third to the fourth, which leaves a hole
        // between them open.
        for (std::size_t i = 0; i < crossings[y].size(); i += 2)
            for (long x = std::lround(crossings[y][i]); x < std::lround(crossings[y][i + 1]); ++x)
                picture.set(x, y, GeometryWindow::ink);
    }
    return picture;
}

Polygon blendHalfWay(const Morphing::NurbsCurve& a, const Morphing::NurbsCurve& b) {
    Polygon polygon;
    // The point at parameter 1 is left out, as the filling joins the last point to the first.
    for (int i = 0; i < 2000; ++i)
        polygon.push_back((a.pointAt(i / 2000.F) + b.pointAt(i / 2000.F)) / 2);
    return polygon;
}

// Where a hole that the other glyph lacks comes from: at its height, and near the middle.
Morphing::NurbsCurve getSeed(const CurveList& withHole, const CurveList& without) {
    Morphing::ControlBounds<2> own;
    Morphing::ControlBounds<2> other;
    own.include(withHole[0]->controlBounds());
    other.include(without[0]->controlBounds());
    const Vector2f place = (withHole[1]->controlBounds().center() - own.min) / own.size();
    // A hole centred at 0.2 of the width gets its seed at 0.45 + 0.02 = 0.47, while the height
    // keeps its share.
    const Vector2f seed = other.min + other.size() * Vector2f(0.45F + 0.1F * place.x, place.y);
    return {{seed, seed}, {}, 2};
}

TEST_F(GlyphCache, HalfWayTheOutlinesMorphCoversTheBlendedOutlines) {
    PatchWindow window;
    const auto getOutlines = [&](char code) {
        CurveList outlines = cache.glyphOutlines(glyph(code));
        // Tallest first, which puts a glyph's outer outline before its hole. `getSeed` and the
        // pairing by index both rely on this.
        std::ranges::sort(outlines, std::greater(),
                          [](const auto& curve) { return curve->controlBounds().size().y; });
        return outlines;
    };
    // The first letter needs at least as many outlines as the second, since the loop below runs
    // over those of the first.
    for (const std::string letters : {"oc", "6L", "\\l", "Oo"}) {
        const CurveList a = getOutlines(letters[0]);
        const CurveList b = getOutlines(letters[1]);
        std::vector<Polygon> polygons;
        for (std::size_t i = 0; i < a.size(); ++i)
            polygons.push_back(blendHalfWay(*a[i], i < b.size() ? *b[i] : getSeed(a, b)));

        Morphing::SurfaceList patches;
        // The key takes the lower character code first, so "oc" is asked for as c to o. Half way
        // the direction makes no difference.
        cache
            .get(pair(std::min(letters[0], letters[1]), std::max(letters[0], letters[1]),
                      MorphVariant::Outlines))
            ->shapesAt(patches, 0.5F);
        EXPECT_TRUE(window.covers(patches, fillEvenOdd(polygons))) << letters;
    }
}

TEST_F(GlyphCache, ASlantedBarKeepsItsAreaOnTheWayToAStem) {
    PatchWindow window;
    const auto measureInk = [&](float progress) {
        Morphing::SurfaceList patches;
        cache.get(pair('\\', 'l', MorphVariant::Outlines))->shapesAt(patches, progress);
        return std::ranges::count(window.draw(patches).rgba, 0);
    };
    // A blend that folded the outline onto itself would lose its area half way, although both ends
    // look right.
    EXPECT_GT(measureInk(0.5F), 0.4 * std::min(measureInk(0), measureInk(1)));
}

} // namespace
} // namespace Mirath::UIEngine
