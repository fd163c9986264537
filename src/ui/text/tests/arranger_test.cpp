/*
 * Checks how TextArranger breaks, cuts, aligns, colours and caches a text, with fake glyphs of one
 * size so that places can be worked out by hand. setText makes glyph keys through the atlas and
 * hands them to the arranger; getQuads builds the geometry and reads the rectangles back;
 * getScreen turns those into rows of characters. The atlas must be validated before a layout, and
 * size must equal the layout size, since quads are read back against it.
 */
#include "testing/engine/refusal.h"
#include "ui/text/atlas/glyph_key.h"
#include "ui/text/tests/fake_glyphs.h"
#include "ui/text/tests/placed_quads.h"

namespace Mirath::UIEngine {

namespace {

using Lines = std::vector<std::string>;
using Box = std::array<int, 4>;

// Glyphs are 10 pixels wide and advance by 15; the first baseline is at 20, and lines are 30 apart.
class Arranger : public FakeGlyphsTest {
protected:
    Arranger() {
        atlas = zel_testing::makeGlyphAtlas();
        arranger.setGlyphAtlas(atlas.get());
        arranger.setFontMetrics(atlas->getFontMetrics(plain, 10));
        arranger.setMaxLinesCount(9);
        arranger.setLayoutSize(size);
    }

    void setText(const Lines& lines, const ShadowDescriptor& shadow = {}) {
        paragraphs.clear();
        for (const std::string& line : lines) {
            paragraphs.push_back(add(line, 10, shadow.effectKey));
            // An empty run in front, marked right to left, makes the whole paragraph read from the
            // right; its letters then begin at run 1.
            if (FakeShaper::isRightToLeft(line))
                paragraphs.back().insert(paragraphs.back().begin(), GlyphRun{{}, {}, true});
        }
        ellipsis = add("~", 10, shadow.effectKey)[0].keys[0];
        atlas->validate();
        arranger.setText(paragraphs, shadow, ellipsis);
    }

    std::vector<PlacedQuad> getQuads() {
        EXPECT_TRUE(arranger.buildTextGeometry(geometries, textures));
        return readQuads(geometries, textures, size);
    }

    // The layer as characters, in cells of one advance.
    Lines getScreen() {
        Lines screen;
        for (const PlacedQuad& quad : getQuads()) {
            // Quads must come row by row and from left to right, or resize would cut off
            // characters further on. A glyph on the first baseline ends at 20, and 20 / 30 gives
            // row 0; on the second it ends at 50 and gives row 1.
            screen.resize(quad.pixels[3] / 30 + 1);
            screen.back().resize(quad.pixels[0] / 15, ' ');
            screen.back() += identify(quad);
        }
        return screen;
    }

    char identify(const PlacedQuad& quad) {
        // Adding a glyph that the atlas has returns its key and keeps its place, so the texture
        // corner tells which character a quad shows. The references taken here are not given back.
        for (char c = '"'; c <= '~'; ++c) {
            const uint64_t key = atlas->addGlyph(c, plain, 0, 10);
            atlas->validate();
            if (atlas->getGlyph(key)->texLeft == quad.textureCoords.left &&
                atlas->getGlyph(key)->texTop == quad.textureCoords.top)
                return c;
        }
        return 0;
    }

