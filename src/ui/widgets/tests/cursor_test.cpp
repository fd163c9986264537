/*
 * Tests the text cursor by the pictures it yields, by the layers it adds to widgets and by the
 * work it leaves for the surface. The first two tests follow a cursor through showing, blinking,
 * moving, a change of owner and loss of focus. The third puts a counting timer in place of the
 * usual one and records the GL calls, since a cursor that is gone must cause neither.
 */
#include "ui/widgets/tests/widget_stage.h"

#include "core/runtime/runtime_manager.h"
#include "core/runtime/timer_android.h"
#include "core/system/scope_exit.h"
#include "platform/gles/call_capture.h"
#include "testing/gl_library.h"
#include "ui/animation/descriptions/animation_transaction.h"

#include <atomic>

namespace Mirath::UIEngine {
namespace {

using namespace std::chrono_literals;
using Animations::AnimationTransaction;
using zel_testing::Picture;

const Image::Color red(0xFFFF0000);

// Fills the rectangle row by row on an empty picture: with a width of 2, step 5 sets the pixel one
// to the right and two down.
Picture redAt(int left, int top, int width, int height) {
    Picture picture(100, 100);
    for (int i = 0; i < width * height; ++i)
        picture.set(left + i % width, top + i / width, {255, 0, 0, 255});
    return picture;
}

TEST(Cursor, BlinksWhereItIsAskedToAndNeitherFadesNorGlides) {
    WidgetStage stage;
    const auto field = addFocusable(*stage.screen, {10, 20}, {50, 30});
    const auto becomes = [&](const Picture& expected) {
        return stage.vm.runUntil([&] { return stage.window.picture() == expected; }, 30s);
    };
    // An hour: a cursor that took part in implicit animation would still be between two states
    // when the 30 seconds of waiting run out.
    AnimationTransaction::setDefaultDuration(Duration::fromMilliseconds(3'600'000));
    AnimationTransaction::setDefaultEnabled(true);
    // The default is shared with other tests, so it is switched off again even when an ASSERT
    // leaves early.
    const System::ScopeExit restore([] { AnimationTransaction::setDefaultEnabled(false); });

    field->showCursor({2, 10}, {5, 6}, red);
    EXPECT_EQ(field->getLayersCount(), 0U);
    field->setFocus();
    // The field's corner plus the offset in it: 10 + 5 and 20 + 6.
    ASSERT_TRUE(becomes(redAt(15, 26, 2, 10)));
    ASSERT_TRUE(becomes(Picture(100, 100)));
    ASSERT_TRUE(becomes(redAt(15, 26, 2, 10)));

    field->removeAllLayers();
    EXPECT_TRUE(zel_testing::samePicture(Picture(100, 100), stage.draw()));
    field->showCursor({2, 10}, {5, 6}, red);
    ASSERT_TRUE(becomes(redAt(15, 26, 2, 10)));
    field->moveCursor({3, 8}, {30, 0}, red);
    ASSERT_TRUE(becomes(redAt(40, 20, 3, 8)));
}

TEST(Cursor, BelongsToOneWidgetAndGoesWithTheFocus) {
    WidgetStage stage;
    const auto group = addChild(*stage.screen, {}, {50, 50});
    const auto field = addFocusable(*group);
    // A foreign layer under the name "__cursor__". It must outlive hideCursor, so the name alone
    // may not decide which layer goes.
    const SmartPtr<WidgetLayer> namesake(new WidgetLayer);
    namesake->setName("__cursor__");
    field->addLayer(namesake);
    field->setFocus();
    field->showCursor({2, 10}, {}, red);
    group->showCursor({2, 10}, {}, red);
    // The cursor has passed to the group by now, so its former owner must not be able to hide it.
    field->hideCursor();
    EXPECT_TRUE(field->getLayersCount() == 1 && field->getLayer(0) == namesake);
    EXPECT_EQ(group->getLayersCount(), 1U);

    field->clearFocus();
    EXPECT_EQ(group->getLayersCount(), 0U);
    field->setFocus();
    // That one layer is the namesake: the focus does not give the field back a cursor it has lost.
    EXPECT_EQ(field->getLayersCount(), 1U);
}

// Never set back to zero; the checks compare it with an earlier value.
std::atomic<int> timerRequests = 0;

struct CountingTimer : Runtime::Timer, Runtime::TimerListener {
    CountingTimer() { real->setListener(this); }
    void invokeImpl(const Duration& delay) override { ++timerRequests, real->invokeWithDelay(delay); }
    void forceInvokeImpl() override { ++timerRequests, real->forceInvoke(); }
    // Not counted, as cancelling asks for no further work.
    void cancelImpl() override { real->cancel(); }
    void onInvoke(const System::DateTime& now) override { fire(now); }

    const SmartPtr<Runtime::Timer> real{Runtime::TimerFactoryAndroid().createTimer()};
};

struct CountingTimers : Runtime::TimerFactory {
    Runtime::Timer* createTimer() override { return new CountingTimer; }
};

TEST(Cursor, LetsTheSurfaceComeToRestOnceItIsHiddenOrItsOwnerIsGone) {
    const zel_testing::RecordingLibrary recording;
    const zel_testing::StartedEngine engine;
    // Comes before the stage, so that the stage's timers are made by this factory.
    Runtime::RuntimeManager::getInstance().Runtime::Manager<Runtime::TimerFactory>::set(
        SmartPtr<Runtime::TimerFactory>(new CountingTimers), Runtime::Thread::getCurrentThreadKey());
    WidgetStage stage({.drawing = zel_testing::Drawing::OnTimer});
    stage.waitUntilDrawn();
    platform::GlCallCapture gl;
    // For longer than the cursor waits between two steps; what is under way gets a few turns to end.
    const auto comesToRest = [&] {
        // At most five turns of 600 ms. One turn without a GL call or a timer request is enough.
        for (int turn = 0; turn < 5; ++turn) {
            const int before = timerRequests;
            stage.vm.runFor(600ms);
            if (gl.take().empty() && timerRequests == before)
                return true;
        }
        return false;
    };
    const auto blink = [&](Widget* owner) {
        stage.surface->showCursor(owner, {2, 10}, {}, red);
        EXPECT_TRUE(stage.vm.runUntil([&] { return stage.window.picture().at(0, 0)[0] == 255; }, 30s));
        // Shows that both instruments notice a live cursor; without this, a silent one would pass
        // for rest.
        EXPECT_TRUE(timerRequests > 0 && !gl.take().empty());
    };

    // A plain pointer, so that the test does not hold the widget and its removal below really ends
    // it.
    Widget* const field = addChild(*stage.surface->getDefaultScreen(), {}, {20, 20}).get();
    blink(field);
    field->hideCursor();
    EXPECT_TRUE(comesToRest());
    blink(field);
    field->getParent()->removeWidget(field);
    EXPECT_TRUE(comesToRest());
}

} // namespace
} // namespace Mirath::UIEngine
