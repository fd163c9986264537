/*
 * Keeps the dirty part of a canvas as one box in whole layer pixels and turns it into picture
 * pixels on request. Rounding goes outwards, down at the left and top and up at the right and
 * bottom, so a pixel that is only partly touched is still drawn.
 */
#include "ui/widget_layers/kinds/dirty_region.h"

#include "core/math/saturate.h"

#include <algorithm>
#include <cmath>

namespace Mirath::UIEngine {

namespace {

int roundDown(float value) {
    return std::max(Math::saturate<int>(value), 0);
}

int roundUp(float value, int limit) {
    return std::min(roundDown(std::ceil(value)), limit);
}

} // namespace

DirtyRegion::DirtyRegion(const Math::Rectangle& rectangle, const Vector2f& layerSize)
    : box{roundDown(rectangle.left), roundDown(rectangle.top),
          roundUp(rectangle.right, roundDown(layerSize.x)),
          roundUp(rectangle.bottom, roundDown(layerSize.y))} {}

DirtyRegion DirtyRegion::whole() {
    DirtyRegion region;
    region.full = true;
    return region;
}

// An empty box must not reach the min and max below: its corners would stretch the result towards
// a place that is not dirty.
void DirtyRegion::add(const DirtyRegion& other) {
    if (full || other.isEmpty())
        return;
    if (other.full || isEmpty()) {
        *this = other;
        return;
    }
    box = {std::min(box.left, other.box.left), std::min(box.top, other.box.top),
           std::max(box.right, other.box.right), std::max(box.bottom, other.box.bottom)};
}

DirtyRegion::Pixels DirtyRegion::getPixels(const Vector2f& layerSize, const Vector2f& scale) const {
    const Vector2i picture(roundDown(std::trunc(layerSize.x) * scale.x),
                           roundDown(std::trunc(layerSize.y) * scale.y));
    if (full)
        return {{0, 0}, picture};
    // At a scale of 1.5, the columns 1 to 2 become 1.5 to 3, so the origin is 1 and the width 2.
    const Vector2i origin(roundDown(float(box.left) * scale.x), roundDown(float(box.top) * scale.y));
    const Vector2i end(roundUp(float(box.right) * scale.x, picture.x),
                       roundUp(float(box.bottom) * scale.y, picture.y));
    return {origin, {std::max(end.x - origin.x, 0), std::max(end.y - origin.y, 0)}};
}

} // namespace Mirath::UIEngine
