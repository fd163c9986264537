#pragma once

// The glyph renderer for the platform's fonts, which measures and draws through Skia. Its one paint is set up
// anew by every operation that is given a typeface, which must be a TypefaceAndroid. Part of the platform's
// glyph renderer; one thread at a time.

#include "ui/text/bridges/skia_handles.h"
#include "ui/text/glyphs/glyph_renderer.h"

#include <optional>

namespace Mirath::UIEngine {

class Drawer : public GlyphRenderer {
public:
    [[nodiscard]] GlyphFontMetrics getFontMetrics(const System::SmartPtr<Typeface>& typeface,
                                                  float fontSize) override;
    void getGlyphMetrics(uint16_t glyphId, const System::SmartPtr<Typeface>& typeface, GlyphMetrics& out,
                         float fontSize) override;
    void getGlyphMetrics(const std::vector<uint16_t>& glyphIds, const System::SmartPtr<Typeface>& typeface,
                         std::vector<GlyphMetrics>& out, float fontSize) override;
    void beginDrawing(const System::SmartPtr<Typeface>& typeface, uint16_t maxWidth, uint16_t maxHeight,
                      float fontSize) override;
    bool drawGlyph(uint16_t glyphId, const GlyphMetrics& metrics, GlyphPadding padding,
                   GraphicBuffer* bitmap) override;
    void endDrawing() override {}

private:
    void preparePaint(const Typeface& typeface, float fontSize);
    [[nodiscard]] GlyphFontMetrics measureFont() const;
    [[nodiscard]] GlyphMetrics measureGlyph(uint16_t glyphId, const GlyphFontMetrics& font);

    std::optional<Skia::SkiaPaint> paint; // made when first needed
};

} // namespace Mirath::UIEngine
