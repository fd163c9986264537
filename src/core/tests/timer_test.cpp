#include "core/runtime/timer_group.h"
#include "testing/engine/refusal.h"
#include "testing/engine/shifted_clock.h"

#include <functional>
#include <gtest/gtest.h>
#include <stdexcept>
#include <vector>

namespace Mirath::Runtime {
namespace {

using System::DateTime;
using System::Duration;
using System::SmartPtr;

Duration hours(int count) {
    return Duration::fromHours(count);
}

// Writes down after how many hours it asks the platform for calls, which the tests then play. No machine is
// so busy that it loses one of them.
class RecordingTimer : public Timer {
public:
    std::vector<int> requests;
    int cancels = 0;
    bool fails = false;

private:
    void invokeImpl(const Duration& delay) override {
        if (fails)
            throw std::runtime_error("no platform");
        requests.push_back(int((delay + Duration::fromMinutes(30)).toHours()));
    }
    void cancelImpl() override { ++cancels; }
};

struct CallingListener : TimerListener {
    std::vector<DateTime> calls;
    std::function<void()> action = [] {};

    void onInvoke(const DateTime& at) override {
        calls.push_back(at);
        action();
    }
};

TEST(Timer, AsksThePlatformOnlyForEarlierCalls) {
    RecordingTimer timer;
    timer.invokeWithDelay(hours(100));
    timer.invokeWithDelay(hours(50));
    timer.invokeWithDelay(hours(70));
    EXPECT_EQ(timer.requests, (std::vector{100, 50}));

    timer.cancel();
    timer.cancel();
    EXPECT_EQ(timer.cancels, 1);
    timer.invokeAt(DateTime::now() + hours(70));
    timer.fire(DateTime::now());
    timer.invokeWithDelay(hours(90));
    EXPECT_EQ(timer.requests, (std::vector{100, 50, 70, 90}));

    timer.invoke(); // brings the call forward to now
    timer.invoke(); // already due, though not yet delivered
    EXPECT_EQ(timer.requests.size(), 5u);
}

TEST(Timer, TriesAgainAfterAFailedRequest) {
    RecordingTimer timer;
    timer.fails = true;
    EXPECT_THROW(timer.invokeWithDelay(hours(10)), std::runtime_error);
    timer.fails = false;
    timer.invokeWithDelay(hours(20));
    EXPECT_EQ(timer.requests, std::vector{20});
}

TEST(Timer, AsksForNothingWithAnEndlessDelay) {
    RecordingTimer timer;
    timer.invokeWithDelay(Duration::max());
    EXPECT_TRUE(timer.requests.empty());
}

struct TimerGroupTest : ::testing::Test {
    RecordingTimer* timer = new RecordingTimer;
    SmartPtr<Timer> shared{timer};
    std::unique_ptr<TimerGroup> group = std::make_unique<TimerGroup>(shared);
    CallingListener first, second;
    zel_testing::ShiftedClock clock{CLOCK_MONOTONIC};
    const DateTime time{42}; // of the wall clock, which means nothing to the group

    TimerGroupTest() {
        group->registerListener(&first);
        group->registerListener(&second);
    }

    void callAfter(int count) {
        clock.shift(hours(count));
        timer->fire(time);
    }
};

TEST_F(TimerGroupTest, CallsWhoIsDueAndAsksForTheNext) {
    group->invokeWithDelay(&first, hours(10));
    group->invokeAt(&second, DateTime::now() + hours(30));
    callAfter(9);
    EXPECT_TRUE(first.calls.empty());
    callAfter(2);
    EXPECT_EQ(first.calls, std::vector{time});
    EXPECT_TRUE(second.calls.empty());
    EXPECT_EQ(timer->requests, (std::vector{10, 1, 19}));

    callAfter(20);
    EXPECT_EQ(first.calls.size(), 1u);
    EXPECT_EQ(second.calls, std::vector{time});

    group->invokeWithDelay(&first, hours(10));
    group->cancelInvoke(&first);
    callAfter(10);
    EXPECT_EQ(first.calls.size(), 1u);
    EXPECT_EQ(timer->requests.size(), 4u);
}

TEST_F(TimerGroupTest, AsksForTheEarliestOfThoseWhoWait) {
    for (const auto& [sooner, later] : {std::pair(&first, &second), {&second, &first}}) {
        group->invokeWithDelay(sooner, hours(20));
        group->invokeWithDelay(later, hours(30));
        timer->requests.clear();
        callAfter(10);
        EXPECT_EQ(timer->requests, std::vector{10});
    }
}

TEST_F(TimerGroupTest, SkipsListenersThatLeaveDuringTheCall) {
    // Whichever is called first removes the other.
    first.action = [&] { group->unregisterListener(&second); };
    second.action = [&] { group->unregisterListener(&first); };
    group->invoke(&first);
    group->invoke(&second);
    timer->fire(time);
    EXPECT_EQ(first.calls.size() + second.calls.size(), 1u);
}

TEST_F(TimerGroupTest, FailingListenerCostsNobodyACall) {
    CallingListener later;
    group->registerListener(&later);
    first.action = second.action = [] { throw std::runtime_error("listener"); };
    group->invoke(&first);
    group->invoke(&second);
    group->invokeWithDelay(&later, hours(20));
    EXPECT_THROW(timer->fire(time), std::runtime_error);
    EXPECT_EQ(first.calls.size() + second.calls.size(), 2u);
    EXPECT_EQ(timer->requests.back(), 20);
}

TEST_F(TimerGroupTest, MayGoDuringItsCallAndBeforeItsTimer) {
    first.action = second.action = [&] { group.reset(); };
    group->invoke(&first);
    group->invokeWithDelay(&second, hours(1));
    timer->fire(time);
    callAfter(1);
    EXPECT_EQ(first.calls.size(), 1u);
    EXPECT_TRUE(second.calls.empty());
}

TEST_F(TimerGroupTest, RefusesListenersItDoesNotKnow) {
    CallingListener stranger;
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { group->registerListener(&first); },
         "TimerGroup, can not register a listener, listener already registered."},
        {[&] { group->unregisterListener(&stranger); },
         "TimerGroup, can not unregister a listener, listener did not register."},
        {[&] { group->invoke(&stranger); },
         "TimerGroup, can not invoke a listener, listener did not register."},
        {[&] { group->invokeWithDelay(&stranger, Duration()); },
         "TimerGroup, can not invoke a listener with delay, listener did not register."},
        {[&] { group->invokeAt(&stranger, time); },
         "TimerGroup, can not invoke listener at time, listener did not register."},
        {[&] { group->cancelInvoke(&stranger); },
         "TimerGroup, can not cancel to invoke listener, listener did not register."},
    };
    for (const auto& [request, text] : cases)
        EXPECT_EQ(System::refusalOf(request), text);
    EXPECT_EQ(group->getListenersCount(), 2u);
    EXPECT_TRUE(timer->requests.empty());
}

} // namespace
} // namespace Mirath::Runtime
