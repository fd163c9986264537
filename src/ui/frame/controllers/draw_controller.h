#pragma once

// Drives the frames of one surface, which owns it: changes go from the widget layers into the visual layers
// on the UI thread, and from there into the scene and onto the window on the thread that draws. This is what
// the controller with a render thread and the one with a timer share.

#include "core/runtime/fast_mutex.h"
#include "core/runtime/runnable.h"
#include "core/runtime/timer.h"
#include "core/system/first_failure.h"
#include "ui/frame/picking.h"
#include "ui/frame/screenshot.h"
#include "ui/frame/surface_listeners.h"

#include <atomic>

namespace Mirath::GraphicsEngine {
class Context;
class Render;
} // namespace Mirath::GraphicsEngine

namespace Mirath::Logging {
class Module;
}

namespace Mirath::UIEngine {

class DrawController : private System::NonCopyable {
public:
    using GraphicBuffer = EngineModel::GraphicBuffer;
    using Tasks = std::vector<SmartPtr<Runtime::Runnable>>;

    DrawController(LayersSurface* surface, GraphicsEngine::Render* render, uint32_t mode);
    virtual ~DrawController();

    // An operation that runs the application's code keeps the controller alive through this.
    void setWeakThis(const WeakPtr<DrawController>& self) { weakThis = self; }
    // Ends the frames and has the surface release its renderer. From then on the controller calls neither the
    // surface nor a listener but those of animations, even where one of its operations is still running.
    virtual void stop() noexcept = 0;
    [[nodiscard]] bool isStopped() const { return stopped; }
    // After `stop`: the listeners of animations hear of these, and of all that they were not told yet.
    void reportAnimationEnds(const AnimatorList& ended);

    virtual void suspend() = 0;
    virtual void resume() = 0;
    [[nodiscard]] virtual bool isSuspended() const = 0;
    // Whether a frame or a screenshot can be drawn.
    [[nodiscard]] virtual bool canDraw() const = 0;
    void requireDrawing() const;
    // Of the thread that draws; -1 on failure.
    virtual int32_t setAffinityMask(uint32_t mask);
    [[nodiscard]] virtual int32_t getAffinityMask();
    // The model lock, which is recursive.
    virtual void lock() = 0;
    virtual void unlock() = 0;

    // What fails in a call that waits is thrown to its caller; what fails for a listener is logged,
    // and the listener hears nothing.
    virtual void makeScreenShot(WidgetLayer* layer, GraphicBuffer* buffer, const Recti& rect,
                                const ScreenShotOptions& options) = 0;
    virtual SmartPtr<Property> makeScreenShot(WidgetLayer* layer, const Recti& rect, const Vector2i& size,
                                              const ScreenShotOptions& options) = 0;
    virtual void makeScreenShotAsync(const SmartPtr<OnGraphicBufferScreenshotListener>& listener,
                                     WidgetLayer* layer, const SmartPtr<GraphicBuffer>& buffer,
                                     const Recti& rect, const ScreenShotOptions& options) = 0;
    virtual void makeScreenShotAsync(const SmartPtr<OnPropertyScreenshotListener>& listener,
                                     WidgetLayer* layer, const Recti& rect, const Vector2i& size,
                                     const ScreenShotOptions& options) = 0;
    virtual void executeOnRenderThread(Runtime::Runnable* task) = 0;
    virtual void synchronizeAndExecuteOnRenderThread(Runtime::Runnable* task) = 0;
    virtual void traceRay(WidgetLayer* root, const Ray& ray, PickHits& hits) = 0;
    virtual void asyncTraceRay(WidgetLayer* root, const Ray& ray,
                               const SmartPtr<OnPickListener>& listener) = 0;
    virtual void submitRenderRequest(void* /*request*/) {}

    virtual void requestAnimationFrame() { animationFrameRequested = true; }
    virtual void pauseAnimations(bool wait);
    virtual void resumeAnimations(bool wait);
    // To the UI thread, from any.
    virtual void postTask(const SmartPtr<Runtime::Runnable>& /*task*/) {}
    virtual void executePostedTasks() {}

    // These three do nothing while the controller is suspended.
    void requestUpdate();
    void requestRedrawIfRunning();
    void synchronizeIfRunning();

