/*
 * Links a widget to its canvas layer: the layer asks for a redraw through `onRedraw`, which passes
 * the bitmap on to `onDraw` of the derived class.
 */
#include "ui/widgets/kinds/widget_bitmap.h"

#include "ui/base/exception.h"

namespace Mirath::UIEngine {

WidgetBitmap::WidgetBitmap(const Vector2f& size, uint32_t format)
    : Widget(size), canvasLayer(new WidgetLayerBitmap(format)) {
    canvasLayer->setName("content");
    canvasLayer->setRedrawListener(this);
    setRootLayer(canvasLayer);
}

WidgetBitmap::~WidgetBitmap() {
    // The layer is shared and may outlive the widget, so it must not go on calling it.
    canvasLayer->setRedrawListener(nullptr);
}

void WidgetBitmap::invalidate() {
    canvasLayer->invalidate();
    Widget::invalidate();
}

void WidgetBitmap::invalidate(const Math::Rectangle& area) {
    canvasLayer->invalidate(area);
    Widget::invalidate(); // the base's form with an area would come back here for the whole canvas
}

void WidgetBitmap::onRedraw(WidgetLayerBitmap* layer, jobject bitmap) {
    if (layer != canvasLayer.get())
        throw Exception("Can`t redraw not own layer");
    if (canvasLayer->getRedrawListener() == nullptr)
        return;
    // Keeps the widget alive if `onDraw` lets go of the last other reference.
    const SmartPtr<Widget> self = holdSelf();
    onDraw(bitmap);
}

} // namespace Mirath::UIEngine
