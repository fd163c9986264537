/*
 * Makes pbuffer surfaces after a check of their size, and turns EGL's error codes into names for
 * the exceptions.
 */
#include "renderer/context/pbuffer_surface.h"

#include "renderer/exception.h"
#include "renderer/picture_size.h"

#include <algorithm>
#include <iterator>

namespace Mirath::GraphicsEngine {

const char* getEGLErrorName(EGLint error) {
    // The order must be that of the codes, which EGL numbers without a gap. The assertion below
    // checks the count, not the order.
    static constexpr const char* names[] = {
        "EGL_NOT_INITIALIZED", "EGL_BAD_ACCESS",        "EGL_BAD_ALLOC",           "EGL_BAD_ATTRIBUTE",
        "EGL_BAD_CONFIG",      "EGL_BAD_CONTEXT",       "EGL_BAD_CURRENT_SURFACE", "EGL_BAD_DISPLAY",
        "EGL_BAD_MATCH",       "EGL_BAD_NATIVE_PIXMAP", "EGL_BAD_NATIVE_WINDOW",   "EGL_BAD_PARAMETER",
        "EGL_BAD_SURFACE",     "EGL_CONTEXT_LOST"};
    static_assert(EGL_CONTEXT_LOST - EGL_NOT_INITIALIZED + 1 == std::size(names));
    // EGL_BAD_ALLOC is 0x3003 and EGL_NOT_INITIALIZED is 0x3001, so the index is 2.
    return error >= EGL_NOT_INITIALIZED && error <= EGL_CONTEXT_LOST ? names[error - EGL_NOT_INITIALIZED]
                                                                     : nullptr;
}

EGLSurface createPbufferSurface(EGLDisplay display, EGLConfig config, EGLint width, EGLint height) {
    // A negative side counts as 0 in this check, since the cast to unsigned would turn -1 into a
    // huge number. EGL still gets the negative value.
    checkPictureSize(std::uint64_t(std::max(width, 0)), std::uint64_t(std::max(height, 0)));
    // EGL allows a side of 0, but a driver crashed when it drew into such a surface.
    const EGLint attributes[] = {EGL_WIDTH, width != 0 ? width : 1, EGL_HEIGHT, height != 0 ? height : 1,
                                 EGL_NONE};
    const EGLSurface surface = eglCreatePbufferSurface(display, config, attributes);
    if (surface != EGL_NO_SURFACE)
        return surface;
    // Read at once, since the next EGL call on this thread replaces the error.
    const char* const name = getEGLErrorName(eglGetError());
    throw Exception(Exception::DeviceError,
                    name != nullptr ? std::string("eglCreatePbufferSurface() failed (") + name + ")."
                                    : "eglCreatePbufferSurface() failed");
}

} // namespace Mirath::GraphicsEngine
