/*
 * Checks a label that morphs one text into another, by the vertices, indices, pictures and hit
 * tests it gives for a layer of 400 by 100 pixels. Expected positions are worked out from the
 * widths of the font's glyphs at the default size. Other tests compare two labels, or one label at
 * two moments, to show which settings, steps and earlier calls may change the result. The last
 * ones cover sizes that can't be drawn, index width and the number of allocations.
 */
#include "ui/geometry/label/label_morph_geometry_generator.h"

#include "testing/engine/allocation_count.h"
#include "testing/engine/geometry_contents.h"
#include "testing/engine/geometry_window.h"
#include "testing/engine/system_fonts.h"

#include <gtest/gtest.h>

#include <cmath>
#include <set>

namespace Mirath::UIEngine {
namespace {

using namespace zel_testing;
using Math::Vector2f;
using GeometryPtr = SmartPtr<EngineModel::Geometry>;

// A label with its font loaded and a fixed layer size. Note that `generate` takes the height
// before the width.
struct Label : LabelMorphGeometryGenerator {
    static constexpr float width = 400;
    static constexpr float height = 100;

    Label(const std::wstring& source, const std::wstring& target, uint32_t style = GlyphStyle::Filled,
          uint32_t variant = MorphVariant::Regions) {
        loadFont("Sans", "arial");
        setTexts(source, target);
        setGlyphStyle(style);
        setMorphVariant(variant);
    }

    GeometryPtr at(float progress) { return generate(progress, current, height, width); }
    std::vector<float> getPositions(float progress) { return getFloats(*at(progress)); }

    // Left, top, right and bottom of the vertices, in pixels.
    std::array<float, 4> getBox(float progress = 0) {
        const std::vector<float> positions = getPositions(progress);
        const Vector2f first(positions.at(0), positions.at(1));
        // Starts from the first vertex, so the box holds nothing but vertices. A label without
        // vertices makes `at` throw above.
        Morphing::ControlBounds<2> box{first, first};
        for (std::size_t i = 0; i < positions.size(); i += 2)
            box.include(Vector2f(positions[i], positions[i + 1]));
        // The vertices are in fractions of the layer, so each axis is scaled by its own length.
        return {box.min.x * width, box.min.y * height, box.max.x * width, box.max.y * height};
    }

