/*
 * Takes requests from the application and the layers and passes them to the draw controller, the
 * visual logic or the magnifier. Settings such as partial update are stored on the UI side, and
 * `requestUpdate` has a later synchronisation copy them. Without a controller, as after `destroy`,
 * the calls that need one do nothing or answer with a default. Picks pass only while `isDrawing`
 * holds, and screenshots go through `acceptsScreenShots` first.
 */
#include "ui/frame/layers_surface.h"

#include "image/color_config.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "ui/frame/controllers/pacing.h"
#include "ui/frame/draw_controller_lock.h"
#include "ui/frame/glue_logic.h"
#include "ui/frame/offscreen_targets.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/magnifier/magnifier_info.h"
#include "ui/widget_layers/widget_layer.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

namespace {

// Null is refused too, so the callers may dereference the buffer once this has answered true.
bool takesScreenShots(const EngineModel::GraphicBuffer* buffer) {
    return buffer != nullptr && buffer->getSpace() == Image::ColorConfig::RGBA &&
           buffer->getFormat() == Image::ColorConfig::Byte;
}

} // namespace

// Covers both a missing and a suspended controller, so code behind this check may use
// `drawController` directly.
bool LayersSurface::isDrawing() const {
    return drawController && !drawController->isSuspended();
}

void LayersSurface::requestUpdate() {
    if (drawController)
        drawController->requestUpdate();
}

void LayersSurface::requestRedraw() {
    if (drawController)
        drawController->requestRedrawIfRunning();
}

void LayersSurface::requestAnimationFrame() {
    if (drawController)
        drawController->requestAnimationFrame();
}

void LayersSurface::forceSynchronization() {
    if (!drawController)
        return;
    // Being suspended is an error here, whereas a missing controller is passed over in silence.
    if (drawController->isSuspended())
        throw Exception("Can`t shot widget during initialization");
    drawController->synchronizeIfRunning();
}

void LayersSurface::requestUpdateForScreenshot() {
    // Keeps `forceSynchronization` from throwing when the size is set before drawing has begun.
    if (!isDrawing())
        return;
    requestUpdate();
    forceSynchronization();
}

void LayersSurface::addChangesDrawnListener(const SmartPtr<ChangesDrawnCallback>& listener) {
    // Registered before the request, so that the synchronisation asked for finds the listener. The
    // request is needed because nothing else may have changed.
    glueLogic->addChangesDrawnCallback(listener);
    requestUpdate();
}

void LayersSurface::setPartialUpdateEnabled(bool enabled) {
    // The controller is tested first, so without one the flag keeps its old value. Setting the
    // value it already has asks for no frame.
    if (drawController && std::exchange(partialUpdateEnabled, enabled) != enabled)
        requestUpdate();
}

void LayersSurface::setContextPreservationEnabled(bool enabled) {
    // The value is stored even without a controller; only a real change asks for an update.
    if (std::exchange(contextPreservationEnabled, enabled) != enabled)
        requestUpdate();
}

// Made on first use, with a default configuration so that it can be shown before the application
// gives one.
MagnifierInfo& LayersSurface::obtainMagnifier() {
    if (!magnifier) {
        magnifier.reset(new MagnifierInfo);
        magnifier->setConfiguration({});
    }
    return *magnifier;
}

void LayersSurface::showMagnifier(const Vector2f& position) {
    // This call also ensures that `magnifier` exists for the next line.
    obtainMagnifier().setPosition(position);
    magnifier->setVisible(true);
    requestUpdate();
}

void LayersSurface::hideMagnifier() {
    if (!magnifier)
        return;
    magnifier->setVisible(false);
    requestUpdate();
}

void LayersSurface::setMagnifierConfiguration(const MagnifierConfiguration& configuration) {
    // May come before the first `showMagnifier`, which then reuses the same object and so keeps
    // this configuration.
    obtainMagnifier().setConfiguration(configuration);
}

void LayersSurface::setFpsIndicatorVisible(bool visible) {
    // The indicator goes straight into the visual logic and not by way of a synchronisation, so
    // the model lock has to keep frames out meanwhile.
    const DrawControllerLock lock(this);
    visualLogic->setFpsIndicatorVisible(visible);
    requestUpdate();
}

bool LayersSurface::isFpsIndicatorVisible() const {
    return visualLogic->isFpsIndicatorVisible();
}

void LayersSurface::setFpsIndicator(const SmartPtr<FPSIndicator>& indicator) {
    const DrawControllerLock lock(this);
    visualLogic->setFpsIndicator(indicator);
    requestUpdate();
}

SmartPtr<FPSIndicator> LayersSurface::getFpsIndicator() const {
    return visualLogic->getFpsIndicator();
}

int LayersSurface::setAffinityMask(int mask) {
    // The conversion keeps the bits: a mask of -1 becomes 0xFFFFFFFF, with all 32 bits set.
    // Without a controller the result is -1.
    return drawController ? drawController->setAffinityMask(uint32_t(mask)) : -1;
}

int LayersSurface::getAffinityMask() const {
    return drawController ? drawController->getAffinityMask() : -1;
}

void LayersSurface::setFpsLimit(int limit) {
    if (drawController)
        drawController->setFpsLimit(limit);
}

int LayersSurface::getFpsLimit() const {
    return drawController ? drawController->getFpsLimit() : 0;
}