    // Below 1 there is no limit.
    void setFpsLimit(int32_t limit);
    [[nodiscard]] int32_t getFpsLimit() const { return fpsLimit; }
    [[nodiscard]] Duration getFrameInterval() const;
    [[nodiscard]] FrameStatistics getStatistics() const;
    void setSurfaceSize(const Vector2i& size) { surfaceSize = size; }
    [[nodiscard]] Vector2i getSurfaceSize() const { return surfaceSize; }
    void setLastUIChangeTime(const Duration& time) { lastUIChangeTime = time; }
    [[nodiscard]] Duration getLastUIChangeTime() const { return lastUIChangeTime; }
    void signalTouchEvent(bool touching) { touchSignalled = touching; }
    // Neither is owned.
    void setEndFrameCallback(DrawControllerEndFrameCallback* callback) { endFrameCallback = callback; }
    [[nodiscard]] DrawControllerEndFrameCallback* getEndFrameCallback() const { return endFrameCallback; }
    [[nodiscard]] bool hasEndFrameCallback() const { return endFrameCallback != nullptr; }
    void setAtTerminateCallback(AtTerminateCallback* callback) { atTerminateCallback = callback; }
    [[nodiscard]] AtTerminateCallback* getAtTerminateCallback() const { return atTerminateCallback; }

protected:
    virtual void prepareModelsSync();
    virtual void onUIModelChanged() = 0;
    virtual void requestRedraw() = 0;
    virtual void syncUIAndVisualModels() = 0;
    [[nodiscard]] virtual AnimatorList takeAnimators() = 0; // that have events to deliver
    [[nodiscard]] virtual Tasks takePostedTasks() = 0;

    [[nodiscard]] SmartPtr<DrawController> keepAlive() const { return weakThis.lock(); }
    [[nodiscard]] SmartPtr<Runtime::Timer> createTimer(Runtime::TimerListener& listener) const;

    // The phases of a frame. Once stopped they do nothing.
    void redrawCanvases();
    // True when changes have come that it was too late for.
    [[nodiscard]] bool synchroniseUIAndVisualModel();
    void synchroniseVisualAndRenderModel();
    void applyAnimator(AnimatorList& changed);
    void interruptAnimator(AnimatorList& changed);
    void suspendAnimator(AnimatorList& changed);
    void resumeAnimator(AnimatorList& changed);
    // False when something is missing that another surface is uploading: the window keeps what it shows.
    bool renderSurface(bool makeCurrent, bool restorePrevious);
    void makeContextCurrent();
    void releaseContext();
    void resetPartialUpdate() { partialUpdateInitialised = false; }

    // What the application hears after a frame, on the UI thread
    void notifyEndFrame(System::FirstFailure& failure);
    static void notifyAnimatorSubscribers(const AnimatorList& animators, System::FirstFailure& failure);
    void notifyChangesDrawn(const ChangesDrawnCallbacks& callbacks, System::FirstFailure& failure) const;
    void runTasks(const Tasks& tasks) const;
    // Has the UI thread tell the application, and end the process.
    void reportTermination(const std::string& message);

    bool animationFrameRequested = false;
    const uint32_t mode; // a PacingMode
    std::atomic<bool> touchSignalled = false;
    LayersSurface* const surface;
    GraphicsEngine::Render* const render;
    ChangesDrawnCallbacks changesDrawnCallbacks; // of the frame that is drawn next
    std::atomic<bool> stopped = false;

private:
    template <typename Phase>
    void runPhase(const char* what, float FrameStatistics::*rate, Phase phase);
    void setRate(float FrameStatistics::*rate, float value);
    void followWindowSize(GraphicsEngine::Context& context);
    void configureRender(GraphicsEngine::Context& context);
    void initPartialUpdate(GraphicsEngine::Context& context);
    void drawScene();
    void swapBuffers(GraphicsEngine::Context& context, bool restorePrevious);
    void updateFrameRate();

    Logging::Module& log;
    WeakPtr<DrawController> weakThis;
    std::atomic<Duration> lastUIChangeTime = Duration::monotonicNow();
    Duration lastFrameTime;
    Duration fpsWindowStart;
    mutable Runtime::FastMutex statisticsMutex;
    FrameStatistics statistics;
    uint32_t frameCount = 0; // since fpsWindowStart
    std::atomic<DrawControllerEndFrameCallback*> endFrameCallback = nullptr;
    std::atomic<int32_t> fpsLimit = 0;
    std::atomic<AtTerminateCallback*> atTerminateCallback = nullptr;
    std::atomic<Vector2i> surfaceSize;
    std::atomic<bool> partialUpdateInitialised = false;
    std::vector<SmartPtr<EngineModel::Camera>> sortedCameras; // empty between frames
};

} // namespace Mirath::UIEngine
