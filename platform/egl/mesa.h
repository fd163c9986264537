#pragma once

// The driver behind the stand-ins: Mesa's functions, looked up in its own libraries. The engine exports the
// same OpenGL ES names, so nothing here may call one of them by its plain name. One table for the process;
// any thread, and the functions let one in at a time.

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl32.h>

#include <GLES2/gl2ext.h>

#include "platform/include/platform_export.h"

namespace platform {

struct GlFunctions {
#define GL_ENTRY(result, name, parameters, arguments) result(GL_APIENTRY* name) parameters = nullptr;
#include "gl_entry_points.inc"
#undef GL_ENTRY
};

struct EglFunctions {
    decltype(&::eglChooseConfig) chooseConfig = nullptr;
    decltype(&::eglCreateContext) createContext = nullptr;
    decltype(&::eglCreateImage) createImage = nullptr;
    decltype(&::eglCreatePbufferSurface) createPbufferSurface = nullptr;
    decltype(&::eglDestroyContext) destroyContext = nullptr;
    decltype(&::eglDestroyImage) destroyImage = nullptr;
    decltype(&::eglDestroySurface) destroySurface = nullptr;
    decltype(&::eglGetConfigAttrib) getConfigAttrib = nullptr;
    decltype(&::eglGetConfigs) getConfigs = nullptr;
    decltype(&::eglGetCurrentContext) getCurrentContext = nullptr;
    decltype(&::eglGetCurrentSurface) getCurrentSurface = nullptr;
    decltype(&::eglGetError) getError = nullptr;
    decltype(&::eglGetPlatformDisplay) getPlatformDisplay = nullptr;
    decltype(&::eglGetProcAddress) getProcAddress = nullptr;
    decltype(&::eglInitialize) initialize = nullptr;
    decltype(&::eglMakeCurrent) makeCurrent = nullptr;
    decltype(&::eglQueryContext) queryContext = nullptr;
    decltype(&::eglQueryString) queryString = nullptr;
    decltype(&::eglQuerySurface) querySurface = nullptr;
    PFNEGLCREATESYNCKHRPROC createSync = nullptr;
    PFNEGLDESTROYSYNCKHRPROC destroySync = nullptr;
    PFNEGLCLIENTWAITSYNCKHRPROC clientWaitSync = nullptr;
    PFNEGLWAITSYNCKHRPROC waitSync = nullptr;
    PFNEGLGETSYNCATTRIBKHRPROC getSyncAttrib = nullptr;
};

struct Mesa {
    EGLDisplay display = EGL_NO_DISPLAY; // never terminated: Mesa would unload its driver
    EglFunctions egl;
    GlFunctions gl;
};

// Null, with the reason in the log, when the machine has no driver.
ZEL_PLATFORM_EXPORT const Mesa* mesa();

} // namespace platform
