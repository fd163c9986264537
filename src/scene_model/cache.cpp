#include "scene_model/cache.h"

#include <utility>

namespace Mirath::EngineModel {

SmartPtr<Cache> CacheSlot::getShared() const {
    const std::lock_guard lock(mutex);
    return cache;
}

void CacheSlot::set(const SmartPtr<Cache>& next) {
    if (next == cache)
        return;
    SmartPtr<Cache> replaced = next;
    detach();
    const std::lock_guard lock(mutex);
    cache.swap(replaced);
    detached = false;
}

void CacheSlot::invalidate() {
    const std::lock_guard lock(mutex);
    if (cache)
        cache->invalidate();
}

void CacheSlot::exchange(CacheSlot& other) {
    if (&other == this)
        return;
    const std::scoped_lock lock(mutex, other.mutex);
    cache.swap(other.cache);
    std::swap(detached, other.detached);
}

void CacheSlot::detach() {
    if (!cache || detached)
        return;
    detached = true;
    const SmartPtr<Cache> held = cache;
    held->onDetach();
}

} // namespace Mirath::EngineModel
