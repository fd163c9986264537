// libEGL.so of the stand-in platform: windows without a display, drawn by Mesa. What differs from Mesa's own
// EGL is what the device has and Mesa lacks: native windows, buffer age and damage, images of native buffers.

#define EGL_EGLEXT_PROTOTYPES
// Has to stand before the EGL headers: the functions below name no visibility and take it from the
// prototypes there, which carry EGLAPI. A build with hidden symbols could otherwise leave them
// unexported.
#define EGLAPI __attribute__((visibility("default")))
#include <EGL/egl.h>
#include <EGL/eglext.h>

#include <dlfcn.h>

#include <algorithm>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/egl/display.h"
#include "platform/egl/driver_settings.h"
#include "platform/egl/gl_lookup.h"
#include "platform/egl/native_images.h"
#include "platform/gles/call_capture.h"

using platform::Binding;
using platform::Display;
using platform::mesa;
using platform::Surface;
using platform::WindowArea;

namespace {

constexpr EGLint windowBits = EGL_WINDOW_BIT | EGL_SWAP_BEHAVIOR_PRESERVED_BIT;

// EGL keeps one error for each thread. Calls answered here set it themselves and pass() copies
// Mesa's into it, so eglGetError has one place to read.
thread_local EGLint lastError = EGL_SUCCESS;

// What the application bound to this thread; it keeps destroyed surfaces alive until something else is bound.
struct ThreadBinding {
    EGLContext context = EGL_NO_CONTEXT;
    std::shared_ptr<Surface> draw;
    std::shared_ptr<Surface> read;
};

ThreadBinding& bound() {
    // Created at a thread's first use and destroyed at its end, which gives up its shares in the
    // surfaces.
    thread_local ThreadBinding binding;
    return binding;
}

template <typename Result = EGLBoolean>
Result refuse(EGLint error) {
    lastError = error;
    // This is what EGL returns on failure in the types used here: EGL_FALSE for EGLBoolean and
    // EGLint, null for handles and texts.
    return Result{};
}

template <typename Result>
Result accept(Result result) {
    lastError = EGL_SUCCESS;
    return result;
}

// A result of Mesa's together with its error.
template <typename Result>
Result pass(Result result) {
    // Reading Mesa's error also resets it, so pass() has to come directly after the call it
    // reports on, in the same thread.
    lastError = mesa()->egl.getError();
    return result;
}

// Why a call on a display cannot even begin, or EGL_SUCCESS.
EGLint obstacle(const char* function, EGLDisplay display) {
    // A failure that the settings ask for wins over the real state: it shows even with a wrong
    // display or before eglInitialize.
    const platform::DriverSettings settings = platform::driverSettings();
    if (const auto failure = settings.failures.find(std::string_view(function));
        failure != settings.failures.end())
        return failure->second;
    if (!mesa() || display != mesa()->display)
        return EGL_BAD_DISPLAY;
    return Display::instance().isInitialized() ? EGL_SUCCESS : EGL_NOT_INITIALIZED;
}

// __func__ is expanded inside the calling function and so gives obstacle() the exported name, by
// which failures are listed. Result has to fit the caller's return type, since the macro returns
// from the caller.
#define REFUSE_WHEN_OBSTRUCTED(display, Result)                                                              \
    if (const EGLint error = obstacle(__func__, display); error != EGL_SUCCESS)                              \
    return refuse<Result>(error)

EGLint surfaceTypes() {
    return EGL_PBUFFER_BIT | EGL_WINDOW_BIT |
           (platform::driverSettings().preservesBackBuffer ? EGL_SWAP_BEHAVIOR_PRESERVED_BIT : 0);
}

struct ConfigRequest {
    std::vector<EGLint> attributes; // as Mesa understands them
    bool possible = true;
};

// Mesa has no windows here: a window's back buffers are pixel buffers.
ConfigRequest translateConfigRequest(const EGLint* attributes) {
    ConfigRequest request;
    // EGL's default when the list names no surface type.
    EGLint types = EGL_WINDOW_BIT;
    for (; attributes && *attributes != EGL_NONE; attributes += 2) {
        if (attributes[0] == EGL_SURFACE_TYPE)
            types = attributes[1];
        else
            request.attributes.insert(request.attributes.end(), attributes, attributes + 2);
    }
    if (types != EGL_DONT_CARE) {
        // With preservesBackBuffer off, a request for EGL_WINDOW_BIT and
        // EGL_SWAP_BEHAVIOR_PRESERVED_BIT leaves the second bit over and is impossible. With it
        // on, both bits are taken out and Mesa is asked for EGL_PBUFFER_BIT alone. Other bits,
        // such as EGL_PIXMAP_BIT, go to Mesa unchanged.
        request.possible = (types & windowBits & ~surfaceTypes()) == 0;
        types = (types & ~windowBits) | EGL_PBUFFER_BIT;
    }
    request.attributes.insert(request.attributes.end(), {EGL_SURFACE_TYPE, types, EGL_NONE});
    return request;
}

// Mesa's eglCreateImage takes EGLAttrib, which is as wide as a pointer, while eglCreateImageKHR
// gets EGLint, so the list cannot be handed on as it is. A null list becomes a lone EGL_NONE.
std::vector<EGLAttrib> widen(const EGLint* attributes) {
    std::vector<EGLAttrib> list;
    for (; attributes && *attributes != EGL_NONE; ++attributes)
        list.push_back(*attributes);
    list.push_back(EGL_NONE);
    return list;
}

// The surface that the calling thread draws into, when it is this one.
Surface* drawnSurface(EGLSurface handle) {
    Surface* surface = bound().draw.get();
    // A handle is the address of its Surface, as Display::addSurface gives it out, so the two can
    // be compared.
    return surface && surface == handle ? surface : nullptr;
}

EGLBoolean swap(EGLSurface handle, const std::optional<WindowArea>& damage) {
    // A destroyed surface can still be bound to its thread but has left the table, so this lookup
    // refuses it, which drawnSurface() alone would not do. For a bound pbuffer the swap succeeds
    // without doing anything.
    if (!Display::instance().findSurface(handle))
        return refuse(EGL_BAD_SURFACE);
    Surface* surface = drawnSurface(handle);
    if (!surface)
        return refuse(EGL_BAD_SURFACE);
    if (surface->isWindow())
        surface->swap(damage);
    return accept(EGLBoolean(EGL_TRUE));
}

bool isMissing(const char* name) {
    return platform::driverSettings().missing.contains(name);
}

struct ExtensionFunction {
    const char* name;
    const char* extension;
};

// Taking an extension away takes its functions away too: with EGL_KHR_fence_sync in missing,
// eglGetProcAddress returns null for eglCreateSyncKHR. A new extension function in this library
// needs its row here to be hidden in the same way.
constexpr ExtensionFunction ownExtensionFunctions[] = {
    {"eglSwapBuffersWithDamageKHR", "EGL_KHR_swap_buffers_with_damage"},
    {"eglSetDamageRegionKHR", "EGL_KHR_partial_update"},
    {"eglCreateSyncKHR", "EGL_KHR_fence_sync"},
    {"eglDestroySyncKHR", "EGL_KHR_fence_sync"},
    {"eglClientWaitSyncKHR", "EGL_KHR_fence_sync"},
    {"eglGetSyncAttribKHR", "EGL_KHR_fence_sync"},
    {"eglWaitSyncKHR", "EGL_KHR_wait_sync"},
    {"eglCreateImageKHR", "EGL_KHR_image_base"},
    {"eglDestroyImageKHR", "EGL_KHR_image_base"},
};

bool belongsToMissingExtension(std::string_view function) {
    return std::ranges::any_of(ownExtensionFunctions, [&](const ExtensionFunction& own) {
        return own.name == function && isMissing(own.extension);
    });
}

void* ownLibrary() {
    static void* const library = [] {
        // The address of a function in this library leads dladdr to the library's path.
        // RTLD_NOLOAD then gives a handle to the copy that is already loaded instead of loading
        // another.
        Dl_info info{};
        dladdr(reinterpret_cast<void*>(&ownLibrary), &info);
        return dlopen(info.dli_fname, RTLD_LAZY | RTLD_NOLOAD);
    }();
    return library;
}

} // namespace

