#pragma once

// Every GPU cache of one renderer. Caches are released on any thread and destroyed only on the render thread,
// at the start of the next frame. Part of the renderer.

#include "core/runtime/fast_mutex.h"
#include "core/runtime/mutex.h"
#include "core/system/smart_ptr.h"

#include <pthread.h>

#include <atomic>
#include <cstddef>
#include <unordered_map>
#include <vector>

namespace Mirath::GraphicsEngine {

class RenderCacheImpl;
class RenderLink;
class RenderOpenGL;

// Held from finding that a model object has no cache until it has one: the threads of two surfaces may meet
// it at the same time. One for the process.
[[nodiscard]] Runtime::LockGuard<Runtime::FastMutex> lockCacheCreation();

class CacheRegistry {
public:
    explicit CacheRegistry(RenderOpenGL& render);
    ~CacheRegistry(); // releases every cache; the context is current

    [[nodiscard]] const System::SmartPtr<RenderLink>& getLink() const { return link; }

    // The thread of the first frame; its releases take no lock.
    void recordRenderThread();

    void registerCache(const System::SmartPtr<RenderCacheImpl>& cache);

    // Queues a cache that its model object has let go of. Any thread.
    void releaseCache(RenderCacheImpl* cache);

    // Takes over a cache that another renderer built for this one. Builder threads.
    void registerDedicatedCache(const System::SmartPtr<RenderCacheImpl>& cache);
    // Makes such a cache an ordinary one the first time the render thread meets it.
    void adoptDedicatedCache(RenderCacheImpl& cache);
    // Before the renderer uses a cache that it found on a model object. Throws for that of another renderer
    // whose GL objects this context does not know.
    void admit(RenderCacheImpl& cache);

    // Releases and destroys what was released since the last frame.
    void killDeadCaches();

    [[nodiscard]] std::size_t getLiveCount() const { return liveCaches.size(); }

private:
    [[nodiscard]] bool isRenderThread() const;
    void release(RenderCacheImpl& cache);
    void destroy(RenderCacheImpl& cache, const char* where);
    void checkCacheVtable(RenderCacheImpl& cache, const char* where);

    RenderOpenGL& render;
    System::SmartPtr<RenderLink> link;

    // Render thread only.
    std::vector<System::SmartPtr<RenderCacheImpl>> liveCaches;
    std::unordered_map<RenderCacheImpl*, const void*> cacheVtables; // as they were at registration
    std::vector<RenderCacheImpl*> deadCaches;
    pthread_t renderThreadId{};
    std::atomic<bool> renderThreadKnown = false;

    Runtime::Mutex deadCachesMutex; // guards the next member
    std::vector<RenderCacheImpl*> foreignDeadCaches;

    Runtime::Mutex dedicatedCachesMutex; // guards the next two members
    std::unordered_map<RenderCacheImpl*, System::SmartPtr<RenderCacheImpl>> dedicatedCaches;
    std::vector<System::SmartPtr<RenderCacheImpl>> deadDedicatedCaches;
};

} // namespace Mirath::GraphicsEngine
