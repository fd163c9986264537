/*
 * Checks how overlapping animations are mixed and what the replaced ones report. The parameterised
 * tests run twice, on bone positions and on pose weights, through a fixture that hides the
 * difference; the others look at one of the two kinds. A test adds animations to a stage, draws
 * frames at chosen times in milliseconds and compares what is shown with a value worked out by
 * hand. Many clips hold one constant value, so that the result tells directly how far a fade has
 * come.
 */
#include "ui/animation/tests/stage.h"

#include <gtest/gtest.h>

namespace Mirath::UIEngine::Animations {
namespace {

// The same story is told with bones and with pose weights.
struct CrossFade : testing::TestWithParam<bool>, Stage {
    CrossFade() : Stage(BoneParams(2)) {}

    SmartPtr<AnimationBase> fading(float from, float to, int length, int blend) {
        // A skeletal animation names the one it fades from, here the one started last, while pose
        // weights take only a fade time. The animation must therefore be built before start()
        // replaces `last`.
        if (GetParam()) {
            const auto animation = skeletal(from, to, length);
            animation->setAnimationToBlend(last, ms(blend));
            return animation;
        }
        const auto animation = pose("a", from, to, length);
        animation->setTimeToBlend(ms(blend));
        return animation;
    }
    unsigned start(const SmartPtr<AnimationBase>& animation) { return last = add(animation); }
    float getValue() { return GetParam() ? boneX() : shown.weights["a"]; }
    float valueAt(int time) {
        frameAt(time);
        return getValue();
    }

