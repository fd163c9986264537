/*
 * Edits surfaces through their control lines: `toLines` takes out the lines of one direction, the
 * functions of `ControlLines` change them, and `setLines` puts them back. Matching changes both
 * surfaces in place, while joining and splitting work on copies and store a result only once
 * nothing can fail any more. A join in one direction first needs equal orders and knots in the
 * other, or the two nets would not fit together.
 */
#include "ui/geometry/nurbs/surface_editing.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Mirath::Morphing {
namespace {

template <typename Surface, typename Match>
bool matchLines(Surface& a, Surface& b, Direction direction, Match match) {
    // Two invalid surfaces agree in their empty knots as well, so equality alone is no success.
    // Where the bases agree, the validity of `a` speaks for both.
    if (a.knots(direction) == b.knots(direction) && a.order(direction) == b.order(direction))
        return a.isValid();
    ControlLines linesA = a.toLines(direction);
    ControlLines linesB = b.toLines(direction);
    const bool matched = match(linesA, linesB);
    a.setLines(direction, std::move(linesA));
    b.setLines(direction, std::move(linesB));
    return matched;
}

bool coincide(const std::vector<Math::Vector2f>& rowA, const std::vector<Math::Vector2f>& rowB) {
    constexpr float tolerance = 0.0001F;
    // Rows of different lengths do not coincide, because `std::equal` is given both ends. Only
    // positions are compared, not weights.
    return std::equal(rowA.begin(), rowA.end(), rowB.begin(), rowB.end(),
                      [](Math::Vector2f a, Math::Vector2f b) {
                          return std::abs(a.x - b.x) <= tolerance && std::abs(a.y - b.y) <= tolerance;
                      });
}

SurfacePtr withLines(PlanarSurface surface, Direction direction, ControlLines lines) {
    surface.setLines(direction, std::move(lines));
    return SurfacePtr(new PlanarSurface(std::move(surface)));
}

} // namespace

bool matchSurfaceDegrees(PlanarSurface& a, PlanarSurface& b, Direction direction) {
    if (a.order(direction) == b.order(direction))
        return a.isValid();
    // The early return above matters when orders agree but knots differ: `matchLines` would then
    // take out and put back lines that need no change.
    return matchLines(a, b, direction, [](ControlLines& x, ControlLines& y) { return makeSameOrder(x, y); });
}

bool matchSurfaceKnots(PlanarSurface& a, PlanarSurface& b, Direction direction) {
    return matchLines(a, b, direction,
                      [](ControlLines& x, ControlLines& y) { return makeSameKnots(x, y, 0); });
}

template <typename T, std::size_t N>
bool makeCompatible(NurbsSurface<T, N>& a, NurbsSurface<T, N>& b, Direction direction) {
    return matchLines(a, b, direction,
                      [](ControlLines& x, ControlLines& y) { return makeCompatible(x, y, 0); });
}

// The template's body is visible only here, so other sources can link to just these two
// dimensions.
template bool makeCompatible(NurbsSurface<float, 2>&, NurbsSurface<float, 2>&, Direction);
template bool makeCompatible(NurbsSurface<float, 3>&, NurbsSurface<float, 3>&, Direction);

bool joinSurfaces(const PlanarSurface& a, const PlanarSurface& b, Direction direction, SurfacePtr& out,
                  float fraction) {
    PlanarSurface first = a;
    PlanarSurface second = b;
    if (!matchSurfaceDegrees(first, second, Direction::U) ||
        !matchSurfaceDegrees(first, second, Direction::V) ||
        !matchSurfaceKnots(first, second, across(direction)))
        return false;
    // Points can be compared in pairs only now that the rows share their order and knots in v. The
    // successful matches also mean that both nets have rows.
    if (direction == Direction::U && !coincide(first.controlRows().back(), second.controlRows().front()))
        return false;

    ControlLines joined = first.toLines(direction);
    joined.append(second.toLines(direction), isInnerParameter(fraction) ? fraction : 0.5F);
    out = withLines(std::move(first), direction, std::move(joined));
    return true;
}

bool splitSurface(const PlanarSurface& surface, SurfacePtr& outA, SurfacePtr& outB, float fraction) {
    auto parts = surface.toLines(Direction::U).split(fraction);
    if (!parts)
        return false;
    // Both are made before either is stored, since an output may be the last owner of `surface`.
    const SurfacePtr before = withLines(surface, Direction::U, std::move(parts->first));
    outB = withLines(surface, Direction::U, std::move(parts->second));
    // Storing `outB` may already have destroyed `surface`, so nothing may read it from here on.
    outA = before;
    return true;
}

} // namespace Mirath::Morphing
