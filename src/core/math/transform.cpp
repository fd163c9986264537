/*
 * Recovers a quaternion from a rotation matrix and builds a view matrix, with matrix elements
 * stored row by row.
 */
#include "core/math/transform.h"

namespace Mirath::Math {

Quaternionf rotationOf(const Matrix4f& m) {
    const float trace = m[0] + m[5] + m[10];
    Quaternionf q;
    if (trace > 0) {
        const float root = std::sqrt(trace + 1.0F);
        const float f = 0.5F / root;
        q = {(m[9] - m[6]) * f, (m[2] - m[8]) * f, (m[4] - m[1]) * f, 0.5F * root};
    } else if (m[0] > m[5] && m[0] > m[10]) {
        const float root = std::sqrt(1.0F + m[0] - m[5] - m[10]);
        const float f = 0.5F / root;
        q = {0.5F * root, (m[1] + m[4]) * f, (m[2] + m[8]) * f, (m[9] - m[6]) * f};
    } else if (m[5] > m[10]) {
        const float root = std::sqrt(1.0F + m[5] - m[0] - m[10]);
        const float f = 0.5F / root;
        q = {(m[1] + m[4]) * f, 0.5F * root, (m[6] + m[9]) * f, (m[2] - m[8]) * f};
    } else {
        const float root = std::sqrt(1.0F + m[10] - m[0] - m[5]);
        const float f = 0.5F / root;
        q = {(m[2] + m[8]) * f, (m[6] + m[9]) * f, 0.5F * root, (m[4] - m[1]) * f};
    }
    // Removes the rounding error left in the length.
    return normalized(q);
}

// `up` needs no unit length but must not be parallel to the line of sight, or `side` and `top`
// become zero. `top` is already of unit length, as `back` and `side` are perpendicular.
Matrix4f lookAt(const Vector3f& eye, const Vector3f& target, const Vector3f& up) {
    const Vector3f back = normalized(eye - target);
    const Vector3f side = normalized(cross(up, back));
    const Vector3f top = cross(back, side);
    return {side.x, side.y, side.z, -dot(side, eye), top.x, top.y, top.z, -dot(top, eye),
            back.x, back.y, back.z, -dot(back, eye), 0,     0,     0,     1};
}

} // namespace Mirath::Math