    unsigned last = AnimationBase::getInvalidId();
};

TEST_P(CrossFade, ToADelayedClipBeginsWhenTheDelayEnds) {
    const unsigned older = start(fading(1000, 2000, 1000, 0));
    frameAt(100);
    const auto delayed = fading(5000, 5000, 1000, 200);
    delayed->setOffset(ms(300));
    start(delayed);
    for (int time = 110; time <= 700; time += 10) {
        // Added at 100 with a delay of 300, the clip fades in from 400 to 600. At 500 the factor
        // is 0.5 and the value 1500 * 0.5 + 5000 * 0.5 = 3250.
        const float factor = std::clamp((time - 400) / 200.0F, 0.0F, 1.0F);
        ASSERT_NEAR(valueAt(time), (1000 + time) * (1 - factor) + 5000 * factor, 0.01) << time;
        ASSERT_EQ(recorder.heard[older], time < 600 ? "S" : "SC") << time;
    }
}

TEST_P(CrossFade, ALoneDelayedClipKeepsTheFramesComingAndShowsNothing) {
    const auto delayed = fading(1, 2, 1000, 0);
    delayed->setOffset(ms(300));
    start(delayed);
    EXPECT_EQ(frameAt(100), moving);
    EXPECT_EQ(shown.writes, 0);
    EXPECT_EQ(frameAt(1000), moving);
    // Rest is expected at 1010, not after 300 + 1000 = 1300: the delay lies within the length of
    // the clip.
    EXPECT_EQ(frameAt(1010), resting);
    EXPECT_EQ(valueAt(1020), 2);
}

TEST_P(CrossFade, EndsWithTheOlderClipAtTheLatest) {
    const unsigned older = start(fading(100, 100, 1000, 0));
    frameAt(800);
    // A fade of 500 begun at 800 would last until 1300, but the older clip ends at 1000, which
    // leaves 200. At 900 it is half way, at 200; with its full length it would show 140.
    start(fading(300, 300, 1000, 500));
    EXPECT_NEAR(valueAt(900), 200, 0.01);
    EXPECT_NEAR(valueAt(1000), 300, 0.01);
    EXPECT_EQ(recorder.heard[older], "SF");
}

TEST_P(CrossFade, OnlyAFullyFadedInClipCancelsOlderOnes) {
    const unsigned older = start(fading(1, 1, 1000, 100));
    start(fading(2, 2, 1000, 200));
    const unsigned removed = start(fading(3, 3, 1000, 0));
    list.removeAnimation(removed);
    frameAt(0);
    // The second clip is three quarters in, which is not enough to cancel the first; at 200 it is.
    // The third has no fade and would have taken over at once, had it not been removed before the
    // first frame.
    frameAt(150);
    EXPECT_EQ(recorder.heard[older], "S");
    EXPECT_EQ(recorder.heard[removed], "D");
    EXPECT_FLOAT_EQ(valueAt(200), 2);
    EXPECT_EQ(recorder.heard[older], "SC");
}

TEST_P(CrossFade, OnAHiddenLayerOnlyWhatWasStoppedLeaves) {
    const unsigned kept = add(fading(100, 200, 5000, 0));
    frameAt(100);
    const unsigned removed = add(fading(500, 500, 1000, 1000));
    frameAt(100);
    list.removeAnimation(removed);
    now += ms(1000);
    list.flushStoppedAnimators(now, now, changed);
    deliver();
    EXPECT_EQ(recorder.heard, (decltype(recorder.heard){{kept, "S"}, {removed, "SC"}}));
    EXPECT_EQ(list.getAnimationsCount(), 1U);
    // The kept clip stands where the last frame left it, at 100 + 100 * 100 / 5000 = 102. A flush
    // 1000 ms later does not carry it on to 122.
    EXPECT_FLOAT_EQ(getValue(), 102);

    add(group(GroupMode::Parallel, {fading(300, 400, 1000, 0), number("x", 0, 1, 1000), sprite(1000)}));
    frame();
    add(fading(600, 600, 1000, 500));
    frame();
    list.removeAllAnimations();
    list.flushStoppedAnimators(now, now, changed);
    EXPECT_EQ(list.getAnimationsCount(), 0U);
    // 400 is where the clip in the group ends; neither its start of 300 nor the 600 of the later
    // clip remains.
    EXPECT_EQ(getValue(), 400);
    EXPECT_EQ(frame(), resting);
}

INSTANTIATE_TEST_SUITE_P(Blenders, CrossFade, testing::Bool(),
                         [](const auto& info) { return info.param ? "Bones" : "PoseWeights"; });

TEST(Blenders, MixIndependentClipsBoneByBone) {
    Stage stage(BoneParams({}, {{7, 0, 0}, {7, 0, 0}, {7, 0, 0}, {7, 0, 0}}));
    const auto constant = [&](const BoneParams& pose, float weight) {
        const auto clip = make<Clip<BoneParams>>("", ms(100));
        clip->addKeyFrame(0, pose);
        const auto animation = make<SkeletalAnimation>(clip);
        animation->setPropertyType(PropertyType::BoneParams);
        animation->setWeight(weight);
        animation->disableBone(1);
        stage.add(animation);
    };
    constant(BoneParams({}, {{4, 0, 0}, {4, 0, 0}, {4, 0, 0}}), 0.75F);
    constant(BoneParams({{0, 0, -0.6F, -0.8F}, {0, 0, 0, 1}}, {}, {{5, 5, 5}}), 0.25F);
    // A negative, infinite or NaN weight makes a clip count for nothing, so no 9 may turn up in
    // the mix.
    for (const float none : {-1.0F, INFINITY, NAN})
        constant(BoneParams({}, {{9, 9, 9}}), none);
    stage.frame();

    const BoneParams& mixed = stage.shown.pose;
    // Bone 0 gets 0.75 * 4 + 0.25 * 0 = 3. Bone 1 is disabled in the clips and keeps the 7 of the
    // stage. Bone 2 is missing from the second clip, so the first counts in full and gives 4.
    EXPECT_EQ(mixed.translations, (std::vector<Math::Vector3f>{{3, 0, 0}, {7, 0, 0}, {4, 0, 0}}));
    EXPECT_EQ(mixed.scales[0], Math::Vector3f(2, 2, 2));
    // The second clip holds the negative of (0, 0, 0.6, 0.8), which is the same rotation. Its
    // share must enter with the sign turned, as 0.15 and 0.2, or it would work against the
    // identity of the first clip.
    EXPECT_EQ(mixed.rotations[0], normalized(Math::Quaternionf(0, 0, 0.15F, 0.2F + 0.75F * 0.75F)));
}

TEST(Blenders, BonesFadeFromWhereTheyStoodAndOnlyASuspensionHoldsThat) {
    Stage stage(BoneParams({}, {{100, 0, 0}, {100, 0, 0}}));
    const auto animation = stage.skeletal(300, 300, 10000);
    animation->setAnimationToBlend(AnimationBase::getInvalidId(), ms(200));
    const unsigned first = stage.add(animation);
    stage.frameAt(0);
    stage.list.resumeAnimations(stage.changed);
    stage.frameAt(50);
    // The resume had no suspension before it and must not disturb the fade: 50 of 200 ms is a
    // quarter of the way from 100 to 300.
    EXPECT_FLOAT_EQ(stage.boneX(), 150);

    stage.list.suspendAnimations(stage.changed);
    Stage::now += ms(100);
    stage.suspendFor(ms(200));
    stage.list.resumeAnimations(stage.changed);
    // A second holder neither restarts the fade nor ends it by leaving.
    const unsigned second = stage.add(animation);
    stage.frameAt(400);
    // 300 ms passed in suspension, so at 400 the fade has run for only 100 ms, half its time.
    EXPECT_FLOAT_EQ(stage.boneX(), 200);
    stage.list.removeAnimation(second);
    stage.frameAt(450);
    EXPECT_FLOAT_EQ(stage.boneX(), 250);

    stage.list.removeAnimation(first);
    stage.add(animation);
    stage.frameAt(450);
    stage.frameAt(550);
    // Removed and added again, the clip fades anew from 250, where the bones stood; half of the
    // way to 300 is 275.
    EXPECT_FLOAT_EQ(stage.boneX(), 275);
}

TEST(Blenders, AClipThatFadesInAllTheTimeArrivesAlsoAfterALateFirstFrame) {
    Stage stage(BoneParams({}, {{100, 0, 0}, {100, 0, 0}}));
    const auto animation = stage.skeletal(300, 300, 200);
    animation->setAnimationToBlend(AnimationBase::getInvalidId(), ms(200));
    stage.add(animation);
    stage.frameAt(150);
    stage.frameAt(200);
    // Counted from the first frame at 150, a fade of 200 would show only 150 here. The clip ends
    // at 200, though, so it must have arrived.
    EXPECT_FLOAT_EQ(stage.boneX(), 300);
}

TEST(Blenders, AClipOfALayerThatIsShownLaterFadesInFromThen) {
    Stage stage(BoneParams({}, {{100, 0, 0}, {100, 0, 0}}));
    const auto animation = stage.skeletal(300, 300, 10000);
    animation->setAnimationToBlend(AnimationBase::getInvalidId(), ms(200));
    stage.add(animation);
    stage.frameAt(1000);
    // The fade counts from this first frame, not from when the clip was added, so the bones still
    // stand at 100.
    EXPECT_FLOAT_EQ(stage.boneX(), 100);
    stage.frameAt(1100);
    EXPECT_FLOAT_EQ(stage.boneX(), 200);
}

TEST(Blenders, PoseWeightsAreSummedByNameAndZerosLeftOut) {
    Stage stage;
    const auto first = stage.pose("a", 1, 1, 1000);
    first->setClip("unused", stage.pose("unused", 0, 0, 1000)->getClip(std::size_t{0}));
    stage.add(first);
    const auto second = stage.pose("b", 1, 1, 1000);
    second->setClip("a", stage.pose("a", 0.5F, 0.5F, 1000)->getClip("a"));
    second->setTimeToBlend(ms(200));
    stage.add(second);
    stage.frameAt(50);
    // At 50 the second animation is a quarter in: `a` is 0.75 * 1 + 0.25 * 0.5 = 0.875 and `b` is
    // 0.25. The zero of `unused` gets no entry.
    EXPECT_EQ(stage.shown.weights, (PoseWeights{{"a", 0.875F}, {"b", 0.25F}}));

    // A name that has had a weight leaves again.
    stage.add(stage.pose("c", 1, 0, 100));
    stage.frameAt(100);
    // Without a fade time `c` replaces the others at once. Added at 50, it is half way from 1 to 0
    // by now.
    EXPECT_EQ(stage.shown.weights, (PoseWeights{{"c", 0.5F}}));
    stage.frameAt(150);
    EXPECT_EQ(stage.shown.weights, PoseWeights{});
}

} // namespace
} // namespace Mirath::UIEngine::Animations
