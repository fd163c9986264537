#pragma once

// The platform's glyph renderer: hands each call to the drawer for fonts or to that for private-use emoji,
// whichever the typeface needs. An atlas cache owns it; one thread at a time.

#include "ui/text/glyphs/drawer.h"
#include "ui/text/glyphs/pua_drawer.h"

namespace Mirath::UIEngine {

class GlyphRendererAndroid : public GlyphRenderer {
public:
    ~GlyphRendererAndroid() override { GlyphRendererAndroid::endDrawing(); }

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
    void endDrawing() override;

private:
    [[nodiscard]] GlyphRenderer& choose(const Typeface& typeface);

    GlyphRenderer* current = nullptr; // of the open pass
    Drawer drawer;
    PUADrawer puaDrawer;
};

} // namespace Mirath::UIEngine
