/*
 * Builds rotations about one axis and chains three of them into Euler rotations, once for matrices
 * and once for quaternions. Both kinds share `compose`, which fixes the order of the turns, so
 * they agree for the same angles. The way back from a quaternion to angles exists for the order
 * XYZ alone.
 */
#include "core/math/rotations.h"

#include <algorithm>
#include <array>

namespace Mirath::Math {

namespace {

// The type of `about` also selects the overload of `axisRotation` or `axisQuaternion` that takes
// an `Axis`.
template <typename Rotation>
Rotation compose(const Vector3f& angles, RotationOrder order, Rotation (*about)(Axis, float)) {
    constexpr Axis X = Axis::X, Y = Axis::Y, Z = Axis::Z;
    // The rows must stay in the order of the enumerators of `RotationOrder`, whose number is the
    // row index.
    constexpr std::array<std::array<Axis, 3>, 6> orders{
        {{X, Y, Z}, {X, Z, Y}, {Y, X, Z}, {Y, Z, X}, {Z, X, Y}, {Z, Y, X}}};
    // A negative number becomes a huge unsigned one, so the single comparison below rejects it
    // too.
    const auto index = static_cast<std::size_t>(order);
    if (index >= orders.size())
        return Rotation::identity();
    // The angle is looked up by axis, not by step: in ZXY, step 0 turns about z by angles[2].
    const auto step = [&](std::size_t number) {
        const Axis axis = orders[index][number];
        return about(axis, angles[static_cast<std::size_t>(axis)]);
    };
    // The rightmost factor acts first, hence step 0 stands last.
    return step(2) * step(1) * step(0);
}

} // namespace

Matrix4f axisRotation(Axis axis, float angle) {
    // The two other axes in cyclic order: for Z they are 0 and 1, so a positive angle carries x
    // towards y; for Y they are 2 and 0, z towards x.
    const std::size_t from = (static_cast<std::size_t>(axis) + 1) % 3;
    const std::size_t to = (from + 1) % 3;
    Matrix4f m = Matrix4f::identity();
    m(from, from) = m(to, to) = std::cos(angle);
    m(to, from) = std::sin(angle);
    m(from, to) = -m(to, from);
    return m;
}

Matrix4f axisRotation(const Vector3f& axis, float angle) {
    const Vector3f a = normalized(axis);
    const float c = std::cos(angle);
    const float s = std::sin(angle);
    const float t = 1.0F - c;
    // clang-format off
    return {t * a.x * a.x + c,       t * a.x * a.y - s * a.z, t * a.x * a.z + s * a.y, 0,
            t * a.x * a.y + s * a.z, t * a.y * a.y + c,       t * a.y * a.z - s * a.x, 0,
            t * a.x * a.z - s * a.y, t * a.y * a.z + s * a.x, t * a.z * a.z + c,       0,
            0,                       0,                       0,                       1};
    // clang-format on
}

Matrix4f eulerRotation(const Vector3f& angles, RotationOrder order) {
    return compose<Matrix4f>(angles, order, axisRotation);
}

Quaternionf axisQuaternion(Axis axis, float angle) {
    // Half the angle, because `rotated` multiplies by the quaternion on both sides. Half a turn
    // about z gives (0, 0, 1, 0).
    Quaternionf q(0, 0, 0, std::cos(angle * 0.5F));
    q[static_cast<std::size_t>(axis)] = std::sin(angle * 0.5F);
    return q;
}

Quaternionf axisQuaternion(const Vector3f& axis, float angle) {
    const Vector3f v = axis * std::sin(angle * 0.5F);
    return {v.x, v.y, v.z, std::cos(angle * 0.5F)};
}

Quaternionf eulerQuaternion(const Vector3f& angles, RotationOrder order) {
    return compose<Quaternionf>(angles, order, axisQuaternion);
}

Vector3f eulerAnglesXYZ(const Quaternionf& q) {
    // The sine of the angle about y. Rounding can push it just past 1, where the arc sine would be
    // NaN without the clamp.
    const float sine = 2.0F * (q.w * q.y - q.z * q.x);
    const float aboutY = std::asin(std::clamp(sine, -1.0F, 1.0F));
    // Here the arguments of both arc tangents below would be nothing but rounding noise.
    if (std::abs(sine) > 0.999999F)
        return {2.0F * std::atan2(q.x, q.w), aboutY, 0};
    // Both arguments of each arc tangent carry the cosine of the angle about y as a common factor,
    // which cancels while it is not close to 0.
    return {std::atan2(2.0F * (q.w * q.x + q.y * q.z), 1.0F - 2.0F * (q.x * q.x + q.y * q.y)), aboutY,
            std::atan2(2.0F * (q.w * q.z + q.x * q.y), 1.0F - 2.0F * (q.y * q.y + q.z * q.z))};
}

// The last factor is the conjugate, which equals the inverse only for a unit quaternion.
Vector3f rotated(const Vector3f& v, const Quaternionf& q) {
    const Quaternionf result = q * Quaternionf(v.x, v.y, v.z, 0) * Quaternionf(-q.x, -q.y, -q.z, q.w);
    return {result.x, result.y, result.z};
}

} // namespace Mirath::Math
