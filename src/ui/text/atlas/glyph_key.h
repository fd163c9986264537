#pragma once

// What names a glyph in the atlas cache: its id in the typeface in bits 0 to 15, the shadow code in bits 16
// to 31 (0 for the plain glyph), and above them a hash of typeface and size.

#include <algorithm>
#include <bit>
#include <cstdint>
#include <initializer_list>

namespace Mirath::UIEngine {

// Jenkins' one-at-a-time hash.
[[nodiscard]] constexpr uint32_t getFontHash(uint32_t typefaceId, float fontSize) {
    uint32_t hash = 0;
    for (const uint32_t word : {typefaceId, std::bit_cast<uint32_t>(fontSize)}) {
        for (int shift = 0; shift < 32; shift += 8) {
            hash += word >> shift & 0xFF;
            hash += hash << 10;
            hash ^= hash >> 6;
        }
    }
    hash += hash << 3;
    hash ^= hash >> 11;
    return hash + (hash << 15);
}

[[nodiscard]] constexpr uint64_t makeGlyphKey(uint32_t fontHash, uint16_t glyphId) {
    return uint64_t(fontHash) << 32 | glyphId;
}

[[nodiscard]] constexpr uint64_t makeShadowKey(uint64_t key, uint16_t shadowCode) {
    return key | uint64_t(shadowCode) << 16;
}

// How far a shadow reaches beyond its glyph, in pixels.
[[nodiscard]] constexpr int32_t getShadowRadius(uint16_t shadowCode) {
    return shadowCode & 0x3FF;
}

// The part of the radius by which the glyph is thickened; the rest is blur.
[[nodiscard]] constexpr int32_t getShadowSpread(uint16_t shadowCode) {
    return getShadowRadius(shadowCode) * std::min(shadowCode >> 10, 50) / 50;
}

} // namespace Mirath::UIEngine
