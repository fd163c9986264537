#pragma once

// The axis-aligned box that geometries compute and scene nodes keep, and the ray that picking sends through
// it. Plain values.

#include "core/math/matrix.h"

#include <limits>

namespace Mirath {

// The direction may have any length; distances along the ray count in multiples of it.
struct Ray {
    Math::Vector3f origin;
    Math::Vector3f direction;
};

struct BoundingBox {
    Math::Vector3f minimum;
    Math::Vector3f maximum;

    // Six NaN values stand for "no box".
    [[nodiscard]] static constexpr BoundingBox none() {
        constexpr float nan = std::numeric_limits<float>::quiet_NaN();
        return {{nan, nan, nan}, {nan, nan, nan}};
    }
    // False as soon as one value is NaN.
    [[nodiscard]] bool isDefined() const;

    // Corners 0 to 3 go around the face at maximum z, 4 to 7 in the same order around the one at minimum z.
    [[nodiscard]] Math::Vector3f getCorner(unsigned index) const;

    // The box around the eight corners after `m` and the division by w. The box must lie in front of the
    // projection. An undefined box stays as it is.
    [[nodiscard]] BoundingBox transformed(const Math::Matrix4f& m) const;

    // Whether the ray meets the box in front of its origin.
    [[nodiscard]] bool intersects(const Ray& ray) const;
};

[[nodiscard]] inline bool boxIntersectsRay(const BoundingBox& box, const Ray& ray) {
    return box.intersects(ray);
}

} // namespace Mirath
