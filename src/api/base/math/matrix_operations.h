/*
 * Declares 4x4 matrix operations as static functions, so no object is needed to call them. They
 * come in two styles. Those that return nothing take the matrix by non-const reference and write
 * their result over it; the others leave their arguments alone and return a value marked
 * nodiscard, so dropping that result draws a compiler warning. Rotations exist in both styles: the
 * rotate functions change a matrix that is already there, the createRotation functions make one
 * from their arguments alone.
 */
#pragma once

// What Java can do with a 4x4 matrix; jni/base/mathematics.i says what each operation means. Pure functions,
// for any thread. The rotation block is the upper left 3x3.

#include "api/base/value_types.h"

namespace Qenx {

struct MatrixOperations {
    [[nodiscard]] static bool isIdentity(const Matrix4f& m);
    static void transpose(Matrix4f& m);
    [[nodiscard]] static float getDeterminant(const Matrix4f& m);
    // A matrix whose determinant is 0 has no inverse, and the return type has no room to say so. A
    // caller that may hold such a matrix can ask getDeterminant first.
    static void inverse(Matrix4f& m);
    // The first argument is both an operand and the place of the result, so copy it beforehand if
    // its old value is still needed.
    static void multiply(Matrix4f& m, const Matrix4f& other);
    static void multiplyByElements(Matrix4f& m, const Matrix4f& other);

    // The type of the vector alone picks the overload here and in the two pairs below, and the
    // result has as many components as the argument.
    [[nodiscard]] static Vector3f transformVector(const Matrix4f& m, const Vector3f& v);
    [[nodiscard]] static Vector4f transformVector(const Matrix4f& m, const Vector4f& v);
    [[nodiscard]] static Vector3f rotateVector(const Matrix4f& m, const Vector3f& v);
    [[nodiscard]] static Vector4f rotateVector(const Matrix4f& m, const Vector4f& v);
    [[nodiscard]] static Vector3f translateVector(const Matrix4f& m, const Vector3f& v);
    [[nodiscard]] static Vector4f translateVector(const Matrix4f& m, const Vector4f& v);
    [[nodiscard]] static Vector3f getTranslation(const Matrix4f& m);
    [[nodiscard]] static Vector4f getFullTranslation(const Matrix4f& m);

    static void translate(Matrix4f& m, const Vector3f& offset);
    static void scale(Matrix4f& m, const Vector3f& factors);
    static void rotateX(Matrix4f& m, float angle);
    static void rotateY(Matrix4f& m, float angle);
    static void rotateZ(Matrix4f& m, float angle);
    static void rotate(Matrix4f& m, const Quaternion& q);
    // The order is a plain int, so the compiler accepts any number here.
    static void rotate(Matrix4f& m, const Vector3f& angles, int order);
    static void rotateAxis(Matrix4f& m, const Vector3f& axis, float angle);

    [[nodiscard]] static Matrix4f createRotationX(float angle);
    [[nodiscard]] static Matrix4f createRotationY(float angle);
    [[nodiscard]] static Matrix4f createRotationZ(float angle);
    [[nodiscard]] static Matrix4f createRotation(const Quaternion& q);
    [[nodiscard]] static Matrix4f createRotation(const Vector3f& angles, int order);
    [[nodiscard]] static Matrix4f createRotationAxis(const Vector3f& axis, float angle);

    [[nodiscard]] static Quaternion getQuaternion(const Matrix4f& m);
    [[nodiscard]] static Quaternion rotateQuaternion(const Matrix4f& m, const Quaternion& q);
    // The start matrix is also the result. To show several values of t between the same two ends,
    // begin each time from a copy of the start, or each call goes on from the last result.
    static void interpolateLineary(Matrix4f& m, const Matrix4f& other, float t);
    static void interpolateSpherically(Matrix4f& m, const Matrix4f& other, float t);

    // Top comes before bottom, the reverse of glOrtho and glFrustum. As all six are floats,
    // swapped arguments compile without a word.
    [[nodiscard]] static Matrix4f createOrthoRH(float left, float right, float top, float bottom,
                                                float nearPlane, float farPlane);
    // The number of arguments picks the overload: four floats mean a width and a height, six mean
    // the separate edges.
    [[nodiscard]] static Matrix4f createOrthoRH(float width, float height, float nearPlane, float farPlane);
    [[nodiscard]] static Matrix4f createOrthoLH(float left, float right, float top, float bottom,
                                                float nearPlane, float farPlane);
    [[nodiscard]] static Matrix4f createOrthoLH(float width, float height, float nearPlane, float farPlane);
    [[nodiscard]] static Matrix4f createPerspectiveRH(float left, float right, float top, float bottom,
                                                      float nearPlane, float farPlane);
    [[nodiscard]] static Matrix4f createPerspectiveRH(float width, float height, float nearPlane,
                                                      float farPlane);
    [[nodiscard]] static Matrix4f createPerspectiveLH(float left, float right, float top, float bottom,
                                                      float nearPlane, float farPlane);
    [[nodiscard]] static Matrix4f createPerspectiveLH(float width, float height, float nearPlane,
                                                      float farPlane);
    // The parameter types equal those of the width and height form, so only the name tells the
    // compiler that the first two are an angle and a ratio.
    [[nodiscard]] static Matrix4f createPerspectiveFovRH(float fovY, float aspect, float nearPlane,
                                                         float farPlane);
    [[nodiscard]] static Matrix4f createPerspectiveFovLH(float fovY, float aspect, float nearPlane,
                                                         float farPlane);
    // The right-handed and left-handed functions of a pair have equal parameter lists, so a view
    // and a projection of different handedness can be combined without any complaint from the
    // compiler.
    [[nodiscard]] static Matrix4f createLookAtRH(const Vector3f& eye, const Vector3f& target,
                                                 const Vector3f& up);
    [[nodiscard]] static Matrix4f createLookAtLH(const Vector3f& eye, const Vector3f& target,
                                                 const Vector3f& up);
};

} // namespace Qenx
