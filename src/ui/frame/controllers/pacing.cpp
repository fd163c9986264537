/*
 * Turns clock readings into waiting times. recordVsync publishes a period and a timestamp as one
 * atomic value, so a reader gets a pair that belongs together; getVsyncStamp hands it out, and a
 * caller can pass it to getVsyncWait. The rest is arithmetic on the arguments and keeps no state.
 */
#include "ui/frame/controllers/pacing.h"

#include "core/math/saturate.h"

#include <algorithm>
#include <atomic>
#include <limits>
#include <utility>

namespace Mirath::UIEngine {

namespace {

constexpr uint64_t shortestPeriod = 16'000'000;
constexpr uint64_t usualPeriod = 16'666'666;
constexpr uint64_t longestPeriod = 17'000'000;
constexpr int64_t skipThreshold = 999'999;
constexpr int64_t touchOffset = 4'000'000;

std::atomic<VsyncStamp> vsyncStamp;
uint64_t previousVsync = 0;

} // namespace

void recordVsync(uint64_t timestamp) {
    // A timestamp older than the last wraps round to a huge unsigned distance, fails the range
    // check and yields usualPeriod.
    const uint64_t delta = timestamp - std::exchange(previousVsync, timestamp);
    vsyncStamp = {shortestPeriod <= delta && delta <= longestPeriod ? delta : usualPeriod, timestamp};
}

VsyncStamp getVsyncStamp() {
    return vsyncStamp;
}

std::optional<int64_t> getVsyncWait(const VsyncStamp& stamp, const FrameTimes& frame, bool touching) {
    // Applications pass any stamp; this leaves room for the sums below.
    const auto lastVsync =
        int64_t(std::min<uint64_t>(stamp.lastVsync, std::numeric_limits<int64_t>::max() / 2));
    const auto period = int64_t(stamp.period);
    // With a vsync at 100 ms, a frame from 95 to 103 ms missed it; one begun at 99.5 ms did not.
    const bool missedOne = lastVsync - skipThreshold > frame.start && frame.end > lastVsync;
    if (missedOne && !(touching && frame.now - lastVsync <= touchOffset))
        return std::nullopt;
    const int64_t due = lastVsync + (missedOne ? 0 : period) + (touching ? touchOffset : 0);
    return std::min(due - frame.now, 2 * period);
}

Duration getFrameInterval(int32_t fpsLimit) {
    return fpsLimit < 1 ? Duration() : Duration(Math::saturate<int64_t>(1000000.0F / float(fpsLimit)));
}

std::optional<Duration> getFrameRateWait(Duration interval, Duration elapsed) {
    return interval - elapsed > shortestWait ? std::optional(interval - elapsed) : std::nullopt;
}

Duration adaptPacingDelay(Duration delay, Duration interval, Duration wantedInterval) {
    const Duration error = interval - wantedInterval;
    // A delay of 10 ms, with 20 ms measured and 16 wanted, becomes 8.
    return delay >= error ? std::min(delay - Duration(error.toMicroseconds() / 2), wantedInterval)
                          : Duration();
}

} // namespace Mirath::UIEngine
