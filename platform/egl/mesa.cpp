#include "platform/egl/mesa.h"

#include <android/log.h>
#include <dlfcn.h>
#include <malloc.h>

#include <memory>
#include <mutex>

namespace platform {

namespace {

constexpr const char* MISSING_DRIVER =
    "No OpenGL ES driver: %s. Install the Debian packages libegl1, libgles2 and libgl1-mesa-dri.";

template <typename Function>
void find(void* library, Function& slot, const char* name) {
    slot = reinterpret_cast<Function>(dlsym(library, name));
}

void findEgl(void* library, EglFunctions& egl) {
    find(library, egl.chooseConfig, "eglChooseConfig");
    find(library, egl.createContext, "eglCreateContext");
    find(library, egl.createImage, "eglCreateImage");
    find(library, egl.createPbufferSurface, "eglCreatePbufferSurface");
    find(library, egl.destroyContext, "eglDestroyContext");
    find(library, egl.destroyImage, "eglDestroyImage");
    find(library, egl.destroySurface, "eglDestroySurface");
    find(library, egl.getConfigAttrib, "eglGetConfigAttrib");
    find(library, egl.getConfigs, "eglGetConfigs");
    find(library, egl.getCurrentContext, "eglGetCurrentContext");
    find(library, egl.getCurrentSurface, "eglGetCurrentSurface");
    find(library, egl.getError, "eglGetError");
    find(library, egl.getPlatformDisplay, "eglGetPlatformDisplay");
    find(library, egl.getProcAddress, "eglGetProcAddress");
    find(library, egl.initialize, "eglInitialize");
    find(library, egl.makeCurrent, "eglMakeCurrent");
    find(library, egl.queryContext, "eglQueryContext");
    find(library, egl.queryString, "eglQueryString");
    find(library, egl.querySurface, "eglQuerySurface");
    const auto extension = [&](auto& slot, const char* name) {
        slot = reinterpret_cast<std::remove_reference_t<decltype(slot)>>(egl.getProcAddress(name));
    };
    extension(egl.createSync, "eglCreateSyncKHR");
    extension(egl.destroySync, "eglDestroySyncKHR");
    extension(egl.clientWaitSync, "eglClientWaitSyncKHR");
    extension(egl.waitSync, "eglWaitSyncKHR");
    extension(egl.getSyncAttrib, "eglGetSyncAttribKHR");
}

// The library exports the core functions only; EGL knows the others.
void findGl(void* library, const EglFunctions& egl, GlFunctions& gl) {
#define GL_ENTRY(result, name, parameters, arguments)                                                        \
    find(library, gl.name, #name);                                                                           \
    if (!gl.name)                                                                                            \
        gl.name = reinterpret_cast<decltype(gl.name)>(egl.getProcAddress(#name));
#include "gl_entry_points.inc"
#undef GL_ENTRY
}

// Before it touches a texture or a buffer, the software driver searches what all other contexts are drawing,
// without a lock, and crashes when one of them is just adding to that. So one thread at a time is let in.
constinit std::mutex driverMutex;
constinit Mesa unguarded;

template <auto TABLE, auto FUNCTION, typename Result, typename... Arguments>
void guard(Result (*&slot)(Arguments...)) {
    if (slot == nullptr)
        return;
    slot = [](Arguments... arguments) {
        const std::lock_guard lock(driverMutex);
        return (unguarded.*TABLE.*FUNCTION)(arguments...);
    };
}

template <auto... FUNCTIONS>
void guardEgl(EglFunctions& egl) {
    (guard<&Mesa::egl, FUNCTIONS>(egl.*FUNCTIONS), ...);
}

void letOneThreadIn(Mesa& driver) {
    unguarded = driver;
#define GL_ENTRY(result, name, parameters, arguments) guard<&Mesa::gl, &GlFunctions::name>(driver.gl.name);
#include "gl_entry_points.inc"
#undef GL_ENTRY
    guardEgl<&EglFunctions::createContext, &EglFunctions::createImage, &EglFunctions::createPbufferSurface,
             &EglFunctions::createSync, &EglFunctions::destroyContext, &EglFunctions::destroyImage,
             &EglFunctions::destroySurface, &EglFunctions::makeCurrent>(driver.egl);

    // Whoever only waits keeps nobody out.
    driver.gl.glClientWaitSync = unguarded.gl.glClientWaitSync;
    driver.gl.glFinish = [] {
        mesa()->gl.glFlush();
        unguarded.gl.glFinish();
    };
}

// The software driver takes and frees megabytes in every frame. On any thread but the first, the allocator
// would hand them back to the system each time, and the page faults cost many times what the drawing does.
void keepFreedMemory() {
    constexpr int megabyte = 1 << 20;
    mallopt(M_TRIM_THRESHOLD, 256 * megabyte);
    mallopt(M_MMAP_THRESHOLD, 32 * megabyte);
    mallopt(M_TOP_PAD, 64 * megabyte);
}

std::unique_ptr<const Mesa> openMesa() {
    keepFreedMemory();
    void* eglLibrary = dlopen("libEGL.so.1", RTLD_LAZY | RTLD_LOCAL);
    void* glLibrary = eglLibrary ? dlopen("libGLESv2.so.2", RTLD_LAZY | RTLD_LOCAL) : nullptr;
    if (!glLibrary) {
        __android_log_print(ANDROID_LOG_ERROR, "libEGL", MISSING_DRIVER, dlerror());
        return nullptr;
    }
    auto found = std::make_unique<Mesa>();
    findEgl(eglLibrary, found->egl);
    found->display = found->egl.getPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, nullptr, nullptr);
    if (!found->display || !found->egl.initialize(found->display, nullptr, nullptr)) {
        __android_log_print(ANDROID_LOG_ERROR, "libEGL", MISSING_DRIVER, "EGL does not start");
        return nullptr;
    }
    findGl(glLibrary, found->egl, found->gl);
    letOneThreadIn(*found);
    return found;
}

} // namespace

const Mesa* mesa() {
    // Never destroyed: threads may draw until the process is gone.
    static const Mesa* const instance = openMesa().release();
    return instance;
}

} // namespace platform
