#pragma once

// Matching, joining, splitting and turning of curves. A function that answers false has left its outputs
// alone; an output may be the pointer that holds an input.

#include "ui/geometry/nurbs/nurbs_curve.h"

namespace Mirath::Morphing {

// `ControlLines` tells the rules of these three.
bool makeSameOrder(NurbsCurve& a, NurbsCurve& b);
bool makeSameKnots(NurbsCurve& a, NurbsCurve& b, float tolerance);
bool makeCompatible(NurbsCurve& a, NurbsCurve& b, float tolerance);

// `a` up to the parameter `split`, which lies strictly between 0 and 1, and then `b` from the end of `a`.
bool joinCurves(const NurbsCurve& a, const NurbsCurve& b, CurvePtr& out, float split);
// The parts before and after `fraction`, which lies strictly between 0 and 1.
bool splitCurve(const NurbsCurve& curve, CurvePtr& outA, CurvePtr& outB, float fraction);

// Turns the curve in space, by radians, and keeps x and y of the result.
void rotateCurveAboutAxis(NurbsCurve& curve, const Math::Vector3f& axis, const Math::Vector3f& pivot,
                          float angle);
// From -pi to pi, counter-clockwise.
[[nodiscard]] float angleBetween(const Math::Vector2f& from, const Math::Vector2f& to);
// Turns the curve by the angle from one direction to the other.
void rotateCurveBetween(NurbsCurve& curve, const Math::Vector2f& from, const Math::Vector2f& to,
                        const Math::Vector2f& pivot);

} // namespace Mirath::Morphing
