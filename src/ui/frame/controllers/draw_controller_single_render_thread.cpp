/*
 * Turns changes of the UI into frames on the UI thread, one timer call-back at a time. A change or
 * a redraw request sets its flag and calls `scheduleFrame`; the call-back passes the changes on to
 * the visual model, applies animators, renders, notifies listeners and runs posted tasks. The
 * flags outlive a refusal to schedule, so the work waits for a later frame. Screenshots and picks
 * run the same synchronisation at once, without the timer. Listeners may stop the controller
 * midway, so these paths keep it alive and look at `stopped` again afterwards.
 */
#include "ui/frame/controllers/draw_controller_single_render_thread.h"

#include "core/logging/logging.h"
#include "core/system/run_or_report.h"
#include "core/system/scope_exit.h"
#include "renderer/opengl/render.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "ui/frame/controllers/exit_gate.h"
#include "ui/frame/controllers/pacing.h"
#include "ui/frame/layers_surface.h"
#include "ui/frame/visual_logic.h"
#include "ui/widget_layers/widget_layer.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

namespace {

constexpr Duration uploadPause = Duration::fromMilliseconds(4); // before it tries again what others upload

} // namespace

DrawControllerSingleRenderThread::DrawControllerSingleRenderThread(LayersSurface* surface,
                                                                   GraphicsEngine::Render* render,
                                                                   uint32_t pacingMode)
    : DrawController(surface, render, pacingMode),
      logModule(Logging::getModule("DrawControllerSingleRenderThread")) {
    logModule.debug("Start to create");
    timer = createTimer(*this);
    surface->getVisualLogic()->setSingleThreadMode(true);
    // Waiting would block the UI thread. What the render leaves out instead shows in
    // `leftOutForOthers`, and `scheduleFrame` then delays the next attempt by `uploadPause`.
    render->waitsForOthers = false;
    logModule.debug("Finish to create");
}

void DrawControllerSingleRenderThread::stop() noexcept {
    // Lets one call through, as the destructor calls this again after an explicit stop.
    if (stopped.exchange(true))
        return;
    logModule.debug("Start to destroy");
    // An exception that left this noexcept method would end the process, hence the guard.
    failures.guard("ending a surface", [this] {
        timer->setListener(nullptr);
        timer->cancel();
        surface->releaseRender();
    });
    logModule.debug("Finish to destroy");
}

void DrawControllerSingleRenderThread::suspend() {
    if (isSuspended())
        return;
    suspended = true;
    render->resetDamageState();
    timer->cancel();
    // The cancelled timer will not clear this, and if it stayed true `scheduleFrame` would return
    // early after the resumption.
    frameScheduled = false;
}

void DrawControllerSingleRenderThread::resume() {
    if (!suspended)
        return;
    // Comes before the request below, since `scheduleFrame` starts no timer while this is true.
    suspended = false;
    renderTwice = true;
    uiModelChanged = true; // the surface has passed nothing on meanwhile
    requestRedrawIfRunning();
}

bool DrawControllerSingleRenderThread::canDraw() const {
    return !isSuspended() && surface->hasValidContext();
}

void DrawControllerSingleRenderThread::onUIModelChanged() {
    uiModelChanged = true;
    scheduleFrame();
}

void DrawControllerSingleRenderThread::requestRedraw() {
    redrawRequested = true;
    scheduleFrame();
}

void DrawControllerSingleRenderThread::scheduleFrame() {
    // The flag stays set during a frame, so a canvas listener that asks for another only marks
    // what has changed, and `updateModels` schedules it afterwards.
    if (frameScheduled || !canDraw())
        return;
    const Duration now = Duration::monotonicNow();
    setLastUIChangeTime(now);
    Duration delay = render->leftOutForOthers ? uploadPause : Duration();
    if (getFpsLimit() > 0 && previousInvokeTime.isNonZero()) {
        pacingDelay = adaptPacingDelay(pacingDelay, lastInvokeTime - previousInvokeTime, getFrameInterval());
        // Counts from the last call-back, not from now: with that at 100 ms, a pacing delay of 33
        // ms and the time at 110 ms, 23 ms remain. At 140 ms the result is -7 ms, and the earlier
        // delay of 0 or 4 ms wins.
        delay = std::max(delay, lastInvokeTime + pacingDelay - now);
    }
    timer->invokeWithDelay(delay);
    frameScheduled = true; // unless Java has refused, as it does without memory
}