    // Stays empty, as it is const, so `at` passes no earlier geometry to the generator.
    const GeometryPtr current;
};

// In pixels, at the default size: the font's H is 1493 units high.
constexpr float unit = 64.F / 1493;
constexpr float widthOfH = 1138 * unit;
constexpr float widthOfI = 202 * unit;
constexpr float widthOfSpace = 1064 * unit;

TEST(Label, AlignsInBothDirections) {
    // The text is 48.78 + 5 + 8.66 = 62.44 wide and 64 high. In a layer 100 high, centring puts
    // its top at (100 - 64) / 2 = 18, and alignment to the end at 36. The value 3 puts the text
    // just above the layer, but leaves it at the left.
    constexpr float length = widthOfH + 5 + widthOfI;
    const struct {
        int32_t alignment;
        float left, top;
    } cases[] = {{0, 0, 0}, {1, (400 - length) / 2, 18}, {2, 400 - length, 36}, {3, 0, -64}};
    Label label(L"HI", L"HI");
    for (const auto& [alignment, left, top] : cases) {
        label.setHorizontalAlignment(alignment);
        label.setVerticalAlignment(alignment);
        const std::array expected{left, top, left + length, top + 64};
        for (int side = 0; side < 4; ++side)
            EXPECT_NEAR(label.getBox()[side], expected[side], 0.01) << alignment << " " << side;
    }

    Label descending(L"H", L"|");
    descending.setVerticalAlignment(LabelAlignment::End);
    descending.setFontSize(32);
    EXPECT_NEAR(descending.getBox(1)[3], 100, 0.01);
    // 483 * 64 / 1493 is about 20.7 pixels, and half of that at size 32, so the H ends near 89.65
    // and not at 100.
    EXPECT_NEAR(descending.getBox(0)[3], 100 - 483 * unit / 2, 0.01) << "room for the other text's descender";
}

TEST(Label, GivesRoomToSpaces) {
    const struct {
        const wchar_t *source, *target;
        int32_t alignment;
        float progress, right;
    } cases[] = {
        {L"\t\u3000H", L"  H", 0, 0, 2 * widthOfSpace + widthOfH},
        {L"  H", L"  H", 1, 0, 200 + widthOfH / 2},
        {L"H H", L"H H", 1, 0, 200 + widthOfH + (10 + widthOfSpace) / 2},
        {L"HIH", L"H H", 0, 0.25F, 2 * widthOfH + 10 + 0.75F * (widthOfI + 10) + 0.25F * widthOfSpace},
        {L" H", L"IH", 0, 0.25F, 0.25F * (widthOfI + 10) + widthOfH},
    };
    // The spacing of 10 follows a letter but not a space. In these cases plain spaces at the start
    // take no room, while a tab and U+3000 there are as wide as a space. In the fourth case the
    // middle place shrinks or grows from I + 10 to a space: 97.56 + 10 + 0.75 * 18.66 + 0.25 *
    // 45.61 is about 132.96.
    for (const auto& [source, target, alignment, progress, right] : cases) {
        Label label(source, target);
        label.setHorizontalAlignment(alignment);
        label.setLetterSpacing(10);
        EXPECT_NEAR(label.getBox(progress)[2], right, 0.01) << source;
    }
}

TEST(Label, MovesInStepsInEachStyleAndVariant) {
    std::set<std::vector<float>> seen;
    for (const uint32_t style : {1, 5}) {
        for (const uint32_t variant : {1, 2, 3}) {
            Label label(L"Big8", L"cows", style, variant);
            // None of these three values may take effect. If one did, the label would lose the
            // style or variant given above, and the comparisons below would fail.
            label.setGlyphStyle(2);
            label.setMorphVariant(4);
            label.setMorphVariant(0);
            // With 25 steps, 0.30 and 0.31 both lie in step 7, and 0.33 in step 8.
            EXPECT_EQ(label.getPositions(0.30F), label.getPositions(0.31F));
            for (const float progress : {0.30F, 0.33F}) {
                EXPECT_TRUE(seen.insert(label.getPositions(progress)).second);
                EXPECT_TRUE(areIndicesInside(*label.at(progress)));
            }
            // With the same text on both sides the progress doesn't matter, so such a label shows
            // what each end has to look like.
            EXPECT_EQ(label.getPositions(-0.2F), Label(L"Big8", L"Big8", style).getPositions(0.5F));
            EXPECT_EQ(label.getPositions(1.5F), Label(L"cows", L"cows", style).getPositions(0.5F));
        }
    }
}

TEST(Label, TheWayThroughAReferenceDoesNotDependOnWhatWasShownBefore) {
    loadFont("Sans", "played");
    Label towardsO(L"at", L"oo");
    // The same font under a second name, so that only this family has a history of other morphs
    // when the two results are compared.
    towardsO.setFontFamily("played");
    for (int step = 0; step < 25; ++step)
        (void)towardsO.at((step + 0.5F) / 25);

    Label label(L"at", L"by", GlyphStyle::Filled, MorphVariant::ThroughReference);
    const std::vector<float> fresh = label.getPositions(0.4F);
    label.setFontFamily("played");
    EXPECT_FALSE(fresh.empty());
    EXPECT_EQ(label.getPositions(0.4F), fresh);
}

TEST(Label, IsWithoutVerticesWhereItDrawsNothing) {
    GeometryWindow window(Label::width, Label::height);
    const Picture blank(window.width, window.height, GeometryWindow::paper);
    Label label(L"Hi", L"");
    EXPECT_FALSE(window.draw(label.at(0.5F)) == blank);
    // There is still a geometry at the end, though nothing in it is drawn.
    ASSERT_TRUE(label.at(1));
    EXPECT_TRUE(samePicture(blank, window.draw(label.at(1))));

    EXPECT_TRUE(Label(L"", L"").getPositions(0).empty());
    EXPECT_TRUE(Label(L" \t", L"   ").getPositions(0.5F).empty());
    EXPECT_TRUE(Label(L"\u3000", L"o").getPositions(0).empty()) << "the font lacks this space";
}

TEST(Label, AppearsOnceItsFontIsLoadedInLowerCase) {
    Label label(L"Hi", L"Ho");
    label.setFontFamily("Late");
    loadFont("Sans", "Late");
    // The label looks for its family in lower case, so a font loaded as "Late" isn't found.
    EXPECT_TRUE(label.getPositions(0.5F).empty());
    EXPECT_EQ(label.at(0.5F), label.at(0.5F)) << "a new one would have its layer make a new program";
    loadFont("Sans", "late");
    EXPECT_EQ(label.getPositions(0.5F), Label(L"Hi", L"Ho").getPositions(0.5F));
}

TEST(Label, IsHitInItsLayerAndOnGlyphsThatStickOut) {
    Label label(L"HH", L"HH");
    label.setVerticalAlignment(3); // above the layer
    const auto isHit = [&](float x, float y) {
        return label.isBelongsToGeometry({x / Label::width, y / Label::height});
    };
    // The far corner of the layer still counts as inside.
    EXPECT_TRUE(isHit(400, 100));
    EXPECT_FALSE(isHit(1, -1)) << "not generated yet";
    (void)label.at(0);
    // The second H starts at 48.78 + 5 = 53.78, so 54.78 hits it, while 50.78 falls into the gap
    // between the letters. The glyphs reach 64 pixels above the layer, so -63 is inside and -65 is
    // not.
    EXPECT_TRUE(isHit(1, -1) && isHit(widthOfH + 6, -63));
    EXPECT_FALSE(isHit(-1, -1) || isHit(1, -65) || isHit(widthOfH + 2, -10));
    label.setFontSize(128);
    // Hit tests follow the new size without another `generate`: the glyphs are now 128 pixels
    // high.
    EXPECT_TRUE(isHit(1, -65));
    label.setFontSize(0);
    EXPECT_FALSE(isHit(1, -1));
}

TEST(Label, BadSizesGiveNoVerticesAndBadProgressTheNearestEnd) {
    Label label(L"Hi", L"Ho");
    // Each bad value takes the place of the font size, the height and the width in turn, while the
    // other two stay at 1.
    for (const float bad : {0.F, NAN, INFINITY}) {
        for (const auto& [size, height, width] :
             {std::tuple(bad, 1.F, 1.F), {1.F, bad, 1.F}, {1.F, 1.F, bad}}) {
            label.setFontSize(size);
            const GeometryPtr geometry = label.generate(0.5F, {}, height, width);
            ASSERT_TRUE(geometry);
            EXPECT_TRUE(getFloats(*geometry).empty() && areIndicesInside(*geometry));
            EXPECT_FALSE(label.isBelongsToGeometry({-0.1F, bad}));
        }
    }
    EXPECT_EQ(label.getPositions(NAN), label.getPositions(0));
    EXPECT_EQ(label.getPositions(INFINITY), label.getPositions(1));
}

TEST(Label, ALongOneGetsWideIndices) {
    Label shortLabel(L"g", L"8");
    const GeometryPtr one = shortLabel.at(0.5F);
    const std::size_t vertexCount = getVertexBuffer(*one).getVertexCount();
    // Just enough letters to pass 65536 vertices. With 1000 vertices for each letter this gives 66
    // letters and 66000 vertices.
    const std::size_t count = 65536 / vertexCount + 1;
    const GeometryPtr many = Label(std::wstring(count, L'g'), std::wstring(count, L'8')).at(0.5F);
    EXPECT_EQ(one->getIndexBuffer()->getDataType(), EngineModel::BufferDataType::UnsignedShort);
    // The largest index has to be that of the last vertex; indices cut to 16 bits would stay below
    // it.
    EXPECT_EQ(std::ranges::max(getIndices(*many->getIndexBuffer())), count * vertexCount - 1);
}

TEST(Label, AllocatesNothingAtRestAndNoMoreForMoreLetters) {
    const auto countAllocations = [](Label& label, float progress) {
        return zel_testing::countAllocations([&] { (void)label.at(progress); });
    };
    Label four(L"abcd", L"efgh");
    Label forty(L"The quick  brown fox jumps over the dogs", L"Pack my     box with five dozen jugs");
    // The call at 0.3 comes first, so that its glyph steps are already made when the allocations
    // at 0.3 are counted below. The one at 0.5 then becomes the geometry that a repeated call has
    // to return as it is.
    for (Label* label : {&four, &forty}) {
        (void)label->at(0.3F);
        const GeometryPtr shown = label->at(0.5F);
        EXPECT_EQ(countAllocations(*label, 0.5F), 0U);
        EXPECT_TRUE(label->at(0.5F) == shown);
    }
    // Going back to 0.3 makes a new geometry, but forty letters may not cost more allocations than
    // four.
    EXPECT_LE(countAllocations(forty, 0.3F), countAllocations(four, 0.3F));

    const GeometryPtr shown = four.at(0.3F);
    // Half the width changes the fractions that the vertices hold, so a geometry made for another
    // layer size can't be used again.
    EXPECT_NE(getFloats(*four.generate(0.3F, {}, 100, 200)), getFloats(*shown));
}

} // namespace
} // namespace Mirath::UIEngine
