/*
 * Gives a surface an offscreen or a window context and takes the window away again. A first window
 * makes a new context, while a later one goes into the context the surface already has, with its
 * drawing suspended meanwhile. Detaching tells the surface first and then releases the window
 * surface, but keeps the context for the next window.
 */
#include "ui/frame/context_attachment.h"

#include "renderer/context/context_android_opengles2.h"
#include "ui/base/exception.h"
#include "ui/frame/controllers/draw_controller.h"
#include "ui/frame/layers_surface.h"

#include <memory>

namespace Mirath::UIEngine {

using GraphicsEngine::Context;
using GraphicsEngine::ContextAndroidOpenGLES2;

namespace {

using Window = std::unique_ptr<ANativeWindow, decltype(&ANativeWindow_release)>;

bool isUsable(const SmartPtr<LayersSurface>& surface) {
    return surface && surface->getDrawController();
}

// Null for no context, and for one without a window.
ContextAndroidOpenGLES2* getWindowContext(const LayersSurface& surface) {
    return dynamic_cast<ContextAndroidOpenGLES2*>(surface.getContext().get());
}

void replaceWindow(LayersSurface& surface, Window window) {
    // Checked before anything changes, so a throw leaves the controller as it was and `window`
    // drops its reference on the way out.
    ContextAndroidOpenGLES2* const context = getWindowContext(surface);
    if (context == nullptr)
        throw Exception("A surface with an offscreen context can not be attached to a window");
    DrawController& controller = *surface.getDrawController();
    const bool wasRunning = !controller.isSuspended();
    controller.suspend(); // the render thread holds the context
    context->setNativeWindow(window.release());
    context->makeCurrent();
    context->makeDefaultCurrent();
    // A controller that was suspended before the call stays suspended with its new window.
    if (wasRunning)
        controller.resume();
}

} // namespace

void attachToSurface(const SmartPtr<LayersSurface>& surface, int width, int height,
                     const GraphicsEngine::ContextConfiguration& configuration, Context* shareContext) {
    if (!isUsable(surface))
        return;
    if (surface->getContext())
        throw Exception("Trying to reinit offscreen context, this operation is blocked for now.");
    surface->setContext(
        SmartPtr<Context>(GraphicsEngine::createOffscreen(width, height, configuration, shareContext)));
}

bool attachToNativeWindow(const SmartPtr<LayersSurface>& surface, ANativeWindow* window,
                          const GraphicsEngine::ContextConfiguration& configuration) {
    // Owns the reference from the start, so an early return or a throw before `release()` gives it
    // back.
    Window owned(window, ANativeWindow_release);
    if (!isUsable(surface))
        return false;
    if (surface->getContext()) {
        replaceWindow(*surface, std::move(owned));
        return true;
    }
    const SmartPtr<Context> context(new ContextAndroidOpenGLES2(owned.release()));
    // Comes before the surface gets the context: if this throws, the surface still has none and
    // can be attached again.
    context->init(configuration);
    surface->setContext(context);
    return true;
}

void detachFromNativeWindow(const SmartPtr<LayersSurface>& surface) {
    if (!surface)
        return;
    surface->onDrawingSurfaceDestroyed();
    if (ContextAndroidOpenGLES2* const context = getWindowContext(*surface))
        context->releaseWindowSurface();
}

} // namespace Mirath::UIEngine
