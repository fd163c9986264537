// Most tests are written in Java, as the package's users write. Those here look at what the engine is given.

#include "api/animation/animation_factory.h"
#include "api/animation/callbacks/timing_function_factory.h"
#include "api/render/properties/value_properties.h"
#include "testing/engine/allocation_count.h"
#include "testing/java_vm.h"
#include "ui/animation/animators/animation_listener.h"
#include "ui/animation/animators/visual_value.h"
#include "ui/transitions/transition.h"

#include <gtest/gtest.h>
#include <typeinfo>

ZEL_JAVA_TEST(Descriptions, Descriptions, keepTheirSettings)
ZEL_JAVA_TEST(Descriptions, Descriptions, ofTransactionsKeepTheirSettingsAndThreadsTheirDefaults)
ZEL_JAVA_TEST(Descriptions, Descriptions, inAGroupAreCopiesOfTheirOwnClass)
ZEL_JAVA_TEST(Descriptions, Descriptions, keepTheirKeyFrames)

ZEL_JAVA_TEST(Curves, Curves, areChosenByTheirNumbers)
ZEL_JAVA_TEST(Curves, Curves, ofValuesGetTheirArgumentsInOrder)

ZEL_JAVA_TEST(Skeletons, Skeletons, keepEveryBoneThatALookupAnswered)
ZEL_JAVA_TEST(Skeletons, Skeletons, arePlacedInFourWays)
ZEL_JAVA_TEST(Skeletons, Skeletons, havePosesThatGrow)
ZEL_JAVA_TEST(Skeletons, Skeletons, areAnimatedByClips)

ZEL_JAVA_TEST(Refusals, Refusals, ofAnimationsChangeNothing)
ZEL_JAVA_TEST(Refusals, Refusals, ofBonesAndClipsChangeNothing)

ZEL_JAVA_TEST(Runs, Runs, ofEachPropertyReachTheirOwnReceiverMethod)
ZEL_JAVA_TEST(Runs, Runs, startAndEndInEveryWay)
ZEL_JAVA_TEST(RunThreads, Runs, followAFunctionAndAnInterpolatorOfJava)
ZEL_JAVA_TEST(RunThreads, Runs, keepTheirCallbacksAliveExactlyAsLong)
ZEL_JAVA_TEST(RunThreads, Runs, goOnWhenTheirCallbacksAreDeleted)

