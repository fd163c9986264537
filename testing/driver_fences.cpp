// A fault of the software driver, kept from the tests: it ends a fence while one of its threads still holds
// the fence's mutex. That thread then writes into freed memory, and the thread sanitizer, which takes it for
// the holder of that mutex for good, ends the process some thousand mutexes later.

#include <dlfcn.h>
#include <pthread.h>
#include <sched.h>

#include <cerrno>

// Comes before the C library's for all libraries of the process: a mutex ends when its last holder has let it
// go.
extern "C" [[gnu::visibility("default")]] int pthread_mutex_destroy(pthread_mutex_t* mutex) noexcept {
    static const auto destroy =
        reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_NEXT, "pthread_mutex_destroy"));
    int held = pthread_mutex_trylock(mutex);
    for (; held == EBUSY; held = pthread_mutex_trylock(mutex))
        sched_yield();
    if (held == 0)
        pthread_mutex_unlock(mutex);
    return destroy(mutex);
}
