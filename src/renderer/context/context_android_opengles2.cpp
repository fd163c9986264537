/*
 * Sets up an EGL context for OpenGL ES 2 on a native window and keeps it usable while surfaces
 * come and go. init joins the display, picks a config, then creates the context and the window
 * surface, each step using the handles of the one before. makeCurrent remembers the binding it
 * replaces; makeDefaultCurrent and the steps that drop a surface put it back. The entry points for
 * damage are shared by the contexts of the process and stay null until an init has looked them up.
 * Failed setup throws, while failed cleanup is only logged.
 */
#include "renderer/context/context_android_opengles2.h"

#include "core/logging/log_always.h"
#include "core/logging/logging.h"
#include "renderer/context/egl_config.h"
#include "renderer/context/frame_rate_log.h"
#include "renderer/context/gles_library.h"
#include "renderer/context/pbuffer_surface.h"
#include "renderer/exception.h"

#include <EGL/eglext.h>

#include <atomic>
#include <limits>
#include <span>

namespace Mirath::GraphicsEngine {

namespace {

constexpr EGLint surfaceUpdateRectAttribute = 0x3102; // known to some devices only

// Looked up whenever a context is initialised; null where the platform lacks them.
std::atomic<PFNEGLSWAPBUFFERSWITHDAMAGEKHRPROC> swapWithDamage = nullptr;
std::atomic<PFNEGLSETDAMAGEREGIONKHRPROC> setRegion = nullptr;

template <typename... Arguments>
void logInfo(const char* format, Arguments... arguments) {
    Logging::logAlways(Logging::Priority::Information, "Core", format, arguments...);
}

// eglGetError also resets the error, so this has to run right after the call that failed, before
// any other EGL call.
void logCleanupFailure(const char* call) {
    logInfo("ContextAndroidOpenGLES2::~ContextAndroidOpenGLES2(): %s failed: %d", call, eglGetError());
}

// The extension calls report through eglGetError alone.
bool succeeded(const char* call) {
    // Covers the thread's latest EGL call only; another EGL call in between would hide the result
    // that is wanted.
    const EGLint error = eglGetError();
    if (error == EGL_SUCCESS)
        return true;
    Logging::getModule("ContextAndroidOpenGLES2").debug() << call << ", error code = " << error;
    return false;
}

[[noreturn]] void fail(const std::string& message) {
    throw Exception(Exception::DeviceError, message);
}

std::vector<EGLConfig> findConfigs(EGLDisplay display, const ContextConfiguration& configuration,
                                   EGLint surfaceType) {
    // Room for 1024 configs; EGL reports how many it filled in and the list is cut to that.
    // Finding no match is not an error for EGL, so callers have to test for an empty list.
    std::vector<EGLConfig> configs(1024);
    EGLint count = 0;
    if (!eglChooseConfig(display, getConfigAttributes(configuration, surfaceType).data(), configs.data(),
                         static_cast<EGLint>(configs.size()), &count))
        fail("ContextAndroidOpenGLES2::init : eglChooseConfig failed.");
    configs.resize(static_cast<std::size_t>(count));
    return configs;
}

// Reads back what a config really has. EGL treats the requested sizes as minimums, so a metric of
// 0 is an exact fit. If 8 bits per colour, depth 16 and stencil 0 were asked for, a config with
// the same colours, depth 24 and stencil 8 scores 8 + 8 = 16.
struct ConfigProperties {
    ContextConfiguration sizes;
    EGLint surfaceType = 0;
    std::int32_t metric = 0; // how much more the configuration has than was asked for

