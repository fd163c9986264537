#pragma once

// The step between `GlyphAtlasCache::addText`, which gives glyphs from left to right, and
// `TextArranger::setText`, which wraps lines and so needs to know where reading begins. Any thread may call.

#include "ui/text/atlas/glyph_run.h"

#include <span>
#include <string>

namespace Mirath::UIEngine {

// Begins each paragraph that has runs with an empty one, which has the paragraph's own direction: that of the
// first strong letter of its line. The paragraphs keep their keys, so `releaseRuns` still takes them.
void markDirections(std::span<const std::string> lines, std::span<GlyphParagraph> paragraphs);

[[nodiscard]] inline bool isRightToLeft(const GlyphParagraph& marked) {
    return !marked.empty() && marked.front().rightToLeft;
}

} // namespace Mirath::UIEngine
