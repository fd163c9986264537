/*
 * Changes the knots, the order and the extent of lines of weighted points, while each line keeps
 * as many points as the basis has functions. Knots enter through `insertOnce` and leave through
 * `KnotRemoval`, and the basis is always changed along with all the lines. Elevation cuts the
 * lines into Bézier segments, raises these and takes the cuts out again. To match two sides, the
 * orders are made equal first and the knots after that, since knot vectors of different orders
 * can't correspond.
 */
#include "ui/geometry/nurbs/control_lines.h"

#include "ui/geometry/nurbs/knot_removal.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>

namespace Mirath::Morphing {
namespace {

template <typename Container>
auto at(Container& container, std::size_t index) {
    return container.begin() + static_cast<std::ptrdiff_t>(index);
}

// The number of knots that are not above `u`.
std::size_t knotsUpTo(const std::vector<float>& knots, float u) {
    return static_cast<std::size_t>(std::upper_bound(knots.begin(), knots.end(), u) - knots.begin());
}

// Boehm's insertion, for a knot that occurs `copies` times so far, less often than the degree.
void insertOnce(ControlLines& shape, float u, std::size_t copies) {
    const std::vector<float>& knots = shape.basis.knots();
    const std::size_t degree = shape.basis.degree();
    // From `first` on, `degree - copies` points are blended with their left neighbours. For degree
    // 2, knots 0, 0, 0, 1, 1, 1 and u = 0.5, `first` is 1, points 1 and 2 become midpoints, and
    // the old last point follows them.
    const std::size_t first = knotsUpTo(knots, u) - degree;
    const std::size_t blended = degree - copies;
    std::array<double, maxOrder> shares{};
    for (std::size_t i = 0; i < blended; ++i)
        shares[i] = insertionShare(u, knots[first + i], knots[first + i + degree]);

    for (ControlLine& line : shape.lines) {
        // Saved before the blending overwrites it. The loop runs downwards because each blend
        // reads its left neighbour in the old state.
        const WeightedPoint kept = line[first + blended - 1];
        for (std::size_t i = blended; i-- > 0;)
            line[first + i] = blend(line[first + i - 1], line[first + i], shares[i]);
        line.insert(at(line, first + blended), kept);
    }
    // Comes last, since `knots` refers into the basis and the shares need the old values.
    shape.basis.insertKnot(u, 1);
}

// The largest error of the lines, up to the first that exceeds the tolerance.
float removalError(const ControlLines& shape, float u, float tolerance) {
    // `KnotRemoval` subtracts the copies from the order, which would wrap around here.
    if (shape.basis.multiplicity(u) > shape.basis.order())
        return KnotRemoval::impossible;
    const KnotRemoval removal(shape.basis.knots(), shape.basis.order(), u);
    float largest = 0;
    for (const ControlLine& line : shape.lines) {
        largest = std::max(largest, removal.error(line));
        if (largest > tolerance)
            break;
    }
    return largest;
}

void removeOnce(ControlLines& shape, float u) {
    std::vector<float> knots = shape.basis.knots();
    const KnotRemoval removal(knots, shape.basis.order(), u);
    for (ControlLine& line : shape.lines)
        removal.apply(line);
    knots.erase(at(knots, removal.knotIndex()));
    shape.basis = {shape.basis.count() - 1, shape.basis.order(), std::move(knots)};
}

bool isAcceptable(float error, float tolerance) {
    // Even an infinite tolerance must not admit an impossible removal, hence the second test.
    return error <= tolerance && error != KnotRemoval::impossible;
}

// Every inner knot, and how many more copies of it would cut the lines into Bézier segments. None when a knot
// has too many already.
using MissingCopies = std::vector<std::pair<float, std::size_t>>;

std::optional<MissingCopies> copiesMissingForBezier(const NurbsBasisFunc& basis) {
    MissingCopies missing;
    for (const float u : basis.distinctKnots()) {
        const std::size_t copies = basis.multiplicity(u);
        if (copies > (isInnerParameter(u) ? basis.degree() : basis.order()))
            return std::nullopt;
        // A cubic with a single knot lacks two copies. An entry that lacks none stays in the list,
        // because `elevateOrder` rebuilds all inner knots from it.
        if (isInnerParameter(u))
            missing.emplace_back(u, basis.degree() - copies);
    }
    return missing;
}

// Raises the degree of lines of Bézier segments, in which neighbours share their end points.
class BezierElevation {
public:
    BezierElevation(std::size_t fromDegree, std::size_t toDegree) : from(fromDegree), to(toDegree) {
        // Row i holds the shares of the old points in raised point i, and adds up to 1. From
        // degree 2 to 3, raised point 1 takes 1/3 of point 0 and 2/3 of point 1.
        for (std::size_t i = 0; i <= to; ++i)
            for (std::size_t j = 0; j <= std::min(from, i); ++j)
                shares[i][j] =
                    static_cast<double>(binomial(from, j)) * binomial(to - from, i - j) / binomial(to, i);
    }

