// Text as the renderer draws it, held against FreeType's own pictures.

#include "core/math/transform.h"
#include "platform/gles/call_capture.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/properties/typed_property.h"
#include "scene_model/textures/texture_property.h"
#include "shader_generation/builtin_programs/program_property_manager.h"
#include "shader_generation/builtin_programs/shader_sources.h"
#include "testing/engine/refusal.h"
#include "testing/engine/render_window.h"
#include "testing/engine/system_fonts.h"
#include "testing/engine/text_label.h"
#include "testing/gl_library.h"
#include "ui/text/glyphs/glyph_renderer_android.h"
#include "ui/text/shaping/text_shaper_android.h"
#include "ui/text/tests/replaced_operation.h"

#include <cstring>
#include <freetype/freetype.h>
#include <gtest/gtest.h>

namespace Mirath::UIEngine {

namespace {

using namespace EngineModel;
using namespace zel_testing;

constexpr int width = 512;
constexpr int height = 192;
constexpr Pixel white{255, 255, 255, 255};

class FreeTypeFace {
public:
    explicit FreeTypeFace(const std::string& path) {
        FT_Init_FreeType(&library);
        FT_New_Face(library, path.c_str(), 0, &face);
    }
    // Closing the library also frees the faces opened through it.
    ~FreeTypeFace() { FT_Done_FreeType(library); }

    FT_Face face = nullptr;

private:
    FT_Library library = nullptr;
};

void blend(Picture& picture, int x, int y, const Pixel& premultiplied) {
    Pixel pixel = picture.at(x, y);
    // The ink is already multiplied by its alpha, so only the ground is scaled; 127 makes the
    // division round to nearest. Black at alpha 128 over 255 gives (255 * 127 + 127) / 255 = 127.
    for (int i = 0; i < 3; ++i)
        pixel[i] = uint8_t(premultiplied[i] + (pixel[i] * (255 - premultiplied[3]) + 127) / 255);
    picture.set(x, y, pixel);
}

// Black outlines, or colour pictures at their own size, set at the rounded advances.
Picture setWithFreeType(const std::string& path, const std::u32string& text, float size, int baseline,
                        const Pixel& ground) {
    const FreeTypeFace font(path);
    // FreeType takes 64ths of a point, and at 72 dpi a point is a pixel: 17.5 becomes 1120. The
    // zero width means the same as the height.
    FT_Set_Char_Size(font.face, 0, std::lround(size * 64), 72, 72);
    Picture picture(width, height, ground);
    int pen = 0;
    for (const char32_t character : text) {
        EXPECT_EQ(FT_Load_Char(font.face, character, FT_LOAD_NO_HINTING | FT_LOAD_COLOR | FT_LOAD_RENDER), 0);
        const FT_GlyphSlotRec& glyph = *font.face->glyph;
        for (unsigned y = 0; y < glyph.bitmap.rows; ++y) {
            const uint8_t* const row = glyph.bitmap.buffer + y * glyph.bitmap.pitch;
            for (unsigned x = 0; x < glyph.bitmap.width; ++x) {
                // Colour bitmaps come as premultiplied BGRA and only need reordering. In the
                // others a byte is coverage, which becomes the alpha of black.
                const Pixel ink = glyph.bitmap.pixel_mode == FT_PIXEL_MODE_BGRA
                                      ? Pixel{row[4 * x + 2], row[4 * x + 1], row[4 * x], row[4 * x + 3]}
                                      : Pixel{0, 0, 0, row[x]};
                blend(picture, pen + glyph.bitmap_left + x, baseline - glyph.bitmap_top + y, ink);
            }
        }
        // The linear advance is in 16.16 fixed point. It is rounded for each glyph, so the pen
        // stays on whole pixels.
        pen += std::lround(glyph.linearHoriAdvance / 65536.0);
    }
    return picture;
}

class TextPixels : public testing::Test {
protected:
    TextPixels() {
        registerTextServices();
        atlas = makeGlyphAtlas();
        label.emplace(*atlas, Math::Vector2f(width, height));
        for (const auto& [name, source] : BuiltinShaderSources::getEntries())
            window.provider->shaders.emplace(name, source);
        cameras.emplace_back(new Camera);
        cameras[0]->setViewport({}, {width, height});
        // Label positions run from 0 to 1 with y downwards. This takes (0, 0) to the clip corner
        // (-1, 1) and (1, 1) to (1, -1), so the label fills the window pixel for pixel.
        cameras[0]->setProjection(Math::translation({-1, 1, 0}) * Math::scaling({2, -2, 1}));
    }

