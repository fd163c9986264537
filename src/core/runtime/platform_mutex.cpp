/*
 * Builds the recursive mutex on the heap and ends it through the owner's deleter.
 */
#include "core/runtime/platform_mutex.h"

namespace Mirath::Runtime {

void DestroyPlatformMutex::operator()(pthread_mutex_t* mutex) const noexcept {
    pthread_mutex_destroy(mutex);
    delete mutex;
}

PlatformMutex createRecursiveMutex() {
    pthread_mutexattr_t attributes;
    if (pthread_mutexattr_init(&attributes) != 0)
        return nullptr;
    auto storage = std::make_unique<pthread_mutex_t>();
    const bool created = pthread_mutexattr_settype(&attributes, PTHREAD_MUTEX_RECURSIVE) == 0 &&
                         pthread_mutex_init(storage.get(), &attributes) == 0;
    pthread_mutexattr_destroy(&attributes);
    // `storage` would only free the memory, while the new owner also destroys the mutex, so it may
    // take only an initialised one.
    return PlatformMutex(created ? storage.release() : nullptr);
}

} // namespace Mirath::Runtime
