%{
#include "api/base/math/angle_converter.h"
#include "api/base/math/box_operations.h"
#include "api/base/math/matrix_operations.h"
#include "api/base/math/quaternion_operations.h"
%}

%rename(QEQenxMatrix4f) Qenx::MatrixOperations;
%rename(QEQenxQuaternion) Qenx::QuaternionOperations;
%rename(QEQenxBox3f) Qenx::BoxOperations;

%typemap(javacode) Qenx::MatrixOperations %{
  /** First about x, then about y, then about z. */
  public static final int ORDER_XYZ = 0;
  /** First about x, then about z, then about y. */
  public static final int ORDER_XZY = 1;
  /** First about y, then about x, then about z. */
  public static final int ORDER_YXZ = 2;
  /** First about y, then about z, then about x. */
  public static final int ORDER_YZX = 3;
  /** First about z, then about x, then about y. */
  public static final int ORDER_ZXY = 4;
  /** First about z, then about y, then about x. */
  public static final int ORDER_ZYX = 5;
%}

namespace Qenx {

/**
 * Calculates with 4 by 4 matrices, which act on column vectors: the translation is the fourth column, the rotation
 * block the upper left 3 by 3. Angles are radians, and projections map depth to -1 to 1. A method without a result
 * changes its first argument.
 */
struct MatrixOperations {
    /** Whether each element is the identity's, within the precision of a float. */
    static bool isIdentity(const Matrix4f& m);
    /** Swaps rows and columns. */
    static void transpose(Matrix4f& m);
    /** The determinant. */
    static float getDeterminant(const Matrix4f& m);
    /** Inverts m; one whose determinant is within 1.2e-7 of zero stays as it is. */
    static void inverse(Matrix4f& m);
    /** m becomes m times other, which applies other first. */
    static void multiply(Matrix4f& m, const Matrix4f& other);
    /** Multiplies each element by the other's at the same place. */
    static void multiplyByElements(Matrix4f& m, const Matrix4f& other);

    /** Transforms a point; the bottom row is not used, and nothing is divided. */
    static Vector3f transformVector(const Matrix4f& m, const Vector3f& v);
    /** The whole product of m and v. */
    static Vector4f transformVector(const Matrix4f& m, const Vector4f& v);
    /** Applies the rotation block alone. */
    static Vector3f rotateVector(const Matrix4f& m, const Vector3f& v);
    /** Applies the rotation block alone, and keeps w. */
    static Vector4f rotateVector(const Matrix4f& m, const Vector4f& v);
    /** Adds the translation. */
    static Vector3f translateVector(const Matrix4f& m, const Vector3f& v);
    /** Adds the bottom row times w, not the translation; keeps w. */
    static Vector4f translateVector(const Matrix4f& m, const Vector4f& v);
    /** The first three elements of the fourth column. */
    static Vector3f getTranslation(const Matrix4f& m);
    /** The fourth column. */
    static Vector4f getFullTranslation(const Matrix4f& m);

    /** Adds to the translation. */
    static void translate(Matrix4f& m, const Vector3f& offset);
    /** Scales the rows of the rotation block. */
    static void scale(Matrix4f& m, const Vector3f& factors);
    /** Turns the rotation block about x; the translation stays. */
    static void rotateX(Matrix4f& m, float angle);
    /** Turns the rotation block about y; the translation stays. */
    static void rotateY(Matrix4f& m, float angle);
    /** Turns the rotation block about z; the translation stays. */
    static void rotateZ(Matrix4f& m, float angle);
    /** Turns the rotation block by a quaternion of any length but zero. */
    static void rotate(Matrix4f& m, const Quaternion& q);
    /** Turns the rotation block by angles about x, y and z, in one of the ORDER constants. */
    static void rotate(Matrix4f& m, const Vector3f& angles, int order);
    /** Turns the rotation block about an axis of any length. */
    static void rotateAxis(Matrix4f& m, const Vector3f& axis, float angle);

    /** A rotation about x. */
    static Matrix4f createRotationX(float angle);
    /** A rotation about y. */
    static Matrix4f createRotationY(float angle);
    /** A rotation about z. */
    static Matrix4f createRotationZ(float angle);
    /** The rotation of a quaternion of any length but zero. */
    static Matrix4f createRotation(const Quaternion& q);
    /** A rotation by angles about x, y and z, in one of the ORDER constants; any other gives the identity. */
    static Matrix4f createRotation(const Vector3f& angles, int order);
    /** A rotation about an axis of any length. */
    static Matrix4f createRotationAxis(const Vector3f& axis, float angle);

    /** The unit quaternion of the rotation block. */
    static Quaternion getQuaternion(const Matrix4f& m);
    /** The rotation of q, followed by that of m. */
    static Quaternion rotateQuaternion(const Matrix4f& m, const Quaternion& q);
    /** Moves each element towards the other's; t is not clamped. */
    static void interpolateLineary(Matrix4f& m, const Matrix4f& other, float t);
    /** Moves the rotation along the shorter arc, and the fourth column in a line; any scale is lost. */
    static void interpolateSpherically(Matrix4f& m, const Matrix4f& other, float t);

