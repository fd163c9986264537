/*
 * Builds a surface, attaches a context to it, starts and stops its drawing, and takes it apart
 * again. The constructor makes the renderer first, then the two logics, the draw controller and at
 * last the layers. `setContext` prepares the renderer with the context current on the calling
 * thread and then gives the context back, so that the thread that draws can take it. After that,
 * `setSize` and the window events resume the controller or, if it can draw already, synchronise
 * through it. A null `drawController` marks the destroyed state; several methods keep their own
 * pointer to the controller, since a call-back may destroy the surface under them.
 */
#include "ui/frame/layers_surface.h"

#include "core/logging/failure_log.h"
#include "core/logging/logging.h"
#include "core/runtime/runtime_manager.h"
#include "renderer/context/graphics_engine_manager.h"
#include "renderer/context/offscreen_context_android_opengles2.h"
#include "renderer/opengl/render.h"
#include "scene_model/nodes/camera.h"
#include "ui/frame/background_property_cache_builder.h"
#include "ui/frame/controllers/draw_controller_separate_render_thread.h"
#include "ui/frame/controllers/draw_controller_single_render_thread.h"
#include "ui/frame/controllers/exit_gate.h"
#include "ui/frame/glue_logic.h"
#include "ui/frame/offscreen_targets.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/cameras/visual_layer_camera.h"
#include "ui/visual_layers/cameras/widget_layer_camera.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

namespace {

void logStep(const char* step) {
    Logging::getModule("LayersSurface").debug("%s", step);
}

} // namespace

LayersSurface::LayersSurface(const Vector2f& size, bool separateRenderThread, unsigned pacingMode,
                             std::size_t backgroundThreadCount)
    : size(size), backgroundThreadCount(backgroundThreadCount) {
    const Runtime::ThreadKey thread = Runtime::Thread::getCurrentThreadKey();
    // Timers and the renderer's factory are looked up by the key of the creating thread. The call
    // names the base class to pick one of the managers that the runtime manager inherits.
    timerFactory =
        Runtime::RuntimeManager::getInstance().Runtime::Manager<Runtime::TimerFactory>::get(thread);
    if (const auto factory = GraphicsEngine::GraphicsEngineManager::getInstance().get(thread))
        render.reset(factory->createRender());
    // Reached both when the thread has no graphics factory and when the factory gives no renderer.
    // Nothing has been started yet, so throwing needs no clean-up beyond that of the members.
    if (!render)
        throw Exception("Render is not initialized");
    glueLogic.reset(new GlueLogic(this));
    visualLogic.reset(new VisualLogic(this));
    createDrawController(separateRenderThread, pacingMode);
    // No destructor runs for an object whose constructor throws, so the controller has to be
    // stopped by hand here.
    try {
        createLayers();
    } catch (...) {
        destroy(); // the render thread uses this object
        releaseLayers();
        throw;
    }
}

LayersSurface::~LayersSurface() {
    destroy();
    // Needed also when `destroy` ran long ago, because that leaves the layers in place.
    releaseLayers();
}

void LayersSurface::createDrawController(bool separateRenderThread, unsigned pacingMode) {
    if (separateRenderThread)
        drawController.reset(new DrawControllerSeparateRenderThread(this, render.get(), pacingMode));
    else
        drawController.reset(new DrawControllerSingleRenderThread(this, render.get(), pacingMode));
    // The controller can be given its owning pointer only after `reset` has taken hold of it.
    drawController->setWeakThis(drawController);
    drawController->setSurfaceSize(toPixels(size));
}

void LayersSurface::createLayers() {
    const WidgetLayer::PlainChanges plain;
    // No parent takes in this layer, so its attached flag, weak pointer and glue logic are set by
    // hand. The root layer and the default camera come in through `addLayer`.
    baseRootLayer.reset(new WidgetLayer);
    baseRootLayer->setAddedToSurface(true);
    baseRootLayer->setSize(size);
    baseRootLayer->setWeakThis(baseRootLayer);
    baseRootLayer->setGlueLogic(glueLogic);
    baseRootLayer->setName("BaseRootLayer");
    visualLogic->addRootLayer(baseRootLayer->getVisualLayer());

    rootLayer.reset(new WidgetLayer);
    rootLayer->setName("RootLayer");
    baseRootLayer->addLayer(rootLayer);

    createDefaultCamera();
    defaultCamera->setClearColorEnabled(true);
    defaultCamera->setClearDepth(true);
    defaultCamera->setClearStencil(true);
    defaultCamera->setName("default");
    defaultCamera->setClearColor(Image::Color(0));
    // Has to follow `createDefaultCamera`, as it hands over the visual partner of that camera.
    visualLogic->setSurfaceLayers(rootLayer->getVisualLayer(),
                                  SmartPtr<VisualLayerCamera>(defaultCamera->getVisualLayer()));
}

