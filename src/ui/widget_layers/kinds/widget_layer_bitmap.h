#pragma once

// The canvas layer, whose pixels the application draws. Once a frame it has its listener draw what is dirty
// into a Java bitmap, which goes to the partner as the whole picture or as a patch. UI thread only.

#include "ui/widget_layers/kinds/dirty_region.h"
#include "ui/widget_layers/widget_layer_redrawable.h"

#include <jni.h>

#include <optional>

namespace Mirath::EngineModel {
class GraphicBufferOnBitmap;
}

namespace Mirath::UIEngine {

class VisualLayerCanvas;
class WidgetLayerBitmap;

class LayerBitmapRedrawListener {
public:
    virtual ~LayerBitmapRedrawListener() = default;

    // The android/graphics/Bitmap is valid during the call. Unless the layer `isFullRedraw`, it is the part
    // of the picture that begins at `getPatchOrigin`.
    virtual void onRedraw(WidgetLayerBitmap* layer, jobject bitmap) = 0;
    // While it is false, the layer keeps its picture and stays dirty.
    [[nodiscard]] virtual bool isListening() const { return true; }
};

struct CanvasFormat {
    enum Code : uint32_t { RGBA8888 = 0, BGRA8888 = 1, RGB565 = 2 };
};

class WidgetLayerBitmap : public WidgetLayerRedrawable, public ImageInvalidator, private RectInvalidator {
public:
    // In this back-buffer mode every redraw gets a new bitmap; in any other, a full one reuses the last.
    static constexpr uint32_t releasingBackBufferMode = 2;

    // A CanvasFormat; any other number is refused when there is something to draw.
    explicit WidgetLayerBitmap(uint32_t format);

    [[nodiscard]] uint32_t getFormat() const { return format; }
    void setFormat(uint32_t newFormat);
    // Pixels of the picture for each of the layer's.
    [[nodiscard]] const Vector2f& getCanvasScale() const { return canvasScale; }
    void setCanvasScale(const Vector2f& scale) override;
    void setVisibility(bool value) override;
    // Not owned. A new one draws with the next invalidation.
    void setRedrawListener(LayerBitmapRedrawListener* listener) { redrawListener = listener; }
    [[nodiscard]] LayerBitmapRedrawListener* getRedrawListener() const { return redrawListener; }

    // The rectangle is in the layer's pixels. What the listener invalidates is drawn in the next frame.
    void invalidate() { markDirty(DirtyRegion::whole()); }
    void invalidate(const Math::Rectangle& rectangle);
    void redraw() override;
    // Draws now what the next `redraw` would, which then takes this drawing.
    void redrawImmediately() override;
    // For the listener, of the drawing under way.
    [[nodiscard]] bool isFullRedraw() const { return getRegion().isWhole(); }
    [[nodiscard]] const Vector2i& getPatchOrigin() const { return patchOrigin; }

    [[nodiscard]] uint32_t getBackBufferMode() const { return backBufferMode; }
    void setBackBufferMode(uint32_t mode) { backBufferMode = mode; }
    // Locks a buffer for what is dirty; null when its memory cannot be had.
    [[nodiscard]] void* getBackBuffer();
    // The partner gets it with the next synchronisation.
    void unlockBackBuffer();
    // Without a back buffer these give 0xFFFFFFFF, and the last two the ends of ColorConfig's lists.
    [[nodiscard]] uint32_t getBackBufferWidth() const;
    [[nodiscard]] uint32_t getBackBufferHeight() const;
    [[nodiscard]] uint32_t getBackBufferStride() const;
    [[nodiscard]] uint32_t getBackBufferFormat() const;
    [[nodiscard]] uint32_t getBackBufferDataType() const;

    [[nodiscard]] SmartPtr<VisualLayer> getVisualLayer() override;
    void syncWithVisualModel() override;
    [[nodiscard]] const char* getClassName() const override { return "Mirath::UIEngine::WidgetLayerBitmap"; }

protected:
    void attachChildrenToGlueLogic() override;
    void onAttachedToParent() override;
    void onDetachedFromParent() override { inParent = false; }
    void onPropertyChanged(const std::string& propertyName) override;
    virtual void scheduleRedraw();
    virtual void onSizeChanged();

private:
    using Buffer = SmartPtr<EngineModel::GraphicBufferOnBitmap>;
    struct BufferShape;

    void onRectInvalidated() override { scheduleRedraw(); }
    void markDirty(const DirtyRegion& region);
    void scheduleIfDirty();
    [[nodiscard]] const DirtyRegion& getRegion() const { return drawing ? *drawing : dirty; }
    [[nodiscard]] bool canDraw() const;

    [[nodiscard]] BufferShape getBufferShape() const;
    [[nodiscard]] Buffer createBackBuffer(const BufferShape& shape) const;
    void prepareBackBuffer();
    void drawBackBuffer();
    void callListener(const Buffer& buffer, const DirtyRegion& region);
    void handOverDrawing();

    Vector2f canvasScale{1, 1};
    uint32_t backBufferMode = releasingBackBufferMode;
    uint32_t format;
    DirtyRegion dirty = DirtyRegion::whole();
    std::optional<DirtyRegion> drawing; // while the listener runs
    bool patchPending = false;          // the back buffer is only a part of the picture
    Vector2i patchOrigin;
    LayerBitmapRedrawListener* redrawListener = nullptr;
    Buffer backBuffer;
    Buffer immediateBuffer;
    const SmartPtr<VisualLayerCanvas> partner;
    bool inParent = false;
};

} // namespace Mirath::UIEngine
