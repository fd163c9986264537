/*
 * Checks mutual exclusion, recursion, wake-ups and time-outs of the lock types. Threads share
 * plain variables that just the lock protects, so a failing lock shows as a wrong value or a test
 * that hangs. Condition variables act as their own lock: a LockGuard takes them, and waiting gives
 * them up meanwhile.
 */
#include "core/runtime/condition_variable.h"
#include "core/runtime/fast_mutex.h"
#include "core/runtime/mutex.h"
#include "testing/engine/shifted_clock.h"

#include <gtest/gtest.h>

#include <atomic>
#include <stdexcept>
#include <thread>
#include <vector>

namespace Mirath::Runtime {

using System::Duration;

namespace {

template <typename Lock>
void guardACounter() {
    Lock lock;
    int total = 0;
    const auto work = [&] {
        for (int i = 0; i < 1000; ++i) {
            try {
                LockGuard guard(lock);
                ++total;
                // Leaves the guard by an exception each time. If unwinding didn't release the
                // lock, the other thread would never get it.
                throw std::runtime_error("leaves the scope");
            } catch (const std::runtime_error&) {
            }
        }
    };
    std::thread other(work);
    work();
    other.join();
    // Two threads add 1000 each. The counter is not atomic, so additions that overlapped could get
    // lost.
    EXPECT_EQ(total, 2000);
}

} // namespace

TEST(LockThreads, GuardKeepsOthersOutAndLetsGoOnExceptions) {
    guardACounter<Mutex>();
    guardACounter<FastMutex>();
    guardACounter<ConditionVariable>();
}

TEST(MutexThreads, IsFreeAfterAsManyReleasesAsAcquisitions) {
    Mutex mutex;
    std::atomic<bool> released = false;
    mutex.acquire();
    mutex.acquire();
    std::thread other([&] {
        LockGuard guard(mutex);
        EXPECT_TRUE(released);
    });
    // One of two acquisitions remains, so the other thread has to stay out. The sleep gives it
    // time to get in wrongly and find released still false.
    mutex.release();
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    released = true;
    mutex.release();
    other.join();
}

TEST(ConditionVariableThreads, BroadcastWakesEveryWaiter) {
    ConditionVariable condition;
    int waiting = 0;
    bool open = false;
    std::vector<std::thread> waiters;
    // Timeouts near the maximum must not overflow into a moment that is already past when the
    // current time is added. A wait that expires throws and would end the thread.
    for (const Duration timeout : {Duration::max(), Duration::max() - Duration(1), Duration::fromDays(1)}) {
        waiters.emplace_back([&, timeout] {
            LockGuard guard(condition);
            ++waiting;
            // Checks the flag again after each wake-up, since a wait may return without a
            // broadcast.
            while (!open)
                condition.wait(timeout);
        });
    }
    for (bool ready = false; !ready;) {
        LockGuard guard(condition);
        // Waiters count themselves under the lock and give it up just by waiting. Seeing 3 here
        // means that all three are inside wait().
        ready = waiting == 3;
        if (ready) {
            open = true;
            condition.broadcast();
        }
    }
    for (std::thread& waiter : waiters)
        waiter.join();
}

TEST(ConditionVariable, TimesOutAfterTheTimeoutWhateverTheWallClockSays) {
    ConditionVariable condition;
    LockGuard guard(condition);
    zel_testing::ShiftedClock wallClock(CLOCK_REALTIME);
    for (const int milliseconds : {-1000, 0, 20, 1100}) {
        wallClock.shift(Duration::fromSeconds(-2));
        const Duration start = Duration::monotonicNow();
        const Duration timeout = Duration::fromMilliseconds(milliseconds);
        // True means woken, false means timed out. An early wake-up starts the full timeout again.
        while (condition.tryWait(timeout))
            ;
        // Measured on the monotonic clock, so setting the wall clock back two seconds does not
        // enter the result.
        const Duration waited = Duration::monotonicNow() - start;
        EXPECT_GE(waited + Duration::fromMilliseconds(1), timeout);
        EXPECT_LT(waited, Duration::fromSeconds(15)) << "in another unit";
    }
    try {
        // Unlike tryWait(), this reports the time-out by an exception.
        condition.wait(Duration(1));
        FAIL();
    } catch (const Exception& exception) {
        EXPECT_STREQ(exception.what(), "Exception: Timeout; Module: Core::Runtime; Additional information: "
                                       "Timeout for condition variable was expired");
    }
}

} // namespace Mirath::Runtime
