#pragma once

// A text as lines of glyphs that are ready for a TextArranger. It holds uses of the glyphs in an atlas, which
// its owner gives back with `release`; it is used as the atlas is, under the model lock.

#include "ui/base/fwd.h"
#include "ui/text/atlas/glyph_atlas_cache.h"

#include <string>
#include <vector>

namespace Mirath::UIEngine {

class ShapedText {
public:
    ShapedText() = default;
    // Lines end at CR LF, CR and LF; a tab is four spaces. When it throws, it has taken no glyph.
    ShapedText(GlyphAtlasCache& atlas, const std::string& text, const SmartPtr<Typeface>& typeface,
               uint16_t effectKey, float size);
    ShapedText(ShapedText&&) = default;
    ShapedText& operator=(ShapedText&&) = default;

    // Leaves no lines.
    void release(GlyphAtlasCache& atlas);

    // Cluster values count the UTF-16 units of the whole text, with its tabs and breaks.
    [[nodiscard]] const std::vector<GlyphParagraph>& getGlyphLines() const { return glyphLines; }
    // 0 when there is none.
    [[nodiscard]] uint64_t getEllipsisGlyph() const;

private:
    std::vector<GlyphParagraph> glyphLines;
    GlyphParagraph ellipsis;
    uint16_t effectKey = 0;
};

} // namespace Mirath::UIEngine
