#pragma once

// The GPU caches that end together: those of one renderer, or those that all renderers of a share group use.
// Model objects let go of caches on any thread; they are destroyed when a frame of such a renderer begins.
// Caches hold their registry, which outlives its renderers and then takes nothing back.

#include "core/runtime/fast_mutex.h"
#include "core/runtime/mutex.h"
#include "core/system/non_copyable.h"
#include "core/system/smart_ptr.h"

#include <pthread.h>

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace Mirath::GraphicsEngine {

class RenderCacheImpl;
class RenderOpenGL;

// Held from finding that a model object has no cache until it has one: the threads of two surfaces may meet
// it at the same time. One for the process.
[[nodiscard]] Runtime::LockGuard<Runtime::FastMutex> lockCacheCreation();

class CacheRegistry : private System::NonCopyable {
public:
    void registerCache(const System::SmartPtr<RenderCacheImpl>& cache);
    // Queues a cache that its model object has let go of, once. One that lives on may still be drawn.
    void releaseCache(RenderCacheImpl& cache, bool modelLivesOn);

    // True when others may have deleted GL objects since the renderer's last frame, or may do so in this one.
    [[nodiscard]] bool beginFrame(const RenderOpenGL& render);
    void endFrame(const RenderOpenGL& render);
    // Destroys what was released and no frame of another renderer can use. The context is current.
    void killDeadCaches(RenderOpenGL& render);
    // Whether several renderers draw with these caches.
    [[nodiscard]] bool isShared() const { return shared; }

    // The renderer ends. The caches stay for the others.
    void leave(const RenderOpenGL& render);
    // Releases all caches, with a context current that knows them. Later releases do nothing.
    void close(RenderOpenGL& render);

    // Held while a cache forgets its model object, which the thread that lets go and the renderer's do.
    [[nodiscard]] Runtime::LockGuard<Runtime::Mutex> lockModels() {
        return Runtime::LockGuard<Runtime::Mutex>(modelsMutex);
    }

    [[nodiscard]] std::size_t getLiveCount() const;

    // Grows when an object that lives on has lost a cache: no command list in the process that was recorded
    // before may be used any more, since it may name that cache.
    [[nodiscard]] static std::uint64_t getRecallCount();

private:
    struct Live {
        System::SmartPtr<RenderCacheImpl> cache;
        const void* vtable; // as it was at registration
    };
    struct Dead {
        RenderCacheImpl* cache;
        std::uint64_t time;
        pthread_t thread;
    };
    struct Frame {
        const RenderOpenGL* render;
        std::uint64_t time; // of its beginning; the last time of all between two frames
    };

    [[nodiscard]] Live remove(RenderCacheImpl& cache);
    [[nodiscard]] std::vector<Live> takeDeadCaches(const RenderOpenGL& render);
    static void checkVtable(const Live& live, const char* where);

    Runtime::Mutex modelsMutex;
    mutable Runtime::Mutex mutex; // guards the rest
    std::vector<Live> liveCaches;
    std::vector<Dead> deadCaches; // in the order of their release
    std::vector<Frame> frames;    // the last of each renderer
    std::uint64_t time = 0;       // counts releases and frames
    const RenderOpenGL* lastUser = nullptr;
    bool closed = false;
    std::atomic<bool> shared = false; // there are several frames
};

} // namespace Mirath::GraphicsEngine
