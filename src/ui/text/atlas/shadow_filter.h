#pragma once

// Turns the coverage of a glyph into its shadow: thickened, then blurred. It keeps its memory from glyph to
// glyph, and so stays on one thread.

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Mirath::UIEngine {

class ShadowFilter {
public:
    // A row or a column of a bitmap.
    struct Line {
        uint8_t* first;
        std::ptrdiff_t step;
        int32_t length;

        uint8_t& operator[](int32_t index) const { return first[index * step]; }
    };

    explicit ShadowFilter(uint16_t shadowCode);

    // In place, over packed rows of one byte for each pixel.
    void apply(uint8_t* pixels, int32_t width, int32_t height);

    // One pass each, between two lines of the same length.
    void dilate(const Line& source, const Line& target) const;
    void blur(const Line& source, const Line& target) const;

private:
    using Pass = void (ShadowFilter::*)(const Line&, const Line&) const;
    void applyToRowsAndColumns(Pass pass, uint8_t* pixels, int32_t width, int32_t height);

    const int32_t spread;
    const int32_t blurRadius;
    const std::vector<float> kernel;
    std::vector<uint8_t> scratch;
};

} // namespace Mirath::UIEngine
