/*
 * Drives animations with a hand-moved clock and compares each frame with a value computed directly
 * from the elapsed time. RandomRun draws a Plan and configures an animation to match it, then
 * mixes steps, long jumps and suspensions; after each frame it checks the state, the number of
 * writes and the value, and at the end the events. The shared Stage::now must be moved before the
 * frame is asked for. The remaining tests fix single cases of overflow, delay, finishing and
 * deferred start.
 */
#include "ui/animation/tests/stage.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <climits>
#include <random>

namespace Mirath::UIEngine::Animations {
namespace {

// A description in ticks, and what it must show.
struct Plan {
    Ticks cycle, offset;
    unsigned count, fillAfter;
    bool reversed, autoReverse, fillBefore;

    // A count that is negative as an int, such as 0xFFFFFFFF, never ends.
    [[nodiscard]] bool isOver(Ticks t) const { return static_cast<int>(count) >= 0 && t >= cycle * count; }
    // Auto-reverse flips the odd cycles: with `reversed` also set, cycle 0 runs backwards and
    // cycle 1 forwards.
    [[nodiscard]] bool runsBackwards(Ticks index) const {
        return reversed != (autoReverse && index % 2 == 1);
    }
    [[nodiscard]] float getNaturalEnd() const { return runsBackwards(count - 1) ? 0 : 1; }
    // A fillAfter of 0 keeps the natural end, 1 gives the value 0 and 2 the value 1.
    [[nodiscard]] float getLastValue() const { return fillAfter == 0 ? getNaturalEnd() : fillAfter - 1; }

    // The step that enters a cycle does not fill its delay yet.
    [[nodiscard]] std::optional<float> at(Ticks t, bool entersCycle) const {
        // A backward cycle plays at once and has its delay at the end. With cycle 100 and offset
        // 20, the tick 40 gives 1 - 40 / 80 = 0.5 backwards and (40 - 20) / 80 = 0.25 forwards.
        const Ticks inCycle = t % cycle;
        const double active = cycle - offset;
        if (runsBackwards(t / cycle))
            return inCycle < active ? 1 - inCycle / active : 0;
        if (inCycle >= offset)
            return (inCycle - offset) / active;
        // An empty result means that the frame must not write at all. If the offset takes up the
        // whole cycle, the fill shows even on the entering step.
        return fillBefore && (!entersCycle || active <= 0) ? std::optional(0.0F) : std::nullopt;
    }
};

class RandomRun {
public:
    explicit RandomRun(unsigned seed) : random(seed) {
        const unsigned counts[] = {1, 1, 2, 3, 4, 7, 5000, INT_MAX, 0xFFFFFFFF, 0x80000000};
        // Braces evaluate their elements from left to right, so a seed gives the draws in a fixed
        // order.
        plan = {1 + below(300), 0, counts[below(10)], unsigned(below(3)), !below(2), !below(2), !below(2)};
        // The offset may exceed the cycle, up to 124 ticks for a cycle of 100, which leaves no
        // active part.
        plan.offset = below(2) ? 0 : below(plan.cycle * 5 / 4);

        const auto animation = stage.number("x", 0, 1, 0);
        // A tick is 100 units, and the random rest must be dropped: 700 to 799 units all make 7
        // ticks.
        animation->setDuration(Duration(plan.cycle * 100 + below(100)));
        animation->setOffset(Duration(plan.offset * 100));
        animation->setRepeatCount(plan.count);
        animation->setFillAfterMode(plan.fillAfter);
        animation->setDirection(plan.reversed);
        animation->setAutoReverseEnabled(plan.autoReverse);
        animation->setFillBeforeEnabled(plan.fillBefore);
        animation->setOnSuspendBehaviour(OnSuspendBehaviour::Pause);
        id = stage.add(animation);
    }

    void run() {
        for (int step = 0; step < 30 && !testing::Test::HasFailure(); ++step) {
            if (below(5) == 0)
                suspend(step == 0);
            const Ticks t = letTimePass();
            // The first frame never finishes the run. Even when it falls past the end it shows the
            // last value and reports `moving`; the finish is due one frame later.
            const bool ends = step > 0 && plan.isOver(t);
            const int writes = stage.shown.writes;
            ASSERT_EQ(stage.frame(), ends ? resting : moving) << t;

            const auto expected =
                plan.isOver(t) ? plan.getLastValue() : plan.at(t, t / plan.cycle != lastCycle);
            ASSERT_EQ(stage.shown.writes - writes, expected ? 1 : 0) << t;
            if (expected) {
                ASSERT_NEAR(stage.get("x"), *expected, 1e-6) << t;
            }
            // Updated after the comparison above. As it begins at 0, cycle 0 does not count as
            // entered, and its delay is filled from the first frame on.
            lastCycle = t / plan.cycle;
            if (ends)
                return checkEvents();
        }
    }

private:
    // `end` must be above zero. The smallest computed one is cycle * 5 / 4, which is 1 for a cycle
    // of 1.
    std::int64_t below(std::int64_t end) { return static_cast<std::int64_t>(random() % end); }

