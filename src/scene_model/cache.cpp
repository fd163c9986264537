/*
 * Keeps a model object's caches as a chain that starts in the slot and runs through `Cache::next`.
 * The mutex guards the chain and the `detached` marks, but `onDetach` runs outside it, since a
 * cache may answer by calling the slot again. The chain can therefore change during each such
 * call, and the loops in `set` and `detach` start over from its head.
 */
#include "scene_model/cache.h"

#include <functional>
#include <utility>

namespace Mirath::EngineModel {

SmartPtr<Cache> CacheSlot::getShared() const {
    const Runtime::LockGuard lock(mutex);
    return cache;
}

// The pointer to the cache that makes room for one of `owner`, or the empty one at the end.
SmartPtr<Cache>& CacheSlot::findPlace(const void* owner) {
    // The caller holds the mutex. With owners A and B in the chain, B stops at the second link and
    // C at the empty end; a null owner stops at the head.
    SmartPtr<Cache>* place = &cache;
    while (*place && owner != nullptr && (*place)->getOwner() != nullptr && (*place)->getOwner() != owner)
        place = &(*place)->next;
    return *place;
}

void CacheSlot::set(const SmartPtr<Cache>& added) {
    const void* const owner = added ? added->getOwner() : nullptr;
    while (true) {
        SmartPtr<Cache> former; // ends after the lock
        {
            const Runtime::LockGuard lock(mutex);
            SmartPtr<Cache>& place = findPlace(owner);
            if (place == added)
                return;
            former = place;
            // A cache is unlinked only once it has been told, so an occupied place takes two
            // passes: mark and tell, then replace.
            if (!former || former->detached) {
                SmartPtr<Cache> rest;
                if (former)
                    rest.swap(former->next);
                if (added) {
                    added->detached = false;
                    added->next.swap(rest);
                    place = added;
                    return;
                }
                place.swap(rest);
                continue;
            }
            former->detached = true;
        }
        former->replaced = true;
        former->onDetach();
    }
}

void CacheSlot::invalidate() {
    const Runtime::LockGuard lock(mutex);
    // Runs under the lock, so an override of `invalidate` must not call the slot.
    for (Cache* one = cache.get(); one != nullptr; one = one->getNext())
        one->invalidate();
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
    // Swapping the heads below trades whole chains.
    const Runtime::LockGuard outer(inOrder ? mutex : other.mutex);
    const Runtime::LockGuard inner(inOrder ? other.mutex : mutex);
    cache.swap(other.cache);
}

void CacheSlot::detach() {
    while (true) {
        SmartPtr<Cache> held;
        {
            const Runtime::LockGuard lock(mutex);
            held = cache;
            while (held && held->detached)
                held = held->next;
            if (!held)
                return;
            // Marked before it is told, so no pass tells it twice; it stays in the chain unless it
            // removes itself.
            held->detached = true;
        }
        held->replaced = false;
        held->onDetach();
    }
}

} // namespace Mirath::EngineModel
