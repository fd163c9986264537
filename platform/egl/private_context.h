#pragma once

// A context of the stand-in's own, which shares nothing with the application's: it reads, clears and writes
// pixels without touching any state that an application set. One thread at a time uses it.

#include <mutex>

#include "platform/egl/mesa.h"

namespace platform {

// What Mesa has bound to the calling thread.
struct Binding {
    EGLContext context = EGL_NO_CONTEXT;
    EGLSurface draw = EGL_NO_SURFACE;
    EGLSurface read = EGL_NO_SURFACE;

    static Binding current();
    bool bind() const;
};

class ZEL_PLATFORM_EXPORT PrivateContext {
public:
    explicit PrivateContext(EGLConfig config);
    ~PrivateContext();
    PrivateContext(const PrivateContext&) = delete;
    PrivateContext& operator=(const PrivateContext&) = delete;

    // Binds the context, with a surface to draw into or none, and in the end what was bound before. What the
    // thread's context had begun to draw is finished first: the driver orders nothing between contexts.
    class ZEL_PLATFORM_EXPORT Use {
    public:
        Use(PrivateContext& owner, EGLSurface surface);
        ~Use();
        Use(const Use&) = delete;
        Use& operator=(const Use&) = delete;

        void moveTo(EGLSurface surface);

        Binding before; // may be changed to bind something else in the end

    private:
        PrivateContext& owner;
        std::lock_guard<std::mutex> lock;
    };

private:
    EGLContext context;
    std::mutex mutex;
};

} // namespace platform
