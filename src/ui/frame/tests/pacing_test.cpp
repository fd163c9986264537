/*
 * Checks the arithmetic that times frames: the period between vsyncs, the wait for the next one,
 * the rest of a frame rate limit and the correction of the timer. Vsync values are in nanoseconds,
 * the others in microseconds. An empty result means no wait.
 */
#include "ui/frame/controllers/pacing.h"

#include <gtest/gtest.h>

namespace Mirath::UIEngine {

namespace {

constexpr int64_t ms = 1'000'000;
constexpr int64_t period = 16'666'666;

} // namespace

TEST(Pacing, OnlyDistancesNearSixtyHertzBecomeThePeriod) {
    uint64_t stamp = 5'000'000'000;
    // The stamp is kept between calls, so this gives the first case its distance.
    recordVsync(stamp);
    const std::pair<int64_t, int64_t> cases[] = {{16 * ms, 16 * ms},    {17 * ms, 17 * ms},
                                                 {16 * ms - 1, period}, {17 * ms + 1, period},
                                                 {33 * ms, period},     {-16 * ms, period}};
    for (const auto& [distance, expected] : cases) {
        // A negative distance wraps round, and the sum goes back by 16 ms.
        recordVsync(stamp += uint64_t(distance));
        EXPECT_EQ(getVsyncStamp().period, uint64_t(expected)) << distance;
        EXPECT_EQ(getVsyncStamp().lastVsync, stamp);
    }
}

TEST(Pacing, AFrameWaitsForTheNextVsyncUnlessItHasMissedOne) {
    const struct {
        uint64_t lastVsync;
        int64_t now; // the frame ran from 100 ms until then
        // Allows 4 ms more: 110 + 4 - 111 leaves 3 ms.
        bool touching;
        // Otherwise the last vsync plus a period, minus now. Empty if the vsync came 1 ms or more
        // after the start. An old stamp gives a negative wait, a future one at most two periods.
        std::optional<int64_t> wait;
    } cases[] = {
        {100 * ms, 106 * ms, false, period - 6 * ms},
        {100 * ms, 106 * ms, true, period - 2 * ms},
        {110 * ms, 120 * ms, false, std::nullopt},
        {101 * ms - 1, 110 * ms, false, period - 9 * ms - 1},
        {101 * ms, 110 * ms, false, std::nullopt},
        {110 * ms, 111 * ms, true, 3 * ms},
        {110 * ms, 114 * ms, true, 0},
        {110 * ms, 114 * ms + 1, true, std::nullopt},
        {50 * ms, 106 * ms, false, period - 56 * ms},
        {900 * ms, 106 * ms, false, 2 * period},
        {INT64_MAX, 106 * ms, true, 2 * period},
        {UINT64_MAX, 106 * ms, true, 2 * period},
    };
    for (const auto& each : cases)
        EXPECT_EQ(getVsyncWait({period, each.lastVsync}, {100 * ms, each.now, each.now}, each.touching),
                  each.wait)
            << each.lastVsync << " " << each.now;
    EXPECT_LT(getVsyncWait({}, {100 * ms, 106 * ms, 106 * ms}, true), 0) << "before the first vsync";
}

TEST(Pacing, TheFrameRateLimitWaitsOutTheRestIfThatExceedsAMillisecond) {
    EXPECT_EQ(getFrameInterval(60), Duration(16'666));
    EXPECT_EQ(getFrameInterval(0), Duration());
    EXPECT_EQ(getFrameInterval(-5), Duration());
    EXPECT_EQ(getFrameRateWait(Duration(33'333), Duration(10'000)), Duration(23'333));
    // Exactly 1'000 left, as in the next line, is no longer waited for.
    EXPECT_EQ(getFrameRateWait(Duration(11'001), Duration(10'000)), Duration(1'001));
    EXPECT_EQ(getFrameRateWait(Duration(11'000), Duration(10'000)), std::nullopt);
    EXPECT_EQ(getFrameRateWait(Duration(), Duration(10'000)), std::nullopt);
}

TEST(Pacing, TheTimerMakesUpHalfOfItsError) {
    const auto adapt = [](int64_t delay, int64_t interval) {
        return adaptPacingDelay(Duration(delay), Duration(interval), Duration(16'666)).toMicroseconds();
    };
    // Half of 16'666 - 10'000 is 3'333. An interval of 18'667 is 2'001 too long and takes 1'000
    // off the delay.
    EXPECT_EQ(adapt(0, 10'000), 3'333);
    EXPECT_EQ(adapt(5'000, 16'666), 5'000);
    EXPECT_EQ(adapt(5'000, 18'667), 4'000);
    EXPECT_EQ(adapt(5'000, 30'000), 0);
    EXPECT_EQ(adapt(900'000, 1'000'000), 0);
    EXPECT_EQ(adapt(900'000, 20'000), 16'666); // the limit was one frame a second before
}

} // namespace Mirath::UIEngine
