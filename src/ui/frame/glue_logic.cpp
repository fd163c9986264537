/*
 * Collects what has changed in widget layers and passes it to the visual side in
 * syncUIAndVisualModels. Changes are queued in dirtyWidgets and other containers, and
 * onUIModelChanged asks the surface for an update; redrawCanvases and the synchronisation later
 * empty the queues.
 */
#include "ui/frame/glue_logic.h"

#include "core/logging/logging.h"
#include "ui/frame/draw_controller_lock.h"
#include "ui/frame/layers_surface.h"
#include "ui/frame/visual_logic.h"
#include "ui/widget_layers/widget_layer_redrawable.h"

#include <utility>

namespace Mirath::UIEngine {

void GlueLogic::checkUIThread(const char* operationName) const {
    const Runtime::ThreadKey current = Runtime::Thread::getCurrentThreadKey();
    // Until the first synchronisation has recorded a UI thread, calls from any thread pass.
    if (current == creatorThreadId || current == uiThreadId || uiThreadId == 0)
        return;
    Logging::getModule(operationName).debug("call not from UI thread!!!");
    throw Exception("GlueLogic::invalidateGlueWidget: call not from UI thread!!!");
}

bool GlueLogic::isAttached(const WidgetLayer* layer) const {
    return layer != nullptr && layer->getGlueLogic().lock().get() == this;
}

// The maps are keyed by raw address. An entry left behind would block try_emplace for a new layer
// at the same address.
void GlueLogic::forget(const WidgetLayer* layer) {
    dirtyWidgets.remove(layer, layer->glueTicket);
    canvasesToRedraw.erase(layer);
    attachedWidgets.erase(layer);
    killedWidgets.erase(layer);
}

void GlueLogic::invalidateGlueWidget(const SmartPtr<WidgetLayer>& layer) {
    checkUIThread("GlueLogic::invalidateGlueWidget");
    if (!layer)
        return;
    dirtyWidgets.add(layer.get(), layer->glueTicket, layer);
    onUIModelChanged();
}

void GlueLogic::remove(WidgetLayer* layer) {
    checkUIThread("GlueLogic::remove");
    if (isAttached(layer))
        forget(layer);
}

void GlueLogic::kill(const SmartPtr<WidgetLayer>& layer) {
    checkUIThread("GlueLogic::kill");
    if (!isAttached(layer.get()))
        return;
    // Drops the layer's pending changes first; the order matters because forget also erases from
    // killedWidgets.
    forget(layer.get());
    killedWidgets.try_emplace(layer.get(), layer);
    onUIModelChanged();
}

void GlueLogic::addGlueWidget(const SmartPtr<WidgetLayer>& layer) {
    // A layer that still belongs to a living GlueLogic, this one included, is left alone.
    if (!layer || layer->getGlueLogic().lock())
        return;
    attachedWidgets.try_emplace(layer.get(), layer);
    // A layer whose mask has no bit but RectInvalidator's is attached without being queued.
    if ((layer->getInvalidationMask() & ~RectInvalidator::getBit()) != 0)
        invalidateGlueWidget(layer);
}

void GlueLogic::addVisualLayer(const SmartPtr<VisualLayer>& visualLayer) {
    if (surface != nullptr)
        surface->getVisualLogic()->attachVisualLayer(visualLayer);
}

// Its nodes may be in the frame that is being drawn. While nothing can be drawn, the synchronisation that
// lets it go may never come.
void GlueLogic::releaseVisualLayer(const SmartPtr<VisualLayer>& visualLayer) {
    const SmartPtr<DrawController> controller = surface != nullptr ? surface->getDrawController() : nullptr;
    if (controller && controller->canDraw())
        releasedVisualLayers.push_back(visualLayer);
}

void GlueLogic::endReleasedVisualLayers() {
    // The render thread must not work on the model while the layers go, hence the lock.
    const DrawControllerLock lock(surface);
    releasedVisualLayers.clear();
    surface->getVisualLogic()->endReleasedLayers();
}

void GlueLogic::requestCanvasRedraw(const SmartPtr<WidgetLayerRedrawable>& layer) {
    if (!layer)
        return;
    // Repeated requests before the next redrawCanvases lead to one redraw.
    canvasesToRedraw.try_emplace(layer.get(), layer);
    onUIModelChanged();
}

void GlueLogic::onUIModelChanged() {
    if (surface != nullptr)
        surface->requestUpdate();
}

void GlueLogic::addChangesDrawnCallback(const SmartPtr<ChangesDrawnCallback>& callback) {
    pendingChangesDrawnCallbacks.push_back(callback);
}

bool GlueLogic::hasPendingChanges() const {
    return !dirtyWidgets.isEmpty() || !canvasesToRedraw.empty() || !pendingChangesDrawnCallbacks.empty();
}

void GlueLogic::endAnimations() {
    // Strong references are gathered first, because ending animations may run code that changes
    // attachedWidgets during the loop. Layers with a parent are reached through their root.
    std::vector<SmartPtr<WidgetLayer>> roots; // also of trees that have left the surface's
    for (const auto& entry : attachedWidgets) {
        const SmartPtr<WidgetLayer> layer = entry.second.lock();
        if (layer && layer->getParent() == nullptr)
            roots.push_back(layer);
    }
    for (const SmartPtr<WidgetLayer>& root : roots)
        failures.guard("the end of a layer's animations", [&] { root->removeAllAnimationsRecursive(); });
}

bool GlueLogic::redrawCanvases() {
    if (canvasesToRedraw.empty())
        return false;
    // What is requested meanwhile waits for the next call.
    for (const auto& entry : std::exchange(canvasesToRedraw, {})) {
        if (surface == nullptr || !surface->getDrawController()) // a listener has destroyed it
            break;
        // A canvas that has died or is hidden loses its request; the result is true all the same.
        const SmartPtr<WidgetLayerRedrawable> canvas = entry.second.lock();
        if (canvas && canvas->getVisibility())
            failures.guard("a canvas", [&] { canvas->redraw(); });
    }
    return true;
}

bool GlueLogic::syncUIAndVisualModels() {
    // The first thread to synchronise becomes the UI thread that checkUIThread accepts.
    if (uiThreadId == 0)
        uiThreadId = Runtime::Thread::getCurrentThreadKey();
    // Read before the containers are emptied below.
    const bool changed = !dirtyWidgets.isEmpty() || !killedWidgets.empty();
    syncDirtyWidgets();
    killedWidgets.clear();
    if (surface == nullptr)
        return changed;

    const SmartPtr<VisualLogic> visualLogic = surface->getVisualLogic();
    // Comes after the dirty layers, so that a visual layer released while they synchronise is
    // handed on in the same call.
    visualLogic->takeReleasedLayers(releasedVisualLayers);
    releasedVisualLayers.clear();
    if (!pendingChangesDrawnCallbacks.empty())
        visualLogic->takeChangesDrawnCallbacks(std::exchange(pendingChangesDrawnCallbacks, {}));
    return changed;
}

void GlueLogic::syncDirtyWidgets() {
    // Stage 0 works on the address alone; the weak pointer is locked at a later stage, when the
    // prefetched memory is likely to have arrived.
    const auto lookAhead = [](const void* address, const WeakPtr<WidgetLayer>& weak, std::size_t stage) {
        if (stage == 0)
            GraphicsEngine::prefetch(address, sizeof(WidgetLayer));
        else if (const SmartPtr<WidgetLayer> layer = weak.lock())
            layer->prefetchForSync();
    };
    dirtyWidgets.takeEach<2>(lookAhead, [this](const WeakPtr<WidgetLayer>& weak) {
        // A layer that died after it was queued is skipped.
        if (const SmartPtr<WidgetLayer> layer = weak.lock())
            failures.guard("a layer's changes", [&] { layer->syncAndResetInvalidation(); });
    });
}

} // namespace Mirath::UIEngine