extern "C" {

EGLint eglGetError() {
    // An error is handed out once: a second call in a row gives EGL_SUCCESS.
    return std::exchange(lastError, EGL_SUCCESS);
}

EGLDisplay eglGetDisplay(EGLNativeDisplayType id) {
    // A display id that is not known, or a lacking driver, is no error in EGL: the answer is
    // EGL_NO_DISPLAY with EGL_SUCCESS.
    if (id != EGL_DEFAULT_DISPLAY || !mesa())
        return accept(EGL_NO_DISPLAY);
    return accept(mesa()->display);
}

EGLBoolean eglInitialize(EGLDisplay display, EGLint* major, EGLint* minor) {
    const EGLint error = obstacle(__func__, display);
    // EGL_NOT_INITIALIZED is the normal state before the first call, so it must not stop this one.
    if (error != EGL_SUCCESS && error != EGL_NOT_INITIALIZED)
        return refuse(error);
    // obstacle() gives EGL_NOT_INITIALIZED both for a display that is not yet initialised and for
    // a failure set to that code, so the settings are looked at again to tell them apart.
    if (platform::driverSettings().failures.contains(std::string_view(__func__)) ||
        !Display::instance().initialize())
        return refuse(EGL_NOT_INITIALIZED);
    if (major)
        *major = 1;
    if (minor)
        *minor = 4;
    return accept(EGLBoolean(EGL_TRUE));
}

EGLBoolean eglTerminate(EGLDisplay display) {
    // Goes without obstacle(), because ending a display that is not initialised succeeds:
    // Display::terminate() returns at a count of 0.
    if (!mesa() || display != mesa()->display)
        return refuse(EGL_BAD_DISPLAY);
    Display::instance().terminate();
    return accept(EGLBoolean(EGL_TRUE));
}

const char* eglQueryString(EGLDisplay display, EGLint name) {
    REFUSE_WHEN_OBSTRUCTED(display, const char*);
    // Agrees with the 1 and 4 that eglInitialize writes, whatever version Mesa has.
    if (name == EGL_VERSION)
        return accept("1.4 Linux");
    const char* text = pass(mesa()->egl.queryString(display, name));
    if (name != EGL_EXTENSIONS || !text)
        return text;
    // The text follows settings that can change between calls, while the application may hold on
    // to each pointer, so earlier texts have to stay valid.
    return platform::keepForever(platform::announcedExtensions(
        text, {"EGL_ANDROID_image_native_buffer", "EGL_EXT_buffer_age", "EGL_KHR_image",
               "EGL_KHR_partial_update", "EGL_KHR_swap_buffers_with_damage"}));
}

EGLBoolean eglGetConfigs(EGLDisplay display, EGLConfig* configs, EGLint size, EGLint* count) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    return pass(mesa()->egl.getConfigs(display, configs, size, count));
}

