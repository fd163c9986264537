#pragma once

// A weak reference for the ways of touch, hover and focus through a widget, which are taken and compared.

#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

template <typename T>
class WeakLink {
public:
    void set(const WeakPtr<T>& object) { target = object; }
    void clear() { target.reset(); }

    [[nodiscard]] SmartPtr<T> lock() const { return target.lock(); }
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
    WeakPtr<T> target;
};

} // namespace Mirath::UIEngine
