/*
 * Turns contour segments into cells in four steps that must run in order. The ends of the segments
 * are gathered into levels, each level is intersected with the segments to give a row of
 * crossings, the rows are sorted from left to right, and each pair of neighbouring rows yields the
 * cells between them. Rows and cells refer to segments by index, so the same group has to be
 * passed throughout.
 */
#include "ui/geometry/glyphs/scan_slabs.h"

#include "ui/geometry/glyphs/scan_line.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Mirath::UIEngine {

namespace {

constexpr float levelTolerance = 0.0045F;
constexpr float horizontalTolerance = 0.0001F;

// Of scan events or crossings: the first that belongs to a segment, or null.
template <typename Iterator>
auto findSegment(Iterator first, Iterator last, std::size_t segment) {
    // With reverse iterators this finds the last entry instead of the first. The pointer leads
    // into the searched container and holds only until that changes.
    const Iterator found =
        std::find_if(first, last, [&](const auto& entry) { return entry.segment == segment; });
    return found == last ? nullptr : &*found;
}

// A segment that has an end in the level crosses at that very end, with parameter 0 or 1, even if
// its y differs a little from the line's. Only the others are intersected by calculation. If both
// ends are in the level, the first event alone counts.
ScanRow intersectLevel(SegmentGroup segments, const ScanLevel& level, const ScanLine& line) {
    ScanRow row;
    for (std::size_t index = 0; index < segments.size(); ++index) {
        const ContourSegment& segment = segments[index];
        const std::vector<Math::Vector2f>& points = segment.curve->controlPoints();
        const bool isHorizontal = std::abs(segment.start().y - segment.end().y) < horizontalTolerance;
        if (const ScanEvent* const event = findSegment(level.begin(), level.end(), index)) {
            // A nearly horizontal segment cannot be the side of a slab, so it leaves no crossing.
            if (!isHorizontal)
                row.push_back(event->isStart ? ScanCrossing{segment.start().x, index, 0}
                                             : ScanCrossing{segment.end().x, index, 1});
        } else if (points.size() == 3) {
            line.intersectQuadratic(points, index, row);
        } else if (points.size() == 2 && !isHorizontal) {
            line.intersectLine(segment.start(), segment.end(), index, row);
        }
    }
    return row;
}

// Orders the crossings at `first` and after it, which have the same x, by the far ends of their segments.
void breakTie(SegmentGroup segments, ScanRow& row, std::size_t first) {
    // At parameter 1 the row holds the segment's end, so its far end is the start; otherwise it is
    // the end.
    const auto getFarX = [&](const ScanCrossing& crossing) {
        const ContourSegment& segment = segments[crossing.segment];
        return crossing.parameter == 1 ? segment.start().x : segment.end().x;
    };
    if (getFarX(row[first]) > getFarX(row[first + 1]))
        std::swap(row[first], row[first + 1]);
    if (first > 0 && row[first - 1].segment == row[first + 1].segment) // those of one segment stay together
        std::swap(row[first], row[first + 1]);
}

void orderNeighbours(SegmentGroup segments, ScanRow& row, std::size_t first, const ScanRow& above) {
    ScanCrossing& a = row[first];
    ScanCrossing& b = row[first + 1];
    if (a.x != b.x) {
        if (a.x > b.x)
            std::swap(a, b);
        return;
    }
    // Crossings at the same x are ordered by where their segments are in the row above. If one of
    // them does not reach that row, the far ends decide.
    const ScanCrossing* const aAbove = findSegment(above.rbegin(), above.rend(), a.segment);
    const ScanCrossing* const bAbove = findSegment(above.rbegin(), above.rend(), b.segment);
    if (aAbove == nullptr || bAbove == nullptr)
        breakTie(segments, row, first);
    else if (bAbove->x < aAbove->x)
        std::swap(a, b);
}

// Only segments that cross both rows become sides, in the order of the lower row, which must be
// sorted by now. Sides of segments 4, 7, 2 and 9 give the cells (4, 7) and (2, 9): 7 is taken when
// 7 and 2 are looked at. With an odd number of different segments the last stays without a cell.
void addCellsOfSlab(const ScanRow& lower, const ScanRow& upper, std::vector<SlabCell>& cells) {
    std::vector<SlabCell::Side> sides;
    for (const ScanCrossing& crossing : lower) {
        if (const ScanCrossing* const above = findSegment(upper.begin(), upper.end(), crossing.segment))
            sides.push_back({crossing.segment, crossing.parameter, above->parameter});
    }
    const std::size_t cellsBefore = cells.size();
    // `cellsBefore` keeps the last cell of the slab below from blocking a segment that goes on
    // into this one.
    const auto isTaken = [&](const SlabCell::Side& side) {
        return cells.size() > cellsBefore &&
               (cells.back().left.segment == side.segment || cells.back().right.segment == side.segment);
    };
    for (std::size_t i = 1; i < sides.size(); ++i) {
        if (!isTaken(sides[i - 1]) && !isTaken(sides[i]))
            cells.push_back({sides[i - 1], sides[i]});
    }
}

} // namespace

