#pragma once

// Builds 4x4 transformations from their parts, and reads the rotation back.

#include "core/math/matrix.h"
#include "core/math/quaternion.h"

namespace Mirath::Math {

[[nodiscard]] constexpr Matrix4f translation(const Vector3f& t) {
    return {1, 0, 0, t.x, 0, 1, 0, t.y, 0, 0, 1, t.z, 0, 0, 0, 1};
}

[[nodiscard]] constexpr Matrix4f scaling(const Vector3f& s) {
    return {s.x, 0, 0, 0, 0, s.y, 0, 0, 0, 0, s.z, 0, 0, 0, 0, 1};
}

// Replaces the upper left 3x3 block by the rotation of `q`, which may have any length but zero.
constexpr void setRotation(Matrix4f& m, const Quaternionf& q) {
    const float s = 2.0F / (q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
    m[0] = 1.0F - s * (q.y * q.y + q.z * q.z);
    m[1] = s * (q.x * q.y - q.w * q.z);
    m[2] = s * (q.x * q.z + q.w * q.y);
    m[4] = s * (q.x * q.y + q.w * q.z);
    m[5] = 1.0F - s * (q.x * q.x + q.z * q.z);
    m[6] = s * (q.y * q.z - q.w * q.x);
    m[8] = s * (q.x * q.z - q.w * q.y);
    m[9] = s * (q.y * q.z + q.w * q.x);
    m[10] = 1.0F - s * (q.x * q.x + q.y * q.y);
}

[[nodiscard]] constexpr Matrix4f rotation(const Quaternionf& q) {
    Matrix4f m = Matrix4f::identity();
    setRotation(m, q);
    return m;
}

// The unit quaternion of the upper left 3x3 block, taken from its largest diagonal element for accuracy. The
// block must be free of scale; the sign of the result is whatever that element gives.
[[nodiscard]] Quaternionf rotationOf(const Matrix4f& m);

// A view matrix that looks from `eye` to `target` down its negative z axis.
[[nodiscard]] Matrix4f lookAt(const Vector3f& eye, const Vector3f& target, const Vector3f& up);

} // namespace Mirath::Math
