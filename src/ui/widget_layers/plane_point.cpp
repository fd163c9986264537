/*
 * Finds the layer's coordinates u and v under a point of the window. The point gives two planes
 * that contain the ray, and the world matrix gives the layer's origin and axes. Putting the latter
 * into both plane equations leaves two linear equations for u and v. They are solved in double,
 * and only the result is narrowed.
 */
#include "ui/widget_layers/plane_point.h"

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

} // namespace

PlanePoint findPlanePoint(const Math::Matrix4d& viewProjection, const Matrix4f& world,
                          const Math::Vector<double, 2>& point) {
    constexpr float nan = std::numeric_limits<float>::quiet_NaN();
    // The ray is where two planes of the world meet: all that appears in the point's column, and in its row.
    const Vector4d depth = rowOf(viewProjection, 3);
    const Vector4d column = rowOf(viewProjection, 0) - depth * point.x;
    const Vector4d row = rowOf(viewProjection, 1) - depth * point.y;
    const Vector4d axisU = columnOf(world, 0);
    const Vector4d axisV = columnOf(world, 1);
    const Vector4d origin = columnOf(world, 3);

    const Vector3d direction = crossOf(column, row);
    const Vector3d normal = crossOf(axisU, axisV);
    const double lengths = length(direction) * length(normal);
    // Written this way round, the test also catches NaN.
    if (!(lengths > 0))
        return {{nan, nan}};
    // Both lengths are in the bound, so it limits the cosine of the angle whatever the size of the
    // layer.
    if (std::abs(dot(direction, normal)) <= Math::epsilon * lengths)
        return {{nan, nan}, true};

    // Cramer's rule for the two equations.
    const double determinant = dot(column, axisU) * dot(row, axisV) - dot(column, axisV) * dot(row, axisU);
    const double u =
        (dot(column, axisV) * dot(row, origin) - dot(column, origin) * dot(row, axisV)) / determinant;
    const double v =
        (dot(column, origin) * dot(row, axisU) - dot(column, axisU) * dot(row, origin)) / determinant;
    // The product is the point's w, which is positive in front of the camera.
    return {{float(u), float(v)}, false, dot(depth, axisU * u + axisV * v + origin) > 0};
}

} // namespace Mirath::UIEngine
