#pragma once

// Where the renderer hangs its GPU-side companion of a model object. The renderer makes, validates and
// releases caches on its own thread; the model object, on whatever thread changes or destroys it, only says
// that its cache is out of date or that it has let the cache go.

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

protected:
    // Buffers change while they are drawn: cleared before the model object is read, and set again when
    // validation fails, or a change made meanwhile would be lost.
    std::atomic<bool> invalid = true;

private:
    friend class CacheSlot;

    std::atomic<bool> replaced = false;
};

// The one attachment point that every model object with a cache carries. Only `invalidate` and `isWaiting`
// may be called while another thread attaches or detaches.
class CacheSlot : private System::NonCopyable {
public:
    CacheSlot() = default;
    ~CacheSlot() { detach(); }

    [[nodiscard]] const SmartPtr<Cache>& get() const { return cache; }
    // For objects whose cache changes on another thread than the one that asks.
    [[nodiscard]] SmartPtr<Cache> getShared() const;

    // The cache held before is told first. Attaching the same cache again does nothing.
    void set(const SmartPtr<Cache>& next);
    void invalidate();
    // Whether its cache has yet to follow a change.
    [[nodiscard]] bool isWaiting() const;
    // Trades the caches of two slots and tells nobody.
    void exchange(CacheSlot& other);
    // Tells the cache that its object is going. The destructor does it too; destructors that must tell the
    // cache before anybody else call it first.
    void detach() { letGo(false); }

private:
    void letGo(bool replaced);

    SmartPtr<Cache> cache;
    bool detached = false; // `cache` was told; it may answer by emptying this slot
    mutable Runtime::FastMutex mutex;
};

} // namespace Mirath::EngineModel
