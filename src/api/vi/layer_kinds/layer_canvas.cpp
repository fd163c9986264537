/*
 * Connects the redraw of a native bitmap layer to the Java listener: the adapter wraps the bitmap
 * in a canvas and passes it on with the layer's parent.
 */
#include "api/vi/layer_kinds/layer_canvas.h"

#include "api/vi/pictures.h"

namespace Qenx {

namespace {

class LayerCanvasRedrawListenerImpl final : public AdapterOf<LayerCanvasRedrawListener>,
                                            public UIEngine::LayerBitmapRedrawListener {
public:
    using AdapterOf::AdapterOf;

    // A redraw begins with an empty bitmap: without one, the last picture stays.
    [[nodiscard]] bool isListening() const override { return !isOrphan(); }

    void onRedraw(UIEngine::WidgetLayerBitmap* layer, jobject bitmap) override {
        call([&](LayerCanvasRedrawListener& listener) {
            // The canvas is a local reference owned by this lambda. It ends once onDraw has
            // returned, so the listener must not keep it.
            const auto canvas = createCanvas(*layer, bitmap);
            listener.onDraw(VILayer::fromNative(layer->getParent()), canvas.get());
        });
    }
};

} // namespace

void VILayerCanvas::setRedrawListener(LayerCanvasRedrawListener* listener) {
    body().kindListener.replace(adapterOf<LayerCanvasRedrawListenerImpl>(listener),
                                [this](auto* adapter) { native<Native>().setRedrawListener(adapter); });
}

} // namespace Qenx
