#include "api/ui/widget_canvas.h"

#include "api/ui/widget_ext.h"
#include "api/vi/pictures.h"

namespace Qenx {

namespace {

class WidgetCanvasExt final : public WidgetExtOf<UIEngine::WidgetBitmap> {
public:
    using WidgetExtOf::WidgetExtOf;

    // A redraw begins with an empty bitmap: without one, the last picture stays.
    [[nodiscard]] bool isListening() const override { return getOwner() != nullptr; }

    void onDraw(jobject bitmap) override {
        const auto canvas =
            createCanvas(static_cast<const UIEngine::WidgetLayerBitmap&>(*getRootLayer()), bitmap);
        if (Qenx::Widget* const owner = getOwner())
            static_cast<WidgetCanvas*>(owner)->onDraw(canvas.get());
    }
};

} // namespace

WidgetCanvas::WidgetCanvas(const Vector2f& size, int format)
    : WidgetKind(makeBound<WidgetCanvasExt>(size, toNativeCanvasFormat(format))) {
    setSize(size); // the engine's begins as 1 by 1
}

} // namespace Qenx