    Math::Vector2f size{100, 100};
    TextArranger arranger;
    std::vector<GlyphParagraph> paragraphs;
    uint64_t ellipsis = 0;
    TextArranger::Geometries geometries;
    TextArranger::Textures textures;
};

} // namespace

// Capitals are read from the right. Six advances of 15 fit in 100, seven do not. A word that fits
// in a line moves down whole; a longer one starts in the room that is left and is cut there. Lines
// are filled in reading order before they are reversed: abcdEFGH puts E and F on the first line,
// seen as FE, and leaves HG for the next.
TEST_F(Arranger, wrapsAndCutsOff) {
    const struct {
        Lines text;
        uint64_t maxLines;
        Lines screen;
    } cases[] = {
        {{"abcd efgh"}, 1, {"abcd ~"}},
        {{"abcd efgh"}, 2, {"abcd", "efgh"}},
        {{"abcdef"}, 1, {"abcdef"}},
        {{"a bcdefghiklmnopq"}, 2, {"a bcde", "fghik~"}},
        {{"   ab  c   "}, 9, {"ab  c"}},
        // Spaces between lines need no room.
        {{"abcdef  ghiklmn"}, 9, {"abcdef", "ghiklm", "n"}},
        {{"ab  cdefgh"}, 9, {"ab", "cdefgh"}},
        {{"abcdef  ", "g"}, 9, {"abcdef", "g"}},
        {{"abcdef  "}, 1, {"abcdef"}},
        {{"abcdef  ", "g"}, 1, {"abcde~"}},
        {{"ab        ", "g"}, 1, {"ab   ~"}},
        {{"a", "", "b"}, 9, {"a", "", "b"}},
        {{"abcdef", "g"}, 1, {"abcde~"}},
        {{"aBCd"}, 9, {"aCBd"}},
        {{"ab cdEF"}, 9, {"ab", "cdFE"}},
        {{"abcdEFGH"}, 9, {"abcdFE", "HG"}},
        {{"abCDEFGHIK"}, 1, {"abEDC~"}},
        // One paragraph that is read from the right puts them all there, each in its own order.
        {{"ab", "CDef"}, 9, {"    ab", "  efDC"}},
        {{"AB", "cd EF gh ik"}, 9, {"    BA", " cd FE", " gh ik"}},
        {{"abcdefg", "HI"}, 1, {"abcde~"}},
        {{"ABcdefghik"}, 1, {"~cdeBA"}},
        {{"ab"}, 0, {}},
        {{}, 1, {}},
    };
    for (const auto& [text, maxLines, screen] : cases) {
        arranger.setMaxLinesCount(maxLines);
        setText(text);
        EXPECT_EQ(getScreen(), screen) << testing::PrintToString(text);
    }

    size = {9, 100}; // less than a glyph
    arranger.setLayoutSize(size);
    // Each line takes one glyph although none fits, so the layout still moves on.
    arranger.setMaxLinesCount(2);
    setText({"ab"});
    EXPECT_EQ(getScreen(), (Lines{"a", "b"}));
}

// The glyphs of a right-to-left run are stored as they are seen, so the first value belongs to G.
// Glyphs with equal values stay together: first F, which would fit, follows G to the next line
// because both have 5; then E is cut off with F because both have 4.
TEST_F(Arranger, neverPartsALetterFromItsMarks) {
    setText({"ABCDEFG"});
    const auto getScreenOf = [&](const std::vector<uint32_t>& clusterValues, uint64_t maxLines) {
        paragraphs[0][1].clusterValues = clusterValues;
        arranger.setMaxLinesCount(maxLines);
        arranger.setText(paragraphs, {}, ellipsis);
        return getScreen();
    };
    EXPECT_EQ(getScreenOf({5, 5, 4, 3, 2, 1, 0}, 2), (Lines{" EDCBA", "    GF"}));
    EXPECT_EQ(getScreenOf({6, 4, 4, 3, 2, 1, 0}, 1), Lines{" ~DCBA"});
}

TEST_F(Arranger, alignsByGravity) {
    setText({"ja ", "b"});
    // The first line is 30 wide, and its first glyph would begin left of the pen.
    const std::pair<uint32_t, Box> cases[] = {
        {0, {0, 10, 10, 20}},
        {TextArranger::Right | TextArranger::Top, {70, 10, 80, 20}},
        {TextArranger::CenterHorizontal | TextArranger::CenterVertical, {35, 32, 45, 42}},
        {TextArranger::Left | TextArranger::Bottom, {0, 55, 10, 65}},
    };
    // The trailing space does not count: 100 - 30 leaves 70 on the left for Right and 35 for the
    // centre. Bottom moves the first glyph down by 45, and half of that, 22.5, gives the centred
    // top of 32.
    for (const auto& [gravity, first] : cases) {
        arranger.setTextGravity(gravity);
        const std::vector<PlacedQuad> quads = getQuads();
        EXPECT_EQ(quads.at(0).pixels, first) << gravity;
        EXPECT_EQ(quads.at(1).pixels[0], first[0] + 17) << gravity;
    }
}

TEST_F(Arranger, coloursAndFramesTheSelectionButNeverTheEllipsis) {
    const Math::Vector4f red(1, 0, 0, 1);
    const auto getSelected = [&] {
        std::string marks;
        for (const PlacedQuad& quad : getQuads())
            marks += quad.color == red ? 'x' : '.';
        return marks;
    };
    arranger.setSelectionTextColor(red);
    arranger.setMaxLinesCount(2);
    setText({"abcd efg hiklm"});
    EXPECT_FALSE(arranger.hasContent());

    arranger.setTextSelection(1, 2);
    // The second line is cut to "efg h~", so there are nine quads, as spaces have none. Start 1
    // and length 2 choose b and c.
    EXPECT_EQ(getSelected(), ".xx......");
    EXPECT_TRUE(arranger.hasContent());
    EXPECT_EQ(arranger.getContentRect(), (Math::Rectangle{0.15F, 0.08F, 0.45F, 0.23F}));

    // The largest length means up to the end, and adding the start to it must not overflow. The
    // rectangle joins d with the five cells of "efg h" and leaves out the ellipsis.
    arranger.setTextSelection(3, UINT64_MAX);
    EXPECT_EQ(getSelected(), "...xxxxx.");
    EXPECT_EQ(arranger.getContentRect(), (Math::Rectangle{0, 0.08F, 0.75F, 0.53F}));

    arranger.setTextSelection(12, 1);
    EXPECT_EQ(arranger.getContentRect(), Math::Rectangle());
}

TEST_F(Arranger, placesShadowsAroundTheGlyphs) {
    setText({"a b"});
    ASSERT_EQ(getQuads().size(), 2U);
    const EngineModel::Geometry* const before = geometries[0].get();
    EXPECT_TRUE(arranger.buildShadowGeometry(geometries, textures));
    EXPECT_EQ(geometries.at(0).get(), before);

    setText({"a b"}, {3, 0x80FF0000, 2.9F, -1.9F});
    arranger.setTextSelection(0, 9);
    arranger.buildShadowGeometry(geometries, textures);
    const std::vector<PlacedQuad> quads = readQuads(geometries, textures, size);
    ASSERT_EQ(quads.size(), 2U);
    // Without its shadow, b covers 30 to 40 and 10 to 20. The shadow is 3 wider on every side, and
    // the offsets lose their fractions: 30 - 3 + 2 = 29 and 10 - 3 - 1 = 6.
    EXPECT_EQ(quads[1].pixels, (Box{29, 6, 45, 22}));
    EXPECT_EQ(quads[1].color, Math::Vector4f(1, 0, 0, 128.0F / 255));
    EXPECT_EQ(quads[1].textureCoords.left,
              atlas->getGlyph(makeShadowKey(paragraphs[0][0].keys[2], 3))->texLeft);
    EXPECT_EQ(quads[1].textureCoords.width() * 1024, 16);
}

TEST_F(Arranger, laysOutAgainOnlyAfterAChange) {
    const auto invalidates = [&](auto change) {
        arranger.ensureLayout();
        change();
        return !arranger.isLayoutValid();
    };
    setText({"ab"});
    EXPECT_FALSE(invalidates([&] { setText({"ab"}); }));
    EXPECT_FALSE(invalidates([&] { arranger.setTextColor({1e-8F, 0, 0, 1}); }));
    EXPECT_FALSE(invalidates([&] { arranger.setSelectionTextColor({1, 1, 1, 1}); }));
    EXPECT_TRUE(invalidates([&] { arranger.setTextSelection(0, 1); }));
    EXPECT_TRUE(invalidates([&] { arranger.setSelectionBackgroundColor({1, 1, 1, 1}); }));
    EXPECT_TRUE(invalidates([&] { arranger.setTextColor({1, 0, 0, 1}); }));
    paragraphs[0][0].clusterValues[1] = 4;
    EXPECT_TRUE(invalidates([&] { arranger.setText(paragraphs, {}, ellipsis); }));

    // Added without validate, z is still unknown. The refusal must not leave the layout marked as
    // valid; after validate the same text works without another setText.
    arranger.setText({add("z")}, {}, ellipsis);
    EXPECT_EQ(System::refusalOf([&] { arranger.ensureLayout(); }),
              "GlyphAtlasCacheDefault::getGlyph: unknown glyph hash");
    EXPECT_FALSE(arranger.isLayoutValid());
    atlas->validate();
    EXPECT_EQ(getScreen(), Lines{"z"});
}

TEST_F(Arranger, makesNoGeometryWithoutAnArea) {
    setText({"ab"});
    for (const Math::Vector2f empty : {Math::Vector2f(0, 100), {100, 0}, {-1, -1}, {NAN, 100}}) {
        arranger.setLayoutSize(empty);
        arranger.buildTextGeometry(geometries, textures);
        EXPECT_TRUE(geometries.empty() && textures.empty());
    }
}

TEST_F(Arranger, beginsAnotherGeometryWhereIndicesEnd) {
    size = {300000, 100};
    arranger.setLayoutSize(size);
    // Four corners for each of 16390 quads make 65560 vertices, more than the 65536 that 16-bit
    // indices can reach. The width of 300000 keeps them all on one line, as they need 245850.
    setText({std::string(16390, 'a')});
    const std::vector<PlacedQuad> quads = getQuads();
    ASSERT_EQ(geometries.size(), 2U);
    EXPECT_EQ(textures[0].get(), textures[1].get());
    ASSERT_EQ(quads.size(), 16390U);
    for (std::size_t i = 0; i < quads.size(); ++i)
        ASSERT_EQ(quads[i].pixels[0], int(15 * i));
}

} // namespace Mirath::UIEngine
