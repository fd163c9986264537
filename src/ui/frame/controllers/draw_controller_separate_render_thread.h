#pragma once

// The controller with a render thread. The UI thread calls its operations and runs its three timers. The
// render thread holds the model lock except while it renders or waits, so the next changes can be pushed
// while a frame is drawn. A wait gives up one level of that lock: nobody waits while holding it twice.

#include "core/logging/failure_log.h"
#include "core/logging/module.h"
#include "core/runtime/condition_variable.h"
#include "core/runtime/thread.h"
#include "core/system/run_or_report.h"
#include "core/system/systrace.h"
#include "ui/frame/controllers/draw_controller.h"
#include "ui/frame/controllers/pacing.h"
#include "ui/frame/controllers/render_requests.h"

#include <functional>
#include <memory>

namespace Mirath::UIEngine {

class DrawControllerSeparateRenderThread final : public DrawController, private Runtime::Runnable {
public:
    // It begins suspended.
    DrawControllerSeparateRenderThread(LayersSurface* surface, GraphicsEngine::Render* render,
                                       uint32_t pacingMode);
    ~DrawControllerSeparateRenderThread() override { stop(); }

    void stop() noexcept override;
    void suspend() override;
    void resume() override;
    [[nodiscard]] bool isSuspended() const override { return suspended || stopped; }
    // It has a context then, which the render thread may be moving to the window's new size.
    [[nodiscard]] bool canDraw() const override { return !isSuspended(); }
    int32_t setAffinityMask(uint32_t mask) override;
    [[nodiscard]] int32_t getAffinityMask() override;
    void lock() override { modelLock.acquire(); }
    void unlock() override { modelLock.release(); }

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
    void executeOnRenderThread(Runtime::Runnable* task) override;
    void synchronizeAndExecuteOnRenderThread(Runtime::Runnable* task) override;
    void traceRay(WidgetLayer* root, const Ray& ray, PickHits& hits) override;
    void asyncTraceRay(WidgetLayer* root, const Ray& ray, const SmartPtr<OnPickListener>& listener) override;

    void pauseAnimations(bool wait) override {
        changeAnimationState(AnimationState::PauseRequested, AnimationState::Paused, wait);
    }
    void resumeAnimations(bool wait) override {
        changeAnimationState(AnimationState::ResumeRequested, AnimationState::Running, wait);
    }
    void postTask(const SmartPtr<Runtime::Runnable>& task) override;
    void executePostedTasks() override;

private:
    using Self = DrawControllerSeparateRenderThread;
    enum class AnimationState : uint32_t { PauseRequested = 0, Paused = 1, ResumeRequested = 2, Running = 3 };
    class ChangesDrawnCallbackNotifier;

    // Has the UI thread run one of the controller's steps, with one call at a time on its way. What guards
    // the things that the step takes guards this too.
    template <void (Self::*step)()>
    class Invoker final : public Runtime::TimerListener {
    public:
        explicit Invoker(Self& controller) : controller(controller), timer(controller.createTimer(*this)) {}

        // Java may refuse, as it does without memory. The next request then tries again.
        void request() {
            if (requested)
                return;
            timer->forceInvoke();
            requested = true;
        }
        [[nodiscard]] bool tryRequest() {
            return System::runOrReport(
                [this] { request(); }, "unknown type of exception",
                [this](const char* cause) { controller.log.error("No call of the UI thread - %s", cause); });
        }
        [[nodiscard]] bool isRequested() const { return requested; }
        // Called by the step: a request leads to another call from now on.
        void accept() { requested = false; }

        void onInvoke(const System::DateTime& /*now*/) override {
            const auto self = controller.keepAlive();
            if (!controller.stopped)
                (controller.*step)();
        }

    private:
        Self& controller;
        const SmartPtr<Runtime::Timer> timer;
        bool requested = false;
    };

    // Work for the render thread, on the stack of the UI thread that waits for it.
    struct BlockingCall {
        std::function<void()> work;
        std::exception_ptr failure;
    };

