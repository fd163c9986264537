/*
 * Checks the timing code from the bottom up: interpolator curves, then value paths, then the
 * arithmetic of period and repeat count, and last whole properties and lists. Time is passed in as
 * a plain number of milliseconds, so a test can jump to a moment or run backwards without waiting.
 * The property tests use a Dial as the target and read back what was written to it. The key path
 * test uses Probe segments, whose answers show both which segment was chosen and what progress it
 * was given.
 */
#include "ui/transitions/timing/animation_property_list.h"
#include "ui/transitions/timing/typed_animation_property.h"

#include <gtest/gtest.h>

#include <functional>
#include <random>

namespace Mirath::UIEngine {

namespace {

using Animation::LinearInterpolator;

Duration ms(int64_t count) {
    return Duration::fromMilliseconds(count);
}

// The target that the properties write to. Its time starts at -1, outside the path from 10 to 20,
// so a test can tell "not written yet" from a written value. onWrite runs in the middle of a
// list's step, which lets a test change the list at that moment.
struct Dial : TimeFloatPropertyHolder, PositionVec3fPropertyHolder {
    void setTime(const float& value) override {
        time = value;
        if (onWrite)
            onWrite();
    }
    void setPosition(const Vector3f& value) override { position = value; }

    // From 10 to 20.
    SmartPtr<AnimationProperty>
    animateTime(int64_t start, const Duration& duration,
                const SmartPtr<Animation::Interpolator>& curve = Animation::getDefaultInterpolator()) {
        return AnimationPropertyTimeFloat::create(this, ms(start), duration, curve,
                                                  createSegment(10.0F, 20.0F));
    }
    // The path runs from the origin to x along one axis within 100 ms, so halfway through the x
    // coordinate is half of x.
    SmartPtr<AnimationProperty> animatePosition(int64_t start, float x, bool exclusive) {
        return AnimationPropertyPositionVec3f::create(this, ms(start), ms(100),
                                                      Animation::getDefaultInterpolator(),
                                                      createSegment<Vector3f>({}, {x, 0, 0}), exclusive);
    }

