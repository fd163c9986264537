#pragma once

// Lines of weighted points over one basis: a curve is one line, a surface is its rows or its columns. All
// that changes knots or orders is written here, once. A plain value that lives for one such change; it
// computes in double precision, since elevation and removal magnify rounding errors at high orders.

#include "core/math/vector.h"
#include "ui/geometry/nurbs/nurbs_basis_func.h"

#include <optional>
#include <span>
#include <utility>
#include <vector>

namespace Mirath::Morphing {

struct WeightedPoint {
    Math::Vector<double, 3> position;
    double weight = 0;

    WeightedPoint() = default;
    template <std::size_t N>
    WeightedPoint(const Math::Vector<float, N>& point, float pointWeight) : weight(pointWeight) {
        for (std::size_t i = 0; i < N; ++i)
            position[i] = point[i];
    }

    template <std::size_t N>
    [[nodiscard]] Math::Vector<float, N> point() const {
        Math::Vector<float, N> result;
        for (std::size_t i = 0; i < N; ++i)
            result[i] = static_cast<float>(position[i]);
        return result;
    }
};

// The sum in homogeneous form, with a share for each point. The shares add up to 1 and may be negative. Where
// the weights cancel each other the positions are mixed as they are, to keep them finite.
[[nodiscard]] WeightedPoint mix(std::span<const WeightedPoint> points, const double* shares);
// 1 - `share` of `a`, and `share` of `b`.
[[nodiscard]] WeightedPoint blend(const WeightedPoint& a, const WeightedPoint& b, double share);

using ControlLine = std::vector<WeightedPoint>;

// With an invalid basis every operation leaves the lines alone.
struct ControlLines {
    NurbsBasisFunc basis;
    std::vector<ControlLine> lines; // each as long as the basis has functions

    // Never beyond a multiplicity equal to the degree.
    void insertKnot(float u, std::size_t times);
    // A rising list; one that leaves [0, 1] is refused whole.
    void insertKnots(std::span<const float> knots);

    // Removes the inner knot at `index` up to `times` times (0: all its copies), while no line moves by more
    // than `tolerance`, which then receives the largest error seen, or -1 if there is no such knot. True when
    // a copy went. `testOnly` changes nothing, and measures all that was asked for whatever the error.
    bool removeKnot(std::size_t index, float& tolerance, std::size_t times, bool testOnly);
    // Removes the knot that is missed least until all exceed `tolerance`, which receives the largest error
    // made or, if no knot could go, the smallest refused; only then is the answer false.
    bool removeKnots(float& tolerance);

    // Nothing happens for an order that is no higher or above `maxOrder`, or where knots repeat so often that
    // the lines fall apart.
    void elevateOrder(std::size_t order);

    void reverse();
    // The parts before and after `u`, each from 0 to 1 again; none unless 0 < u < 1.
    [[nodiscard]] std::optional<std::pair<ControlLines, ControlLines>> split(float u) const;
    // Continues at the parameter `joint` with as many lines of the same order, whose first points are
    // dropped.
    void append(const ControlLines& next, float joint);
};

// Raises the lower order to the higher. False when they still differ or a side is invalid.
bool makeSameOrder(ControlLines& a, ControlLines& b);
// Gives each side the knots that only the other has. False, and no change, unless the counts then agree.
bool makeSameKnots(ControlLines& a, ControlLines& b, float tolerance);
// Both of these; where the knots can't be merged, the side with fewer has its widest spans halved instead.
// True when the points then correspond one to one.
bool makeCompatible(ControlLines& a, ControlLines& b, float tolerance);

// Exact for n up to `maxOrder`; 0 for a k above n.
[[nodiscard]] float binomial(std::size_t n, std::size_t k);

} // namespace Mirath::Morphing
