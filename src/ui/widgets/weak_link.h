#pragma once

// A weak reference that is empty most of the time, as the ways of touch, hover and focus through a widget
// are. Unlike a WeakPtr it allocates nothing when it is emptied, or locked while empty.

#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

template <typename T>
class WeakLink {
public:
    void set(const WeakPtr<T>& object) {
        target = object;
        linked = true;
    }
    void clear() { linked = false; }

    [[nodiscard]] SmartPtr<T> lock() const { return linked ? target.lock() : emptyPointer<T>(); }
    // Locks and clears.
    [[nodiscard]] SmartPtr<T> take() {
        const SmartPtr<T> object = lock();
        clear();
        return object;
    }
    // False for null.
    template <typename U>
    [[nodiscard]] bool leadsTo(const U* object) const {
        return object != nullptr && lock().get() == object;
    }

private:
    WeakPtr<T> target = emptyPointer<T>();
    bool linked = false;
};

} // namespace Mirath::UIEngine
