/*
 * Carries out the single steps of a frame for the draw controller. Changes travel in two hops:
 * `syncUIAndVisualModels` copies cameras, lights, magnifier, flags and layers into the visual
 * side, and `syncVisualAndRenderModels` takes them on to the renderer. The animator steps only
 * forward to the visual logic. The remaining methods make the context current, swap its buffers
 * and give it back.
 */
#include "ui/frame/layers_surface.h"

#include "renderer/context/context.h"
#include "renderer/gl_loader/gl.h"
#include "renderer/opengl/render.h"
#include "ui/frame/glue_logic.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/magnifier/magnifier_info.h"

namespace Mirath::UIEngine {

// The steps hold the logic that they run: the application's code in them may end the surface.

void LayersSurface::redrawCanvases() {
    getGlueLogic()->redrawCanvases();
}

void LayersSurface::syncUIAndVisualModels() {
    onBeforeSync();
    syncCameras();
    syncLights();
    syncMagnifier();
    commitFlags();
    visualLogic->setSurfaceSize(size);
    // The getter returns a smart pointer by value, and that temporary keeps the logic alive until
    // the call returns. No member is touched afterwards.
    getGlueLogic()->syncUIAndVisualModels();
}

bool LayersSurface::hasPendingChanges() const {
    return glueLogic->hasPendingChanges();
}

void LayersSurface::syncCameras() {
    visualLogic->setCameraLayers(cameras);
}

void LayersSurface::syncLights() {
    visualLogic->syncLights(lights);
    requestRedraw();
}

// Copies only the parts marked as changed and then clears the marks, so an untouched magnifier
// costs three checks. There is none before its first use.
void LayersSurface::syncMagnifier() {
    if (!magnifier)
        return;
    if (magnifier->MagnifierConfigurationInvalidator::isInvalid())
        visualLogic->setMagnifierConfiguration(magnifier->getConfiguration());
    if (magnifier->PositionInvalidator::isInvalid())
        visualLogic->setMagnifierPosition(magnifier->getPosition());
    if (magnifier->VisibilityInvalidator::isInvalid())
        visualLogic->setMagnifierVisible(magnifier->isVisible());
    magnifier->clearInvalidation();
}

void LayersSurface::commitFlags() {
    // The setters write the first pair of flags, the renderer gets the second. A flag changed
    // after this copy waits for the next synchronisation and does not slip into a frame under way.
    renderPartialUpdateEnabled = partialUpdateEnabled;
    renderContextPreservationEnabled = contextPreservationEnabled;
}

void LayersSurface::animate(const Duration& frameTime, const Duration& now, AnimatorList& changed) {
    getVisualLogic()->animate(frameTime, now, changed);
}

void LayersSurface::interruptAnimators(AnimatorList& changed) {
    getVisualLogic()->interruptAnimations(changed);
}

void LayersSurface::suspendAnimators(AnimatorList& changed) {
    getVisualLogic()->suspendAnimations(changed);
}

void LayersSurface::resumeAnimators(AnimatorList& changed) {
    getVisualLogic()->resumeAnimations(changed);
}

void LayersSurface::syncVisualAndRenderModels(ChangesDrawnCallbacks& drawnCallbacks) {
    render->partialUpdateEnabled = renderPartialUpdateEnabled;
    render->bufferPreserved = renderContextPreservationEnabled;
    getVisualLogic()->syncVisualAndRenderModels(drawnCallbacks);
}

EngineModel::Group* LayersSurface::getRenderRoot() const {
    return visualLogic->getRenderRoot().get();
}

bool LayersSurface::hasValidContext() const {
    return context && context->isValid();
}

void LayersSurface::makeContextCurrent(bool wanted) {
    if (wanted && context)
        context->makeCurrent();
}

void LayersSurface::releaseContext() {
    if (context)
        context->makeDefaultCurrent();
}

void LayersSurface::swapBuffers(bool restorePrevious) {
    if (!context)
        return;
    if (contextIsOffscreen)
        glFlush(); // it has nothing to swap
    else
        context->swapBuffers();
    if (restorePrevious)
        releaseContext();
}

void LayersSurface::swapBuffers(const GraphicsEngine::ScissorRect& damage, bool restorePrevious) {
    // Without a context, or when the swap with damage reports failure, the full swap takes over.
    // It checks the context again and does the release itself, hence the early return.
    if (!context || !context->swapBuffersWithDamage(damage.x, damage.y, damage.width, damage.height))
        return swapBuffers(restorePrevious);
    if (restorePrevious)
        releaseContext();
}

void LayersSurface::releaseRender() {
    // The renderer goes while the context is current, because GL objects can be deleted only in a
    // context that owns them. The context is released after that.
    if (context)
        context->forceMakeCurrent();
    render.reset();
    releaseContext();
}

} // namespace Mirath::UIEngine
