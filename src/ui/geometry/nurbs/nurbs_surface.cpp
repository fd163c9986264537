/*
 * Evaluates, samples and edits a rational surface given by a net of control points, equally shaped
 * weights and one basis per direction. A point comes from combining the functions of both bases,
 * and `sample` does this over a grid of parameters. Knot and order edits turn the net into lines
 * along one direction, change these together with their basis, and write them back through
 * `setLines`. The shape of the net must match the counts of both bases throughout, which
 * `validate` checks on construction.
 */
#include "ui/geometry/nurbs/nurbs_surface.h"

#include <algorithm>
#include <utility>

namespace Mirath::Morphing {
namespace {

template <typename Element>
std::vector<Element> copyArray(const Element* elements, std::size_t count) {
    // A null pointer gives an empty array, which asks for the defaults: uniform knots here, or
    // weights of 1 through `copyRows`.
    return elements != nullptr ? std::vector<Element>(elements, elements + count) : std::vector<Element>();
}

template <typename Element>
std::vector<std::vector<Element>> copyRows(const Element* const* rows, std::size_t count,
                                           std::size_t length) {
    std::vector<std::vector<Element>> copy;
    // A null first row counts as no array at all. A later null row is copied as an empty one, so
    // its length is wrong and `validate` turns the surface down.
    if (rows == nullptr || count == 0 || length == 0 || rows[0] == nullptr)
        return copy;
    for (const Element* const row : std::span(rows, count))
        copy.push_back(copyArray(row, length));
    return copy;
}

template <typename Rows>
bool hasShape(const Rows& rows, std::size_t count, std::size_t length) {
    return rows.size() == count &&
           std::all_of(rows.begin(), rows.end(), [length](const auto& row) { return row.size() == length; });
}

// A row of the net holds one u, so the lines in u are its columns.
std::pair<std::size_t, std::size_t> rowAndColumn(Direction direction, std::size_t line, std::size_t index) {
    return direction == Direction::U ? std::pair{index, line} : std::pair{line, index};
}

// Rows leave out the intervals that have no length; columns keep them.
std::vector<float> sampleParameters(const NurbsBasisFunc& basis, std::size_t steps, Direction direction) {
    // End knots beyond the order belong to control points that have no say.
    const std::size_t first = basis.multiplicity(0) - basis.order();
    // Both bounds are indices of control points, `last` included. The subtractions need a valid
    // basis, whose ends hold at least `order` knots; otherwise they would wrap.
    const std::size_t last = basis.knots().size() - basis.multiplicity(1) - 1;
    steps = std::max<std::size_t>(steps, 1);

    std::vector<float> parameters;
    parameters.reserve((last - first) * steps + 1);
    // Divides the stretch between neighbouring Greville abscissae into `steps` parts. For order 3
    // and knots 0, 0, 0, 0.5, 1, 1, 1 these are 0, 0.25, 0.75, 1, so 2 steps give 0, 0.125, 0.25,
    // 0.5, 0.75, 0.875, 1.
    for (std::size_t i = first; i < last; ++i) {
        float parameter = grevilleAbscissa(basis.knots(), basis.degree(), i);
        const float end = grevilleAbscissa(basis.knots(), basis.degree(), i + 1);
        const float step = (end - parameter) / static_cast<float>(steps);
        // An inner knot with `order` copies makes two abscissae equal. With order 2, knots 0, 0,
        // 0.5, 0.5, 1, 1 and one step, rows get 0, 0.5, 1 and columns 0, 0.5, 0.5, 1. The number
        // of columns thus depends only on the control points and the steps.
        for (std::size_t s = 0; s < steps && (direction == Direction::V || parameter != end); ++s) {
            parameters.push_back(parameter);
            parameter += step;
        }
    }
    // Added as a constant, since repeated steps could miss the end by a rounding error.
    parameters.push_back(1);
    return parameters;
}

} // namespace

// The bases take their counts from `net`, which therefore has to be filled before them. Default
// weights copy the length of the first row; if the rows differ in length, `validate` fails and the
// surface is cleared.
template <typename T, std::size_t N>
NurbsSurface<T, N>::NurbsSurface(Net controlRows, Weights weightRows, std::size_t orderU, std::size_t orderV,
                                 std::vector<T> knotsU, std::vector<T> knotsV)
    : net(std::move(controlRows)),
      weights(std::move(weightRows)),
      basisU(NurbsBasisFunc(net.size(), orderU, std::move(knotsU))),
      basisV(NurbsBasisFunc(net.empty() ? 0 : net.front().size(), orderV, std::move(knotsV))) {
    if (weights.empty() && !net.empty())
        weights.assign(net.size(), std::vector<T>(net.front().size(), 1));
    if (!validate())
        clear();
}

template <typename T, std::size_t N>
NurbsSurface<T, N>::NurbsSurface(const Point* const* controlRows, std::uint32_t rowCount,
                                 std::uint32_t rowLength, const T* const* weightRows,
                                 std::uint32_t weightRowCount, std::uint32_t weightRowLength,
                                 std::uint8_t orderU, std::uint8_t orderV, const T* knotsU,
                                 std::uint32_t knotCountU, const T* knotsV, std::uint32_t knotCountV)
    : NurbsSurface(copyRows(controlRows, rowCount, rowLength),
                   copyRows(weightRows, weightRowCount, weightRowLength), orderU, orderV,
                   copyArray(knotsU, knotCountU), copyArray(knotsV, knotCountV)) {}

template <typename T, std::size_t N>
bool NurbsSurface<T, N>::validate() const {
    // An invalid basis has a count of 0, so this also rejects bad orders and knots.
    const std::size_t rows = basis(Direction::U).count();
    const std::size_t columns = basis(Direction::V).count();
    return rows > 0 && columns > 0 && hasShape(net, rows, columns) && hasShape(weights, rows, columns);
}

template <typename T, std::size_t N>
const ControlBounds<N>& NurbsSurface<T, N>::controlBounds() const {
    if (!bounds) {
        bounds = isValid() ? ControlBounds<N>{net[0][0], net[0][0]} : ControlBounds<N>{};
        for (const auto& row : net)
            for (const Point& point : row)
                bounds->include(point);
    }
    return *bounds;
}

template <typename T, std::size_t N>
ControlLines NurbsSurface<T, N>::toLines(Direction direction) const {
    // There is one line for each control point across the direction. A net of 4 rows and 3 columns
    // gives 3 lines of 4 points in u, or 4 lines of 3 points in v.
    ControlLines result{basis(direction), std::vector<ControlLine>(basis(across(direction)).count())};
    for (std::size_t line = 0; line < result.lines.size(); ++line) {
        result.lines[line].reserve(result.basis.count());
        for (std::size_t i = 0; i < result.basis.count(); ++i) {
            const auto [row, column] = rowAndColumn(direction, line, i);
            result.lines[line].emplace_back(net[row][column], weights[row][column]);
        }
    }
    return result;
}

// Replaces the basis of one direction only, so the number of lines must still equal the count
// across it. The new basis has to be in place before the net is resized, as the sizes are read
// from it. Points left over from the old net may then sit in wrong places until the loops below
// overwrite them.
template <typename T, std::size_t N>
void NurbsSurface<T, N>::setLines(Direction direction, ControlLines lines) {
    if (!isValid() || !lines.basis.isValid()) {
        clear();
        return;
    }
    (direction == Direction::U ? basisU : basisV) = std::move(lines.basis);
    bounds.reset();
    net.resize(basis(Direction::U).count());
    weights.resize(net.size());
    for (std::size_t row = 0; row < net.size(); ++row) {
        net[row].resize(basis(Direction::V).count());
        weights[row].resize(net[row].size());
    }
    for (std::size_t line = 0; line < lines.lines.size(); ++line) {
        for (std::size_t i = 0; i < lines.lines[line].size(); ++i) {
            const auto [row, column] = rowAndColumn(direction, line, i);
            net[row][column] = lines.lines[line][i].point<N>();
            weights[row][column] = static_cast<T>(lines.lines[line][i].weight);
        }
    }
}

template <typename T, std::size_t N>
auto NurbsSurface<T, N>::pointAt(T u, T v) const -> Point {
    // On an invalid surface the ranges are empty, the weight stays 0 and the result is a default
    // point.
    return evaluatePoint(basisU.at(u), basisV.at(v));
}

template <typename T, std::size_t N>
auto NurbsSurface<T, N>::evaluatePoint(const NurbsBasisEvaluator& u, const NurbsBasisEvaluator& v) const
    -> Point {
    Point sum;
    T weight = 0;
    for (std::size_t i = u.range().first; i < u.range().last; ++i) {
        for (std::size_t j = v.range().first; j < v.range().last; ++j) {
            // At an inner knot the closed spans can double the values, but `sum` and `weight` grow
            // by the same factor and the division removes it.
            const T share = u.value(i) * v.value(j) * weights[i][j];
            weight += share;
            sum += share * net[i][j];
        }
    }
    return weight != 0 ? sum / weight : Point();
}

template <typename T, std::size_t N>
SampleGrid<T, N> NurbsSurface<T, N>::sample(std::size_t stepsU, std::size_t stepsV) const {
    if (!isValid())
        return {};
    const std::vector<float> rows = sampleParameters(basis(Direction::U), stepsU, Direction::U);
    // The columns are evaluated once and reused for every row, so a grid of 10 by 20 takes 30
    // evaluations of a basis instead of 400. The span refers to evaluators inside `basisV`, so
    // `atEach` must not be called on it again before the grid is done.
    const auto columns = basisV.atEach(sampleParameters(basis(Direction::V), stepsV, Direction::V));

    SampleGrid<T, N> grid{{}, rows.size(), columns.size()};
    grid.points.reserve(grid.rows * grid.columns);
    for (const float u : rows) {
        const NurbsBasisEvaluator& row = basisU.at(u);
        // The points lie row after row: the one at row r and column c has index r * `columns` + c.
        for (const NurbsBasisEvaluator& column : columns)
            grid.points.push_back(evaluatePoint(row, column));
    }
    return grid;
}

template <typename T, std::size_t N>
void NurbsSurface<T, N>::translate(const Point& offset) {
    for (auto& row : net)
        for (Point& point : row)
            point += offset;
    bounds.reset();
}

// `change` may alter the basis and the length of the lines but not their number, which belongs to
// the other direction. The edit works on a copy that `setLines` writes back, even when nothing was
// changed.
template <typename T, std::size_t N>
template <typename Change>
void NurbsSurface<T, N>::changeLines(Direction direction, Change change) {
    ControlLines lines = toLines(direction);
    change(lines);
    setLines(direction, std::move(lines));
}

template <typename T, std::size_t N>
void NurbsSurface<T, N>::insertKnot(Direction direction, T value, std::size_t times) {
    // The lines share one basis, so a knot can't go into a single line: it affects the net across
    // its full width.
    changeLines(direction, [&](ControlLines& lines) { lines.insertKnot(value, times); });
}

template <typename T, std::size_t N>
void NurbsSurface<T, N>::insertKnots(Direction direction, std::span<const T> knots) {
    changeLines(direction, [&](ControlLines& lines) { lines.insertKnots(knots); });
}

template <typename T, std::size_t N>
bool NurbsSurface<T, N>::removeKnotV(std::size_t index, T& tolerance, bool testOnly) {
    // Set from inside the lambda, because `changeLines` returns nothing. There is one answer for
    // all rows, as they lose a knot together or not at all.
    bool removed = false;
    changeLines(Direction::V,
                [&](ControlLines& rows) { removed = rows.removeKnot(index, tolerance, 1, testOnly); });
    return removed;
}

template <typename T, std::size_t N>
bool NurbsSurface<T, N>::removeKnotsV(T& tolerance) {
    bool removed = false;
    changeLines(Direction::V, [&](ControlLines& rows) { removed = rows.removeKnots(tolerance); });
    return removed;
}

template <typename T, std::size_t N>
void NurbsSurface<T, N>::elevateOrderU(std::size_t order) {
    changeLines(Direction::U, [&](ControlLines& columns) { columns.elevateOrder(order); });
}

template <typename T, std::size_t N>
void NurbsSurface<T, N>::elevateOrderV(std::size_t order) {
    changeLines(Direction::V, [&](ControlLines& rows) { rows.elevateOrder(order); });
}

// The member templates are defined in this source file, so other files can link only against the
// instantiations named here. Another dimension needs its own line.
template class NurbsSurface<float, 2>;
template class NurbsSurface<float, 3>;

} // namespace Mirath::Morphing
