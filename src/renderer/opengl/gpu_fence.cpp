/*
 * Puts EGL sync objects into the command stream of a context and lets the processor or other
 * contexts wait for them. The extension's functions are looked up once and shared by all fences.
 * Each fence remembers the contexts known to come after it, so that holdBackGPU() queues a wait
 * only once for each of them. Where no fence can be made, waitForGPU() falls back to glFinish().
 */
#include "renderer/opengl/gpu_fence.h"

#include "renderer/gl_loader/gl.h"
#include "renderer/opengl/render.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

#include <algorithm>
#include <utility>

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
    PFNEGLWAITSYNCKHRPROC holdBack = findFunction<PFNEGLWAITSYNCKHRPROC>("eglWaitSyncKHR"); // may be missing

    // `holdBack` is left out: without it a fence still works for waits on the processor, and
    // holdBackGPU() tests it by itself.
    [[nodiscard]] bool areAvailable() const {
        return create != nullptr && destroy != nullptr && wait != nullptr;
    }
};

const FenceFunctions& getFunctions() {
    static const FenceFunctions functions;
    return functions;
}

EGLDisplay getDisplay() {
    return eglGetDisplay(EGL_DEFAULT_DISPLAY);
}

} // namespace

std::unique_ptr<GpuFence> GpuFence::create(Render& render) {
    // Asked besides the function pointers, because eglGetProcAddress may return an address for a
    // function that the display doesn't support.
    static const bool isSupported = render.isFeatureSupported(FenceSync);
    if (!isSupported || !getFunctions().areAvailable())
        return nullptr;
    const EGLSyncKHR sync = getFunctions().create(getDisplay(), EGL_SYNC_FENCE_KHR, nullptr);
    if (sync == EGL_NO_SYNC_KHR)
        return nullptr;
    // The waits below pass no flush flag, so an unflushed fence could keep another context waiting
    // forever.
    glFlush(); // nobody else can do it for this context
    return std::unique_ptr<GpuFence>(new GpuFence(sync));
}

GpuFence::GpuFence(void* sync) : sync(sync), followers{{eglGetCurrentContext()}} {}

GpuFence::~GpuFence() {
    getFunctions().destroy(getDisplay(), sync);
}

bool GpuFence::isPassed() const {
    // A timeout of 0 only polls. An expired timeout and an error both count as not passed.
    return getFunctions().wait(getDisplay(), sync, 0, 0) == EGL_CONDITION_SATISFIED_KHR;
}

bool GpuFence::isKnownIn(std::uint64_t windowFrame) {
    const auto follower = std::ranges::find(followers, eglGetCurrentContext(), &Follower::context);
    // In frame 7 the first call stores 7 and answers false, the next one answers true. An unknown
    // context gets false and isn't added.
    return follower != followers.end() && std::exchange(follower->windowFrame, windowFrame) == windowFrame;
}

bool GpuFence::holdBackGPU() {
    const EGLContext context = eglGetCurrentContext();
    if (std::ranges::find(followers, context, &Follower::context) != followers.end())
        return true;
    if (getFunctions().holdBack == nullptr || getFunctions().holdBack(getDisplay(), sync, 0) != EGL_TRUE)
        return false;
    // Added only after the driver took the wait, so a failed attempt is made again next time.
    followers.push_back({context});
    return true;
}

void GpuFence::wait() const {
    getFunctions().wait(getDisplay(), sync, 0, EGL_FOREVER_KHR);
}

bool waitForGPU(Render& render) {
    const std::unique_ptr<GpuFence> fence = GpuFence::create(render);
    if (fence)
        fence->wait();
    else
        glFinish();
    return fence != nullptr;
}

} // namespace Mirath::GraphicsEngine
