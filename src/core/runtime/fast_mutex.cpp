/*
 * Ties a pthread mutex with default attributes to the lifetime of an object.
 */
#include "core/runtime/fast_mutex.h"

#include "core/runtime/platform_mutex.h"

namespace Mirath::Runtime {

FastMutex::FastMutex() {
    requireSuccess(pthread_mutex_init(&platformMutex, nullptr), "Can not create a fast mutex");
}

FastMutex::~FastMutex() {
    // No thread may still hold the mutex here.
    pthread_mutex_destroy(&platformMutex);
}

// Not recursive: a thread must not acquire it again before releasing it.
void FastMutex::acquire() {
    requireSuccess(pthread_mutex_lock(&platformMutex), "Can not acquire a fast mutex");
}

void FastMutex::release() {
    requireSuccess(pthread_mutex_unlock(&platformMutex), "Can not release a fast mutex");
}

} // namespace Mirath::Runtime
