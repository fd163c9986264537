#pragma once

// The way from caches back to their renderer: released ones take it, and other renderers ask it whether they
// may use a cache. Caches on any thread hold it; it outlives the renderer, and then leads nowhere.

#include "core/runtime/mutex.h"

#include <atomic>
#include <cstdint>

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

    // Which contexts know the renderer's GL objects.
    void setShareGroup(std::uint64_t group) { shareGroup = group; }
    // Before this renderer uses a cache of `owner`. Throws unless their contexts share.
    void borrowFrom(RenderLink& owner);
    // Called when the renderer's caches are orphans: command lists of other renderers may name them.
    void recallLentCaches() const;
    // No command list that was recorded so far in the process may be used any more: a cache that it may name
    // ends.
    static void recallCommandLists();
    // Grows with each recall.
    [[nodiscard]] static std::uint64_t getRecallCount();

    // Held while a cache forgets its model object, which the thread that lets go and the renderer's do.
    [[nodiscard]] Runtime::LockGuard<Runtime::Mutex> lock() {
        return Runtime::LockGuard<Runtime::Mutex>(mutex);
    }

private:
    Runtime::Mutex mutex;
    RenderOpenGL* render;
    std::atomic<std::uint64_t> shareGroup = 0;
    std::atomic<bool> mingled = false; // has lent or borrowed a cache
};

} // namespace Mirath::GraphicsEngine
