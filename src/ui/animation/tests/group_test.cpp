/*
 * Plays sequential and parallel groups on a stage and compares the values written, the start times
 * and the events heard with a schedule that can be worked out by hand. A test builds its members,
 * adds the outermost group, then names the moments at which frames fall. Members are not added by
 * themselves: the list runs them on behalf of their group, and their events are looked up under
 * the ids they have in the group that the test built. The moments matter, since several
 * expectations hold at the exact end of a member or a cycle.
 */
#include "ui/animation/tests/stage.h"

#include <gtest/gtest.h>

namespace Mirath::UIEngine::Animations {
namespace {

constexpr unsigned sequence = GroupMode::Sequential;
constexpr unsigned parallel = GroupMode::Parallel;

// The stage registers a clone of what it is given, yet the ids read here from the test's own group
// are the ones that the recorder hears, also for nested groups.
unsigned idOf(const SmartPtr<AnimationGroup>& group, std::size_t member) {
    return group->getAnimations()[member]->getId();
}

// Stage is a base, so tests call its helpers directly; gtest builds a new fixture for each test,
// which puts the time back to the origin.
struct Groups : testing::Test, Stage {};

TEST(GroupRuns, LeaveTheLastMembersEndAtAnyFrameRate) {
    for (const int interval : {1, 7, 16, 90, 333, 60000}) {
        SCOPED_TRACE(interval);
        Stage stage(BoneParams(2));
        const auto limited = stage.number("y", 0, 9, 20);
        // Two steps a second lie 500 ms apart, far more than the 20 ms of this member, so its 9 is
        // reached only if the end is written whatever the limit.
        limited->setFpsLimit(2);
        const auto inner = stage.group(
            sequence, {stage.number("x", 2, 3, 40), stage.skeletal(2, 3, 30), stage.pose("a", 2, 3, 30)});
        inner->setRepeatCount(2);
        const auto outer = stage.group(
            sequence, {stage.number("x", 0, 1, 100), stage.skeletal(0, 1, 50), inner, stage.sprite(20),
                       stage.group(parallel, {stage.number("x", 4, 5, 3), stage.pose("a", 4, 5, 2)}),
                       stage.skeletal(4, 5, 1), limited});
        // One cycle lasts 60 + 100 + 50 + 2 * 100 + 20 + 3 + 1 + 20 = 454 ms. An interval of 60000
        // therefore passes over both cycles in its first frame.
        outer->setOffset(ms(60));
        outer->setRepeatCount(2);
        const unsigned id = stage.add(outer);
        // The bound turns a group that never ends into a failure instead of an endless loop.
        for (int time = interval; stage.frameAt(time).active;)
            ASSERT_LT(time += interval, 300000);

        EXPECT_EQ((std::array{stage.get("x"), stage.boneX(), stage.shown.weights["a"], stage.get("y")}),
                  (std::array<float, 4>{5, 5, 5, 9}));
        // The last of the eight sprite frames: fourth column and second row, so it begins at 3/4
        // and 1/2 of the sheet.
        EXPECT_EQ(stage.get<Math::Vector4f>("QEBaseRect"), Math::Vector4f(0.75F, 0.5F, 1, 1));
        EXPECT_EQ(stage.recorder.heard[id], "SRF");
        for (const auto& [member, heard] : stage.recorder.heard)
            EXPECT_EQ(heard.find_first_of("CD"), std::string::npos) << heard;
    }
}

TEST_F(Groups, ASequenceKeepsItsScheduleThroughDelaysCyclesAndPauses) {
    const auto paused = [](const auto& animation) {
        animation->setOnSuspendBehaviour(OnSuspendBehaviour::Pause);
        return animation;
    };
    const auto twice = paused(number("a", 0, 1, 100));
    twice->setRepeatCount(2);
    const auto inner =
        paused(group(sequence, {paused(number("b", 0, 1, 150)), paused(number("c", 0, 1, 100))}));
    inner->setOffset(ms(50));
    set("refused", true);
    // The property "refused" holds a bool, so a float animation does not fit it. The sequence has
    // to go on past this member, which with its length of 0 moves nothing in the schedule.
    const auto outer =
        paused(group(sequence, {twice, number("refused", 0, 1, 0), inner, paused(number("d", 0, 1, 200))}));
    outer->setOffset(ms(300));
    outer->setRepeatCount(3);
    add(outer);
    // After the delay of 300, "a" takes 2 * 100, so "b" starts at 300 + 200 + 50 = 550, "c" 150
    // later and "d" at 800. With its 200 ms a cycle lasts 1000, the delay included.
    const std::map<std::string, int> schedule{{"a", 300}, {"b", 550}, {"c", 700}, {"d", 800}};

    std::map<std::string, int> runs;
    Duration start = origin;
    for (int step = 0; list.animate(now, now, changed).active; ++step) {
        for (const SmartPtr<Animator>& animator : changed) {
            const auto* const member = dynamic_cast<PropertyAnimation*>(animator->getAnimation().get());
            if (member == nullptr || animator->getState() != Animator::State::Started)
                continue;
            const std::string& name = member->getPropertyName();
            // Frames come every 17 ms and rarely meet the schedule, so this holds only if a member
            // starts at its planned time and not at the frame that noticed it.
            EXPECT_EQ(animator->getStartTime(), start + ms(1000 * runs[name]++ + schedule.at(name))) << name;
        }
        deliver();
        if (step % 3 == 0) {
            suspendFor(ms(777));
            // A pause moves the rest of the schedule by its whole length.
            start += ms(777);
        }
        now += ms(17);
    }
    EXPECT_EQ(runs, (decltype(runs){{"a", 3}, {"b", 3}, {"c", 3}, {"d", 3}}));
    EXPECT_NE(recorder.heard[idOf(outer, 2)].find("pr"), std::string::npos);
}

TEST_F(Groups, ListenersHearInOrderAlsoWhenAllRunsInOneFrame) {
    const auto inner = group(sequence, {number("x", 0, 1, 10), number("x", 1, 2, 10)});
    const auto outer = group(sequence, {inner, number("x", 2, 3, 10)});
    const unsigned id = add(outer), nested = idOf(outer, 0), last = idOf(outer, 1);
    frameAt(0);
    // The 30 ms of the sequence end long before this frame, so whatever frame 0 left open is
    // reported here: a group starts before its first member and finishes after its last.
    frameAt(1000);
    EXPECT_EQ(recorder.order, (decltype(recorder.order){{id, 'S'},
                                                        {nested, 'S'},
                                                        {idOf(inner, 0), 'S'},
                                                        {idOf(inner, 0), 'F'},
                                                        {idOf(inner, 1), 'S'},
                                                        {idOf(inner, 1), 'F'},
                                                        {nested, 'F'},
                                                        {last, 'S'},
                                                        {last, 'F'},
                                                        {id, 'F'}}));
}

TEST_F(Groups, ParallelMembersRunInFullAfterTheDelay) {
    Starter starter;
    const auto member = number("x", 0, 100, 100);
    // Inside a group the member does not wait for a release: it runs on the group's time and the
    // starter is never told that it is ready.
    starter.synchronize(*member);
    const auto delayed = group(parallel, {member});
    delayed->setOffset(ms(200));
    add(delayed);
    EXPECT_EQ(frameAt(100), moving);
    EXPECT_EQ(shown.writes, 0);
    for (const int time : {230, 275}) {
        frameAt(time);
        EXPECT_FLOAT_EQ(get("x"), time - 200);
    }
    EXPECT_EQ(starter.ready, 0);
}

TEST_F(Groups, ADeferredStartHoldsForAllMembers) {
    const auto deferred =
        group(parallel, {number("x", 0, 100, 100),
                         group(sequence, {number("y", 0, 100, 20), number("y", 0, 100, 80)})});
    deferred->setDeferredStartEnabled(true);
    add(deferred);
    // Time counts from the second frame, at 800, so 810 gives x = 10 and y = 10 / 20 of 100. The
    // second y member counts from 820: the frame at 840 still shows the end of the first, and 860
    // shows (860 - 820) / 80 = 50.
    for (const auto [time, x, y] :
         {std::array{500, 0, 0}, {800, 0, 0}, {810, 10, 50}, {840, 40, 100}, {860, 60, 50}}) {
        frameAt(time);
        EXPECT_FLOAT_EQ(get("x"), x);
        EXPECT_FLOAT_EQ(get("y"), y);
    }
}

TEST_F(Groups, AFinishedMemberDoesNotWriteAgainAtTheGroupsEnd) {
    add(group(parallel, {number("x", 0, 1, 10), number("y", 0, 1, 100)}));
    frameAt(0);
    frameAt(20);
    set("x", 7.0F);
    EXPECT_EQ(frameAt(100), resting);
    EXPECT_EQ(get("x"), 7);
}

TEST_F(Groups, CancellingFinishesTheRunningMemberAndDropsTheRest) {
    const auto both = group(sequence, {number("x", 0, 1, 100), number("x", 5, 6, 100)});
    const unsigned id = add(both);
    frameAt(10);
    list.removeAllAnimations();
    EXPECT_EQ(frame(), resting);
    EXPECT_EQ(get("x"), 1);
    // The second member was never reached and is not even heard as discarded.
    EXPECT_EQ(recorder.heard, (decltype(recorder.heard){{id, "SC"}, {idOf(both, 0), "SF"}}));
}

TEST_F(Groups, AnEndlessMemberAtAnyDepthKeepsThemOpenUntilItIsRemoved) {
    const auto endless = number("x", 0, 1, 1000);
    endless->setRepeatCount(AnimationBase::endlessRepeatCount);
    const auto inner = group(parallel, {endless});
    const unsigned id = add(group(sequence, {inner, number("y", 0, 100, 100)}));
    frameAt(0);
    // Ten days are 864000000 ms, which still fits an int. A float of that size moves in steps of
    // 64, so the exact quarter below shows that the days don't pass through one.
    const int days = 10 * 86400000;
    frameAt(days + 250);
    EXPECT_EQ(get("x"), 0.25F);

    list.removeAnimation(idOf(inner, 0));
    // The sequence moves on in this frame, and y counts from here: 50 ms later it is at 50.
    frameAt(days + 300);
    frameAt(days + 350);
    EXPECT_EQ(get("y"), 50);
    frameAt(days + 400);
    EXPECT_EQ(frameAt(days + 410), resting);
    EXPECT_EQ(recorder.heard[id], "SF");
}

TEST_F(Groups, ANestedOneCanBeInterruptedAndRemoved) {
    const auto inner = group(parallel, {number("x", 0, 1, 1000)});
    inner->setOnSuspendBehaviour(OnSuspendBehaviour::Cancel);
    // The same group is put in twice, but each place has an id of its own, as the separate "SC" of
    // both shows.
    const auto outer = group(sequence, {inner, inner, number("y", 0, 100, 100)});
    add(outer);
    frameAt(10);
    EXPECT_FALSE(interrupt());
    frameAt(20);
    list.removeAnimation(idOf(outer, 1));
    frameAt(30);
    for (const std::size_t member : {0, 1})
        EXPECT_EQ(recorder.heard[idOf(outer, member)], "SC");
    EXPECT_EQ(get("x"), 1);
    // The third member started in the frame at 30, so 25 of its 100 ms have passed.
    frameAt(55);
    EXPECT_EQ(get("y"), 25);
}

TEST_F(Groups, BlendedMembersMoveAgainInTheNextCycle) {
    const auto twice = group(parallel, {skeletal(0, 100, 100), pose("a", 0, 100, 100)});
    twice->setRepeatCount(2);
    add(twice);
    for (const int time : {0, 50, 100, 125}) {
        frameAt(time);
        // At 100 the second cycle has begun, so 0 is shown there and not the 100 of the first
        // cycle's end.
        EXPECT_EQ(boneX(), time % 100);
        EXPECT_EQ(shown.weights["a"], time % 100);
    }
    // The group counts as well as its two members.
    EXPECT_EQ(list.getAnimationsCount(), 3U);
}

} // namespace
} // namespace Mirath::UIEngine::Animations
