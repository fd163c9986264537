#include "core/system/bounding_box.h"

#include <algorithm>
#include <cmath>

namespace Mirath {

using Math::Vector3f;

bool BoundingBox::isDefined() const {
    for (size_t axis = 0; axis < 3; ++axis)
        if (std::isnan(minimum[axis]) || std::isnan(maximum[axis]))
            return false;
    return true;
}

Vector3f BoundingBox::getCorner(unsigned index) const {
    if (index >= 8)
        return {};
    const unsigned turn = index % 4;
    return {turn == 2 || turn == 3 ? maximum.x : minimum.x, turn == 1 || turn == 2 ? maximum.y : minimum.y,
            index < 4 ? maximum.z : minimum.z};
}

BoundingBox BoundingBox::transformed(const Math::Matrix4f& m) const {
    if (!isDefined())
        return *this;

    BoundingBox result;
    for (unsigned corner = 0; corner < 8; ++corner) {
        const Math::Vector4f projected = m * Math::Vector4f(getCorner(corner), 1);
        const Vector3f point = Vector3f(projected.x, projected.y, projected.z) * (1.0F / projected.w);
        if (corner == 0)
            result = {point, point};
        for (size_t axis = 0; axis < 3; ++axis) {
            result.minimum[axis] = std::min(result.minimum[axis], point[axis]);
            result.maximum[axis] = std::max(result.maximum[axis], point[axis]);
        }
    }
    return result;
}

bool BoundingBox::intersects(const Ray& ray) const {
    constexpr float parallel = 1e-8F;
    if (!isDefined())
        return false;

    // The part of the ray that lies between all pairs of planes looked at so far.
    float start = -1e-8F;
    float end = 1e8F;
    for (size_t axis = 0; axis < 3; ++axis) {
        const float origin = ray.origin[axis];
        const float direction = ray.direction[axis];
        if (std::fabs(direction) < parallel) {
            if (!(minimum[axis] < origin && origin < maximum[axis]))
                return false;
            continue;
        }
        const auto [enter, leave] =
            std::minmax({(minimum[axis] - origin) / direction, (maximum[axis] - origin) / direction});
        if (leave < start || enter > end)
            return false;
        start = std::max(start, enter);
        end = std::min(end, leave);
    }
    return true;
}

} // namespace Mirath
