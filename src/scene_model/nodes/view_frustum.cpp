/*
 * Derives six world-space planes from a camera's matrices and tests boxes and points against them.
 * `update` has to run before the tests mean anything, and again whenever the camera or its
 * projection changes. Each test puts a point into the plane equations, where a negative value lies
 * outside.
 */
#include "scene_model/nodes/view_frustum.h"

#include "scene_model/exception.h"

namespace Mirath::EngineModel {

using Math::Matrix4f;
using Math::Vector3f;
using Math::Vector4f;

namespace {

Vector3f normalOf(const Vector4f& plane) {
    return {plane.x, plane.y, plane.z};
}

float evaluate(const Vector4f& plane, const Vector3f& point) {
    return plane.x * point.x + plane.y * point.y + plane.z * point.z + plane.w;
}

} // namespace

void Frustum::update(const Matrix4f& projection, const Matrix4f& world) {
    const Matrix4f clip = projection * world.inverted();
    const auto row = [&clip](size_t r) { return Vector4f(clip(r, 0), clip(r, 1), clip(r, 2), clip(r, 3)); };
    // A clip-space point is inside when each of x, y and z lies between -w and w, and each bound
    // gives one plane: -w <= x becomes row 3 + row 0. The order must match the `Plane`
    // enumeration.
    planes = {row(3) + row(0), row(3) - row(0), row(3) + row(1),
              row(3) - row(1), row(3) + row(2), row(3) - row(2)};
    // The offset is scaled along with the normal, so that `evaluate` gives distances: (2, 0, 0, 6)
    // becomes (1, 0, 0, 3), and x = -1 lies 2 inside.
    for (Vector4f& plane : planes)
        plane /= length(normalOf(plane));
}

Vector4f Frustum::getPlane(int index) const {
    if (index < 0 || index >= PlaneCount)
        throw Exception("Illegal plane is requested");
    return planes[static_cast<size_t>(index)];
}

bool Frustum::intersectsBox(const BoundingBox& box) const {
    if (!box.isDefined())
        return false;
    // If even the corner farthest along the normal is behind a plane, the whole box is. For the
    // plane (1, 0, 0, 3), x in -5..-4 gives -1 and is rejected, while -5..-2 gives 1 and passes. A
    // box that just touches a plane passes too.
    for (const Vector4f& plane : planes)
        if (evaluate(plane, positiveVertex(box, normalOf(plane))) < 0)
            return false;
    return true;
}

bool Frustum::containsPoint(const Vector3f& point) const {
    for (const Vector4f& plane : planes)
        if (evaluate(plane, point) <= 0)
            return false;
    return true;
}

float Frustum::planeDistance(const Vector4f& plane, const Vector3f& point) {
    return evaluate(plane, point) / length(normalized(normalOf(plane)));
}

// A zero component picks the minimum; either side would do, as that axis adds nothing to the
// distance. The normal (1, -1, 0) gives maximum x, minimum y and minimum z.
Vector3f Frustum::positiveVertex(const BoundingBox& box, const Vector3f& normal) {
    return {normal.x > 0 ? box.maximum.x : box.minimum.x, normal.y > 0 ? box.maximum.y : box.minimum.y,
            normal.z > 0 ? box.maximum.z : box.minimum.z};
}

Vector3f Frustum::negativeVertex(const BoundingBox& box, const Vector3f& normal) {
    return {normal.x < 0 ? box.maximum.x : box.minimum.x, normal.y < 0 ? box.maximum.y : box.minimum.y,
            normal.z < 0 ? box.maximum.z : box.minimum.z};
}

} // namespace Mirath::EngineModel
