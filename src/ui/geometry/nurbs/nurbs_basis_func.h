#pragma once

// The B-spline basis of a curve, or of one direction of a surface: an order and a clamped knot vector from 0
// to 1. A plain value. One that fails validation is invalid: it has order 1 and no knots.

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace Mirath::Morphing {

inline constexpr std::size_t maxOrder = 12;

// Strictly between the two ends of every curve and surface; NaN is not.
[[nodiscard]] constexpr bool isInnerParameter(float u) {
    return u > 0 && u < 1;
}

// The basis functions [first, last).
struct BasisRange {
    std::uint32_t first = 0;
    std::uint32_t last = 0;

    friend bool operator==(const BasisRange&, const BasisRange&) = default;
};

class NurbsBasisFunc {
public:
    NurbsBasisFunc() = default;
    // The order is the degree plus 1. No knots ask for uniform ones; others are normalised to [0, 1].
    NurbsBasisFunc(std::size_t count, std::size_t order, std::vector<float> knots = {});

    [[nodiscard]] bool isValid() const { return !knotVector.empty(); }
    [[nodiscard]] std::size_t order() const { return basisOrder; }
    [[nodiscard]] std::size_t degree() const { return basisOrder - 1; }
    [[nodiscard]] std::size_t count() const { return isValid() ? knotVector.size() - basisOrder : 0; }
    [[nodiscard]] const std::vector<float>& knots() const { return knotVector; }
    [[nodiscard]] std::vector<float> distinctKnots() const;
    [[nodiscard]] std::size_t multiplicity(float u) const;

    // The `order` functions that can be other than 0 at `u`, which lies in [0, 1].
    [[nodiscard]] BasisRange rangeAt(float u) const;

    // Spans are closed at both ends, so at an inner knot a value is the sum of its limits from both sides.
    // Rational evaluation divides that out again; never mix these values with those of another formula.
    [[nodiscard]] float basisValue(std::size_t index, std::size_t order, float u) const;
    // The same for the functions from `first` on, at most `maxOrder` + 1 of them.
    void basisValues(std::size_t first, std::size_t order, float u, std::span<float> values) const;

    // The bookkeeping half of a knot insertion. False, and no change, unless 0 < u < 1.
    bool insertKnot(float u, std::size_t times);

private:
    struct DistinctKnot {
        float value = 0;
        BasisRange rangeAtKnot;
        BasisRange rangeBeforeKnot; // inside the span that ends here
    };

    [[nodiscard]] bool validate(std::size_t count) const;
    void normalize();
    void buildRangeTables();

    std::size_t basisOrder = 1;
    std::vector<float> knotVector;
    std::vector<DistinctKnot> rangeTables;
};

// The Greville abscissa: the parameter at which control point `index` has its say.
[[nodiscard]] float grevilleAbscissa(std::span<const float> knots, std::size_t degree, std::size_t index);

// `count` new knots in rising order, each of which halved the span that was widest then (the first on a tie).
[[nodiscard]] std::vector<float> bisectKnotSpans(std::span<const float> knots, std::size_t count);

} // namespace Mirath::Morphing
