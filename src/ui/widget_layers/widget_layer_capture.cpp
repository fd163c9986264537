#include "ui/widget_layers/widget_layer.h"

#include "ui/frame/layers_surface.h"
#include "ui/frame/offscreen_targets.h"

namespace Mirath::UIEngine {

LayersSurface& WidgetLayer::getSurfaceForPicking() const {
    return requireSurface("There is no glue logic in this layer.", "WidgetLayer is not attached to surface.");
}

void WidgetLayer::traceRay(const Ray& ray, PickHits& hits) {
    getSurfaceForPicking().traceRay(this, ray, hits);
}

void WidgetLayer::asyncTraceRay(const Ray& ray, const SmartPtr<OnPickListener>& listener) {
    getSurfaceForPicking().asyncTraceRay(this, ray, listener);
}

LayersSurface& WidgetLayer::getSurfaceForCapture() const {
    return requireSurface("Can not capture layer, there is no glue logic in this layer.",
                          "Can not capture layer, it is not attached to surface.");
}

Recti WidgetLayer::getWholeRegion() const {
    const Vector2i size = toPixels(getSize());
    return {0, 0, size.x, size.y};
}

Vector2i WidgetLayer::resolveSize(const Vector2i& size) const {
    const Vector2i own = toPixels(getSize());
    return {size.x < 0 ? own.x : size.x, size.y < 0 ? own.y : size.y};
}

void WidgetLayer::makeScreenShot(GraphicBuffer* buffer, const Recti& region,
                                 const ScreenShotOptions& options) {
    getSurfaceForCapture().makeScreenShot(this, buffer, region, options);
}

void WidgetLayer::makeScreenShot(const SmartPtr<OnGraphicBufferScreenshotListener>& listener,
                                 const SmartPtr<GraphicBuffer>& buffer, const Recti& region,
                                 const ScreenShotOptions& options) {
    getSurfaceForCapture().makeScreenShotAsync(listener, this, buffer, region, options);
}

SmartPtr<Property> WidgetLayer::makeScreenShot(const Recti& region, const Vector2i& size,
                                               const ScreenShotOptions& options) {
    return getSurfaceForCapture().makeScreenShot(this, region, resolveSize(size), options);
}

void WidgetLayer::makeScreenShot(const SmartPtr<OnPropertyScreenshotListener>& listener, const Recti& region,
                                 const Vector2i& size, const ScreenShotOptions& options) {
    getSurfaceForCapture().makeScreenShotAsync(listener, this, region, resolveSize(size), options);
}

} // namespace Mirath::UIEngine
