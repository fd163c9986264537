#pragma once

// A layer whose picture the application draws with its own OpenGL ES calls, on the thread that draws. The
// layer holds a reference to the renderer, as its partner does. UI thread only.

#include "scene_model/textures/render_target.h"
#include "ui/widget_layers/widget_layer.h"

namespace Mirath::UIEngine {

class VisualLayerOGL;

class WidgetLayerOGL : public WidgetLayer, public ExternalRenderInvalidator {
public:
    using Renderer = EngineModel::ExternalRenderInterface;

    // The picture has alpha in the render mode 0, and none in any other.
    WidgetLayerOGL(Renderer* renderer, uint32_t renderMode);

    // Null ends the drawing, and is logged.
    void setRenderer(Renderer* newRenderer);
    // Throws when there is none.
    [[nodiscard]] Renderer* getRenderer() const;
    void setAlphaBlendingEnabled(bool enabled);
    [[nodiscard]] bool isAlphaBlendingEnabled() const;

    [[nodiscard]] SmartPtr<VisualLayer> getVisualLayer() override;
    void syncWithVisualModel() override;

private:
    [[nodiscard]] EngineModel::AlphaBlendProperty& getAlphaBlend() const;

    SmartPtr<Renderer> renderer;
    const uint32_t renderMode;
    const SmartPtr<VisualLayerOGL> partner;
};

} // namespace Mirath::UIEngine
