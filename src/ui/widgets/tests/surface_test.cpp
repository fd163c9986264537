/*
 * Checks a Surface from the outside: whom it notifies and in what order, where it keeps its
 * default screen, and which text it logs. StateJournal turns the callbacks into strings, so that a
 * whole sequence can be compared at once. The logging tests run an action inside recordsOf and
 * compare the records collected under one tag. Times, positions and the camera are set to fixed
 * values first, since they appear literally in the expected text.
 */
#include "ui/widgets/tests/widget_stage.h"

#include "ui/widgets/profile_information_provider.h"

#include <sstream>

namespace Mirath::UIEngine {
namespace {

// Writes each callback down as a short text and then runs afterwards, if set. That lets a test
// change the surface from within a notification.
struct StateJournal : SurfaceStateListener {
    void onSurfaceSuspended() override { note("suspended"); }
    void onSurfaceResumed() override { note("resumed"); }
    void onSurfaceModeChanged(unsigned mode) override { note("mode " + std::to_string(mode)); }
    void onSurfaceNotifyA() override { note("A"); }
    void onSurfaceNotifyB() override { note("B"); }
    void onSurfaceSizeChanged(const Vector2f& size) override { note("width " + std::to_string(int(size.x))); }
    void onSurfaceContextAttached() override { note("context"); }
    void note(const std::string& entry) {
        heard.push_back(entry);
        if (afterwards)
            afterwards();
    }

