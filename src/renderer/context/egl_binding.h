#pragma once

// The context and the surfaces that a thread draws with, so that they can be bound again later.

#include <EGL/egl.h>

namespace Mirath::GraphicsEngine {

struct EGLBinding {
    EGLContext context = EGL_NO_CONTEXT;
    EGLSurface drawSurface = EGL_NO_SURFACE;
    EGLSurface readSurface = EGL_NO_SURFACE;

    bool operator==(const EGLBinding&) const = default;

    [[nodiscard]] static EGLBinding ofThisThread() {
        return {eglGetCurrentContext(), eglGetCurrentSurface(EGL_DRAW), eglGetCurrentSurface(EGL_READ)};
    }

    // A binding without a context leaves the thread with none.
    [[nodiscard]] bool bind(EGLDisplay display) const {
        return eglMakeCurrent(display, drawSurface, readSurface, context) != EGL_FALSE;
    }
};

} // namespace Mirath::GraphicsEngine
