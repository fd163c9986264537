#pragma once

// Sets one of the program's clocks ahead, or back, while it lives: CLOCK_REALTIME, as the user does in the
// settings, or CLOCK_MONOTONIC, as if that much time had passed. The real clock goes on underneath, and waits
// that have begun do not notice.

#include "core/system/duration.h"

#include <ctime>

namespace zel_testing {

class ShiftedClock {
public:
    explicit ShiftedClock(clockid_t clock, Mirath::System::Duration by = {}) : clock(clock) { shift(by); }
    ~ShiftedClock() { shift(Mirath::System::Duration() - shifted); }
    ShiftedClock(const ShiftedClock&) = delete;
    ShiftedClock& operator=(const ShiftedClock&) = delete;

    void shift(Mirath::System::Duration by);

private:
    const clockid_t clock;
    Mirath::System::Duration shifted;
};

} // namespace zel_testing