    Texts heard;
    std::function<void()> afterwards;
};

TEST(Surface, TellsItsListenersAndScreens) {
    // Declared before the stage, so the listeners outlive the surface that is given their
    // addresses.
    StateJournal listeners[2];
    WidgetStage stage;
    Surface& surface = *stage.surface;
    // One listener is added twice and a null is added as well. The journal below has each event
    // once, so the repeat doesn't double the calls, and the null is passed over.
    for (StateJournal* listener :
         {&listeners[1], &listeners[0], &listeners[0], static_cast<StateJournal*>(nullptr)})
        surface.addListener(listener);
    // Runs while the surface is still going through its listeners. The other listener was added
    // first but ends with an empty journal: listeners[0] is told earlier and removes it before its
    // turn.
    listeners[0].afterwards = [&] { surface.removeListener(&listeners[1]); };
    // Writes into the same journal as the listener, which makes the order between the two visible:
    // the listener hears of the context before the screen does.
    stage.screen->onHook = [&](const std::string& hook) { listeners[0].heard.push_back("screen's " + hook); };
    const SmartPtr<Screen> front = surface.getDefaultScreen();

    surface.suspend();
    // Setting the context the surface already has is still reported to listeners and screens.
    surface.setContext(surface.getContext());
    surface.resume();
    surface.notifyModeChanged(2);
    // Mode 2 is passed on unchanged, while 7 reaches the listener as mode 0.
    surface.notifyModeChanged(7);
    surface.notifyA();
    surface.notifyB();
    surface.setSize({80, 60});
    surface.setOpacity(0.5F);
    stage.screen->onHook = {};

    EXPECT_EQ(listeners[0].heard, (Texts{"suspended", "context", "screen's context", "resumed", "mode 2",
                                         "mode 0", "A", "B", "width 80"}));
    EXPECT_EQ(listeners[1].heard, Texts());
    EXPECT_EQ(front->getSize(), Vector2f(80, 60));
    // The surface's opacity applies to the screen that was there and to one added later, but the
    // default screen stays at 1.
    EXPECT_EQ(
        std::tuple(stage.screen->getOpacity(), stage.addScreen({}, {})->getOpacity(), front->getOpacity()),
        std::tuple(0.5F, 0.5F, 1.0F));
}

TEST(Surface, KeepsTheDefaultScreenInFrontUnlessItsLayerIsTakenOut) {
    WidgetStage stage;
    // The default screen is asked for before the second screen is added, so its layer would end up
    // in the middle if nothing moved it.
    const SmartPtr<WidgetLayer> layer = stage.screen->getDefaultScreen()->getRootLayer();
    stage.addScreen({}, {});
    stage.screen->syncUIAndVisualModels();
    // The other two screens take positions 0 and 1, which leaves the default screen last and so in
    // front.
    EXPECT_EQ(stage.root().getLayerPosition(layer), 2U);
    stage.root().removeLayer(layer);
    // After a removal straight from the root layer, a further sync must not put the layer back.
    stage.screen->syncUIAndVisualModels();
    EXPECT_EQ(layer->getParent(), nullptr);
}

TEST(Surface, WritesItsRecords) {
    WidgetStage stage;
    Surface& surface = *stage.surface;
    const System::DateTime time = System::DateTime::create(2020, 3, 4, 5, 6, 7, 8, 9);
    // The first pointer has a different value in nearly every field, so swapped fields would show
    // in the record. The second has only its raw x set to ten million, which is written as 1e+07.
    TouchEvent fingers = touch({{2, 7, 1.5F, 2, 3, 4, 5, 6, 0.25F, 1}, finger(up, 1e7F, 0)});
    fingers.setEventTime(time);
    KeyEvent back(4, 0, time, "", 0);
    back.setRepeatCount(3);
    back.setModifiers({.leftCtrl = true, .rightShift = true, .sym = true, .capsLock = true});
    const std::string plain = ", RepeatCount - 0, NumLock: 0, CapsLock: 0, ScrollLock: 0, Ctrl: 0, Alt: 0, "
                              "Shift: 0, FN: 0, Meta: 0, Sym: 0.";
    const auto input = [&] {
        surface.onTouchEvent(fingers);
        surface.onKeyEvent(back);
        // Typed text stays out of the log: "p" is written as a star and its key code as 0. Key 44
        // also becomes 0 although it has no character, while key 4 above keeps its number.
        surface.onKeyEvent({200, 0, time, "p", 0});
        surface.onKeyEvent({44, 0, time, "", 0});
    };
    EXPECT_EQ(
        recordsOf("Surface", input),
        (Texts{"onTouchEvent, time - 2020-3-4 5:6:7.8.9, pointer count - 2, pointers:  number - 0, action - "
               "2, id - 7, x - 1.5, y - 2, z - 3, rawX - 4, rawY - 5, rawZ - 6, pressure - 0.25, pointerType "
               "- 1 number - 1, action - 4, id - 0, x - 0, y - 0, z - 0, rawX - 1e+07, rawY - 0, rawZ - 0, "
               "pressure - 0, pointerType - 0.",
               "onKeyEvent, time - 2020-3-4 5:6:7.8.9 , KeyCode - 4, Char - , RepeatCount - 3, NumLock: 0, "
               "CapsLock: 1, ScrollLock: 0, Ctrl: 1, Alt: 0, Shift: 0, FN: 0, Meta: 0, Sym: 1.",
               "onKeyEvent, time - 2020-3-4 5:6:7.8.9 , KeyCode - 0, Char - *" + plain,
               "onKeyEvent, time - 2020-3-4 5:6:7.8.9 , KeyCode - 0, Char - " + plain}));

    stage.screen->setPosition(Vector3f(1.5F, 2, 3));
    stage.screen->setVisibility(Visibility::Gone);
    // The flags choose the parts of the dump: 2 gives the tree of layers, 1 gives nine lines of
    // facts, and 4 gives just two records.
    const auto dumpOf = [&](unsigned flags) {
        return recordsOf("Prof.Info", [&] { ProfileInformationProvider::dump(surface, flags); });
    };
    surface.getDefaultCamera()->setPosition(Vector3f(50, 50, 500));
    EXPECT_EQ(
        dumpOf(2),
        (Texts{"********** ProfileInformationProvider dump begin **********", "Surface:",
               "    RootLayer:  Mirath::UIEngine::WidgetLayer  [BaseRootLayer]  Position: 0x0x0  Size: "
               "100x100  Visibility: true",
               "          Animations count: 0  Filters count: 0  Layers count: 2",
               "    Mirath::UIEngine::WidgetLayer  [RootLayer]  Position: 0x0x0  Size: 1x1  Visibility: true",
               "            Animations count: 0  Filters count: 0  Layers count: 1",
               "      Mirath::UIEngine::WidgetLayer  [root]  Position: 1.5x2x3  Size: 100x100  Visibility: "
               "false",
               "              Animations count: 0  Filters count: 0  Layers count: 0",
               "    Mirath::UIEngine::WidgetLayerCamera  [default]  Position: 50x50x500  Size: 100x100  "
               "Visibility: true",
               "            Animations count: 0  Filters count: 0  Layers count: 0",
               "********** ProfileInformationProvider dump end  **********"}));
    EXPECT_EQ(dumpOf(4).size(), 2U);
    const Texts facts = dumpOf(1);
    // Stops the test here on a mismatch, because the next line reads the third entry.
    ASSERT_EQ(facts.size(), 9U);
    EXPECT_TRUE(facts[2].starts_with("    GL(ES) Version: OpenGL ES")) << facts[2];

    std::ostringstream address;
    // The surface lives only inside the lambda, so recordsOf catches both its creation and its
    // destruction. The address has to be taken while it exists, as each expected record starts
    // with it.
    const Texts life = recordsOf("Surface", [&] {
        const Surface brief({1, 1}, false, 2, 0);
        address << static_cast<const void*>(&brief);
    });
    const std::string at = address.str(),
                      thread = std::to_string(Runtime::Thread::getCurrentThreadKey()) + "\n";
    EXPECT_EQ(life,
              (Texts{at + " : Surface(). Created in thread " + thread, at + ": Started to create a surface\n",
                     at + ": Finished to create a surface. Thread " + thread,
                     at + ": Started to destroy a surface. Thread " + thread,
                     at + ": Finished to destroy a surface. Thread " + thread}));
}

} // namespace
} // namespace Mirath::UIEngine
