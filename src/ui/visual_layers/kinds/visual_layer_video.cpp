/*
 * Shows frames that the application's updater puts into an external texture. New updaters, new
 * frames and matrices from other threads wait until `synchronize`, which passes them to the
 * texture before the base class runs. The thread of the last synchronisation counts as the drawing
 * thread, and on it a matrix is applied without waiting.
 */
#include "ui/visual_layers/kinds/visual_layer_video.h"

#include "core/runtime/thread.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/textures/hold_reference.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/materials/ui_material.h"

namespace Mirath::UIEngine {

using EngineModel::TextureFilter;
using EngineModel::TextureWrap;

VisualLayerVideo::VisualLayerVideo() : VisualLayer(false) {
    FrameInvalidator::attach(this, false);
    ExternalRenderInvalidator::attach(this, false);
}

VisualLayerVideo::~VisualLayerVideo() {
    leaveTexture();
}

// Whoever still holds the nodes, the cache tells the updater of the texture's end with the next frame.
void VisualLayerVideo::leaveTexture() {
    if (!videoTexture)
        return;
    videoTexture->setCache(nullptr);
    videoTexture->setUpdater(nullptr);
}

void VisualLayerVideo::setUpdater(Updater* newUpdater) {
    if (newUpdater == updater.get())
        return;
    updater = EngineModel::holdReference(newUpdater);
    ExternalRenderInvalidator::invalidate();
}

void VisualLayerVideo::updateTextureMatrix(const Matrix4f& matrix) {
    // Before the first synchronisation `drawingThread` is empty and equals no key, so the matrix
    // waits and the texture, which may not exist yet, is not touched.
    if (drawingThread == Runtime::Thread::getCurrentThreadKey()) {
        videoTexture->updateTextureMatrix(matrix);
        // An older matrix still waiting would otherwise replace this one at the next
        // synchronisation.
        pendingMatrix.reset();
        return;
    }
    // Only the latest one is kept.
    pendingMatrix = matrix;
    invalidateLayer();
}

void VisualLayerVideo::createMaterial() {
    material = requireVisualLogic()->createMaterial(UIProgramPropertyStorage::Video);
}

// A video texture belongs to one surface.
void VisualLayerVideo::startAnew() {
    if (videoTexture) {
        // Cloned before `leaveTexture` takes cache and updater from the old texture.
        // `getGroupNode` gives the clone its updater.
        const SmartPtr<Property> next = videoTexture->clone();
        leaveTexture();
        videoTexture = SmartPtr<EngineModel::Texture2DVideoProperty>(next);
    }
    VisualLayer::startAnew();
}

SmartPtr<VisualLayer::Group>& VisualLayerVideo::getGroupNode() {
    if (groupNode)
        return groupNode;
    showDrawable();
    // After a new start the clone is already there.
    if (!videoTexture)
        videoTexture.reset(new EngineModel::Texture2DVideoProperty(
            "QEVideoTextureRect", TextureFilter::Linear, TextureFilter::Linear, TextureWrap::ClampToEdge,
            TextureWrap::ClampToEdge));
    videoTexture->setUpdater(updater);
    material->setTexture(videoTexture);
    return VisualLayer::getGroupNode();
}

void VisualLayerVideo::synchronize() {
    getGroupNode();
    // Has to be set before the waiting matrix is applied. Otherwise `updateTextureMatrix` would
    // take this for another thread, store the matrix again and leave it waiting.
    drawingThread = Runtime::Thread::getCurrentThreadKey();
    if (pendingMatrix)
        updateTextureMatrix(*pendingMatrix);
    if (ExternalRenderInvalidator::isInvalid())
        videoTexture->setUpdater(updater);
    if (FrameInvalidator::isInvalid()) {
        // A new frame changes no property of the drawable, so the change is reported by hand.
        drawable->setContentChanged(true);
        videoTexture->invalidateCache();
    }
    VisualLayer::synchronize();
}

} // namespace Mirath::UIEngine
