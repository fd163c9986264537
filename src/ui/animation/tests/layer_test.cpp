/*
 * Runs animations on a real visual layer, above all transitions, whose effect is replaced by one
 * that writes down its calls. A test hands an animation to play(), which registers it with the
 * layer's own list, and then steps that list with frameAt(). The stage underneath supplies the
 * clock, the recorder and the list of changed animators, while its own animation list stays idle.
 * What arrives is read from the layer, from the effect and from the events heard.
 */
#include "scene_model/nodes/group.h"
#include "ui/animation/descriptions/transition_animation.h"
#include "ui/animation/tests/stage.h"
#include "ui/frame/visual_logic.h"
#include "ui/transitions/transition.h"
#include "ui/visual_layers/visual_layer.h"

#include <gtest/gtest.h>

namespace Mirath::UIEngine::Animations {
namespace {

using Number = EngineModel::TypedPropertyHolder<float>;

// Draws nothing, so it needs no surface; notes the milliseconds that it is stepped to.
struct NotingEffect : Transition {
    NotingEffect() : Transition(1, ms(100), false) {}

    void start(VisualLayer*, const Duration&) override {
        // A second start throws too, so an animation that repeats has to keep the effect it
        // started once.
        if (++starts > 1 || failsToStart)
            throw std::runtime_error("the effect does not start");
    }
    void setTexture(unsigned page, const SmartPtr<Property>& texture) override { pages[page] = texture; }
    void resetElements() override { ++resets; }
    void setUp(VisualLayer*, const Duration&) override {}
    void createElements() override {}
    void onFrame(const Duration& now, bool) override {
        // The cast cuts off fractions; the small amount added keeps a time just below a whole
        // millisecond from becoming the one before.
        times.push_back(static_cast<int>((now - Stage::origin + Duration(500)).toMilliseconds()));
    }

    [[nodiscard]] bool isShown() const {
        const EngineModel::Node* const holder = getOutputGroup()->getParent();
        // A parent alone is not enough: the effect counts as shown while the node that holds its
        // output hangs in another one.
        return holder != nullptr && holder->getParent() != nullptr;
    }

    bool failsToStart = false;
    int starts = 0;
    int resets = 0;
    std::vector<int> times;
    std::array<SmartPtr<Property>, 2> pages;
};

// A layer with a list of its own beside the stage's. Its visual logic has no surface: the layer is never
// synchronised, so it never asks for a frame.
struct OnALayer : testing::Test, Stage {
    OnALayer() { layer.registerInVisualLogic(logic); }

    // Both pages are given, since nothing can be drawn here.
    SmartPtr<TransitionAnimation> transition(const SmartPtr<NotingEffect>& played) {
        const auto animation = heard(make<TransitionAnimation>(1, ms(100)));
        animation->setTransition(played);
        animation->setTexture(TransitionAnimation::sourcePage, page);
        animation->setTexture(TransitionAnimation::targetPage, page);
        return animation;
    }

    // Registers the very object, without the clone and the preparation of Stage::add(), so it
    // needs a new id first.
    unsigned play(const SmartPtr<AnimationBase>& animation) {
        animation->generateId();
        EXPECT_TRUE(own.registerAnimation(animation, now, 0));
        return animation->getId();
    }

    // Hides the frameAt() of the stage. Transitions are updated after the step, for both values of
    // the flag, and the events come last.
    StepResult frameAt(int milliseconds) {
        now = origin + ms(milliseconds);
        const StepResult result = own.animate(now, now, changed);
        own.updateTransition(true);
        own.updateTransition(false);
        deliver();
        return result;
    }

