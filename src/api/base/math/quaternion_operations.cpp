/*
 * Makes, combines and interpolates quaternions on top of the helpers in core/math. Overloads that
 * take separate components pack them into a Vector3f and forward, so each calculation exists once.
 * The rotate functions build a quaternion with the matching create function and multiply it into
 * the one they are given. Only the spherical interpolation does its own arithmetic here, choosing
 * between three formulas by the angle between its two ends.
 */
#include "api/base/math/quaternion_operations.h"

#include "core/math/rotations.h"

#include <numbers>

namespace Qenx {

namespace Math = Mirath::Math;
using Math::Axis;
using Math::Quaternionf;
using Math::RotationOrder;

namespace {

float sine(float angle) {
    return static_cast<float>(std::sin(static_cast<double>(angle)));
}

} // namespace

Quaternion QuaternionOperations::createRotationX(float angle) {
    return axisQuaternion(Axis::X, angle);
}

Quaternion QuaternionOperations::createRotationY(float angle) {
    return axisQuaternion(Axis::Y, angle);
}

Quaternion QuaternionOperations::createRotationZ(float angle) {
    return axisQuaternion(Axis::Z, angle);
}

Quaternion QuaternionOperations::createRotationAxis(float x, float y, float z, float angle) {
    // The braces make a Vector3f, and the two remaining arguments select the overload below.
    return createRotationAxis({x, y, z}, angle);
}

Quaternion QuaternionOperations::createRotationAxis(const Vector3f& axis, float angle) {
    return axisQuaternion(axis, angle);
}

Quaternion QuaternionOperations::createRotationEuler(float x, float y, float z, int order) {
    return createRotationEuler({x, y, z}, order);
}

Quaternion QuaternionOperations::createRotationEuler(const Vector3f& angles, int order) {
    // The number must be that of a RotationOrder value, because the cast does not check it.
    return eulerQuaternion(angles, static_cast<RotationOrder>(order));
}

void QuaternionOperations::rotateX(Quaternion& q, float angle) {
    // The new rotation is the left factor, here and in the other rotate functions. The quaternion
    // product does not commute, so swapping the factors would give a different rotation.
    q = createRotationX(angle) * q;
}

void QuaternionOperations::rotateY(Quaternion& q, float angle) {
    q = createRotationY(angle) * q;
}

void QuaternionOperations::rotateZ(Quaternion& q, float angle) {
    q = createRotationZ(angle) * q;
}

void QuaternionOperations::rotateAxis(Quaternion& q, float x, float y, float z, float angle) {
    rotateAxis(q, {x, y, z}, angle);
}

void QuaternionOperations::rotateAxis(Quaternion& q, const Vector3f& axis, float angle) {
    q = createRotationAxis(axis, angle) * q;
}

void QuaternionOperations::rotateEuler(Quaternion& q, float x, float y, float z, int order) {
    rotateEuler(q, {x, y, z}, order);
}

void QuaternionOperations::rotateEuler(Quaternion& q, const Vector3f& angles, int order) {
    q = createRotationEuler(angles, order) * q;
}

Vector3f QuaternionOperations::transformVector(const Quaternion& q, const Vector3f& v) {
    return rotated(v, q);
}

Vector3f QuaternionOperations::getEulerAnglesXYZ(const Quaternion& q) {
    return eulerAnglesXYZ(q);
}

void QuaternionOperations::interpolateSpherically(Quaternion& q, const Quaternion& other, float t,
                                                  float threshold) {
    // A quaternion and its negative stand for the same rotation. Flipping the start when the dot
    // product is negative takes the shorter arc, and it matches the absolute value in the next
    // line.
    const Quaternionf from = dot(q, other) < 0 ? -q : Quaternionf(q);
    const float cosine = std::abs(dot(q, other));
    // As the cosine is at least 0, a threshold below 1 leads here only when the cosine is NaN,
    // which the negated comparison lets through.
    if (!(1.0F + cosine > threshold)) {
        constexpr float pi = std::numbers::pi_v<float>;
        // Swapping components in pairs with one sign changed gives a quaternion at right angles to
        // the start: -xy + yx - zw + wz is 0. The weights then run from 1 and 0 at t = 0 to 0 and
        // 1 at t = 0.5.
        const Quaternionf perpendicular(-from.y, from.x, -from.w, from.z);
        q = from * sine((0.5F - t) * pi) + perpendicular * sine(t * pi);
    } else if (threshold > 1.0F - cosine ||
               cosine >= 1.0F) { // without an arc, its sine would be a divisor of 0
        // With a threshold of 0.05 and a cosine of 0.97, 0.05 > 0.03 leads here. The blend is not
        // normalized: halfway between unit quaternions its length is then about 0.992.
        q = from * (1.0F - t) + other * t;
    } else {
        const auto angle = static_cast<float>(std::acos(static_cast<double>(cosine)));
        // For a cosine of 0.5 the angle is 60 degrees, and at t = 0.5 both weights are sin 30 /
        // sin 60, about 0.577, which keeps unit length.
        q = from * (sine((1.0F - t) * angle) / sine(angle)) + other * (sine(t * angle) / sine(angle));
    }
}

} // namespace Qenx
