/*
 * Turns runs from visual into reading order in two steps: glyphs are reversed inside right-to-left
 * runs, then the runs themselves if the whole text is right-to-left.
 */
#include "ui/text/layout/reading_order.h"

#include "ui/text/shaping/bidi_runs.h"
#include "ui/text/shaping/modified_utf8.h"

#include <algorithm>

namespace Mirath::UIEngine {

void orderForArranger(std::span<const std::string> lines, std::span<GlyphParagraph> paragraphs) {
    const bool rightToLeft = std::ranges::any_of(
        lines, [](const std::string& line) { return isRightToLeft(decodeModifiedUtf8(line)); });
    for (GlyphParagraph& runs : paragraphs) {
        if (runs.empty())
            continue;
        // Not sorted by cluster value: a letter and its marks have the same.
        for (GlyphRun& run : runs) {
            if (!run.rightToLeft)
                continue;
            // Keys and cluster values are reversed alike, so that they still match by index.
            std::ranges::reverse(run.keys);
            std::ranges::reverse(run.clusterValues);
        }
        if (rightToLeft)
            std::ranges::reverse(runs);
        // Inserted after the reversal, which would otherwise move it to the end.
        runs.insert(runs.begin(), GlyphRun{{}, {}, rightToLeft});
    }
}

} // namespace Mirath::UIEngine
