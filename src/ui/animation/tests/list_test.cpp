/*
 * Exercises the animation list with single animations: which animator replaces which, what is
 * refused, which value stays after a cancellation, and what happens with frame limits, held starts
 * and throwing callbacks. Most tests add animations at a known moment, step the stage and compare
 * the shown values and the string of events for each id. Such a string tells apart an animation
 * that was cancelled after it had started, "SC", from one that was dropped before it did, "D". The
 * last test leaves the stage's frame helpers aside and steps the list from a second thread.
 */
#include "testing/engine/allocation_count.h"
#include "ui/animation/descriptions/transition_animation.h"
#include "ui/animation/tests/stage.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

namespace Mirath::UIEngine::Animations {
namespace {

constexpr unsigned refused = AnimationBase::getInvalidId();

struct List : testing::Test, Stage {};

TEST_F(List, KeepsOneAnimatorForEachSlotAndName) {
    const unsigned replaced = add(number("x", 0, 100, 100));
    const unsigned beside = add(number("x", 0, -100, 100), 3);
    frameAt(10);
    // Takes the place of the first animation in slot 0 and is itself replaced before a frame
    // comes, hence its lone "D" below.
    const unsigned neverRun = add(number("x", 0, 0, 100));
    const auto fromHere = heard(make<FloatAnimation>("x"));
    fromHere->setEndValue(50);
    fromHere->setDuration(ms(40));
    const unsigned last = add(fromHere);
    EXPECT_EQ(list.getAnimationsCount(), 2U);

    EXPECT_EQ(frameAt(30), moving);
    // The new animation began at 10 with the 10 shown then. Half of its 40 ms have passed, so it
    // is halfway to 50. The one in slot 3 goes its own way.
    EXPECT_FLOAT_EQ(get("x"), 30);
    EXPECT_FLOAT_EQ(get("x", 3), -30);
    EXPECT_EQ(frameAt(100), resting);
    EXPECT_EQ(recorder.heard,
              (decltype(recorder.heard){{replaced, "SC"}, {beside, "SF"}, {neverRun, "D"}, {last, "SF"}}));
}

TEST_F(List, AKeyAtZeroIsTheStartValue) {
    set("x", 1.0F);
    const auto animation = heard(make<FloatAnimation>("x"));
    animation->addKeyFrame(0, 7);
    add(animation);
    frame();
    // The recorder reads the value while the start is reported, so 7 rather than the 1 set before
    // shows that the key served as the start.
    EXPECT_EQ(recorder.value, 7);
}

TEST_F(List, AnimatesArraysAndSprites) {
    using Numbers = EngineModel::TypedArrayProperty<float>;
    shown.properties[{0, "a"}] =
        make<EngineModel::TypedArrayPropertyHolder<Numbers>>(std::vector<float>{0, 10, 20});
    const auto array = make<CustomPropertyAnimation<PropertyAnimationT<std::vector<float>>>>("a");
    array->setEndValue({4, 2});
    array->setDuration(ms(100));
    add(array);
    // Both sprites use the same slot, so the second drops the first before it has run.
    const unsigned replaced = add(sprite(1000));
    add(sprite(100));
    frameAt(50);
    // Halfway between 0 and 4 and between 10 and 2. The third number has no partner in the end
    // value and is gone.
    EXPECT_EQ(EngineModel::propertyCast<Numbers>(*shown.properties[{0, "a"}])->getArray(),
              (std::vector<float>{2, 6}));
    EXPECT_EQ(get<Math::Vector4f>("QEBaseRect"), Math::Vector4f(0.75F, 0, 1, 0.5F));
    EXPECT_EQ(recorder.heard[replaced], "D");
}

TEST_F(List, RefusesWhatDoesNotFitAndKeepsWhatRuns) {
    const unsigned running = add(number("x", 0, 1, 100));
    frame();
    const auto vector = make<CustomPropertyAnimation<PropertyAnimationT<Math::Vector3f>>>("x");
    vector->setStartValue({1, 2, 3});
    EXPECT_EQ(add(vector), refused);
    set("QEVisibility", true);
    EXPECT_EQ(add(number("QEVisibility", 0, 1, 100)), refused);
    EXPECT_EQ(add(make<TransitionAnimation>(1, ms(10))), refused);

    // Each of these makes one field of a plain float animation disagree with the rest of it.
    const std::function<void(PropertyAnimation&)> lies[] = {
        [](auto& animation) { animation.setType(AnimationType::Group); },
        [](auto& animation) { animation.setType(AnimationType::Sprite); },
        [](auto& animation) { animation.setType(AnimationType::Transition); },
        [](auto& animation) { animation.setType(AnimationType::None); },
        [](auto& animation) { animation.setValueType(ValueType::QuatfArray); },
        [](auto& animation) { animation.setValueType(ValueType::BoneParams); },
        [](auto& animation) { animation.setPropertyType(PropertyType::BoneParams); },
        [](auto& animation) { animation.setPropertyType(PropertyType::PoseParams); },
        [](auto& animation) { animation.setPropertyType(PropertyType::Opacity); },
    };
    for (const auto& lie : lies) {
        const auto animation = number("y", 0, 1, 100);
        lie(*animation);
        // Registered without Stage::add(), so no clone or preparation comes between the changed
        // field and the list. The message gives the index of the entry.
        EXPECT_FALSE(list.registerAnimation(animation, now, 0)) << &lie - lies;
    }
    frameAt(100);
    EXPECT_EQ(recorder.heard[running], "SF");
}

TEST_F(List, ACancelledAnimationShowsItsFillUnlessThePropertyWasSet) {
    std::vector<unsigned> ids;
    for (const char* name : {"removed", "set", "both", "glides"}) {
        const auto animation = number(name, 0, 1, 100);
        // With this fill a cancelled animation jumps to its end, here 1, unless something else has
        // a claim on the property.
        animation->setFillAfterMode(FillAfterMode::EndValue);
        ids.push_back(add(animation));
    }
    // A tenth of the way, so each of the four properties shows 0.1.
    frameAt(10);
    list.removeAnimation(ids[0]);
    list.removeAnimation(ids[2]);
    // Here the animator goes because the property gets a value of its own. That value must outlast
    // the fill, also for "both", whose animation was already removed by id.
    for (const char* name : {"set", "both"}) {
        list.removePropertyAnimator(0, name);
        set(name, 0.3F);
    }
    list.removeAnimation(ids[3]);
    const auto glide = number("glides", 0, 2, 100); // to the value that a transaction has set
    glide->setImplicit();
    glide->setOffset(ms(50));
    add(glide);
    // Settles what was stopped without a step of the others, so the glide has to be registered
    // before it.
    list.flushStoppedAnimators(now, now, changed);
    deliver();
    EXPECT_EQ(get("removed"), 1);
    EXPECT_EQ(get("set"), 0.3F);
    EXPECT_EQ(get("both"), 0.3F);
    // The glide is still in its delay of 50 ms. Neither its own start of 0 nor the end value of
    // the cancelled animation may show: it takes over from what is seen.
    EXPECT_EQ(get("glides"), 0.1F);
    for (const unsigned id : ids)
        EXPECT_EQ(recorder.heard[id], "SC");
    list.removeAllAnimations();
    EXPECT_EQ(frame(), resting);
}

TEST_F(List, AnInterruptionLeavesTheLastValuesBeforeItReportsEmpty) {
    const auto cancelled = number("cancelled", 0, 1, 100);
    cancelled->setOnSuspendBehaviour(OnSuspendBehaviour::Cancel);
    cancelled->setFillAfterMode(FillAfterMode::EndValue);
    const unsigned cancelledId = add(cancelled);
    std::vector<unsigned> finished;
    for (const auto& animation :
         AnimationGroup::Members{number("x", 0, 2, 100), skeletal(0, 3, 100), pose("a", 0, 4, 100),
                                 group(GroupMode::Parallel, {number("y", 0, 5, 100)})}) {
        animation->setOnSuspendBehaviour(OnSuspendBehaviour::Finish);
        finished.push_back(add(animation));
    }
    frameAt(10);
    // Nothing is left in the list, and the end values must already be written when it says so.
    EXPECT_TRUE(interrupt());
    EXPECT_EQ((std::array{get("cancelled"), get("x"), boneX(), shown.weights["a"], get("y")}),
              (std::array<float, 5>{1, 2, 3, 4, 5}));
    EXPECT_EQ(recorder.heard[cancelledId], "SC");
    for (const unsigned id : finished)
        EXPECT_EQ(recorder.heard[id], "SF");

    add(number("x", 0, 1, 100));
    // The behaviour was left at its default here, and such an animation outlives an interruption.
    EXPECT_FALSE(interrupt());
}

TEST_F(List, EachLimitedAnimatorHasItsOwnClock) {
    std::map<std::uint64_t, int> steps;
    // The limit doubles as the slot, or the four would replace one another. The curve is asked
    // once in a step, which makes it the counter.
    for (const std::uint64_t limit : {10ULL, 20ULL, 1000ULL, ~0ULL}) {
        const auto animation = number("x", 0, 1, 10000);
        animation->setFpsLimit(limit);
        animation->setTimingFunction(make<Curve>([&steps, limit](float) { return ++steps[limit]; }));
        add(animation, static_cast<unsigned>(limit));
    }
    for (int time = 10; time <= 1000; time += 10)
        ASSERT_EQ(frameAt(time), moving);
    // There are 100 frames of 10 ms. A limit of 1000 gives ten steps in a frame, and the highest
    // limit shows the bound: 16 steps in a frame, so 1600.
    EXPECT_EQ(steps, (decltype(steps){{10, 10}, {20, 20}, {1000, 1000}, {~0ULL, 1600}}));
    // What a long pause has piled up is dropped.
    frameAt(9000);
    // The 8 s before 9000 would be 80 steps at this limit. 16 of them are made, giving 26, and the
    // other 64 must not follow in this frame.
    frameAt(9010);
    EXPECT_EQ(steps[10], 26);
}

TEST_F(List, SynchronisedAnimationsWaitForTheirRelease) {
    Starter starter;
    for (const auto& animation :
         AnimationGroup::Members{number("x", 0, 100, 100), skeletal(0, 100, 100), pose("a", 0, 100, 100)}) {
        // The time goes back for each kind, so the same moments can be used again.
        now = origin;
        starter.synchronize(*animation);
        const unsigned id = add(animation);
        const int writes = shown.writes;
        EXPECT_EQ(frameAt(10), waiting);
        EXPECT_EQ(frameAt(500), waiting);
        // Two frames have passed, but readiness is reported once. The exchange clears the count
        // for the next kind.
        EXPECT_EQ(std::exchange(starter.ready, 0), 1);
        EXPECT_EQ(shown.writes, writes);
        EXPECT_FALSE(list.startAnimation(id + 1));
        EXPECT_TRUE(list.startAnimation(id));
        // Time counts from the first frame after the release, not from the release itself at 500,
        // so the 25 ms up to 625 give the value 25.
        frameAt(600);
        EXPECT_EQ(frameAt(625), moving);
        list.removeAnimation(id);
        EXPECT_EQ(frame(), resting);
        EXPECT_EQ(recorder.heard[id], "SC");
    }
    EXPECT_EQ((std::array{get("x"), boneX(), shown.weights["a"]}), (std::array<float, 3>{25, 25, 25}));
}

TEST_F(List, FailingCallBacksEndOnlyTheirOwnAnimation) {
    struct Failing : LinearInterpolator {
        using LinearInterpolator::interpolate;
        // Fails just at the end value, which is what an interruption asks for.
        float interpolate(const float&, const float&, float t) override { return t < 1 ? t : throw 1; }
    };
    const auto throwing =
        make<Curve>([](float t) { return t < 0.5F ? t : throw std::runtime_error("no curve"); });
    std::map<unsigned, std::string> expected;
    for (const auto& animation :
         AnimationGroup::Members{number("x", 0, 1, 100), skeletal(0, 1, 100), pose("a", 0, 1, 100)}) {
        animation->setTimingFunction(throwing);
        expected[add(animation)] = "SC";
    }
    // A curve without a usable number does not end the animation: it still finishes when its time
    // is up.
    for (const auto& animation :
         AnimationGroup::Members{number("nan", 0, 1, 100), sprite(100), skeletal(0, 1, 100)}) {
        animation->setTimingFunction(make<Curve>([](float) { return NAN; }));
        expected[add(animation)] = "SF";
    }
    // The behaviour serves as the slot as well, which keeps the two from replacing each other.
    for (const unsigned behaviour : {OnSuspendBehaviour::Cancel, OnSuspendBehaviour::Finish}) {
        const auto animation = number("x", 0, 1, 100);
        animation->setValueInterpolator(make<Failing>());
        animation->setFillAfterMode(FillAfterMode::EndValue);
        animation->setOnSuspendBehaviour(behaviour);
        expected[add(animation, behaviour)] = behaviour == OnSuspendBehaviour::Cancel ? "SC" : "SF";
    }
    // Its four cycles end at 25, 50, 75 and 100. The frame at 60 passes two of these ends and must
    // report both.
    const auto healthy = number("z", 0, 1, 25);
    healthy->setRepeatCount(4);
    expected[add(healthy)] = "SRRRF";

    // Set after the animations are in place, so that the listener and the bone target fail from
    // the first frame on.
    recorder.throws = shown.refusesPoses = true;
    frameAt(10);
    interrupt();
    for (const int time : {60, 100, 110})
        frameAt(time);
    EXPECT_EQ(recorder.heard, expected);
    EXPECT_EQ(get("z"), 1);
}

TEST_F(List, ARunningStepAllocatesNothing) {
    add(number("x", 0, 1, 100));
    add(sprite(100));
    add(skeletal(0, 1, 100));
    add(pose("a", 0, 1, 100));
    // The first frame starts the animators and delivers their events, so that the measured step is
    // a plain one.
    frameAt(1);
    const std::size_t before = zel_testing::getAllocationCount();
    now += ms(10);
    list.animate(now, now, changed);
    EXPECT_EQ(zel_testing::getAllocationCount(), before);
    EXPECT_FLOAT_EQ(get("x"), 0.11F);
    EXPECT_FLOAT_EQ(shown.weights["a"], 0.11F);
}

// One thread steps the list while the other delivers the events of its animator. The recorder is
// touched by the delivering thread, and none of the 5000 cycles may be lost, doubled or reported
// out of order.
TEST(AnimatorThreads, EventsAreDeliveredWhileTheAnimatorRuns) {
    Stage stage;
    const auto animation = stage.number("x", 0, 1, 1);
    animation->setRepeatCount(5000);
    SmartPtr<Animator> animator;
    stage.list.registerAnimation(animation, Stage::now, animator, 0);
    std::atomic<bool> done = false;
    std::thread frames([&] {
        for (Duration time = Stage::origin; stage.list.animate(time, time, stage.changed).active;)
            time += Duration(1700);
        done = true;
    });
    while (!done)
        animator->deliverEvents();
    frames.join();
    // The last events may come after the final round of the loop and before the flag is seen, so
    // one more delivery is needed after the join.
    animator->deliverEvents();
    EXPECT_EQ(stage.recorder.heard[animation->getId()], "S" + std::string(4999, 'R') + "F");
}

} // namespace
} // namespace Mirath::UIEngine::Animations
