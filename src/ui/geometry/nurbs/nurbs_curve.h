#pragma once

// A rational B-spline curve in the plane, over the parameters 0 to 1. Data that make no curve give an
// invalid, empty one, on which nothing has an effect; nothing throws. A value, usually shared through
// `CurvePtr`. Even reading fills its caches, so it belongs to one thread at a time.

#include "core/math/vector.h"
#include "core/system/smart_ptr.h"
#include "ui/geometry/nurbs/control_bounds.h"
#include "ui/geometry/nurbs/control_lines.h"
#include "ui/geometry/nurbs/nurbs_basis_evaluator.h"

#include <optional>
#include <span>
#include <vector>

namespace Mirath::Morphing {

class NurbsCurve {
public:
    using Point = Math::Vector2f;

    NurbsCurve() = default;
    // No weights mean weights of 1, no knots uniform knots.
    NurbsCurve(std::vector<Point> controlPoints, std::vector<float> weights, std::size_t order,
               std::vector<float> knots = {});
    explicit NurbsCurve(ControlLines line);

    [[nodiscard]] bool isValid() const { return basis().isValid(); }
    [[nodiscard]] const NurbsBasisFunc& basis() const { return evaluated.basis(); }
    [[nodiscard]] std::size_t order() const { return basis().order(); }
    [[nodiscard]] const std::vector<float>& knots() const { return basis().knots(); }
    [[nodiscard]] const std::vector<Point>& controlPoints() const { return points; }
    [[nodiscard]] const std::vector<float>& weights() const { return pointWeights; }
    [[nodiscard]] const ControlBounds<2>& controlBounds() const;
    [[nodiscard]] ControlLines toLines() const;

    [[nodiscard]] Point pointAt(float u) const;
    // The tangent has length 1 unless it vanishes. An invalid curve leaves both as they are.
    void pointAndTangentAt(float u, Point& point, Point& tangent) const;

    void setControlPoint(std::size_t index, const Point& point);
    // Replaces each control point by `map(point)`.
    template <typename Map>
    void mapPoints(Map map) {
        for (Point& point : points)
            point = map(point);
        bounds.reset();
    }
    void translate(const Point& offset);
    void reverse();

    // These keep the shape; `ControlLines` tells their rules.
    void insertKnot(float u, std::size_t times);
    void insertKnots(std::span<const float> knots);
    bool removeKnot(std::size_t index, float& tolerance, std::size_t times, bool testOnly);
    void elevateOrder(std::size_t order);

private:
    template <typename Change>
    void changeLine(Change change);

    std::vector<Point> points;
    std::vector<float> pointWeights;
    EvaluatedBasis evaluated;
    mutable std::optional<ControlBounds<2>> bounds;
};

using CurvePtr = System::SmartPtr<NurbsCurve>;
using CurveList = std::vector<CurvePtr>;

} // namespace Mirath::Morphing
