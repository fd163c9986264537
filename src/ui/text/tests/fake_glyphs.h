/*
 * Gives tests an atlas whose shaping and drawing can be worked out by hand. The fixture registers
 * factories for both fakes before it makes the atlas; add() then sends a text through the atlas
 * and hands back the resulting runs. The shaper puts its runs in visual order, and the renderer
 * supplies metrics and fills solid rectangles into the bitmaps it is given. Three special
 * characters make the renderer overhang, refuse to draw or throw while measuring. Successful draws
 * are counted in a static, which the fixture resets for each test.
 */
#pragma once

// An atlas cache over a shaper and a renderer without fonts. Each byte of a text is a glyph, and capital
// letters run from right to left. A glyph is a square of ink, as large as the font's size, on the baseline.

#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "testing/engine/text_label.h"
#include "ui/text/glyphs/glyph_renderer.h"
#include "ui/text/shaping/text_shaper.h"

#include <cstring>
#include <gtest/gtest.h>

namespace Mirath::UIEngine {

using System::SmartPtr;

struct FakeTypeface : Typeface {
    FakeTypeface(uint32_t id, bool isColor) : id(id) { set("", Normal, isColor); }
    uint32_t getId() const override { return id; }

    const uint32_t id;
};

struct FakeShaper : TextShaper {
    // The first letter decides the direction of the whole.
    static bool isRightToLeft(const std::string& text) { return !text.empty() && std::isupper(text[0]) != 0; }

    void shape(const std::string& text, const SmartPtr<Typeface>& typeface, std::vector<ShapedRun>& out,
               float) override {
        out.clear();
        for (uint32_t i = 0; i < text.size(); ++i)
            out.push_back(
                {typeface, {uint16_t(text[i])}, {uint32_t(text[i])}, {i}, std::isupper(text[i]) != 0});
        // Stretches that run against the text's direction are reversed first, then the whole if it
        // is right-to-left, which leaves the runs in visual order. "abCD" becomes "abDC"; "ABcd"
        // becomes "ABdc" and then "cdBA".
        const auto against = [&](const ShapedRun& run) { return run.rightToLeft != isRightToLeft(text); };
        for (auto begin = out.begin(); begin != out.end();) {
            begin = std::find_if(begin, out.end(), against);
            const auto end = std::find_if_not(begin, out.end(), against);
            std::reverse(begin, end);
            begin = end;
        }
        if (isRightToLeft(text))
            std::ranges::reverse(out);
    }
};

struct FakeRenderer : GlyphRenderer {
    static constexpr char overhanging = 'j'; // begins 2 pixels left of the pen
    static constexpr char undrawn = '?';
    static constexpr char unmeasurable = '!';
    static inline int drawnCount = 0;

    // The size is ignored, so these stay the same while the glyphs grow.
    GlyphFontMetrics getFontMetrics(const SmartPtr<Typeface>&, float) override {
        return {-20, 5, -12, 3, 0, 30};
    }
    void getGlyphMetrics(uint16_t id, const SmartPtr<Typeface>&, GlyphMetrics& out, float size) override {
        if (id == unmeasurable)
            throw std::bad_alloc();
        const int16_t left = id == overhanging ? -2 : 0;
        // At size 10 a glyph is 10 wide and advances 15, so neighbours stand 5 pixels apart. A
        // space gets an advance but no ink bounds.
        out = {.advance = int16_t(size + 5)};
        if (id != ' ')
            out = {
                .advance = out.advance, .left = left, .top = int16_t(-size), .right = int16_t(left + size)};
    }
    void getGlyphMetrics(const std::vector<uint16_t>& ids, const SmartPtr<Typeface>& typeface,
                         std::vector<GlyphMetrics>& out, float size) override {
        // The caller must have sized out beforehand, as at() throws for a missing element. If a
        // glyph can't be measured, the metrics before it are already written.
        for (std::size_t i = 0; i < ids.size(); ++i)
            getGlyphMetrics(ids[i], typeface, out.at(i), size);
    }
    void beginDrawing(const SmartPtr<Typeface>&, uint16_t, uint16_t, float) override {}
    bool drawGlyph(uint16_t id, const GlyphMetrics& metrics, GlyphPadding padding,
                   GraphicBuffer* bitmap) override {
        if (bitmap == nullptr || id == undrawn)
            return false;
        // Bytes per pixel, so that one loop serves grey and colour bitmaps: a row of 256 bytes and
        // 64 pixels gives 4.
        const uint64_t pixelSize = bitmap->getRowSize() / bitmap->getWidth();
        uint8_t* row = static_cast<uint8_t*>(bitmap->lock()) + padding.y * bitmap->getRowSize();
        for (int y = 0; y < metrics.getBoundsHeight(); ++y, row += bitmap->getRowSize())
            std::memset(row + padding.x * pixelSize, 255, metrics.getBoundsWidth() * pixelSize);
        ++drawnCount;
        return true;
    }
    void endDrawing() override {}
};

class FakeGlyphsTest : public testing::Test {
protected:
    template <typename Factory, typename Product>
    static void registerFake() {
        struct Fake : Factory {
            Product* create() override { return new Product; }
        };
        VIEngineManager::setFactory(SmartPtr<Factory>(new Fake));
    }

    FakeGlyphsTest() {
        zel_testing::registerTextServices();
        registerFake<TextShaperFactory, FakeShaper>();
        registerFake<GlyphRendererFactory, FakeRenderer>();
        FakeRenderer::drawnCount = 0;
        atlas = zel_testing::makeGlyphAtlas(64, 200);
    }

    GlyphParagraph add(const std::string& text, float size = 10, uint16_t shadowCode = 0) {
        GlyphParagraph runs;
        atlas->addText(text, plain, shadowCode, runs, size);
        return runs;
    }

    const SmartPtr<Typeface> plain{new FakeTypeface(0x10000, false)};
    const SmartPtr<Typeface> colored{new FakeTypeface(0x20000, true)};
    std::unique_ptr<GlyphAtlasCache> atlas;
};

} // namespace Mirath::UIEngine
