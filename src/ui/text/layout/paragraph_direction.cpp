/*
 * Puts an empty marker run in front of each paragraph that has runs; there must be a line for each
 * paragraph, and paragraphs without runs stay empty.
 */
#include "ui/text/layout/paragraph_direction.h"

#include "ui/text/shaping/bidi_runs.h"
#include "ui/text/shaping/modified_utf8.h"

namespace Mirath::UIEngine {

void markDirections(std::span<const std::string> lines, std::span<GlyphParagraph> paragraphs) {
    for (std::size_t i = 0; i < paragraphs.size(); ++i) {
        GlyphParagraph& runs = paragraphs[i];
        if (!runs.empty())
            runs.insert(runs.begin(), GlyphRun{{}, {}, isRightToLeft(decodeModifiedUtf8(lines[i]))});
    }
}

} // namespace Mirath::UIEngine
