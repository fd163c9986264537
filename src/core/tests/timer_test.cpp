#include "core/runtime/timer_group.h"
#include "testing/engine/refusal.h"

#include <functional>
#include <gtest/gtest.h>
#include <stdexcept>
#include <vector>

namespace Mirath::Runtime {
namespace {

using System::DateTime;
using System::Duration;
using System::SmartPtr;

// Writes down what it asks of the platform, which the tests then play.
class RecordingTimer : public Timer {
public:
    std::vector<DateTime> requests;
    int cancels = 0;
    bool fails = false;

private:
    void invokeImpl(const DateTime& at) override {
        if (fails)
            throw std::runtime_error("no platform");
        requests.push_back(at);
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

const DateTime start = DateTime::now() + Duration::fromHours(1);

DateTime after(int milliseconds) {
    return start + Duration::fromMilliseconds(milliseconds);
}

TEST(Timer, AsksThePlatformOnlyForEarlierCalls) {
    RecordingTimer timer;
    timer.invokeAt(after(100));
    timer.invokeAt(after(50));
    timer.invokeAt(after(70));
    EXPECT_EQ(timer.requests, (std::vector{after(100), after(50)}));

    timer.cancel();
    timer.cancel();
    EXPECT_EQ(timer.cancels, 1);
    timer.invokeAt(after(70));
    timer.fire(after(70));
    timer.invokeAt(after(90));
    EXPECT_EQ(timer.requests.size(), 4u);

    timer.invoke(); // brings the call forward to now
    timer.invoke(); // already due, though not yet delivered
    EXPECT_EQ(timer.requests.size(), 5u);
}

TEST(Timer, TriesAgainAfterAFailedRequest) {
    RecordingTimer timer;
    timer.fails = true;
    EXPECT_THROW(timer.invokeAt(after(10)), std::runtime_error);
    timer.fails = false;
    timer.invokeAt(after(20));
    EXPECT_EQ(timer.requests, std::vector{after(20)});
}

TEST(Timer, NeverCallsForAnEndlessDelay) {
    RecordingTimer timer;
    timer.invokeWithDelay(Duration::max());
    EXPECT_EQ(timer.requests, std::vector{DateTime::max()});
}

struct TimerGroupTest : ::testing::Test {
    RecordingTimer* timer = new RecordingTimer;
    SmartPtr<Timer> shared{timer};
    std::unique_ptr<TimerGroup> group = std::make_unique<TimerGroup>(shared);
    CallingListener first, second;

    TimerGroupTest() {
        group->registerListener(&first);
        group->registerListener(&second);
    }
};

TEST_F(TimerGroupTest, CallsWhoIsDueAndAsksForTheNext) {
    group->invokeAt(&first, after(10));
    group->invokeAt(&second, after(30));
    timer->fire(after(11));
    EXPECT_EQ(first.calls, std::vector{after(11)});
    EXPECT_TRUE(second.calls.empty());
    EXPECT_EQ(timer->requests, (std::vector{after(10), after(30)}));

    timer->fire(after(30));
    EXPECT_EQ(first.calls.size(), 1u);
    EXPECT_EQ(second.calls, std::vector{after(30)});

    group->invokeAt(&first, after(40));
    group->cancelInvoke(&first);
    timer->fire(after(40));
    EXPECT_EQ(first.calls.size(), 1u);
    EXPECT_EQ(timer->requests.size(), 3u);
}

TEST_F(TimerGroupTest, AsksForTheEarliestOfThoseWhoWait) {
    for (const auto& [sooner, later] : {std::pair(&first, &second), {&second, &first}}) {
        group->invokeAt(sooner, after(20));
        group->invokeAt(later, after(30));
        timer->requests.clear();
        timer->fire(after(10));
        EXPECT_EQ(timer->requests, std::vector{after(20)});
    }
}

TEST_F(TimerGroupTest, CallsAfterTheDelay) {
    const Duration delay = Duration::fromHours(5);
    const DateTime earliest = DateTime::now() + delay;
    group->invokeWithDelay(&first, delay);
    const DateTime latest = DateTime::now() + delay;
    ASSERT_EQ(timer->requests.size(), 1u);
    EXPECT_TRUE(timer->requests[0] >= earliest && timer->requests[0] <= latest);
    timer->fire(earliest - Duration::fromMilliseconds(1));
    EXPECT_TRUE(first.calls.empty());
    timer->fire(latest);
    EXPECT_EQ(first.calls, std::vector{latest});
}

TEST_F(TimerGroupTest, SkipsListenersThatLeaveDuringTheCall) {
    // Whichever is called first removes the other.
    first.action = [&] { group->unregisterListener(&second); };
    second.action = [&] { group->unregisterListener(&first); };
    group->invokeAt(&first, after(10));
    group->invokeAt(&second, after(10));
    timer->fire(after(10));
    EXPECT_EQ(first.calls.size() + second.calls.size(), 1u);
}

TEST_F(TimerGroupTest, FailingListenerCostsNobodyACall) {
    CallingListener later;
    group->registerListener(&later);
    first.action = second.action = [] { throw std::runtime_error("listener"); };
    group->invokeAt(&first, after(10));
    group->invokeAt(&second, after(10));
    group->invokeAt(&later, after(20));
    EXPECT_THROW(timer->fire(after(10)), std::runtime_error);
    EXPECT_EQ(first.calls.size() + second.calls.size(), 2u);
    EXPECT_EQ(timer->requests.back(), after(20));
}

TEST_F(TimerGroupTest, MayGoDuringItsCallAndBeforeItsTimer) {
    first.action = second.action = [&] { group.reset(); };
    group->invokeAt(&first, after(10));
    group->invokeAt(&second, after(20));
    timer->fire(after(10));
    timer->fire(after(20));
    EXPECT_EQ(first.calls.size(), 1u);
    EXPECT_TRUE(second.calls.empty());
}

TEST_F(TimerGroupTest, RefusesListenersItDoesNotKnow) {
    CallingListener stranger;
    const DateTime at = after(1);
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { group->registerListener(&first); },
         "TimerGroup, can not register a listener, listener already registered."},
        {[&] { group->unregisterListener(&stranger); },
         "TimerGroup, can not unregister a listener, listener did not register."},
        {[&] { group->invoke(&stranger); },
         "TimerGroup, can not invoke a listener, listener did not register."},
        {[&] { group->invokeWithDelay(&stranger, Duration()); },
         "TimerGroup, can not invoke a listener with delay, listener did not register."},
        {[&] { group->invokeAt(&stranger, at); },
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
