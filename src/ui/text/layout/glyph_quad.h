#pragma once

// A glyph at its place in a layer: what the layout leaves behind and geometry is made of. Plain values,
// without a pointer into the atlas cache.

#include "core/math/rectangle.h"

#include <cstdint>
#include <map>
#include <vector>

namespace Mirath::UIEngine {

struct GlyphQuad {
    static constexpr uint64_t neverSelected = UINT64_MAX; // shadows and the ellipsis

    Math::Rectangle pixels;
    Math::Rectangle textureCoords;
    uint64_t selectionValue = neverSelected;
};

using GlyphQuadsByChunk = std::map<uint32_t, std::vector<GlyphQuad>>;

} // namespace Mirath::UIEngine
