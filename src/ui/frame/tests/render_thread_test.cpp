/*
 * Works on surfaces from the test's thread while their render threads draw, and checks that calls
 * which wait come back, that queued requests are answered and that frames show the right values.
 * HeldFrame stops a render thread inside a frame, which turns a race into a fixed order of events;
 * a call that has to wait for that frame goes through releaseDuring, since otherwise nothing would
 * let the frame go. Monkey does the opposite and mixes random calls, also from inside a canvas
 * listener. Answers come back through the vm's loop, so tests wait with runUntil or hears, which
 * keep it turning.
 */
#include "ui/frame/tests/stage.h"

#include "ui/frame/controllers/draw_controller.h"
#include "ui/widget_layers/tests/tinted.h"

#include <random>

namespace Mirath::UIEngine {

namespace {

constexpr Duration anHour = Duration::fromSeconds(3600);

// Keeps the render thread inside a frame.
class HeldFrame {
public:
    // Returns once the render thread stands in the hook. The hook holds the state by a pointer of
    // its own, so it may still run when this object is gone.
    explicit HeldFrame(Stage& stage) {
        stage.surface->watch->setBeforeFrame([state = state] {
            state->entered = true;
            // Nothing sets released back to false, so the hook, which stays in place, lets all
            // later frames pass at once.
            state->released.wait(false);
        });
        stage.surface->requestUpdate();
        EXPECT_TRUE(stage.vm.runUntil([&] { return state->entered.load(); }, patience));
    }
    // Lets the thread go even when a failed ASSERT leaves the test early. Declared after its
    // Stage, a HeldFrame is destroyed first, and the stage never has to shut down around a held
    // frame.
    ~HeldFrame() { release(); }

    void release() const {
        // The value is stored before the notification because a woken wait looks at it again and
        // would go back to sleep on false.
        state->released = true;
        state->released.notify_all();
    }
    [[nodiscard]] bool isReleased() const { return state->released; }

    // The call is made while the frame is held, and is meant to wait for it.
    void releaseDuring(const std::function<void()>& call) const {
        // The pause gives the call time to begin its wait. The jthread is joined on the way out,
        // also after an exception, so the frame is released by the time this returns.
        const std::jthread later([this] {
            std::this_thread::sleep_for(100ms);
            release();
        });
        call();
    }

private:
    struct State {
        std::atomic<bool> entered = false;
        std::atomic<bool> released = false;
    };
    const SmartPtr<State> state{new State};
};

// Does at random all that an application can do to a surface.
class Monkey {
public:
    Monkey(const SurfaceOptions& options, unsigned seed) : random(seed), stage(options) {
        stage.surface->setPartialUpdateEnabled(true);
        stage.surface->setFpsLimit(500);
        stage.surface->setDrawFrameListener(&listener);
        canvas = stage.addCanvas(painter);
        painter.action = [this] {
            // Drawing the canvas may act, and that act may draw the canvas again. With three calls
            // of act under way the painter adds no more, which bounds the recursion.
            if (depth < 3)
                act();
        };
    }

    void act() {
        ++depth;
        try {
            // Half of the actions change layers, an eighth change the state of the surface and
            // three eighths ask it for something.
            below(2) == 0 ? changeLayers() : below(4) == 0 ? changeState() : ask();
        } catch (const Exception& refusal) {
            // The one refusal that is accepted is that of a screenshot on a suspended surface. An
            // exception of another type passes through and fails the test.
            EXPECT_EQ(refusal.getAdditionalInformation(), "Can`t shot widget in suspend state");
            EXPECT_TRUE(stage.surface->getDrawController()->isSuspended());
        }
        --depth;
    }

