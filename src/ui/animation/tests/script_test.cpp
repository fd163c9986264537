/*
 * Puts an animation list through long random sequences of calls and checks the events afterwards
 * instead of the values. A script draws nested animations, adds, removes, releases, suspends and
 * steps them, and remembers their ids. Whenever the list reports that nothing is active or left,
 * the events heard so far must form closed runs. At the end the script removes what is endless and
 * lets the rest run out. The seed is traced, so a failing sequence can be played again.
 */
#include "ui/animation/tests/stage.h"

#include <gtest/gtest.h>

#include <random>
#include <set>

namespace Mirath::UIEngine::Animations {
namespace {

// Does random things to one list. Whenever a layer would drop the list, all must have ended.
class Script {
public:
    explicit Script(unsigned seed) : random(seed) {}

    void run() {
        for (int step = 0; step < 150; ++step)
            act();
        // Whatever has an end gets there by itself.
        for (const unsigned id : endless)
            stage.list.removeAnimation(id);
        // Held animations do not end by themselves, so each round releases whatever waits. The
        // bound catches an animation that never gets to its end.
        for (int frames = 0; frame(200).active; ++frames) {
            ASSERT_LT(frames, 1000);
            for (const unsigned id : added)
                stage.list.startAnimation(id);
        }
        expectAllEnded();
    }

private:
    // A number from 0 up to, but not including, the end, which must not be 0. For that reason
    // anyId() looks for an empty list first.
    unsigned below(std::size_t end) { return static_cast<unsigned>(random() % end); }
    unsigned anyId() { return ids.empty() ? 0 : ids[below(ids.size())]; }
    std::string anyName() { return {static_cast<char>('a' + below(3))}; }

    SmartPtr<AnimationBase> makeKind(int depth) {
        const int length = 1 + below(200);
        // Two of six picks are groups. From depth 3 on only the first four kinds are left, which
        // bounds the nesting.
        switch (below(depth < 3 ? 6 : 4)) {
        case 0:
            return stage.number(anyName(), 0, 1, length);
        case 1:
            return stage.sprite(length);
        case 2: {
            const auto animation = stage.skeletal(0, 1, length);
            // The factor of 0 or 1 makes about half of these times zero. The id to blend with may
            // belong to something that has already ended.
            animation->setAnimationToBlend(anyId(), ms(below(2) * below(100)));
            return animation;
        }
        case 3: {
            const auto animation = stage.pose(anyName(), 0, 1, length);
            animation->setTimeToBlend(ms(below(2) * below(100)));
            return animation;
        }
        default: {
            const auto group = stage.group(below(2), {});
            // Members go into the ids but not into the added ones, as they are neither released by
            // the closing loop nor bound to end just once.
            for (unsigned count = 1 + below(3); count > 0; --count)
                ids.push_back(group->addAnimation(makeAnimation(depth + 1)));
            return group;
        }
        }
    }

    SmartPtr<AnimationBase> makeAnimation(int depth) {
        const SmartPtr<AnimationBase> animation = makeKind(depth);
        animation->setOffset(ms(below(2) * below(80)));
        animation->setRepeatCount(below(25) == 0 ? AnimationBase::endlessRepeatCount : 1 + below(2));
        // Gathered over the whole tree, since one endless member keeps the outermost group open.
        hasEndlessPart |= animation->isEndless();
        animation->setDirection(below(2));
        animation->setFillAfterMode(below(3));
        animation->setOnSuspendBehaviour(below(4));
        animation->setDeferredStartEnabled(below(5) == 0);
        animation->setFpsLimit(below(5) == 0 ? below(100) : 0);
        if (below(5) == 0)
            starter.synchronize(*animation);
        if (below(20) == 0)
            animation->setTimingFunction(make<Curve>([](float t) { return t < 0.5F ? t : throw 1; }));
        return animation;
    }

    void add() {
        hasEndlessPart = false;
        const unsigned id = stage.add(makeAnimation(0), below(2));
        ids.push_back(id);
        added.push_back(id);
        if (hasEndlessPart)
            endless.push_back(id);
    }

    void act() {
        // The shares are in fortieths: ten for adding, and the eighteen left at the end for a
        // frame. One frame in ten may be a long jump of up to 2 s.
        const unsigned choice = below(40);
        if (choice < 10)
            add();
        else if (choice < 13)
            stage.list.removeAnimation(anyId());
        else if (choice < 16)
            stage.list.startAnimation(anyId());
        else if (choice < 17)
            stage.list.removePropertyAnimator(below(2), anyName());
        else if (choice < 18)
            stage.list.removeAllAnimations();
        else if (choice < 20)
            stage.suspendFor(ms(below(500)));
        else if (choice < 21)
            interrupt();
        else if (choice < 22)
            stage.list.flushStoppedAnimators(Stage::now, Stage::now, stage.changed);
        else if (!frame(below(10) == 0 ? below(2000) : below(40)).active)
            expectAllEnded();
    }

    void interrupt() {
        if (stage.interrupt())
            expectAllEnded();
    }

    StepResult frame(int milliseconds) {
        Stage::now += ms(milliseconds);
        return stage.frame();
    }

    // The members of repeated groups run more than once.
    void expectAllEnded() {
        EXPECT_EQ(stage.list.getAnimationsCount(), 0U);
        const std::set<unsigned> once(added.begin(), added.end());
        for (const unsigned id : ids) {
            const std::string& heard = stage.recorder.heard[id];
            bool runs = false;
            int ends = 0;
            for (const char event : heard) {
                // A run may begin only while none is open, and any other event needs an open one.
                // "SRF" passes; an "F" after it would not. "D" opens and closes a run at once.
                ASSERT_EQ(runs, event != 'S' && event != 'D') << heard;
                runs = event != 'F' && event != 'C' && event != 'D';
                ends += !runs;
            }
            ASSERT_FALSE(runs) << heard;
            // An animation that the list refused fails here as well: nothing was heard of it, so
            // it has no end.
            ASSERT_TRUE(ends == 1 || !once.contains(id)) << heard;
        }
    }

    std::mt19937 random;
    // Declared before the stage and so destroyed after it, since animations in the list refer to
    // it.
    Starter starter;
    Stage stage{BoneParams(2)};
    std::vector<unsigned> ids; // members too
    std::vector<unsigned> added;
    std::vector<unsigned> endless;
    bool hasEndlessPart = false;
};

TEST(Script, EveryRunEndsExactlyOnce) {
    // Stops at the first seed that fails, which keeps the report to one sequence.
    for (unsigned seed = 0; seed < 300 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        Script(seed).run();
    }
}

} // namespace
} // namespace Mirath::UIEngine::Animations
