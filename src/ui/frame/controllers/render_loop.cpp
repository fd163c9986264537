// The render thread's half of DrawControllerSeparateRenderThread. All of it runs with the model lock held
// once.

#include "ui/frame/controllers/draw_controller_separate_render_thread.h"

#include "core/logging/logging.h"
#include "core/system/scope_exit.h"
#include "ui/frame/controllers/exit_gate.h"
#include "ui/frame/layers_surface.h"

#include <chrono>
#include <utility>

namespace Mirath::UIEngine {

using System::TraceSection;

namespace {

constexpr Duration secondTryDelay = Duration::fromMilliseconds(50); // after a refused call of the UI thread

int64_t getNanoseconds() {
    return std::chrono::nanoseconds(std::chrono::steady_clock::now().time_since_epoch()).count();
}

} // namespace

class DrawControllerSeparateRenderThread::ChangesDrawnCallbackNotifier final : public Runtime::Runnable {
public:
    // Takes the callbacks out of the controller while renderFrame holds the model lock, so one
    // added later goes with a later frame.
    explicit ChangesDrawnCallbackNotifier(Self& controller)
        : controller(controller), callbacks(std::exchange(controller.changesDrawnCallbacks, {})) {}

    void run() override {
        System::FirstFailure failure;
        controller.notifyChangesDrawn(callbacks, failure);
        failure.rethrow();
    }

private:
    const Self& controller;
    const ChangesDrawnCallbacks callbacks;
};

void DrawControllerSeparateRenderThread::run() {
    log.debug("DrawControllerSeparateRenderThread::run() started");
    // Stays false if runLoop throws, since the assignment is then skipped; the thread finishes
    // instead of parking.
    bool processEnds = false;
    {
        const Runtime::LockGuard guard(modelLock);
        System::runOrReport([&] { processEnds = !runLoop(); }, "undefined exception",
                            [this](const char* cause) { fail(cause); });
        renderThreadParked = processEnds;
        renderThreadFinished = true;
        modelLock.broadcast();
    }
    // Comes after the guard's scope, because a thread asleep for good with the model lock would
    // block whoever needs it.
    if (processEnds)
        ExitGate::sleepForGood();
}

void DrawControllerSeparateRenderThread::fail(const char* cause) {
    const std::string message = "Exception in run() - " + std::string(cause);
    log.error(message);
    reportTermination(message);
    if (!callForPostedTasks())
        std::terminate(); // nobody would try again
}

// False when the process is ending.
bool DrawControllerSeparateRenderThread::runLoop() {
    while (!stopRequested) {
        if (!runPass())
            return false;
    }
    const ExitGate::Pass pass;
    if (pass)
        surface->releaseRender();
    return bool(pass);
}

// False when the process is ending.
bool DrawControllerSeparateRenderThread::runPass() {
    // Records whether others could take the model lock during this pass; if not, the pass ends
    // with a short wait that frees it.
    bool lockWasFree = false;
    if (!suspended) {
        const Duration frameStart = Duration::monotonicNow();
        // The pass lives until the end of this if statement, so none is held during the waits
        // further down.
        if (const ExitGate::Pass pass; pass)
            lockWasFree = drawFrame();
        else
            return false;
        if (mode == PacingMode::FrameRateLimit)
            lockWasFree |= waitForFrameInterval(frameStart);
    }
    bool isUIThreadCalled = false;
    if (const ExitGate::Pass pass; pass) {
        followRequestedStates();
        isUIThreadCalled = callUIThread();
    } else {
        return false;
    }

    // A stop request may have come while the lock was free, its wake-up spent. Without this check
    // the thread could sleep below with nobody left to wake it.
    if (stopRequested)
        return true;
    if (!hasMoreToDraw()) {
        const TraceSection section(trace, "ZEL: sleep until user event");
        // A refused call has to be repeated, so the sleep then ends after 50 ms at the latest and
        // the next pass asks again.
        static_cast<void>(modelLock.tryWait(isUIThreadCalled ? Duration::infinite() : secondTryDelay));
        return true;
    }
    if (mode == PacingMode::Vsync)
        lockWasFree |= waitForVsync();
    // An animation in its delay asks for passes but draws nothing; the UI thread must get the lock all the
    // same.
    if (!lockWasFree)
        static_cast<void>(modelLock.tryWait(shortestWait));
    return true;
}

// True when it has rendered.
bool DrawControllerSeparateRenderThread::drawFrame() {
    frameTimes.start = getNanoseconds();
    if (needMakeCurrent)
        makeContextCurrent();
    stepAnimators();
    // Cleared after stepAnimators, which reads it to tell whether the context had been given up.
    needMakeCurrent = false;
    {
        const TraceSection section(trace, "ZEL: sync visual and render models");
        synchroniseVisualAndRenderModel();
    }
    // Whoever waits for a screenshot comes first; the next pass draws.
    const bool renders = redrawRequested && blockingScreenshot == nullptr;
    if (renders)
        renderFrame();
    frameTimes.end = getNanoseconds();
    serveScreenshots();
    servePicks();
    static_cast<void>(callUIThread());
    return renders;
}

void DrawControllerSeparateRenderThread::stepAnimators() {
    // Cleared before the animators run, so that a request they make lasts until hasMoreToDraw
    // looks at it.
    animationFrameRequested = false;
    // Suspension stops the animators but leaves animationState at Running; needMakeCurrent, set at
    // the same time, is what tells that they must be resumed.
    const bool wasSuspended = needMakeCurrent && animationState == AnimationState::Running;
    if (wasSuspended || animationState == AnimationState::ResumeRequested) {
        resumeAnimator(pendingAnimators);
        animationState = AnimationState::Running;
    }
    if (animationState == AnimationState::Running)
        applyAnimator(pendingAnimators);
}

void DrawControllerSeparateRenderThread::renderFrame() {
    // Cleared before the lock is released: a request that arrives during rendering sets it again
    // and gets its own pass. Clearing it afterwards would lose that request.
    redrawRequested = false;
    {
        modelLock.release();
        // Takes the lock back also when renderSurface throws, as the guard in run expects to hold
        // it when it unwinds.
        const System::ScopeExit lockAgain([this] { modelLock.acquire(); });
        renderSurface(false, false);
    }
    frameEndPending |= hasEndFrameCallback();
    if (!changesDrawnCallbacks.empty())
        postTask(SmartPtr<Runtime::Runnable>(new ChangesDrawnCallbackNotifier(*this)));
}

bool DrawControllerSeparateRenderThread::hasScreenshots() const {
    return blockingScreenshot != nullptr || !graphicBufferScreenshotRequests.empty() ||
           !propertyScreenshotRequests.empty();
}

void DrawControllerSeparateRenderThread::serveScreenshots() {
    const TraceSection section(trace, "ZEL: screenshooting");
    // For what was pushed while the frame was drawn. The window still waits for that.
    if (hasScreenshots() && redrawRequested)
        synchroniseVisualAndRenderModel();
    serveQueue(graphicBufferScreenshotRequests);
    serveQueue(propertyScreenshotRequests);
    serveCall(blockingScreenshot);
}

void DrawControllerSeparateRenderThread::servePicks() {
    const TraceSection section(trace, "ZEL: picking");
    if (hasPicks() && redrawRequested)
        synchroniseVisualAndRenderModel();
    serveQueue(pickRequests);
    serveCall(blockingPick);
}

template <typename Request>
void DrawControllerSeparateRenderThread::serveQueue(std::vector<Request>& queue) {
    // The queue is emptied before the loop, so that a request pushed meanwhile waits for the next
    // call and cannot disturb the iteration.
    for (const Request& request : std::exchange(queue, {}))
        failures.guard("a screenshot or pick", [&] { postTask(request.serve(*surface->getVisualLogic())); });
}

void DrawControllerSeparateRenderThread::serveCall(BlockingCall*& slot) {
    if (slot == nullptr)
        return;
    try {
        slot->work();
    } catch (...) {
        slot->failure = std::current_exception();
    }
    // The empty slot marks the call as done, so it is set before the waiters are woken.
    slot = nullptr;
    modelLock.broadcast();
}

// Asks for the calls that take what waits for the UI thread. False when one of them has been refused.
bool DrawControllerSeparateRenderThread::callUIThread() {
    const bool hasEvents = !pendingAnimators.empty() || frameEndPending;
    // Evaluated before the posted tasks, so that a refusal here does not keep callForPostedTasks
    // from asking as well.
    const bool takesEvents = !hasEvents || rendererInvoker.tryRequest();
    return callForPostedTasks() && takesEvents;
}

bool DrawControllerSeparateRenderThread::callForPostedTasks() {
    // This mutex is taken inside the model lock; the opposite order elsewhere could deadlock.
    const Runtime::LockGuard guard(postedTasksMutex);
    return postedTasks.empty() || postedTasksListener.tryRequest();
}

// Pausing, suspension and commands, for which the UI thread waits.
void DrawControllerSeparateRenderThread::followRequestedStates() {
    if (animationState == AnimationState::PauseRequested) {
        suspendAnimator(pendingAnimators);
        animationState = AnimationState::Paused;
    }
    // Runs once per suspension: suspendAcknowledged then follows suspended, and a resume clears it
    // for the next time. The context is released before the broadcast, so a waiter that sees the
    // acknowledgement knows that it is gone.
    if (suspended && !suspendAcknowledged) {
        suspendAnimator(pendingAnimators);
        interruptAnimator(pendingAnimators);
        releaseContext();
        needMakeCurrent = true;
    }
    suspendAcknowledged = suspended;
    serveCall(renderTask);
    modelLock.broadcast();
}

// What came while the lock was free has spent its wake-up.
bool DrawControllerSeparateRenderThread::hasMoreToDraw() const {
    // ResumeRequested counts because it takes drawFrame, by way of stepAnimators, to turn it into
    // Running.
    return !suspended && (redrawRequested || animationFrameRequested || hasScreenshots() || hasPicks() ||
                          animationState == AnimationState::ResumeRequested);
}

// Whether the UI thread stands still until this thread goes on.
bool DrawControllerSeparateRenderThread::isAwaited() const {
    return blockingPick != nullptr || blockingScreenshot != nullptr || renderTask != nullptr ||
           stopRequested || suspended != suspendAcknowledged;
}

// True when it has slept. A redraw request does not shorten it.
bool DrawControllerSeparateRenderThread::waitForFrameInterval(const Duration& frameStart) {
    bool slept = false;
    while (!isAwaited()) {
        // The rest is worked out anew after a wake-up: with a 20 ms interval and 12 ms elapsed it
        // sleeps for 8 ms, and if woken after 3 ms, for another 5.
        const auto wait = getFrameRateWait(getFrameInterval(), Duration::monotonicNow() - frameStart);
        slept |= wait.has_value();
        if (!wait || !modelLock.tryWait(*wait))
            break;
    }
    return slept;
}

// True when it has slept. Any wake-up ends it.
bool DrawControllerSeparateRenderThread::waitForVsync() {
    frameTimes.now = getNanoseconds();
    const std::optional<int64_t> wait = getVsyncWait(getVsyncStamp(), frameTimes, touchSignalled);
    if (!wait) {
        const TraceSection mark(trace, "ZEL: frame skipping compensation");
        // No sleep is reported, so if the lock has not been free in this pass, runPass still adds
        // its short wait.
        return false;
    }
    // From nanoseconds to microseconds: 5,400,000 becomes 5,400. A frame already late gives zero
    // or less, and the sleep is skipped.
    const Duration length(*wait / 1000);
    bool interrupted = false;
    {
        const TraceSection section(trace, "ZEL: sleep until vsync in wait");
        // Someone may have begun to wait while the lock was free, with the wake-up already spent;
        // isAwaited catches that before a sleep.
        interrupted = length.isPositive() && (isAwaited() || modelLock.tryWait(length));
    }
    if (Logging::Logging::isSystraceEnabled()) {
        const std::string name =
            (interrupted ? "ZEL: render thread was interrupted after " : "ZEL: render thread sleeped ") +
            std::to_string(getNanoseconds() - frameTimes.now);
        const TraceSection mark(trace, name.c_str());
    }
    return length.isPositive();
}

} // namespace Mirath::UIEngine
