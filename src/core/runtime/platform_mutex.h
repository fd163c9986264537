#pragma once

// What Mutex and ConditionVariable share: the platform's recursive mutex on the heap, and the errors of
// platform calls.

#include "core/runtime/exception.h"

#include <memory>
#include <pthread.h>

namespace Mirath::Runtime {

struct DestroyPlatformMutex {
    void operator()(pthread_mutex_t* mutex) const noexcept;
};

using PlatformMutex = std::unique_ptr<pthread_mutex_t, DestroyPlatformMutex>;

// Null when the platform has no mutex left to give.
[[nodiscard]] PlatformMutex createRecursiveMutex();

template <typename Object>
typename Object::pointer requireCreated(const Object& object, const char* text) {
    if (object == nullptr)
        throw Exception(Exception::IllegalState, text);
    return object.get();
}

inline void requireSuccess(int result, const char* text) {
    if (result != 0)
        throw Exception(Exception::OsError, text);
}

} // namespace Mirath::Runtime
