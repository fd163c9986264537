/*
 * Passes locking on to the platform's mutex and turns any error code into an exception. The
 * constructor throws when there is no mutex, so a constructed object holds one.
 */
#include "core/runtime/mutex.h"

namespace Mirath::Runtime {

Mutex::Mutex() : platformMutex(createRecursiveMutex()) {
    if (platformMutex == nullptr)
        throw Exception(Exception::OsError, "Can not create a mutex");
}

void Mutex::acquire() {
    constexpr auto text = "Can not acquire a mutex";
    requireSuccess(pthread_mutex_lock(requireCreated(platformMutex, text)), text);
}

void Mutex::release() {
    constexpr auto text = "Can not release a mutex";
    requireSuccess(pthread_mutex_unlock(requireCreated(platformMutex, text)), text);
}

} // namespace Mirath::Runtime
