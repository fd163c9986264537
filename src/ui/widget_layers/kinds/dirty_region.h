#pragma once

// What of a canvas has to be drawn again: nothing, all of it, or the box around some rectangles. A plain
// value.

#include "core/math/rectangle.h"
#include "ui/frame/screenshot.h"

namespace Mirath::UIEngine {

class DirtyRegion {
public:
    // Some pixels of a canvas's picture, which has `scale` pixels for each of the layer's.
    struct Pixels {
        Vector2i origin;
        Vector2i size;
    };

    DirtyRegion() = default;
    // Every pixel of a layer of that size that the rectangle touches.
    DirtyRegion(const Math::Rectangle& rectangle, const Vector2f& layerSize);
    [[nodiscard]] static DirtyRegion whole();

    [[nodiscard]] bool isWhole() const { return full; }
    [[nodiscard]] bool isEmpty() const { return !full && !(box.left < box.right && box.top < box.bottom); }
    void add(const DirtyRegion& other);

    // All that it touches, and none outside the picture.
    [[nodiscard]] Pixels getPixels(const Vector2f& layerSize, const Vector2f& scale) const;

private:
    bool full = false;
    Recti box; // in the layer's pixels
};

} // namespace Mirath::UIEngine
