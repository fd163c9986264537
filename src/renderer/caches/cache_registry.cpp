#include "renderer/caches/cache_registry.h"

#include "core/logging/log_always.h"
#include "renderer/caches/render_cache.h"
#include "scene_model/recording_epoch.h"

#include <algorithm>
#include <atomic>
#include <cstring>
#include <limits>
#include <utility>

namespace Mirath::GraphicsEngine {

namespace {

constexpr std::uint64_t noFrame = std::numeric_limits<std::uint64_t>::max();

std::atomic<std::uint64_t> recallCount = 0;

// Identifies the object's class for as long as nobody writes over it.
const void* getVtable(const RenderCacheImpl& cache) {
    const void* vtable = nullptr;
    std::memcpy(&vtable, static_cast<const void*>(&cache), sizeof(vtable));
    return vtable;
}

} // namespace

Runtime::LockGuard<Runtime::FastMutex> lockCacheCreation() {
    // Never destroyed: a surface may draw while the process exits.
    static auto& mutex = *new Runtime::FastMutex;
    return Runtime::LockGuard(mutex);
}

void CacheRegistry::registerCache(const System::SmartPtr<RenderCacheImpl>& cache) {
    const Runtime::LockGuard lock(mutex);
    cache->registryIndex = static_cast<std::uint32_t>(liveCaches.size());
    liveCaches.push_back({cache, getVtable(*cache)});
}

void CacheRegistry::releaseCache(RenderCacheImpl& cache, bool modelLivesOn) {
    if (cache.orphaned || cache.handedBack.exchange(true))
        return;
    // From here on nobody finds the cache. Frames that begin after its release are not waited for, so they
    // must know of the recall.
    if (modelLivesOn) {
        ++recallCount;
        EngineModel::RecordingEpoch::advance();
    }
    const Runtime::LockGuard lock(mutex);
    if (!closed)
        deadCaches.push_back({&cache, ++time, pthread_self()});
}

bool CacheRegistry::beginFrame(const RenderOpenGL& render) {
    const Runtime::LockGuard lock(mutex);
    const auto frame = std::ranges::find(frames, &render, &Frame::render);
    if (frame != frames.end())
        frame->time = ++time;
    else
        frames.push_back({&render, ++time});
    shared = frames.size() > 1;
    return std::exchange(lastUser, &render) != &render || shared;
}

void CacheRegistry::endFrame(const RenderOpenGL& render) {
    const Runtime::LockGuard lock(mutex);
    const auto frame = std::ranges::find(frames, &render, &Frame::render);
    if (frame != frames.end())
        frame->time = noFrame;
}

void CacheRegistry::leave(const RenderOpenGL& render) {
    const Runtime::LockGuard lock(mutex);
    std::erase_if(frames, [&render](const Frame& frame) { return frame.render == &render; });
    shared = frames.size() > 1;
    lastUser = nullptr;
}

void CacheRegistry::killDeadCaches(RenderOpenGL& render) {
    // What a cache holds on to may be the last owner of further model objects, whose caches then join the
    // list.
    while (true) {
        // Threads that release caches never wait for GL.
        const std::vector<Live> dying = takeDeadCaches(render);
        if (dying.empty())
            return;
        for (const Live& one : dying)
            one.cache->release(render);
    }
}

// A frame of another renderer may still use what was released after it began.
std::vector<CacheRegistry::Live> CacheRegistry::takeDeadCaches(const RenderOpenGL& render) {
    std::vector<Live> taken;
    const Runtime::LockGuard lock(mutex);
    std::uint64_t oldestFrame = noFrame;
    for (const Frame& frame : frames) {
        if (frame.render != &render)
            oldestFrame = std::min(oldestFrame, frame.time);
    }
    const auto end = std::ranges::lower_bound(deadCaches, oldestFrame, {}, &Dead::time);
    for (auto dead = deadCaches.begin(); dead != end; ++dead) {
        taken.push_back(remove(*dead->cache));
        const bool isOwnThread = pthread_equal(dead->thread, pthread_self()) != 0;
        checkVtable(taken.back(), isOwnThread ? "killDeadCaches" : "killDeadCaches (thread specific)");
    }
    deadCaches.erase(deadCaches.begin(), end);
    return taken;
}

void CacheRegistry::close(RenderOpenGL& render) {
    std::vector<Live> ended;
    {
        const Runtime::LockGuard lock(mutex);
        closed = true;
        deadCaches.clear();
        ended.swap(liveCaches);
        for (const Live& live : ended)
            live.cache->orphaned = true;
    }
    for (const Live& live : ended) {
        checkVtable(live, "RenderOpenGL destructor 1");
        live.cache->release(render);
    }
}

// The last cache takes the place of the removed one.
CacheRegistry::Live CacheRegistry::remove(RenderCacheImpl& cache) {
    const std::uint32_t index = cache.registryIndex;
    liveCaches.back().cache->registryIndex = index;
    std::swap(liveCaches[index], liveCaches.back());
    Live removed = std::move(liveCaches.back());
    liveCaches.pop_back();
    return removed;
}

// Before the cache is used for the last time: a bad table may well end the process.
void CacheRegistry::checkVtable(const Live& live, const char* where) {
    if (const void* const real = getVtable(*live.cache); real != live.vtable)
        Logging::logAlways(Logging::Priority::Debug, "Core",
                           "Memory corruption has beed occuired in %s. Bad vtable pointer: origin=%p, "
                           "real=%p\n",
                           where, live.vtable, real);
}

std::size_t CacheRegistry::getLiveCount() const {
    const Runtime::LockGuard lock(mutex);
    return liveCaches.size();
}

std::uint64_t CacheRegistry::getRecallCount() {
    return recallCount;
}

} // namespace Mirath::GraphicsEngine
