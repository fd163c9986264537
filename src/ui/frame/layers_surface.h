#pragma once

// One thing to draw on, with all that takes: the tree of layers, the renderer and its context, and the
// controller that drives the frames. The UI thread owns it; the thread that draws calls only the last
// section. After `destroy` the operations that need the controller do nothing.

#include "core/runtime/runnable.h"
#include "core/system/non_copyable.h"
#include "ui/frame/global_scene_objects_container.h"
#include "ui/frame/picking.h"
#include "ui/frame/screenshot.h"
#include "ui/frame/surface_listeners.h"

namespace Mirath::GraphicsEngine {
class Context;
class Render;
struct ScissorRect;
} // namespace Mirath::GraphicsEngine

namespace Mirath::Runtime {
class Timer;
class TimerFactory;
} // namespace Mirath::Runtime

namespace Mirath::UIEngine {

class BackgroundPropertyCacheBuilder;
class MagnifierInfo;
struct MagnifierConfiguration;

// When a render thread begins its next frame. With any other number it does not wait.
struct PacingMode {
    enum Code : unsigned { Vsync = 0, FrameRateLimit = 1 };
};

class LayersSurface : private System::NonCopyable,
                      public GlobalSceneObjectsContainer<EngineModel::LightSource> {
public:
    using GraphicBuffer = EngineModel::GraphicBuffer;

    // From the default camera to the layers.
    static constexpr float cameraDistance = 500;

    // Without a render thread, a timer draws on the UI thread.
    LayersSurface(const Vector2f& size, bool separateRenderThread, unsigned pacingMode,
                  std::size_t backgroundThreadCount);
    ~LayersSurface() override;

    // layers_surface.cpp: its life. Contexts come from `context_attachment.h`; the first `setSize` begins to
    // draw.
    void setContext(SmartPtr<GraphicsEngine::Context> newContext);
    [[nodiscard]] SmartPtr<GraphicsEngine::Context> getContext() const { return context; }
    void setSize(const Vector2f& newSize);
    [[nodiscard]] const Vector2f& getSize() const { return size; }
    void onDrawingSurfaceAvailable();
    void onDrawingSurfaceDestroyed();
    void suspend();
    void resume();
    [[nodiscard]] bool isSuspended() const { return suspended; }
    // Ends the workers and the frames, and lets go of the window. It may be called from one of the surface's
    // call-backs.
    void destroy();

    // layers_surface.cpp: its layers
    [[nodiscard]] WidgetLayer* getRootLayer() const { return rootLayer.get(); }
    [[nodiscard]] WidgetLayer* getBaseRootLayer() const { return baseRootLayer.get(); }
    [[nodiscard]] const SmartPtr<WidgetLayerCamera>& getDefaultCamera() const { return defaultCamera; }
    void createDefaultCamera();
    void setupDefaultCamera();
    void addCamera(const WeakPtr<WidgetLayerCamera>& camera);
    void removeCamera(const SmartPtr<WidgetLayerCamera>& camera);
    [[nodiscard]] std::size_t getCameraCount() const { return cameras.size(); }
    [[nodiscard]] SmartPtr<WidgetLayerCamera> getCamera(std::size_t index) const;
    static void subscribeCameraToLayer(EngineModel::Camera* camera, WidgetLayer& layer);
    // It reaches the window through the cameras' clear colours.
    virtual void setOpacity(float newOpacity);
    [[nodiscard]] float getOpacity() const { return opacity; }
    [[nodiscard]] WidgetLayer* getLayerAtPoint(const Vector2f& point) const;

    [[nodiscard]] const SmartPtr<DrawController>& getDrawController() const { return drawController; }
    [[nodiscard]] SmartPtr<GlueLogic> getGlueLogic() const { return glueLogic; }
    [[nodiscard]] SmartPtr<VisualLogic> getVisualLogic() const { return visualLogic; }
    [[nodiscard]] GraphicsEngine::Render* getRender() const { return render.get(); }
    // Null until a surface with background threads has a context.
    [[nodiscard]] BackgroundPropertyCacheBuilder* getBackgroundPropertyCacheBuilder() const {
        return backgroundPropertyCacheBuilder.get();
    }
    // 0 before the first context.
    [[nodiscard]] uint32_t getMaxTextureSize() const;
    // The caller owns it; null without a timer factory.
    [[nodiscard]] Runtime::Timer* createTimer() const;

    // layers_surface_requests.cpp: changes

    // From layers and the setters below: the next turn of the message loop copies the changes, and a frame
    // follows.
    void requestUpdate() override;
    // From the visual side, while changes are copied into it or animations step: a frame follows, but a
    // render thread is woken by the copying alone.
    void requestRedraw();
    void requestAnimationFrame();
    // Copies the changes into the visual model now. Throws while nothing can be drawn.
    void forceSynchronization();
    // From `setSize`: copies the changes at once, so that a screenshot sees them, and a frame follows.
    virtual void requestUpdateForScreenshot();
    void addChangesDrawnListener(const SmartPtr<ChangesDrawnCallback>& listener);
    void addChangesDrawnListener(ChangesDrawnCallback* listener) {
        addChangesDrawnListener(borrow(listener));
    }
    void setPartialUpdateEnabled(bool enabled);
    [[nodiscard]] bool isPartialUpdateEnabled() const { return partialUpdateEnabled; }
    void setContextPreservationEnabled(bool enabled);
    [[nodiscard]] bool isContextPreservationEnabled() const { return contextPreservationEnabled; }
    void showMagnifier(const Vector2f& position);
    void hideMagnifier();
    void setMagnifierConfiguration(const MagnifierConfiguration& configuration);
    void setFpsIndicatorVisible(bool visible);
    [[nodiscard]] bool isFpsIndicatorVisible() const;
    void setFpsIndicator(const SmartPtr<FPSIndicator>& indicator);
    [[nodiscard]] SmartPtr<FPSIndicator> getFpsIndicator() const;

    // layers_surface_requests.cpp: for the controller. Listeners given by plain pointer are not owned.
    int setAffinityMask(int mask);
    [[nodiscard]] int getAffinityMask() const;
    void setFpsLimit(int limit);
    [[nodiscard]] int getFpsLimit() const;
    [[nodiscard]] FrameStatistics getFpsInformation() const;
    [[nodiscard]] Duration getLastUIChangeTime() const;
    void setDrawFrameListener(DrawControllerEndFrameCallback* listener);
    [[nodiscard]] DrawControllerEndFrameCallback* getDrawFrameListener() const;
    void setAtTerminateCallback(AtTerminateCallback* callback);
    [[nodiscard]] AtTerminateCallback* getAtTerminateCallback() const;
    void setSizeChangeListener(SizeChangedListener* listener) { sizeChangeListener = listener; }
    [[nodiscard]] SizeChangedListener* getSizeChangeListener() const { return sizeChangeListener; }
    // The task runs later, on the UI thread.
    void postTask(const SmartPtr<Runtime::Runnable>& task);
    void executeOnRenderThread(Runtime::Runnable* task);
    void synchronizeAndExecuteOnRenderThread(Runtime::Runnable* task);
    void pauseAnimations(bool wait);
    void resumeAnimations(bool wait);
    // The model lock; `DrawControllerLock` holds it for a scope.
    void lockDrawController();
    void unlockDrawController();
    // On any thread, one call at a time. It paces every surface of the process.
    static void onVsync(uint64_t timestampNanoseconds);

    // layers_surface_requests.cpp: picks do nothing while the surface is suspended, screenshots throw
    void traceRay(WidgetLayer* root, const Ray& ray, PickHits& hits);
    void asyncTraceRay(WidgetLayer* root, const Ray& ray, const SmartPtr<OnPickListener>& listener);
    void asyncTraceRay(WidgetLayer* root, const Ray& ray, OnPickListener* listener) {
        asyncTraceRay(root, ray, borrow(listener));
    }
    void makeScreenShot(WidgetLayer* layer, GraphicBuffer* buffer, const Recti& rect,
                        const ScreenShotOptions& options);
    SmartPtr<Property> makeScreenShot(WidgetLayer* layer, const Recti& rect, const Vector2i& textureSize,
                                      const ScreenShotOptions& options);
    void makeScreenShotAsync(const SmartPtr<OnGraphicBufferScreenshotListener>& listener, WidgetLayer* layer,
                             const SmartPtr<GraphicBuffer>& buffer, const Recti& rect,
                             const ScreenShotOptions& options);
    void makeScreenShotAsync(OnGraphicBufferScreenshotListener* listener, WidgetLayer* layer,
                             const SmartPtr<GraphicBuffer>& buffer, const Recti& rect,
                             const ScreenShotOptions& options) {
        makeScreenShotAsync(borrow(listener), layer, buffer, rect, options);
    }
    void makeScreenShotAsync(const SmartPtr<OnPropertyScreenshotListener>& listener, WidgetLayer* layer,
                             const Recti& rect, const Vector2i& textureSize,
                             const ScreenShotOptions& options);
    void makeScreenShotAsync(OnPropertyScreenshotListener* listener, WidgetLayer* layer, const Recti& rect,
                             const Vector2i& textureSize, const ScreenShotOptions& options) {
        makeScreenShotAsync(borrow(listener), layer, rect, textureSize, options);
    }

    // layers_surface_frame.cpp: the steps of a frame, for the controller. The first four run on the UI
    // thread.
    virtual void onBeforeBlockingRequest() {}
    void redrawCanvases();
    void syncUIAndVisualModels();
    [[nodiscard]] bool hasPendingChanges() const;
    void animate(const Duration& frameTime, const Duration& now, AnimatorList& changed);
    void interruptAnimators(AnimatorList& changed);
    void suspendAnimators(AnimatorList& changed);
    void resumeAnimators(AnimatorList& changed);
    void syncVisualAndRenderModels(ChangesDrawnCallbacks& drawnCallbacks);
    [[nodiscard]] EngineModel::Group* getRenderRoot() const;
    [[nodiscard]] bool hasValidContext() const;
    void makeContextCurrent(bool wanted);
    void releaseContext();
    void swapBuffers(bool restorePrevious);
    void swapBuffers(const GraphicsEngine::ScissorRect& damage, bool restorePrevious);
    void releaseRender();

protected:
    virtual void onBeforeSync() {}
    virtual void onSuspend() {}
    virtual void onResume() {}
    // With the new context current.
    virtual void onContextAttached() {}

private:
    void createDrawController(bool separateRenderThread, unsigned pacingMode);
    void createLayers();
    void releaseLayers();
    void giveContextBack();
    void stopDrawing();
    [[nodiscard]] bool isDrawing() const;
    [[nodiscard]] bool acceptsScreenShots() const;
    MagnifierInfo& obtainMagnifier();
    void syncCameras();
    void syncLights();
    void syncMagnifier();
    void commitFlags();

    SmartPtr<DrawController> drawController;
    SmartPtr<Runtime::TimerFactory> timerFactory;
    SmartPtr<GlueLogic> glueLogic;
    SmartPtr<VisualLogic> visualLogic;
    SmartPtr<GraphicsEngine::Context> context;
    bool contextIsOffscreen = false;
    bool holdsContext = false; // the UI thread, while the context is attached
    SmartPtr<GraphicsEngine::Render> render;
    SmartPtr<MagnifierInfo> magnifier;
    SmartPtr<WidgetLayer> baseRootLayer; // holds the root layer and the default camera
    SmartPtr<WidgetLayer> rootLayer;     // holds the application's layers
    float opacity = 1;
    Vector2f size;
    SmartPtr<WidgetLayerCamera> defaultCamera;
    SizeChangedListener* sizeChangeListener = nullptr;
    bool suspended = false; // by the application; the controller is also while there is no window
    const std::size_t backgroundThreadCount;
    SmartPtr<BackgroundPropertyCacheBuilder> backgroundPropertyCacheBuilder;
    std::vector<SmartPtr<WidgetLayerCamera>> cameras;
    bool partialUpdateEnabled = false;
    bool renderPartialUpdateEnabled = false;
    bool contextPreservationEnabled = false;
    bool renderContextPreservationEnabled = false;
};

} // namespace Mirath::UIEngine
