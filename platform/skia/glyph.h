#pragma once

// Measures and draws single glyphs: outlines without hinting, and pictures scaled from their one size.
// Pixels, with y growing downwards from the baseline. Any thread may call, with a paint of its own.

#include "platform/skia/bitmap.h"
#include "platform/skia/typeface.h"

namespace platform::skia {

struct Paint {
    enum Encoding : uint32_t { CodePoints = 2, GlyphIds = 3 };

    Ref<Typeface> typeface; // null: the default one
    uint32_t color = 0xFF000000;
    float textSize = 12; // pixels per em
    float skewX = 0;     // negative leans right
    bool fakeBold = false;
    uint32_t encoding = GlyphIds;

    // Null only on a machine without the default font.
    [[nodiscard]] const Typeface* getTypeface() const;
};

struct Rect {
    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;

    [[nodiscard]] bool isEmpty() const { return left >= right || top >= bottom; }
};

struct FontMetrics {
    uint32_t flags = 0;
    float top = 0;
    float ascent = 0;
    float descent = 0;
    float bottom = 0;
    float leading = 0;
    float notMeasured[10]{}; // widths, the height of letters, the lines under and through them
};

[[nodiscard]] FontMetrics measureFont(const Paint& paint);
[[nodiscard]] float measureAdvance(const Paint& paint, uint16_t glyph);
// Whole pixels that hold all that `drawGlyph` paints; zeros for a blank glyph.
[[nodiscard]] Rect measureBounds(const Paint& paint, uint16_t glyph);
void drawGlyph(const Bitmap& bitmap, const Paint& paint, uint16_t glyph, float x, float y);

} // namespace platform::skia