EGLBoolean eglChooseConfig(EGLDisplay display, const EGLint* attributes, EGLConfig* configs, EGLint size,
                           EGLint* count) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    const ConfigRequest request = translateConfigRequest(attributes);
    // An impossible request succeeds with no configurations, as EGL has it when nothing matches.
    // Without count there is nowhere to write the 0, so Mesa gets the call and judges the null
    // pointer.
    if (request.possible || !count)
        return pass(mesa()->egl.chooseConfig(display, request.attributes.data(), configs, size, count));
    *count = 0;
    return accept(EGLBoolean(EGL_TRUE));
}

EGLBoolean eglGetConfigAttrib(EGLDisplay display, EGLConfig config, EGLint attribute, EGLint* value) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    const EGLBoolean found = pass(mesa()->egl.getConfigAttrib(display, config, attribute, value));
    // Mesa has pbuffers here but no windows, so its answer is replaced by what this library
    // offers, the same for each configuration.
    if (found && attribute == EGL_SURFACE_TYPE)
        *value = surfaceTypes();
    return found;
}

EGLBoolean eglBindAPI(EGLenum api) {
    // The device has OpenGL ES only.
    return api == EGL_OPENGL_ES_API ? accept(EGLBoolean(EGL_TRUE)) : refuse(EGL_BAD_PARAMETER);
}

EGLenum eglQueryAPI() {
    return EGL_OPENGL_ES_API;
}

EGLContext eglCreateContext(EGLDisplay display, EGLConfig config, EGLContext share,
                            const EGLint* attributes) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLContext);
    // An unknown handle is reported before the setting is looked at, so EGL_BAD_MATCH means that
    // the context exists but may not be shared.
    if (share && !Display::instance().hasContext(share))
        return refuse<EGLContext>(EGL_BAD_CONTEXT);
    if (share && !platform::driverSettings().sharesContexts)
        return refuse<EGLContext>(EGL_BAD_MATCH);
    const EGLContext context = pass(mesa()->egl.createContext(display, config, share, attributes));
    if (context)
        Display::instance().addContext(context);
    return context;
}

EGLBoolean eglDestroyContext(EGLDisplay display, EGLContext context) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    // Taking the context out of the table comes first: when two threads destroy the same one, a
    // single call gets true and goes on to Mesa.
    if (!Display::instance().removeContext(context))
        return refuse(EGL_BAD_CONTEXT);
    return pass(mesa()->egl.destroyContext(display, context));
}

