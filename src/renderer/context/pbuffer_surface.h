#pragma once

// Surfaces in memory, for contexts that have no window and own them. Any thread.

#include <EGL/egl.h>

namespace Mirath::GraphicsEngine {

// The name of an error code of eglGetError; null for EGL_SUCCESS and for codes that are not EGL's own.
[[nodiscard]] const char* getEGLErrorName(EGLint error);

// Throws with the name of the error when EGL can't make the surface.
[[nodiscard]] EGLSurface createPbufferSurface(EGLDisplay display, EGLConfig config, EGLint width,
                                              EGLint height);

} // namespace Mirath::GraphicsEngine
