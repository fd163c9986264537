/*
 * Carries out the steps of a frame and the notifications after it, and measures how fast they go.
 * Changes pass from the widgets to the visual layers and on to the render model, then
 * renderSurface draws that model and swaps the buffers. The flag `stopped` is tested around calls
 * that may run the application's code, since a listener can stop the controller halfway. What
 * listeners throw is gathered, so that one failure does not keep the others from being called.
 */
#include "ui/frame/controllers/draw_controller.h"

#include "core/logging/logging.h"
#include "core/math/saturate.h"
#include "core/runtime/thread.h"
#include "core/system/run_or_report.h"
#include "core/system/scope_exit.h"
#include "renderer/context/context.h"
#include "renderer/opengl/render.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/group.h"
#include "ui/animation/animators/animator.h"
#include "ui/base/exception.h"
#include "ui/frame/controllers/pacing.h"
#include "ui/frame/layers_surface.h"
#include "ui/frame/visual_logic.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace Mirath::UIEngine {

using GraphicsEngine::Context;
using Math::saturate;

namespace {

constexpr Duration fpsWindow = Duration::fromSeconds(1);

// What has failed once is not tried again, by any surface.
std::atomic<bool> bufferAgeUsable = true;
std::atomic<bool> damageQueryUsable = true;

// Events per second: 30 in 500000 microseconds give 60. A span of zero gives the largest float,
// which avoids a division by zero.
float rateOf(Duration elapsed, uint32_t count = 1) {
    return elapsed.isNonZero() ? float(count) * 1000000.0F / float(elapsed.toMicroseconds())
                               : std::numeric_limits<float>::max();
}

class TerminateRunnable final : public Runtime::Runnable {
public:
    void run() override { std::terminate(); }
};

// Has its own message because it runs after reportTermination has returned. The callback is not
// owned and must live until then.
class AtTerminationCallbackRunnable final : public Runtime::Runnable {
public:
    AtTerminationCallbackRunnable(AtTerminateCallback& callback, std::string message)
        : callback(callback), message(std::move(message)) {}
    void run() override { callback.onTerminate(message); }

private:
    AtTerminateCallback& callback;
    const std::string message;
};

} // namespace

DrawController::DrawController(LayersSurface* surface, GraphicsEngine::Render* render, uint32_t mode)
    : mode(mode), surface(surface), render(render), log(Logging::getModule("DrawController")) {
    log.debug("Create");
}

DrawController::~DrawController() {
    log.debug("Destroy");
}

void DrawController::requireDrawing() const {
    if (!canDraw())
        throw Exception("Can`t shot widget in suspend state");
}

int32_t DrawController::setAffinityMask(uint32_t mask) {
    return Runtime::Thread::setAffinity(mask, nullptr);
}

int32_t DrawController::getAffinityMask() {
    return int32_t(Runtime::Thread::getAffinity(nullptr));
}

void DrawController::pauseAnimations(bool /*wait*/) {
    throw Exception(
        "virtual void Mirath::UIEngine::DrawController::pauseAnimations(bool) is not implemented");
}

void DrawController::resumeAnimations(bool /*wait*/) {
    throw Exception(
        "virtual void Mirath::UIEngine::DrawController::resumeAnimations(bool) is not implemented");
}

// A request made while suspended is dropped, not queued. The controller with a render thread makes
// up for it by marking the model as changed when it resumes.
void DrawController::requestUpdate() {
    if (!isSuspended())
        onUIModelChanged();
}

void DrawController::requestRedrawIfRunning() {
    if (!isSuspended())
        requestRedraw();
}

void DrawController::synchronizeIfRunning() {
    if (!isSuspended())
        syncUIAndVisualModels();
}

void DrawController::setFpsLimit(int32_t limit) {
    fpsLimit = limit;
}

Duration DrawController::getFrameInterval() const {
    return UIEngine::getFrameInterval(fpsLimit);
}

FrameStatistics DrawController::getStatistics() const {
    const Runtime::LockGuard lock(statisticsMutex);
    return statistics;
}

void DrawController::setRate(float FrameStatistics::*rate, float value) {
    const Runtime::LockGuard lock(statisticsMutex);
    statistics.*rate = value;
}

SmartPtr<Runtime::Timer> DrawController::createTimer(Runtime::TimerListener& listener) const {
    SmartPtr<Runtime::Timer> timer(surface->createTimer());
    if (!timer)
        throw Exception("There is no timer factory for this thread");
    timer->setListener(&listener);
    return timer;
}

void DrawController::prepareModelsSync() {
    if (!stopped)
        surface->onBeforeBlockingRequest();
}

// Skips the phase once stopped; otherwise hands it its start time and turns its duration into a
// rate, so 4 ms give 250 per second. With a null `rate` nothing is measured, and a phase that
// throws leaves the old rate standing.
template <typename Phase>
void DrawController::runPhase(const char* what, float FrameStatistics::*rate, Phase phase) {
    if (stopped)
        return;
    log.debug("Start %s", what);
    const Duration start = Duration::monotonicNow();
    phase(start);
    if (rate != nullptr)
        setRate(rate, rateOf(Duration::monotonicNow() - start));
    log.debug("Finish %s", what);
}

