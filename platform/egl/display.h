#pragma once

// The one EGL display: how often it was initialised, and which contexts and surfaces exist. As on the device,
// each eglInitialize needs its eglTerminate, and the last one ends whatever the application left. Any thread.

#include <memory>
#include <mutex>
#include <unordered_map>
#include <unordered_set>

#include "platform/egl/surface.h"

namespace platform {

class Display {
public:
    static Display& instance();

    // False without a driver.
    bool initialize();
    void terminate();
    bool isInitialized() const;

    void addContext(EGLContext context);
    bool hasContext(EGLContext context) const;
    bool removeContext(EGLContext context);

    EGLSurface addSurface(std::shared_ptr<Surface> surface);
    std::shared_ptr<Surface> findSurface(EGLSurface handle) const; // null for a handle that is none
    bool removeSurface(EGLSurface handle);

private:
    mutable std::mutex mutex;
    int initialisations = 0;
    std::unordered_set<EGLContext> contexts;
    std::unordered_map<EGLSurface, std::shared_ptr<Surface>> surfaces;
};

} // namespace platform
