#pragma once

// Which columns and rows of a picture stretch, and where content goes inside it. A plain value.

#include <cstdint>
#include <vector>

namespace Mirath::Image {

struct NinePatchInfo {
    uint8_t valid = 0; // non-zero when recognised
    // More than 255 divisions wrap; the lists have them all.
    uint8_t xDivCount = 0;
    uint8_t yDivCount = 0;
    uint8_t colorCount = 0;
    // By turns the first column (row) that stretches and the first that does not, in pixels of the content.
    std::vector<int32_t> xDivs;
    std::vector<int32_t> yDivs;
    std::vector<uint32_t> colors;
    std::vector<uint32_t> auxiliaryValues;
    int32_t paddingLeft = 0;
    int32_t paddingRight = 0;
    int32_t paddingTop = 0;
    int32_t paddingBottom = 0;

    bool operator==(const NinePatchInfo&) const = default;
};

} // namespace Mirath::Image