    ConfigProperties(EGLDisplay display, EGLConfig config, const ContextConfiguration& requested) {
        for (const ConfigSize& size : configSizes) {
            read(display, config, size.attribute, size.name, sizes.*size.requested);
            // Multisampling counts through its samples alone: 4 samples where none were asked for
            // add 4, not 5.
            if (size.attribute != EGL_SAMPLE_BUFFERS)
                metric += sizes.*size.requested - requested.*size.requested;
        }
        read(display, config, EGL_SURFACE_TYPE, "EGL_SURFACE_TYPE", surfaceType);
    }

private:
    static void read(EGLDisplay display, EGLConfig config, EGLint attribute, const char* name,
                     EGLint& value) {
        if (!eglGetConfigAttrib(display, config, attribute, &value))
            fail("ContextAndroidOpenGLES2::init: eglGetConfigAttrib(" + std::string(name) + ") failed.");
    }
};

} // namespace

// The window is already owned when loadLibrary runs, so it is released even if that throws.
ContextAndroidOpenGLES2::ContextAndroidOpenGLES2(ANativeWindow* window) : window(window) {
    loadLibrary();
}

// The window surface is unbound before it is destroyed, since EGL puts off destroying what is
// still current. The display goes last because the other destroy calls need it initialised.
// Leaving it here allows a failure to be logged; the leave in the member's own destructor then
// finds nothing to do.
ContextAndroidOpenGLES2::~ContextAndroidOpenGLES2() {
    if (surface != EGL_NO_SURFACE) {
        restorePreviousBinding();
        destroySurface(surface);
    }
    destroySurface(fallbackSurface);
    if (context != EGL_NO_CONTEXT && !eglDestroyContext(display, context))
        logCleanupFailure("eglDestroyContext()");
    if (!displayUser.leave())
        logCleanupFailure("eglTerminate()");
}

// When a step throws, the handles obtained so far stay in the members and the destructor releases
// them.
void ContextAndroidOpenGLES2::init(const ContextConfiguration& requested) {
    configuration = requested;
    connectDisplay();
    logDisplay();
    chooseConfig();
    createContext(EGL_NO_CONTEXT);
    createWindowSurface();
    swapWithDamage = reinterpret_cast<PFNEGLSWAPBUFFERSWITHDAMAGEKHRPROC>(
        eglGetProcAddress("eglSwapBuffersWithDamageKHR"));
    setRegion = reinterpret_cast<PFNEGLSETDAMAGEREGIONKHRPROC>(eglGetProcAddress("eglSetDamageRegionKHR"));
}

void ContextAndroidOpenGLES2::connectDisplay() {
    display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    if (display == EGL_NO_DISPLAY)
        fail("ContextAndroidOpenGLES2::init : eglGetDisplay <No display> returned.");
    if (!displayUser.join(display))
        fail("ContextAndroidOpenGLES2::init : eglInitialize failed.");
}

void ContextAndroidOpenGLES2::logDisplay() const {
    const auto query = [this](EGLint name) {
        const char* const text = eglQueryString(display, name);
        // A failed query gives null, which must not reach %s.
        return text != nullptr ? text : "(null)";
    };
    logInfo("EGL_CLIENT_APIS = %s", query(EGL_CLIENT_APIS));
    logInfo("EGL_VENDOR = %s", query(EGL_VENDOR));
    logInfo("EGL_VERSION = %s", query(EGL_VERSION));
    logInfo("EGL_EXTENSIONS = %s", query(EGL_EXTENSIONS));
    // These two are only reported in the log; the pointers are not kept.
    for (const char* name : {"egl_GVR_FrontBuffer", "EGL_VEL_getClientBufferForFrontBuffer"}) {
        void* const function = reinterpret_cast<void*>(eglGetProcAddress(name));
        logInfo("EGL: %s: %s [%p]", name, function != nullptr ? "found" : "not found", function);
    }
}

void ContextAndroidOpenGLES2::chooseConfig() {
    // The surface type is a mask, so the first search wants configs whose windows can also
    // preserve their buffer across a swap. If there are none, any window config will do, and
    // bufferPreserveSupported stays false.
    std::vector<EGLConfig> configs =
        findConfigs(display, configuration, EGL_WINDOW_BIT | EGL_SWAP_BEHAVIOR_PRESERVED_BIT);
    bufferPreserveSupported = !configs.empty();
    if (configs.empty())
        configs = findConfigs(display, configuration, EGL_WINDOW_BIT);
    if (configs.empty())
        fail("ContextAndroidOpenGLES2::init : can not choose appropriate context configuration "
             "(try change some context configuration parameters)");

    // The one that comes closest to what was asked for; among equals the platform's first.
    std::size_t best = 0;
    ConfigProperties chosen(display, configs[0], configuration);
    // Stops early at an exact fit. With metrics 16, 8, 8, 0 the best index goes from 0 to 1, stays
    // there at the second 8 because the comparison is strict, and ends at 3.
    for (std::size_t i = 1; i < configs.size() && chosen.metric != 0; ++i) {
        const ConfigProperties candidate(display, configs[i], configuration);
        if (candidate.metric < chosen.metric) {
            chosen = candidate;
            best = i;
        }
    }
    config = configs[best];
    logInfo("EGL: Chosen config: {R%d G%d B%d A%d} {D%d S%d} MS{%d %d} SURF=0x%x id=%p [metric: %d]",
            chosen.sizes.redSize, chosen.sizes.greenSize, chosen.sizes.blueSize, chosen.sizes.alphaSize,
            chosen.sizes.depthSize, chosen.sizes.stencilSize, chosen.sizes.sampleBuffers,
            chosen.sizes.samples, static_cast<unsigned>(chosen.surfaceType), config, chosen.metric);
}

void ContextAndroidOpenGLES2::createContext(EGLContext shareContext) {
    context = shareGroup.createContext(display, config, shareContext);
    if (context == EGL_NO_CONTEXT)
        fail("ContextAndroidOpenGLES2::init : eglCreateContext <No context> returned.");
}

void ContextAndroidOpenGLES2::createWindowSurface() {
    // Taken before the surface is made, so a resize that falls in between shows up in
    // isWindowResized instead of being missed.
    bufferWidth = getWidth();
    bufferHeight = getHeight();
    surface = eglCreateWindowSurface(display, config, window.get(), nullptr);
    if (surface == EGL_NO_SURFACE)
        fail("ContextAndroidOpenGLES2::init : OpenGL ES2 context initialization error.");
}

// Context and config stay, so GL objects survive the change. The new window is owned before its
// surface is made; if that throws, the window is still released in the end, and isValid is false
// until a surface exists again.
void ContextAndroidOpenGLES2::setNativeWindow(ANativeWindow* newWindow) {
    releaseWindowSurface();
    window.reset(newWindow);
    createWindowSurface();
}

void ContextAndroidOpenGLES2::releaseWindowSurface() {
    // A surface that is bound lives on and keeps its window, and would be remembered as the binding to
    // restore.
    restorePreviousBinding();
    destroySurface(surface);
    window.reset();
}

// Before init there is nothing to recreate. The old surface has to go first, as a window takes one
// EGL surface at a time. If the context was current it no longer is afterwards, so makeCurrent
// must follow before drawing.
void ContextAndroidOpenGLES2::recreateSurface() {
    if (display == EGL_NO_DISPLAY)
        return;
    restorePreviousBinding();
    destroySurface(surface);
    createWindowSurface();
}

void ContextAndroidOpenGLES2::restorePreviousBinding() {
    // The order of the tests matters: the bind is tried only if this context is current on the
    // calling thread, so another context's binding is left alone. A successful bind ends the work
    // here.
    if (context == EGL_NO_CONTEXT || eglGetCurrentContext() != context || previousBinding.bind(display))
        return;
    logCleanupFailure("eglMakeCurrent()");
    // What was bound before is gone. The window takes no other surface while this one is bound.
    (void)EGLBinding().bind(display);
}

// Clears the caller's handle even when EGL refuses, so a second call does nothing. The window
// surface and the fallback one share the same log text.
void ContextAndroidOpenGLES2::destroySurface(EGLSurface& destroyed) {
    if (destroyed != EGL_NO_SURFACE && !eglDestroySurface(display, destroyed))
        logCleanupFailure("eglDestroySurface() [fake surface]");
    destroyed = EGL_NO_SURFACE;
}

// Does the work of init for a context without a window: it takes a config that supports pixel
// buffers and a surface of one pixel, just enough to be made current. Until the release at the
// end, a throw destroys the half-built context along with its handles.
ContextAndroidOpenGLES2* ContextAndroidOpenGLES2::createShared() {
    auto shared = std::make_unique<ContextAndroidOpenGLES2>(nullptr);
    shared->configuration = configuration;
    shared->display = display;
    // The new context takes its own share in the display, so the display stays initialised even if
    // this context ends first.
    if (display == EGL_NO_DISPLAY || !shared->displayUser.join(display))
        fail("ContextAndroidOpenGLES2::init : eglGetDisplay <No display> returned.");
    logInfo("ContextAndroidOpenGLES2::createShared: eglDisplay %p", display);

    constexpr EGLint configAttributes[] = {EGL_RENDERABLE_TYPE,
                                           EGL_OPENGL_ES2_BIT,
                                           EGL_RED_SIZE,
                                           8,
                                           EGL_GREEN_SIZE,
                                           8,
                                           EGL_BLUE_SIZE,
                                           8,
                                           EGL_ALPHA_SIZE,
                                           8,
                                           EGL_SURFACE_TYPE,
                                           EGL_PBUFFER_BIT,
                                           EGL_NONE};
    EGLint count = 0;
    if (!eglChooseConfig(display, configAttributes, &shared->config, 1, &count))
        fail("ContextAndroidOpenGLES2::init : eglChooseConfig failed.");
    logInfo("ContextAndroidOpenGLES2::createShared: eglConfig %p", shared->config);
    logInfo("ContextAndroidOpenGLES2::createShared: num configs %d", count);

    shared->createContext(context);
    logInfo("ContextAndroidOpenGLES2::createShared: eglContext %p", shared->context);

    constexpr EGLint surfaceAttributes[] = {EGL_WIDTH, 1, EGL_HEIGHT, 1, EGL_NONE};
    shared->surface = eglCreatePbufferSurface(display, shared->config, surfaceAttributes);
    // An error that has a name throws with that name in the message; a missing surface without one
    // is caught by the next test.
    if (const char* const error = getEGLErrorName(eglGetError()))
        fail(std::string("ContextAndroidOpenGLES2::init : OpenGL ES2 context initialization error (") +
             error + ").");
    if (shared->surface == EGL_NO_SURFACE)
        fail("ContextAndroidOpenGLES2::init : OpenGL ES2 context initialization error.");
    logInfo("ContextAndroidOpenGLES2::createShared: eglSurface %p", shared->surface);
    return shared.release();
}

Context* ContextAndroidOpenGLES2::createOffscreenContext(int width, int height) {
    return createOffscreen(width, height, configuration, this);
}

// The fallback surface doesn't count: a context that lost its window is not valid, though
// forceMakeCurrent can still bind it.
bool ContextAndroidOpenGLES2::isValid() const {
    return display != EGL_NO_DISPLAY && surface != EGL_NO_SURFACE && context != EGL_NO_CONTEXT;
}

void ContextAndroidOpenGLES2::makeCurrent() {
    const EGLBinding current = EGLBinding::ofThisThread();
    const EGLBinding own{context, surface, surface};
    // Returning here also protects previousBinding. If a second call in a row stored the current
    // binding, this context would be remembered as its own predecessor and the one before it would
    // be lost.
    if (current == own)
        return;
    if (!own.bind(display))
        throw Exception(Exception::ErrorMakeCurrent, "Can`t set context as current");
    // Stored only after the bind succeeded, so a failure leaves the remembered binding as it was.
    previousBinding = current;
}

// Without a window surface the context is bound to a pixel buffer of 1 by 1, made on first need
// and kept until the destructor. This path leaves previousBinding untouched.
void ContextAndroidOpenGLES2::forceMakeCurrent() {
    if (isValid()) {
        makeCurrent();
        return;
    }
    if (fallbackSurface == EGL_NO_SURFACE)
        fallbackSurface = createPbufferSurface(display, config, 1, 1);
    if (!EGLBinding{context, fallbackSurface, fallbackSurface}.bind(display))
        throw Exception(Exception::ErrorMakeCurrent, "Can`t set context as current (force)");
}

void ContextAndroidOpenGLES2::makeDefaultCurrent() {
    (void)EGLBinding().bind(display);
    // Without a valid surface the thread is left with no context. Otherwise the remembered binding
    // returns; if it is empty, the thread again ends up with none.
    if (isValid() && !previousBinding.bind(display))
        throw Exception(Exception::ErrorMakeCurrent, "Can`t set default context as current");
}

// A failed swap never throws. The errors listed are logged, others pass silently, and the swap is
// counted in either case.
void ContextAndroidOpenGLES2::swapBuffers() {
    const auto logFailure = [](const char* reason) {
        Logging::logAlways(Logging::Priority::Debug, "Core", "::eglSwapBuffers failed: %s", reason);
    };
    if (eglSwapBuffers(display, surface) != EGL_TRUE) {
        switch (eglGetError()) {
        case EGL_BAD_DISPLAY:
            logFailure("display is not an EGL display connection");
            break;
        case EGL_NOT_INITIALIZED:
            logFailure("display has not been initialized");
            break;
        case EGL_BAD_SURFACE:
            logFailure("surface is not an EGL drawing surface");
            break;
        case EGL_CONTEXT_LOST:
            logFailure("power management event has occurred");
            break;
        default:
            break;
        }
    }
    countSwap();
}

// False means either that the entry point is missing or that EGL reported an error. The extension
// measures x and y from the lower left corner of the surface. Unlike swapBuffers, this does not
// call countSwap.
bool ContextAndroidOpenGLES2::swapBuffersWithDamage(int x, int y, int width, int height) {
    const auto swap = swapWithDamage.load();
    if (swap == nullptr)
        return false;
    EGLint rectangle[] = {x, y, width, height};
    swap(display, surface, rectangle, 1);
    return succeeded("eglSwapBuffersWithDamageKHR failed");
}

// Gives 0 without a window, so isWindowResized turns true once a window whose size was not zero
// has been released.
int ContextAndroidOpenGLES2::getWidth() {
    return window ? ANativeWindow_getWidth(window.get()) : 0;
}

int ContextAndroidOpenGLES2::getHeight() {
    return window ? ANativeWindow_getHeight(window.get()) : 0;
}

bool ContextAndroidOpenGLES2::setSurfaceUpdateRect(int x0, int y0, int x1, int y1) {
    Logging::getModule("ContextAndroidOpenGLES2").debug()
        << "[" << x0 << ";" << y0 << "] -> [" << x1 << ";" << y1 << "]";
    // Here the query carries values in. They are two corners, not a corner and a size: the area
    // from 10, 20 to 110, 70 goes in unchanged, while setDamageRegion would take it as 10, 20,
    // 100, 50. EGL answers an attribute it doesn't know with an error, which makes the result
    // false.
    EGLint rectangle[] = {x0, y0, x1, y1};
    eglQuerySurface(display, surface, surfaceUpdateRectAttribute, rectangle);
    return succeeded("ContextAndroidOpenGLES2");
}

bool ContextAndroidOpenGLES2::isDamageRegionSupported() {
    return setRegion != nullptr;
}

// The extension accepts one region per frame, and only after the buffer's age was queried in that
// frame, so call age first. Otherwise EGL reports an error and the result is false.
bool ContextAndroidOpenGLES2::setDamageRegion(int x, int y, int width, int height) {
    const auto set = setRegion.load();
    if (set == nullptr)
        return false;
    EGLint rectangle[] = {x, y, width, height};
    set(display, surface, rectangle, 1);
    return succeeded("ContextAndroidOpenGLES2::setDamageRegion");
}

// The age tells how many frames old the back buffer's content is: 1 is the previous frame, 0 means
// the content is undefined and everything must be drawn. On failure the caller's variable keeps
// its value.
bool ContextAndroidOpenGLES2::age(int& age) {
    EGLint value = 0;
    eglQuerySurface(display, surface, EGL_BUFFER_AGE_EXT, &value);
    if (!succeeded("ContextAndroidOpenGLES2::age"))
        return false;
    age = value;
    return true;
}

} // namespace Mirath::GraphicsEngine
