#include "scene_model/cache.h"

#include <functional>
#include <utility>

namespace Mirath::EngineModel {

SmartPtr<Cache> CacheSlot::getShared() const {
    const Runtime::LockGuard lock(mutex);
    return cache;
}

void CacheSlot::set(const SmartPtr<Cache>& next) {
    if (next == getShared())
        return;
    SmartPtr<Cache> replaced = next;
    while (true) {
        letGo(true);
        const Runtime::LockGuard lock(mutex);
        if (cache && !detached) // traded in meanwhile
            continue;
        cache.swap(replaced);
        detached = false;
        return;
    }
}

void CacheSlot::invalidate() {
    const Runtime::LockGuard lock(mutex);
    if (cache)
        cache->invalidate();
}

bool CacheSlot::isWaiting() const {
    const Runtime::LockGuard lock(mutex);
    return cache && !cache->isValid();
}

void CacheSlot::exchange(CacheSlot& other) {
    if (&other == this)
        return;
    // In the order of their addresses: the two slots may be exchanged the other way round at the same time.
    const bool inOrder = std::less<>()(this, &other);
    const Runtime::LockGuard outer(inOrder ? mutex : other.mutex);
    const Runtime::LockGuard inner(inOrder ? other.mutex : mutex);
    cache.swap(other.cache);
    std::swap(detached, other.detached);
}

void CacheSlot::letGo(bool replaced) {
    SmartPtr<Cache> held;
    {
        const Runtime::LockGuard lock(mutex);
        if (!cache || detached)
            return;
        detached = true;
        held = cache;
    }
    held->replaced = replaced;
    held->onDetach();
}

} // namespace Mirath::EngineModel
