#pragma once

// What image and canvas layers share: which part of the picture is mapped onto the layer. Owner and thread as
// for VILayer.

#include "api/vi/layer.h"

namespace Qenx {

class PictureLayer : public VILayer {
public:
    void setContentRect(const Rect& rect) {
        getNative()->setContentRect(Vector4f(rect.x1, rect.y1, rect.x2, rect.y2));
    }
    [[nodiscard]] Rect getContentRect() const {
        const Vector4f& rect = native().getContentRect();
        return {rect.x, rect.y, rect.z, rect.w};
    }
    void setContentRectPivot(const Vector2f& pivot) { getNative()->setContentRectPivot(pivot); }
    [[nodiscard]] Vector2f getContentRectPivot() const { return native().getContentRectPivot(); }
    void setContentRectScale(const Vector2f& scale) { getNative()->setContentRectScale(scale); }
    [[nodiscard]] Vector2f getContentRectScale() const { return native().getContentRectScale(); }

protected:
    explicit PictureLayer(std::unique_ptr<Native> layer) : VILayer(std::move(layer)) {}
};

} // namespace Qenx
