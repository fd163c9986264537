/*
 * Passes an external video renderer, its new frames and its texture transform on to the visual
 * partner. A new renderer and a new frame are two separate invalidations that wait for the
 * synchronisation, while the transform goes straight to the partner.
 */
#include "ui/widget_layers/kinds/widget_layer_video.h"

#include "scene_model/textures/hold_reference.h"
#include "ui/frame/draw_controller_lock.h"
#include "ui/visual_layers/kinds/visual_layer_video.h"

namespace Mirath::UIEngine {

using EngineModel::holdReference;

WidgetLayerVideo::WidgetLayerVideo(Renderer* renderer)
    : renderer(holdReference(renderer)), partner(SmartPtr<VisualLayerVideo>::make()) {
    ExternalRenderInvalidator::attach(this, true);
    FrameInvalidator::attach(this, true);
}

void WidgetLayerVideo::setRenderer(Renderer* newRenderer) {
    renderer = holdReference(newRenderer);
    ExternalRenderInvalidator::invalidate();
}

void WidgetLayerVideo::updateTextureMatrix(const Matrix4f& matrix) {
    // The call may come from the thread that draws, so this lock, not the UI thread, is what
    // protects the partner here.
    const DrawControllerLock lock(getSurface());
    partner->updateTextureMatrix(matrix);
}

SmartPtr<VisualLayer> WidgetLayerVideo::getVisualLayer() {
    return partner;
}

void WidgetLayerVideo::syncWithVisualModel() {
    if (ExternalRenderInvalidator::isInvalid())
        handOver("a layer's renderer", [this] { partner->setUpdater(renderer.get()); });
    if (FrameInvalidator::isInvalid())
        partner->FrameInvalidator::invalidate();
    WidgetLayer::syncWithVisualModel();
}

} // namespace Mirath::UIEngine