    void suspend(bool beforeFirstStep) {
        const Duration pause(below(10000000));
        stage.suspendFor(pause);
        // Paused time does not count, so the origin moves along with the pause and the elapsed
        // ticks stay the same.
        start = beforeFirstStep ? Stage::now : start + pause;
    }

    Ticks letTimePass() {
        // Two billion cycles stay far from their end.
        const Duration jump = Duration::fromHours(plan.count == INT_MAX ? 1 : 200);
        // A cycle is cycle * 100 units, so a usual step covers less than 0.6 of a cycle and one in
        // six up to 4 cycles, skipping whole repetitions.
        Stage::now += below(40) == 0 ? jump : Duration(below(plan.cycle * (below(6) == 0 ? 400 : 60)));
        // The very moment between two cycles still belongs to a reversed one's delay.
        if (plan.offset > 0 && toTicks(Stage::now - start) % plan.cycle == 0)
            Stage::now += Duration(100);
        return toTicks(Stage::now - start);
    }

    void checkEvents() {
        std::string heard = stage.recorder.heard[id];
        // Each pause needs its resume. Both are then removed, because their places among the other
        // events are random.
        EXPECT_EQ(std::count(heard.begin(), heard.end(), 'p'), std::count(heard.begin(), heard.end(), 'r'));
        std::erase_if(heard, [](char event) { return event == 'p' || event == 'r'; });
        // Repetitions skipped within one frame must still be reported, one R for each cycle after
        // the first.
        EXPECT_EQ(heard, "S" + std::string(plan.count - 1, 'R') + "F");
        EXPECT_EQ(stage.recorder.value, plan.getLastValue());
    }

    std::mt19937_64 random;
    Stage stage;
    Plan plan;
    unsigned id;
    Duration start = Stage::origin;
    Ticks lastCycle = 0;
};

TEST(Clock, AgreesWithAClosedFormula) {
    for (unsigned seed = 0; seed < 3000 && !HasFailure(); ++seed) {
        // Names the seed in a failure, so that the run can be repeated alone.
        SCOPED_TRACE(seed);
        RandomRun(seed).run();
    }
}

TEST(Clock, HugeCountsSaturateAndMakeUpALimitedNumberOfRepetitions) {
    Stage stage;
    const auto longest = stage.number("x", 0, 1, 0);
    // The total of this duration and count cannot be represented. If it wrapped round, the
    // animation could seem finished after a year.
    longest->setDuration(Duration::max());
    longest->setRepeatCount(INT_MAX);
    stage.add(longest);
    const auto shortest = stage.number("y", 0, 1, 1);
    shortest->setRepeatCount(INT_MAX);
    const unsigned id = stage.add(shortest);
    stage.frame();
    // One millisecond times INT_MAX is about 25 days, so y is long over while x keeps the stage
    // moving. Only 100000 of its missed repetitions are reported.
    Stage::now += Duration::fromYears(1);
    EXPECT_EQ(stage.frame(), moving);
    EXPECT_EQ(stage.recorder.heard[id], "S" + std::string(100000, 'R') + "F");
}

TEST(Clock, ShowsNothingBeforeAReversedStart) {
    const auto animation = make<AnimationBase>();
    animation->setDuration(ms(100));
    animation->setDirection(AnimationDirection::Reverse);
    Animator animator(animation, ms(50));
    // The start lies at 50 ms, and -1 stands for nothing to show. At 75 ms a quarter has passed,
    // which leaves 0.75 in reverse.
    EXPECT_EQ(animator.update(ms(0), ms(0)).raw, -1);
    EXPECT_EQ(animator.update(ms(75), ms(75)).raw, 0.75F);
}

TEST(Clock, ARefusedFinishShowsTheNaturalEnd) {
    struct Reluctant : Animator {
        using Animator::Animator;
        // Refuses the first time it is asked and agrees from then on.
        bool canFinish() override { return std::exchange(asked, true); }
        bool asked = false;
    };
    const auto animation = make<AnimationBase>();
    animation->setDuration(ms(100));
    animation->setDirection(AnimationDirection::Reverse);
    Reluctant animator(animation, ms(0));
    animator.update(ms(0), ms(0));
    EXPECT_EQ(animator.update(ms(100), ms(100)).raw, 0);
    EXPECT_TRUE(animator.isRunning());
    animator.update(ms(110), ms(110));
    EXPECT_EQ(animator.getState(), Animator::State::Finished);
}

TEST(Clock, ADeferredStartCountsFromTheSecondFrame) {
    Stage stage;
    const auto animation = stage.number("x", 0, 100, 100);
    animation->setDeferredStartEnabled(true);
    stage.add(animation);
    // The 300 ms between the first two frames are dropped: counted from 800, the frame at 825 is
    // 25 ms into the animation.
    for (const auto [time, value] : {std::array{500, 0}, {800, 0}, {825, 25}}) {
        stage.frameAt(time);
        EXPECT_EQ(stage.get("x"), value);
    }
}

} // namespace
} // namespace Mirath::UIEngine::Animations
