/*
 * Opens one OpenGL ES library for the process and remembers its version. loadLibrary() tries the
 * files that the strategy permits and throws if none opens. loadedVersion also serves as the sign
 * that loading is done: from then on loadLibrary() returns at once and setLoadStrategy() throws.
 */
#include "renderer/context/gles_library.h"

#include "core/logging/log_always.h"
#include "core/runtime/fast_mutex.h"
#include "core/system/platform_path.h"
#include "renderer/exception.h"
#include "renderer/gl_loader/gles_loader.h"

#include <atomic>

namespace Mirath::GraphicsEngine {

namespace {

int loadStrategy = GLESLoadAutomatic;
std::atomic<int> loadedVersion = GLESNotLoaded; // renderers correct it while workers make their contexts

bool loadVersion(GLESVersion version, const char* name, const char* path) {
    if (loadGLESLibrary(System::getPlatformPath(path).c_str()) != 0)
        return false;
    // Stored after the load has succeeded, since other threads skip the lock as soon as they see
    // it.
    loadedVersion = version;
    Logging::logAlways(Logging::Priority::Debug, "Core",
                       "glproxy: loaded OpenGL ES shared library version: %s (%s)", name, path);
    return true;
}

} // namespace

void loadLibrary() {
    if (loadedVersion != GLESNotLoaded)
        return;
    // Two surfaces may make their first contexts at the same time.
    static auto& mutex = *new Runtime::FastMutex;
    const Runtime::LockGuard lock(mutex);
    // Another thread may have loaded the library while this one waited for the lock.
    if (loadedVersion != GLESNotLoaded)
        return;
    // GLESLoadAutomatic passes both tests and so can fall back to version 2. GLESLoadVersion3
    // passes just this one, and a failure then ends in the exception.
    if (loadStrategy != GLESLoadVersion2 && loadVersion(GLESVersion3, "3", "/system/lib64/libGLESv3.so"))
        return;
    if (loadStrategy != GLESLoadVersion3 && loadVersion(GLESVersion2, "2", "/system/lib64/libGLESv2.so"))
        return;
    Logging::logAlways(Logging::Priority::Debug, "Core", "glproxy: couldn't load OpenGL ES shared library");
    throw Exception(Exception::IllegalState, "Failed to load OpenGL ES library");
}

void setLoadStrategy(int strategy) {
    if (loadedVersion != GLESNotLoaded)
        throw Exception(Exception::IllegalState,
                        "Can not change load strategy when Open GL ES library is already loaded");
    loadStrategy = strategy;
}

int getLoadStrategy() {
    return loadStrategy;
}

void setLoadedVersion(int version) {
    loadedVersion = version;
}

int getLoadedVersion() {
    return loadedVersion;
}

} // namespace Mirath::GraphicsEngine