void DrawControllerSingleRenderThread::pushUIChanges() {
    // Canvases come first, so that what their listeners change is still part of the
    // synchronisation. Its result then replaces the flag: true means that something is left for
    // another round.
    redrawCanvases();
    uiModelChanged = synchroniseUIAndVisualModel();
}

void DrawControllerSingleRenderThread::syncUIAndVisualModels() {
    const auto self = keepAlive();
    // Without a context there is no generator of programs.
    if (stopped || !surface->getContext())
        return;
    prepareModelsSync();
    if (uiModelChanged)
        pushUIChanges();
    if (redrawRequested) // and stays so, until a frame is drawn
        synchroniseVisualAndRenderModel();
    if (uiModelChanged)
        scheduleFrame();
}

// False when a call-back has destroyed the surface.
bool DrawControllerSingleRenderThread::synchronizeForScreenShot() {
    syncUIAndVisualModels();
    if (stopped)
        return false;
    requireDrawing();
    return true;
}

void DrawControllerSingleRenderThread::makeScreenShot(WidgetLayer* layer, GraphicBuffer* buffer,
                                                      const Recti& rect, const ScreenShotOptions& options) {
    const auto self = keepAlive();
    // Held from here on, because a canvas listener may let go of the layer during the
    // synchronisation; `layer` isn't used after it.
    const SmartPtr<VisualLayer> visual = layer->getVisualLayer();
    if (synchronizeForScreenShot())
        surface->getVisualLogic()->makeScreenShot(visual.get(), buffer, rect, options);
}

SmartPtr<Property> DrawControllerSingleRenderThread::makeScreenShot(WidgetLayer* layer, const Recti& rect,
                                                                    const Vector2i& size,
                                                                    const ScreenShotOptions& options) {
    const auto self = keepAlive();
    const SmartPtr<VisualLayer> visual = layer->getVisualLayer();
    if (!synchronizeForScreenShot())
        return nullptr;
    return surface->getVisualLogic()->makeScreenShot(visual.get(), rect, size, options);
}

void DrawControllerSingleRenderThread::makeScreenShotAsync(
    const SmartPtr<OnGraphicBufferScreenshotListener>& listener, WidgetLayer* layer,
    const SmartPtr<GraphicBuffer>& buffer, const Recti& rect, const ScreenShotOptions& options) {
    const auto self = keepAlive();
    const bool taken =
        failures.guard("a screenshot", [&] { makeScreenShot(layer, buffer.get(), rect, options); });
    // A surface destroyed during the synchronisation leaves `taken` true, as the screenshot then
    // returns without an error. The buffer holds no new picture in that case.
    if (taken && listener && !stopped)
        listener->onScreenshot(buffer);
}

void DrawControllerSingleRenderThread::makeScreenShotAsync(
    const SmartPtr<OnPropertyScreenshotListener>& listener, WidgetLayer* layer, const Recti& rect,
    const Vector2i& size, const ScreenShotOptions& options) {
    if (!listener)
        return;
    const auto self = keepAlive();
    SmartPtr<Property> texture;
    failures.guard("a screenshot", [&] { texture = makeScreenShot(layer, rect, size, options); });
    // Null after a failure and also when a call-back has stopped the controller, so one check
    // covers both.
    if (texture)
        listener->onScreenshot(texture);
}

void DrawControllerSingleRenderThread::synchronizeAndExecuteOnRenderThread(Runtime::Runnable* task) {
    const auto self = keepAlive();
    syncUIAndVisualModels();
    if (!stopped)
        task->run();
}

void DrawControllerSingleRenderThread::traceRay(WidgetLayer* root, const Ray& ray, PickHits& hits) {
    const auto self = keepAlive();
    const SmartPtr<WidgetLayer> heldRoot = root->getWeakThis().lock(); // a canvas listener may let it go
    syncUIAndVisualModels();
    if (!stopped)
        appendLiveHits(VisualLogic::traceRay(collectPickCandidates(*root), ray), hits);
}

