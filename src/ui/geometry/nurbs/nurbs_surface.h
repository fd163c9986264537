#pragma once

// A rational B-spline surface in the plane or in space. The first direction, u, counts the rows of its net;
// the second, v, runs along a row. Data that make no surface give an invalid, empty one, on which nothing has
// an effect; nothing throws. Even reading fills its caches, so it belongs to one thread at a time.

#include "core/math/vector.h"
#include "core/system/smart_ptr.h"
#include "ui/geometry/nurbs/control_bounds.h"
#include "ui/geometry/nurbs/control_lines.h"
#include "ui/geometry/nurbs/nurbs_basis_evaluator.h"

#include <cstdint>
#include <optional>
#include <span>
#include <type_traits>
#include <vector>

namespace Mirath::Morphing {

enum class Direction { U, V };

[[nodiscard]] constexpr Direction across(Direction direction) {
    return direction == Direction::U ? Direction::V : Direction::U;
}

template <typename T, std::size_t N>
using ControlNet = std::vector<std::vector<Math::Vector<T, N>>>;

// Points of a surface, row after row; a row has one u.
template <typename T, std::size_t N>
struct SampleGrid {
    std::vector<Math::Vector<T, N>> points;
    std::size_t rows = 0;
    std::size_t columns = 0;
};

template <typename T, std::size_t N>
class NurbsSurface {
    static_assert(std::is_same_v<T, float>, "knots are floats");

public:
    using Point = Math::Vector<T, N>;
    using Net = ControlNet<T, N>;
    using Weights = std::vector<std::vector<T>>;

    NurbsSurface() = default;
    // No weights mean weights of 1, no knots uniform knots.
    NurbsSurface(Net controlRows, Weights weightRows, std::size_t orderU, std::size_t orderV,
                 std::vector<T> knotsU = {}, std::vector<T> knotsV = {});
    // The same from arrays of rows; a null pointer or a size of 0 stands for none.
    NurbsSurface(const Point* const* controlRows, std::uint32_t rowCount, std::uint32_t rowLength,
                 const T* const* weightRows, std::uint32_t weightRowCount, std::uint32_t weightRowLength,
                 std::uint8_t orderU, std::uint8_t orderV, const T* knotsU, std::uint32_t knotCountU,
                 const T* knotsV, std::uint32_t knotCountV);

    [[nodiscard]] bool isValid() const { return !net.empty(); }
    void clear() { *this = {}; }

    [[nodiscard]] const NurbsBasisFunc& basis(Direction direction) const {
        return (direction == Direction::U ? basisU : basisV).basis();
    }
    [[nodiscard]] std::size_t order(Direction direction) const { return basis(direction).order(); }
    [[nodiscard]] const std::vector<T>& knots(Direction direction) const { return basis(direction).knots(); }
    [[nodiscard]] const Net& controlRows() const { return net; }
    [[nodiscard]] const Weights& weightRows() const { return weights; }
    [[nodiscard]] const ControlBounds<N>& controlBounds() const;

    // The lines that run in a direction, and their way back after a change.
    [[nodiscard]] ControlLines toLines(Direction direction) const;
    void setLines(Direction direction, ControlLines lines);

    // The origin where the weights add up to 0, and for an invalid surface.
    [[nodiscard]] Point pointAt(T u, T v) const;
    [[nodiscard]] Point evaluatePoint(const NurbsBasisEvaluator& u, const NurbsBasisEvaluator& v) const;
    // Samples at the Greville abscissae, each interval between them cut into that many steps (at least 1).
    // Intervals without length give no rows, an invalid surface no points.
    [[nodiscard]] SampleGrid<T, N> sample(std::size_t stepsU, std::size_t stepsV) const;

    void translate(const Point& offset);

    // These keep the shape; `ControlLines` tells their rules.
    void insertKnot(Direction direction, T value, std::size_t times);
    void insertKnots(Direction direction, std::span<const T> knots);
    bool removeKnotV(std::size_t index, T& tolerance, bool testOnly);
    bool removeKnotsV(T& tolerance);
    void elevateOrderU(std::size_t order);
    void elevateOrderV(std::size_t order);

private:
    [[nodiscard]] bool validate() const;
    template <typename Change>
    void changeLines(Direction direction, Change change);

    Net net;
    Weights weights;
    EvaluatedBasis basisU;
    EvaluatedBasis basisV;
    mutable std::optional<ControlBounds<N>> bounds;
};

extern template class NurbsSurface<float, 2>;
extern template class NurbsSurface<float, 3>;

using PlanarSurface = NurbsSurface<float, 2>;
using SurfacePtr = System::SmartPtr<PlanarSurface>;
using SurfaceList = std::vector<SurfacePtr>;

} // namespace Mirath::Morphing
