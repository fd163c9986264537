/*
 * Pairs a pthread condition with a recursive mutex and reports failures as exceptions. A waiter
 * calls `acquire`, waits in a loop and calls `release`; the waits give up the mutex while they
 * sleep and hold it again on return. `wait` is `tryWait` with the timeout turned into an
 * exception.
 */
#include "core/runtime/condition_variable.h"

#include <algorithm>
#include <cerrno>
#include <ctime>

namespace Mirath::Runtime {

using System::Duration;

namespace {

constexpr auto waitText = "Can not wait a condition variable";
constexpr auto signalText = "Can not signal a condition variable";

// On the monotonic clock: the wall clock may be set back by hours during a wait.
bool createCondition(pthread_cond_t& condition) {
    pthread_condattr_t attributes;
    if (pthread_condattr_init(&attributes) != 0)
        return false;
    // The attributes are needed only during creation, so they are destroyed whether or not it
    // succeeded.
    const bool created = pthread_condattr_setclock(&attributes, CLOCK_MONOTONIC) == 0 &&
                         pthread_cond_init(&condition, &attributes) == 0;
    pthread_condattr_destroy(&attributes);
    return created;
}

// The pthread call wants an absolute time on the clock chosen in `createCondition`, so both must
// use the monotonic one. The remainder becomes nanoseconds: 2'500'000 microseconds give 2 s and
// 500'000'000 ns.
timespec deadlineAfter(Duration timeout) {
    const int64_t deadline = (Duration::monotonicNow() + std::max(timeout, Duration())).toMicroseconds();
    return {deadline / 1'000'000, deadline % 1'000'000 * 1000};
}

} // namespace

void ConditionVariable::DestroyCondition::operator()(pthread_cond_t* condition) const noexcept {
    pthread_cond_destroy(condition);
    delete condition;
}

// The condition stays in a plain `unique_ptr` until it is initialised: on failure its memory is
// freed without `pthread_cond_destroy`, which must not see an uninitialised condition.
ConditionVariable::ConditionVariable() {
    PlatformMutex newMutex = createRecursiveMutex();
    auto storage = std::make_unique<pthread_cond_t>();
    if (newMutex == nullptr || !createCondition(*storage))
        throw Exception(Exception::OsError, "Can not create a condition variable");
    mutex = std::move(newMutex);
    condition.reset(storage.release());
}

void ConditionVariable::acquire() {
    constexpr auto text = "Can not acquire a condition variable";
    requireSuccess(pthread_mutex_lock(requireCreated(mutex, text)), text);
}

void ConditionVariable::release() {
    constexpr auto text = "Can not release a condition variable";
    requireSuccess(pthread_mutex_unlock(requireCreated(mutex, text)), text);
}

void ConditionVariable::wait(const Duration& timeout) {
    if (!tryWait(timeout))
        throw Exception(Exception::Timeout, "Timeout for condition variable was expired");
}

// The wait gives up one level of the recursive mutex, so a caller that acquired it twice may keep
// it locked and shut out the signalling thread.
bool ConditionVariable::tryWait(const Duration& timeout) {
    pthread_mutex_t* const heldMutex = requireCreated(mutex, waitText);
    // Waiting without limit has no deadline to compute, so it takes the untimed call.
    if (timeout == Duration::max()) {
        requireSuccess(pthread_cond_wait(condition.get(), heldMutex), waitText);
        return true;
    }
    const timespec deadline = deadlineAfter(timeout);
    const int result = pthread_cond_timedwait(condition.get(), heldMutex, &deadline);
    // An expired timeout is an ordinary outcome, not an error. True only means that the wait ended
    // otherwise, not that the awaited state holds.
    if (result == ETIMEDOUT)
        return false;
    requireSuccess(result, waitText);
    return true;
}

// Wakes at least one waiter if there is one; `broadcast` wakes all of them. Without a waiter the
// signal is lost, which is why the state must be kept separately.
void ConditionVariable::signal() {
    requireSuccess(pthread_cond_signal(requireCreated(condition, signalText)), signalText);
}

void ConditionVariable::broadcast() {
    requireSuccess(pthread_cond_broadcast(requireCreated(condition, signalText)), signalText);
}

} // namespace Mirath::Runtime