    float time = -1;
    Vector3f position;
    std::function<void()> onWrite;
};

// Shows the progress that it is asked for, unclamped.
struct Probe : SegmentAnimator<float> {
    explicit Probe(float base) : base(base) {}
    float animate(float progress) const override { return base + progress; }
    float base;
};

// Input outside the window is clamped to its ends. With 2 repeats, 0.75 lies halfway through the
// second run and gives 0.5, while 0.5 and 1 give the end of a run rather than the start of the
// next. Either reversal flag alone turns 0.2 into 0.8, and both together cancel out. An empty
// window gives the end value, and a repeat count of 0 gives the start value.
TEST(Interpolator, MapsItsWindowOntoItsRange) {
    const LinearInterpolator plain;
    const LinearInterpolator twice(0, 1, 0, 1, 2);
    const LinearInterpolator window(2, 4, 10, 20);
    const struct {
        LinearInterpolator curve;
        float input, output;
    } cases[] = {
        {plain, -0.5F, 0},
        {plain, 0.3F, 0.3F},
        {plain, 1, 1},
        {plain, 7, 1},
        {twice, 0.25F, 0.5F},
        {twice, 0.5F, 1},
        {twice, 0.75F, 0.5F},
        {twice, 1, 1},
        {window, 3, 15},
        {window, 1, 10},
        {window, 5, 20},
        {{true, false, 0, 1, 0, 1, 1}, 0.2F, 0.8F},
        {{false, true, 0, 1, 0, 1, 1}, 0.2F, 0.8F},
        {{true, true, 0, 1, 0, 1, 1}, 0.2F, 0.2F},
        {{true, false, 0, 1, 0, 1, 1}, 0, 1},
        {{3, 3}, 0, 1},
        {{0, 1, 0, 1, 0}, 0.7F, 0},
    };
    for (const auto& c : cases)
        EXPECT_NEAR(c.curve.interpolate(c.input), c.output, 1e-6) << c.curve.describe() << " at " << c.input;
    EXPECT_TRUE(plain == LinearInterpolator(false, true, 0, 1, 0, 1, 1));
    EXPECT_TRUE(plain != LinearInterpolator(true, false, 0, 1, 0, 1, 1));
}

// The expected values fit a tanh curve around 0.5 whose steepness is 2 / (1 - 2 * plateau): 4 for
// a plateau of 0.25, and 2 for 0. The curve is symmetric, so the results for 0.25 and 0.75 add up
// to 1.
TEST(Interpolator, EasesByItsPlateau) {
    const struct {
        float plateau, input, output;
    } cases[] = {{0.25F, 0, 0},          {0.25F, 0.25F, 0.105F}, {0.25F, 0.5F, 0.5F}, {0.25F, 1, 1},
                 {0.2F, 0.25F, 0.1336F}, {0.2F, 0.75F, 0.8664F}, {0, 0.25F, 0.1966F}};
    for (const auto& c : cases)
        EXPECT_NEAR(Animation::createEasing(c.plateau)->interpolate(c.input), c.output, 1e-4) << c.plateau;
    EXPECT_EQ(Animation::AccelerateDecelerateInterpolator().getPlateau(), 0.25F);
}

TEST(SegmentAnimator, ClampsAndTakesTheShorterArc) {
    const LinearSegmentAnimator<float> line(2, 4);
    EXPECT_EQ(line.animate(-1), 2);
    EXPECT_EQ(line.animate(0.5F), 3);
    EXPECT_EQ(line.animate(9), 4);

    const float s = std::sqrt(0.5F);
    // The end is a quarter turn about z, written with both signs negative. A quaternion and its
    // negative are the same rotation, so halfway along the shorter arc lies an eighth of a turn,
    // -sin 22.5° and -cos 22.5°, in the sign of the end.
    const LinearSegmentAnimator<Quaternionf> quarter(Quaternionf::identity(), {0, 0, -s, -s});
    EXPECT_NEAR(quarter.animate(0.5F).z, -0.382683, 1e-6);
    EXPECT_NEAR(quarter.animate(0.5F).w, -0.923880, 1e-6);
    EXPECT_EQ(quarter.animate(2), Quaternionf(0, 0, -s, -s));
}

// A segment reaches from its key to the next one, or to 1 after the last. With keys 0, 0.3 and
// 0.7, progress 0.4 is 0.1 into a segment of 0.4, hence 10.25. Progress before the first key gives
// a negative share: 0.1 with a key at 0.2 is -0.1 / 0.8. Progress above 1 counts as 1, and where
// two keys coincide the later one wins at that point.
TEST(KeyAnimator, GivesEachSegmentItsOwnProgress) {
    // The segment of the n-th key answers 10 n + its progress.
    const struct {
        std::vector<float> keys;
        float progress, value;
    } cases[] = {
        {{0, 0.5F}, 0.25F, 0.5F},
        {{0, 0.5F}, 0.5F, 10},
        {{0, 0.5F}, 0.75F, 10.5F},
        {{0, 0.5F}, 3, 11},
        {{0.2F}, 0.6F, 0.5F},
        {{0.2F}, 0.1F, -0.125F},
        {{0, 1}, 1, 10},
        {{0.3F, 0.3F}, 0.3F, 10},
        {{0.3F, 0.3F}, 0.2F, -1 / 7.0F},
        {{0, 0.3F, 0.7F}, 0.4F, 10.25F},
    };
    for (const auto& c : cases) {
        KeyAnimator<float> path;
        for (std::size_t n = 0; n < c.keys.size(); ++n)
            path.addKey({c.keys[n], SmartPtr<Probe>(new Probe(10.0F * float(n)))});
        EXPECT_NEAR(path.animate(c.progress), c.value, 1e-5) << testing::PrintToString(c.keys) << c.progress;
    }
}

TEST(AnimationParam, KeepsPeriodAndCountInStep) {
    AnimationParam param;
    EXPECT_EQ(param.getPeriod(), ms(500));
    // The count now leads, so the new duration below changes the period to 1000 / 4. Once the
    // period of 300 ms leads, the count becomes 1000 / 300 rounded down.
    param.setRepeatCount(4);
    param.setDuration(ms(1000));
    EXPECT_EQ(param.getPeriod(), ms(250));
    param.setPeriod(ms(300));
    EXPECT_EQ(param.getRepeatCount(), 3);
    param.setRepeatCount(0);
    EXPECT_EQ(param.getPeriod(), ms(0));
}

TEST(AnimationProperty, HoldsTheValueOfItsTimeWhicheverWayTheTimeRuns) {
    Dial dial;
    const auto property = dial.animateTime(300, ms(400), Animation::createEasing());
    property->getParam()->setRepeatCount(2);
    property->setHoldLastFrame(true);
    // The list keeps finished properties, since the random times below return from after the end
    // to before it.
    AnimationPropertyList list(false);
    list.add(property);
    list.step(ms(299), nullptr);
    EXPECT_EQ(dial.time, -1) << "one that has never run leaves its holder alone";
    // This first real frame writes 10. Without it, a random time before 300 could come first and
    // still find -1, because a property that has not run writes nothing there.
    list.step(ms(300), nullptr);

    std::mt19937 random(7);
    for (int i = 0; i < 2000; ++i) {
        const auto now = int64_t(random() % 1000);
        // Two repeats in 400 ms make a period of 200 ms: at 550 the second run is 50 ms old, a
        // fraction of 0.25. Before the start the value is that of fraction 0, and from 700 on that
        // of fraction 1.
        const double fraction = now < 300 ? 0 : now >= 700 ? 1 : double((now - 300) % 200) / 200;
        // The default easing written out: the steepness of 4 belongs to the plateau of 0.25, and
        // tanh(2) scales the ends to exactly 0 and 1.
        const double eased = (std::tanh(4 * (fraction - 0.5)) + std::tanh(2)) / (2 * std::tanh(2));
        ASSERT_TRUE(list.step(ms(now), nullptr));
        ASSERT_NEAR(dial.time, 10 + 10 * eased, 1e-4) << now;
    }
}

TEST(AnimationProperty, EndsWhereItsInterpolatorLeadsAfterOneHeldFrame) {
    Dial dial;
    const auto property = dial.animateTime(
        0, ms(100), SmartPtr<LinearInterpolator>(new LinearInterpolator(true, false, 0, 1, 0, 1, 1)));
    property->setHoldLastFrame(true);
    // The property now runs from 50 to 150 ms. At 125 it is three quarters through, which the
    // reversed curve turns into 0.25, hence 12.5.
    property->shiftStartTime(ms(50));
    EXPECT_TRUE(property->step(ms(125)));
    EXPECT_FLOAT_EQ(dial.time, 12.5F);
    // The held frame applies the end of the path without the interpolator, so it shows 20 although
    // the curve runs towards 10. The next step finishes and writes the value where the curve ends.
    EXPECT_TRUE(property->step(ms(150)));
    EXPECT_EQ(dial.time, 20);
    EXPECT_FALSE(property->step(ms(151)));
    EXPECT_EQ(dial.time, 10);

    dial.time = -1;
    EXPECT_TRUE(dial.animateTime(0, Duration(999))->step(ms(5))) << "less than a millisecond is inert";
    EXPECT_EQ(dial.time, -1);
}

TEST(AnimationPropertyList, ReplacesExclusivePropertiesOfOneKind) {
    for (const bool exclusive : {true, false}) {
        Dial dial;
        AnimationPropertyList list;
        list.add(dial.animateTime(0, ms(100)));
        list.add(dial.animatePosition(0, 1, exclusive));
        list.add(dial.animatePosition(100, 8, exclusive));
        EXPECT_EQ(list.getCount(), exclusive ? 2U : 3U);
        list.step(ms(50), nullptr);
        // When exclusive, the second property has replaced the first and starts only at 100, so
        // nothing is written yet. Otherwise the first still runs and is halfway to 1.
        EXPECT_EQ(dial.position.x, exclusive ? 0 : 0.5F);
        list.step(ms(150), nullptr);
        // Both ways end at half of 8. In the shared case the first property also writes its end
        // value of 1 in this step, but the second comes later in the list and overwrites it.
        EXPECT_EQ(dial.position.x, 4);
    }
}

TEST(AnimationPropertyList, RemovesAfterTheStepAndReportsWhatHasAListener) {
    Dial dial;
    AnimationPropertyList list;
    const auto doomed = dial.animatePosition(0, 1, true);
    const auto heard = dial.animateTime(0, ms(100));
    heard->getParam()->setCompletionListener(5);
    list.add(heard);
    list.add(doomed);
    // The time property was added first, so this removal arrives before the position has been
    // stepped. The position must still be written in that step and be gone afterwards.
    dial.onWrite = [&] { list.remove(doomed->getKey()); };

    AnimationPropertyList::Properties finished;
    EXPECT_TRUE(list.step(ms(50), &finished));
    EXPECT_EQ(dial.position.x, 0.5F);
    EXPECT_EQ(list.getCount(), 1U);
    dial.onWrite = {};
    list.add(dial.animatePosition(0, 1, true));
    // Both properties end here and the list is empty, but only the one with a completion listener
    // is reported.
    EXPECT_FALSE(list.step(ms(100), &finished));
    EXPECT_EQ(finished, AnimationPropertyList::Properties{heard});
}

} // namespace

} // namespace Mirath::UIEngine