    // draw_controller_separate_render_thread.cpp: the UI thread
    void onUIModelChanged() override;
    void requestRedraw() override {
        if (!redrawRequested) // each layer that moves asks, and a write would wait for the other threads
            redrawRequested = true;
    }
    void syncUIAndVisualModels() override;
    [[nodiscard]] AnimatorList takeAnimators() override;
    [[nodiscard]] Tasks takePostedTasks() override;
    void onUITimer();
    void updateModels();
    void wakeForWork();
    void prepareUIChanges();
    void pushUIChanges();
    void deliverAnimatorEvents();
    void changeAnimationState(AnimationState requested, AnimationState wanted, bool wait);
    template <typename Done>
    void waitUntil(Done done);
    void callAndWait(BlockingCall*& slot, std::function<void()> work);
    void takeScreenShot(WidgetLayer& layer, const std::function<void(VisualLogic&, VisualLayer*)>& take);

    // render_loop.cpp: the render thread
    void run() override;
    [[nodiscard]] bool runLoop();
    [[nodiscard]] bool runPass();
    [[nodiscard]] bool drawFrame();
    void stepAnimators();
    void renderFrame();
    void serveScreenshots();
    void servePicks();
    template <typename Request>
    void serveQueue(std::vector<Request>& queue);
    void serveCall(BlockingCall*& slot);
    [[nodiscard]] bool callUIThread();
    [[nodiscard]] bool callForPostedTasks();
    void followRequestedStates();
    [[nodiscard]] bool hasScreenshots() const;
    [[nodiscard]] bool hasPicks() const { return blockingPick != nullptr || !pickRequests.empty(); }
    [[nodiscard]] bool hasMoreToDraw() const;
    [[nodiscard]] bool isAwaited() const;
    [[nodiscard]] bool waitForFrameInterval(const Duration& frameStart);
    [[nodiscard]] bool waitForVsync();
    void fail(const char* cause);

    using UIInvoker = Invoker<&Self::onUITimer>;
    using RendererInvoker = Invoker<&Self::deliverAnimatorEvents>;
    using ExecutePostedTasksListener = Invoker<&Self::executePostedTasks>;

    Logging::Module& log;
    System::Systrace trace;

    // The UI thread's own
    UIInvoker uiInvoker{*this};
    bool uiModelChanged = false;
    bool resuming = false; // its canvases are drawn, and nobody has asked for a suspension since

    // Written under the model lock, and also read without it
    std::atomic<bool> suspended = true;
    std::atomic<bool> redrawRequested = false;

    // Under the model lock, whose condition carries every wake-up in both directions
    Runtime::ConditionVariable modelLock;
    bool stopRequested = false;
    bool suspendAcknowledged = true; // the render thread's view of `suspended`
    bool renderThreadFinished = false;
    bool renderThreadParked = false; // at the exit of the process; it can't be joined
    AnimationState animationState = AnimationState::Running;
    AnimatorList pendingAnimators;
    bool frameEndPending = false; // a frame was drawn, and its listener has yet to hear of it
    RendererInvoker rendererInvoker{*this};
    std::vector<GraphicBufferScreenshotRequest> graphicBufferScreenshotRequests;
    std::vector<PropertyScreenshotRequest> propertyScreenshotRequests;
    std::vector<PickRequest> pickRequests;
    BlockingCall* blockingScreenshot = nullptr;
    BlockingCall* blockingPick = nullptr;
    BlockingCall* renderTask = nullptr;

    // Under a lock that comes after the model lock
    Runtime::FastMutex postedTasksMutex;
    Tasks postedTasks;
    ExecutePostedTasksListener postedTasksListener{*this};

    // The render thread's own
    bool needMakeCurrent = true; // in the first pass after a suspension
    FrameTimes frameTimes;
    Logging::FailureLog failures;

    std::unique_ptr<Runtime::Thread> renderThread;
};

} // namespace Mirath::UIEngine
