/*
 * Forwards each call to one of two drawers. Measuring picks the drawer anew from the typeface,
 * while drawing has none to go by and uses the drawer that beginDrawing remembered until
 * endDrawing forgets it. Measuring therefore leaves the choice for an open pass alone.
 */
#include "ui/text/glyphs/glyph_renderer_android.h"

#include "ui/text/typefaces/pua_typeface_android.h"

#include <string_view>
#include <utility>

namespace Mirath::UIEngine {

using System::SmartPtr;

// Compares the text of the class names, not their addresses. Whatever is not a private-use
// typeface goes to the font drawer, which accepts TypefaceAndroid alone.
GlyphRenderer& GlyphRendererAndroid::choose(const Typeface& typeface) {
    if (std::string_view(typeface.getClassName()) == PUATypefaceAndroid::className)
        return puaDrawer;
    return drawer;
}

GlyphFontMetrics GlyphRendererAndroid::getFontMetrics(const SmartPtr<Typeface>& typeface, float fontSize) {
    return choose(*typeface).getFontMetrics(typeface, fontSize);
}

void GlyphRendererAndroid::getGlyphMetrics(uint16_t glyphId, const SmartPtr<Typeface>& typeface,
                                           GlyphMetrics& out, float fontSize) {
    choose(*typeface).getGlyphMetrics(glyphId, typeface, out, fontSize);
}

void GlyphRendererAndroid::getGlyphMetrics(const std::vector<uint16_t>& glyphIds,
                                           const SmartPtr<Typeface>& typeface, std::vector<GlyphMetrics>& out,
                                           float fontSize) {
    choose(*typeface).getGlyphMetrics(glyphIds, typeface, out, fontSize);
}

void GlyphRendererAndroid::beginDrawing(const SmartPtr<Typeface>& typeface, uint16_t maxWidth,
                                        uint16_t maxHeight, float fontSize) {
    // Closes a pass that is still open, so that its drawer is told before it is replaced.
    endDrawing();
    current = &choose(*typeface);
    current->beginDrawing(typeface, maxWidth, maxHeight, fontSize);
}

bool GlyphRendererAndroid::drawGlyph(uint16_t glyphId, const GlyphMetrics& metrics, GlyphPadding padding,
                                     GraphicBuffer* bitmap) {
    return current != nullptr && current->drawGlyph(glyphId, metrics, padding, bitmap);
}

void GlyphRendererAndroid::endDrawing() {
    // Cleared before the call, so ending a pass twice does nothing the second time.
    if (current != nullptr)
        std::exchange(current, nullptr)->endDrawing();
}

} // namespace Mirath::UIEngine