void DrawController::redrawCanvases() {
    runPhase("redraw canvases", &FrameStatistics::redrawCanvasesRate,
             [&](Duration) { surface->redrawCanvases(); });
}

bool DrawController::synchroniseUIAndVisualModel() {
    runPhase("synchronise UI and Visual model", &FrameStatistics::uiSyncRate,
             [&](Duration) { surface->syncUIAndVisualModels(); });
    // Asks `stopped` again, because the controller may have been stopped during the phase, and the
    // surface must not be called after that.
    return !stopped && surface->hasPendingChanges();
}

void DrawController::synchroniseVisualAndRenderModel() {
    runPhase("synchronise Visual and Render model", &FrameStatistics::renderSyncRate,
             [&](Duration) { surface->syncVisualAndRenderModels(changesDrawnCallbacks); });
}

void DrawController::applyAnimator(AnimatorList& changed) {
    runPhase("to apply animator", &FrameStatistics::animationRate,
             [&](Duration now) { surface->animate(now, now, changed); });
}

void DrawController::interruptAnimator(AnimatorList& changed) {
    runPhase("to interrupt animator", nullptr, [&](Duration) { surface->interruptAnimators(changed); });
}

void DrawController::suspendAnimator(AnimatorList& changed) {
    runPhase("to suspend animator", nullptr, [&](Duration) { surface->suspendAnimators(changed); });
}

void DrawController::resumeAnimator(AnimatorList& changed) {
    runPhase("to resume animator", nullptr, [&](Duration) { surface->resumeAnimators(changed); });
}

// The callback is read once into a local: it is atomic, and a second read could find it cleared
// between the test and the call.
void DrawController::notifyEndFrame(System::FirstFailure& failure) {
    if (DrawControllerEndFrameCallback* const callback = endFrameCallback; callback != nullptr && !stopped)
        failure.run([callback] { callback->onFrameEnd(); });
}

// Also once stopped, for every animation tells how it has ended.
void DrawController::notifyAnimatorSubscribers(const AnimatorList& animators, System::FirstFailure& failure) {
    for (const SmartPtr<Animations::Animator>& animator : animators) {
        if (animator)
            failure.run([&] { animator->deliverEvents(); });
    }
}

// Posted tasks other than animation reports are dropped without being run. Listeners first hear
// the events left from earlier frames, then those of `ended`, then the posted reports. A failure
// is logged and does not reach the caller.
void DrawController::reportAnimationEnds(const AnimatorList& ended) {
    Tasks reports = takePostedTasks();
    std::erase_if(reports, [](const SmartPtr<Runtime::Runnable>& task) {
        return dynamic_cast<AnimationReport*>(task.get()) == nullptr;
    });
    System::FirstFailure failure;
    notifyAnimatorSubscribers(takeAnimators(), failure);
    notifyAnimatorSubscribers(ended, failure);
    failure.run([&] { runTasks(reports); });
    System::runOrReport([&] { failure.rethrow(); }, "unknown type of exception",
                        [this](const char* cause) { log.error("A listener of animations - %s", cause); });
}

// Tests `stopped` before each callback, as one of them may destroy the surface; those after it
// then hear nothing.
void DrawController::notifyChangesDrawn(const ChangesDrawnCallbacks& callbacks,
                                        System::FirstFailure& failure) const {
    for (const SmartPtr<ChangesDrawnCallback>& callback : callbacks) {
        if (callback && !stopped)
            failure.run([&] { callback->onChangesDrawn(); });
    }
}

// A failing task does not hold up the next ones; the first failure is thrown at the end. If the
// first of three tasks stops the controller, an ordinary second one is skipped, while an animation
// report in third place still runs.
void DrawController::runTasks(const Tasks& tasks) const {
    const auto outlivesSurface = [](Runtime::Runnable* task) {
        // Destroying the surface in `onTerminate` does not undo the failure.
        return dynamic_cast<TerminateRunnable*>(task) != nullptr ||
               dynamic_cast<AnimationReport*>(task) != nullptr;
    };
    System::FirstFailure failure;
    for (const SmartPtr<Runtime::Runnable>& task : tasks) {
        if (task && (!stopped || outlivesSurface(task.get())))
            failure.run([&] { task->run(); });
    }
    failure.rethrow();
}

// The order of the two posts matters: the application has to hear the message before the second
// task ends the process.
void DrawController::reportTermination(const std::string& message) {
    if (AtTerminateCallback* const callback = atTerminateCallback)
        postTask(SmartPtr<Runtime::Runnable>(new AtTerminationCallbackRunnable(*callback, message)));
    postTask(SmartPtr<Runtime::Runnable>(new TerminateRunnable));
}

void DrawController::makeContextCurrent() {
    surface->makeContextCurrent(true);
}

void DrawController::releaseContext() {
    surface->releaseContext();
}

