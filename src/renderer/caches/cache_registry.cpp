#include "renderer/caches/cache_registry.h"

#include "core/logging/log_always.h"
#include "renderer/caches/render_cache.h"

#include <cstring>

namespace Mirath::GraphicsEngine {

namespace {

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

CacheRegistry::CacheRegistry(RenderOpenGL& render) : render(render), link(new RenderLink(render)) {}

CacheRegistry::~CacheRegistry() {
    link->close();
    const auto forEachCache = [this](const auto& visit) {
        for (const auto& cache : liveCaches)
            visit(*cache);
        for (const auto& entry : dedicatedCaches)
            visit(*entry.second);
        for (const auto& cache : deadDedicatedCaches)
            visit(*cache);
    };
    forEachCache([](RenderCacheImpl& cache) { cache.orphaned = true; });
    link->recallLentCaches();
    forEachCache([this](RenderCacheImpl& cache) {
        checkCacheVtable(cache, "RenderOpenGL destructor 1");
        cache.release(render);
    });
}

void CacheRegistry::recordRenderThread() {
    if (renderThreadKnown)
        return;
    renderThreadId = pthread_self();
    renderThreadKnown = true;
}

bool CacheRegistry::isRenderThread() const {
    return renderThreadKnown && pthread_equal(renderThreadId, pthread_self()) != 0;
}

void CacheRegistry::registerCache(const System::SmartPtr<RenderCacheImpl>& cache) {
    liveCaches.push_back(cache);
    cacheVtables[cache.get()] = getVtable(*cache);
    cache->registryIndex = liveCaches.size() - 1;
    cache->registered = true;
}

void CacheRegistry::releaseCache(RenderCacheImpl* cache) {
    // Only this thread registers caches, so it may look without a lock.
    if (isRenderThread() && cache->registered) {
        deadCaches.push_back(cache);
        return;
    }
    {
        const Runtime::LockGuard lock(dedicatedCachesMutex);
        if (!cache->registered) {
            const auto entry = dedicatedCaches.find(cache);
            if (entry != dedicatedCaches.end()) {
                deadDedicatedCaches.push_back(entry->second);
                dedicatedCaches.erase(entry);
            }
            return;
        }
    }
    const Runtime::LockGuard lock(deadCachesMutex);
    foreignDeadCaches.push_back(cache);
}

void CacheRegistry::registerDedicatedCache(const System::SmartPtr<RenderCacheImpl>& cache) {
    const Runtime::LockGuard lock(dedicatedCachesMutex);
    cache->link = link;
    cache->registered = false;
    dedicatedCaches.emplace(cache.get(), cache);
}

void CacheRegistry::adoptDedicatedCache(RenderCacheImpl& cache) {
    if (cache.registered)
        return;
    const Runtime::LockGuard lock(dedicatedCachesMutex);
    const auto entry = dedicatedCaches.find(&cache);
    if (entry == dedicatedCaches.end())
        return;
    registerCache(entry->second);
    dedicatedCaches.erase(entry);
}

void CacheRegistry::admit(RenderCacheImpl& cache) {
    if (cache.link == link)
        adoptDedicatedCache(cache);
    else
        link->borrowFrom(*cache.link);
}

void CacheRegistry::killDeadCaches() {
    // What a cache holds on to may be the last owner of further model objects, whose caches then join the
    // list.
    for (std::size_t i = 0; i < deadCaches.size(); ++i)
        destroy(*deadCaches[i], "killDeadCaches");
    deadCaches.clear();

    // The locks are held for a moment only: threads that release caches never wait for GL.
    std::vector<RenderCacheImpl*> foreign;
    {
        const Runtime::LockGuard lock(deadCachesMutex);
        foreign.swap(foreignDeadCaches);
    }
    for (RenderCacheImpl* cache : foreign)
        destroy(*cache, "killDeadCaches (thread specific)");

    std::vector<System::SmartPtr<RenderCacheImpl>> dedicated;
    {
        const Runtime::LockGuard lock(dedicatedCachesMutex);
        dedicated.swap(deadDedicatedCaches);
    }
    for (const auto& cache : dedicated)
        release(*cache);
}

void CacheRegistry::release(RenderCacheImpl& cache) {
    if (cache.stillNamed)
        RenderLink::recallCommandLists();
    cache.release(render);
}

void CacheRegistry::destroy(RenderCacheImpl& cache, const char* where) {
    checkCacheVtable(cache, where);
    release(cache);

    // The last cache takes the place of the destroyed one.
    const std::size_t index = cache.registryIndex;
    liveCaches.back()->registryIndex = index;
    liveCaches[index].swap(liveCaches.back());
    liveCaches.pop_back();
}

// Before the cache is used for the last time: a bad table may well end the process.
void CacheRegistry::checkCacheVtable(RenderCacheImpl& cache, const char* where) {
    const auto entry = cacheVtables.find(&cache);
    if (entry == cacheVtables.end())
        return;
    if (const void* const real = getVtable(cache); real != entry->second)
        Logging::logAlways(Logging::Priority::Debug, "Core",
                           "Memory corruption has beed occuired in %s. Bad vtable pointer: origin=%p, "
                           "real=%p\n",
                           where, entry->second, real);
    cacheVtables.erase(entry);
}

} // namespace Mirath::GraphicsEngine
