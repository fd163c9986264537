#pragma once

// Starts the engine, binds further threads to the UI thread, and gives surfaces something to draw on. The
// thread of the first one is the UI thread for the life of the process. Its proxy owns it; its end stops
// nothing.

#include "api/render/render_callbacks.h"
#include "api/vi/surface.h"

#include <android/native_window.h>
#include <jni.h>
#include <memory>

namespace Qenx {

class VIContextImpl;

class VIContext : private Mirath::System::NonCopyable {
public:
    // The provider may be null. A later context needs the UI thread or an attached one.
    VIContext(jobject applicationContext, IRenderDataProvider* provider);
    ~VIContext();

    // On the thread that is meant; nothing on the UI thread. A thread stays bound after it is detached, but
    // finds the UI thread's factories no more.
    void attachCurrentThread();
    void detachCurrentThread();

    // Takes over one reference to the window. False for null, and for a surface that is destroyed.
    bool attachToNativeWindow(VISurface& surface, ANativeWindow* window,
                              const SurfaceConfiguration& configuration);
    // Off-screen, sharing the textures of another surface.
    void attachToSurface(VISurface& surface, const VISurface& sharing, int width, int height,
                         const SurfaceConfiguration& configuration);
    void detachFromNativeWindow(VISurface& surface);

private:
    std::unique_ptr<VIContextImpl> impl;
};

} // namespace Qenx
