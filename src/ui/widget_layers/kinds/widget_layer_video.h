#pragma once

// A layer that shows the frames of a producer outside the engine. The application's renderer latches them on
// the thread that draws; the layer holds a reference to it, as its partner does. UI thread only, but for
// `updateTextureMatrix`.

#include "scene_model/textures/texture_2d_video_property.h"
#include "ui/widget_layers/widget_layer.h"

namespace Mirath::UIEngine {

class VisualLayerVideo;

// `FrameInvalidator::invalidate()` announces a new frame.
class WidgetLayerVideo : public WidgetLayer, public FrameInvalidator, public ExternalRenderInvalidator {
public:
    using Renderer = EngineModel::ExternalVideoTextureUpdaterInterface;

    explicit WidgetLayerVideo(Renderer* renderer);

    // Null for none.
    void setRenderer(Renderer* newRenderer);
    [[nodiscard]] Renderer* getRenderer() const { return renderer.get(); }
    // The transform that the producer gives with a frame. The renderer may call it while it draws.
    void updateTextureMatrix(const Matrix4f& matrix);

    [[nodiscard]] SmartPtr<VisualLayer> getVisualLayer() override;
    void syncWithVisualModel() override;
    [[nodiscard]] const char* getClassName() const override { return "Mirath::UIEngine::WidgetLayerVideo"; }

private:
    SmartPtr<Renderer> renderer;
    const SmartPtr<VisualLayerVideo> partner;
};

} // namespace Mirath::UIEngine