    void addDrawables(Group& root) {
        for (std::size_t i = 0; i < label->geometries.size(); ++i) {
            // Single-channel chunks hold only coverage and colour chunks whole pixels, so each
            // kind needs its own fragment shader.
            const bool isAlpha = label->textures[i]->getDataFormat() == DataFormat::Luminance;
            const SmartPtr<Material> material(new Material);
            material->setProperty("QEProgram",
                                  programs.getProgramProperty("TextureGlyphAtlas.vert",
                                                              isAlpha ? "TextureGlyphAtlas.frag"
                                                                      : "TextureGlyphAtlasRGBA.frag"));
            material->setProperty("QETexture", label->textures[i]);
            material->setProperty("QEOpacity", SmartPtr<Property>(new TypedPropertyHolder<float>(1)));
            material->setProperty("QEAlphaBlend", SmartPtr<Property>(new AlphaBlendProperty));
            const SmartPtr<Drawable> drawable(new Drawable);
            drawable->setGeometry(label->geometries[i]);
            drawable->addMaterial(material);
            root.addChild(drawable);
        }
    }

    Picture draw(const std::string& text, float size) {
        // The label and its atlas live on between calls, so a second text meets the glyphs of the
        // first. The group is new each time, so no earlier drawable remains.
        label->setText({text}, typeface, size);
        label->buildGeometry();
        Group root;
        addDrawables(root);
        window.render->draw(root, cameras);
        return readPixels(width, height);
    }

    testing::AssertionResult drawsAsFreeType(const std::string& text, float size) {
        // The font's top is measured from the baseline and negative upwards, so its negation is
        // the distance from the label's top edge to the first baseline.
        const int baseline = -atlas->getFontMetrics(typeface, size).top;
        return samePicture(
            setWithFreeType(getFontPath("Sans"), {text.begin(), text.end()}, size, baseline, white),
            draw(text, size), 2);
    }

