#pragma once

// Makes lines and arcs, and surfaces from curves. Every result is a new object, never an empty pointer; input
// that does not fit gives an invalid one.

#include "ui/geometry/nurbs/nurbs_curve.h"
#include "ui/geometry/nurbs/nurbs_surface.h"

namespace Mirath::Morphing {

[[nodiscard]] CurvePtr makeLine(const Math::Vector2f& a, const Math::Vector2f& b);
[[nodiscard]] CurvePtr makeQuadraticSegment(const Math::Vector2f& start, const Math::Vector2f& control,
                                            const Math::Vector2f& end);
// An exact arc about the origin, in radians, of at most a full turn; counter-clockwise for a positive sweep.
[[nodiscard]] CurvePtr makeArc(float radius, float sweep, float start);

// Two rows, `a` and `b`, with straight lines between them.
[[nodiscard]] SurfacePtr ruledSurface(const NurbsCurve& a, const NurbsCurve& b, float tolerance);

// Carries the profile's `pivot` along the path (u), turning the profile (v) as the path turns and widening it
// at corners.
[[nodiscard]] SurfacePtr sweepSurface(const NurbsCurve& profile, const NurbsCurve& path,
                                      const Math::Vector2f& pivot, bool closedPath);
// Appends the sweep along a closed path of a profile that is drawn for a path heading along x. An invalid
// path appends nothing.
void addSweptStroke(SurfaceList& surfaces, const NurbsCurve& profile, const NurbsCurve& path);

} // namespace Mirath::Morphing
