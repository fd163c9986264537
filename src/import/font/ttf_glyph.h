#pragma once

// One glyph of a TrueType font, as the font file describes it: coordinates in font units, nothing hinted or
// scaled. A simple glyph has contours of its own, a composite one places other glyphs of the font. Its font
// owns it; any thread may read it.

#include <cstdint>
#include <vector>

namespace Mirath::Image {

// Of a point of a simple glyph.
struct TtfPointFlags {
    enum Flag : uint8_t {
        ON_CURVE_POINT = 1 << 0,
        X_SHORT_VECTOR = 1 << 1,
        Y_SHORT_VECTOR = 1 << 2,
        REPEAT_FLAG = 1 << 3,
        X_IS_SAME_OR_POSITIVE_X_SHORT_VECTOR = 1 << 4,
        Y_IS_SAME_OR_POSITIVE_Y_SHORT_VECTOR = 1 << 5,
    };
    static constexpr uint8_t known = 0x3F;

    [[nodiscard]] bool has(Flag flag) const { return bits & flag; }

    uint8_t bits = 0;
};

// Of a component of a composite glyph.
struct TtfComponentFlags {
    enum Flag : uint16_t {
        ARG_1_AND_2_ARE_WORDS = 1 << 0,
        ARGS_ARE_XY_VALUES = 1 << 1,
        ROUND_XY_TO_GRID = 1 << 2,
        WE_HAVE_A_SCALE = 1 << 3,
        MORE_COMPONENTS = 1 << 5,
        WE_HAVE_AN_X_AND_Y_SCALE = 1 << 6,
        WE_HAVE_A_TWO_BY_TWO = 1 << 7,
        WE_HAVE_INSTRUCTIONS = 1 << 8,
    };
    static constexpr uint16_t known = 0x1EF;

    [[nodiscard]] bool has(Flag flag) const { return bits & flag; }

    uint16_t bits = 0;
};

// x' = xScale x + scale10 y, y' = scale01 x + yScale y. Numbers of 2 bits before and 14 after the point.
struct TtfTransform {
    static constexpr int16_t one = 0x4000;

    int16_t xScale = one;
    int16_t scale01 = 0;
    int16_t scale10 = 0;
    int16_t yScale = one;

    bool operator==(const TtfTransform&) const = default;
};

struct TtfGlyph {
    int16_t numberOfContours = 0; // above 0: simple, below 0: composite, 0: empty
    int16_t xMin = 0;
    int16_t yMin = 0;
    int16_t xMax = 0;
    int16_t yMax = 0;
    std::vector<uint16_t> endPtsOfContours; // the last point of each contour
    uint16_t instructionLength = 0;
    std::vector<uint8_t> instructions; // of composite glyphs only
    std::vector<TtfPointFlags> flags;
    std::vector<TtfComponentFlags> componentFlags;
    // What the last component leaves in the record; each component's own transform stands below.
    uint16_t scale = 0;
    uint16_t xScale = 0;
    uint16_t yScale = 0;
    uint16_t scale01 = 0;
    uint16_t scale10 = 0;
    std::vector<uint16_t> componentGlyphs;
    // Of the points; for a composite glyph, the two arguments that place each component.
    std::vector<int16_t> xCoordinates;
    std::vector<int16_t> yCoordinates;
    std::vector<TtfTransform> componentTransforms;
};

} // namespace Mirath::Image