std::vector<ScanLevel> collectScanLevels(SegmentGroup segments) {
    std::vector<ScanEvent> events;
    events.reserve(2 * segments.size());
    for (std::size_t index = 0; index < segments.size(); ++index) {
        events.push_back({segments[index].start().y, index, true});
        events.push_back({segments[index].end().y, index, false});
    }
    // A stable sort keeps events of equal height in the order of their segments, with the start
    // before the end.
    std::stable_sort(events.begin(), events.end(),
                     [](const ScanEvent& a, const ScanEvent& b) { return a.y < b.y; });

    std::vector<ScanLevel> levels;
    for (const ScanEvent& event : events) {
        // The gap is measured from the latest event, not from the first of the level. Heights 0,
        // 0.004 and 0.008 therefore share one level, although the outer two are further apart than
        // the tolerance.
        if (levels.empty() || event.y - levels.back().back().y >= levelTolerance)
            levels.emplace_back();
        levels.back().push_back(event);
    }
    return levels;
}

std::vector<ScanRow> intersectScanLevels(SegmentGroup segments, const std::vector<ScanLevel>& levels,
                                         const Morphing::ControlBounds<2>& bounds) {
    std::vector<ScanRow> rows;
    for (const ScanLevel& level : levels) {
        const float y = level.front().y;
        // The line reaches one unit past the bounds on both sides, so that its ends lie outside
        // the glyph.
        ScanRow row = intersectLevel(segments, level, {{bounds.min.x - 1, y}, {bounds.max.x + 1, y}});
        // Empty rows are left out, so the index of a row need not be that of its level.
        if (!row.empty())
            rows.push_back(std::move(row));
    }
    return rows;
}

// By exchanging neighbours, since the rules for ties are no strict order. Rows are short.
void sortRows(SegmentGroup segments, std::vector<ScanRow>& rows) {
    const ScanRow nothingAbove;
    // The row above is not sorted yet when it is consulted, since the work goes upwards; ties only
    // look up segments in it. The top row has nothing above and falls back to the far ends.
    for (std::size_t index = 0; index < rows.size(); ++index) {
        const ScanRow& above = index + 1 < rows.size() ? rows[index + 1] : nothingAbove;
        // The number of passes depends on the length alone, so the loop ends even if ties
        // contradict each other. A row of 4 takes 3 + 2 + 1 = 6 comparisons.
        for (std::size_t unsorted = rows[index].size(); unsorted > 1; --unsorted) {
            for (std::size_t first = 0; first + 1 < unsorted; ++first)
                orderNeighbours(segments, rows[index], first, above);
        }
    }
}

std::vector<SlabCell> buildSlabCells(const std::vector<ScanRow>& rows) {
    std::vector<SlabCell> cells;
    // Starting at 1 means that fewer than two rows give no cells.
    for (std::size_t upper = 1; upper < rows.size(); ++upper)
        addCellsOfSlab(rows[upper - 1], rows[upper], cells);
    return cells;
}

} // namespace Mirath::UIEngine
