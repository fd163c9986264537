#pragma once

// The render side of a canvas layer, which owns it. It keeps what the application has drawn, whole pictures
// and patches, until it can give them to its texture. Used under the model lock.

#include "scene_model/textures/texture_2d_native_property.h"
#include "ui/visual_layers/visual_layer.h"

namespace Mirath::UIEngine {

class VisualLayerCanvas : public VisualLayer, public ImageInvalidator {
public:
    using GraphicBuffer = EngineModel::GraphicBuffer;
    using CanvasPatch = EngineModel::Texture2DProperty::Patch;

    VisualLayerCanvas();

    // Drops the waiting patches, and gives back the picture that was waiting, if any.
    SmartPtr<GraphicBuffer> setGraphicBuffer(const SmartPtr<GraphicBuffer>& buffer);
    // The position is that of its upper left pixel in the picture.
    void addPatch(const SmartPtr<GraphicBuffer>& buffer, const Vector2i& position);

    void synchronize() override;
    SmartPtr<Group>& getGroupNode() override;

protected:
    void createMaterial() override;

private:
    void applyPendingBuffer();

    SmartPtr<GraphicBuffer> pendingBuffer;
    std::vector<CanvasPatch> pendingPatches; // newer than the buffer
    SmartPtr<EngineModel::Texture2DNativeProperty> canvasTexture;
    bool isTranslucent = false; // what it shows
};

} // namespace Mirath::UIEngine