EGLBoolean eglQueryContext(EGLDisplay display, EGLContext context, EGLint attribute, EGLint* value) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    if (!Display::instance().hasContext(context))
        return refuse(EGL_BAD_CONTEXT);
    return pass(mesa()->egl.queryContext(display, context, attribute, value));
}

EGLSurface eglCreateWindowSurface(EGLDisplay display, EGLConfig config, EGLNativeWindowType window,
                                  const EGLint*) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLSurface);
    if (!window)
        return refuse<EGLSurface>(EGL_BAD_NATIVE_WINDOW);
    if (!window->connect())
        return refuse<EGLSurface>(EGL_BAD_ALLOC);
    std::shared_ptr<Surface> surface = Surface::createForWindow(config, window);
    if (!surface)
        return refuse<EGLSurface>(EGL_BAD_ALLOC);
    return accept(Display::instance().addSurface(std::move(surface)));
}

EGLSurface eglCreatePbufferSurface(EGLDisplay display, EGLConfig config, const EGLint* attributes) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLSurface);
    std::shared_ptr<Surface> surface = Surface::createPbuffer(config, attributes);
    if (!surface)
        return pass(EGL_NO_SURFACE);
    return accept(Display::instance().addSurface(std::move(surface)));
}

EGLBoolean eglDestroySurface(EGLDisplay display, EGLSurface surface) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    // The handle is invalid at once, but a surface that is bound to a thread lives on through the
    // share in its ThreadBinding.
    return Display::instance().removeSurface(surface) ? accept(EGLBoolean(EGL_TRUE))
                                                      : refuse(EGL_BAD_SURFACE);
}

EGLBoolean eglMakeCurrent(EGLDisplay display, EGLSurface draw, EGLSurface read, EGLContext context) {
    const bool release = !draw && !read && !context;
    const EGLint error = obstacle(__func__, display);
    // Letting go of everything is allowed after eglTerminate too, so that a thread can still give
    // up what it has bound.
    if (error != EGL_SUCCESS && !(release && error == EGL_NOT_INITIALIZED))
        return refuse(error);
    Display& known = Display::instance();
    if (context && !known.hasContext(context))
        return refuse(EGL_BAD_CONTEXT);
    // findSurface() gives null both for no surface and for an unknown handle. The next test tells
    // them apart by the handle itself, which is null only in the first case.
    ThreadBinding next{context, known.findSurface(draw), known.findSurface(read)};
    if ((draw && !next.draw) || (read && !next.read))
        return refuse(EGL_BAD_SURFACE);
    // Mesa does not know the application's handles, so it is given the drawables behind them.
    const Binding binding{context, next.draw ? next.draw->drawable() : EGL_NO_SURFACE,
                          next.read ? next.read->drawable() : EGL_NO_SURFACE};
    // Mesa has to agree before the thread's record changes. On failure bound() still describes the
    // old binding and keeps its surfaces alive.
    if (!binding.bind())
        return pass(EGLBoolean(EGL_FALSE));
    std::swap(bound(), next); // the old surfaces may go here
    return accept(EGLBoolean(EGL_TRUE));
}

EGLContext eglGetCurrentContext() {
    return accept(bound().context);
}

EGLDisplay eglGetCurrentDisplay() {
    // A bound context means that mesa() is not null, since eglMakeCurrent had to get past
    // obstacle() to bind it.
    return accept(bound().context ? mesa()->display : EGL_NO_DISPLAY);
}

EGLSurface eglGetCurrentSurface(EGLint which) {
    if (which != EGL_DRAW && which != EGL_READ)
        return refuse<EGLSurface>(EGL_BAD_PARAMETER);
    // Gives back the same handle that creating the surface gave, even after eglDestroySurface
    // while the surface is still bound.
    return accept<EGLSurface>((which == EGL_DRAW ? bound().draw : bound().read).get());
}

EGLBoolean eglReleaseThread() {
    // Mesa lets go first, since the assignment below may drop the last share in a surface.
    if (bound().context)
        Binding{}.bind();
    bound() = {};
    return accept(EGLBoolean(EGL_TRUE));
}

EGLBoolean eglWaitClient() {
    // glFinish needs a current context; without one there is nothing to wait for and the call
    // succeeds.
    if (bound().context)
        mesa()->gl.glFinish();
    return accept(EGLBoolean(EGL_TRUE));
}

