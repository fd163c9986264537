#pragma once

// Fills lines with glyphs: breaks between words, or inside one that is longer than a line, and cuts the text
// off where the lines run out. Lives for one layout, as its lines point into the atlas cache.

#include "ui/text/atlas/glyph_atlas_cache.h"
#include "ui/text/layout/glyph_quad.h"

#include <optional>
#include <span>

namespace Mirath::UIEngine {

struct LineElement {
    uint64_t key = 0;
    const GlyphAtlasCache::Glyph* glyph = nullptr;
    uint64_t clusterValue = GlyphQuad::neverSelected;
    int64_t place = 0; // among the glyphs of its paragraph, from left to right

    [[nodiscard]] int64_t getAdvance() const { return glyph->metrics.advance; }
    [[nodiscard]] bool isSpace() const { return glyph->isSpace(); }
};

struct TextLine {
    std::vector<LineElement> elements;
    int64_t width = 0;
};

class LineBreaker {
public:
    // There must be at least one line. A truncation key of 0 means no glyph.
    LineBreaker(const GlyphAtlasCache& atlas, int64_t maxWidth, uint64_t maxLinesCount,
                uint64_t truncationKey);

    // Takes paragraphs as TextArranger does, and gives each line from left to right, without spaces at its
    // ends.
    [[nodiscard]] std::vector<TextLine> breakLines(std::span<const GlyphParagraph> paragraphs);

private:
    // Each tells whether all has fitted.
    [[nodiscard]] bool addParagraph(const GlyphParagraph& runs);
    [[nodiscard]] bool addWord(std::span<const LineElement> word);

    [[nodiscard]] std::vector<LineElement> readGlyphs(const GlyphParagraph& runs) const;
    void addSpaces(std::span<const LineElement> spaces);
    void append(std::span<const LineElement> elements);
    void removeLastCharacter();
    // The first glyph of a line always does.
    [[nodiscard]] bool fits(int64_t width) const {
        return lines.back().elements.empty() || lines.back().width + width <= maxWidth;
    }
    [[nodiscard]] bool isLastLine() const { return lines.size() >= maxLinesCount; }

    const GlyphAtlasCache& atlas;
    const int64_t maxWidth;
    const uint64_t maxLinesCount;
    std::optional<LineElement> truncation; // at the place where the present paragraph ends
    std::vector<TextLine> lines;           // in reading order until all are filled
};

} // namespace Mirath::UIEngine
