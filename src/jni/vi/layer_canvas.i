// The canvas layer and its listener.

%{
#include "api/vi/layer_kinds/layer_canvas.h"
%}

%rename(QELayerCanvas) Qenx::VILayerCanvas;
%rename(QELayerCanvasRedrawListenerBase) Qenx::LayerCanvasRedrawListener;
%feature("director") Qenx::LayerCanvasRedrawListener;

KEEPS(setRedrawListener, listener)

namespace Qenx {

/** The type that the engine calls, with native addresses. Extend {@link QELayerCanvasRedrawListener} instead. */
class LayerCanvasRedrawListener {
public:
    /** For subclasses. */
    LayerCanvasRedrawListener();
    virtual ~LayerCanvasRedrawListener();
    /** @hidden Draws the picture of a canvas layer. The address is that of the layer's parent. */
    virtual void onDraw(VILayer* address, JavaCanvas canvas) = 0;
};

/** A layer whose picture a listener draws. Without a listener, or deleted, it keeps its last picture. */
class VILayerCanvas : public VILayer {
public:
    /** With a bitmap of ARGB_8888. */
    VILayerCanvas();
    /** With the position and size of the rectangle. */
    VILayerCanvas(const Rect& bounds);

    /** Sets the format of its bitmap, ARGB_8888 or RGB_565. All of it is redrawn. */
    void setFormat(JavaCanvasFormat format);
    /** The format of its bitmap. */
    JavaCanvasFormat getFormat() const;
    /** Pixels of the bitmap for each of the layer. The listener draws in those of the bitmap. */
    void setCanvasScale(const Vector2f& scale);
    /** Pixels of the bitmap for each of the layer; at first 1 by 1. */
    Vector2f getCanvasScale() const;

    /** Has all of it redrawn before the next frame. */
    void invalidate();
    /** Has this area of it redrawn. An empty one throws once the canvas has been drawn. */
    void invalidate(const Rect& area);
    /**
     * Sets who draws, a {@link QELayerCanvasRedrawListener}, which the layer keeps; null removes it. On a layer that is
     * shown, call {@link #invalidate()} afterwards.
     */
    void setRedrawListener(LayerCanvasRedrawListener* listener);
    CONTENT_RECT(layer)
};

} // namespace Qenx
