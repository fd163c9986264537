/*
 * Makes a video layer the widget's root and announces a new frame first to the layer's frame
 * invalidator, then to the base widget.
 */
#include "ui/widgets/kinds/widget_video.h"

namespace Mirath::UIEngine {

WidgetVideo::WidgetVideo(const Vector2f& size, Renderer* renderer)
    : Widget(size), videoLayer(new WidgetLayerVideo(renderer)) {
    videoLayer->setName("content");
    videoLayer->setSize(size);
    setRootLayer(videoLayer);
}

void WidgetVideo::invalidate() {
    videoLayer->FrameInvalidator::invalidate();
    Widget::invalidate();
}

} // namespace Mirath::UIEngine
