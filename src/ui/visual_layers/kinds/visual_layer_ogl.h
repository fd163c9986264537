#pragma once

// The render side of an OpenGL layer, which owns it: a target of the layer's size for the application's own
// renderer, and a drawable that shows it. Used under the model lock.

#include "scene_model/textures/render_target.h"
#include "ui/visual_layers/visual_layer.h"

namespace Mirath::UIEngine {

class VisualLayerOGL : public VisualLayer, public AlphaBlendInvalidator, public ExternalRenderInvalidator {
public:
    using Renderer = EngineModel::ExternalRenderInterface;

    // The target has alpha for the format 0, and none for any other.
    explicit VisualLayerOGL(uint32_t targetFormat);
    ~VisualLayerOGL() override;

    // Holds a reference for as long as the target may call it. Null ends the drawing.
    void setRenderer(Renderer* newRenderer);

    void synchronize() override;
    SmartPtr<Group>& getGroupNode() override;

protected:
    void createMaterial() override;
    void startAnew() override;
    bool onDefaultPropertyChange(const std::string& name, const SmartPtr<Property>& value) override;

private:
    void createTarget();
    void applyRenderer();
    void applyTargetSize();

    const uint32_t targetFormat;
    SmartPtr<Property> alphaBlend; // as last pushed
    SmartPtr<Renderer> renderer;   // until the target has it
    SmartPtr<EngineModel::RenderTargetExternalRender> renderTarget;
    SmartPtr<AttachmentTexture> targetTexture;
    SmartPtr<Renderer> targetRenderer; // the target's own pointer holds nothing
};

} // namespace Mirath::UIEngine
