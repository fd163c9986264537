/*
 * Builds, binds and tears down a context that draws into a pbuffer. createOffscreen() runs its
 * steps in a fixed order, since the context needs the display and the config, and the surface
 * needs them too. A step that fails throws, and the destructor then releases just what exists,
 * which it tells by the EGL_NO_CONTEXT and EGL_NO_SURFACE that the fields start with.
 */
#include "renderer/context/offscreen_context_android_opengles2.h"

#include "renderer/context/egl_binding.h"
#include "renderer/context/egl_config.h"
#include "renderer/context/gles_library.h"
#include "renderer/context/pbuffer_surface.h"
#include "renderer/exception.h"

#include <memory>

namespace Mirath::GraphicsEngine {

Context* createOffscreen(int width, int height, const ContextConfiguration& configuration,
                         Context* shareContext) {
    // Held here until the last step has succeeded, so that an exception destroys the half-built
    // context. The caller then owns the raw pointer.
    std::unique_ptr<OffscreenContextAndroidOpenGLES2> created(
        new OffscreenContextAndroidOpenGLES2(configuration));
    loadLibrary();
    created->connectDisplay();
    created->chooseConfig();
    created->createContext(shareContext);
    created->surface = createPbufferSurface(created->display, created->config, width, height);
    return created.release();
}

void OffscreenContextAndroidOpenGLES2::connectDisplay() {
    display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    if (display == EGL_NO_DISPLAY)
        throw Exception(Exception::DeviceError, "eglGetDisplay() returned no display.");
    if (!displayUser.join(display))
        throw Exception(Exception::DeviceError, "eglInitialize() failed");
}

void OffscreenContextAndroidOpenGLES2::chooseConfig() {
    EGLint count = 0;
    if (!eglChooseConfig(display, getConfigAttributes(configuration, EGL_PBUFFER_BIT).data(), &config, 1,
                         &count))
        throw Exception(Exception::DeviceError, "eglChooseConfig() failed");
    // A successful call may still match nothing, and config is then not filled in.
    if (count == 0)
        throw Exception(Exception::DeviceError,
                        "can not choose appropriate context configuration (try change "
                        "some context configuration parameters)");
}

void OffscreenContextAndroidOpenGLES2::createContext(Context* shareContext) {
    // Without a context to share with, shareGroup turns to the hidden one.
    const EGLContext shared = shareContext != nullptr ? shareContext->getNativeContext() : EGL_NO_CONTEXT;
    context = shareGroup.createContext(display, config, shared);
    if (context == EGL_NO_CONTEXT)
        throw Exception(Exception::DeviceError, "eglCreateContext() returned no context");
}

OffscreenContextAndroidOpenGLES2::~OffscreenContextAndroidOpenGLES2() {
    // The thread that destroys this context may draw with another one, which stays bound.
    if (context != EGL_NO_CONTEXT && eglGetCurrentContext() == context)
        (void)EGLBinding().bind(display);
    // EGL puts off the destruction of a surface or context that is current, so this thread's
    // binding goes first. displayUser and shareGroup are members and end after this body, so the
    // display is still joined here.
    if (surface != EGL_NO_SURFACE)
        eglDestroySurface(display, surface);
    if (context != EGL_NO_CONTEXT)
        eglDestroyContext(display, context);
}

void OffscreenContextAndroidOpenGLES2::init() {
    // createOffscreen() hands out finished contexts, so a call of init() is a mistake of the
    // caller.
    throw Exception(Exception::IllegalState, "Context is already initialized");
}

void OffscreenContextAndroidOpenGLES2::makeCurrent() {
    if (!EGLBinding{context, surface, surface}.bind(display))
        throw Exception(Exception::ErrorMakeCurrent, "Failed to set context as current");
}

void OffscreenContextAndroidOpenGLES2::makeDefaultCurrent() {
    if (!EGLBinding().bind(display))
        throw Exception(Exception::ErrorMakeCurrent, "Failed to set default context as current");
}

void OffscreenContextAndroidOpenGLES2::swapBuffers() {
    throw Exception(Exception::IllegalState, "Illegal action for current context type");
}

Context* OffscreenContextAndroidOpenGLES2::createOffscreenContext(int width, int height) {
    // The new context gets this one's configuration and shares its GL objects.
    return createOffscreen(width, height, configuration, this);
}

} // namespace Mirath::GraphicsEngine
