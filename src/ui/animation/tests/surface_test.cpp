// Animations on a surface that draws, by the real clock.

#include "ui/transitions/effects/fade_in_out_transition.h"
#include "ui/transitions/tests/transition_stage.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"
#include "ui/widget_layers/tests/layer_kit.h"

namespace Mirath::UIEngine::Animations {
namespace {

using Picture = zel_testing::Picture;

// A window as large as the test page with one textured layer of 60 by 45 in its corner. The
// members are built before the constructor body runs, so the layer is already in the window when
// it gets its texture. The wait at the end means that whatever a test does next happens to a layer
// that has been drawn once.
struct PictureStage : LayerWindow {
    PictureStage() : SurfaceWindow({.width = TestPage::width, .height = TestPage::height}) {
        layer->setTexture(texture);
        waitUntilDrawn();
    }

    const SmartPtr<Property> texture = newPage.getTexture();
    const SmartPtr<WidgetLayerImage> layer = add<WidgetLayerImage>({0, 0}, {60, 45});
};

// Collects what a layer reports of itself as one string, so a single comparison checks both the
// order and the number of calls: "+-+" is started, finished and started again.
struct States : WidgetLayer::AnimationStateListener {
    void onStarted(const Layer&) override { heard += '+'; }
    void onFinished(const Layer&) override { heard += '-'; }
    std::string heard;
};

// Builds a new stage for each call, so no change leaks from one picture into the next. The change
// comes after the first drawn frame, and one more wait lets it reach the screen before the picture
// is taken.
Picture drawAfter(const std::function<void(WidgetLayerImage&)>& change) {
    PictureStage stage;
    change(*stage.layer);
    stage.waitUntilDrawn();
    return stage.draw();
}

TEST(OnASurface, AConstantTimingFunctionShowsWhatTheSetterShows) {
    // Returns the same fraction whatever time it is asked for. The animation therefore stands at a
    // quarter of its way, and its picture does not depend on how fast the real clock runs.
    const auto quarter = make<Curve>([](float) { return 0.25F; });
    const auto start = [&](WidgetLayer& layer, const SmartPtr<AnimationBase>& animation) {
        // Must not run out while the picture is taken, or the animation would no longer hold the
        // value that is compared.
        animation->setDuration(longerThanAnyTest);
        animation->setTimingFunction(quarter);
        layer.addAnimation(animation);
    };

    const Picture moved = drawAfter([](auto& layer) { layer.setPosition(Vector2f(10, 5)); });
    // Shows that the position can be seen in the picture at all; otherwise the comparisons below
    // could pass with nothing moved.
    EXPECT_NE(moved, drawAfter([](auto&) {}));
    EXPECT_TRUE(samePicture(moved, drawAfter([&](auto& layer) {
                                const auto slide =
                                    make<CustomPropertyAnimation<PropertyAnimationT<Vector3f>>>("QEPosition");
                                // No start value is given, so the slide begins at the layer's own
                                // (0, 0). A quarter of the way to (40, 20) is (10, 5), where the
                                // setter put the layer above.
                                slide->setEndValue({40, 20, 0});
                                start(layer, slide);
                            })));
    // The same slide as an implicit animation: the plain setter is called while a transaction is
    // open, and the transaction supplies duration and curve. It closes when the lambda returns,
    // before the frame is awaited.
    EXPECT_TRUE(samePicture(moved, drawAfter([&](auto& layer) {
                                AnimationTransaction transaction;
                                transaction.setDuration(longerThanAnyTest);
                                transaction.setTimingFunction(quarter);
                                transaction.begin();
                                layer.setPosition(Vector2f(40, 20));
                            })));

    // The second of eight frames.
    const Picture cropped = drawAfter([](auto& layer) { layer.setContentRect({0.25F, 0, 0.5F, 0.5F}); });
    EXPECT_TRUE(samePicture(cropped, drawAfter([&](auto& layer) {
                                const auto sprite = make<SpriteAnimation>();
                                // A source of 4 by 2 with frames of 1 by 1 holds eight frames. The
                                // second lies in the upper row, from 1/4 to 2/4 across and from 0
                                // to 1/2 down, which are the four numbers of the content rect
                                // above.
                                sprite->setSourceSize(4, 2);
                                sprite->setFrameSize(1, 1);
                                start(layer, sprite);
                            })));
}

// The recorder keeps a string of events for each animation id. "S" is a start, "F" or "C" ends an
// animation that has started, and "D" stands alone for one that ended before any start.
TEST(OnASurface, AnImplicitAnimationEndsOnceWheneverItsLayerLeavesTheTree) {
    Recorder recorder;
    PictureStage stage;
    // Halves the present opacity, so repeated calls keep asking for a new value instead of setting
    // the same one again. The id is read while the transaction is still open; the transaction goes
    // at the return.
    const auto fade = [&](Duration duration) {
        const Animated transaction(duration, &recorder);
        stage.layer->setOpacity(stage.layer->getOpacity() / 2);
        return transaction.getCurrentAnimationId();
    };
    const auto waitFor = [&](unsigned id, const char* events) {
        return stage.vm.runUntil([&] { return recorder.heard[id] == events; });
    };

    // No frame is awaited between the fade and the removal, so this one never starts. Its end is
    // expected as soon as removeLayer returns, whereas the running one below is given time to
    // report.
    const unsigned queued = fade(longerThanAnyTest);
    stage.root().removeLayer(stage.layer);
    EXPECT_EQ(recorder.heard[queued], "D");

    stage.root().addLayer(stage.layer);
    const unsigned running = fade(longerThanAnyTest);
    ASSERT_TRUE(waitFor(running, "S"));
    stage.root().removeLayer(stage.layer);
    EXPECT_TRUE(waitFor(running, "SC"));

    // Outside the tree the layer still belongs to the surface.
    EXPECT_TRUE(waitFor(fade(ms(1)), "SF"));
    // Looks at the first id again after the layer has come back, left once more and been animated
    // outside the tree: none of that may report the old animation a second time.
    EXPECT_EQ(recorder.heard[queued], "D");
}

TEST(OnASurface, WhatIsRemovedFromAHiddenLayerIsHeardOfAtOnce) {
    States states;
    Recorder recorder;
    PictureStage stage;
    // Both strings must match at the same moment, so an event of the animation without the
    // matching one of the layer does not pass.
    const auto hears = [&](unsigned id, const char* events, const char* layerStates) {
        return stage.vm.runUntil([&] { return recorder.heard[id] == events && states.heard == layerStates; },
                                 std::chrono::seconds(60));
    };
    stage.layer->setAnimationStateListener(&states);

    const auto clip = make<Clip<float>>("", longerThanAnyTest);
    clip->addKeyFrame(0, 0);
    const auto pose = make<PoseAnimation>(std::vector<PoseAnimation::NamedClip>{{"smile", clip}});
    pose->setPropertyType(PropertyType::PoseParams);
    // The pose has a listener of its own because it is added a second time below, alone and
    // without the group.
    pose->setAnimationListener(&recorder);
    const auto group = make<AnimationGroup>();
    group->setAnimationListener(&recorder);
    group->addAnimation(pose);
    group->addAnimation(makeAnimation("QEOpacity", 0, longerThanAnyTest));
    const unsigned running = stage.layer->addAnimation(group);
    EXPECT_TRUE(hears(running, "S", "+"));

    stage.layer->setVisibility(false);
    // Lets a frame pass with the layer hidden, so the removal meets a layer that drawing already
    // leaves out.
    stage.waitUntilDrawn();
    stage.layer->removeAnimation(running);
    EXPECT_TRUE(hears(running, "SC", "+-"));
    const unsigned waiting = stage.layer->addAnimation(pose);
    // On a hidden layer the animation does not start, so its own listener hears nothing. The
    // layer's listener already hears "+", since it counts an animation that merely waits.
    EXPECT_TRUE(hears(waiting, "", "+-+"));
    stage.layer->removeAnimation(waiting);
    // Never started, so it ends with "D" and not "SC", yet the layer still gets the "-" that pairs
    // with its last "+".
    EXPECT_TRUE(hears(waiting, "D", "+-+-"));
}

// Goes through both ways of drawing and both ways of ending a surface, four rounds in all. Each
// round ends a surface full of unfinished animations, checks that each was told, and then shows
// the same layers on a new surface.
TEST(OnASurface, ItsEndTellsEveryAnimationAndLeavesNoPictureHalfWay) {
    const zel_testing::StartedEngine engine;
    for (const Drawing drawing : {Drawing::OnRenderThread, Drawing::OnTimer}) {
        for (const bool freed : {false, true}) {
            SCOPED_TRACE(testing::Message() << int(drawing) << (freed ? " freed" : " destroyed"));
            States states;
            Recorder recorder;
            LayerWindow first({.drawing = drawing});
            const auto addTile = [&](float x) {
                const auto tile = first.add<WidgetLayerImage>({x, 0}, {8, 8});
                tile->setColor(Image::Color(0xFFFF0000));
                return tile;
            };
            // Moves a layer down by 40 in an animation far too long to finish, so an end that is
            // heard can come only from the removal or from the surface. The layer's own value is y
            // = 40 from the start.
            const auto glide = [&](const Layer& layer) {
                const Animated transaction(longerThanAnyTest, &recorder);
                layer->setPosition(layer->getPosition() + Vector3f(0, 40, 0));
                return transaction.getCurrentAnimationId();
            };
            const Layer tiles[] = {addTile(0), addTile(10), addTile(20), addTile(30)};
            // The four tiles meet the end in different states: visible and animated, hidden after
            // its start, taken out of the tree, and animated only after the last awaited frame.
            const auto& [shown, hidden, removed, still] = tiles;
            shown->setAnimationStateListener(&states);
            first.waitUntilDrawn();
            const unsigned running[] = {glide(shown), glide(hidden), glide(removed)};
            for (const unsigned id : running)
                ASSERT_TRUE(first.vm.runUntil([&] { return recorder.heard[id] == "S"; }));
            hidden->setVisibility(false);
            first.waitUntilDrawn();
            first.root().removeLayer(removed);
            const auto group = make<AnimationGroup>();
            group->setAnimationListener(&recorder);
            group->addAnimation(makeAnimation("QEOpacity", 0, longerThanAnyTest));
            // Neither an implicit animation nor a group gets a frame after being added here, so
            // both must end with "D".
            const unsigned waiting[] = {glide(still), still->addAnimation(group)};

            // destroy() leaves the object in place, while reset() gives up the window's reference
            // to it. In both cases the checks below follow without running the event loop, so
            // every event must have been delivered by then.
            if (!freed)
                first.surface->destroy();
            else
                first.surface.reset();
            for (const unsigned id : running)
                EXPECT_EQ(recorder.heard[id], "SC");
            for (const unsigned id : waiting)
                EXPECT_EQ(recorder.heard[id], "D");
            EXPECT_EQ(states.heard, "+-");

            // Changes nothing if the surface was freed above; otherwise the destroyed object goes
            // now, before the layers enter another window.
            first.surface.reset();
            hidden->setVisibility(true);
            LayerWindow next({.drawing = drawing});
            for (const Layer& tile : tiles)
                next.root().addLayer(tile);
            // The tiles are 8 wide at steps of 10, so column 17 is red (17 % 10 = 7) and column 18
            // is a gap. The last tile ends before x = 38. The rows 40 to 47 are where the glides
            // were heading, so a tile left half way would show.
            Picture expected(64, 64);
            for (int x = 0; x < 38; ++x)
                for (int y = 40; y < 48; ++y)
                    expected.set(x, y,
                                 x % 10 < 8 ? zel_testing::Pixel{255, 0, 0, 255} : zel_testing::Pixel{});
            EXPECT_TRUE(samePicture(expected, next.draw()));
        }
    }
}

// Has no elements, but starts as every effect does.
struct TimedEffect : Transition {
    explicit TimedEffect(Duration duration) : Transition(1, duration, false) {}

