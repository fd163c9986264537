/*
 * Takes one copy of a knot out of a line by undoing the blends of its insertion, and measures the
 * error this makes. The constructor derives the affected points and their shares from the knots
 * alone, so one object serves all lines over them. `error` works on a copy, while `apply` and
 * `applyExact` shorten the line by a point and leave the knot for the caller to erase.
 */
#include "ui/geometry/nurbs/knot_removal.h"

#include <algorithm>
#include <cmath>

namespace Mirath::Morphing {
namespace {

float distance(const WeightedPoint& a, const WeightedPoint& b) {
    const double result = Math::length(Math::Vector<double, 4>(a.position - b.position, a.weight - b.weight));
    // NaN fails the comparison as well, and so counts as impossible.
    return result < KnotRemoval::impossible ? static_cast<float>(result) : KnotRemoval::impossible;
}

} // namespace

KnotRemoval::KnotRemoval(std::span<const float> knots, std::size_t order, float u) {
    // `u` must occur in the rising knots, at most `order` times, with its last copy at index
    // `order` or later; otherwise the subtractions below wrap around.
    const auto copies = std::equal_range(knots.begin(), knots.end(), u);
    lastCopy = static_cast<std::size_t>(copies.second - knots.begin()) - 1;
    windowStart = lastCopy - order;
    runLength = order - static_cast<std::size_t>(copies.second - copies.first);
    shares[0] = 1;
    for (std::size_t i = 1; i <= runLength; ++i)
        shares[i] = insertionShare(u, knots[windowStart + i], knots[windowStart + i + order]);
}

// Leaves the point at `meeting` as it is; the others are then the line's points without the knot.
void KnotRemoval::sweep(WeightedPoint* window, std::size_t meeting) const {
    // Each step needs its neighbour solved already, so both loops run inwards. A share of 0.5
    // gives the factor 2: a neighbour at 0 and a point at 1 yield 2.
    for (std::size_t i = 1; i < meeting; ++i)
        window[i] = blend(window[i - 1], window[i], 1 / shares[i]);
    for (std::size_t i = runLength; i > meeting; --i)
        window[i] = blend(window[i + 1], window[i], 1 / (1 - shares[i]));
}

float KnotRemoval::error(const ControlLine& line) const {
    std::array<WeightedPoint, maxOrder + 1> window;
    std::copy_n(line.data() + windowStart, runLength + 2, window.begin());
    const std::size_t meeting = middle();
    sweep(window.data(), meeting);

    // In a run of even length both sweeps find the same point; in one of odd length they stop around one.
    const bool isEven = runLength % 2 == 0;
    if (isEven && runLength > 0)
        window[meeting] = blend(window[meeting - 1], window[meeting], 1 / shares[meeting]);
    // In an odd run the point at `meeting` is still the line's own, not a solved one, so its
    // weight is not tested.
    for (std::size_t i = 1; i <= runLength; ++i)
        if (window[i].weight < 0 && (isEven || i != meeting))
            return impossible;
    return distance(window[meeting], isEven
                                         ? window[meeting + 1]
                                         : blend(window[meeting - 1], window[meeting + 1], shares[meeting]));
}

void KnotRemoval::removeAt(ControlLine& line, std::size_t meeting) const {
    sweep(line.data() + windowStart, meeting);
    line.erase(line.begin() + static_cast<std::ptrdiff_t>(windowStart + meeting));
}

void KnotRemoval::apply(ControlLine& line) const {
    removeAt(line, middle());
}

void KnotRemoval::applyExact(ControlLine& line) const {
    // Shares don't rise along the run. Sweeping from the left while they are at least 0.5, and
    // from the right beyond, keeps the factors in `sweep` at 2 or less, and rounding errors small.
    std::size_t meeting = 1;
    while (meeting < runLength && shares[meeting] >= 0.5)
        ++meeting;
    removeAt(line, meeting);
}

} // namespace Mirath::Morphing
