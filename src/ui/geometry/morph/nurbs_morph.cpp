/*
 * Blends two shapes after refining them to the same structure. The constructor does the costly
 * matching once; each `morph` then lets the approximator place the control points, moves the
 * weights linearly and builds a new shape on the common orders and knots. Surfaces and curves take
 * the same steps.
 */
#include "ui/geometry/morph/nurbs_morph.h"

#include "ui/geometry/nurbs/curve_editing.h"
#include "ui/geometry/nurbs/surface_editing.h"

#include <utility>

namespace Mirath::Morphing {
namespace {

// Starts from the source's weights and changes them in place: from 1 to 5 at 0.25 gives 2.
// `target` must be at least as long.
void moveWeights(std::vector<float>& weights, const std::vector<float>& target, float t) {
    for (std::size_t i = 0; i < weights.size(); ++i)
        weights[i] += t * (target[i] - weights[i]);
}

} // namespace

template <typename T, std::size_t N>
NurbsMorph<T, N>::NurbsMorph(Shape from, Shape to, MorphPath<T, N> morphPath,
                             const System::SmartPtr<Approximator<T, N>>& pointApproximator)
    : source(std::move(from)),
      target(std::move(to)),
      path(std::move(morphPath)),
      approximator(pointApproximator) {
    const bool rowsCorrespond = makeCompatible(source, target, Direction::U);
    // The call comes before `rowsCorrespond`, since `&&` would otherwise skip matching V when U
    // has failed.
    isMatched = makeCompatible(source, target, Direction::V) && rowsCorrespond;
    approximator->prepare(source.controlRows(), target.controlRows(), path);
}

template <typename T, std::size_t N>
auto NurbsMorph<T, N>::morph(T t) const -> Shape {
    // Returning the sides themselves avoids rounding at the ends, and works for sides that do not
    // match.
    if (t == 0 || t == 1)
        return t == 0 ? source : target;
    if (!isMatched)
        return {};

    // The copy gives the output the shape that the approximator expects; it writes into the rows
    // without resizing them.
    typename Shape::Net net = source.controlRows();
    approximator->approximateSurface(t, source.controlRows(), target.controlRows(), path, net);
    typename Shape::Weights weights = source.weightRows();
    for (std::size_t row = 0; row < weights.size(); ++row)
        moveWeights(weights[row], target.weightRows()[row], t);
    // Matched sides have the same orders and knots, so the source's serve for both.
    return {std::move(net),
            std::move(weights),
            source.order(Direction::U),
            source.order(Direction::V),
            source.knots(Direction::U),
            source.knots(Direction::V)};
}

// The template bodies are in this source file, so another type or dimension needs its own line
// here.
template class NurbsMorph<float, 2>;
template class NurbsMorph<float, 3>;

NurbsCurveMorph::NurbsCurveMorph(Shape from, Shape to, MorphPath<float, 2> morphPath,
                                 const System::SmartPtr<Approximator<float, 2>>& pointApproximator)
    : source(std::move(from)),
      target(std::move(to)),
      path(std::move(morphPath)),
      approximator(pointApproximator) {
    isMatched = makeCompatible(source, target, 0);
    approximator->prepareCurve(source.controlPoints(), target.controlPoints(), path);
}

NurbsCurve NurbsCurveMorph::morph(float t) const {
    if (t == 0 || t == 1)
        return t == 0 ? source : target;
    if (!isMatched)
        return {};

    std::vector<Shape::Point> points = source.controlPoints();
    approximator->approximateCurve(t, source.controlPoints(), target.controlPoints(), path, points);
    std::vector<float> weights = source.weights();
    moveWeights(weights, target.weights(), t);
    return {std::move(points), std::move(weights), source.order(), source.knots()};
}

} // namespace Mirath::Morphing