// The context must be current before the window's size is followed and the renderer is configured.
// The rendering rate is taken before the swap, so time spent swapping does not lower it.
bool DrawController::renderSurface(bool makeCurrent, bool restorePrevious) {
    if (stopped)
        return false;
    log.debug("Started rendering a surface");
    surface->makeContextCurrent(makeCurrent);
    const Duration renderStart = Duration::monotonicNow();
    const SmartPtr<Context> context = surface->getContext();
    followWindowSize(*context);
    configureRender(*context);
    drawScene();
    setRate(&FrameStatistics::renderingRate, rateOf(Duration::monotonicNow() - renderStart));
    // An incomplete frame is neither swapped nor counted in the frame rates. With
    // `restorePrevious` the context is released here, as no swap follows that could be given the
    // flag.
    if (render->leftOutForOthers) {
        render->resetDamageState(); // the window has yet to get what this frame has drawn
        if (restorePrevious)
            releaseContext();
        return false;
    }
    swapBuffers(*context, restorePrevious);
    updateFrameRate();
    return true;
}

void DrawController::followWindowSize(Context& context) {
    if (!context.getConfiguration().recreateSurfaceOnSizeChange || !context.isWindowResized())
        return;
    // The old window surface was the current one, so the new one has to be made current before the
    // frame draws.
    context.recreateSurface();
    makeContextCurrent();
    render->resetDamageState(); // the new buffers hold nothing
}

void DrawController::configureRender(Context& context) {
    const Vector2i size = surfaceSize;
    // Has to come before the new size is stored, or the two would be equal and a change would go
    // unnoticed. The size is read once, so that width and height belong together.
    if (size != Vector2i(render->surfaceWidth, render->surfaceHeight))
        render->historyValid = false;
    render->surfaceWidth = size.x;
    render->surfaceHeight = size.y;
    render->dirtyRectVisualization = context.getConfiguration().dirtyBoxVisualization;
    initPartialUpdate(context);
}

// Only this vendor's drivers are trusted with buffer ages and damage regions.
void DrawController::initPartialUpdate(Context& context) {
    static const bool trusted = render->glConnectionInfo.vendor == "Qualcomm";
    // The exchange lets the rest run once until resetPartialUpdate clears the flag, which the
    // controller with a render thread does on resuming. With another vendor's driver the function
    // returns before the flag is set.
    if (!trusted || partialUpdateInitialised.exchange(true) || !bufferAgeUsable)
        return;
    if (render->partialUpdateEnabled && context.isDamageRegionSupported()) {
        int age = -1;
        // A trial whose age is thrown away; just its success counts. The callbacks below refer to
        // this context, so it has to live for as long as the renderer may call them.
        if (context.age(age)) {
            render->setBufferAgeCallback([&context](int& result) { return context.age(result); });
            render->setDamageRegionCallback([&context](int x, int y, int width, int height) {
                return context.setDamageRegion(x, y, width, height);
            });
        } else {
            bufferAgeUsable = false;
        }
    }
    render->bufferPreserved = !bufferAgeUsable && render->partialUpdateEnabled;
}

// The vector is reused, so its capacity stays from frame to frame. The guard lets go of the
// cameras even when drawing throws.
void DrawController::drawScene() {
    const System::ScopeExit release([this] { sortedCameras.clear(); });
    // Each goes behind those of its priority; sorting stably afterwards would allocate.
    for (const SmartPtr<EngineModel::Camera>& camera : surface->getVisualLogic()->getCameras())
        sortedCameras.insert(
            std::ranges::upper_bound(sortedCameras, camera, EngineModel::Camera::comparePriority), camera);
    render->draw(*surface->getRenderRoot(), sortedCameras);
}

// Swaps the whole buffer unless there is a valid dirty rectangle that is smaller than the surface.
// The rectangle is announced to the context first, clamped to the range of int. If the context
// refuses it, no surface announces one again, but the swap still gets the scissor rectangle.
void DrawController::swapBuffers(Context& context, bool restorePrevious) {
    if (!render->partialUpdateEnabled || !render->dirtyRectValid || render->dirtyRectFull)
        return surface->swapBuffers(restorePrevious);
    const GraphicsEngine::DirtyRect& dirty = render->dirtyRect;
    if (damageQueryUsable && !context.setSurfaceUpdateRect(saturate<int>(dirty.x0), saturate<int>(dirty.y0),
                                                           saturate<int>(dirty.x1), saturate<int>(dirty.y1)))
        damageQueryUsable = false;
    surface->swapBuffers(render->scissorRect, restorePrevious);
}

void DrawController::updateFrameRate() {
    const Duration now = Duration::monotonicNow();
    ++frameCount;
    // The window closes with the first frame after more than a second, and the time that really
    // passed is used: 36 frames in 1.2 s give 30. The exchanges start the next window at this
    // frame with a count of zero.
    if (now - fpsWindowStart > fpsWindow)
        setRate(&FrameStatistics::averageFrameRate,
                rateOf(now - std::exchange(fpsWindowStart, now), std::exchange(frameCount, 0)));
    // Measured from the last frame that was swapped, so 20 ms give 50, and a pause or a frame left
    // out lowers it.
    setRate(&FrameStatistics::instantFrameRate, rateOf(now - std::exchange(lastFrameTime, now)));
}

} // namespace Mirath::UIEngine
