#pragma once

// Keeps the one instance of a singleton class: created on first use, destroyed when the process exits, in the
// reverse order of first uses. Using it after that is reported once; the next use starts over.
// Every operation may be called from any thread.

#include "core/runtime/exception.h"
#include "core/runtime/mutex.h"
#include "core/system/smart_ptr.h"

#include <cstdlib>
#include <memory>

namespace Mirath::System {

template <typename T>
class LifetimePolicyAtExit {
public:
    LifetimePolicyAtExit() = delete;

    // T's constructor may be private, with this class as a friend.
    static T& getInstance() {
        Runtime::LockGuard guard(getMutex());
        SmartPtr<T>& instance = getHolder();
        if (!instance)
            instance = SmartPtr<T>(new T);
        return *instance;
    }

    // False when there is no instance to destroy.
    [[nodiscard]] static bool destroyInstance() {
        SmartPtr<T> released;
        {
            Runtime::LockGuard guard(getMutex());
            getHolder().swap(released);
        }
        return static_cast<bool>(released);
    }

    // For singletons with a creation of their own: the pointer to the instance, empty when there is none.
    // The caller holds the mutex.
    static SmartPtr<T>& getHolder() {
        if (holder != nullptr)
            return *holder;
        if (destroyed) {
            destroyed = false;
            throw Runtime::Exception(Runtime::Exception::IllegalState,
                                     "LifetimePolicyAtExit::onDeadReference() - detected a dead reference!");
        }
        auto created = std::make_unique<SmartPtr<T>>();
        std::atexit(&destroyAtExit);
        holder = created.release();
        return *holder;
    }

    // Never destroyed, since singletons are still asked for while the process exits.
    static Runtime::Mutex& getMutex() {
        static Runtime::Mutex& mutex = *new Runtime::Mutex;
        return mutex;
    }

private:
    static void destroyAtExit() {
        // Without the lock: the instance's destructor may wait for threads that use this class.
        static_cast<void>(destroyInstance());
        Runtime::LockGuard guard(getMutex());
        delete holder;
        holder = nullptr;
        destroyed = true;
    }

    static inline SmartPtr<T>* holder = nullptr;
    static inline bool destroyed = false;
};

} // namespace Mirath::System
