#pragma once

// The observer pair: an observable object carries a ListenerHolder, whoever wants to hear of its changes is a
// Listener. Listeners are not owned and remove themselves before they go. The pair has no lock: the subject's
// owner keeps registration, removal and notification of one holder on one thread at a time.

#include "core/system/pointer_list.h"

namespace Mirath::System {

// `T` is a pointer: to the object that changed, or to a command that tells of the change.
template <typename T>
class Listener {
public:
    virtual ~Listener() = default;

    // A command is gone when the call returns.
    virtual void onNotify(T /*subject*/) {}
};

template <typename T>
class ListenerHolder {
public:
    ListenerHolder() = default;

    // Listeners belong to the object that they registered with: they never travel with a copied value.
    ListenerHolder(const ListenerHolder&) noexcept {}
    ListenerHolder& operator=(const ListenerHolder&) noexcept { return *this; }

    virtual ~ListenerHolder() = default;

    void addListener(Listener<T>* listener) { listeners.add(listener); }
    void removeListener(Listener<T>* listener) { listeners.remove(listener); }

protected:
    void notifyListeners(T subject) {
        forEachListener([subject](Listener<T>& listener) { listener.onNotify(subject); });
    }

    // For subjects that make a command of its own for each listener. A listener may add and remove listeners
    // or destroy this holder: those removed are not called any more, those added are first called next time.
    template <typename Notify>
    void forEachListener(Notify notify) {
        listeners.forEach<Listener<T>>(notify);
    }

private:
    PointerList listeners;
};

} // namespace Mirath::System
