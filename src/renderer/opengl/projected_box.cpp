/*
 * Projects a box into normalized device coordinates and falls back to the whole viewport wherever
 * the result would mean nothing. The corners are tested before the division by w, and the
 * projected box once more after it.
 */
#include "renderer/opengl/projected_box.h"

#include <cmath>

namespace Mirath::GraphicsEngine {

namespace {

bool isFinite(const BoundingBox& box) {
    for (std::size_t axis = 0; axis < 3; ++axis)
        if (!std::isfinite(box.minimum[axis]) || !std::isfinite(box.maximum[axis]))
            return false;
    return true;
}

bool isInFront(const BoundingBox& box, const Math::Matrix4f& matrix) {
    // Written as a negation so that a w that is NaN fails as well.
    for (unsigned corner = 0; corner < 8; ++corner)
        if (!((matrix * Math::Vector4f(box.getCorner(corner), 1)).w > 0))
            return false;
    return true;
}

} // namespace

BoundingBox projectBox(const BoundingBox& box, const Math::Matrix4f& worldViewProjection) {
    constexpr BoundingBox wholeViewport{{-1, -1, -1}, {1, 1, 1}};
    if (!isFinite(box) || !isInFront(box, worldViewProjection))
        return wholeViewport;
    const BoundingBox projected = box.transformed(worldViewProjection);
    // Finite corners can still overflow, for instance when w is tiny.
    return isFinite(projected) ? projected : wholeViewport;
}

} // namespace Mirath::GraphicsEngine
