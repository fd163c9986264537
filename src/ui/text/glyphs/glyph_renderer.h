#pragma once

// Measures the glyphs of a typeface and draws them into the caller's bitmaps. An atlas cache owns one, and
// one thread at a time uses it.

#include "core/system/non_copyable.h"
#include "core/system/smart_ptr.h"
#include "scene_model/fwd.h"
#include "ui/text/glyphs/glyph_metrics.h"
#include "ui/text/typefaces/typeface.h"

#include <cstddef>
#include <vector>

namespace Mirath::UIEngine {

// The transparent pixels on each side of a glyph's bounds in its bitmap.
struct GlyphPadding {
    int16_t x = 0;
    int16_t y = 0;
};

class GlyphRenderer : private System::NonCopyable {
public:
    using GraphicBuffer = EngineModel::GraphicBuffer;

    virtual ~GlyphRenderer() = default;

    [[nodiscard]] virtual GlyphFontMetrics getFontMetrics(const System::SmartPtr<Typeface>& typeface,
                                                          float fontSize) = 0;
    virtual void getGlyphMetrics(uint16_t glyphId, const System::SmartPtr<Typeface>& typeface,
                                 GlyphMetrics& out, float fontSize) = 0;
    // Leaves one record for each glyph.
    virtual void getGlyphMetrics(const std::vector<uint16_t>& glyphIds,
                                 const System::SmartPtr<Typeface>& typeface, std::vector<GlyphMetrics>& out,
                                 float fontSize) = 0;

    // Glyphs are drawn in a pass for one typeface and size, into bitmaps no larger than this.
    virtual void beginDrawing(const System::SmartPtr<Typeface>& typeface, uint16_t maxWidth,
                              uint16_t maxHeight, float fontSize) = 0;
    // The bitmap has the padded size of the bounds and packed rows, Grayscale or RGBA. Tells whether it drew:
    // a blank glyph and a null bitmap are skipped.
    virtual bool drawGlyph(uint16_t glyphId, const GlyphMetrics& metrics, GlyphPadding padding,
                           GraphicBuffer* bitmap) = 0;
    virtual void drawGlyphs(const std::vector<uint16_t>& glyphIds, const std::vector<GlyphMetrics>& metrics,
                            GlyphPadding padding, const std::vector<GraphicBuffer*>& bitmaps) {
        for (std::size_t i = 0; i < glyphIds.size(); ++i)
            drawGlyph(glyphIds[i], metrics.at(i), padding, bitmaps.at(i));
    }
    virtual void endDrawing() = 0;
};

} // namespace Mirath::UIEngine
