#pragma once

// The canvas widget: its root layer is a canvas, whose pixels a derived class draws. Once removed from a
// parent it draws nothing until it has one again. UI thread only.

#include "ui/widget_layers/kinds/widget_layer_bitmap.h"
#include "ui/widgets/widget.h"

namespace Mirath::UIEngine {

class WidgetBitmap : public Widget, public LayerBitmapRedrawListener {
public:
    // It is 1 by 1 until `setSize` is called. The format is a CanvasFormat.
    WidgetBitmap(const Vector2f& size, uint32_t format);
    ~WidgetBitmap() override;

    [[nodiscard]] Vector2f getCanvasScale() const { return canvasLayer->getCanvasScale(); }
    void setFormat(uint32_t format) { canvasLayer->setFormat(format); }
    [[nodiscard]] uint32_t getFormat() const { return canvasLayer->getFormat(); }
    void setBackBufferMode(uint32_t mode) { canvasLayer->setBackBufferMode(mode); }
    [[nodiscard]] uint32_t getBackBufferMode() const { return canvasLayer->getBackBufferMode(); }
    // For `onDraw`: unless the redraw is full, its bitmap is the part of the picture that begins at the
    // origin.
    [[nodiscard]] bool isFullRedraw() const { return canvasLayer->isFullRedraw(); }
    [[nodiscard]] Vector2i getPatchOrigin() const { return canvasLayer->getPatchOrigin(); }

    void invalidate() override;
    void invalidate(const Math::Rectangle& area) override;
    void onAttachedToParent() override { canvasLayer->setRedrawListener(this); }
    void onDetachedFromParent() override { canvasLayer->setRedrawListener(nullptr); }
    [[nodiscard]] const char* getClassName() const override { return "Mirath::UIEngine::WidgetBitmap"; }

    void onRedraw(WidgetLayerBitmap* layer, jobject bitmap) override;
    // The android/graphics/Bitmap is valid during the call.
    virtual void onDraw(jobject bitmap) = 0;

private:
    const SmartPtr<WidgetLayerBitmap> canvasLayer;
};

} // namespace Mirath::UIEngine
