/*
 * Does the matrix arithmetic that Java asks for, much of it in place on the caller's matrix, and
 * keeps no state between calls. The in-place rotations share one path: a create method makes the
 * turn, and `turnBlock` applies it to the upper left 3x3 block. Rotating and scaling leave column
 * 3 alone, so `translate` gives the same result before or after them, while the order of rotating
 * and scaling matters. The projections are put together from a window on the near plane and a sign
 * for the viewing direction, which is how the right-handed and left-handed forms share their code.
 */
#include "api/base/math/matrix_operations.h"

#include "core/math/rotations.h"
#include "core/math/transform.h"

namespace Qenx {

namespace Math = Mirath::Math;
using Math::Axis;
using Math::RotationOrder;

namespace {

// Multiplies the turn onto the 3x3 block from the left, so it acts after whatever the block did
// before. The translation is not turned along: an object spins in place instead of circling the
// origin.
void turnBlock(Matrix4f& m, const Matrix4f& turn) {
    for (std::size_t column = 0; column < 3; ++column) {
        // The whole column is read before any of it is written, which lets the work happen in
        // place.
        const Vector3f turned = turn.transformDirection({m(0, column), m(1, column), m(2, column)});
        for (std::size_t row = 0; row < 3; ++row)
            m(row, column) = turned[row];
    }
}

// The sign of z in front of the eye. Either way the near plane lands on -1 and the far one on 1.
constexpr float rightHanded = -1;
constexpr float leftHanded = 1;

// What a projection shows of the near plane.
struct Window {
    Vector2f size;
    // Stays zero for the forms that take a width and a height, whose window is centred on the view
    // axis.
    Vector2f twiceTheCentre{};
};

// The height is top minus bottom, so a top smaller than the bottom gives a negative height and
// makes y point down. For left 0, right 200, top 0, bottom 100 the size is (200, -100) and twice
// the centre is (200, 100).
Window between(float left, float right, float top, float bottom) {
    return {{right - left, top - bottom}, {left + right, top + bottom}};
}

Matrix4f orthographic(const Window& window, float nearPlane, float farPlane, float forward) {
    Matrix4f m = Matrix4f::identity();
    for (std::size_t axis = 0; axis < 2; ++axis) {
        m(axis, axis) = 2.0F / window.size[axis];
        // Moves the window's centre to 0. With the 200 wide window that starts at 0, the scale is
        // 0.01 and the offset -1, so x = 0 lands on -1 and x = 200 on 1.
        m(axis, 3) -= window.twiceTheCentre[axis] / window.size[axis];
    }
    // Near and far are distances from the eye and must differ. Left-handed with near 1 and far 3,
    // the scale is 1 and the offset -2: z = 1 gives -1 and z = 3 gives 1.
    m(2, 2) = forward * 2.0F / (farPlane - nearPlane);
    m(2, 3) = (nearPlane + farPlane) / (nearPlane - farPlane);
    return m;
}

// The two lower rows of a perspective projection.
Matrix4f perspectiveDepth(float nearPlane, float farPlane, float forward) {
    // Relies on a default matrix being all zero, unlike the identity that the orthographic form
    // starts from: a 1 in the last corner would be added to w.
    Matrix4f m;
    m(2, 2) = forward * (nearPlane + farPlane) / (farPlane - nearPlane);
    m(2, 3) = 2.0F * nearPlane * farPlane / (nearPlane - farPlane);
    // Makes w the distance in front of the eye, by which the later division shrinks what is far.
    // Left-handed with near 1 and far 3, z = 3 gives 2 * 3 - 3 = 3, and divided by w = 3 that is
    // 1.
    m(3, 2) = forward;
    return m;
}

Matrix4f perspective(const Window& window, float nearPlane, float farPlane, float forward) {
    Matrix4f m = perspectiveDepth(nearPlane, farPlane, forward);
    for (std::size_t axis = 0; axis < 2; ++axis) {
        // The window is measured on the near plane, so moving that plane with the same size
        // changes the angle of view. With near 1 and width 2 the factor is 1.
        m(axis, axis) = 2.0F * nearPlane / window.size[axis];
        m(axis, 2) = window.twiceTheCentre[axis] / window.size[axis];
    }
    return m;
}

// Fills in the two scales that `perspectiveDepth` leaves open. The angle is the full vertical one
// in radians, and the aspect is width over height: a quarter turn gives about 1 for y, and an
// aspect of 2 then gives 0.5 for x.
Matrix4f withFieldOfView(Matrix4f m, float fovY, float aspect) {
    m(1, 1) = static_cast<float>(1.0 / std::tan(static_cast<double>(fovY * 0.5F)));
    m(0, 0) = m(1, 1) / aspect;
    return m;
}

} // namespace

bool MatrixOperations::isIdentity(const Matrix4f& m) {
    return Matrix4f::identity() == m;
}

void MatrixOperations::transpose(Matrix4f& m) {
    m = m.transposed();
}

float MatrixOperations::getDeterminant(const Matrix4f& m) {
    return m.determinant();
}

void MatrixOperations::inverse(Matrix4f& m) {
    m.invert();
}

void MatrixOperations::multiply(Matrix4f& m, const Matrix4f& other) {
    m *= other;
}

void MatrixOperations::multiplyByElements(Matrix4f& m, const Matrix4f& other) {
    // Element by element, not a matrix product; passing the same matrix twice squares each
    // element.
    for (std::size_t i = 0; i < m.size(); ++i)
        m[i] *= other[i];
}

Vector3f MatrixOperations::transformVector(const Matrix4f& m, const Vector3f& v) {
    return m.transformPoint(v);
}

Vector4f MatrixOperations::transformVector(const Matrix4f& m, const Vector4f& v) {
    return m * v;
}

Vector3f MatrixOperations::rotateVector(const Matrix4f& m, const Vector3f& v) {
    return m.transformDirection(v);
}

Vector4f MatrixOperations::rotateVector(const Matrix4f& m, const Vector4f& v) {
    // Only x, y and z are turned; w comes back as it was.
    return {m.transformDirection({v.x, v.y, v.z}), v.w};
}

Vector3f MatrixOperations::translateVector(const Matrix4f& m, const Vector3f& v) {
    return v + getTranslation(m);
}

Vector4f MatrixOperations::translateVector(const Matrix4f& m, const Vector4f& v) {
    return {v.x + m[12] * v.w, v.y + m[13] * v.w, v.z + m[14] * v.w, v.w};
}

Vector3f MatrixOperations::getTranslation(const Matrix4f& m) {
    return {m[3], m[7], m[11]};
}

// The fourth component is the matrix's own last corner, not a fixed 1.
Vector4f MatrixOperations::getFullTranslation(const Matrix4f& m) {
    return {getTranslation(m), m[15]};
}

// Adds to column 3 directly, so the offset counts along the outer axes and is neither turned nor
// scaled by the matrix.
void MatrixOperations::translate(Matrix4f& m, const Vector3f& offset) {
    for (std::size_t row = 0; row < 3; ++row)
        m(row, 3) += offset[row];
}

// Scales whole rows of the block, so the factors act along the outer axes, after any rotation
// already in it. The translation keeps its length.
void MatrixOperations::scale(Matrix4f& m, const Vector3f& factors) {
    for (std::size_t row = 0; row < 3; ++row)
        for (std::size_t column = 0; column < 3; ++column)
            m(row, column) *= factors[row];
}

void MatrixOperations::rotateX(Matrix4f& m, float angle) {
    turnBlock(m, createRotationX(angle));
}

void MatrixOperations::rotateY(Matrix4f& m, float angle) {
    turnBlock(m, createRotationY(angle));
}

void MatrixOperations::rotateZ(Matrix4f& m, float angle) {
    turnBlock(m, createRotationZ(angle));
}

void MatrixOperations::rotate(Matrix4f& m, const Quaternion& q) {
    turnBlock(m, createRotation(q));
}

void MatrixOperations::rotate(Matrix4f& m, const Vector3f& angles, int order) {
    turnBlock(m, createRotation(angles, order));
}

void MatrixOperations::rotateAxis(Matrix4f& m, const Vector3f& axis, float angle) {
    turnBlock(m, createRotationAxis(axis, angle));
}

Matrix4f MatrixOperations::createRotationX(float angle) {
    return axisRotation(Axis::X, angle);
}

Matrix4f MatrixOperations::createRotationY(float angle) {
    return axisRotation(Axis::Y, angle);
}

Matrix4f MatrixOperations::createRotationZ(float angle) {
    return axisRotation(Axis::Z, angle);
}

Matrix4f MatrixOperations::createRotation(const Quaternion& q) {
    return Math::rotation(q);
}

Matrix4f MatrixOperations::createRotation(const Vector3f& angles, int order) {
    // The number is taken as the enumeration's own, so the constants on the Java side have to
    // agree with `RotationOrder`.
    return eulerRotation(angles, static_cast<RotationOrder>(order));
}

Matrix4f MatrixOperations::createRotationAxis(const Vector3f& axis, float angle) {
    return axisRotation(axis, angle);
}

Quaternion MatrixOperations::getQuaternion(const Matrix4f& m) {
    return rotationOf(m);
}

Quaternion MatrixOperations::rotateQuaternion(const Matrix4f& m, const Quaternion& q) {
    // The matrix's rotation stands on the left, so it follows the one in q.
    return rotationOf(m) * q;
}

// Blends each element by itself: t = 0 keeps m, t = 1 gives the other, and values beyond
// extrapolate. Rotations lose their shape on the way; halfway to a half turn about z, the x and y
// axes shrink to nothing.
void MatrixOperations::interpolateLineary(Matrix4f& m, const Matrix4f& other, float t) {
    for (std::size_t i = 0; i < m.size(); ++i)
        m[i] += t * (other[i] - m[i]);
}

void MatrixOperations::interpolateSpherically(Matrix4f& m, const Matrix4f& other, float t) {
    // Both rotations are read before the block is overwritten. Going along the arc avoids the
    // shrinking of the linear blend.
    setRotation(m, slerp(rotationOf(m), rotationOf(other), t));
    // Column 3 is blended linearly, its last element included.
    for (std::size_t row = 0; row < 4; ++row)
        m(row, 3) += t * (other(row, 3) - m(row, 3));
}

Matrix4f MatrixOperations::createOrthoRH(float left, float right, float top, float bottom, float nearPlane,
                                         float farPlane) {
    return orthographic(between(left, right, top, bottom), nearPlane, farPlane, rightHanded);
}

Matrix4f MatrixOperations::createOrthoRH(float width, float height, float nearPlane, float farPlane) {
    // Without edges the centre stays zero, and a positive height makes y point up.
    return orthographic({.size = {width, height}}, nearPlane, farPlane, rightHanded);
}

Matrix4f MatrixOperations::createOrthoLH(float left, float right, float top, float bottom, float nearPlane,
                                         float farPlane) {
    return orthographic(between(left, right, top, bottom), nearPlane, farPlane, leftHanded);
}

Matrix4f MatrixOperations::createOrthoLH(float width, float height, float nearPlane, float farPlane) {
    return orthographic({.size = {width, height}}, nearPlane, farPlane, leftHanded);
}

Matrix4f MatrixOperations::createPerspectiveRH(float left, float right, float top, float bottom,
                                               float nearPlane, float farPlane) {
    return perspective(between(left, right, top, bottom), nearPlane, farPlane, rightHanded);
}

Matrix4f MatrixOperations::createPerspectiveRH(float width, float height, float nearPlane, float farPlane) {
    return perspective({.size = {width, height}}, nearPlane, farPlane, rightHanded);
}

Matrix4f MatrixOperations::createPerspectiveLH(float left, float right, float top, float bottom,
                                               float nearPlane, float farPlane) {
    return perspective(between(left, right, top, bottom), nearPlane, farPlane, leftHanded);
}

Matrix4f MatrixOperations::createPerspectiveLH(float width, float height, float nearPlane, float farPlane) {
    return perspective({.size = {width, height}}, nearPlane, farPlane, leftHanded);
}

Matrix4f MatrixOperations::createPerspectiveFovRH(float fovY, float aspect, float nearPlane, float farPlane) {
    // Takes no window, because the angle and the aspect replace its size; the view is centred on
    // the axis.
    return withFieldOfView(perspectiveDepth(nearPlane, farPlane, rightHanded), fovY, aspect);
}

Matrix4f MatrixOperations::createPerspectiveFovLH(float fovY, float aspect, float nearPlane, float farPlane) {
    return withFieldOfView(perspectiveDepth(nearPlane, farPlane, leftHanded), fovY, aspect);
}

Matrix4f MatrixOperations::createLookAtRH(const Vector3f& eye, const Vector3f& target, const Vector3f& up) {
    return lookAt(eye, target, up);
}

// Turns the right-handed view so that what lies ahead has positive z, as the left-handed
// projections expect. Negating two rows is a rotation, where negating z alone would mirror the
// picture: (1, 2, -5) in the right-handed view becomes (-1, 2, 5).
Matrix4f MatrixOperations::createLookAtLH(const Vector3f& eye, const Vector3f& target, const Vector3f& up) {
    Matrix4f m = lookAt(eye, target, up);
    for (std::size_t column = 0; column < 4; ++column) { // half a turn about the up axis
        m(0, column) = -m(0, column);
        m(2, column) = -m(2, column);
    }
    return m;
}

} // namespace Qenx