    [[nodiscard]] ControlLine raise(const ControlLine& line) const {
        ControlLine raised;
        // The line must hold whole segments: seven points of degree 3 are two segments, and become
        // nine points of degree 4. End points are copied, not mixed, so neighbours share them
        // exactly.
        raised.reserve((line.size() - 1) / from * to + 1);
        raised.push_back(line.front());
        for (std::size_t start = 0; start + 1 < line.size(); start += from) {
            for (std::size_t i = 1; i < to; ++i)
                raised.push_back(mix({&line[start], from + 1}, shares[i].data()));
            raised.push_back(line[start + from]);
        }
        return raised;
    }

private:
    std::size_t from;
    std::size_t to;
    std::array<std::array<double, maxOrder>, maxOrder> shares{};
};

// The knots that `a` lacks and those that `b` lacks, both rising.
std::pair<std::vector<float>, std::vector<float>> missingKnots(const NurbsBasisFunc& a,
                                                               const NurbsBasisFunc& b, float tolerance) {
    std::vector<float> forA;
    std::vector<float> forB;
    // A side that has run out reads its end knot, at index `count`, so what remains of the other
    // counts as missing from it. With inner knots 0.5 in `a` and 0.25, 0.5 in `b`, only `a` lacks
    // one, 0.25.
    for (std::size_t i = 1, j = 1; i < a.count() || j < b.count();) {
        const float ofA = a.knots()[std::min(i, a.count())];
        const float ofB = b.knots()[std::min(j, b.count())];
        if (ofA == ofB || std::abs(ofA - ofB) <= tolerance) {
            ++i;
            ++j;
        } else if (ofA > ofB) {
            forA.push_back(ofB);
            ++j;
        } else {
            forB.push_back(ofA);
            ++i;
        }
    }
    return {std::move(forA), std::move(forB)};
}

} // namespace

WeightedPoint mix(std::span<const WeightedPoint> points, const double* shares) {
    // The total weight is needed before any position. Weights 1 and 3 with shares of 0.5 give a
    // weight of 2, and the positions then count 0.25 and 0.75.
    WeightedPoint sum;
    for (std::size_t i = 0; i < points.size(); ++i)
        sum.weight += shares[i] * points[i].weight;
    for (std::size_t i = 0; i < points.size(); ++i)
        sum.position +=
            points[i].position * (sum.weight != 0 ? shares[i] * points[i].weight / sum.weight : shares[i]);
    return sum;
}

WeightedPoint blend(const WeightedPoint& a, const WeightedPoint& b, double share) {
    return mix(std::array{a, b}, std::array{1 - share, share}.data());
}

void ControlLines::insertKnot(float u, std::size_t times) {
    if (!isInnerParameter(u))
        return;
    // At degree 3, a knot that occurs once takes two more copies, however many are asked for.
    for (std::size_t copies = basis.multiplicity(u); times > 0 && copies < basis.degree(); --times)
        insertOnce(*this, u, copies++);
}

void ControlLines::insertKnots(std::span<const float> knots) {
    // The ends are enough to test, as the list rises. Values of 0 and 1 pass here and are skipped
    // by `insertKnot`.
    if (knots.empty() || knots.front() < 0 || knots.back() > 1)
        return;
    for (const float u : knots)
        insertKnot(u, 1);
}

bool ControlLines::removeKnot(std::size_t index, float& tolerance, std::size_t times, bool testOnly) {
    if (index < basis.order() || index >= basis.count()) {
        tolerance = -1;
        return false;
    }
    if (tolerance < 0)
        return false;

    const float u = basis.knots()[index];
    const std::size_t copies = basis.multiplicity(u);
    if (times == 0 || times > copies)
        times = copies;

    // Each removal changes the lines on which the next one is measured, so even a test carries
    // them out, on this copy.
    ControlLines result = *this;
    float largest = 0;
    std::size_t removed = 0;
    for (; removed < times; ++removed) {
        const float error = removalError(result, u, tolerance);
        largest = std::max(largest, error);
        if (error == KnotRemoval::impossible || !(testOnly || error <= tolerance))
            break;
        removeOnce(result, u);
    }
    // Includes the error that ended the loop: if one copy goes at 0.01 and the next is refused at
    // 0.5, the caller receives 0.5 and true.
    tolerance = largest;
    if (!testOnly)
        *this = std::move(result);
    return testOnly || removed > 0;
}

bool ControlLines::removeKnots(float& tolerance) {
    if (!basis.isValid())
        tolerance = -1;
    if (tolerance < 0)
        return false;

    // Stays empty until a knot goes, which tells a removal without error from no removal.
    std::optional<float> largest;
    while (basis.count() > basis.order()) {
        float cheapest = 0;
        float smallest = KnotRemoval::impossible;
        for (std::size_t i = basis.order(); i < basis.count();
             i = knotsUpTo(basis.knots(), basis.knots()[i])) {
            const float error = removalError(*this, basis.knots()[i], tolerance);
            if (error < smallest) {
                smallest = error;
                cheapest = basis.knots()[i];
            }
        }
        if (!isAcceptable(smallest, tolerance)) {
            tolerance = largest.value_or(smallest);
            return largest.has_value();
        }
        // The next round measures every knot again, since this moved points. Errors are therefore
        // relative to the lines as they stand, not to those at the start.
        removeOnce(*this, cheapest);
        largest = std::max(largest.value_or(0), smallest);
    }
    tolerance = largest.value_or(0);
    return true;
}

// Cuts the lines into Bézier segments, raises each, and takes out again the knots that made the cuts.
void ControlLines::elevateOrder(std::size_t order) {
    if (!basis.isValid() || order <= basis.order() || order > maxOrder)
        return;
    const std::optional<MissingCopies> cuts = copiesMissingForBezier(basis);
    if (!cuts)
        return;

    // Inner knots get as many copies as the new degree, to fit the raised segments. From order 4
    // to 5, a single knot is inserted twice more, listed four times here and removed twice below,
    // which leaves two.
    std::vector<float> knots(order, 0);
    for (const auto& [u, copies] : *cuts) {
        insertKnot(u, copies);
        knots.insert(knots.end(), order - 1, u);
    }
    knots.insert(knots.end(), order, 1);

    const BezierElevation elevation(basis.degree(), order - 1);
    for (ControlLine& line : lines)
        line = elevation.raise(line);

    for (const auto& [u, copies] : *cuts) {
        for (std::size_t copy = 0; copy < copies; ++copy) {
            const KnotRemoval removal(knots, order, u);
            for (ControlLine& line : lines)
                removal.applyExact(line);
            knots.erase(at(knots, removal.knotIndex()));
        }
    }
    const std::size_t count = knots.size() - order;
    basis = {count, order, std::move(knots)};
}

void ControlLines::reverse() {
    std::vector<float> knots(basis.knots().rbegin(), basis.knots().rend());
    // Mirroring undoes the falling order that reversing made: 0, 0, 0.2, 1, 1 becomes 0, 0, 0.8,
    // 1, 1.
    for (float& knot : knots)
        knot = 1 - knot;
    basis = {basis.count(), basis.order(), std::move(knots)};
    for (ControlLine& line : lines)
        std::reverse(line.begin(), line.end());
}

std::optional<std::pair<ControlLines, ControlLines>> ControlLines::split(float u) const {
    if (!basis.isValid() || !isInnerParameter(u))
        return std::nullopt;
    ControlLines whole = *this;
    whole.insertKnot(u, basis.degree());

    const std::vector<float>& knots = whole.basis.knots();
    const std::size_t order = basis.order();
    const std::size_t upTo = knotsUpTo(knots, u);
    // The knots below `u` are as many as the points of the first part. A quadratic without inner
    // knots, cut at 0.5, has `upTo` 5 and `below` 3, and each part gets three of the five points.
    const std::size_t below = upTo - whole.basis.multiplicity(u);
    std::vector<float> knotsBefore(knots.begin(), at(knots, below));
    knotsBefore.insert(knotsBefore.end(), order, u);
    std::vector<float> knotsAfter(order, u);
    knotsAfter.insert(knotsAfter.end(), at(knots, upTo), knots.end());

    ControlLines before{{below, order, std::move(knotsBefore)}, {}};
    ControlLines after{{knots.size() - upTo, order, std::move(knotsAfter)}, {}};
    for (const ControlLine& line : whole.lines) {
        before.lines.emplace_back(line.begin(), at(line, below));
        // With `degree` copies of `u` this starts at `below - 1`, so both parts hold the point at
        // the cut.
        after.lines.emplace_back(at(line, upTo - order), line.end());
    }
    return std::pair{std::move(before), std::move(after)};
}

void ControlLines::append(const ControlLines& next, float joint) {
    if (!basis.isValid() || !next.basis.isValid())
        return;
    // One end knot goes here, and `order` start knots of `next` below, which leaves `degree`
    // copies of `joint`. Two lines with knots 0, 0, 1, 1 joined at 0.5 give 0, 0, 0.5, 1, 1 and
    // three points.
    std::vector<float> knots(basis.knots().begin(), basis.knots().end() - 1);
    for (float& knot : knots)
        knot *= joint;
    for (auto knot = at(next.basis.knots(), basis.order()); knot != next.basis.knots().end(); ++knot)
        knots.push_back(joint + *knot * (1 - joint));
    basis = {basis.count() + next.basis.count() - 1, basis.order(), std::move(knots)};
    for (std::size_t i = 0; i < lines.size(); ++i)
        lines[i].insert(lines[i].end(), next.lines[i].begin() + 1, next.lines[i].end());
}

bool makeSameOrder(ControlLines& a, ControlLines& b) {
    if (!a.basis.isValid() || !b.basis.isValid())
        return false;
    // At most one of these calls has an effect, because an order that is not higher is ignored.
    a.elevateOrder(b.basis.order());
    b.elevateOrder(a.basis.order());
    return a.basis.order() == b.basis.order();
}

bool makeSameKnots(ControlLines& a, ControlLines& b, float tolerance) {
    if (!a.basis.isValid() || !b.basis.isValid())
        return false;
    if (a.basis.knots() == b.basis.knots())
        return true;
    const auto [forA, forB] = missingKnots(a.basis, b.basis, tolerance);
    ControlLines newA = a;
    ControlLines newB = b;
    newA.insertKnots(forA);
    newB.insertKnots(forB);
    // The sizes differ when the orders do, or when `insertKnot` stopped at the degree. Equal sizes
    // don't mean equal knots: those paired within the tolerance keep their own values.
    if (newA.basis.knots().size() != newB.basis.knots().size())
        return false;
    a = std::move(newA);
    b = std::move(newB);
    return true;
}

bool makeCompatible(ControlLines& a, ControlLines& b, float tolerance) {
    if (!a.basis.isValid() || !b.basis.isValid())
        return false;
    // The answer can be dropped, since the last comparison covers the orders. Either side may have
    // changed even when that comparison fails.
    makeSameOrder(a, b);
    if (!makeSameKnots(a, b, tolerance)) {
        const std::size_t most = std::max(a.basis.knots().size(), b.basis.knots().size());
        for (ControlLines* side : {&a, &b})
            side->insertKnots(bisectKnotSpans(side->basis.knots(), most - side->basis.knots().size()));
    }
    return a.basis.order() == b.basis.order() && a.basis.count() == b.basis.count();
}

float binomial(std::size_t n, std::size_t k) {
    if (k > n)
        return 0;
    std::size_t result = 1;
    // The division leaves no remainder, because each step ends on a binomial coefficient: for n =
    // 5 and k = 2 the result is 4, then 4 * 5 / 2 = 10.
    for (std::size_t i = 1; i <= k; ++i)
        result = result * (n - k + i) / i;
    return static_cast<float>(result);
}

} // namespace Mirath::Morphing