    void expectLastChangeDrawn() {
        // The painter is silenced first, or a drawing of the canvas could suspend or detach the
        // surface again in the middle of these steps. After that the surface is resumed, sized and
        // attached, since the random calls may have left it in any state.
        painter.action = nullptr;
        stage.surface->resume();
        stage.window->setSize(64, 64);
        stage.attach();
        // This takes away the canvas too, so whatever shows beside the one new tile is left over
        // from earlier frames.
        stage.root().removeAllLayers();
        stage.addTile({1, 2, 3, 4}, blue);
        Picture expected(64, 64);
        paint(expected, {1, 2, 3, 4}, blue);
        EXPECT_TRUE(samePicture(expected, stage.draw()));
        EXPECT_GT(listener.calls, 0);
    }

    // The listener also hears every drawn frame, and a slide of an hour keeps frames coming. The
    // surface is thus destroyed from inside one of its own calls.
    void destroyFromCallBack() {
        listener.action = [this] { stage.surface->destroy(); };
        stage.addTile({0, 0, 8, 8}, red)->addAnimation(makeSlide(anHour));
    }

    [[nodiscard]] bool isDestroyed() const { return !stage.surface->getDrawController(); }

private:
    int below(std::size_t limit) { return int(random() % limit); }
    // Fills an empty slot on demand. The parent comes from a slot chosen at random, which may be
    // empty or this very one; addTile then gets a null parent. The reference lets changeLayers
    // empty the slot.
    SmartPtr<Tile>& anyTile() {
        SmartPtr<Tile>& tile = tiles[std::size_t(below(tiles.size()))];
        if (!tile)
            tile = stage.addTile({0, 0, 20, 20}, red, tiles[std::size_t(below(tiles.size()))].get());
        return tile;
    }

    void changeLayers() {
        SmartPtr<Tile>& tile = anyTile();
        switch (below(7)) {
        case 0:
            if (tile->getParent() != nullptr)
                tile->getParent()->removeLayer(tile);
            // The next anyTile that meets this slot makes a new tile. Tiles of other slots that
            // were inside this one live on through their own slots.
            return tile.reset();
        case 1:
            return stage.root().addLayer(tile);
        case 2:
            return void(tile->addAnimation(makeSlide(Duration::fromMilliseconds(1 + below(20)))));
        case 3:
            return tile->setVisibility(below(4) != 0);
        case 4:
            return canvas->invalidate();
        default:
            return tile->setPosition(Vector2f(float(below(40)), float(below(40))));
        }
    }

    // Of thirteen chances, suspending and detaching have one each, attaching and resuming three
    // each, so that a surface soon comes back to life. Pausing and resuming animations are left
    // out where the surface draws on the calling thread.
    void changeState() {
        LayersSurface& surface = *stage.surface;
        switch (below(13)) {
        case 0:
            return surface.suspend();
        case 1:
            return detachFromNativeWindow(stage.surface);
        case 2:
        case 3:
            return hasThread() ? surface.pauseAnimations(below(2) != 0) : void();
        case 4:
        case 5:
            return hasThread() ? surface.resumeAnimations(below(2) != 0) : void();
        case 6:
        case 7:
        case 8:
            return stage.attach();
        case 9:
            stage.window->setSize(60 + below(8), 64);
            return surface.setSize(surface.getSize());
        default:
            return surface.resume();
        }
    }

    void ask() {
        const SmartPtr<Tile> tile = anyTile();
        // Good only for a call that is done with it on return. Whatever answers later gets the
        // member listener, which outlives this function.
        Listener nothing;
        switch (below(9)) {
        case 0:
            return void(pick(stage.root(), rayAt(10, 10)));
        case 1:
            return stage.root().asyncTraceRay(rayAt(10, 10), &listener);
        case 2:
            return void(shoot(*tile));
        case 3:
            return tile->makeScreenShot(listener.forBuffer(), makeBuffer(4, 4), ScreenShotOptions());
        case 4:
            return tile->makeScreenShot(listener.forTexture(), ScreenShotOptions());
        case 5:
            return stage.surface->synchronizeAndExecuteOnRenderThread(&nothing);
        case 6:
            stage.surface->getBackgroundPropertyCacheBuilder()->createRequest(makeBuffer(4, 4), &listener, 0);
            return stage.surface->getBackgroundPropertyCacheBuilder()->pushQueue();
        case 7:
            // The call takes nanoseconds, hence the factor of 1000 on microseconds.
            LayersSurface::onVsync(uint64_t(Duration::monotonicNow().toMicroseconds()) * 1000);
            return void(stage.surface->getFpsInformation());
        default:
            return stage.surface->addChangesDrawnListener(&listener);
        }
    }

