// Holds whole fonts against a second reader.

#include "import/font/font_manager_ttf.h"
#include "import/font/ttf_glyph_flattener.h"

#include <gtest/gtest.h>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_TRUETYPE_TABLES_H
#include FT_TRUETYPE_TAGS_H

#include <algorithm>
#include <cstdlib>
#include <filesystem>

namespace Mirath::Image {
namespace {

// Owns the library, whose closing also closes the face; a copy would close it twice.
class FreeTypeFace {
public:
    explicit FreeTypeFace(const std::string& path) {
        EXPECT_EQ(FT_Init_FreeType(&library), 0);
        EXPECT_EQ(FT_New_Face(library, path.c_str(), 0, &face), 0);
        FT_ULong length = 0;
        // With no buffer and a length of zero the call only reports the table's size; the second
        // call then copies that many bytes.
        EXPECT_EQ(FT_Load_Sfnt_Table(face, TTAG_hmtx, 0, nullptr, &length), 0);
        metrics.resize(length);
        EXPECT_EQ(FT_Load_Sfnt_Table(face, TTAG_hmtx, 0, metrics.data(), &length), 0);
    }
    ~FreeTypeFace() { FT_Done_FreeType(library); }
    FreeTypeFace(const FreeTypeFace&) = delete;
    FreeTypeFace& operator=(const FreeTypeFace&) = delete;

    // The slot belongs to the face and the next load overwrites it: take what you need from one
    // glyph before loading another. Coordinates stay in font units, unscaled.
    FT_GlyphSlot load(uint32_t glyph, int flags) {
        EXPECT_EQ(FT_Load_Glyph(face, glyph, FT_LOAD_NO_SCALE | flags), 0);
        return face->glyph;
    }

    // This reader moves each outline to where it begins on the line, a composite one perhaps as one of its
    // components.
    int getShift(const TtfFont& font, uint32_t glyph) {
        uint32_t measured = glyph;
        const FT_GlyphSlot slot = load(glyph, FT_LOAD_NO_RECURSE);
        // When several components carry the flag, the last one decides.
        for (uint32_t i = 0; i < slot->num_subglyphs; ++i) {
            const SubGlyph part = getSubGlyph(slot, i);
            if (part.flags & FT_SUBGLYPH_FLAG_USE_MY_METRICS)
                measured = uint32_t(part.index);
        }
        // Follows such components down until a glyph uses its own metrics. A left bearing of 50
        // with an xMin of 30 gives a shift of 20. The slot is no longer needed here, so the
        // recursion may load over it.
        return measured == glyph ? getLeftBearing(glyph) - font.glyphs[glyph].xMin : getShift(font, measured);
    }

    struct SubGlyph {
        FT_Int index = 0;
        FT_UInt flags = 0;
        FT_Int argument1 = 0;
        FT_Int argument2 = 0;
        FT_Matrix matrix{};
    };

    static SubGlyph getSubGlyph(FT_GlyphSlot slot, uint32_t i) {
        SubGlyph part;
        EXPECT_EQ(FT_Get_SubGlyph_Info(slot, i, &part.index, &part.flags, &part.argument1, &part.argument2,
                                       &part.matrix),
                  0);
        return part;
    }

    FT_Face face = nullptr;

private:
    [[nodiscard]] int16_t getLeftBearing(size_t glyph) const {
        const auto* header = static_cast<const TT_HoriHeader*>(FT_Get_Sfnt_Table(face, FT_SFNT_HHEA));
        const size_t longMetrics = header->number_Of_HMetrics;
        // Long entries hold a width and a bearing in 4 bytes; glyphs past them have only 2 bytes
        // of bearing. With 3 long entries, glyph 5 lies at 2 * 3 + 2 * 5 = 16, which is 12 bytes
        // of long entries and two bearings further.
        const size_t place = glyph < longMetrics ? 4 * glyph + 2 : 2 * longMetrics + 2 * glyph;
        return int16_t(metrics.at(place) << 8 | metrics.at(place + 1));
    }

