/*
 * Edits curves by turning them into single control lines, working on those and building new curves
 * from the result. Joining and splitting fill their output pointers last, when the inputs are no
 * longer read, so an output may own an input. Rotation needs no lines and maps the control points
 * directly.
 */
#include "ui/geometry/nurbs/curve_editing.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Mirath::Morphing {
namespace {

using Math::Vector2f;
using Math::Vector3f;

// Writes both curves back whatever `match` answers, so the state in which it leaves the lines
// decides whether they change. Callers pass lambdas, because the bare name of an overloaded
// function can't be deduced as `Match`.
template <typename Match>
bool matchLines(NurbsCurve& a, NurbsCurve& b, Match match) {
    ControlLines lineA = a.toLines();
    ControlLines lineB = b.toLines();
    const bool matched = match(lineA, lineB);
    a = NurbsCurve(std::move(lineA));
    b = NurbsCurve(std::move(lineB));
    return matched;
}

} // namespace

bool makeSameOrder(NurbsCurve& a, NurbsCurve& b) {
    if (a.order() == b.order())
        return a.isValid();
    return matchLines(a, b, [](ControlLines& x, ControlLines& y) { return makeSameOrder(x, y); });
}

bool makeSameKnots(NurbsCurve& a, NurbsCurve& b, float tolerance) {
    if (a.knots() == b.knots())
        return a.isValid();
    return matchLines(a, b, [=](ControlLines& x, ControlLines& y) { return makeSameKnots(x, y, tolerance); });
}

bool makeCompatible(NurbsCurve& a, NurbsCurve& b, float tolerance) {
    return matchLines(a, b,
                      [=](ControlLines& x, ControlLines& y) { return makeCompatible(x, y, tolerance); });
}

bool joinCurves(const NurbsCurve& a, const NurbsCurve& b, CurvePtr& out, float split) {
    ControlLines joined = a.toLines();
    ControlLines next = b.toLines();
    if (!isInnerParameter(split) || !makeSameOrder(joined, next))
        return false;
    // Drops the first point of `b`, so the curve runs from the end of `a` towards the second point
    // of `b`, wherever `b` began.
    joined.append(next, split);
    out.reset(new NurbsCurve(std::move(joined)));
    return true;
}

bool splitCurve(const NurbsCurve& curve, CurvePtr& outA, CurvePtr& outB, float fraction) {
    auto parts = curve.toLines().split(fraction);
    if (!parts)
        return false;
    outA.reset(new NurbsCurve(std::move(parts->first)));
    outB.reset(new NurbsCurve(std::move(parts->second)));
    return true;
}

// Rodrigues' formula.
void rotateCurveAboutAxis(NurbsCurve& curve, const Vector3f& axis, const Vector3f& pivot, float angle) {
    const Vector3f unit = Math::normalized(axis);
    const float sine = std::sin(angle);
    const float cosine = std::cos(angle);
    curve.mapPoints([&](const Vector2f& point) {
        // The curve lies at z = 0, though the pivot need not. Half a turn about the x axis, with
        // the pivot at the origin, takes (1, 1) to (1, -1).
        const Vector3f arm = Vector3f(point, 0) - pivot;
        const Vector3f turned = arm * cosine + Math::cross(unit, arm) * sine +
                                unit * (Math::dot(unit, arm) * (1 - cosine)) + pivot;
        return Vector2f(turned.x, turned.y);
    });
}

float angleBetween(const Vector2f& from, const Vector2f& to) {
    const Vector2f a = Math::normalized(from);
    const Vector2f b = Math::normalized(to);
    // Rounding can push the product past 1, where `acos` gives NaN. From (1, 0) to (0, -1) this is
    // pi/2, and the negative cross product makes it -pi/2.
    const float angle = std::acos(std::clamp(Math::dot(a, b), -1.0F, 1.0F));
    return a.x * b.y - a.y * b.x < 0 ? -angle : angle;
}

void rotateCurveBetween(NurbsCurve& curve, const Vector2f& from, const Vector2f& to, const Vector2f& pivot) {
    rotateCurveAboutAxis(curve, {0, 0, 1}, {pivot, 0}, angleBetween(from, to));
}

} // namespace Mirath::Morphing
