/*
 * Projects a box into the viewport and falls back to the whole viewport when the box, its w or the
 * result is unusable.
 */
#include "renderer/damage/projected_box.h"

#include <algorithm>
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
    // Each axis adds its smaller product, which gives the least w of the corners. For a matrix row
    // (0, 0, -1, 0), z from -5 to -2 gives min(5, 2) = 2, in front; z from -5 to 1 gives -1, not
    // in front.
    float least = matrix(3, 3); // w of the corner that is nearest to the viewer
    for (std::size_t axis = 0; axis < 3; ++axis)
        least += std::min(matrix(3, axis) * box.minimum[axis], matrix(3, axis) * box.maximum[axis]);
    return least > 0;
}

} // namespace

BoundingBox projectBox(const BoundingBox& box, const Math::Matrix4f& worldViewProjection) {
    constexpr BoundingBox wholeViewport{{-1, -1, -1}, {1, 1, 1}};
    if (!isFinite(box) || !isInFront(box, worldViewProjection))
        return wholeViewport;
    const BoundingBox projected = box.transformed(worldViewProjection);
    // A tiny w can still make the division overflow.
    return isFinite(projected) ? projected : wholeViewport;
}

} // namespace Mirath::GraphicsEngine
