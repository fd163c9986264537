/*
 * Computes the control points, weights and knots of curves and surfaces and leaves it to the
 * constructors of `NurbsCurve` and `PlanarSurface` to judge them. A ruled surface brings both
 * curves to one order and one knot vector, then takes their points as its two rows. A sweep makes
 * one row per control point of the path from a turned, widened and moved copy of the profile; the
 * path's order and knots serve u, the profile's serve v.
 */
#include "ui/geometry/nurbs/shape_building.h"

#include "ui/geometry/nurbs/curve_editing.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace Mirath::Morphing {
namespace {

using Math::Vector2f;

constexpr float pi = std::numbers::pi_v<float>;

Vector2f tangentAt(const NurbsCurve& curve, float u) {
    Vector2f point;
    Vector2f tangent;
    curve.pointAndTangentAt(u, point, tangent);
    return tangent;
}

// The directions in which a path arrives at one of its control points and leaves it.
struct Corner {
    Vector2f before;
    Vector2f after;

    [[nodiscard]] Vector2f heading() const { return before + after; }
    // By how much a stroke would narrow here. The limit keeps sharp corners from growing spikes.
    [[nodiscard]] float miter() const { return std::max(0.3F, std::cos(angleBetween(before, after) / 2)); }
};

// `heading` and `miter` do not care which direction comes first, so a closed path may pair either
// end with the other. At the ends of an open path both directions are the same, and nothing is
// widened.
Corner cornerAt(const NurbsCurve& path, std::size_t index, bool closedPath) {
    constexpr float nearby = 0.0001F;
    const float u = grevilleAbscissa(path.knots(), path.basis().degree(), index);
    if (isInnerParameter(u))
        return {tangentAt(path, u - nearby), tangentAt(path, u + nearby)};
    return {tangentAt(path, u), tangentAt(path, closedPath ? 1 - u : u)};
}

} // namespace

CurvePtr makeLine(const Vector2f& a, const Vector2f& b) {
    return CurvePtr(new NurbsCurve({a, b}, {}, 2));
}

CurvePtr makeQuadraticSegment(const Vector2f& start, const Vector2f& control, const Vector2f& end) {
    return CurvePtr(new NurbsCurve({start, control, end}, {}, 3));
}

CurvePtr makeArc(float radius, float sweep, float start) {
    sweep = std::clamp(sweep, -2 * pi, 2 * pi);
    // One piece spans at most a quarter turn: a sweep of 4 exceeds pi but not 3 * pi / 2, so it
    // takes three pieces and seven points.
    int arcs = 1;
    while (arcs < 4 && std::abs(sweep) > static_cast<float>(arcs) * pi / 2)
        ++arcs;

    std::vector<float> knots(3, 0);
    for (int arc = 1; arc <= arcs; ++arc)
        knots.insert(knots.end(), arc < arcs ? 2 : 3, static_cast<float>(arc) / static_cast<float>(arcs));

    // Every other point lies on the circle; those between are where the tangents of their neighbours cross.
    const float half = sweep / static_cast<float>(2 * arcs);
    std::vector<Vector2f> points;
    std::vector<float> weights;
    for (int i = 0; i <= 2 * arcs; ++i) {
        const float angle = start + static_cast<float>(i) * half;
        // `half` is at most pi / 4 in size, so this weight stays at about 0.707 or more. For a
        // quarter turn of radius 2 the middle point lies 2 / 0.707 = 2.83 from the origin.
        weights.push_back(i % 2 == 0 ? 1 : std::cos(half));
        points.push_back(radius * Vector2f(std::cos(angle), std::sin(angle)) / weights.back());
    }
    return CurvePtr(new NurbsCurve(std::move(points), std::move(weights), 3, std::move(knots)));
}

SurfacePtr ruledSurface(const NurbsCurve& a, const NurbsCurve& b, float tolerance) {
    NurbsCurve first = a;
    NurbsCurve second = b;
    // Orders go first: end knots repeat as often as the order says, so knots can agree only
    // between equal orders.
    makeSameOrder(first, second);
    makeSameKnots(first, second, tolerance);
    return SurfacePtr(new PlanarSurface({first.controlPoints(), second.controlPoints()},
                                        {first.weights(), second.weights()}, 2, first.order(), {},
                                        first.knots()));
}

SurfacePtr sweepSurface(const NurbsCurve& profile, const NurbsCurve& path, const Vector2f& pivot,
                        bool closedPath) {
    const Vector2f firstHeading = tangentAt(path, 0);
    PlanarSurface::Net rows;
    PlanarSurface::Weights weightRows;
    for (std::size_t i = 0; i < path.controlPoints().size(); ++i) {
        const Corner corner = cornerAt(path, i, closedPath);
        const float pathWeight = path.weights()[i];
        // On an arc, a middle point of weight 0.707 widens its section by 1.414, which puts the
        // offset points where the tangents of the offset circle cross.
        const float scale = 1 / (corner.miter() * pathWeight);

        NurbsCurve section = profile;
        // The pivot goes to the origin first, since the turn and the scaling both work about the
        // origin.
        section.translate(-pivot);
        rotateCurveBetween(section, firstHeading, corner.heading(), {});
        section.mapPoints([&](const Vector2f& point) { return point * scale + path.controlPoints()[i]; });
        rows.push_back(section.controlPoints());
        for (float& weight : weightRows.emplace_back(profile.weights()))
            weight *= pathWeight;
    }
    return SurfacePtr(new PlanarSurface(std::move(rows), std::move(weightRows), path.order(), profile.order(),
                                        path.knots(), profile.knots()));
}

void addSweptStroke(SurfaceList& surfaces, const NurbsCurve& profile, const NurbsCurve& path) {
    if (!path.isValid())
        return;
    NurbsCurve turned = profile;
    // `sweepSurface` turns sections only relative to the path's first heading, so the profile must
    // face that way beforehand.
    rotateCurveBetween(turned, {1, 0}, tangentAt(path, 0), {});
    surfaces.push_back(sweepSurface(turned, path, {}, true));
}

} // namespace Mirath::Morphing
