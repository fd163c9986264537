#pragma once

// Rotations from angles, as matrices and as quaternions, and the angles of a rotation. Angles are radians; a
// positive one turns counter-clockwise when its axis points at the viewer.

#include "core/math/matrix.h"
#include "core/math/quaternion.h"

namespace Mirath::Math {

enum class Axis { X, Y, Z };

// The axes in the order in which their angles are applied. Java passes these numbers; any other number turns
// nothing.
enum class RotationOrder : int { XYZ, XZY, YXZ, YZX, ZXY, ZYX };

[[nodiscard]] Matrix4f axisRotation(Axis axis, float angle);
// The axis may have any length.
[[nodiscard]] Matrix4f axisRotation(const Vector3f& axis, float angle);
[[nodiscard]] Matrix4f eulerRotation(const Vector3f& angles, RotationOrder order);

[[nodiscard]] Quaternionf axisQuaternion(Axis axis, float angle);
// The axis is taken as it is: only one of unit length gives a unit quaternion.
[[nodiscard]] Quaternionf axisQuaternion(const Vector3f& axis, float angle);
[[nodiscard]] Quaternionf eulerQuaternion(const Vector3f& angles, RotationOrder order);

// The angles that give this unit quaternion's rotation in the order XYZ. That about y lies within a quarter
// turn; at a full quarter, where x and z turn about the same axis, x takes all of it.
[[nodiscard]] Vector3f eulerAnglesXYZ(const Quaternionf& q);

// Also scales by the squared length of `q`.
[[nodiscard]] Vector3f rotated(const Vector3f& v, const Quaternionf& q);

} // namespace Mirath::Math
