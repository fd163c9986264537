/*
 * Finds where a window point falls on a layer, in the layer's own coordinates. The constructor
 * turns the point into two world planes whose common line is the ray, and `crossLayer` puts the
 * layer's points into both plane equations and solves for the two coordinates.
 */
#include "ui/widget_layers/window_ray.h"

#include <cmath>
#include <limits>

namespace Mirath::UIEngine {

using Math::Vector4d;

namespace {

using Vector3d = Math::Vector<double, 3>;

Vector4d rowOf(const Math::Matrix4d& m, std::size_t row) {
    return {m(row, 0), m(row, 1), m(row, 2), m(row, 3)};
}

Vector4d columnOf(const Matrix4f& m, std::size_t column) {
    return {m(0, column), m(1, column), m(2, column), m(3, column)};
}

Vector3d crossOf(const Vector4d& a, const Vector4d& b) {
    return cross(Vector3d(a.x, a.y, a.z), Vector3d(b.x, b.y, b.z));
}

// An orthographic camera gives all points the same fourth component; its view begins at its near plane, on
// which a layer may lie.
Vector4d getFrontPlane(const Math::Matrix4d& viewProjection) {
    // With w = 1, a point on the near plane has z = -1 and gives -1 + 1.000001, just above 0, so
    // it counts as in front.
    constexpr double withTolerance = 1 + 1e-6;
    const Vector4d w = rowOf(viewProjection, 3);
    const bool orthographic = w.x == 0 && w.y == 0 && w.z == 0;
    return orthographic ? rowOf(viewProjection, 2) + w * withTolerance : w;
}

} // namespace

WindowRay::WindowRay(const Math::Matrix4d& viewProjection, double x, double y)
    : column(rowOf(viewProjection, 0) - rowOf(viewProjection, 3) * x),
      row(rowOf(viewProjection, 1) - rowOf(viewProjection, 3) * y),
      front(getFrontPlane(viewProjection)) {}

PlanePoint WindowRay::crossLayer(const Matrix4f& world) const {
    constexpr float nan = std::numeric_limits<float>::quiet_NaN();
    const Vector4d axisU = columnOf(world, 0);
    const Vector4d axisV = columnOf(world, 1);
    const Vector4d origin = columnOf(world, 3);

    const Vector3d direction = crossOf(column, row);
    const Vector3d normal = crossOf(axisU, axisV);
    const double lengths = length(direction) * length(normal);
    // Written as a negation so that NaN lengths end up here too.
    if (!(lengths > 0))
        return {{nan, nan}};
    if (std::abs(dot(direction, normal)) <= Math::epsilon * lengths)
        return {{nan, nan}, true};

    // Cramer's rule for u and v. With identity matrices and the point (0.5, 0.25), the determinant
    // is 1, u is 0.5 and v is 0.25.
    const double determinant = dot(column, axisU) * dot(row, axisV) - dot(column, axisV) * dot(row, axisU);
    const double u =
        (dot(column, axisV) * dot(row, origin) - dot(column, origin) * dot(row, axisV)) / determinant;
    const double v =
        (dot(column, origin) * dot(row, axisU) - dot(column, axisU) * dot(row, origin)) / determinant;
    return {{float(u), float(v)}, false, dot(front, axisU * u + axisV * v + origin) > 0};
}

} // namespace Mirath::UIEngine
