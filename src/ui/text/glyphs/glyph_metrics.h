#pragma once

// The measures of a glyph and of a font at one size, in whole pixels. The origin is the pen on the baseline
// and y grows downwards, so what lies above the baseline is negative. Plain values.

#include <cstdint>
#include <cstdlib>

namespace Mirath::UIEngine {

struct GlyphMetrics {
    int16_t fontTop = 0;
    int16_t fontBottom = 0;
    int16_t ascent = 0;
    int16_t descent = 0;
    int16_t advance = 0;
    int16_t height = 0; // from ascent to descent
    // The bounds of the ink.
    int16_t left = 0;
    int16_t top = 0;
    int16_t right = 0;
    int16_t bottom = 0;

    [[nodiscard]] int32_t getBoundsWidth() const { return std::abs(right - left); }
    [[nodiscard]] int32_t getBoundsHeight() const { return std::abs(bottom - top); }
    [[nodiscard]] bool isBlank() const { return left == right || top == bottom; }

    bool operator==(const GlyphMetrics&) const = default;
};

struct GlyphFontMetrics {
    int16_t top = 0;
    int16_t bottom = 0;
    int16_t ascent = 0;
    int16_t descent = 0;
    int16_t leading = 0;
    int16_t lineSpacing = 0;

    bool operator==(const GlyphFontMetrics&) const = default;
};

} // namespace Mirath::UIEngine
