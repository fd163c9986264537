/*
 * Makes patches from scan cells and then reshapes the list by comparing corners. A cell becomes a
 * ruled surface between two cut pieces of segments. Joining and splitting both take the corners of
 * all patches once, up front, and refer to patches by their index in that list, so the input must
 * keep its order while they work. Joining follows chains of patches whose corners meet and merges
 * each as far as the surfaces fit. Splitting cuts a patch where two neighbours meet along its
 * edge, and is meant to be repeated until it reports no change.
 */
#include "ui/geometry/glyphs/glyph_patches.h"

#include "ui/geometry/nurbs/curve_editing.h"
#include "ui/geometry/nurbs/shape_building.h"
#include "ui/geometry/nurbs/surface_editing.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

namespace Mirath::UIEngine {

using Math::Vector2f;
using Morphing::CurvePtr;
using Morphing::Direction;
using Morphing::NurbsCurve;
using Morphing::SurfaceList;
using Morphing::SurfacePtr;

namespace {

constexpr float knotRemovalTolerance = 0.01F;
// Neighbours that meet at a corner which was moved by the tolerance would cut slivers off each other for
// ever.
constexpr float narrowestSplit = 2 * joinTolerance;

// The piece of a segment between two levels, running upwards.
CurvePtr cutSide(SegmentGroup segments, SlabCell::Side side) {
    const ContourSegment& segment = segments[side.segment];
    CurvePtr piece(new NurbsCurve(*segment.curve));
    // A falling segment is reversed and its parameters are mirrored with it: 0.7 at the lower
    // level and 0.2 at the upper one become 0.3 and 0.8.
    if (segment.start().y > segment.end().y) {
        piece->reverse();
        side.lower = 1 - side.lower;
        side.upper = 1 - side.upper;
    }
    CurvePtr dropped = piece;
    Morphing::splitCurve(*piece, dropped, piece, side.lower);
    // The first cut scaled what was left to run from 0 to 1 again, so the upper parameter must be
    // scaled too: for 0.3 and 0.8 the second cut is at 0.5 / 0.7, about 0.71.
    Morphing::splitCurve(*piece, piece, dropped, (side.upper - side.lower) / (1 - side.lower));
    return piece;
}

void moveLeft(NurbsCurve& curve, std::size_t point) {
    curve.setControlPoint(point, curve.controlPoints()[point] - Vector2f(joinTolerance, 0));
}

// Keeps a cell that ends in a tip from having an edge without length.
void openTips(NurbsCurve& left, NurbsCurve& right) {
    const std::vector<Vector2f>& leftPoints = left.controlPoints();
    const std::vector<Vector2f>& rightPoints = right.controlPoints();
    if (leftPoints.front() == rightPoints.front())
        moveLeft(leftPoints.back().x < rightPoints.back().x ? left : right, 0);
    if (leftPoints.back() == rightPoints.back()) {
        NurbsCurve& moved = leftPoints.front().x < rightPoints.front().x ? left : right;
        moveLeft(moved, moved.controlPoints().size() - 1);
    }
}

// Taken from the ends of the first and last control rows. The height is that of the left side
// alone, and the widths are signed, negative where the sides have changed places.
struct Corners {
    Vector2f bottomLeft;
    Vector2f topLeft;
    Vector2f bottomRight;
    Vector2f topRight;

