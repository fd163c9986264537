/*
 * Tests that changes to layers reach the picture without further prompting, and that nothing more
 * is done than they need. Most tests build a stage with small coloured tiles, change something and
 * compare the window or a screenshot with an expected picture. Counters in the watched surface,
 * the tiles and a frame-rate indicator show how often frames, passes and synchronisations ran.
 * Several tests make a listener, a layer or a timer fail, then check that the next change still
 * gets through.
 */
#include "ui/frame/tests/stage.h"

#include "platform/gles/call_capture.h"
#include "scene_model/nodes/group.h"
#include "testing/engine/allocation_count.h"
#include "testing/engine/shifted_clock.h"
#include "testing/gl_library.h"

#include <limits>

namespace Mirath::UIEngine {

namespace {

using Changes = WithBothControllers;
RUN_WITH_BOTH_CONTROLLERS(Changes);

Picture squareAt(int x, int y, int width = 64, int height = 64) {
    Picture picture(width, height);
    paint(picture, {x, y, x + 8, y + 8}, red);
    return picture;
}

// Called once in every pass of the thread that draws.
struct PassCounter : FPSIndicator {
    SmartPtr<EngineModel::Group> updateNode(const FrameStatistics&, const Vector2i&) override {
        ++passes;
        if (fails)
            throw std::runtime_error("the indicator fails");
        // No node, so counting adds nothing to the pictures that the tests compare.
        return nullptr;
    }
    // Atomic because the thread that draws increments it while the test reads it.
    std::atomic<int> passes = 0;
    bool fails = false;
};

SmartPtr<PassCounter> countPasses(LayersSurface& surface, bool fails = false) {
    const SmartPtr<PassCounter> counter(new PassCounter);
    // Set before the surface gets the indicator, as the flag is a plain bool that the drawing
    // thread reads.
    counter->fails = fails;
    surface.setFpsIndicator(counter);
    surface.setFpsIndicatorVisible(true);
    return counter;
}

} // namespace

TEST_P(Changes, AllReachTheWindowByThemselves) {
    Listener listener;
    Stage stage({.drawing = GetParam()});
    LayersSurface& surface = *stage.surface;
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    // Has no area, so it stays out of the expected pictures until it gets a size at the end.
    const auto broken = stage.addTile({0, 0, 0, 0}, green);
    const auto canvas = stage.addCanvas(listener);
    ASSERT_TRUE(stage.comesToShow(squareAt(0, 0)));

    using Move = const std::function<void()>&;
    // then(action) moves the tile and acts afterwards; between(before, after) moves it in the
    // middle. The cases thus cover a change that is followed by a disturbance and one made during
    // it.
    const auto then = [](auto action) { return [=](Move move) { move(), action(); }; };
    const auto between = [](auto before, auto after) {
        return [=](Move move) { before(), move(), after(); };
    };
    const auto suspend = [&] { surface.suspend(); };
    const auto resume = [&] { surface.resume(); };
    const auto detach = [&] { detachFromNativeWindow(stage.surface); };
    const auto attach = [&] { stage.attach(); };
    const std::pair<const char*, std::function<void(Move)>> cases[] = {
        {"nothing", then([] {})},
        {"a screenshot", then([&] { shoot(*tile); })},
        {"a texture", then([&] { tile->makeScreenShot(ScreenShotOptions()); })},
        {"a pick", then([&] { pick(stage.root(), rayAt(1, 1)); })},
        {"suspend and resume", then([&] { suspend(), resume(); })},
        {"detach and attach", then([&] { detach(), attach(); })},
        {"a screenshot, detach and attach", then([&] { shoot(*tile), detach(), attach(); })},
        {"attach while running",
         then([&] { attachToNativeWindow(stage.surface, stage.window.share(), {}); })},
        {"while suspended", between(suspend, resume)},
        {"while detached", between(detach, attach)},
        {"resumed before attached", between([&] { suspend(), detach(); }, [&] { resume(), attach(); })},
        {"from a canvas listener",
         [&](Move move) {
             // Copies the function: the one passed in is a temporary of the call to run(), and the
             // canvas listener may be called only after that has returned.
             listener.action = move;
             canvas->invalidate();
         }},
        {"from a canvas that its listener has invalidated",
         [&](Move move) {
             // Invalidates the canvas from within its own listener until the count is three above
             // its value at the start, and moves the tile only then.
             listener.action = [&, move, last = listener.calls + 3] {
                 listener.calls < last ? canvas->invalidate() : move();
             };
             canvas->invalidate();
         }},
        {"beside a canvas that throws", then([&] {
             listener.action = [] { throw std::runtime_error("the canvas fails"); };
             canvas->invalidate();
         })},
        {"beside a layer that throws", then([&] {
             // Stays set for the next case too, and is cleared only after the loop.
             broken->fails = true;
             broken->setOpacity(0.5F);
         })},
        {"beside an indicator that throws", then([&] { countPasses(surface, true); })},
    };
    int place = 0;
    for (const auto& [name, run] : cases) {
        // A new place for each case, so that a frame from the case before can't pass for this one.
        // Sixteen cases end at 32, and the tile then ends at 40, well inside the 64 pixels.
        place += 2;
        run([&] { tile->setPosition(Vector2f(float(place), 3)); });
        ASSERT_TRUE(stage.comesToShow(squareAt(place, 3))) << name;
    }

    broken->fails = false;
    // Changes the failed layer again, as a layer at rest would give no reason for another try. The
    // size makes the result visible.
    broken->setOpacity(1);
    broken->setSize({2, 2});
    Picture expected = squareAt(place, 3);
    paint(expected, {0, 0, 2, 2}, green);
    EXPECT_TRUE(samePicture(expected, stage.draw())) << "a layer that has failed is tried again";
}

TEST_P(Changes, DoNotMindTheWallClock) {
    Stage stage({.drawing = GetParam(), .pacingMode = PacingMode::FrameRateLimit});
    stage.surface->setFpsLimit(100);
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    stage.waitUntilDrawn();
    stage.waitUntilDrawn();
    zel_testing::ShiftedClock wallClock(CLOCK_REALTIME);
    for (int place = 1; place < 5; ++place) {
        // Back three hours at odd places, forward five at even ones. A frame limit timed by this
        // clock could hold the next frame back for hours after a jump backwards.
        wallClock.shift(Duration::fromHours(place % 2 == 0 ? 5 : -3));
        tile->setPosition(Vector2f(float(place), 3));
        ASSERT_TRUE(stage.comesToShow(squareAt(place, 3))) << place;
    }
}

TEST_P(Changes, FollowTheSizeOfTheWindow) {
    Listener sizes;
    Stage stage({.drawing = GetParam()});
    stage.surface->setSizeChangeListener(&sizes);
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    const auto resize = [&](int width, int height) {
        // Puts the tile one pixel short of the far corner: in 96 by 32 it covers 87 to 95 and 23
        // to 31. A frame still drawn at the old width of 64 would lose it.
        tile->setPosition(Vector2f(float(width - 9), float(height - 9)));
        stage.window->setSize(width, height);
        stage.surface->setSize({float(width), float(height)});
    };
    resize(96, 32);
    EXPECT_TRUE(samePicture(squareAt(87, 23, 96, 32), stage.draw())) << "in the first frame";
    resize(96, 48);
    EXPECT_TRUE(samePicture(squareAt(87, 39, 96, 48), stage.draw())) << "only higher";
    resize(80, 48);
    EXPECT_TRUE(samePicture(squareAt(71, 39, 80, 48), stage.draw()));
    stage.surface->setSize({80, 48});
    // Three resizes, three calls: setting the same size again isn't reported.
    EXPECT_EQ(sizes.calls, 3);

    stage.surface->suspend();
    resize(32, 96);
    // The resize made during suspension is counted at once, before resume(); the repeated size
    // above isn't counted.
    EXPECT_EQ(stage.surface->resizes, 4);
    stage.surface->resume();
    EXPECT_TRUE(samePicture(squareAt(23, 87, 32, 96), stage.draw()));
}

TEST_P(Changes, OutliveSizesThatMakeNoSense) {
    Stage stage({.drawing = GetParam()});
    const auto tile = stage.addTile({4, 4, 12, 12}, red);
    const auto odd = stage.addTile({}, Color(0));
    // The surface and a transparent layer both take these sides, and picking gets them as a
    // coordinate. No picture is compared until the layer is gone and the surface has a sound size
    // again.
    for (const float side : {NAN, -5.F, 0.F, 1e30F, -std::numeric_limits<float>::infinity()}) {
        odd->setSize({side, 1});
        EXPECT_TRUE(odd->makeScreenShot({0, 0, 1, 1}, {8, 8}, {})) << side;
        stage.surface->setSize({side, side});
        stage.waitUntilDrawn();
        pick(stage.root(), rayAt(side, 1));
    }
    stage.root().removeLayer(odd);
    stage.surface->setSize({64, 64});
    EXPECT_TRUE(samePicture(squareAt(4, 4), stage.draw()));
}

TEST_P(Changes, ShowInTheScreenshotsOfASurfaceWithoutAWindow) {
    Stage stage({.drawing = GetParam()});
    // Replaces the stage's surface with one that has no window, so the first screenshot is refused
    // until an offscreen target is attached.
    stage.surface.reset(new WatchedSurface({}, GetParam() == Drawing::OnRenderThread, 2, 0));
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    EXPECT_EQ(refusalOf([&] { shoot(*tile); }), "Can`t shot widget in suspend state");

    attachToSurface(stage.surface, 64, 64, {}, nullptr);
    stage.surface->setSize({64, 64});
    stage.waitUntilDrawn();
    tile->setPosition(Vector2f(5, 9));
    EXPECT_TRUE(samePicture(squareAt(5, 9), shoot(stage.root())));

    // Once attached offscreen, the surface takes neither a second offscreen target nor a window.
    // These refusals come before the detach, which leads to a different message.
    EXPECT_EQ(refusalOf([&] { attachToSurface(stage.surface, 8, 8, {}, nullptr); }),
              "Trying to reinit offscreen context, this operation is blocked for now.");
    EXPECT_THROW(attachToNativeWindow(stage.surface, stage.window.share(), {}), Exception);
    detachFromNativeWindow(stage.surface);
    EXPECT_EQ(refusalOf([&] { stage.surface->forceSynchronization(); }),
              "Can`t shot widget during initialization");
}

TEST(TimerChanges, MadeWhileItDrawsComeInTheNextFrame) {
    Stage stage({.drawing = Drawing::OnTimer});
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    // Moves the tile in the first frame only. The flag is behind a pointer because a lambda can't
    // change its own captured copies unless it is mutable, and copies of the callback then share
    // it.
    stage.surface->watch->setBeforeFrame([&, moved = SmartPtr<bool>(new bool(false))] {
        if (!std::exchange(*moved, true))
            tile->setPosition(Vector2f(7, 7));
    });
    EXPECT_TRUE(stage.comesToShow(squareAt(7, 7)));
}

TEST(TimerChanges, OfAnAnimationGoOnWithTheNextWhenTheTimerHasFailed) {
    Listener listener;
    Stage stage({.drawing = Drawing::OnTimer});
    const auto slide = makeSlide(Duration::fromMilliseconds(50));
    slide->setAnimationListener(&listener);
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    tile->addAnimation(slide);
    // Lets one timer request fail. The animation asks for its frames outside any call of the test,
    // so the exception surfaces in the virtual machine, where the loop below collects it.
    stage.surface->watch->refusals = 1;
    std::string failure;
    EXPECT_TRUE(stage.vm.runUntil([&] { return !(failure = stage.vm.takeException()).empty(); }, patience));
    EXPECT_NE(failure.find("the timer fails"), std::string::npos) << failure;
    // An unrelated change has to start the frames again, and with them the animation, whose end
    // the listener hears.
    tile->setColor(green);
    EXPECT_TRUE(stage.hears(listener));
}

TEST_P(Changes, OfAnAnimationEndInASurfaceAtRest) {
    const zel_testing::RecordingLibrary library;
    Listener listener;
    Stage stage({.drawing = GetParam(), .backgroundThreads = 1});
    const SmartPtr<PassCounter> counter = countPasses(*stage.surface);
    stage.surface->setDrawFrameListener(&listener);
    stage.addCanvas(listener);
    stage.addTile({0, 0, 8, 8}, red)->addAnimation(makeSlide(Duration::fromMilliseconds(50)));
    ASSERT_TRUE(stage.comesToShow(squareAt(40, 0)));

    platform::GlCallCapture capture;
    // A pass that draws nothing makes no GL call, so passes and timer requests are counted beside
    // the capture.
    const auto getActivity = [&] { return counter->passes + stage.surface->watch->timerRequests; };
    const auto staysQuiet = [&] {
        const int before = getActivity();
        stage.vm.runFor(200ms);
        // Takes the calls out of the capture, so each try judges only its own 200 milliseconds.
        return capture.take().empty() && getActivity() == before;
    };
    // The last frames may still be under way.
    for (int tries = 0; !staysQuiet(); ++tries)
        ASSERT_LT(tries, 20);
}

TEST_P(Changes, ComeWithTheNextWhenTheTimerHasFailed) {
    Listener canvasListener;
    Stage stage({.drawing = GetParam()});
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    const auto canvas = stage.addCanvas(canvasListener);
    ASSERT_TRUE(stage.comesToShow(squareAt(0, 0)));
    // Lets frames under way finish, so that the refusal meets the request made by setPosition()
    // and not an earlier one.
    stage.vm.runFor(50ms);
    stage.surface->watch->refusals = 1;
    EXPECT_ANY_THROW(tile->setPosition(Vector2f(1, 0)));
    // Must ask for a frame again. If the refused request were still taken as pending, this change
    // would wait for a frame that never comes.
    tile->setPosition(Vector2f(2, 0));
    EXPECT_TRUE(stage.comesToShow(squareAt(2, 0)));

    stage.vm.runFor(50ms);
    // Forgets earlier redraws, so that only one made after the refusal can satisfy the last check.
    canvasListener.calls = 0;
    stage.surface->watch->refusals = 1;
    EXPECT_ANY_THROW(canvas->invalidate());
    canvas->invalidate();
    EXPECT_TRUE(stage.hears(canvasListener));
}

TEST_P(Changes, AreFollowedByOneFrameEndForEachFrame) {
    Listener listener;
    Stage stage({.drawing = GetParam()});
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    stage.waitUntilDrawn();
    // Picks and takes a screenshot at each frame end. Neither may bring a frame end of its own, or
    // the calls would outnumber the frames.
    listener.action = [&] {
        pick(stage.root(), rayAt(1, 1));
        shoot(*tile);
    };
    stage.surface->setDrawFrameListener(&listener);
    tile->addAnimation(makeSlide(Duration::fromMilliseconds(50)));
    ASSERT_TRUE(stage.comesToShow(squareAt(40, 0)));
    ASSERT_TRUE(stage.hears(listener));
    stage.vm.runFor(100ms);
    EXPECT_LE(listener.calls, stage.surface->watch->frames);
}

TEST_P(Changes, OfOneTurnAreSynchronisedOnceAndAlone) {
    Stage stage({.drawing = GetParam()});
    const auto parent = stage.addTile({0, 0, 8, 8}, red);
    const auto moved = stage.addTile({0, 0, 8, 8}, red, parent.get());
    const auto sibling = stage.addTile({0, 0, 8, 8}, red, parent.get());
    const auto child = stage.addTile({0, 0, 8, 8}, red, moved.get());
    stage.waitUntilDrawn();
    // Cleared after the first frame, which had to synchronise the new layers.
    stage.surface->syncs = parent->syncs = moved->syncs = sibling->syncs = child->syncs = 0;

    // A hundred changes in one turn, with no chance for the event loop to run between them, must
    // merge into one synchronisation of the surface and one of the moved layer. Its parent,
    // sibling and child have not changed and must be left alone.
    for (int i = 0; i < 100; ++i)
        moved->setPosition(Vector2f(float(i), 0));
    stage.waitUntilDrawn();
    EXPECT_EQ(stage.surface->syncs, 1);
    EXPECT_EQ(moved->syncs, 1);
    EXPECT_EQ(parent->syncs + sibling->syncs + child->syncs, 0);
}

// With a timer, so that all of the frame runs on the thread that counts.
TEST(TimerChanges, AllocateNoMoreAmongManyLayers) {
    if (!zel_testing::countsAllocations)
        GTEST_SKIP();
    const auto countAmong = [](int layers, bool partial) {
        Stage stage({.drawing = Drawing::OnTimer});
        stage.surface->setPartialUpdateEnabled(partial);
        const auto moved = stage.addTile({0, 0, 2, 2}, red);
        // Lays the other layers out in rows of 32, each 2 pixels square: number 33 starts at (2,
        // 2). Number 999 starts at (14, 62), so even a thousand fit into 64 by 64.
        for (int i = 1; i < layers; ++i)
            stage.addTile({i % 32 * 2, i / 32 * 2, i % 32 * 2 + 2, i / 32 * 2 + 2}, green);
        return zel_testing::countAllocationsOfFrame([&](int frame) {
            moved->setPosition(Vector2f(float(frame), 0));
            stage.waitUntilDrawn();
        });
    };
    // Compares a thousand layers with ten instead of using a fixed limit, so only allocations that
    // grow with the number of layers fail the test, with partial updates or without.
    for (const bool partial : {false, true})
        EXPECT_LE(countAmong(1000, partial), countAmong(10, partial)) << partial;
}

} // namespace Mirath::UIEngine