    const SmartPtr<Number> page = make<Number>(1);
    const SmartPtr<VisualLogic> logic = make<VisualLogic>(nullptr);
    VisualLayer layer{false};
    // Declared after the layer that it points to, so that it is destroyed before it.
    AnimationList own{&layer};
    const SmartPtr<NotingEffect> effect = make<NotingEffect>();
};

TEST_F(OnALayer, APropertyMovesFromItsCurrentValue) {
    layer.registerPropertyValue("QEOpacity", make<Number>(1), 0);
    const auto fade = make<FloatAnimation>("QEOpacity");
    fade->setEndValue(0);
    fade->setDuration(ms(100));
    play(fade);
    play(sprite(100));
    frameAt(25);
    // No start value was given, so the fade begins at the registered 1 and has lost a quarter
    // after 25 of 100 ms.
    EXPECT_EQ(layer.getOpacity(), 0.75F);
    // The second sprite frame, as left, top, right and bottom: 128 / 512, 0, 256 / 512 and 128 /
    // 256.
    EXPECT_EQ(layer.getBaseRect(), Math::Vector4f(0.25F, 0, 0.5F, 0.5F));
    EXPECT_FALSE(own.registerAnimation(number("QEVisibility", 0, 1, 100), now, 0));
}

TEST_F(OnALayer, ATransitionsTimeRunsEvenlyAcrossAPauseAndItsEndIsDrawn) {
    const auto animation = transition(effect);
    animation->setOnSuspendBehaviour(OnSuspendBehaviour::Pause);
    animation->setRepeatCount(2);
    const unsigned id = play(animation);
    EXPECT_EQ(frameAt(1000), moving);
    frameAt(1020);
    own.suspendAnimations(changed);
    now += ms(500);
    own.resumeAnimations(changed);
    // At 1700 both cycles are over, but the frame still counts as moving and the effect stays up;
    // the next one takes it down.
    for (const int time : {1540, 1610, 1700})
        EXPECT_EQ(frameAt(time), moving);
    EXPECT_TRUE(effect->isShown());
    EXPECT_EQ(frameAt(1710), resting);
    EXPECT_FALSE(effect->isShown());
    // Each time is the start at 1000 plus the place in the cycle. With the 500 ms pause taken off,
    // 1540 is 40 into the first cycle and 1610 is 10 into the second; the end stands at 1100.
    EXPECT_EQ(effect->times, (std::vector{1020, 1040, 1010, 1100, 1100}));
    EXPECT_EQ(effect->resets, 1);
    EXPECT_EQ(recorder.heard[id], "SprRF");
}

TEST_F(OnALayer, AReversedAndDeferredTransitionRunsBackwards) {
    const auto animation = transition(effect);
    animation->setDirection(AnimationDirection::Reverse);
    animation->setDeferredStartEnabled(true);
    play(animation);
    for (const int time : {0, 40, 50, 80, 150})
        frameAt(time);
    // Frame 0 steps nothing. The times run down from 40 + 100 = 140, which is held once more at
    // 50, where the clock starts: 80 gives 140 - 30 and 150 gives 140 - 100.
    EXPECT_EQ(effect->times, (std::vector{140, 140, 110, 40}));
}

TEST_F(OnALayer, ATransitionThatIsReplacedOrFailsGivesTheLayerBack) {
    const unsigned replaced = play(transition(effect));
    frameAt(0);
    frameAt(10);
    const auto failing = make<NotingEffect>();
    failing->failsToStart = true;
    const unsigned failed = play(transition(failing));
    frameAt(20);
    EXPECT_EQ(frameAt(30), resting);
    EXPECT_FALSE(effect->isShown());
    // The effect that threw is not tried again in the second frame, and its animation is discarded
    // without ever being heard to start.
    EXPECT_EQ(failing->starts, 1);
    EXPECT_EQ(recorder.heard, (decltype(recorder.heard){{replaced, "SC"}, {failed, "D"}}));
}

TEST_F(OnALayer, AnOverriddenPageIsTheRefreshedTwin) {
    const SmartPtr<Property> twin =
        page->getCachedCopy(logic->getRenderSide())->getCachedCopy(logic->getRenderSide());
    // Changed after the twin was taken, so reading 2 from it below means that the transition
    // refreshed this object and did not put another in its place.
    page->set(2);
    play(transition(effect));
    frameAt(0);
    EXPECT_EQ(effect->pages[1], twin);
    EXPECT_EQ(EngineModel::propertyCast<EngineModel::TypedProperty<float>>(*twin)->get(), 2);
}

} // namespace
} // namespace Mirath::UIEngine::Animations
