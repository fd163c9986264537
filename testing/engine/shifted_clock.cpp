#include "testing/engine/shifted_clock.h"

#include <atomic>
#include <sys/syscall.h>
#include <unistd.h>

static std::atomic<std::time_t> shiftedSeconds[] = {0, 0}; // of CLOCK_REALTIME and CLOCK_MONOTONIC

void zel_testing::ShiftedClock::shift(Mirath::System::Duration by) {
    shifted += by;
    shiftedSeconds[clock] += by.toSeconds();
}

// In place of the C library's, for this program and all its libraries.
extern "C" int clock_gettime(clockid_t clock, timespec* time) noexcept {
    const long result = syscall(SYS_clock_gettime, clock, time);
    if (result == 0 && (clock == CLOCK_REALTIME || clock == CLOCK_MONOTONIC))
        time->tv_sec += shiftedSeconds[clock];
    return int(result);
}
