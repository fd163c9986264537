/*
 * Builds, checks and evaluates a clamped knot vector. The constructor fills in uniform knots if
 * none are given, validates, normalises and then tabulates a range of functions for each distinct
 * knot. `rangeAt` searches that table, so whatever changes the knots must rebuild it, as
 * `insertKnot` does. `basisValues` works on the knots alone and trusts its caller to stay inside
 * them.
 */
#include "ui/geometry/nurbs/nurbs_basis_func.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <numeric>
#include <utility>

namespace Mirath::Morphing {
namespace {

bool fits(std::size_t count, std::size_t order) {
    return order >= 2 && order <= maxOrder && count >= order;
}

std::vector<float> uniformKnots(std::size_t count, std::size_t order) {
    const std::size_t degree = order - 1;
    // There are `count - degree` spans. With 5 functions of order 3 the step is 1/3, and the knots
    // are 0, 0, 0, 1/3, 2/3, 1, 1, 1.
    const float step = 1 / static_cast<float>(count - degree);
    std::vector<float> knots(count + order, 1);
    for (std::size_t i = 0; i < count; ++i)
        knots[i] = i < order ? 0 : static_cast<float>(i - degree) * step;
    return knots;
}

std::vector<float> withoutRepeats(std::span<const float> knots) {
    std::vector<float> distinct;
    std::unique_copy(knots.begin(), knots.end(), std::back_inserter(distinct));
    return distinct;
}

} // namespace

NurbsBasisFunc::NurbsBasisFunc(std::size_t count, std::size_t order, std::vector<float> knots)
    : basisOrder(order), knotVector(std::move(knots)) {
    // `uniformKnots` must not see an order of 0 or too small a count, as its unsigned subtractions
    // would wrap.
    if (knotVector.empty() && fits(count, order))
        knotVector = uniformKnots(count, order);
    if (!validate(count)) {
        *this = {};
        return;
    }
    normalize();
    buildRangeTables();
}

// The size is checked before the knots are indexed. As they are sorted, comparing two knots at
// either end proves that `order` of them coincide there. The normal difference at the end rules
// out a zero, subnormal or overflowing length, so `normalize` can divide by it.
bool NurbsBasisFunc::validate(std::size_t count) const {
    const auto isFinite = [](float knot) { return std::isfinite(knot); };
    const std::vector<float>& knots = knotVector;
    return fits(count, basisOrder) && knots.size() == count + basisOrder &&
           std::all_of(knots.begin(), knots.end(), isFinite) && std::is_sorted(knots.begin(), knots.end()) &&
           knots.front() == knots[degree()] && knots[count] == knots.back() &&
           std::isnormal(knots.back() - knots.front());
}

void NurbsBasisFunc::normalize() {
    const float first = knotVector.front();
    const float last = knotVector.back();
    const float scale = 1 / (last - first);
    // The last knots are set to 1 outright and the others capped there, as rounding could miss 1
    // and break the clamped end. Knots 2, 2, 2, 4, 6, 6, 6 become 0, 0, 0, 0.5, 1, 1, 1.
    for (float& knot : knotVector)
        knot = knot == last ? 1 : std::min(scale * (knot - first), 1.0F);
}

// At an inner knot the range ends one short of the last copy, so that a knot with `order` copies
// still gets the functions on both sides. With order 2 and knots 0, 0, 0.5, 0.5, 1, 1 the range at
// 0.5 is [1, 3): function 1 ends there and function 2 begins there.
void NurbsBasisFunc::buildRangeTables() {
    const auto endingAt = [this](std::size_t last) {
        return BasisRange{static_cast<std::uint32_t>(last - basisOrder), static_cast<std::uint32_t>(last)};
    };
    const std::size_t size = knotVector.size();
    rangeTables.clear();
    rangeTables.reserve(count() - degree() + 1);
    for (std::size_t begin = 0, end = 0; begin < size; begin = end) {
        while (end < size && knotVector[end] == knotVector[begin])
            ++end;
        // The first knot has no span before it and the last none after it; each takes the one it has.
        if (begin == 0)
            rangeTables.push_back({0, endingAt(end), endingAt(end)});
        else
            rangeTables.push_back(
                {knotVector[begin], endingAt(end == size ? begin : end - 1), endingAt(begin)});
    }
}

std::vector<float> NurbsBasisFunc::distinctKnots() const {
    return withoutRepeats(knotVector);
}

std::size_t NurbsBasisFunc::multiplicity(float u) const {
    return static_cast<std::size_t>(std::count(knotVector.begin(), knotVector.end(), u));
}

BasisRange NurbsBasisFunc::rangeAt(float u) const {
    // Finds the first distinct knot not below `u`. Beyond the last knot, or without a table, the
    // range is empty.
    const auto next = std::partition_point(rangeTables.begin(), rangeTables.end(),
                                           [u](const DistinctKnot& knot) { return knot.value < u; });
    if (next == rangeTables.end())
        return {};
    return next->value == u ? next->rangeAtKnot : next->rangeBeforeKnot;
}

float NurbsBasisFunc::basisValue(std::size_t index, std::size_t order, float u) const {
    float value = 0;
    basisValues(index, order, u, {&value, 1});
    return value;
}

// The recurrence of Cox and de Boor from the bottom up, so that no lower function is computed twice.
void NurbsBasisFunc::basisValues(std::size_t first, std::size_t order, float u,
                                 std::span<float> values) const {
    const float* const knots = knotVector.data() + first;
    std::array<float, 2 * maxOrder> row{};
    // Order 1 needs one function more for every order still to climb. With `maxOrder` + 1 values
    // of order `maxOrder` that is 24, the full length of `row`.
    std::size_t width = values.size() + order - 1;
    for (std::size_t i = 0; i < width; ++i)
        row[i] = knots[i] <= u && u <= knots[i + 1] ? 1 : 0;

    for (std::size_t k = 2; k <= order; ++k) {
        --width;
        for (std::size_t i = 0; i < width; ++i) {
            const float rise = knots[i + k - 1] - knots[i];
            const float fall = knots[i + k] - knots[i + 1];
            // Going upwards lets the row be overwritten in place, since entry i needs only the old
            // i and i + 1. A term over a zero-length stretch is dropped. Over knots 0, 0.5, 1 the
            // function of order 2 is 1 + 1 = 2 at 0.5, because both closed spans count.
            row[i] = (rise != 0 ? (u - knots[i]) * row[i] / rise : 0) +
                     (fall != 0 ? (knots[i + k] - u) * row[i + 1] / fall : 0);
        }
    }
    std::copy_n(row.begin(), values.size(), values.begin());
}

bool NurbsBasisFunc::insertKnot(float u, std::size_t times) {
    if (!isValid() || !isInnerParameter(u))
        return false;
    knotVector.insert(std::upper_bound(knotVector.begin(), knotVector.end(), u), times, u);
    buildRangeTables();
    return true;
}

float grevilleAbscissa(std::span<const float> knots, std::size_t degree, std::size_t index) {
    // The mean of the `degree` knots after the index. For degree 2 and knots 0, 0, 0, 0.5, 1, 1,
    // 1, index 1 gives (0 + 0.5) / 2 = 0.25.
    const std::span<const float> own = knots.subspan(index + 1, degree);
    return std::accumulate(own.begin(), own.end(), 0.0F) / static_cast<float>(degree);
}

// Each new knot also joins `values`, so later rounds see the halved spans. Asking for 3 in 0, 0.5,
// 1 adds 0.25, 0.75 and 0.125, returned sorted. With fewer than two distinct knots the result is
// empty.
std::vector<float> bisectKnotSpans(std::span<const float> knots, std::size_t count) {
    std::vector<float> values = withoutRepeats(knots);
    std::vector<float> added;
    while (added.size() < count && values.size() > 1) {
        auto widest = values.begin();
        for (auto span = widest + 1; span + 1 != values.end(); ++span)
            if (span[1] - span[0] > widest[1] - widest[0])
                widest = span;
        added.push_back(widest[0] + (widest[1] - widest[0]) / 2);
        values.insert(widest + 1, added.back());
    }
    std::sort(added.begin(), added.end());
    return added;
}

} // namespace Mirath::Morphing
