/*
 * Builds small fonts in memory, reads them and checks the glyphs, flattened outlines and character
 * lookups that come out. makeFont joins a triangle, two composites and the character tables into a
 * FontFile; tests change single tables before it is written to bytes, and readSound expects those
 * bytes to be readable. Other tests fill a TtfFont by hand or send changed and shortened bytes
 * through readBroken, where a refusal is as good as a result. The last one checks the bounds of
 * MemoryBuffer.
 */
#include "import/font/ttf_font_reader.h"

#include "import/font/font_manager_ttf.h"
#include "import/font/ttf_glyph_flattener.h"
#include "testing/engine/font_file.h"

#include <gtest/gtest.h>

#include <ctime>
#include <fstream>
#include <numeric>
#include <random>

namespace Mirath::Image {
namespace {

using Coordinates = std::vector<int16_t>;

constexpr const char* REAL_FONT = "/usr/share/fonts/truetype/dejavu/DejaVuSansMono-Bold.ttf";

constexpr int words = TtfComponentFlags::ARG_1_AND_2_ARE_WORDS;
constexpr int moved = TtfComponentFlags::ARGS_ARE_XY_VALUES;
constexpr int scaled = TtfComponentFlags::WE_HAVE_A_SCALE;
constexpr int stretched = TtfComponentFlags::WE_HAVE_AN_X_AND_Y_SCALE;
constexpr int more = TtfComponentFlags::MORE_COMPONENTS;

// (0, 0), (100, 0), (100, 50), of which the last two share their flags.
FontBytes makeTriangle() {
    FontBytes glyph{1, 0, 0, 100, 50, 2, 0};
    // 0x31 leaves the first point at the origin. 0x3F says that both distances are single positive
    // bytes and that a repeat count follows; with 1 it serves two points, with 100 and 0 along x
    // and 0 and 50 along y.
    glyph.add8(0x31).add8(0x3F).add8(1); // no distance; twice a positive byte
    return glyph.add8(100).add8(0).add8(0).add8(50);
}

// 'A' to 'D' in format 4 and the same in format 12, with U+10000 as glyph 2.
FontBytes makeCmap() {
    // Both tables are reached by offset: 4 bytes of header and two records of 8 make 20, and the
    // 34 bytes of format 4 lead to 54. The delta 1 - 'A' turns 'A' into glyph 1 and 'D' into 4.
    FontBytes cmap{0, 2, 3, 1, 0, 20, 3, 10, 0, 54};
    cmap.add(FontBytes{4, 34, 0, 4, 0, 0, 0, 'D', 0xFFFF, 0, 'A', 0xFFFF, 1 - 'A', 1, 0, 0, 0});
    return cmap.add(FontBytes{12, 0, 0, 40, 0, 0, 0, 2, 0, 'A', 0, 'D', 0, 1, 1, 0, 1, 0, 0, 2});
}

FontFile makeFont() {
    // A triangle at half size, 0x2000 being 0.5, moved by (-1, 2) in single bytes, then a second
    // at full size moved by (300, -300) in words.
    FontBytes scaledFirst{-1, 0, 0, 150, 70, moved | scaled | more, 1};
    scaledFirst.add8(-1).add8(2).add16(0x2000).add(FontBytes{moved | words, 1, 300, -300});
    const FontBytes nested{-1, 0,    0, 9,      9,       moved | words | stretched | more,
                           2,  1000, 0, 0x4000, -0x4000, words | more,
                           3,  0,    0, words,  77,      5,
                           6}; // itself, then a glyph that is not there
    return FontFile::make({{}, makeTriangle(), scaledFirst, nested}, makeCmap());
}

TtfFont readSound(const FontFile& file) {
    TtfFont font;
    const FontBytes bytes = file.write();
    EXPECT_TRUE(FontManagerTtf::readFontData(bytes.data(), bytes.size(), font));
    return font;
}

TEST(TtfFontReader, KeepsGlyphsAsTheFileHasThem) {
    const TtfFont font = readSound(makeFont());
    ASSERT_EQ(font.glyphs.size(), 4U);
    EXPECT_EQ(font.name, "unknown name");
    EXPECT_EQ(font.glyphs[0].numberOfContours, 0);
    EXPECT_EQ(font.glyphs[1].xCoordinates, (Coordinates{0, 100, 100}));
    EXPECT_EQ(font.glyphs[1].yCoordinates, (Coordinates{0, 0, 50}));

    const TtfGlyph& composite = font.glyphs[2];
    EXPECT_EQ(composite.componentGlyphs, (std::vector<uint16_t>{1, 1}));
    EXPECT_EQ(composite.xCoordinates, (Coordinates{-1, 300}));
    EXPECT_EQ(composite.yCoordinates, (Coordinates{2, -300}));
    // The single scale still holds the first component's value after the second, which has none;
    // the transforms keep one entry for each component.
    EXPECT_EQ(composite.scale, 0x2000);
    EXPECT_EQ(composite.xScale, 0x4000);
    EXPECT_EQ(composite.componentTransforms,
              (std::vector<TtfTransform>{{0x2000, 0, 0, 0x2000}, {0x4000, 0, 0, 0x4000}}));
    EXPECT_EQ(font.glyphs[3].yScale, 0x4000) << "of the last component";
}

TEST(TtfFontReader, FlattensNestedGlyphs) {
    const TtfFont font = readSound(makeFont());
    const std::vector<TtfGlyph> outline = flattenTtfGlyph(font, 3);
    ASSERT_EQ(outline.size(), 2U);
    // The triangle's corner (100, 50) becomes (50, 25) at half size, (49, 27) after the inner
    // move, and (1049, -27) after mirroring and the outer move.
    EXPECT_EQ(outline[0].xCoordinates, (Coordinates{999, 1049, 1049}));
    EXPECT_EQ(outline[0].yCoordinates, (Coordinates{-2, -2, -27}));
    EXPECT_EQ(outline[1].xCoordinates, (Coordinates{1300, 1400, 1400}));
    EXPECT_EQ(outline[1].yCoordinates, (Coordinates{300, 300, 250}));
    EXPECT_EQ(outline[1].xMax, 9);
    EXPECT_TRUE(flattenTtfGlyph(font, 0).empty());
}

TEST(TtfFontReader, SlantsComponentsAlongEachAxisByItsOwnFactor) {
    constexpr int flags = moved | words | TtfComponentFlags::WE_HAVE_A_TWO_BY_TWO;
    const FontBytes slanted{-1, 0, 0, 9, 9, flags, 0, 0, 0, 0x4000, 0x2000, -0x1000, 0x4000};
    const auto outline = flattenTtfGlyph(readSound(FontFile::make({makeTriangle(), slanted}, makeCmap())), 1);
    ASSERT_EQ(outline.size(), 1U);
    // x loses a quarter of y and y gains half of x: the corner (100, 50) gives 100 - 12 = 88, the
    // 12.5 being cut, and 50 + 50 = 100.
    EXPECT_EQ(outline[0].xCoordinates, (Coordinates{0, 100, 88}));
    EXPECT_EQ(outline[0].yCoordinates, (Coordinates{0, 50, 100}));
}

// Each 16-bit character gives its low byte. 0x100 gives zero, which ends the name at "A", and a
// pair packed as 'Ma' gives just 'a'.
TEST(TtfFontReader, TakesTheLowBytesOfTheFullName) {
    const struct {
        FontBytes text;
        const char* name;
    } CASES[] = {{{'A', 'r', 'i', 'a', 'l'}, "Arial"},
                 {{'A', 0x100, 'b'}, "A"},
                 {{'M' << 8 | 'a', 'c' << 8 | 's'}, "as"}};
    for (const auto& [text, expected] : CASES) {
        FontFile file = makeFont();
        const int size = int(text.size());
        FontBytes& table = file.tables["name"];
        // Two records of 12 bytes behind a header of 6 put the texts at 30. The second record,
        // with number 4, is the one to be found; its offset of 1 skips the byte added below.
        table = {0, 2, 30, 3, 1, 0, 1, 2, 0, 3, 1, 0, 4, size, 1}; // its text begins at an odd place
        table.add8(0).add(text);
        EXPECT_EQ(readSound(file).name, expected);
    }
}

TEST(TtfFontReader, RefusesFilesWithoutTheTablesItNeeds) {
    for (const char* tag : {"cmap", "glyf", "head", "loca", "maxp"}) {
        FontFile file = makeFont();
        file.tables.erase(tag);
        const FontBytes bytes = file.write();
        TtfFont font;
        EXPECT_FALSE(FontManagerTtf::readFontData(bytes.data(), bytes.size(), font)) << tag;
    }
}

TEST(TtfFontReader, LeavesUnsoundGlyphsEmpty) {
    const FontBytes descending{2, 0, 0, 9, 9, 5, 5, 0};
    const FontBytes tooManyPoints{1, 0, 0, 9, 9, 0xFFFF, 0};
    const FontBytes cut{1, 0, 0, 9, 9, 400, 0};
    FontFile file = FontFile::make({descending, tooManyPoints, makeTriangle(), cut}, makeCmap());
    file.tables["zzzz"] = file.tables["glyf"]; // the last glyph of the last table runs into the end
    std::swap(file.tables["zzzz"], file.tables["glyf"]);
    const TtfFont font = readSound(file);
    for (const size_t i : {0, 1, 3})
        EXPECT_TRUE(font.glyphs[i].numberOfContours == 0 && font.glyphs[i].endPtsOfContours.empty()) << i;
    EXPECT_EQ(font.glyphs[2].numberOfContours, 1);
}

// Two locations in turn make every glyph the same large one.
TEST(TtfFontReader, HoldsNoMoreThanTheFileJustifies) {
    constexpr int glyphTotal = 60000;
    FontBytes simple{1, 0, 0, 9, 9, 19999, 0};
    // Each pair of bytes stands for 250 points, one flag and 249 repeats without any distance, so
    // 160 bytes make 20000 points.
    for (int i = 0; i < 20000; i += 250)
        simple.add8(0x39).add8(249);
    FontBytes instructed{-1, 0, 0, 9, 9, TtfComponentFlags::WE_HAVE_INSTRUCTIONS, 0, 0, 30000};
    instructed.resize(instructed.size() + 30000);
    for (const FontBytes& glyph : {simple, instructed}) {
        FontFile file = FontFile::make({glyph}, makeCmap());
        FontBytes& loca = file.tables["loca"];
        for (int i = 2; i <= glyphTotal; ++i)
            loca.add32(i % 2 ? uint32_t(glyph.size()) : 0);
        file.tables["maxp"] = {1, 0, glyphTotal};
        const TtfFont font = readSound(file);
        const size_t entries = std::accumulate(font.glyphs.begin(), font.glyphs.end(), size_t(0),
                                               [](size_t sum, const TtfGlyph& part) {
                                                   return sum + part.flags.size() + part.instructions.size();
                                               });
        EXPECT_GT(entries, 0U);
        // Unbounded, thousands of glyphs sharing these bytes would each unpack 20000 points or
        // 30000 instruction bytes.
        EXPECT_LE(entries, file.write().size());
    }
}

TEST(TtfFontReader, HasNoGlyphsBeyondItsLocations) {
    FontFile file = makeFont();
    file.tables["maxp"] = {1, 0, 65535};
    const TtfFont font = readSound(file);
    EXPECT_EQ(font.glyphs.size(), 4U);
    EXPECT_EQ(font.locations.size(), 5U);
    EXPECT_EQ(FontManagerTtf::findGlyphIndex(font, 'C'), 3U);
    // The character table says 4, but five locations bound only four glyphs, numbered 0 to 3.
    EXPECT_EQ(FontManagerTtf::findGlyphIndex(font, 'D'), 0U);

    file.tables["loca"].clear();
    EXPECT_TRUE(readSound(file).glyphs.empty());
}

TEST(TtfFontReader, AsksTheCharacterTablesInTurn) {
    TtfFont font;
    font.glyphs.resize(100);
    font.unicodeEncoding = 1;
    // The offset 4 counts bytes from the segment's own place among three: past two entries, to the
    // start of the array. 'X' finds 7 there and adds 5 for 12; 'Y' finds 0, which stays 0 without
    // the delta.
    font.format4.segments = {{'F', 'A', uint16_t(10 - 'A'), 0}, {'Z', 'X', 5, 4}, {'b', 'a', 0, 0}};
    font.format4.glyphIdArray = {7, 0};
    font.glyphIdArray0.resize(256);
    font.glyphIdArray0['m'] = 42;
    font.format12.groups = {{0x10000, 0x10010, 60}, {0x20000, 0x20010, 0xFFFFFFF0}, {0x30000, 0x30000, 100}};
    const struct {
        uint32_t code, glyph;
    } CASES[] = {{'B', 11},    {'X', 12},  {'Y', 0},     {'Z', 0}, // outside the array
                 {'a', 'a'},   {'m', 42},  {'n', 0},     {0x10002, 62},  {0x20001, 0},
                 {0x30000, 0}, {0x41, 10}, {0x10041, 0}, {0xFFFFFFFF, 0}};
    // 0x10041 lies past its group and must not be cut to 16 bits, where it would be 'A'.
    for (const auto& [code, glyph] : CASES)
        EXPECT_EQ(FontManagerTtf::findGlyphIndex(font, code), glyph) << code;

    font.unicodeEncoding = 0;
    EXPECT_EQ(FontManagerTtf::findGlyphIndex(font, 'B'), 11U) << "a Unicode table with the symbols' number";
    // 'B' is 0x42, so 0xF000 + 0x42 lands in this segment and gives 30 + 1 = 31, ahead of the
    // plain code's 11.
    font.format4.segments.push_back({0xF042, 0xF041, uint16_t(30 - 0xF041), 0});
    EXPECT_EQ(FontManagerTtf::findGlyphIndex(font, 'B'), 31U);
    EXPECT_EQ(FontManagerTtf::findGlyph(TtfFont(), 'A').numberOfContours, 0);
}

// Reads the font and uses all of it, as the application would.
void readBroken(const FontBytes& bytes) {
    const std::clock_t start = std::clock(); // of this process: a busy machine proves nothing
    TtfFont font;
    if (FontManagerTtf::readFontData(bytes.data(), bytes.size(), font)) {
        for (uint32_t code = 'A'; code < 'F'; ++code)
            (void)flattenTtfGlyph(font, FontManagerTtf::findGlyphIndex(font, code));
    }
    EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC);
}

TEST(TtfFontReader, SurvivesBrokenFiles) {
    const FontBytes sound = makeFont().write();
    for (size_t i = 0; i < sound.size(); ++i) {
        SCOPED_TRACE(i);
        FontBytes cut = sound;
        cut.resize(i);
        readBroken(cut);
        for (const int change : {0x01, 0x80, 0xFF}) {
            FontBytes changed = sound;
            changed[i] = uint8_t(changed[i] ^ change);
            readBroken(changed);
        }
    }
}

TEST(TtfFontReader, SurvivesBrokenRealFonts) {
    std::ifstream file(REAL_FONT, std::ios::binary);
    FontBytes sound;
    sound.add({std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()});
    // A file that did not open would leave no bytes, and the remainder below would divide by zero.
    ASSERT_GT(sound.size(), 100000U);
    std::mt19937 random(3);
    for (int i = 0; i < 60; ++i) {
        // The numbers that steer the reader stand in front.
        const size_t place = random() % (i % 2 ? 2000 : sound.size());
        SCOPED_TRACE(place);
        FontBytes changed = sound;
        changed[place] = uint8_t(random());
        readBroken(changed);
        // Cuts away the changed byte as well, so this reads a plain beginning of the sound file.
        changed.resize(place);
        readBroken(changed);
    }
}

TEST(MemoryBuffer, StaysInsideItsBytes) {
    const uint8_t bytes[] = {1, 2, 3, 4};
    MemoryBuffer buffer(bytes, sizeof bytes, true);
    uint8_t target[8] = {};
    EXPECT_TRUE(buffer.seek(2, SEEK_SET));
    // A refused seek leaves the position where it was, as tell() shows below.
    EXPECT_FALSE(buffer.seek(5, SEEK_SET));
    EXPECT_FALSE(buffer.seek(UINT64_MAX, SEEK_CUR)) << "the sum wraps to 1";
    EXPECT_FALSE(buffer.seek(1, SEEK_END));
    EXPECT_EQ(buffer.tell(), 2U);
    // Two bytes are left of four; they are delivered, and asking for more turns good() off.
    EXPECT_EQ(buffer.read(target, sizeof target), 2U);
    EXPECT_EQ(target[1], 4);
    EXPECT_FALSE(buffer.good());
    EXPECT_FALSE(MemoryBuffer("/proc/self").good());
    EXPECT_FALSE(MemoryBuffer("/no such file").good());
    EXPECT_EQ(MemoryBuffer(REAL_FONT).read(target, 8), 8U);
}

} // namespace
} // namespace Mirath::Image
