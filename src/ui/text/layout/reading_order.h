#pragma once

// The step between `GlyphAtlasCache::addText`, which gives glyphs from left to right, and
// `TextArranger::setText`, which wraps lines and so needs them as they are read. Any thread may call.

#include "ui/text/atlas/glyph_run.h"

#include <span>
#include <string>

namespace Mirath::UIEngine {

// Reorders, once, the runs that were made of `lines`. The text is right-to-left when the first strong letter
// of any line is; every paragraph with runs then begins with an empty one that tells this direction. The
// paragraphs keep their keys, so `releaseRuns` still takes them.
void orderForArranger(std::span<const std::string> lines, std::span<GlyphParagraph> paragraphs);

} // namespace Mirath::UIEngine
