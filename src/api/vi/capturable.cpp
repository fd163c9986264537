#include "api/vi/capturable.h"

#include "api/render/bitmap.h"
#include "api/vi/surface_ext.h"
#include "ui/widget_layers/widget_layer.h"

namespace Qenx {

namespace {

UIEngine::Recti toNativeRegion(const Recti& region) {
    return {region.x1, region.y1, region.x2, region.y2};
}

SmartPtr<EngineModel::GraphicBuffer> toTarget(jobject bitmap) {
    return BitmapArgument(bitmap, false).get();
}

} // namespace

template <typename... Arguments>
auto Capturable::capture(const Arguments&... arguments) {
    InsideFrame::refuse();
    const SmartPtr<UIEngine::WidgetLayer> layer = getCapturedLayer();
    const SmartPtr<VISurfaceExt> surface = VISurfaceExt::holdSurfaceOf(*layer);
    const UIEngine::ScreenShotOptions options{capturesClearColor(), isScreenShotAttachDepthBuffer(),
                                              isScreenShotAttachStencilBuffer()};
    return layer->makeScreenShot(arguments..., options);
}

const VISurface* Capturable::getAnsweringSurface() const {
    return VISurfaceExt::getSurfaceObject(getCapturedLayer()->getSurface());
}

void Capturable::setScreenShotOptions(bool depth, bool stencil) {
    getBoundBody().set(ContextBoundBody::ScreenshotDepth, depth);
    getBoundBody().set(ContextBoundBody::ScreenshotStencil, stencil);
}

void Capturable::makeScreenShot(jobject bitmap) {
    capture(toTarget(bitmap).get());
}

void Capturable::makeScreenShot(jobject bitmap, const Recti& region) {
    capture(toTarget(bitmap).get(), toNativeRegion(region));
}

Property Capturable::makeScreenShot() {
    return Property(makeHandle(capture()));
}

Property Capturable::makeScreenShot(const Vector2i& size) {
    return Property(makeHandle(capture(size)));
}

Property Capturable::makeScreenShot(const Recti& region, const Vector2i& size) {
    const bool isGiven = size.x >= 1 && size.y >= 1;
    return Property(makeHandle(capture(toNativeRegion(region), isGiven ? size : Vector2i(-1, -1))));
}

void Capturable::makeScreenShot(jobject bitmap, AsyncScreenshotGraphicBufferListener& listener) {
    capture(listener.getListenerImpl(getAnsweringSurface()), toTarget(bitmap));
}

void Capturable::makeScreenShot(jobject bitmap, const Recti& region,
                                AsyncScreenshotGraphicBufferListener& listener) {
    capture(listener.getListenerImpl(getAnsweringSurface()), toTarget(bitmap), toNativeRegion(region));
}

void Capturable::makeScreenShot(AsyncScreenshotPropertyListener& listener) {
    capture(listener.getListenerImpl(getAnsweringSurface()));
}

void Capturable::makeScreenShot(const Vector2i& size, AsyncScreenshotPropertyListener& listener) {
    capture(listener.getListenerImpl(getAnsweringSurface()), size);
}

void Capturable::makeScreenShot(const Recti& region, const Vector2i& size,
                                AsyncScreenshotPropertyListener& listener) {
    capture(listener.getListenerImpl(getAnsweringSurface()), toNativeRegion(region), size);
}

} // namespace Qenx
