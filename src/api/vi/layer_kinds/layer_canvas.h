#pragma once

// The handle of a layer whose picture Java draws, and the listener that draws it. Owner and thread as for
// VILayer; Java implements and owns the listener.

#include "api/base/adapter.h"
#include "api/vi/conversions.h"
#include "api/vi/layer_kinds/picture_layer.h"
#include "ui/widget_layers/kinds/widget_layer_bitmap.h"

#include <jni.h>

namespace Qenx {

class LayerCanvasRedrawListener : public AdapterOwner {
public:
    virtual ~LayerCanvasRedrawListener() = default;
    // Gets the canvas layer's parent, and an android/graphics/Canvas that is valid during the call.
    virtual void onDraw(VILayer* parent, jobject canvas) = 0;
};

class VILayerCanvas : public PictureLayer {
public:
    using Native = UIEngine::WidgetLayerBitmap;

    VILayerCanvas() : PictureLayer(makeBound<Native>(UIEngine::CanvasFormat::RGBA8888)) {}
    explicit VILayerCanvas(const Rect& bounds) : VILayerCanvas() { setBounds(bounds); }
    ~VILayerCanvas() override { setRedrawListener(nullptr); }

    // A format is one of `getBitmapFormat`.
    void setFormat(int format) { hold<Native>()->setFormat(toNativeCanvasFormat(format)); }
    [[nodiscard]] int getFormat() const { return toJavaCanvasFormat(native<Native>().getFormat()); }
    void setCanvasScale(const Vector2f& scale) { hold<Native>()->setCanvasScale(scale); }
    [[nodiscard]] Vector2f getCanvasScale() const { return native<Native>().getCanvasScale(); }

    void invalidate() { hold<Native>()->invalidate(); }
    void invalidate(const Rect& area) { hold<Native>()->invalidate(toNativeRect(area)); }
    // Null removes it.
    void setRedrawListener(LayerCanvasRedrawListener* listener);
};

} // namespace Qenx
