#pragma once

// The glyph renderer for private-use emoji: each is a square of the font's size, a fifth of it below the
// baseline. It draws nothing, so that such a glyph is a gap in the text. Part of the platform's glyph
// renderer; one thread at a time.

#include "ui/text/glyphs/glyph_renderer.h"

namespace Mirath::UIEngine {

class PUADrawer : public GlyphRenderer {
public:
    [[nodiscard]] GlyphFontMetrics getFontMetrics(const System::SmartPtr<Typeface>&, float) override {
        return {};
    }
    void getGlyphMetrics(uint16_t, const System::SmartPtr<Typeface>&, GlyphMetrics& out,
                         float fontSize) override {
        out = measureSquare(fontSize);
    }
    void getGlyphMetrics(const std::vector<uint16_t>& glyphIds, const System::SmartPtr<Typeface>&,
                         std::vector<GlyphMetrics>& out, float fontSize) override {
        out.assign(glyphIds.size(), measureSquare(fontSize));
    }
    void beginDrawing(const System::SmartPtr<Typeface>&, uint16_t, uint16_t, float) override {}
    bool drawGlyph(uint16_t, const GlyphMetrics&, GlyphPadding, GraphicBuffer*) override { return false; }
    void endDrawing() override {}

private:
    [[nodiscard]] static GlyphMetrics measureSquare(float fontSize);
};

} // namespace Mirath::UIEngine