// The check of `baseRootLayer` serves a constructor that failed before making it. The glue logic
// is told last: others may keep it alive beyond the surface, and from then on its `getSurface`
// answers null and not a dangling pointer.
void LayersSurface::releaseLayers() {
    if (baseRootLayer)
        baseRootLayer->setAddedToSurface(false);
    defaultCamera.reset();
    cameras.clear();
    rootLayer.reset();
    baseRootLayer.reset();
    glueLogic->forgetSurface();
}

void LayersSurface::destroy() {
    if (!drawController)
        return;
    // What was current before may have ended; threads must not run on for that.
    Logging::FailureLog().guard("giving the context back", [this] { giveContextBack(); });
    // The workers use the renderer, which the controller lets go of; the render thread reads
    // `drawController`.
    backgroundPropertyCacheBuilder.reset();
    // The frames end before the visual logic's animations are closed below and before the partners
    // that waited for a frame are let go.
    drawController->stop();
    // The ended animations are only collected at this point. Reporting them runs foreign code, so
    // it waits until the surface has given up its controller, renderer and context.
    AnimatorList ended;
    visualLogic->endAnimations(ended);
    glueLogic->endReleasedVisualLayers();
    // The member is cleared only after `stop`, as the render thread reads it until then. From here
    // a nested `destroy` returns at once, while the local pointer keeps the controller for the
    // last report.
    const SmartPtr<DrawController> controller = std::exchange(drawController, nullptr);
    render.reset();
    context.reset(); // and with it the window and its buffers
    // The application's code, which may free this surface.
    const SmartPtr<GlueLogic> logic = glueLogic;
    // Both calls go through locals, and no member may be touched from here on.
    logic->endAnimations();
    controller->reportAnimationEnds(ended);
}

void LayersSurface::setContext(SmartPtr<GraphicsEngine::Context> newContext) {
    if (!render)
        return;
    // Must come before the swap, because the release works on whatever `context` holds.
    giveContextBack(); // that of a call-back that has failed
    // The former context now sits in the parameter and is let go of only when the call ends. A
    // null context therefore just detaches the old one.
    context.swap(newContext);
    if (!context)
        return;
    // Remembered for `swapBuffers`, which flushes an offscreen context where it would swap
    // another.
    contextIsOffscreen =
        dynamic_cast<GraphicsEngine::OffscreenContextAndroidOpenGLES2*>(context.get()) != nullptr;
    ExitGate::install();
    const SmartPtr<DrawController> controller = drawController;
    context->makeCurrent();
    // If a step below throws, this flag stays set, and the next `setContext`, `resume` or
    // `destroy` gives the context back.
    holdsContext = true;
    render->initInContext();
    render->simpleClipping = context->getConfiguration().simpleClipping; // screenshots may precede all frames
    visualLogic->prepareForContext();
    onContextAttached();
    if (controller->isStopped()) // by a call-back
        return;
    giveContextBack();
    // Last, since the workers begin at once and read what the renderer knows of the driver.
    if (backgroundThreadCount != 0)
        backgroundPropertyCacheBuilder.reset(
            new BackgroundPropertyCacheBuilder(*context, *render, *timerFactory, backgroundThreadCount));
}

// The thread that draws needs it, also when a call-back has begun to draw or has failed.
void LayersSurface::giveContextBack() {
    // The flag drops before the release, so a second call does nothing.
    if (std::exchange(holdsContext, false))
        releaseContext();
}

void LayersSurface::setSize(const Vector2f& newSize) {
    // A call-back may end this surface; its controller then says so.
    const SmartPtr<DrawController> controller = drawController;
    // Asks the local pointer and not the member, which may be gone with the surface. Without a
    // controller it answers false, and the later steps then return by themselves.
    const auto hasEnded = [&controller] { return controller && controller->isStopped(); };
    // An unchanged size still reaches the last step, so a first call with the constructor's size
    // also begins to draw.
    if (newSize != size) {
        if (controller)
            controller->setSurfaceSize(toPixels(newSize));
        size = newSize;
        {
            const WidgetLayer::PlainChanges plain;
            rootLayer->setSize(size);
        }
        // Reads `size`, so it follows the assignment.
        setupDefaultCamera();
        if (sizeChangeListener != nullptr)
            sizeChangeListener->onSizeChanged(size);
        if (!hasEnded())
            requestUpdateForScreenshot();
    }
    if (!hasEnded())
        onDrawingSurfaceAvailable();
}

void LayersSurface::onDrawingSurfaceAvailable() {
    logStep("Drawing surface available");
    if (suspended || !drawController)
        return;
    // A controller that can draw gets the changes now; one that cannot is resumed if the context
    // is valid. Otherwise nothing happens until the next call.
    if (drawController->canDraw()) {
        requestUpdate();
        forceSynchronization();
    } else if (hasValidContext()) {
        // The context is given up before the controller starts, since the thread that draws needs
        // it.
        giveContextBack();
        drawController->resume();
    }
}

