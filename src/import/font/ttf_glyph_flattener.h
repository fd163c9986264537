#pragma once

// Resolves composite glyphs, whose components may be composite again.

#include "import/font/ttf_font.h"

namespace Mirath::Image {

// The simple glyphs that draw the glyph, moved to their places, each with the whole glyph's bounds. Empty for
// a glyph without contours. A component that leads back to itself is left out.
[[nodiscard]] std::vector<TtfGlyph> flattenTtfGlyph(const TtfFont& font, uint32_t index);

} // namespace Mirath::Image