    [[nodiscard]] float height() const { return topLeft.y - bottomLeft.y; }
    [[nodiscard]] float bottomWidth() const { return bottomRight.x - bottomLeft.x; }
    [[nodiscard]] float topWidth() const { return topRight.x - topLeft.x; }
};

// Those of an invalid patch meet nothing.
std::vector<Corners> getCorners(const SurfaceList& patches) {
    // Comparisons with NaN are false, so such a corner fails every test for meeting, and the entry
    // still keeps the indices in line with the patches.
    constexpr Vector2f nowhere(NAN, NAN);
    std::vector<Corners> corners;
    corners.reserve(patches.size());
    for (const SurfacePtr& patch : patches) {
        const auto& rows = patch->controlRows();
        corners.push_back(rows.empty() ? Corners{nowhere, nowhere, nowhere, nowhere}
                                       : Corners{rows.front().front(), rows.front().back(),
                                                 rows.back().front(), rows.back().back()});
    }
    return corners;
}

bool meet(const Vector2f& a, const Vector2f& b) {
    return std::abs(a.x - b.x) < joinTolerance && std::abs(a.y - b.y) < joinTolerance;
}

std::optional<std::size_t> findSuccessor(const std::vector<Corners>& corners, std::size_t index,
                                         Direction direction) {
    const Corners& patch = corners[index];
    // Looking only at later patches makes every chain run forward through the list, so it cannot
    // become a loop. The first match wins.
    for (std::size_t later = index + 1; later < corners.size(); ++later) {
        const Corners& next = corners[later];
        if (direction == Direction::V
                ? meet(patch.topLeft, next.bottomLeft) && meet(patch.topRight, next.bottomRight)
                : meet(patch.bottomRight, next.bottomLeft) && meet(patch.topRight, next.topLeft))
            return later;
    }
    return std::nullopt;
}

// Each patch that is no successor begins a chain. A chain that runs into an earlier one ends there.
std::vector<std::vector<std::size_t>> findChains(const std::vector<Corners>& corners, Direction direction) {
    std::vector<std::vector<std::size_t>> chains;
    std::vector<bool> isChained(corners.size());
    for (std::size_t first = 0; first < corners.size(); ++first) {
        // A patch that an earlier chain took in does not begin another one.
        if (isChained[first])
            continue;
        std::vector<std::size_t>& chain = chains.emplace_back(1, first);
        while (const std::optional<std::size_t> next = findSuccessor(corners, chain.back(), direction)) {
            chain.push_back(*next);
            if (isChained[*next])
                break;
            isChained[*next] = true;
        }
    }
    return chains;
}

// Joins from the chain's first patch on, until one does not fit. Returns the rest of the chain.
std::span<const std::size_t> joinRun(const SurfaceList& patches, const std::vector<Corners>& corners,
                                     std::span<const std::size_t> chain, Direction direction,
                                     SurfaceList& joined) {
    // This refers to an element of the list, so the list must not grow before the run is finished.
    SurfacePtr& surface = joined.emplace_back(patches[chain[0]]);
    float height = corners[chain[0]].height();
    std::size_t count = 1;
    for (; count < chain.size(); ++count) {
        // The join lies at the share of the height gathered so far: heights 2 and 1 join at 2/3,
        // and a further 1 at 3/4.
        const float total = height + corners[chain[count]].height();
        if (!Morphing::joinSurfaces(*surface, *patches[chain[count]], direction, surface, height / total))
            break;
        height = total;
    }
    // A run of one patch is still the very object from the input list, so only a joined surface is
    // simplified.
    if (float tolerance = knotRemovalTolerance; count > 1)
        surface->removeKnotsV(tolerance);
    // At least the first patch has been used up, so the caller's loop over the rest comes to an
    // end.
    return chain.subspan(count);
}

// Whether a third patch, on the same side of the list as `leftNeighbour`, ends at a right corner of the
// patch.
bool hasRightNeighbour(const std::vector<Corners>& corners, std::size_t index, std::size_t leftNeighbour) {
    const Corners& patch = corners[index];
    // The range leaves out the patch itself: for patch 5, a left neighbour 3 means searching 0 to
    // 4, and a left neighbour 7 means searching from 6 on.
    const std::size_t first = leftNeighbour < index ? 0 : index + 1;
    const std::size_t end = leftNeighbour < index ? index : corners.size();
    for (std::size_t other = first; other < end; ++other) {
        if (other != leftNeighbour && (meet(patch.topRight, corners[other].bottomRight) ||
                                       meet(patch.bottomRight, corners[other].topRight)))
            return true;
    }
    return false;
}

// The fraction of the patch's width at which its left neighbour above or below ends.
std::optional<float> findTJunction(const std::vector<Corners>& corners, std::size_t index) {
    const Corners& patch = corners[index];
    for (std::size_t other = 0; other < corners.size(); ++other) {
        const Corners& neighbour = corners[other];
        const bool sharesLeftCorner =
            meet(patch.topLeft, neighbour.bottomLeft) || meet(patch.bottomLeft, neighbour.topLeft);
        // A neighbour that spans the whole edge also shares the left corner, but without a second
        // one at the right corner there is no junction to split at.
        if (other != index && sharesLeftCorner && hasRightNeighbour(corners, index, other))
            return index < other ? neighbour.bottomWidth() / patch.topWidth()
                                 : neighbour.topWidth() / patch.bottomWidth();
    }
    return std::nullopt;
}

bool leavesSliver(const Corners& patch, float fraction) {
    // The smaller part of the wider edge decides: a width of 0.001 cut at 0.1 leaves 0.0001, which
    // is too narrow. A fraction outside 0 to 1 makes the product negative and is refused as well.
    return std::min(fraction, 1 - fraction) *
               std::max(std::abs(patch.bottomWidth()), std::abs(patch.topWidth())) <
           narrowestSplit;
}

} // namespace

void buildCellPatches(SegmentGroup segments, const std::vector<SlabCell>& cells, SurfaceList& patches) {
    for (const SlabCell& cell : cells) {
        const CurvePtr left = cutSide(segments, cell.left);
        const CurvePtr right = cutSide(segments, cell.right);
        // The pieces are fresh copies, so moving their ends leaves the segments alone. It has to
        // happen before the surface is made from them.
        openTips(*left, *right);
        patches.push_back(Morphing::ruledSurface(*left, *right, 0));
    }
}

SurfaceList joinPatchChains(const SurfaceList& patches, Direction direction) {
    const std::vector<Corners> corners = getCorners(patches);
    SurfaceList joined;
    for (const std::vector<std::size_t>& chain : findChains(corners, direction)) {
        // A chain gives several surfaces when a patch does not fit: if the third of four is
        // refused, it begins a second run.
        for (std::span<const std::size_t> rest = chain; !rest.empty();)
            rest = joinRun(patches, corners, rest, direction, joined);
    }
    return joined;
}

bool splitAtTJunctions(SurfaceList& patches) {
    const std::vector<Corners> corners = getCorners(patches);
    // The list is emptied and refilled in the old order, with the two halves in place of a split
    // patch, because the search for neighbours depends on the order.
    const SurfaceList whole = std::exchange(patches, {});
    SurfacePtr left;
    SurfacePtr right;
    for (std::size_t index = 0; index < whole.size(); ++index) {
        const std::optional<float> fraction = findTJunction(corners, index);
        if (fraction && !leavesSliver(corners[index], *fraction) &&
            Morphing::splitSurface(*whole[index], left, right, *fraction))
            patches.insert(patches.end(), {left, right});
        else
            patches.push_back(whole[index]);
    }
    // Every split puts two patches in place of one, so the list has grown exactly when something
    // was split.
    return patches.size() > whole.size();
}

} // namespace Mirath::UIEngine
