#pragma once

// The six clipping planes of a camera's view volume in world space. A plain value.

#include "core/math/matrix.h"
#include "core/system/bounding_box.h"

#include <array>

namespace Mirath::EngineModel {

class Frustum {
public:
    enum Plane : int { Left, Right, Bottom, Top, Near, Far, PlaneCount };

    // `world` is the camera's. A projection without depth gives planes that are not finite.
    void update(const Math::Matrix4f& projection, const Math::Matrix4f& world);

    // (a, b, c, d) with a unit normal that points into the volume. Throws for any other index.
    [[nodiscard]] Math::Vector4f getPlane(int index) const;

    // May be true for a box beside a corner of the volume, never false for one that reaches into it.
    [[nodiscard]] bool intersectsBox(const BoundingBox& box) const;
    // Strictly inside all planes.
    [[nodiscard]] bool containsPoint(const Math::Vector3f& point) const;

    [[nodiscard]] static float planeDistance(const Math::Vector4f& plane, const Math::Vector3f& point);
    // The corner of the box that lies farthest along the normal, and the one farthest against it.
    [[nodiscard]] static Math::Vector3f positiveVertex(const BoundingBox& box, const Math::Vector3f& normal);
    [[nodiscard]] static Math::Vector3f negativeVertex(const BoundingBox& box, const Math::Vector3f& normal);

    [[nodiscard]] bool operator==(const Frustum& other) const { return planes == other.planes; }

private:
    std::array<Math::Vector4f, PlaneCount> planes;
};

} // namespace Mirath::EngineModel
