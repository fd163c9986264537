#pragma once

// Glyphs of one direction, as the atlas cache gives them out and the arranger takes them. A plain value.

#include <cstdint>
#include <vector>

namespace Mirath::UIEngine {

struct GlyphRun {
    std::vector<uint64_t> keys;          // of the plain glyphs
    std::vector<uint32_t> clusterValues; // for each key, where its characters begin, in UTF-16 units
    bool rightToLeft = false;

    bool operator==(const GlyphRun&) const = default;
};

// The runs of the text between two line breaks.
using GlyphParagraph = std::vector<GlyphRun>;

} // namespace Mirath::UIEngine
