#pragma once

// Matching, joining and splitting of surfaces. A function that answers false has left its outputs alone; an
// output may be the pointer that holds an input.

#include "ui/geometry/nurbs/nurbs_surface.h"

namespace Mirath::Morphing {

// `makeSameOrder`, `makeSameKnots` and `makeCompatible` of `ControlLines`, for one direction.
bool matchSurfaceDegrees(PlanarSurface& a, PlanarSurface& b, Direction direction);
bool matchSurfaceKnots(PlanarSurface& a, PlanarSurface& b, Direction direction);
template <typename T, std::size_t N>
bool makeCompatible(NurbsSurface<T, N>& a, NurbsSurface<T, N>& b, Direction direction);

// `a` up to the parameter `fraction` (0.5 unless strictly between 0 and 1), and then `b`. In v the last
// column of `a` takes the place of the first of `b`. In u the rows do, and must coincide in every point: the
// two halves of a ring meet at their corners, but not in between.
bool joinSurfaces(const PlanarSurface& a, const PlanarSurface& b, Direction direction, SurfacePtr& out,
                  float fraction);
// The parts before and after `fraction` in u, which lies strictly between 0 and 1.
bool splitSurface(const PlanarSurface& surface, SurfacePtr& outA, SurfacePtr& outB, float fraction);

} // namespace Mirath::Morphing
