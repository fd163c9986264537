#include "ui/visual_layers/kinds/visual_layer_canvas.h"

#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "ui/base/layer_property_names.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/materials/ui_material.h"

#include <utility>

namespace Mirath::UIEngine {

using EngineModel::TextureFilter;
using EngineModel::TextureWrap;
using Image::ColorConfig;

VisualLayerCanvas::VisualLayerCanvas() : VisualLayer(false) {
    ImageInvalidator::attach(this, false);
}

SmartPtr<EngineModel::GraphicBuffer>
VisualLayerCanvas::setGraphicBuffer(const SmartPtr<GraphicBuffer>& buffer) {
    pendingPatches.clear();
    ImageInvalidator::invalidate();
    return std::exchange(pendingBuffer, buffer);
}

void VisualLayerCanvas::addPatch(const SmartPtr<GraphicBuffer>& buffer, const Vector2i& position) {
    pendingPatches.push_back(
        {buffer, position.x, position.y, 0, 0, int32_t(buffer->getWidth()), int32_t(buffer->getHeight())});
    ImageInvalidator::invalidate();
}

void VisualLayerCanvas::createMaterial() {
    material = requireVisualLogic()->createMaterial(UIProgramPropertyStorage::PremultipliedTexture);
}

SmartPtr<VisualLayer::Group>& VisualLayerCanvas::getGroupNode() {
    if (groupNode)
        return groupNode;
    showDrawable();
    material->setAlphaBlendProperty(requireVisualLogic()->getSharedStates().getBlending(true));
    material->setAlphaBlendingEnabled(isTranslucent);
    if (!canvasTexture)
        canvasTexture.reset(
            new EngineModel::Texture2DNativeProperty(false, TextureFilter::Linear, TextureFilter::Linear,
                                                     TextureWrap::ClampToEdge, TextureWrap::ClampToEdge));
    applyPendingBuffer();
    material->setProperty(PROPERTY_NAME_TEXTURE, canvasTexture);
    return VisualLayer::getGroupNode();
}

void VisualLayerCanvas::synchronize() {
    getGroupNode();
    if (ImageInvalidator::isInvalid()) {
        applyPendingBuffer();
        for (const CanvasPatch& patch : pendingPatches)
            canvasTexture->addPatch(patch);
        pendingPatches.clear();
    }
    VisualLayer::synchronize();
}

void VisualLayerCanvas::applyPendingBuffer() {
    if (!pendingBuffer)
        return;
    canvasTexture->setGraphicBuffer(pendingBuffer);
    const uint32_t space = pendingBuffer->getSpace();
    isTranslucent = space == ColorConfig::RGBA || space == ColorConfig::BGRA;
    material->setAlphaBlendingEnabled(isTranslucent);
    pendingBuffer = nullptr;
}

} // namespace Mirath::UIEngine
