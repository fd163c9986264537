#pragma once

// Collects what changed in the widget layers of one surface, which owns it, and has it copied into the visual
// model once a frame. It keeps no layer alive. UI thread only.

#include "core/logging/failure_log.h"
#include "core/runtime/thread.h"
#include "ui/base/layer_queue.h"
#include "ui/frame/surface_listeners.h"

#include <atomic>
#include <unordered_map>
#include <vector>

namespace Mirath::UIEngine {

class WidgetLayerRedrawable;

class GlueLogic : private System::NonCopyable {
public:
    explicit GlueLogic(LayersSurface* surface) : surface(surface) {}

    // Null once the surface has ended.
    [[nodiscard]] LayersSurface* getSurface() const { return surface; }
    void forgetSurface() { surface = nullptr; }

    // From widget layers. The first three throw on another thread than the UI thread.
    void invalidateGlueWidget(const SmartPtr<WidgetLayer>& layer);
    void remove(WidgetLayer* layer);
    void kill(const SmartPtr<WidgetLayer>& layer);
    void addGlueWidget(const SmartPtr<WidgetLayer>& layer);
    void addVisualLayer(const SmartPtr<VisualLayer>& visualLayer);
    void releaseVisualLayer(const SmartPtr<VisualLayer>& visualLayer);
    void requestCanvasRedraw(const SmartPtr<WidgetLayerRedrawable>& layer);
    void onUIModelChanged();

    // From the surface. The two steps answer whether there was anything to do.
    void addChangesDrawnCallback(const SmartPtr<ChangesDrawnCallback>& callback);
    bool redrawCanvases();
    bool syncUIAndVisualModels();
    // The surface ends: nothing waits any more, and what was gliding reaches its value on the next one. Runs
    // the application's code.
    void endAnimations();
    // Drawing has stopped, so no frame will let go of the partners that wait for one.
    void endReleasedVisualLayers();
    // Whether something came too late for the last two steps.
    [[nodiscard]] bool hasPendingChanges() const;

private:
    template <typename Layer>
    using Layers = std::unordered_map<const WidgetLayer*, WeakPtr<Layer>>;

    void checkUIThread(const char* operationName) const;
    [[nodiscard]] bool isAttached(const WidgetLayer* layer) const;
    void forget(const WidgetLayer* layer);
    void syncDirtyWidgets();

    LayersSurface* surface;
    LayerQueue<WidgetLayer, WeakPtr<WidgetLayer>> dirtyWidgets;
    Layers<WidgetLayerRedrawable> canvasesToRedraw;
    Layers<WidgetLayer> attachedWidgets;
    Layers<WidgetLayer> killedWidgets;
    std::vector<SmartPtr<VisualLayer>> releasedVisualLayers;
    std::atomic<Runtime::ThreadKey> uiThreadId = 0; // that of the first synchronisation
    const Runtime::ThreadKey creatorThreadId = Runtime::Thread::getCurrentThreadKey();
    ChangesDrawnCallbacks pendingChangesDrawnCallbacks;
    Logging::FailureLog failures;
};

} // namespace Mirath::UIEngine
