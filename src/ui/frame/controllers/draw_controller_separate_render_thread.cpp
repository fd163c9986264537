// The UI thread's half; render_loop.cpp has the other.

#include "ui/frame/controllers/draw_controller_separate_render_thread.h"

#include "core/logging/logging.h"
#include "renderer/opengl/render.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "ui/frame/layers_surface.h"
#include "ui/frame/visual_logic.h"
#include "ui/widget_layers/widget_layer.h"

#include <utility>

namespace Mirath::UIEngine {

using Runtime::LockGuard;

DrawControllerSeparateRenderThread::DrawControllerSeparateRenderThread(LayersSurface* surface,
                                                                       GraphicsEngine::Render* render,
                                                                       uint32_t pacingMode)
    : DrawController(surface, render, pacingMode),
      log(Logging::getModule("DrawControllerSeparateRenderThread")) {
    log.debug("Start to create");
    // Set before the thread is created, so that it already holds when the thread begins to run.
    surface->getVisualLogic()->setSingleThreadMode(false);
    renderThread = std::make_unique<Runtime::Thread>(static_cast<Runtime::Runnable*>(this));
    log.debug("Finish to create");
}

// A second call returns at once. `stopped` is set after the wait for the render thread, because
// the phases of a frame do nothing once it is set. A failure to wait or join is logged, and the
// controller counts as stopped all the same.
void DrawControllerSeparateRenderThread::stop() noexcept {
    if (stopped)
        return;
    log.debug("Start to destroy");
    try {
        {
            const LockGuard guard(modelLock);
            stopRequested = true;
            // The condition never holds, so this waits for the thread to report its end. The join
            // comes after the lock is released, since the thread could otherwise block on the lock
            // while this one waits for it.
            waitUntil([] { return false; });
        }
        if (!renderThreadParked)
            renderThread->join();
    } catch (const std::exception& failure) {
        log.error("Exception in destructor - %s", failure.what());
    }
    stopped = true;
    // Listeners of requests that are still queued hear nothing.
    graphicBufferScreenshotRequests.clear();
    propertyScreenshotRequests.clear();
    pickRequests.clear();
    log.debug("Finish to destroy");
}

// Wakes the render thread and waits for it, but never for one that has ended.
template <typename Done>
void DrawControllerSeparateRenderThread::waitUntil(Done done) {
    // Needs the model lock, which the wait gives up so that the render thread can answer. The
    // condition is tested again after each waking, as the same signal serves several purposes; if
    // it holds at first, this just wakes the thread.
    modelLock.broadcast();
    while (!done() && !renderThreadFinished)
        modelLock.wait(Duration::infinite());
}

void DrawControllerSeparateRenderThread::suspend() {
    log.debug("Suspend start");
    // Tells a resume() that is still preparing its changes further up the stack not to go on.
    resuming = false;
    const LockGuard guard(modelLock);
    if (isSuspended())
        return log.debug("Already suspended");
    suspended = true;
    waitUntil([this] { return suspendAcknowledged; });
    // The renderer is touched here only after the render thread has acknowledged the suspension or
    // ended.
    render->resetDamageState();
    log.debug("Suspend finish");
}

void DrawControllerSeparateRenderThread::resume() {
    const auto self = keepAlive();
    log.debug("Resume start");
    if (!suspended)
        return log.debug("Already resumed");
    uiModelChanged = true; // the surface has passed nothing on meanwhile
    // A suspend() made by a listener during prepareUIChanges clears this again, and the exchange
    // below then finds false and gives up.
    resuming = true;
    prepareUIChanges();
    // A listener may have destroyed or suspended the surface, or taken its window.
    if (stopped || !std::exchange(resuming, false) || !surface->hasValidContext())
        return;

    const LockGuard guard(modelLock);
    setLastUIChangeTime(Duration::monotonicNow());
    // Has to be cleared before the push: for changes that come too late, pushUIChanges calls
    // onUIModelChanged, which requests no update while suspended.
    suspended = false;
    pushUIChanges();
    resetPartialUpdate();
    // Without this wait, a suspend() straight afterwards could take the old acknowledgement for
    // its own and return while the thread is drawing.
    waitUntil([this] { return !suspendAcknowledged; });
    log.debug("Resume finish");
}

int32_t DrawControllerSeparateRenderThread::setAffinityMask(uint32_t mask) {
    const LockGuard guard(modelLock);
    const unsigned thread = renderThread->getKernelThreadId();
    return Runtime::Thread::setAffinity(mask, &thread);
}

int32_t DrawControllerSeparateRenderThread::getAffinityMask() {
    const LockGuard guard(modelLock);
    const unsigned thread = renderThread->getKernelThreadId();
    return int32_t(Runtime::Thread::getAffinity(&thread));
}

// The change is marked first, so it is kept even if no update can be requested now. Several
// changes before the timer fires share one update.
void DrawControllerSeparateRenderThread::onUIModelChanged() {
    uiModelChanged = true;
    if (isSuspended() || uiInvoker.isRequested())
        return;
    setLastUIChangeTime(Duration::monotonicNow());
    uiInvoker.request();
}

// Without the lock: canvas listeners may make calls that wait for the render thread.
void DrawControllerSeparateRenderThread::prepareUIChanges() {
    prepareModelsSync();
    if (uiModelChanged)
        redrawCanvases();
}

// With the lock.
void DrawControllerSeparateRenderThread::pushUIChanges() {
    if (!uiModelChanged)
        return;
    // Stays true when changes came too late for this pass, and another update is then requested
    // for them.
    uiModelChanged = synchroniseUIAndVisualModel();
    if (uiModelChanged)
        onUIModelChanged();
}

void DrawControllerSeparateRenderThread::syncUIAndVisualModels() {
    const auto self = keepAlive();
    prepareUIChanges();
    const LockGuard guard(modelLock);
    pushUIChanges();
    modelLock.broadcast();
}

// No exception leaves the timer. The request is accepted after the update, so changes made during
// it only set `uiModelChanged` and are requested at the end. After a failure no new update is
// requested, though the change stays marked.
void DrawControllerSeparateRenderThread::onUITimer() {
    bool failed = true;
    try {
        updateModels();
        failed = false;
    } catch (const std::exception& failure) {
        log.error("Exception in onInvoke(const System::DateTime &aDateTime) - %s", failure.what());
    } catch (...) {
        log.error("Exception in onInvoke(const System::DateTime &aDateTime), unknown type of exception");
    }
    uiInvoker.accept();
    if (failed)
        wakeForWork(); // queued picks have counted on this update
    else if (uiModelChanged)
        onUIModelChanged();
}

void DrawControllerSeparateRenderThread::updateModels() {
    log.debug("Started update models");
    {
        const System::TraceSection section(trace, "ZEL: sync ui and visual model");
        prepareModelsSync();
        if (uiModelChanged) {
            log.debug("Need to update Visual Model");
            redrawCanvases();
        }
        const LockGuard guard(modelLock);
        pushUIChanges();
        // Takes the lock a second time, which is allowed because it is recursive. Inside the
        // guard, the thread wakes to changes that are complete.
        wakeForWork();
    }
    log.debug("Finished update models");
}

void DrawControllerSeparateRenderThread::wakeForWork() {
    const LockGuard guard(modelLock);
    if (redrawRequested || hasPicks())
        modelLock.broadcast();
}

// The request is accepted under the same lock that empties the list, so animators added afterwards
// can raise a new one.
AnimatorList DrawControllerSeparateRenderThread::takeAnimators() {
    const LockGuard guard(modelLock);
    rendererInvoker.accept();
    return std::exchange(pendingAnimators, {});
}

// The list and the flag are taken under the lock, but listeners are called without it, as they may
// make calls that wait for the render thread. The end of the frame is told before the animators'
// events.
void DrawControllerSeparateRenderThread::deliverAnimatorEvents() {
    AnimatorList animators;
    bool frameEnded = false;
    {
        const LockGuard guard(modelLock);
        animators = takeAnimators();
        std::swap(frameEnded, frameEndPending);
    }
    System::FirstFailure failure;
    if (frameEnded)
        notifyEndFrame(failure);
    notifyAnimatorSubscribers(animators, failure);
    failure.rethrow();
}

// `requested` is what the thread is asked to do, and `wanted` the state that makes a waiting call
// unnecessary. A waiting call pushes pending changes first, then returns when the thread has
// replaced `requested`. Without waiting, the condition holds at once and the thread is just woken.
void DrawControllerSeparateRenderThread::changeAnimationState(AnimationState requested, AnimationState wanted,
                                                              bool wait) {
    const auto self = keepAlive();
    const LockGuard guard(modelLock);
    // A suspended thread steps no animators, so there is nothing to wait for.
    const bool waits = wait && !isSuspended();
    if (waits && animationState == wanted)
        return;
    if (waits)
        pushUIChanges();
    animationState = requested;
    waitUntil([&] { return !waits || animationState != requested; });
}

// With the lock, held once.
void DrawControllerSeparateRenderThread::callAndWait(BlockingCall*& slot, std::function<void()> work) {
    // Lives on this stack while the render thread uses it through `slot`, so the function must not
    // return before the slot is empty or the thread has ended.
    BlockingCall call{std::move(work), nullptr};
    slot = &call;
    waitUntil([&slot] { return slot == nullptr; });
    // For a thread that ended without taking the call: no pointer into this stack may stay behind.
    // Such a call returns without an error.
    slot = nullptr;
    if (call.failure)
        std::rethrow_exception(call.failure);
}

void DrawControllerSeparateRenderThread::executeOnRenderThread(Runtime::Runnable* task) {
    const LockGuard guard(modelLock);
    callAndWait(renderTask, [task] { task->run(); });
}

// Unlike executeOnRenderThread, this pushes pending widget changes first, so the task finds them
// in the visual layers.
void DrawControllerSeparateRenderThread::synchronizeAndExecuteOnRenderThread(Runtime::Runnable* task) {
    const auto self = keepAlive();
    prepareUIChanges();
    const LockGuard guard(modelLock);
    pushUIChanges();
    callAndWait(renderTask, [task] { task->run(); });
}

// `take` runs on the render thread while the caller is blocked, which is why the lambdas passed in
// may capture locals by reference.
void DrawControllerSeparateRenderThread::takeScreenShot(
    WidgetLayer& layer, const std::function<void(VisualLogic&, VisualLayer*)>& take) {
    const auto self = keepAlive();
    const SmartPtr<WidgetLayer> held = layer.getWeakThis().lock(); // a canvas listener may let it go
    prepareUIChanges();
    // No picture is taken then, and the overload that returns a texture returns null.
    if (stopped)
        return;
    requireDrawing(); // or suspend the surface
    const LockGuard guard(modelLock);
    pushUIChanges();
    const SmartPtr<VisualLayer> visual = layer.getVisualLayer();
    callAndWait(blockingScreenshot, [&] { take(*surface->getVisualLogic(), visual.get()); });
}

void DrawControllerSeparateRenderThread::makeScreenShot(WidgetLayer* layer, GraphicBuffer* buffer,
                                                        const Recti& rect, const ScreenShotOptions& options) {
    takeScreenShot(*layer, [&](VisualLogic& logic, VisualLayer* visual) {
        logic.makeScreenShot(visual, buffer, rect, options);
    });
}

SmartPtr<Property> DrawControllerSeparateRenderThread::makeScreenShot(WidgetLayer* layer, const Recti& rect,
                                                                      const Vector2i& size,
                                                                      const ScreenShotOptions& options) {
    SmartPtr<Property> texture;
    takeScreenShot(*layer, [&](VisualLogic& logic, VisualLayer* visual) {
        texture = logic.makeScreenShot(visual, rect, size, options);
    });
    return texture;
}

void DrawControllerSeparateRenderThread::makeScreenShotAsync(
    const SmartPtr<OnGraphicBufferScreenshotListener>& listener, WidgetLayer* layer,
    const SmartPtr<GraphicBuffer>& buffer, const Recti& rect, const ScreenShotOptions& options) {
    // Pending widget changes are not pushed here, and the layer's visual layer is looked up now,
    // not when the picture is taken.
    const LockGuard guard(modelLock);
    graphicBufferScreenshotRequests.push_back({listener, layer->getVisualLayer(), buffer, rect, options});
    modelLock.broadcast();
}

void DrawControllerSeparateRenderThread::makeScreenShotAsync(
    const SmartPtr<OnPropertyScreenshotListener>& listener, WidgetLayer* layer, const Recti& rect,
    const Vector2i& size, const ScreenShotOptions& options) {
    const LockGuard guard(modelLock);
    propertyScreenshotRequests.push_back({listener, layer->getVisualLayer(), rect, size, options});
    modelLock.broadcast();
}

void DrawControllerSeparateRenderThread::traceRay(WidgetLayer* root, const Ray& ray, PickHits& hits) {
    const auto self = keepAlive();
    const SmartPtr<WidgetLayer> held = root->getWeakThis().lock();
    prepareUIChanges();
    if (isSuspended()) // by a canvas listener
        return;
    const LockGuard guard(modelLock);
    pushUIChanges();
    // Collected from the widget layers on the UI thread; the render thread then works on the
    // candidates alone.
    const PickCandidates candidates = collectPickCandidates(*root);
    WeakPickHits found;
    callAndWait(blockingPick, [&] { found = VisualLogic::traceRay(candidates, ray); });
    // Weak hits become live ones back on the UI thread. If the render thread ended before the
    // pick, nothing is added.
    appendLiveHits(found, hits);
}

void DrawControllerSeparateRenderThread::asyncTraceRay(WidgetLayer* root, const Ray& ray,
                                                       const SmartPtr<OnPickListener>& listener) {
    const LockGuard guard(modelLock);
    pickRequests.push_back({listener, collectPickCandidates(*root), ray});
    // An update that is under way wakes the thread itself, after the changes have arrived.
    if (!uiInvoker.isRequested())
        modelLock.broadcast();
}

// Has a mutex of its own, so posting does not wait for whoever holds the model lock.
void DrawControllerSeparateRenderThread::postTask(const SmartPtr<Runtime::Runnable>& task) {
    const LockGuard guard(postedTasksMutex);
    postedTasks.push_back(task);
    static_cast<void>(postedTasksListener.tryRequest()); // or the render thread does, after its pass
}

// Accepted together with emptying the list, so a task posted later can make a request of its own.
DrawController::Tasks DrawControllerSeparateRenderThread::takePostedTasks() {
    const LockGuard guard(postedTasksMutex);
    postedTasksListener.accept();
    return std::exchange(postedTasks, {});
}

// The tasks run without the mutex. One that posts another puts it into the next batch, not this
// one.
void DrawControllerSeparateRenderThread::executePostedTasks() {
    const auto self = keepAlive();
    runTasks(takePostedTasks());
}

} // namespace Mirath::UIEngine