    std::vector<uint8_t> metrics;
    FT_Library library = nullptr;
};

void compareOutline(const std::vector<TtfGlyph>& parts, const FT_Outline& expected, int shift,
                    int tolerance) {
    int point = 0;
    int contour = 0;
    for (const TtfGlyph& part : parts) {
        const int first = point;
        // Contour ends count from the start of their own part, while the second reader counts
        // through the whole outline. After a part of 3 points, an end of 2 stands for point 5.
        for (const uint16_t end : part.endPtsOfContours)
            ASSERT_EQ(first + end, expected.contours[contour++]);
        for (size_t i = 0; i < part.flags.size(); ++i, ++point) {
            // Has to come before the reads below, which would run past the second reader's arrays
            // if the engine had more points.
            ASSERT_LT(point, expected.n_points);
            ASSERT_EQ(part.flags[i].has(TtfPointFlags::ON_CURVE_POINT), expected.tags[point] & 1);
            ASSERT_LE(std::abs(part.xCoordinates[i] + shift - expected.points[point].x), tolerance) << point;
            ASSERT_LE(std::abs(part.yCoordinates[i] - expected.points[point].y), tolerance) << point;
        }
    }
    ASSERT_EQ(point, expected.n_points);
    ASSERT_EQ(contour, expected.n_contours);
}

void compareComponents(const TtfGlyph& glyph, FT_GlyphSlot expected) {
    ASSERT_EQ(glyph.componentGlyphs.size(), expected->num_subglyphs);
    for (uint32_t i = 0; i < expected->num_subglyphs; ++i) {
        const FreeTypeFace::SubGlyph part = FreeTypeFace::getSubGlyph(expected, i);
        EXPECT_EQ(glyph.componentGlyphs[i], part.index);
        EXPECT_EQ(glyph.componentFlags[i].bits, part.flags & TtfComponentFlags::known);
        EXPECT_EQ(glyph.xCoordinates[i], part.argument1);
        EXPECT_EQ(glyph.yCoordinates[i], part.argument2);
        const TtfTransform& transform = glyph.componentTransforms[i];
        // The engine keeps 14 fractional bits and the second reader 16, so 0x4000 * 4 = 0x10000,
        // which is 1.
        EXPECT_EQ(transform.xScale * 4, part.matrix.xx);
        EXPECT_EQ(transform.scale10 * 4, part.matrix.xy);
        EXPECT_EQ(transform.scale01 * 4, part.matrix.yx);
        EXPECT_EQ(transform.yScale * 4, part.matrix.yy);
    }
}

// The engine cuts scaled coordinates where the second reader rounds them: one unit each time.
int countScalings(const TtfFont& font, const TtfGlyph& glyph) {
    int count = 0;
    for (size_t i = 0; i < glyph.componentGlyphs.size(); ++i) {
        const int own = glyph.componentTransforms[i] == TtfTransform() ? 0 : 1;
        // Takes the deepest chain, not the sum: a scaled component that itself holds a scaled one
        // allows 2 units, two scaled neighbours only 1.
        count = std::max(count, own + countScalings(font, font.glyphs[glyph.componentGlyphs[i]]));
    }
    return count;
}

void compareGlyphs(const TtfFont& font, FreeTypeFace& second) {
    ASSERT_EQ(font.glyphs.size(), size_t(second.face->num_glyphs));
    for (uint32_t i = 0; i < font.glyphs.size(); ++i) {
        SCOPED_TRACE(testing::Message() << "glyph " << i);
        const TtfGlyph& glyph = font.glyphs[i];
        // Comes first, because it loads glyphs into the slot from which the outline is read next.
        const int shift = second.getShift(font, i);
        compareOutline(flattenTtfGlyph(font, i), second.load(i, 0)->outline, shift,
                       countScalings(font, glyph));
        if (glyph.numberOfContours < 0)
            compareComponents(glyph, second.load(i, FT_LOAD_NO_RECURSE));
        // Fatal assertions leave only the function they stand in, so this is what stops the walk
        // at the first glyph that differs.
        if (testing::Test::HasFailure())
            return;
    }
}

void compareCharacters(const TtfFont& font, FT_Face face) {
    FT_UInt glyph = 0;
    size_t count = 0;
    for (FT_ULong code = FT_Get_First_Char(face, &glyph); glyph != 0; ++count) {
        ASSERT_EQ(FontManagerTtf::findGlyphIndex(font, uint32_t(code)), glyph) << code;
        // The following code is tried too, which catches ranges that reach too far into a gap.
        ASSERT_EQ(FontManagerTtf::findGlyphIndex(font, uint32_t(code + 1)),
                  FT_Get_Char_Index(face, code + 1));
        code = FT_Get_Next_Char(face, code, &glyph);
    }
    EXPECT_GT(count, 1000U);
}

TEST(TtfAgainstFreeType, EveryGlyphAndCharacterIsTheSame) {
    int count = 0;
    for (const auto& entry : std::filesystem::directory_iterator("/usr/share/fonts/truetype/dejavu")) {
        const std::string path = entry.path();
        SCOPED_TRACE(path);
        FreeTypeFace second(path);
        TtfFont font;
        ASSERT_TRUE(FontManagerTtf::readFontFile(path, font));
        EXPECT_EQ(font.head.unitsPerEm, second.face->units_per_EM);
        compareGlyphs(font, second);
        compareCharacters(font, second.face);
        ++count;
    }
    EXPECT_GT(count, 0);
}

} // namespace
} // namespace Mirath::Image