    [[nodiscard]] bool hasThread() const { return stage.getDrawingThread() != std::this_thread::get_id(); }

    std::mt19937 random;
    int depth = 0; // of actions inside canvas listeners
    // The listeners stand before the stage, so they are destroyed after the surface that calls
    // them.
    Listener listener;
    Listener painter;
    Stage stage;
    SmartPtr<WidgetLayerBitmap> canvas;
    std::array<SmartPtr<Tile>, 8> tiles;
};

using FrameThreads = WithBothControllers;
RUN_WITH_BOTH_CONTROLLERS(FrameThreads);

} // namespace

TEST_P(FrameThreads, TwoSurfacesOutliveRandomUse) {
    // Declared before both monkeys so that the loop is there for as long as their surfaces are.
    const zel_testing::JavaVm vm;
    Monkey first({.drawing = GetParam(), .pacingMode = PacingMode::Vsync, .backgroundThreads = 1}, 1);
    Monkey second({.pacingMode = PacingMode::FrameRateLimit, .backgroundThreads = 2}, 2);
    const Duration end = Duration::monotonicNow() + Duration::fromSeconds(60); // sanitizers are slow
    for (int step = 0; step < 2000 && Duration::monotonicNow() < end; ++step) {
        first.act();
        second.act();
        // Between turns of the loop four steps of each monkey pile up, so that changes and
        // requests meet in one turn.
        if (step % 4 == 0)
            vm.runFor(1ms);
    }
    first.expectLastChangeDrawn();
    first.destroyFromCallBack();
    EXPECT_TRUE(vm.runUntil([&] { return first.isDestroyed(); }, patience));
    // The second surface has to go on drawing properly after the first was destroyed in a
    // callback.
    second.expectLastChangeDrawn();
}

TEST(RenderLoopThreads, ChangesArePushedWhileAFrameIsDrawn) {
    Stage stage;
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    stage.waitUntilDrawn();
    const HeldFrame frame(stage);
    tile->syncs = 0;
    tile->setColor(green);
    // The render thread still stands in its frame, so a count of one shows that the new colour was
    // taken over without waiting for the frame to end.
    ASSERT_TRUE(stage.vm.runUntil([&] { return tile->syncs == 1; }, patience));

    Picture shot;
    // A screenshot needs the render thread, so the frame has to be let go while the call waits.
    frame.releaseDuring([&] { shot = shoot(*tile); });
    EXPECT_TRUE(samePicture(Picture(8, 8, {0, 255, 0, 255}), shot));
    Picture expected(64, 64);
    paint(expected, {0, 0, 8, 8}, green);
    EXPECT_TRUE(stage.comesToShow(expected));
}

TEST(RenderLoopThreads, AFrameKeepsItsValuesWhileAnotherSurfaceTakesNewOnes) {
    Stage held({.width = 8, .height = 8});
    Stage other({.width = 8, .height = 8});
    const Tinted tinted;
    const SmartPtr<Material> shared = tinted.makeMaterial({0, 1, 0, 1});
    for (Stage* const stage : {&held, &other})
        stage->addTile({0, 0, 8, 8}, blue)->addMaterial(shared);
    const Picture before = held.draw();
    EXPECT_TRUE(samePicture(before, other.draw()));

    const HeldFrame frame(held);
    // The held frame has begun with the green tint. The other surface uses the same material and
    // takes the red one meanwhile.
    write(shared->getProperty("tint"), Vector4f(1, 0, 0, 1));
    Listener drawn;
    for (int pass = 0; pass < 2; ++pass)
        other.surface->synchronizeAndExecuteOnRenderThread(&drawn);
    EXPECT_FALSE(samePicture(before, other.window.picture()));
    // The listener runs after the held frame, so on return that frame is in the window. It must
    // still show the old tint; only the next draw brings the new one.
    frame.releaseDuring([&] { held.surface->executeOnRenderThread(&drawn); });
    EXPECT_TRUE(samePicture(before, held.window.picture()));
    EXPECT_TRUE(samePicture(other.window.picture(), held.draw()));
}

TEST(RenderLoopThreads, RequestsThatComeDuringTheFrameRateWaitAreServed) {
    Listener listener;
    Stage stage({.pacingMode = PacingMode::FrameRateLimit});
    // Four frames a second leave a quarter of a second between them, and the requests below fall
    // into that wait.
    stage.surface->setFpsLimit(4);
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    stage.waitUntilDrawn();
    EXPECT_EQ(pick(stage.root(), rayAt(1, 1)).size(), 1U);
    EXPECT_EQ(shoot(*tile).at(0, 0)[0], 255);
    tile->makeScreenShot(listener.forTexture(), ScreenShotOptions());
    EXPECT_TRUE(stage.hears(listener));
    tile->asyncTraceRay(rayAt(1, 1), &listener);
    // The count runs over the listener's whole life: the texture was the first call and this pick
    // is the second.
    EXPECT_TRUE(stage.hears(listener, 2));
}

TEST(RenderLoopThreads, AQueuedPickWakesAStillSurfaceAndSeesTheChangesBeforeIt) {
    Listener listener;
    Stage stage;
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    stage.waitUntilDrawn();
    // Lets the surface come to rest, so that the request alone has to wake it.
    stage.vm.runFor(50ms);
    tile->asyncTraceRay(rayAt(1, 1), &listener);
    ASSERT_TRUE(stage.hears(listener));

    tile->setPosition(Vector2f(20, 20));
    // The point (21, 21) is in the tile only at its new place, 20 to 28, so the pick must come
    // after the move.
    tile->asyncTraceRay(rayAt(21, 21), &listener);
    ASSERT_TRUE(stage.hears(listener, 2));
    EXPECT_EQ(listener.hits, PickHits{tile});
}

TEST(RenderLoopThreads, QueuedRequestsOutliveTheirLayers) {
    Listener picks;
    Listener shots;
    Stage stage;
    const auto stays = stage.addTile({0, 0, 8, 8}, red);
    auto goes = stage.addTile({0, 0, 8, 8}, green);
    stage.waitUntilDrawn();
    const HeldFrame frame(stage);
    const SmartPtr<GraphicBuffer> buffer = makeBuffer(8, 8);
    stage.root().asyncTraceRay(rayAt(1, 1), &picks);
    goes->makeScreenShot(shots.forBuffer(), buffer, ScreenShotOptions());
    // Both requests wait behind the held frame while the layer is removed and its last reference
    // here is dropped. Once the frame is released, the pick must find the tree without the layer,
    // yet the screenshot must still have the layer to draw.
    stage.root().removeLayer(goes);
    goes.reset();
    stage.surface->forceSynchronization();
    frame.release();

    ASSERT_TRUE(stage.hears(picks) && stage.hears(shots));
    EXPECT_EQ(picks.hits, PickHits{stays});
    EXPECT_TRUE(samePicture(Picture(8, 8, {0, 255, 0, 255}), toPicture(*buffer)));
}

TEST(RenderLoopThreads, WaitingForAnimationsEndsDuringAFrameAndWhileSuspended) {
    Stage stage;
    stage.surface->pauseAnimations(true);
    HeldFrame(stage).releaseDuring([&] { stage.surface->resumeAnimations(true); });

    stage.surface->pauseAnimations(true);
    stage.surface->suspend();
    // No frames come while the surface is suspended, so these waits must end without one.
    stage.surface->resumeAnimations(true);
    stage.surface->pauseAnimations(true);
    // Without a thread of its own for drawing the calls above would have nothing to wait for.
    EXPECT_NE(stage.getDrawingThread(), std::this_thread::get_id());
}

TEST(RenderLoopThreads, AnAnimationInItsDelayLetsTheUIThreadIn) {
    for (const unsigned pacingMode : {0U, 1U, 2U}) {
        Stage stage({.pacingMode = pacingMode});
        const auto slide = makeSlide(anHour + anHour);
        // The slide is in place but does not begin during the test. Each waitUntilDrawn below must
        // still get its turn, with every kind of pacing.
        slide->setOffset(anHour);
        stage.addTile({0, 0, 8, 8}, red)->addAnimation(slide);
        for (int i = 0; i < 5; ++i) {
            stage.vm.runFor(5ms);
            stage.waitUntilDrawn();
        }
    }
}

TEST(RenderLoopThreads, AnimationsGoOnAfterASuspensionUnlessTheyArePaused) {
    Listener listener;
    Stage stage;
    const auto slide = makeSlide(anHour);
    slide->setOnSuspendBehaviour(Animations::OnSuspendBehaviour::Pause);
    slide->setAnimationListener(&listener);
    stage.addTile({0, 0, 8, 8}, red)->addAnimation(slide);
    const auto getEvents = [&] {
        stage.waitUntilDrawn();
        stage.waitUntilDrawn(); // the events of a frame follow its changes-drawn call
        return listener.events;
    };
    const auto interrupt = [&] {
        stage.surface->suspend();
        stage.surface->resume();
    };
    // The string grows with each event: S at the start, then pr from the suspension. After
    // pauseAnimations adds its p, a suspension adds nothing, and the last r waits for
    // resumeAnimations.
    EXPECT_EQ(getEvents(), "S");
    interrupt();
    EXPECT_EQ(getEvents(), "Spr");
    stage.surface->pauseAnimations(true);
    interrupt();
    EXPECT_EQ(getEvents(), "Sprp");
    stage.surface->resumeAnimations(true);
    EXPECT_EQ(getEvents(), "Sprpr");
}

TEST(RenderLoopThreads, OfPausingAndResumingInOneTurnTheLastCounts) {
    Listener longOne;
    Listener shortOnes;
    Stage stage;
    const auto animate = [&](Duration duration, Listener& listener) {
        const auto slide = makeSlide(duration);
        slide->setOnSuspendBehaviour(Animations::OnSuspendBehaviour::Pause);
        slide->setAnimationListener(&listener);
        stage.addTile({0, 0, 8, 8}, red)->addAnimation(slide);
    };
    animate(anHour, longOne);
    for (int round = 1; round <= 5; ++round) {
        stage.surface->pauseAnimations(false);
        // The pause is overtaken in the same turn, so a new slide of a millisecond can run to its
        // end. One such call more is expected in each round.
        stage.surface->resumeAnimations(true);
        animate(Duration::fromMilliseconds(1), shortOnes);
        ASSERT_TRUE(stage.hears(shortOnes, round));

        stage.surface->resumeAnimations(false);
        // The other way round, the long slide must end up paused.
        stage.surface->pauseAnimations(true);
        EXPECT_TRUE(stage.vm.runUntil([&] { return longOne.events.ends_with('p'); }, patience));
    }
    stage.surface->resumeAnimations(true);
    const HeldFrame frame(stage);
    // This pause stays pending behind the held frame. The second call asks for the same state and
    // must still wait until it is reached, rather than return because it was already asked for.
    stage.surface->pauseAnimations(false);
    frame.releaseDuring([&] {
        stage.surface->pauseAnimations(true);
        EXPECT_TRUE(frame.isReleased()) << "they are yet to be paused";
    });
}

TEST(RenderLoopThreads, ACanvasListenerMaySuspendTheSurfaceThatIsStarting) {
    Listener listener;
    Stage stage;
    // Detached first, so that the canvas is painted, and the listener called, only inside attach.
    detachFromNativeWindow(stage.surface);
    stage.addCanvas(listener);
    listener.action = [&] { stage.surface->suspend(); };
    stage.attach();
    EXPECT_EQ(listener.calls, 1);
    EXPECT_TRUE(stage.surface->getDrawController()->isSuspended());
}

TEST(RenderLoopThreads, WhatThrowsCostsTheOthersNothing) {
    Listener failing([] { throw std::runtime_error("it fails"); });
    Listener next;
    Stage stage;
    // A call that waits hands the exception to its caller. For the posted and the registered
    // listeners below it goes to the vm, from which takeException gets it.
    EXPECT_THROW(stage.surface->executeOnRenderThread(&failing), std::runtime_error);

    // The failing listener is put in before the next one each time, so the next is reached only if
    // the exception stops nothing.
    const auto expectBoth = [&] {
        EXPECT_TRUE(stage.hears(next, next.calls + 1));
        EXPECT_NE(stage.vm.takeException().find("it fails"), std::string::npos);
    };
    stage.surface->postTask(borrow<Runtime::Runnable>(&failing));
    stage.surface->postTask(borrow<Runtime::Runnable>(&next));
    expectBoth();
    stage.surface->addChangesDrawnListener(&failing);
    stage.surface->addChangesDrawnListener(&next);
    expectBoth();
}

TEST(RenderLoopThreads, AWindowThatChangesItsSizeIsFollowedAndCostsNoRequest) {
    Stage stage;
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    stage.waitUntilDrawn();
    const auto resize = [&](int width) {
        stage.window->setSize(width, 64);
        stage.surface->setSize(stage.surface->getSize());
    };
    const Duration end = Duration::monotonicNow() + Duration::fromSeconds(2);
    for (int round = 0; Duration::monotonicNow() < end; ++round) {
        resize(40);
        // The sleep grows from 0 to 580 microseconds over thirty rounds, which moves the request
        // across the moments of the change.
        std::this_thread::sleep_for(round % 30 * 20us); // the window's EGL surface is made anew meanwhile
        ASSERT_NO_THROW(shoot(*tile)) << round;
        resize(50);
        std::this_thread::sleep_for(round % 30 * 20us);
        resize(60);
        // Only the last width has to show; the frames at 40 and 50 may be skipped.
        ASSERT_TRUE(stage.vm.runUntil([&] { return stage.window.picture().width == 60; }, patience)) << round;
    }
}

TEST(RenderLoopThreads, WhatATimerRefusesToBringTheUIThreadComesLater) {
    Listener listener;
    Stage stage;
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    stage.waitUntilDrawn();
    stage.vm.runFor(50ms);
    const auto slide = makeSlide(Duration::fromMilliseconds(1));
    slide->setAnimationListener(&listener);
    tile->addAnimation(slide);
    stage.surface->addChangesDrawnListener(&listener);
    stage.surface->watch->refusals = 4; // from here on only the render thread asks
    tile->makeScreenShot(listener.forTexture(), ScreenShotOptions());
    // One listener serves the slide, the drawn changes and the texture, so three calls are due
    // although the first four attempts are refused.
    EXPECT_TRUE(stage.hears(listener, 3));
    EXPECT_EQ(stage.surface->watch->refusals, 0);
}

TEST(RenderLoopThreads, TheAffinityIsThatOfTheRenderThread) {
    Stage stage;
    const unsigned own = Runtime::Thread::getAffinity(nullptr);
    // Keeps the lowest set bit: 12, binary 1100, gives 4. This is a mask that the process is
    // allowed to use.
    const unsigned lowest = own & -own;
    ASSERT_EQ(stage.surface->setAffinityMask(int(lowest)), 0);
    unsigned seen = 0;
    Listener ask([&] { seen = Runtime::Thread::getAffinity(nullptr); });
    stage.surface->executeOnRenderThread(&ask);
    EXPECT_EQ(seen, lowest);
    EXPECT_EQ(Runtime::Thread::getAffinity(nullptr), own);
}

} // namespace Mirath::UIEngine
