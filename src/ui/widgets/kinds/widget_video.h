#pragma once

// A widget whose root layer shows the frames of a producer outside the engine. UI thread only, but for
// `updateTextureMatrix`.

#include "ui/widget_layers/kinds/widget_layer_video.h"
#include "ui/widgets/widget.h"

namespace Mirath::UIEngine {

class WidgetVideo : public Widget {
public:
    using Renderer = WidgetLayerVideo::Renderer;

    // The renderer may be null.
    WidgetVideo(const Vector2f& size, Renderer* renderer);

    void setRenderer(Renderer* renderer) { videoLayer->setRenderer(renderer); }
    [[nodiscard]] Renderer* getRenderer() const { return videoLayer->getRenderer(); }
    void updateTextureMatrix(const Matrix4f& matrix) { videoLayer->updateTextureMatrix(matrix); }

    // Both announce a new frame, which is always a whole one.
    void invalidate() override;
    void invalidate(const Math::Rectangle& /*area*/) override { invalidate(); }
    [[nodiscard]] const char* getClassName() const override { return "Mirath::UIEngine::WidgetVideo"; }

private:
    const SmartPtr<WidgetLayerVideo> videoLayer;
};

} // namespace Mirath::UIEngine