    /** A right-handed orthographic projection between these edges. */
    static Matrix4f createOrthoRH(float left, float right, float top, float bottom, float nearPlane, float farPlane);
    /** A centred right-handed orthographic projection. */
    static Matrix4f createOrthoRH(float width, float height, float nearPlane, float farPlane);
    /** A left-handed orthographic projection between these edges. */
    static Matrix4f createOrthoLH(float left, float right, float top, float bottom, float nearPlane, float farPlane);
    /** A centred left-handed orthographic projection. */
    static Matrix4f createOrthoLH(float width, float height, float nearPlane, float farPlane);
    /** A right-handed perspective projection between these edges. */
    static Matrix4f createPerspectiveRH(float left, float right, float top, float bottom, float nearPlane, float farPlane);
    /** A centred right-handed perspective projection. */
    static Matrix4f createPerspectiveRH(float width, float height, float nearPlane, float farPlane);
    /** A left-handed perspective projection between these edges. Its off-centre terms have the signs of the right-handed one. */
    static Matrix4f createPerspectiveLH(float left, float right, float top, float bottom, float nearPlane, float farPlane);
    /** A centred left-handed perspective projection. */
    static Matrix4f createPerspectiveLH(float width, float height, float nearPlane, float farPlane);
    /** A right-handed perspective projection from the vertical field of view, and width over height. */
    static Matrix4f createPerspectiveFovRH(float fovY, float aspect, float nearPlane, float farPlane);
    /** A left-handed perspective projection from the vertical field of view, and width over height. */
    static Matrix4f createPerspectiveFovLH(float fovY, float aspect, float nearPlane, float farPlane);
    /** A view that looks from eye to target down its negative z axis. */
    static Matrix4f createLookAtRH(const Vector3f& eye, const Vector3f& target, const Vector3f& up);
    /** A view that looks from eye to target down its positive z axis. */
    static Matrix4f createLookAtLH(const Vector3f& eye, const Vector3f& target, const Vector3f& up);
};

/** Calculates with quaternions. Angles are radians. A method without a result changes its first argument. */
struct QuaternionOperations {
    /** A rotation about x. */
    static Quaternion createRotationX(float angle);
    /** A rotation about y. */
    static Quaternion createRotationY(float angle);
    /** A rotation about z. */
    static Quaternion createRotationZ(float angle);
    /** A rotation about an axis, which is not normalised. */
    static Quaternion createRotationAxis(float x, float y, float z, float angle);
    /** A rotation about an axis, which is not normalised. */
    static Quaternion createRotationAxis(const Vector3f& axis, float angle);
    /** A rotation by these angles, in one of the ORDER constants of QEQenxMatrix4f; any other gives the identity. */
    static Quaternion createRotationEuler(float x, float y, float z, int order);
    /** A rotation by these angles, in one of the ORDER constants of QEQenxMatrix4f; any other gives the identity. */
    static Quaternion createRotationEuler(const Vector3f& angles, int order);

    /** Lets a rotation about x follow q. */
    static void rotateX(Quaternion& q, float angle);
    /** Lets a rotation about y follow q. */
    static void rotateY(Quaternion& q, float angle);
    /** Lets a rotation about z follow q. */
    static void rotateZ(Quaternion& q, float angle);
    /** Lets a rotation about an axis follow q. */
    static void rotateAxis(Quaternion& q, float x, float y, float z, float angle);
    /** Lets a rotation about an axis follow q. */
    static void rotateAxis(Quaternion& q, const Vector3f& axis, float angle);
    /** Lets a rotation by these angles follow q. */
    static void rotateEuler(Quaternion& q, float x, float y, float z, int order);
    /** Lets a rotation by these angles follow q. */
    static void rotateEuler(Quaternion& q, const Vector3f& angles, int order);

    /** Rotates v, and scales it by the squared length of q. */
    static Vector3f transformVector(const Quaternion& q, const Vector3f& v);
    /** The angles of a unit quaternion for ORDER_XYZ; at a quarter turn about y, that about z is 0. */
    static Vector3f getEulerAnglesXYZ(const Quaternion& q);
    /** Moves q along the shorter arc, or in a line when their dot product is within the threshold of 1. */
    static void interpolateSpherically(Quaternion& q, const Quaternion& other, float t, float threshold);
};

/** Calculates with axis-aligned boxes. */
struct BoxOperations {
    /** The box between the two transformed corners, which under a rotation does not hold the other six. */
    static Box3f createTransformed(const Box3f& box, const Matrix4f& m);
};

/** Converts between degrees and radians. */
struct AngleConverter {
    /** Degrees as radians. */
    static double deg2Rad(double degrees);
    /** Radians as degrees. */
    static double rad2Deg(double radians);
};

} // namespace Qenx
