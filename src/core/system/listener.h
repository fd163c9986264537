#pragma once

// The observer pair: an observable object carries a ListenerHolder, whoever wants to hear of its changes is a
// Listener. Listeners are not owned and remove themselves before they go. The pair has no lock: the subject's
// owner keeps registration, removal and notification of one holder on one thread at a time.

#include <algorithm>
#include <cstddef>
#include <vector>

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

    virtual ~ListenerHolder() {
        for (Walk* walk = innermostWalk; walk != nullptr; walk = walk->outer)
            walk->holder = nullptr;
    }

    void addListener(Listener<T>* listener) {
        if (listener != nullptr && std::find(listeners.begin(), listeners.end(), listener) == listeners.end())
            listeners.push_back(listener);
    }

    void removeListener(Listener<T>* listener) {
        const auto entry = std::find(listeners.begin(), listeners.end(), listener);
        if (entry == listeners.end())
            return;
        const auto index = static_cast<std::size_t>(entry - listeners.begin());
        listeners.erase(entry);
        for (Walk* walk = innermostWalk; walk != nullptr; walk = walk->outer)
            walk->onRemoved(index);
    }

protected:
    void notifyListeners(T subject) {
        forEachListener([subject](Listener<T>& listener) { listener.onNotify(subject); });
    }

    // For subjects that make a command of its own for each listener. A listener may add and remove listeners
    // or destroy this holder: those removed are not called any more, those added are first called next time.
    template <typename Notify>
    void forEachListener(Notify notify) {
        if (listeners.empty())
            return;
        Walk walk(*this);
        while (Listener<T>* listener = walk.next())
            notify(*listener);
    }

private:
    // One notification that is under way; it lives on the notifying function's stack. The compiler does not
    // see that the destructor takes its address out of the holder again.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdangling-pointer"
    struct Walk {
        explicit Walk(ListenerHolder& walked)
            : holder(&walked), outer(walked.innermostWalk), end(walked.listeners.size()) {
            walked.innermostWalk = this;
        }

        ~Walk() {
            if (holder != nullptr)
                holder->innermostWalk = outer;
        }

        Walk(const Walk&) = delete;
        Walk& operator=(const Walk&) = delete;

        Listener<T>* next() {
            return holder != nullptr && position < end ? holder->listeners[position++] : nullptr;
        }

        void onRemoved(std::size_t index) {
            if (index < position)
                --position;
            if (index < end)
                --end;
        }

        ListenerHolder* holder; // null once the holder was destroyed
        Walk* outer;
        std::size_t position = 0;
        std::size_t end;
    };
#pragma GCC diagnostic pop

    std::vector<Listener<T>*> listeners;
    Walk* innermostWalk = nullptr;
};

} // namespace Mirath::System
