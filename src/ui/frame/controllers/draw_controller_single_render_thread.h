#pragma once

// The controller without a thread of its own: a timer calls it on the UI thread, and each call is one whole
// frame. It needs no lock, and answers every request at once.

#include "core/logging/failure_log.h"
#include "ui/frame/controllers/draw_controller.h"

#include <utility>

namespace Mirath::UIEngine {

class DrawControllerSingleRenderThread final : public DrawController, private Runtime::TimerListener {
public:
    DrawControllerSingleRenderThread(LayersSurface* surface, GraphicsEngine::Render* render,
                                     uint32_t pacingMode);
    ~DrawControllerSingleRenderThread() override { stop(); }

    void stop() noexcept override;
    void suspend() override;
    void resume() override;
    [[nodiscard]] bool isSuspended() const override { return suspended || stopped; }
    [[nodiscard]] bool canDraw() const override;
    void lock() override {}
    void unlock() override {}

    void makeScreenShot(WidgetLayer* layer, GraphicBuffer* buffer, const Recti& rect,
                        const ScreenShotOptions& options) override;
    SmartPtr<Property> makeScreenShot(WidgetLayer* layer, const Recti& rect, const Vector2i& size,
                                      const ScreenShotOptions& options) override;
    void makeScreenShotAsync(const SmartPtr<OnGraphicBufferScreenshotListener>& listener, WidgetLayer* layer,
                             const SmartPtr<GraphicBuffer>& buffer, const Recti& rect,
                             const ScreenShotOptions& options) override;
    void makeScreenShotAsync(const SmartPtr<OnPropertyScreenshotListener>& listener, WidgetLayer* layer,
                             const Recti& rect, const Vector2i& size,
                             const ScreenShotOptions& options) override;
    void executeOnRenderThread(Runtime::Runnable* task) override { task->run(); }
    void synchronizeAndExecuteOnRenderThread(Runtime::Runnable* task) override;
    void traceRay(WidgetLayer* root, const Ray& ray, PickHits& hits) override;
    void asyncTraceRay(WidgetLayer* root, const Ray& ray, const SmartPtr<OnPickListener>& listener) override;

    // It asks for no call-back: the task runs after the next frame.
    void postTask(const SmartPtr<Runtime::Runnable>& task) override { postedTasks.push_back(task); }
    void executePostedTasks() override;

private:
    void onUIModelChanged() override;
    void requestRedraw() override;
    void syncUIAndVisualModels() override;
    [[nodiscard]] AnimatorList takeAnimators() override { return std::exchange(animatorsToNotify, {}); }
    [[nodiscard]] Tasks takePostedTasks() override { return std::exchange(postedTasks, {}); }
    void onInvoke(const System::DateTime& wallClock) override;

    [[nodiscard]] bool synchronizeForScreenShot();
    void pushUIChanges();
    void scheduleFrame();
    void updateModels(System::FirstFailure& listeners);
    [[nodiscard]] bool drawFrame();
    void notifyAfterFrame(System::FirstFailure& failure);
    void fail(const char* cause);

    Logging::Module& logModule;
    SmartPtr<Runtime::Timer> timer;
    Duration lastInvokeTime;
    Duration previousInvokeTime; // zero until the second call-back
    Duration pacingDelay;        // from one call-back to the next, under a frame-rate limit
    bool suspended = false;
    bool frameScheduled = false; // or under way
    bool uiModelChanged = false;
    bool redrawRequested = false;
    Tasks postedTasks;
    bool renderTwice = false; // after a suspension neither of the window's buffers is up to date
    AnimatorList animatorsToNotify;
    Logging::FailureLog failures;
};

} // namespace Mirath::UIEngine