    // Members are destroyed in reverse: the library outlives the window, and the atlas outlives
    // the label that is built on it.
    const RecordingLibrary library;
    RenderWindow window{width, height};
    ProgramPropertyManager programs;
    std::vector<SmartPtr<Camera>> cameras;
    const SmartPtr<Typeface> typeface = makeTypeface();
    std::unique_ptr<GlyphAtlasCache> atlas;
    // Optional because it needs the atlas, which is made only in the constructor's body.
    std::optional<TextLabel> label;
};

// The alpha of a glyph's bitmap.
Picture drawGlyph(const ShapedRun& run, std::size_t index, float size, int16_t padding) {
    GlyphRendererAndroid renderer;
    GlyphMetrics metrics;
    renderer.getGlyphMetrics(run.glyphs[index], run.typeface, metrics, size);
    Picture picture(metrics.getBoundsWidth() + 2 * padding, metrics.getBoundsHeight() + 2 * padding);
    GraphicBufferRawMemory bitmap(picture.width, picture.height, Image::ColorConfig::Grayscale,
                                  Image::ColorConfig::Byte);
    // Starts from garbage rather than zeros, so that a renderer which leaves pixels unwritten
    // shows up as alpha in the padding.
    auto* const pixels = static_cast<uint8_t*>(std::memset(bitmap.lock(), 0xAB, bitmap.getSize()));
    // Drawing before beginDrawing has to be refused.
    EXPECT_FALSE(renderer.drawGlyph(run.glyphs[index], metrics, {padding, padding}, &bitmap));
    renderer.beginDrawing(run.typeface, picture.width, picture.height, size);
    EXPECT_TRUE(renderer.drawGlyph(run.glyphs[index], metrics, {padding, padding}, &bitmap));
    // One byte per pixel goes to the alpha channel. The shared index relies on rows without gaps
    // between them.
    for (std::size_t i = 0; i < bitmap.getSize(); ++i)
        picture.rgba[4 * i + 3] = pixels[i];
    return picture;
}

// The right and bottom edges are exclusive.
int sumAlpha(const Picture& picture, int left, int top, int right, int bottom) {
    int sum = 0;
    for (int y = top; y < bottom; ++y) {
        for (int x = left; x < right; ++x)
            sum += picture.at(x, y)[3];
    }
    return sum;
}

std::vector<ShapedRun> shape(const std::string& text, uint32_t style) {
    std::vector<ShapedRun> runs;
    // The size matters little to the callers: they take glyph ids and typefaces from the runs and
    // draw at sizes of their own.
    TextShaperAndroid().shape(text, makeTypeface(style), runs, 32);
    return runs;
}

} // namespace

TEST_F(TextPixels, equalFreeTypesBitmapsAlsoAfterTheChunkHasChanged) {
    EXPECT_EQ(atlas->getFontMetrics(typeface, 32), (GlyphFontMetrics{-39, 15, -30, 8, 0, 37}));
    EXPECT_TRUE(drawsAsFreeType("Hamburg, quay 7", 32));
    // Brings new letters into an atlas that has already been drawn from, so the texture must
    // follow.
    EXPECT_TRUE(drawsAsFreeType("Humble judge & Wax 70%", 32));
    EXPECT_TRUE(drawsAsFreeType("Half a size between (two)", 17.5F));
}

TEST_F(TextPixels, emojiKeepTheirColoursOnAColouredGround) {
    // The colour is written as ARGB: 0x33, 0xFF and 0x99 are the 51, 255 and 153 of the ground
    // below. On such a ground, a wrong premultiplication or swapped channels would show.
    cameras[0]->setClearColor(Image::Color(0xFF33FF99));
    const Pixel ground{51, 255, 153, 255};
    const int baseline = -atlas->getFontMetrics(typeface, 109).top;
    const Picture expected = setWithFreeType("/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf",
                                             U"\U0001F680", 109, baseline, ground);
    EXPECT_TRUE(samePicture(expected, draw("\U0001F680", 109), 2));

    // Made smaller, a picture without dark colours gets no dark edge.
    cameras[0]->setClearColor(Image::Color::white);
    // The ground is white, so the minimum comes from the picture. Scaling only averages its
    // pixels; a red below that of the full-size picture means that black from transparent pixels
    // has been mixed in.
    const auto findDarkestRed = [](const Picture& picture) {
        uint8_t darkest = 255;
        for (std::size_t i = 0; i < picture.rgba.size(); i += 4)
            darkest = std::min(darkest, picture.rgba[i]);
        return darkest;
    };
    const Picture small = draw("\U0001F7E1", 23);
    // A blank window would pass the comparison below, so first make sure that something was drawn.
    EXPECT_NE(small, Picture(width, height, white));
    const uint8_t darkest = findDarkestRed(draw("\U0001F7E1", 109));
    EXPECT_GE(findDarkestRed(small), darkest);
    // Clip space is 2 wide, so a pixel is 2 / width and this shift is half of one. Sampling then
    // falls between texels, where neighbours mix.
    cameras[0]->setProjection(Math::translation({-1 + 1.0F / width, 1, 0}) * Math::scaling({2, -2, 1}));
    EXPECT_GE(findDarkestRed(draw("\U0001F7E1", 23)), darkest) << "half a pixel further";
}

TEST_F(TextPixels, knownGlyphsCostNothingAndANewOneUploadsItsRectangle) {
    draw("one text", 32);
    // Begins after the first text, whose uploads don't count.
    platform::GlCallCapture capture;
    const auto takeUploads = [&] {
        std::vector<double> areas;
        for (const platform::GlCall& call : capture.take()) {
            // Width and height are arguments 3 and 4 here, but 4 and 5 for glTexSubImage2D, which
            // has two offsets before them.
            if (call.is("glTexImage2D"))
                areas.push_back(call.arguments[3].number * call.arguments[4].number);
            if (call.is("glTexSubImage2D"))
                areas.push_back(call.arguments[4].number * call.arguments[5].number);
        }
        return areas;
    };
    {
        // The letters of "next note" all occur in "one text", so Skia must not be asked to draw.
        // The scope ends before the next text, whose "s" does need drawing.
        const ReplacedOperation noDrawing(
            &Skia::SkiaInterface::canvasDrawText,
            [](void*, const void*, std::size_t, float, float, void*) { ADD_FAILURE(); });
        draw("next note", 32);
    }
    EXPECT_EQ(takeUploads(), std::vector<double>());
    draw("next notes", 32);
    const std::vector<double> areas = takeUploads();
    ASSERT_EQ(areas.size(), 1U);
    // The new "s" may upload less than a square of the font's size, which rules out sending the
    // whole chunk again.
    EXPECT_LT(areas[0], 32 * 32);
}

TEST_F(TextPixels, badTextsAndSizesHarmNoLaterText) {
    const Picture blank(width, height, white);
    // Sizes that can't show anything draw nothing and don't throw.
    for (const float size : {0.0F, -5.0F, NAN})
        EXPECT_EQ(draw("Hi \U0001F680", size), blank) << size;
    for (const float size : {1e9F, INFINITY}) {
        EXPECT_EQ(System::refusalOf([&] { draw("Hi \U0001F680", size); }),
                  "GlyphAtlasCacheDefault: Can not create chunk. The size of glyph too large");
        // The exception left draw() early, so the geometry is built here: the refused text must
        // leave nothing in the label.
        label->buildGeometry();
        EXPECT_TRUE(label->geometries.empty());
    }
    // This malformed text still has to put something on the screen, unlike the next one.
    EXPECT_NE(draw("\xED\xA0\xBD", 32), blank);

    GlyphParagraph runs;
    // The byte 0xFF can't occur in UTF-8. The text is refused as a whole, so not even the runs of
    // "Hi" may remain.
    EXPECT_ANY_THROW(atlas->addText("Hi\xFF", typeface, 0, runs, 32));
    EXPECT_TRUE(runs.empty());
    EXPECT_TRUE(drawsAsFreeType("Hi there", 32));
}

TEST(GlyphBitmaps, noStyleTouchesThePadding) {
    for (uint32_t style = 0; style < 4; ++style) {
        for (const ShapedRun& run : shape("fjWQg_@(\u00C5\u05DC\u0645\u0915\u4E2D\U0001F680", style)) {
            for (std::size_t i = 0; i < run.glyphs.size(); ++i) {
                for (const float size : {9.3F, 32.0F, 131.7F}) {
                    // The padding of 3 matches the border that the next line leaves out.
                    const Picture glyph = drawGlyph(run, i, size, 3);
                    const int inside = sumAlpha(glyph, 3, 3, glyph.width - 3, glyph.height - 3);
                    // Without ink the equality below would hold for an empty bitmap too.
                    EXPECT_GT(inside, 0);
                    // Alpha is never negative, so equal sums mean that each padding pixel is 0.
                    EXPECT_EQ(sumAlpha(glyph, 0, 0, glyph.width, glyph.height), inside)
                        << run.characters[i] << " in style " << style << " at " << size;
                }
            }
        }
    }
}

TEST(GlyphBitmaps, missingStylesAreMadeUp) {
    const auto getInk = [](uint32_t style) {
        const Picture glyph = drawGlyph(shape("\u4E2D", style).at(0), 0, 48, 1);
        return sumAlpha(glyph, 0, 0, glyph.width, glyph.height);
    };
    // Bold must have over a quarter more ink; multiplying before dividing keeps the integer
    // precision, so 1000 asks for more than 1250.
    EXPECT_GT(getInk(Typeface::Bold), getInk(Typeface::Normal) * 5 / 4);

    const Picture bar = drawGlyph(shape("l", Typeface::Italic).at(0), 0, 48, 1);
    // A bar that leans to the right leaves the upper left corner empty and has its foot in the
    // lower left. The 6 rows include one of padding.
    EXPECT_EQ(sumAlpha(bar, 0, 0, bar.width / 2, 6), 0);
    EXPECT_GT(sumAlpha(bar, 0, bar.height - 6, bar.width / 2, bar.height), 0);
}

} // namespace Mirath::UIEngine
