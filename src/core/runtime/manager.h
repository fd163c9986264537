#pragma once

// The implementations (factories, as a rule) that threads have registered for themselves. A thread without a
// registration uses that of the thread that created it. Any thread may use it.

#include "core/runtime/mutex.h"
#include "core/runtime/thread_tree.h"
#include "core/system/smart_ptr.h"

#include <algorithm>
#include <map>
#include <vector>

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
        std::vector<ThreadKey> seen; // reused keys can close a circle
        while (std::find(seen.begin(), seen.end(), threadId) == seen.end()) {
            const auto entry = registrations.find(threadId);
            if (entry != registrations.end())
                return entry->second;
            seen.push_back(threadId);
            threadId = ThreadTree::getInstance().getParent(threadId);
            if (threadId == 0)
                break;
        }
        return System::SmartPtr<T>();
    }

private:
    Mutex mutex; // outlives the registrations, whose destructors may still ask for one
    std::map<ThreadKey, System::SmartPtr<T>> registrations;
};

} // namespace Mirath::Runtime