EGLBoolean eglWaitGL() {
    return eglWaitClient();
}

EGLBoolean eglWaitNative(EGLint) {
    return accept(EGLBoolean(EGL_TRUE));
}

EGLBoolean eglSwapInterval(EGLDisplay display, EGLint) {
    // Nothing waits for a screen here.
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    return accept(EGLBoolean(EGL_TRUE));
}

EGLBoolean eglSwapBuffers(EGLDisplay display, EGLSurface surface) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    return swap(surface, std::nullopt);
}

EGLBoolean eglSwapBuffersWithDamageKHR(EGLDisplay display, EGLSurface surface, const EGLint* rectangles,
                                       EGLint count) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    if (count < 0 || (count > 0 && !rectangles))
        return refuse(EGL_BAD_PARAMETER);
    // Without rectangles this is a plain eglSwapBuffers, and the pointer may then be null.
    if (count == 0)
        return swap(surface, std::nullopt);
    // Each rectangle is x, y, width and height, and the swap gets one area around them all. Edges
    // are compared rather than sizes: {0, 0, 10, 10} and {20, 5, 10, 20} give left 0, bottom 0,
    // right 30 and top 25, so the area is {0, 0, 30, 25}.
    int left = rectangles[0], bottom = rectangles[1];
    int right = left + rectangles[2], top = bottom + rectangles[3];
    // Starts at the second rectangle, as the first has set the edges; with a count of 1 the loop
    // does not run.
    for (const EGLint* next = rectangles + 4; next < rectangles + 4 * count; next += 4) {
        left = std::min(left, next[0]);
        bottom = std::min(bottom, next[1]);
        right = std::max(right, next[0] + next[2]);
        top = std::max(top, next[1] + next[3]);
    }
    return swap(surface, WindowArea{left, bottom, right - left, top - bottom});
}

EGLBoolean eglSetDamageRegionKHR(EGLDisplay display, EGLSurface handle, EGLint* rectangles, EGLint count) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    Surface* surface = drawnSurface(handle);
    // The region concerns the back buffer being drawn, so the surface has to be this thread's draw
    // surface and a window. One whose contents outlive the swap is refused as well.
    if (!surface || !surface->isWindow() || surface->preserved)
        return refuse(EGL_BAD_MATCH);
    if (count != 1 || !rectangles)
        return refuse(EGL_BAD_PARAMETER);
    if (!surface->setDamageRegion({rectangles[0], rectangles[1], rectangles[2], rectangles[3]}))
        return refuse(EGL_BAD_ACCESS);
    return accept(EGLBoolean(EGL_TRUE));
}

EGLBoolean eglQuerySurface(EGLDisplay display, EGLSurface handle, EGLint attribute, EGLint* value) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    // The share keeps the surface alive to the end of the query, even if another thread destroys
    // it meanwhile.
    const std::shared_ptr<Surface> surface = Display::instance().findSurface(handle);
    if (!surface)
        return refuse(EGL_BAD_SURFACE);
    switch (attribute) {
    case EGL_BUFFER_AGE_EXT:
        // Without the extension the attribute is unknown, just as any other that EGL does not
        // have.
        if (isMissing("EGL_EXT_buffer_age"))
            return refuse(EGL_BAD_ATTRIBUTE);
        // The age belongs to the buffer that is drawn next, so it is given only to the thread that
        // has the surface bound for drawing.
        if (!drawnSurface(handle))
            return refuse(EGL_BAD_SURFACE);
        *value = surface->getBufferAge();
        return accept(EGLBoolean(EGL_TRUE));
    // Answered from the flag that eglSurfaceAttrib sets, because Mesa is never told of it.
    case EGL_SWAP_BEHAVIOR:
        *value = surface->preserved ? EGL_BUFFER_PRESERVED : EGL_BUFFER_DESTROYED;
        return accept(EGLBoolean(EGL_TRUE));
    default:
        return pass(mesa()->egl.querySurface(display, surface->drawable(), attribute, value));
    }
}

