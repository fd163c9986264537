#pragma once

// The implementations (factories, as a rule) that threads have registered for themselves. A thread without a
// registration uses that of the thread that created it. Any thread may use it.

#include "core/runtime/mutex.h"
#include "core/runtime/thread_tree.h"
#include "core/system/smart_ptr.h"

#include <map>

namespace Mirath::Runtime {

template <typename T>
class Manager {
public:
    virtual ~Manager() = default;

    // Replaces an earlier registration of the thread.
    void set(const System::SmartPtr<T>& implementation, ThreadKey threadId) {
        System::SmartPtr<T> replaced = implementation; // let go after the lock
        LockGuard guard(mutex);
        registrations[threadId].swap(replaced);
    }

    // The registration of the thread, else of its nearest ancestor that has one, else an empty pointer.
    [[nodiscard]] System::SmartPtr<T> get(ThreadKey threadId) {
        LockGuard guard(mutex);
        if (const auto own = registrations.find(threadId); own != registrations.end())
            return own->second;
        for (const ThreadKey ancestor : ThreadTree::getInstance().getAncestors(threadId)) {
            if (const auto inherited = registrations.find(ancestor); inherited != registrations.end())
                return inherited->second;
        }
        return System::SmartPtr<T>();
    }

private:
    Mutex mutex; // outlives the registrations, whose destructors may still ask for one
    std::map<ThreadKey, System::SmartPtr<T>> registrations;
};

} // namespace Mirath::Runtime
