// Holds the patches of real letters against the pixels of a second rasteriser.

#include "testing/engine/patch_window.h"
#include "testing/engine/system_fonts.h"
#include "ui/geometry/glyphs/glyph_patch_builder.h"

#include <gtest/gtest.h>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace Mirath::UIEngine {
namespace {

using namespace zel_testing;

// Draws each letter twice, from the engine's patches and with FreeType, and compares the pixels.
// `useFont` has to come first, since it gives the engine and FreeType the same font.
class Letters : public testing::Test {
protected:
    Letters() { EXPECT_EQ(FT_Init_FreeType(&library), 0); }
    // This also frees the faces that `useFont` opened, so they need no call of their own.
    ~Letters() override { FT_Done_FreeType(library); }

    void useFont(const std::string& name) {
        font = name;
        loadFont(font, font);
        ASSERT_EQ(FT_New_Face(library, getFontPath(font).c_str(), 0, &face), 0);
        // A width of 0 means the same as the height, so the em is 256 pixels both ways.
        FT_Set_Pixel_Sizes(face, 0, 256);
    }

    std::vector<Image::TtfGlyph> getOutline(uint32_t code) const {
        return *Image::FontManagerFactoryTtf().getFontManagerTtf()->getFlattenedGlyphOutline(font, code);
    }

    Morphing::SurfaceList buildPatches(uint32_t code, uint32_t style) const {
        GlyphPatchBuilder builder(getOutline(code), style);
        builder.buildPatches();
        return builder.getPatches();
    }

    Picture rasterize(uint32_t code) const {
        constexpr int size = PatchWindow::size;
        // Without hinting the outline keeps its true shape, and without embedded bitmaps the slot
        // holds an outline that can be moved and drawn.
        EXPECT_EQ(FT_Load_Char(face, code, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP), 0);
        FT_Outline* const outline = &face->glyph->outline;
        // FreeType counts in 1/64 of a pixel and upwards from the bottom, while the window's
        // origin is counted from the top, hence `size - originY`.
        FT_Outline_Translate(outline, 64 * PatchWindow::originX, 64 * (size - PatchWindow::originY));
        std::vector<uint8_t> coverage(size * size);
        // One byte for each pixel. The positive pitch puts the top row first, as in the picture.
        const FT_Bitmap bitmap{size, size, size, coverage.data(), 256, FT_PIXEL_MODE_GRAY, 0, nullptr};
        EXPECT_EQ(FT_Outline_Get_Bitmap(library, outline, &bitmap), 0);

        Picture picture = blank;
        const uint8_t* const covered = coverage.data();
        uint8_t* const rgba = picture.rgba.data();
        // A pixel that is covered by half or more turns black. The fourth byte, alpha, keeps the
        // value from `blank`.
        for (int i = 0; i < size * size; ++i)
            if (covered[i] >= 128)
                rgba[4 * i] = rgba[4 * i + 1] = rgba[4 * i + 2] = 0;
        return picture;
    }

    void expectFilled(uint32_t code, uint32_t style = GlyphStyle::Filled) {
        EXPECT_TRUE(window.covers(buildPatches(code, style), rasterize(code)))
            << font << " U+" << std::hex << code;
    }

    FT_Library library = nullptr;
    FT_Face face = nullptr;
    std::string font;
    PatchWindow window;
    const Picture blank{PatchWindow::size, PatchWindow::size, GeometryWindow::paper};
};

TEST_F(Letters, PrintableAsciiAndANestedCompositeAreFilled) {
    for (const char* name : {"Sans", "Serif"}) {
        useFont(name);
        for (uint32_t code = ' '; code <= '~'; ++code)
            expectFilled(code);
        // U+01D6 is a u with diaeresis and macron.
        expectFilled(0x01D6);
    }
}

TEST_F(Letters, AStarWhoseTipsMeetIsNotCutIntoSlivers) {
    for (const char* name : {"Sans-Bold", "SansMono"}) {
        useFont(name);
        expectFilled(0x2735);
        // Slivers could fill the same pixels, so the comparison alone would not notice them; the
        // number of patches does.
        EXPECT_LT(buildPatches(0x2735, GlyphStyle::Filled).size(), 100U);
    }
}

TEST_F(Letters, ANearlyStraightCurveLosesNoStrip) {
    useFont("Serif");
    expectFilled(0x0256);
}

TEST_F(Letters, TheStylesThatNoLabelUsesFillToo) {
    useFont("Sans");
    for (const uint32_t style : {2, 4, 6})
        expectFilled('8', style);
    // The 8 has three contours, its outline and two holes, so extruding it adds three walls.
    EXPECT_EQ(buildPatches('8', GlyphStyle::Extruded).size(), buildPatches('8', 4).size() + 3)
        << "a wall for each contour";
}

TEST_F(Letters, StrokesCoverTheOutlineAndNotTheMiddleOfAStem) {
    useFont("Sans-Bold");
    // Takes a point in glyph units and tells whether the pixel there has exactly the colour of
    // ink.
    const auto isInk = [](const Picture& picture, const Math::Vector2f& point) {
        const Math::Vector2f pixel = PatchWindow::toPixels(point);
        return picture.at(int(pixel.x), int(pixel.y)) == GeometryWindow::ink;
    };
    for (const uint32_t style :
         {GlyphStyle::Outlined, GlyphStyle::SweptContours, GlyphStyle::SweptSegments}) {
        for (const char letter : std::string("Igu&")) {
            const GlyphContours contours = GlyphPatchBuilder(getOutline(letter), style).getContours();
            const Morphing::SurfaceList strokes = buildPatches(letter, style);
            // Sweeping by segments gives one surface for each segment; the other two styles give
            // one for each contour.
            EXPECT_EQ(strokes.size(), style == GlyphStyle::SweptSegments ? contours.segments.size()
                                                                         : contours.contourEnds.size());
            const Picture picture = window.draw(strokes);
            // Samples inside every segment must be inked, so a stroke that leaves out part of the
            // outline fails.
            for (const ContourSegment& segment : contours.segments)
                for (const float parameter : {0.25F, 0.5F, 0.75F})
                    EXPECT_TRUE(isInk(picture, segment.curve->pointAt(parameter))) << letter << style;
            if (letter != 'I')
                continue;
            const Math::Vector2f side(contours.bounds.min.x, contours.bounds.center().y);
            EXPECT_FALSE(isInk(picture, contours.bounds.center()));
            // The stroke reaches half a unit to each side of the edge: 0.4 away is still ink, 0.6
            // is not.
            for (const float offset : {-0.6F, -0.4F, 0.4F, 0.6F})
                EXPECT_EQ(isInk(picture, side + Math::Vector2f(offset, 0)), std::abs(offset) < 0.5F) << style;
        }
    }
}

} // namespace
} // namespace Mirath::UIEngine
