/*
 * Checks that a surface can end at awkward moments: when a frame throws, when the process exits
 * with threads at work, inside its own callbacks, and while nothing is drawn. The tests run once
 * for each draw controller, the render thread and the timer. Those that end the process run their
 * scene in a child, where functions registered with atexit watch the frame counter and the exit
 * status carries the verdict. The others build a Stage, let a Listener or a hook end the surface,
 * turn the loop and look at what is left.
 */
#include "ui/frame/tests/stage.h"

#include "core/system/run_or_report.h"
#include "import/font/font_manager_factory.h"
#include "platform/gles/call_capture.h"
#include "testing/gl_library.h"
#include "ui/frame/glue_logic.h"

#include <algorithm>
#include <csignal>
#include <tuple>

namespace Mirath::UIEngine {

namespace {

using Ends = WithBothControllers;
RUN_WITH_BOTH_CONTROLLERS(Ends);
using EndsDeathTest = Ends;
RUN_WITH_BOTH_CONTROLLERS(EndsDeathTest);

// Throws from the callback on purpose: the process must still end with SIGABRT, after the message
// has been printed.
struct LastWord : AtTerminateCallback {
    void onTerminate(const std::string& message) override {
        std::fprintf(stderr, "last word: %s\n", message.c_str());
        throw std::runtime_error("not even this keeps the process");
    }
};

void failInAFrame(Drawing drawing) {
    // Declared before the stage, because the surface keeps the pointer and is destroyed first.
    LastWord lastWord;
    Stage stage({.drawing = drawing});
    stage.surface->setAtTerminateCallback(&lastWord);
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    // From here on a frame throws before it draws. The calls below must return nevertheless,
    // rather than wait for a frame that will never be finished.
    stage.surface->watch->setBeforeFrame([] { throw std::runtime_error("the renderer fails"); });
    pick(*tile, rayAt(1, 1));
    shoot(*tile);
    if (drawing == Drawing::OnRenderThread)
        stage.surface->pauseAnimations(true);
    stage.surface->suspend();
    stage.surface->resume();
    std::fputs("all calls have returned\n", stderr);
    // Turns the loop so that the failure can reach the application. If this returned, the function
    // would end without a signal and the death test would fail.
    stage.vm.runFor(patience);
}

// The surface must not have been destroyed, since its cache builder is null afterwards. The
// requests share one buffer and one listener, and the queue is pushed once, after the last of
// them.
void queueUploads(LayersSurface& surface, Listener& listener, int count) {
    const SmartPtr<GraphicBuffer> buffer = makeBuffer(256, 256);
    for (int i = 0; i < count; ++i)
        surface.getBackgroundPropertyCacheBuilder()->createRequest(buffer, &listener, 0);
    surface.getBackgroundPropertyCacheBuilder()->pushQueue();
}

// Global because functions given to atexit take no arguments. It does not own the watch, which
// stays valid during exit: std::exit does not unwind the stack, so the Stage that holds the
// surface is not destroyed.
const Watch* watchAtExit = nullptr;

// Stands for the driver and the singletons, which end after the first context's at-exit function.
void requireThatFramesHaveStopped() {
    // One more frame is allowed, for the one that may be under way. With 40 counted before the
    // sleep, 41 passes and 42 ends the process at once with status 1, which the death test reports
    // as a failure.
    const int before = watchAtExit->frames;
    std::this_thread::sleep_for(200ms);
    if (watchAtExit->frames > before + 1)
        _exit(1);
}

// As a frame does that lays a morphing label out. It throws once the fonts have ended.
void useFonts() {
    static_cast<void>(Image::FontManagerFactoryTtf().getFontManagerTtf()->isFontLoaded("any"));
}

void exitWhileAnimating(Drawing drawing) {
    Listener listener;
    const zel_testing::StartedEngine engine;
    // Made before the first context, so that it ends after the threads have been stopped.
    static SmartPtr<LayersSurface> late;
    // Functions registered with atexit run in reverse order. This one is registered before the
    // Stage makes its context, so it runs after whatever the context registers, and before the end
    // of the static surface above.
    std::atexit(requireThatFramesHaveStopped);
    Stage stage({.drawing = drawing, .backgroundThreads = 2});
    watchAtExit = stage.surface->watch.get();
    // A second surface that is still there when static objects are destroyed. It is attached
    // without a window and never drawn by this function.
    late.reset(new LayersSurface({8, 8}, drawing == Drawing::OnRenderThread, 2, 1));
    attachToSurface(late, 8, 8, {}, nullptr);
    late->setSize({8, 8});
    // Fifty slides of 1000 seconds keep frames coming until the exit, whatever the speed of the
    // machine.
    for (int i = 0; i < 50; ++i)
        stage.addTile({0, i, 8, i + 8}, red)->addAnimation(makeSlide(Duration::fromSeconds(1000)));
    stage.waitUntilDrawn();
    std::atexit(useFonts); // runs while frames still do
    // Whatever the font code registers for its own end during this call would run before the
    // useFonts() registered above, because of the reverse order. Fonts that ended that way would
    // make it throw.
    useFonts();
    // Queued directly before the exit, so that the background threads still have uploads to do.
    // The listener is a local variable and outlives them, as std::exit leaves the stack alone.
    queueUploads(*stage.surface, listener, 200);
    std::exit(0);
}

// The UI thread goes on turning its loop meanwhile.
void exitOnAnotherThread(Drawing drawing) {
    // Registered before the Stage, so it runs after the functions that the first context
    // registers.
    std::atexit([] { // ends here: what would come later is not ready for a UI thread that still runs
        requireThatFramesHaveStopped();
        _exit(0);
    });
    Stage stage({.drawing = drawing});
    watchAtExit = stage.surface->watch.get();
    stage.addTile({0, 0, 8, 8}, red)->addAnimation(makeSlide(Duration::fromSeconds(1000)));
    stage.waitUntilDrawn();
    // Detached, since the thread never returns from std::exit and nobody could join it.
    std::thread([] { std::exit(0); }).detach();
    // If the exit hung for longer than this, the function would return and the death test would
    // fail instead of waiting for ever.
    stage.vm.runFor(patience);
}

} // namespace

TEST_P(EndsDeathTest, AFailedFrameFreesWhoWaitsTellsTheApplicationAndEndsTheProcess) {
    // In this style the child starts the test program anew and runs just this test, so it does not
    // inherit a copy of a process whose other threads are gone.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // The message names the function that caught the exception, which differs between the render
    // thread and the timer.
    const std::string where = GetParam() == Drawing::OnRenderThread
                                  ? R"(Exception in run\(\))"
                                  : R"(onInvoke\(const System::DateTime &aDateTime\))";
    EXPECT_EXIT(failInAFrame(GetParam()), testing::KilledBySignal(SIGABRT),
                "all calls have returned.*last word: " + where + " - the renderer fails");
}

TEST_P(EndsDeathTest, ExitWhileFramesAndUploadsRunIsClean) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(exitWhileAnimating(GetParam()), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(exitOnAnotherThread(GetParam()), testing::ExitedWithCode(0), "");
}

TEST_P(Ends, EveryCallBackMayEndItsSurface) {
    using Arm = void (*)(Stage&, Listener&);
    // Most arms prepare more than one call, such as a listener added twice or two canvases. The
    // first call ends the surface, and the check below shows whether a second one still comes.
    const std::pair<const char*, Arm> callBacks[] = {
        {"changes drawn",
         [](Stage& stage, Listener& listener) {
             stage.surface->addChangesDrawnListener(&listener);
             stage.surface->addChangesDrawnListener(&listener);
         }},
        {"frame end",
         [](Stage& stage, Listener& listener) {
             stage.surface->setDrawFrameListener(&listener);
             stage.surface->requestUpdate();
         }},
        {"animation end",
         [](Stage& stage, Listener& listener) {
             // Both tiles play the same slide with the same listener, so two ends are reported.
             const auto slide = makeSlide(Duration::fromMilliseconds(1));
             slide->setAnimationListener(&listener);
             stage.addTile({0, 0, 8, 8}, red)->addAnimation(slide);
             stage.addTile({0, 0, 8, 8}, red)->addAnimation(slide);
         }},
        {"canvas",
         [](Stage& stage, Listener& listener) { stage.addCanvas(listener), stage.addCanvas(listener); }},
        {"canvas in a screenshot",
         [](Stage& stage, Listener& listener) { shoot(*stage.addCanvas(listener)); }},
        {"canvas in a pick",
         [](Stage& stage, Listener& listener) { pick(*stage.addCanvas(listener), rayAt(1, 1)); }},
        {"canvas in a resumption",
         [](Stage& stage, Listener& listener) {
             // The canvas is added while the surface is suspended, so its callback has to come
             // from the resumption.
             stage.surface->suspend();
             stage.addCanvas(listener);
             stage.surface->resume();
         }},
        {"canvas in a resize",
         [](Stage& stage, Listener& listener) {
             stage.addCanvas(listener);
             stage.surface->setSize({70, 70});
         }},
        {"size",
         [](Stage& stage, Listener& listener) {
             stage.surface->setSizeChangeListener(&listener);
             stage.surface->setSize({70, 70});
         }},
        {"size in a resumption",
         [](Stage& stage, Listener& listener) {
             stage.surface->setSizeChangeListener(&listener);
             stage.surface->suspend();
             stage.surface->resume();
         }},
        {"pick",
         [](Stage& stage, Listener& listener) { stage.root().asyncTraceRay(rayAt(1, 1), &listener); }},
        {"upload", [](Stage& stage, Listener& listener) { queueUploads(*stage.surface, listener, 20); }},
    };
    for (const auto& [name, arm] : callBacks) {
        for (const bool freed : {false, true}) {
            // Outlives the stage, whose surface holds its address.
            Listener listener;
            Stage stage({.drawing = GetParam(), .backgroundThreads = 2});
            // Either drops the stage's pointer to the surface, from within a call of that surface,
            // or destroys the surface and leaves the object in place.
            listener.action = [&] { freed ? stage.surface.reset() : stage.surface->destroy(); };
            arm(stage, listener);
            EXPECT_TRUE(stage.hears(listener)) << name;
            // Gives a second, unwanted call the time to arrive before the calls are counted.
            stage.vm.runFor(10ms);
            const bool ofAnimations = !listener.events.empty(); // of which each tells its end all the same
            EXPECT_EQ(listener.calls, ofAnimations ? 2 : 1) << name;
        }
    }
}

// Its context is current on the UI thread then, and the render thread needs it.
TEST_P(Ends, TheCallBackOfANewContextMayEndOrStartItsSurfaceOrFail) {
    struct Hearing : LayersSurface {
        using LayersSurface::LayersSurface;
        void onContextAttached() override { hear(*this); }
        void (*hear)(Hearing&) = nullptr;
        // An offscreen context made together with the surface. The test makes it current before
        // attaching, so that the attachment finds another context bound; one callback frees it in
        // the meantime.
        SmartPtr<GraphicsEngine::Context> boundBefore{GraphicsEngine::createOffscreen(8, 8, {}, nullptr)};
    };
    const zel_testing::StartedEngine engine;
    const std::pair<const char*, void (*)(Hearing&)> callBacks[] = {
        {"ends it", [](Hearing& surface) { surface.destroy(); }},
        {"ends it and what was current before",
         [](Hearing& surface) {
             surface.boundBefore.reset();
             surface.destroy();
         }},
        {"starts it",
         [](Hearing& surface) {
             surface.setSize({8, 8});
         }},
        {"fails", [](Hearing&) { throw std::runtime_error("a listener"); }},
    };
    for (const auto& [name, hear] : callBacks) {
        zel_testing::NativeWindow window(8, 8);
        const SmartPtr<Hearing> surface(new Hearing({8, 8}, GetParam() == Drawing::OnRenderThread, 2, 1));
        surface->hear = hear;
        surface->boundBefore->makeCurrent();
        surface->getDefaultCamera()->setClearColor(red);
        // Three of the callbacks do not throw, and then the handler is not called. The fourth must
        // come out of the attachment with its own message.
        System::runOrReport(
            [&] { attachToNativeWindow(SmartPtr<LayersSurface>(surface), window.share(), {}); }, "",
            [](const char* cause) { EXPECT_STREQ(cause, "a listener"); });
        surface->setSize({8, 8});
        const auto hasDrawn = [&] { return window.picture() == Picture(8, 8, {255, 0, 0, 255}); };
        // A surface ended by its callback has no draw controller and owes no picture. One that
        // still has its controller must fill the window with red in time, which on the render
        // thread needs the context to have been released here.
        EXPECT_TRUE(!surface->getDrawController() || engine.vm.runUntil(hasDrawn, patience)) << name;
        // For the callbacks that ended the surface this is the second destroy(), which must do no
        // harm.
        surface->destroy();
    }
}

TEST_P(Ends, ALayerLeavesNoPartnerBehindWhileNothingIsDrawn) {
    const zel_testing::RecordingLibrary library;
    using Step = void (*)(Stage&);
    const std::tuple<const char*, Step, Step> states[] = {
        {"suspended", [](Stage& stage) { stage.surface->suspend(); },
         [](Stage& stage) { stage.surface->resume(); }},
        {"without a window", [](Stage& stage) { detachFromNativeWindow(stage.surface); },
         [](Stage& stage) { stage.attach(); }},
        {"destroyed", [](Stage& stage) { stage.surface->destroy(); }, nullptr},
    };
    // When the test lets go of its layer, relative to the moment at which the surface stops
    // drawing. With three states this makes nine stages.
    struct End {
        const char* moment;
        bool comesFirst;
        bool isSynchronised;
    };
    const End ends[] = {
        {"afterwards", false, false}, {"just before", true, false}, {"as the next frame begins", true, true}};
    for (const auto& [state, leave, comeBack] : states) {
        for (const End& end : ends) {
            const testing::Message name = testing::Message() << state << ", ended " << end.moment;
            Stage stage({.drawing = GetParam()});
            auto tile = stage.addTile({0, 0, 8, 8}, red);
            tile->setBitmap(makeBuffer(4, 4));
            stage.waitUntilDrawn();
            // Leaves the tile variable as the test's own hold on the layer, and the frame drawn
            // next takes the removal to the renderer.
            stage.root().removeLayer(tile);
            stage.waitUntilDrawn();
            // Weak, so that the test does not itself keep alive the partner whose end it checks.
            const WeakPtr<VisualLayer> partner = tile->getVisualLayer();
            // Starts before the layer is released, so a texture deleted at once counts as well as
            // one deleted after the return.
            platform::GlCallCapture capture;
            if (end.comesFirst)
                tile.reset();
            if (end.isSynchronised)
                stage.surface->forceSynchronization();
            leave(stage);
            // Does nothing if the layer was released before. In each case the partner must be gone
            // now, without another frame.
            tile.reset();
            EXPECT_FALSE(partner.lock()) << name;
            // A destroyed surface does not come back, so the texture is checked for the other two
            // states alone.
            if (comeBack == nullptr)
                continue;
            comeBack(stage);
            stage.waitUntilDrawn();
            EXPECT_TRUE(std::ranges::any_of(capture.take(), [](const auto& call) {
                return call.is("glDeleteTextures");
            })) << name;
        }
    }
}

TEST_P(Ends, ADestroyedSurfaceDoesNothing) {
    Stage stage({.drawing = GetParam(), .backgroundThreads = 1});
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    stage.surface->setFpsLimit(1000);
    stage.waitUntilDrawn();
    LayersSurface& surface = *stage.surface;
    // Shows that the rate was above zero before, so the zero below is an effect of destroy(). The
    // limit of 1000 set above serves the same end.
    EXPECT_GT(surface.getFpsInformation().renderingRate, 0);

    surface.destroy();
    stage.attach();
    surface.suspend();
    surface.setPartialUpdateEnabled(true);
    tile->setColor(green);
    EXPECT_TRUE(pick(*tile, rayAt(1, 1)).empty());
    EXPECT_FALSE(surface.isSuspended() || surface.isPartialUpdateEnabled());
    EXPECT_FALSE(surface.getRender() || surface.getBackgroundPropertyCacheBuilder());
    EXPECT_EQ(surface.getMaxTextureSize(), 0U);
    EXPECT_EQ(surface.getFpsLimit(), 0);
    EXPECT_EQ(surface.getAffinityMask(), -1);
    EXPECT_EQ(surface.getFpsInformation().renderingRate, 0);

    // Attaches to the same window while the destroyed surface still exists, so destroy() itself
    // must have let go of the window.
    const SmartPtr<LayersSurface> next(new LayersSurface({8, 8}, false, 2, 0));
    EXPECT_TRUE(attachToNativeWindow(next, stage.window.share(), {})) << "the window is free at once";

    // Fetched before the reset, after which the reference to the surface is invalid. The logic
    // outlives its surface and must then answer null, and the tile can still be changed.
    const SmartPtr<GlueLogic> logic = surface.getGlueLogic();
    stage.surface.reset();
    EXPECT_EQ(logic->getSurface(), nullptr);
    tile->setColor(blue);
}

} // namespace Mirath::UIEngine
