#pragma once

// What the tests of the scene model put in the place of the renderer and of listeners.

#include "scene_model/properties/cachable_property.h"

#include <utility>

namespace Mirath::EngineModel {

class FakeCache : public Cache {
public:
    void validate() { invalid = false; }
    void onDetach() override { ++detachCount; }

    int detachCount = 0;
};

template <typename Subject>
class CountingListener : public System::Listener<Subject*> {
public:
    void onNotify(Subject* subject) override {
        ++count;
        last = subject;
    }

    // The notifications since the last call.
    int take() { return std::exchange(count, 0); }

    int count = 0;
    Subject* last = nullptr;
};

// Listens to a cachable property that has a valid cache.
class CachedPropertyWatch : public System::Listener<Property*> {
public:
    explicit CachedPropertyWatch(CachableProperty& property) : property(property) {
        property.setCache(cache);
        property.addListener(this);
        cache->validate();
    }
    ~CachedPropertyWatch() override { property.removeListener(this); }

    void onNotify(Property*) override {
        ++count;
        invalidatedFirst = invalidatedFirst && !cache->isValid();
    }

    // How often listeners were told since the last call.
    int take() {
        cache->validate();
        return std::exchange(count, 0);
    }

    SmartPtr<FakeCache> cache{new FakeCache};
    bool invalidatedFirst = true;

private:
    CachableProperty& property;
    int count = 0;
};

} // namespace Mirath::EngineModel