FrameStatistics LayersSurface::getFpsInformation() const {
    return drawController ? drawController->getStatistics() : FrameStatistics();
}

Duration LayersSurface::getLastUIChangeTime() const {
    return drawController ? drawController->getLastUIChangeTime() : Duration();
}

void LayersSurface::setDrawFrameListener(DrawControllerEndFrameCallback* listener) {
    if (drawController)
        drawController->setEndFrameCallback(listener);
}

DrawControllerEndFrameCallback* LayersSurface::getDrawFrameListener() const {
    return drawController ? drawController->getEndFrameCallback() : nullptr;
}

void LayersSurface::setAtTerminateCallback(AtTerminateCallback* callback) {
    if (drawController)
        drawController->setAtTerminateCallback(callback);
}

AtTerminateCallback* LayersSurface::getAtTerminateCallback() const {
    return drawController ? drawController->getAtTerminateCallback() : nullptr;
}

void LayersSurface::postTask(const SmartPtr<Runtime::Runnable>& task) {
    // Without a controller the task is dropped and not run, so nobody may wait for it. The same
    // holds for the two methods below that take a task for the render thread.
    if (drawController)
        drawController->postTask(task);
}

void LayersSurface::executeOnRenderThread(Runtime::Runnable* task) {
    if (drawController)
        drawController->executeOnRenderThread(task);
}

void LayersSurface::synchronizeAndExecuteOnRenderThread(Runtime::Runnable* task) {
    if (drawController)
        drawController->synchronizeAndExecuteOnRenderThread(task);
}

void LayersSurface::pauseAnimations(bool wait) {
    if (drawController)
        drawController->pauseAnimations(wait);
}

void LayersSurface::resumeAnimations(bool wait) {
    if (drawController)
        drawController->resumeAnimations(wait);
}

void LayersSurface::lockDrawController() {
    if (drawController)
        drawController->lock();
}

void LayersSurface::unlockDrawController() {
    if (drawController)
        drawController->unlock();
}

void LayersSurface::onVsync(uint64_t timestampNanoseconds) {
    recordVsync(timestampNanoseconds);
}

void LayersSurface::traceRay(WidgetLayer* root, const Ray& ray, PickHits& hits) {
    // When nothing is being drawn, `hits` stays as the caller passed it.
    if (isDrawing())
        drawController->traceRay(root, ray, hits);
}

void LayersSurface::asyncTraceRay(WidgetLayer* root, const Ray& ray,
                                  const SmartPtr<OnPickListener>& listener) {
    // Otherwise the request is dropped, and the listener is not handed on.
    if (isDrawing())
        drawController->asyncTraceRay(root, ray, listener);
}

// Refuses in two ways: `requireDrawing` throws while the controller is not drawing, and a missing
// controller gives false, on which the callers return quietly.
bool LayersSurface::acceptsScreenShots() const {
    if (drawController)
        drawController->requireDrawing();
    return static_cast<bool>(drawController);
}

void LayersSurface::makeScreenShot(WidgetLayer* layer, GraphicBuffer* buffer, const Recti& rect,
                                   const ScreenShotOptions& options) {
    if (!acceptsScreenShots())
        return;
    if (!takesScreenShots(buffer))
        throw Exception("Your buffer space  and format are not supported for screenshoting. User RGBA as "
                        "space and Byte as format.");
    // Runs after the format check, which has ruled out null, and before the controller gets the
    // request.
    visualLogic->requireScreenShotBuffer(*buffer);
    drawController->makeScreenShot(layer, buffer, rect, options);
}

SmartPtr<Property> LayersSurface::makeScreenShot(WidgetLayer* layer, const Recti& rect,
                                                 const Vector2i& textureSize,
                                                 const ScreenShotOptions& options) {
    if (!acceptsScreenShots())
        return nullptr;
    // Each side is capped at the layer's own size. For a layer of 300 by 200 pixels, a wanted
    // texture of 512 by 128 becomes 300 by 128, so the proportions may change. The layer must not
    // be null, as its size is read here.
    const Vector2i own = toPixels(layer->getSize());
    return drawController->makeScreenShot(
        layer, rect, {std::min(textureSize.x, own.x), std::min(textureSize.y, own.y)}, options);
}

void LayersSurface::makeScreenShotAsync(const SmartPtr<OnGraphicBufferScreenshotListener>& listener,
                                        WidgetLayer* layer, const SmartPtr<GraphicBuffer>& buffer,
                                        const Recti& rect, const ScreenShotOptions& options) {
    if (!acceptsScreenShots())
        return;
    // A wrong buffer is reported by an exception to the caller, before the listener is handed on.
    if (!takesScreenShots(buffer.get()))
        throw Exception("Your buffer space and format are not supported for screenshoting. User RGBA as "
                        "space and Byte as format.");
    visualLogic->requireScreenShotBuffer(*buffer);
    drawController->makeScreenShotAsync(listener, layer, buffer, rect, options);
}

void LayersSurface::makeScreenShotAsync(const SmartPtr<OnPropertyScreenshotListener>& listener,
                                        WidgetLayer* layer, const Recti& rect, const Vector2i& textureSize,
                                        const ScreenShotOptions& options) {
    // Without a controller the request ends here, and the listener is not passed on.
    if (acceptsScreenShots())
        drawController->makeScreenShotAsync(listener, layer, rect, textureSize, options);
}

} // namespace Mirath::UIEngine