    void setUp(VisualLayer*, const Duration&) override {}
    void createElements() override {}
    void onFrame(const Duration& now, bool) override { times.push_back(now); }

    std::vector<Duration> times; // under the model lock
};

// Gives the animation the effect's own duration, so the two cannot disagree.
SmartPtr<TransitionAnimation> describe(const SmartPtr<Transition>& effect) {
    const auto animation = make<TransitionAnimation>(1, effect->getDuration());
    animation->setTransition(effect);
    return animation;
}

TEST(OnASurface, AnEffectsTimeRunsOneWayAndStandsStillDuringAPause) {
    constexpr Duration pause = ms(300);
    for (const unsigned direction : {AnimationDirection::Forward, AnimationDirection::Reverse}) {
        PictureStage stage;
        // Far longer than the test runs, so the effect does not reach its end and the times keep
        // changing.
        const auto effect = make<TimedEffect>(Duration::fromSeconds(200));
        const auto animation = describe(effect);
        animation->setDirection(direction);
        animation->setOnSuspendBehaviour(OnSuspendBehaviour::Pause);
        const auto drawSome = [&] {
            for (int frame = 0; frame < 4; ++frame)
                stage.waitUntilDrawn();
            stage.vm.runFor(std::chrono::milliseconds(20));
        };

        // Read before the animation is added, so the time since then is an upper bound for what
        // the effect can have run.
        const Duration begin = Duration::monotonicNow();
        stage.layer->addAnimation(animation);
        drawSome();
        stage.surface->suspend();
        stage.vm.runFor(std::chrono::milliseconds(pause.toMilliseconds()));
        stage.surface->resume();
        drawSome();

        // Frames append to the list under this lock, so it is held while the list is copied and
        // read.
        const DrawControllerLock lock(stage.surface.get());
        std::vector<Duration> times = effect->times;
        ASSERT_GE(times.size(), 4U);
        // Turned round, the falling times of the reverse direction must rise, and the same checks
        // serve both.
        if (direction == AnimationDirection::Reverse)
            std::ranges::reverse(times);
        EXPECT_TRUE(std::ranges::is_sorted(times));
        // Sorting also accepts equal times; this demands that the time has moved at all.
        EXPECT_GT(times.back(), times.front());
        // If 500 ms have passed since the beginning, 300 of them paused, the effect may have
        // advanced by 201 ms at most. A time that ran on during the pause would exceed that.
        EXPECT_LE(times.back() - times.front(), Duration::monotonicNow() - begin - pause + ms(1));
    }
}

TEST(OnASurface, APageMayBeATextureThatALayerShowsToo) {
    TransitionStage stage;
    const auto shown = stage.add<WidgetLayerImage>({0, 0}, {TestPage::width, TestPage::height});
    shown->setTexture(stage.newTexture);
    EXPECT_TRUE(samePicture(newPage.getPicture(), stage.draw()));

    // Both now show the pixels that the texture gets here.
    static_cast<EngineModel::ImageTexture2DProperty&>(*stage.newTexture).setImage(TestPage{7}.getImage());
    // Hidden, because it shows the same texture: the next picture has to come from the transition.
    shown->setVisibility(false);
    stage.play(FadeInOutTransition::create(1, TransitionStage::longTime));
    EXPECT_TRUE(samePicture(TestPage{7}.getPicture(), stage.drawAt(1), 1));
    stage.layer->removeAllAnimations();
    shown->setVisibility(true);
    EXPECT_TRUE(samePicture(TestPage{7}.getPicture(), stage.draw()));
}

TEST(AnimationThreads, EachEndsOnceWhileFramesRunAndLayersComeAndGo) {
    // Declared before the window and so destroyed after it: animations hold it by plain pointer
    // and may report until the window has gone.
    Recorder recorder;
    std::vector<unsigned> ids;
    // Only the layers still in use have an entry, with the ids added to each.
    std::map<const WidgetLayer*, std::vector<unsigned>> idsOfLiving;
    LayerWindow stage;
    // A fixed seed repeats the same choices in every run; only the timing between the threads
    // differs.
    Dice dice(11);
    std::vector<Layer> layers(4);
    for (int step = 0; step < 600; ++step) {
        Layer& layer = layers[dice.below(layers.size())];
        const Duration length = ms(1 + std::int64_t(dice.below(30)));
        const auto add = [&](const SmartPtr<AnimationBase>& animation) {
            animation->setAnimationListener(&recorder);
            animation->setOnSuspendBehaviour(unsigned(dice.below(4)));
            animation->setDeferredStartEnabled(dice.oneIn(4));
            ids.push_back(layer->addAnimation(animation));
            idsOfLiving[layer.get()].push_back(ids.back());
        };
        // An empty slot has to be filled first. Otherwise, of twenty outcomes, one replaces the
        // layer, five fade it, four run an effect, three remove an animation, one removes all, one
        // suspends and resumes, and five wait for a frame.
        const std::size_t choice = layer ? dice.below(20) : 0;
        if (choice == 0) {
            if (layer)
                stage.root().removeLayer(layer);
            // Has to happen before the slot is overwritten, while the old address is known; a new
            // layer may be given the same address and must not inherit the ids.
            idsOfLiving.erase(layer.get());
            layer = stage.add<WidgetLayerImage>({0, 0}, {8, 8});
        } else if (choice < 6) {
            add(makeAnimation("QEOpacity", dice.between(0, 1), length));
            stage.surface->forceSynchronization(); // one that still waits is replaced without a word
        } else if (choice < 10) {
            add(describe(make<TimedEffect>(length)));
        } else if (choice < 13 && !ids.empty()) {
            // Picks among the last four ids at most: with ten ids, one of the indices 6 to 9. The
            // id may belong to another layer or have ended already, and such a removal must do no
            // harm to the counts.
            layer->removeAnimation(ids[ids.size() - 1 - dice.below(std::min<std::size_t>(ids.size(), 4))]);
        } else if (choice == 13) {
            layer->removeAllAnimations();
        } else if (choice == 14) {
            stage.surface->suspend();
            stage.surface->resume();
        } else {
            stage.waitUntilDrawn();
        }
    }

    // Serves as a number and as a condition: all_of takes any count but zero as true, so the
    // living layers' animations need at least one end, and the last loop allows no more than one.
    const auto countEnds = [&](unsigned id) {
        return std::ranges::count_if(recorder.heard[id],
                                     [](char event) { return event == 'F' || event == 'C' || event == 'D'; });
    };
    for (const auto& [layer, own] : idsOfLiving)
        EXPECT_TRUE(stage.vm.runUntil([&] { return std::ranges::all_of(own, countEnds); }));
    // Those of a layer that has ended went with it, perhaps without a word.
    for (const unsigned id : ids)
        EXPECT_LE(countEnds(id), 1) << id << ": " << recorder.heard[id];
}

} // namespace
} // namespace Mirath::UIEngine::Animations
