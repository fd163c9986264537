/*
 * Declares quaternion operations as static functions: the create functions return a new
 * quaternion, while the rotate functions and the interpolation overwrite the one passed first.
 */
#pragma once

// What Java can do with a quaternion; jni/base/mathematics.i says what each operation means. Pure functions,
// for any thread.

#include "api/base/value_types.h"

namespace Qenx {

struct QuaternionOperations {
    [[nodiscard]] static Quaternion createRotationX(float angle);
    [[nodiscard]] static Quaternion createRotationY(float angle);
    [[nodiscard]] static Quaternion createRotationZ(float angle);
    [[nodiscard]] static Quaternion createRotationAxis(float x, float y, float z, float angle);
    [[nodiscard]] static Quaternion createRotationAxis(const Vector3f& axis, float angle);
    [[nodiscard]] static Quaternion createRotationEuler(float x, float y, float z, int order);
    [[nodiscard]] static Quaternion createRotationEuler(const Vector3f& angles, int order);

    static void rotateX(Quaternion& q, float angle);
    static void rotateY(Quaternion& q, float angle);
    static void rotateZ(Quaternion& q, float angle);
    static void rotateAxis(Quaternion& q, float x, float y, float z, float angle);
    // The axis and the angle are separate arguments, and the axis is handed on as it comes,
    // without being normalized on the way.
    static void rotateAxis(Quaternion& q, const Vector3f& axis, float angle);
    static void rotateEuler(Quaternion& q, float x, float y, float z, int order);
    static void rotateEuler(Quaternion& q, const Vector3f& angles, int order);

    [[nodiscard]] static Vector3f transformVector(const Quaternion& q, const Vector3f& v);
    [[nodiscard]] static Vector3f getEulerAnglesXYZ(const Quaternion& q);
    // The first quaternion is the start and also receives the result, so repeated calls go on from
    // there: with a small threshold, an arc of 60 degrees at t = 0.5 shrinks to 30, then to 15.
    static void interpolateSpherically(Quaternion& q, const Quaternion& other, float t, float threshold);
};

} // namespace Qenx
