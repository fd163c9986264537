/*
 * Evaluates a rational curve and edits it. Points and weights are stored apart, and a point is the
 * weighted sum of the control points divided by the sum of the weights. Edits of knots, order or
 * direction convert the curve to a single control line, let `ControlLines` do the work and build a
 * new curve from the result. Edits that only move points stay in place and must drop the cached
 * bounds.
 */
#include "ui/geometry/nurbs/nurbs_curve.h"

#include <utility>

namespace Mirath::Morphing {

// The basis takes its count from the member `points`, which is declared before it and so is
// already filled. Any mismatch of counts ends in the empty curve.
NurbsCurve::NurbsCurve(std::vector<Point> controlPoints, std::vector<float> weights, std::size_t order,
                       std::vector<float> knots)
    : points(std::move(controlPoints)),
      pointWeights(std::move(weights)),
      evaluated(NurbsBasisFunc(points.size(), order, std::move(knots))) {
    if (pointWeights.empty())
        pointWeights.assign(points.size(), 1);
    if (!isValid() || pointWeights.size() != points.size())
        *this = {};
}

NurbsCurve::NurbsCurve(ControlLines line) : evaluated(std::move(line.basis)) {
    // Leaves before touching the line, so an invalid basis goes with empty points and weights.
    if (!isValid())
        return;
    points.reserve(basis().count());
    pointWeights.reserve(basis().count());
    for (const WeightedPoint& point : line.lines.front()) {
        points.push_back(point.point<2>());
        pointWeights.push_back(static_cast<float>(point.weight));
    }
}

ControlLines NurbsCurve::toLines() const {
    ControlLines result{basis(), std::vector<ControlLine>(1)};
    ControlLine& line = result.lines.front();
    line.reserve(points.size());
    for (std::size_t i = 0; i < points.size(); ++i)
        line.emplace_back(points[i], pointWeights[i]);
    return result;
}

const ControlBounds<2>& NurbsCurve::controlBounds() const {
    if (!bounds) {
        // Starts from the first control point, so that the box doesn't take in a place where no
        // point lies.
        bounds = isValid() ? ControlBounds<2>{points.front(), points.front()} : ControlBounds<2>{};
        for (const Point& point : points)
            bounds->include(point);
    }
    return *bounds;
}

NurbsCurve::Point NurbsCurve::pointAt(float u) const {
    Point point;
    Point tangent;
    pointAndTangentAt(u, point, tangent);
    return point;
}

void NurbsCurve::pointAndTangentAt(float u, Point& point, Point& tangent) const {
    if (!isValid())
        return;
    const NurbsBasisEvaluator& functions = evaluated.at(u);
    Point sum;
    Point sumDerivative;
    float weight = 0;
    float weightDerivative = 0;
    for (std::size_t i = functions.range().first; i < functions.range().last; ++i) {
        const float share = pointWeights[i] * functions.value(i);
        const float shareDerivative = pointWeights[i] * functions.derivative(i);
        weight += share;
        sum += share * points[i];
        weightDerivative += shareDerivative;
        sumDerivative += shareDerivative * points[i];
    }
    point = weight != 0 ? sum / weight : Point();
    // The quotient rule gives (S' - W' P) / W for the point P = S / W. The last division is left
    // out, because a positive weight changes only the length, which normalising discards. The
    // constant factor in the derivatives drops out in the same way.
    tangent = Math::normalized(sumDerivative - weightDerivative * point);
}

void NurbsCurve::setControlPoint(std::size_t index, const Point& point) {
    if (index >= points.size())
        return;
    points[index] = point;
    // The cached box may have been stretched by the old point, so it is computed afresh when next
    // asked for.
    bounds.reset();
}

void NurbsCurve::translate(const Point& offset) {
    mapPoints([offset](const Point& point) { return point + offset; });
}

// Replaces the whole object, so the bounds and the evaluators' values go with the old curve.
// References to its points, weights or knots must not be kept across a call.
template <typename Change>
void NurbsCurve::changeLine(Change change) {
    ControlLines line = toLines();
    change(line);
    *this = NurbsCurve(std::move(line));
}

void NurbsCurve::reverse() {
    changeLine([](ControlLines& line) { line.reverse(); });
}

void NurbsCurve::insertKnot(float u, std::size_t times) {
    changeLine([&](ControlLines& line) { line.insertKnot(u, times); });
}

void NurbsCurve::insertKnots(std::span<const float> knots) {
    changeLine([&](ControlLines& line) { line.insertKnots(knots); });
}

bool NurbsCurve::removeKnot(std::size_t index, float& tolerance, std::size_t times, bool testOnly) {
    bool removed = false;
    // `changeLine` passes on no result, so the lambda stores it in a captured variable. With
    // `testOnly` the curve still makes the full round trip.
    changeLine([&](ControlLines& line) { removed = line.removeKnot(index, tolerance, times, testOnly); });
    return removed;
}

void NurbsCurve::elevateOrder(std::size_t order) {
    changeLine([&](ControlLines& line) { line.elevateOrder(order); });
}

} // namespace Mirath::Morphing