void DrawControllerSingleRenderThread::asyncTraceRay(WidgetLayer* root, const Ray& ray,
                                                     const SmartPtr<OnPickListener>& listener) {
    if (!listener)
        return;
    const auto self = keepAlive();
    PickHits hits;
    // A ray that meets nothing is still reported, with empty hits; a failure or a stop is not.
    if (failures.guard("a pick", [&] { traceRay(root, ray, hits); }) && !stopped)
        listener->onPick(hits);
}

void DrawControllerSingleRenderThread::executePostedTasks() {
    const auto self = keepAlive();
    // The list is swapped for an empty one before the tasks run, so a task posted by one of them
    // waits for the next round.
    runTasks(takePostedTasks());
}

void DrawControllerSingleRenderThread::onInvoke(const System::DateTime& /*wallClock*/) {
    const auto self = keepAlive();
    // Shifts the two times along: call-backs at 100 ms and 116 ms leave 100 and 116 here, an
    // interval of 16 ms for the pacing. The monotonic clock keeps a change of the wall clock out
    // of it.
    previousInvokeTime = std::exchange(lastInvokeTime, Duration::monotonicNow());
    // A failed frame ends the process. What a listener throws goes to the message loop, as it does with a
    // render thread.
    System::FirstFailure listeners;
    System::runOrReport([&] { updateModels(listeners); }, "unknown type of exception",
                        [this](const char* cause) { fail(cause); });
    // Goes through the same collector, so that a listener's exception doesn't keep the tasks from
    // running; it is thrown again only after them.
    listeners.run([this] { executePostedTasks(); });
    listeners.rethrow();
}

void DrawControllerSingleRenderThread::fail(const char* cause) {
    const std::string message = "onInvoke(const System::DateTime &aDateTime) - " + std::string(cause);
    logModule.error(message);
    reportTermination(message);
}

void DrawControllerSingleRenderThread::updateModels(System::FirstFailure& listeners) {
    logModule.debug("Started update models");
    if (drawFrame())
        notifyAfterFrame(listeners);
    // Animators that are still in the list had no whole frame to be announced after, so another
    // one is needed even if nothing else moves.
    if (animationFrameRequested || !animatorsToNotify.empty())
        redrawRequested = true;
    if (redrawRequested || uiModelChanged)
        listeners.run([this] { scheduleFrame(); });
    logModule.debug("Finished update models");
}

// True when the window shows a new frame, of which listeners may hear.
bool DrawControllerSingleRenderThread::drawFrame() {
    // Covers the early returns and exceptions too. Listeners notified after the frame can
    // therefore schedule the next one themselves.
    const System::ScopeExit done([this] { frameScheduled = false; });
    prepareModelsSync();
    if (uiModelChanged)
        pushUIChanges();
    else
        logModule.debug("Skip to make a request to redraw an UI, because an UI is drawing just now");
    // Reset before the animators are applied, so that `updateModels` reads what this frame has
    // asked for.
    animationFrameRequested = false;
    applyAnimator(animatorsToNotify);
    // A canvas listener may have taken the window away.
    if (!redrawRequested || isSuspended())
        return false;
    // Held until the method returns, so the exit of the process waits for the rendering, within
    // its time limit.
    const ExitGate::Pass pass;
    if (!pass) {
        suspended = true; // another thread is ending the process
        return false;
    }
    synchroniseVisualAndRenderModel();
    // Cleared before the rendering, so that a request made during it survives.
    redrawRequested = false;
    // If the first pass succeeds and the second fails, `renderTwice` stays true and the next frame
    // draws both again. No listener hears of the incomplete one.
    const bool isWhole = renderSurface(true, true) && (!renderTwice || renderSurface(true, true));
    if (isWhole)
        renderTwice = false;
    else
        redrawRequested = true;
    return isWhole;
}

void DrawControllerSingleRenderThread::notifyAfterFrame(System::FirstFailure& failure) {
    // Taken first: a listener's screenshot collects those of the next frame.
    const ChangesDrawnCallbacks callbacks = std::exchange(changesDrawnCallbacks, {});
    notifyEndFrame(failure);
    notifyAnimatorSubscribers(takeAnimators(), failure);
    notifyChangesDrawn(callbacks, failure);
}

} // namespace Mirath::UIEngine
