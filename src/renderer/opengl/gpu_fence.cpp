#include "renderer/opengl/gpu_fence.h"

#include "core/logging/log_always.h"
#include "renderer/gl_loader/gl.h"
#include "renderer/opengl/render.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

namespace Mirath::GraphicsEngine {

namespace {

template <typename Function>
Function findFunction(const char* name) {
    return reinterpret_cast<Function>(eglGetProcAddress(name));
}

struct FenceFunctions {
    PFNEGLCREATESYNCKHRPROC create = findFunction<PFNEGLCREATESYNCKHRPROC>("eglCreateSyncKHR");
    PFNEGLDESTROYSYNCKHRPROC destroy = findFunction<PFNEGLDESTROYSYNCKHRPROC>("eglDestroySyncKHR");
    PFNEGLCLIENTWAITSYNCKHRPROC wait = findFunction<PFNEGLCLIENTWAITSYNCKHRPROC>("eglClientWaitSyncKHR");

    [[nodiscard]] bool areAvailable() const {
        return create != nullptr && destroy != nullptr && wait != nullptr;
    }
};

// False when the device has no fences after all.
bool waitForFence() {
    static const FenceFunctions functions;
    if (!functions.areAvailable())
        return false;
    const EGLDisplay display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    const EGLSyncKHR fence = functions.create(display, EGL_SYNC_FENCE_KHR, nullptr);
    if (fence == EGL_NO_SYNC_KHR)
        return false;
    functions.wait(display, fence, EGL_SYNC_FLUSH_COMMANDS_BIT_KHR, EGL_FOREVER_KHR);
    functions.destroy(display, fence);
    Logging::logAlways(Logging::Priority::Information, "Core", "Synchronization: - sync by ClientWait");
    return true;
}

} // namespace

void waitForGPU(Render& render) {
    static const bool isFenceSupported = render.isFeatureSupported(FenceSync);
    if (!isFenceSupported || !waitForFence())
        glFinish();
}

} // namespace Mirath::GraphicsEngine