EGLBoolean eglSurfaceAttrib(EGLDisplay display, EGLSurface handle, EGLint attribute, EGLint value) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    const std::shared_ptr<Surface> surface = Display::instance().findSurface(handle);
    if (!surface)
        return refuse(EGL_BAD_SURFACE);
    if (attribute != EGL_SWAP_BEHAVIOR)
        return refuse(EGL_BAD_ATTRIBUTE);
    if (value != EGL_BUFFER_PRESERVED && value != EGL_BUFFER_DESTROYED)
        return refuse(EGL_BAD_PARAMETER);
    // Agrees with the EGL_SURFACE_TYPE that eglGetConfigAttrib reports: no configuration has the
    // bit while preservesBackBuffer is off. Going back to EGL_BUFFER_DESTROYED is possible in
    // either case.
    if (value == EGL_BUFFER_PRESERVED && !(surfaceTypes() & EGL_SWAP_BEHAVIOR_PRESERVED_BIT))
        return refuse(EGL_BAD_MATCH);
    surface->preserved = value == EGL_BUFFER_PRESERVED;
    return accept(EGLBoolean(EGL_TRUE));
}

EGLSyncKHR eglCreateSyncKHR(EGLDisplay display, EGLenum type, const EGLint* attributes) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLSyncKHR);
    platform::GlCallRecorder::record(__func__, {});
    return pass(mesa()->egl.createSync(display, type, attributes));
}

EGLBoolean eglDestroySyncKHR(EGLDisplay display, EGLSyncKHR sync) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    return pass(mesa()->egl.destroySync(display, sync));
}

EGLint eglClientWaitSyncKHR(EGLDisplay display, EGLSyncKHR sync, EGLint flags, EGLTimeKHR timeout) {
    // The recording leaves out the display and has an empty argument in the place of flags. As a
    // double the timeout is exact up to 2^53 nanoseconds; Mesa gets the unrounded value.
    platform::GlCallRecorder::record(__func__, {platform::GlArgument::from(sync), {}, {double(timeout)}});
    REFUSE_WHEN_OBSTRUCTED(display, EGLint);
    return pass(mesa()->egl.clientWaitSync(display, sync, flags, timeout));
}

EGLint eglWaitSyncKHR(EGLDisplay display, EGLSyncKHR sync, EGLint flags) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLint);
    platform::GlCallRecorder::record(__func__, {platform::GlArgument::from(sync)});
    return pass(mesa()->egl.waitSync(display, sync, flags));
}

EGLBoolean eglGetSyncAttribKHR(EGLDisplay display, EGLSyncKHR sync, EGLint attribute, EGLint* value) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    return pass(mesa()->egl.getSyncAttrib(display, sync, attribute, value));
}

EGLImageKHR eglCreateImageKHR(EGLDisplay display, EGLContext context, EGLenum target, EGLClientBuffer buffer,
                              const EGLint* attributes) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLImageKHR);
    // Only native buffers are handled here; images of other sources, such as textures, are made by
    // Mesa from the widened list.
    if (target != EGL_NATIVE_BUFFER_ANDROID) {
        const std::vector<EGLAttrib> list = widen(attributes);
        return pass(mesa()->egl.createImage(display, context, target, buffer, list.data()));
    }
    // A native buffer belongs to no context, so EGL wants EGL_NO_CONTEXT with this target.
    if (context)
        return refuse<EGLImageKHR>(EGL_BAD_CONTEXT);
    const auto* native = platform::NativeBuffer::fromClientBuffer(buffer);
    if (!native || !native->pixels)
        return refuse<EGLImageKHR>(EGL_BAD_PARAMETER);
    const EGLImageKHR image = platform::NativeImages::instance().create(*native);
    return image ? accept(image) : refuse<EGLImageKHR>(EGL_BAD_ALLOC);
}

EGLBoolean eglDestroyImageKHR(EGLDisplay display, EGLImageKHR image) {
    REFUSE_WHEN_OBSTRUCTED(display, EGLBoolean);
    // Images of native buffers and Mesa's own share one handle type, so NativeImages is asked
    // first and what it does not take goes to Mesa.
    if (platform::NativeImages::instance().destroy(image))
        return accept(EGLBoolean(EGL_TRUE));
    return pass(mesa()->egl.destroyImage(display, image));
}

__eglMustCastToProperFunctionPointerType eglGetProcAddress(const char* name) {
    lastError = EGL_SUCCESS;
    // A name can be hidden by itself or through its extension. Null is the whole answer in both
    // cases, and the error stays EGL_SUCCESS.
    if (isMissing(name) || belongsToMissingExtension(name))
        return nullptr;
    if (std::string_view(name).starts_with("gl"))
        return platform::findGlFunction(name);
    // Looked up in this library and not in Mesa's, whose functions would not understand the
    // surface handles given out here. A name that is not exported gives null.
    return reinterpret_cast<__eglMustCastToProperFunctionPointerType>(dlsym(ownLibrary(), name));
}
}
