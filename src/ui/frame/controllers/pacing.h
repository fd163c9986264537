#pragma once

// How long a frame waits for the next, as arithmetic, and the display's last vsync, which all surfaces share.
// Any thread may call these.

#include "ui/base/fwd.h"

#include <cstdint>
#include <optional>

namespace Mirath::UIEngine {

inline constexpr Duration shortestWait = Duration::fromMilliseconds(1);

// In nanoseconds of the monotonic clock; zeros until the first vsync.
struct alignas(16) VsyncStamp {
    uint64_t period = 0;
    uint64_t lastVsync = 0;
};

// One call at a time. A distance to the last call that is not near a 60th of a second counts as one.
void recordVsync(uint64_t timestampNanoseconds);
[[nodiscard]] VsyncStamp getVsyncStamp();

struct FrameTimes {
    int64_t start = 0;
    int64_t end = 0; // of its rendering
    int64_t now = 0;
};

// Nanoseconds until the next frame is due, at most two periods. Nothing when the frame has missed a vsync, so
// that the next must make up for it. While the user touches, frames begin a little later and so see the
// newest touch.
[[nodiscard]] std::optional<int64_t> getVsyncWait(const VsyncStamp& stamp, const FrameTimes& frame,
                                                  bool touching);

// Zero for a limit below 1, which is none.
[[nodiscard]] Duration getFrameInterval(int32_t fpsLimit);

// What is left of a frame's interval; nothing when that is too short to sleep for.
[[nodiscard]] std::optional<Duration> getFrameRateWait(Duration interval, Duration elapsed);

// The timer's delay after a call-back that came `interval` after the one before: it makes up half of the
// error, and never waits for longer than the wanted interval.
[[nodiscard]] Duration adaptPacingDelay(Duration delay, Duration interval, Duration wantedInterval);

} // namespace Mirath::UIEngine
