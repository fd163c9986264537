#pragma once

// The way of released caches back to their renderer. Caches on any thread hold it; it outlives the renderer,
// and then leads nowhere.

#include "core/runtime/mutex.h"

namespace Mirath::GraphicsEngine {

class RenderCacheImpl;
class RenderOpenGL;

class RenderLink {
public:
    explicit RenderLink(RenderOpenGL& render) : render(&render) {}

    // Does nothing for a cache that was released before.
    void releaseCache(RenderCacheImpl& cache);

    // Called first when the renderer is destroyed; returns when no other thread is inside releaseCache.
    void close();

    // Held while a cache forgets its model object, which the thread that lets go and the renderer's do.
    [[nodiscard]] Runtime::LockGuard<Runtime::Mutex> lock() {
        return Runtime::LockGuard<Runtime::Mutex>(mutex);
    }

private:
    Runtime::Mutex mutex;
    RenderOpenGL* render;
};

} // namespace Mirath::GraphicsEngine
