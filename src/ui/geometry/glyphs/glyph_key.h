#pragma once

// What names one glyph, and what names the morph from one glyph to another. Plain values.

#include "ui/geometry/glyphs/font_name_registry.h"

#include <compare>
#include <cstdint>
#include <string>
#include <utility>

namespace Mirath::UIEngine {

// How the contours of a glyph become patches. Labels know `Filled` and `Outlined`; unknown codes fill.
struct GlyphStyle {
    enum Code : uint32_t {
        SweptContours = 0, // a circle, seen from its edge, is swept along each contour
        Filled = 1,
        Extruded = 2,      // filled, with walls from each contour to a shifted copy
        SweptSegments = 3, // as `SweptContours`, for each segment by itself
        Outlined = 5,      // a line, 100 font units long, is swept along each contour
    };
};

// Which shapes of two glyphs turn into each other.
struct MorphVariant {
    enum Code : uint32_t {
        None = 0,             // a glyph at rest
        Regions = 1,          // their patches
        ThroughReference = 2, // their patches, by way of a shape near the letter o
        Outlines = 3,         // their contours, which are filled at each step
    };
};

class GlyphKey {
public:
    GlyphKey() = default;
    GlyphKey(uint32_t code, uint32_t referenceShape, int32_t fontId)
        : character(code), font(fontId), style(int32_t(referenceShape)) {}
    GlyphKey(uint32_t code, uint32_t referenceShape, const std::string& fontName)
        : GlyphKey(code, referenceShape, FontNameRegistry::getFontId(fontName)) {}

    [[nodiscard]] uint32_t code() const { return character; }
    [[nodiscard]] uint32_t referenceShape() const { return uint32_t(style); } // a GlyphStyle
    [[nodiscard]] int32_t fontId() const { return font; }

    auto operator<=>(const GlyphKey&) const = default;

private:
    uint32_t character = '?';
    int32_t font = -1; // none
    int32_t style = GlyphStyle::Outlined;
};

class GlyphPairKey {
public:
    GlyphPairKey(const GlyphKey& from, const GlyphKey& to, int32_t mode)
        : source(from), target(to), variant(mode) {}
    explicit GlyphPairKey(const GlyphKey& key) : source(key), target(key) {}

    [[nodiscard]] const GlyphKey& from() const { return source; }
    [[nodiscard]] const GlyphKey& to() const { return target; }
    [[nodiscard]] int32_t mode() const { return variant; } // a MorphVariant
    [[nodiscard]] bool isStatic() const { return source == target; }

    void collapseToFrom() { target = source; }
    void collapseToTo() { source = target; }
    void swapKeys() { std::swap(source, target); }
    void clearMode() { variant = MorphVariant::None; }

    auto operator<=>(const GlyphPairKey&) const = default;

private:
    GlyphKey source;
    GlyphKey target;
    int32_t variant = MorphVariant::None;
};

} // namespace Mirath::UIEngine