void LayersSurface::onDrawingSurfaceDestroyed() {
    if (!drawController)
        return;
    logStep("Drawing surface destroyed");
    // `suspended` stays as it is, so the next window starts the drawing again unless the
    // application has suspended the surface.
    stopDrawing();
}

// The callers have checked the controller. Suspending comes first, because partners may be let go
// here only once no frame uses them.
void LayersSurface::stopDrawing() {
    drawController->suspend();
    glueLogic->endReleasedVisualLayers();
}

void LayersSurface::suspend() {
    if (!drawController)
        return;
    logStep("Suspending");
    if (suspended)
        return logStep("Allready suspended");
    stopDrawing();
    onSuspend();
    // Set after the hook, which therefore still sees `isSuspended()` as false.
    suspended = true;
    logStep("Suspended");
}

void LayersSurface::resume() {
    const SmartPtr<DrawController> controller = drawController;
    if (!controller)
        return;
    logStep("Resuming");
    if (!suspended)
        return logStep("Already resumed");
    // Without a valid context only the hook and the flag follow, and a later
    // `onDrawingSurfaceAvailable` can start the drawing.
    if (hasValidContext()) {
        giveContextBack();
        setupDefaultCamera();
        if (sizeChangeListener != nullptr)
            sizeChangeListener->onSizeChanged(size);
        controller->resume();
        if (controller->isStopped()) // by a call-back
            return;
    }
    onResume();
    // Cleared last: while it is set, a `setSize` from the listener or the hook returns early from
    // `onDrawingSurfaceAvailable` and does not resume the controller a second time.
    suspended = false;
    logStep("Resumed");
}

void LayersSurface::createDefaultCamera() {
    if (!defaultCamera) {
        defaultCamera.reset(new WidgetLayerCamera);
        baseRootLayer->addLayer(defaultCamera);
    }
    setupDefaultCamera();
}

void LayersSurface::setupDefaultCamera() {
    const WidgetLayer::PlainChanges plain;
    WidgetLayerCamera::setupScreenCamera(defaultCamera, size, size, cameraDistance);
}

void LayersSurface::addCamera(const WeakPtr<WidgetLayerCamera>& camera) {
    const SmartPtr<WidgetLayerCamera> added(camera);
    // A camera that is gone or already listed is skipped. Each one is thus listed at most once,
    // and `removeCamera` may stop at the first match.
    if (!added || std::ranges::count(cameras, added) != 0)
        return;
    // `setOpacity` reaches only listed cameras, so a new one has to catch up here.
    added->setSurfaceAlpha(opacity);
    cameras.push_back(added);
}

void LayersSurface::removeCamera(const SmartPtr<WidgetLayerCamera>& camera) {
    if (const auto entry = std::ranges::find(cameras, camera); entry != cameras.end())
        cameras.erase(entry);
}

SmartPtr<WidgetLayerCamera> LayersSurface::getCamera(std::size_t index) const {
    return index < cameras.size() ? cameras[index] : nullptr;
}

void LayersSurface::subscribeCameraToLayer(EngineModel::Camera* camera, WidgetLayer& layer) {
    layer.MovableObject::addListener(camera);
    layer.RotatableObject::addListener(camera);
}

void LayersSurface::setOpacity(float newOpacity) {
    if (newOpacity == opacity)
        return;
    opacity = newOpacity;
    for (std::size_t i = 0; i < cameras.size(); ++i) // a listener may change the list
        cameras[i]->setSurfaceAlpha(opacity);
}

WidgetLayer* LayersSurface::getLayerAtPoint(const Vector2f& point) const {
    Vector3f local;
    // Children are tried from index 0, and the first one hit decides, even if it finds nothing
    // inside itself. If child 0 is missed and child 1 is hit, child 2 is not asked. The root layer
    // answers only when every child was missed.
    for (std::size_t i = 0; i < rootLayer->getLayersCount(); ++i) {
        const SmartPtr<WidgetLayer> child = rootLayer->getLayer(i);
        if (!child->hitsRawPoint(point, local))
            continue;
        WidgetLayer* const found = child->getLayerAtPoint(point);
        return rootLayer->hasLayer(child) ? found : nullptr; // a generator may have removed it
    }
    return rootLayer->hitsRawPoint(point, local) ? rootLayer.get() : nullptr;
}

uint32_t LayersSurface::getMaxTextureSize() const {
    return render ? uint32_t(render->glConnectionInfo.maxTextureSize) : 0;
}

Runtime::Timer* LayersSurface::createTimer() const {
    return timerFactory ? timerFactory->createTimer() : nullptr;
}

} // namespace Mirath::UIEngine