namespace Qenx {
namespace {

// Answers 9 at 0.25, which a linear curve can't, so the result shows whether the owner was asked.
struct Constant : AnimationTimingFunction {
    float getInterpolationTime(float) override { return 9; }
};

// Answers the end at once: from 2 to 6 at 0.25 that is 6, where a linear interpolation gives 3.
struct Ends : AnimationValueInterpolator {
    float interpolate(float, float, float end) override { return end; }
    Vector2f interpolate(float, const Vector2f&, const Vector2f& end) override { return end; }
    Vector3f interpolate(float, const Vector3f&, const Vector3f& end) override { return end; }
    Vector4f interpolate(float, const Vector4f&, const Vector4f& end) override { return end; }
    Quaternion interpolate(float, const Quaternion&, const Quaternion& end) override { return end; }
};

// The engine's side of a callback may outlive the callback. This asks three such bridges before
// and after their owners are destroyed: two fall back to linear, while the one made from a
// built-in curve goes on with that curve.
TEST(Bridges, allocateNothingAndAreLinearWithoutTheirOwnerUnlessTheyOwnACurve) {
    const zel_testing::JavaVm java;
    auto* const constant = new Constant;
    auto* const ends = new Ends;
    auto* const square = TimingFunctionFactory::createAccelerateTimingFunction(0);
    const auto function = toEngine(constant), curve = toEngine(square);
    const auto interpolator = toEngine(ends);
    const auto ask = [&] {
        return Vector3f(function->getInterpolationTime(0.25F), interpolator->interpolate(2.0F, 6.0F, 0.25F),
                        curve->getInterpolationTime(0.5F));
    };

    // Counted after the bridges are made, since making them may allocate; what must not is asking
    // them, which happens while frames are drawn.
    const auto allocations = zel_testing::getAllocationCount();
    const Vector3f owned = ask();
    EXPECT_EQ(zel_testing::getAllocationCount(), allocations);
    EXPECT_EQ(owned, Vector3f(9, 6, 0.25F));

    destroy(constant);
    destroy(ends);
    destroy(square);
    // The function now passes 0.25 through, the interpolator gives 2 + (6 - 2) * 0.25 = 3, and the
    // square still answers 0.5 * 0.5 = 0.25.
    EXPECT_EQ(ask(), Vector3f(0.25F, 3, 0.25F));
    EXPECT_EQ(getOwnerOf(curve.get()), nullptr);
}

// Asks the listener before it has an adapter, with an adapter but no value, and after values of
// bones and poses. In all these cases the receiver must stay untouched.
TEST(Listeners, showNoValueWithoutOneAndNoneOfBonesOrPoses) {
    struct Counter : VisualValueReceiver {
        void onOther() override { ++count; }
        int count = 0;
    } receiver;
    const zel_testing::JavaVm java;
    AnimationListener listener;
    listener.getCurrentValue(receiver);
    const auto adapter = toEngine(&listener);
    listener.getCurrentValue(receiver);
    for (const auto& value : {Animations::makeBoneParamsValue({}), Animations::makePoseParamsValue({})}) {
        adapter->setCurrentValue(value);
        listener.getCurrentValue(receiver);
    }
    EXPECT_EQ(receiver.count, 0);

    // An ordinary value does arrive, which also proves that the receiver can count, so the 0 above
    // means something.
    adapter->setCurrentValue(Animations::makeVisualValue("turn", Mirath::Math::Quaternionf()));
    listener.getCurrentValue(receiver);
    EXPECT_EQ(receiver.count, 1);

    // Nothing is expected of the result; it is enough that the call returns.
    AnimationWrapper::toReadyListener(true)->onReady({});
}

// The smart pointer holds the clone, so two clones compared within one expression exist at the
// same time and equal addresses could not come from reused memory.
SmartPtr<TransitionEffectExt> cloneOf(const TransitionAnimation& animation) {
    return SmartPtr<TransitionEffectExt>(toNative<Animations::AnimationBase>(animation)->clone());
}

TEST(Transitions, giveEachCloneAnEffectOfItsOwnWithThePresentSettings) {
    const FloatProperty texture;
    int type = 0;
    // The order is that of the type numbers, counted up by type++: Curtain is 0 and Wipe is 13. A
    // name added in the middle would shift all that follow.
    for (const std::string name :
         {"Curtain", "Folding", "CoverWithNextPage", "Cube2", "Curve", "FadeInOut", "Flip3", "Gallery",
          "Pivot", "RotateCube", "Scale", "Through", "Wave", "Wipe"}) {
        SCOPED_TRACE(name);
        TransitionAnimation animation = AnimationFactory::createTransitionAnimation(type++, 2);
        animation.setDuration(70);
        animation.enableAlphaBlending(false);
        animation.overrideSourceTexture(&texture);
        animation.overrideTargetTexture(&texture);
        // Null takes the source's override back, so that slot 0 of the clone is empty below while
        // slot 1 keeps the texture.
        animation.overrideSourceTexture(nullptr);

        const auto clone = cloneOf(animation);
        const UIEngine::Transition& effect = *clone->getTransition();
        // The name from typeid is mangled, so the class name is searched for within it, not
        // compared.
        EXPECT_NE(std::string(typeid(effect).name()).find(name + "Transition"), std::string::npos);
        EXPECT_NE(clone->getTransition(), cloneOf(animation)->getTransition());
        // The factory was given 2 and the effect answers 3: the number isn't handed on unchanged.
        EXPECT_EQ(effect.getDirection(), 3U);
        EXPECT_EQ(effect.getDuration().toMilliseconds(), 70);
        EXPECT_FALSE(effect.isAlphaBlendingEnabled());
        EXPECT_FALSE(clone->getTextureOverride(0));
        EXPECT_EQ(clone->getTextureOverride(1).get(), texture.Handle::get());
    }
    // A number without an effect still gives an animation that can be cloned, but its transition
    // is null.
    for (const int unknown : {-1, 1000})
        EXPECT_FALSE(cloneOf(AnimationFactory::createTransitionAnimation(unknown))->getTransition());
}

} // namespace
} // namespace Qenx
