#pragma once

// Where the renderers hang their GPU-side companions of a model object. A renderer makes, validates and
// releases its caches on its own thread; the model object, on whatever thread changes or destroys it, only
// says that its caches are out of date or that it has let them go.

#include "core/runtime/fast_mutex.h"
#include "core/system/non_copyable.h"
#include "scene_model/fwd.h"

#include <atomic>

namespace Mirath::EngineModel {

class Cache : private System::NonCopyable {
public:
    virtual ~Cache() = default;

    virtual void invalidate() { invalid = true; }
    [[nodiscard]] virtual bool isValid() const { return !invalid; }

    // The model object is gone or has got another cache.
    virtual void onDetach() = 0;
    // Which of the two it was: an object that lives on may still be drawn.
    [[nodiscard]] bool isReplaced() const { return replaced; }

    // Two buffers have traded their caches: from now on this one mirrors `buffer`. A cache that cannot (it
    // was made for another kind of buffer) answers false and is detached. Called with both buffers' data
    // locked.
    [[nodiscard]] virtual bool onSwapped(SolidBufferStrategy& /*buffer*/) { return false; }

    // An object has one cache for each owner. One without an owner makes room for any other.
    [[nodiscard]] virtual const void* getOwner() const { return nullptr; }
    // The same object's cache of another owner. A single surface makes none.
    [[nodiscard]] Cache* getNext() const { return next.get(); }

protected:
    // Buffers change while they are drawn: cleared before the model object is read, and set again when
    // validation fails, or a change made meanwhile would be lost.
    std::atomic<bool> invalid = true;

private:
    friend class CacheSlot;

    std::atomic<bool> replaced = false;
    // Guarded by the slot.
    bool detached = false; // it was told; it may answer by emptying the slot
    SmartPtr<Cache> next;
};

// The one attachment point that every model object with caches carries. Only `invalidate` and `isWaiting` may
// be called while another thread attaches or detaches.
class CacheSlot : private System::NonCopyable {
public:
    CacheSlot() = default;
    ~CacheSlot() { detach(); }

    // The first one; the others follow it.
    [[nodiscard]] const SmartPtr<Cache>& get() const { return cache; }
    // For objects whose cache changes on another thread than the one that asks.
    [[nodiscard]] SmartPtr<Cache> getShared() const;

    // Replaces the cache of the same owner, which is told first; an empty pointer replaces all. Attaching the
    // same cache again does nothing.
    void set(const SmartPtr<Cache>& added);
    void invalidate();
    // Whether its cache has yet to follow a change. For objects whose renderers share one.
    [[nodiscard]] bool isWaiting() const;
    // Trades the caches of two slots and tells nobody.
    void exchange(CacheSlot& other);
    // Tells the caches that their object is going. The destructor does it too; destructors that must tell the
    // caches before anybody else call it first.
    void detach();

private:
    [[nodiscard]] SmartPtr<Cache>& findPlace(const void* owner);

    SmartPtr<Cache> cache;
    mutable Runtime::FastMutex mutex;
};

} // namespace Mirath::EngineModel
