#pragma once

// A property that the renderer turns into GPU state: a texture, shader, program or render state. Owners and
// threads as for Property.

#include "scene_model/cache.h"
#include "scene_model/properties/property.h"

namespace Mirath::EngineModel {

class CachableProperty : public Property {
public:
    CachableProperty() = default;

    [[nodiscard]] virtual const SmartPtr<Cache>& getCache() const { return cache.get(); }
    virtual void setCache(const SmartPtr<Cache>& next) { cache.set(next); }
    virtual void invalidateCache() { cache.invalidate(); }
    virtual void invalidate() { invalidateCache(); }

protected:
    // The cache stays with the object it was made for.
    CachableProperty(const CachableProperty& source) : Property(source) {}
    CachableProperty& operator=(const CachableProperty&) { return *this; }

    // First in the destructor of a kind that its caches ask on other threads: until then it must be whole.
    void detachCaches() { cache.detach(); }

    // What every setter does once the new value is stored: listeners already find the cache out of date.
    void valueChanged() {
        invalidateCache();
        notifyListeners();
    }

private:
    CacheSlot cache;
};

} // namespace Mirath::EngineModel
