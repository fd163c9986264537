#pragma once

// Cuts the inside of a group of contours into cells. Horizontal lines through the ends of all segments cut it
// into slabs, and in a slab the segments pair up from left to right. No segment may turn in y. Plain values;
// they name segments by their index in the group.

#include "ui/geometry/glyphs/glyph_contours.h"

#include <cstddef>
#include <span>
#include <vector>

namespace Mirath::UIEngine {

using SegmentGroup = std::span<const ContourSegment>;

// One end of a segment.
struct ScanEvent {
    float y = 0;
    std::size_t segment = 0;
    bool isStart = false;
};

// Ends at nearly the same height, from the lowest on, which gives the level its y.
using ScanLevel = std::vector<ScanEvent>;

struct ScanCrossing {
    float x = 0;
    std::size_t segment = 0;
    float parameter = 0;
};

using ScanRow = std::vector<ScanCrossing>;

struct SlabCell {
    // A piece of a segment, by its parameters at the two levels.
    struct Side {
        std::size_t segment = 0;
        float lower = 0;
        float upper = 0;
    };

    Side left;
    Side right;
};

// From the bottom upwards.
[[nodiscard]] std::vector<ScanLevel> collectScanLevels(SegmentGroup segments);
// A row for each level that has crossings. `bounds` says how far the lines must reach.
[[nodiscard]] std::vector<ScanRow> intersectScanLevels(SegmentGroup segments,
                                                       const std::vector<ScanLevel>& levels,
                                                       const Morphing::ControlBounds<2>& bounds);
// From left to right; segments that leave the same point are ordered by where they go.
void sortRows(SegmentGroup segments, std::vector<ScanRow>& rows);
// Slab after slab.
[[nodiscard]] std::vector<SlabCell> buildSlabCells(const std::vector<ScanRow>& rows);

} // namespace Mirath::UIEngine
