/*
 * Plays gestures and hovers on a small fixed tree of widgets and compares a journal of what each
 * widget received with an expected text. The cases are tables of a name, a function that acts on a
 * fresh World and the journal it must leave. In a journal 0 is down, 2 move, 4 up and 5 cancel; 7
 * is the entry of a hover, 8 its move and 9 its exit. Coordinates are those of the receiving
 * widget. After each gesture a plain tap shows that no old target has been left behind.
 */
#include "ui/widgets/tests/widget_stage.h"

#include <set>

namespace Mirath::UIEngine {
namespace {

// The screen A fills the window and holds k, in which a and b lie side by side at the top. The screen B
// covers the right half and holds c. The default screen holds d, in the bottom right corner. Each widget
// notes an event as "name:action@x,y"; "-" is an event that nobody has consumed.
struct World {
    World() {
        watch(*A, "A"), watch(*B, "B"), watch(*k, "k"), watch(*a, "a"), watch(*b, "b"), watch(*c, "c"),
            watch(*d, "d");
    }

    template <typename Watched>
    void watch(Watched& widget, const std::string& name) {
        // Without this the widgets would be left out of the hover cases; the touch cases do not
        // depend on it.
        widget.setHoverEnabled(true);
        widget.onEvent = [this, name](const TouchEvent& event) {
            note(name + ":" + std::to_string(event.getAction()) + "@" +
                 std::to_string(std::lround(event.getX())) + "," + std::to_string(std::lround(event.getY())));
            // The step is taken out before it runs, so it runs once even if it causes further
            // events. The event is already in the journal by then.
            if (const auto step = std::exchange(duringNextEvent, {}))
                step();
            // A name in the set makes its widget refuse after it has noted the event.
            return !refusing.contains(name);
        };
    }

    void note(const std::string& entry) { journal += (journal.empty() ? "" : " ") + entry; }

    void send(const TouchEvent& event) {
        try {
            if (!surface.onTouchEvent(event))
                note("-");
        } catch (const std::runtime_error&) {
            // Tells an exception that came through the surface from an event that was merely
            // refused.
            note("thrown");
        }
    }
    void send(uint32_t action, float x, float y) { send(touch(action, x, y)); }
    void throwNext() {
        duringNextEvent = [] { throw std::runtime_error("from a handler"); };
    }

    // The journal, the set and the step stand before the stage, so they are built before it and
    // destroyed after it: the handlers use them as long as the stage exists. The widgets follow
    // because they are made from it.
    std::string journal;
    std::set<std::string> refusing;
    std::function<void()> duringNextEvent;
    WidgetStage stage;
    Surface& surface = *stage.surface;
    SmartPtr<Probe<Screen>> A = stage.screen;
    SmartPtr<Probe<Screen>> B = stage.addScreen({50, 0}, {50, 100});
    SmartPtr<Probe<>> k = addChild(*A, {0, 0}, {40, 40});
    SmartPtr<Probe<>> a = addChild(*k, {0, 0}, {20, 20});
    SmartPtr<Probe<>> b = addChild(*k, {20, 0}, {20, 20});
    SmartPtr<Probe<>> c = addChild(*B, {10, 10}, {20, 20});
    SmartPtr<Probe<>> d = addChild(*surface.getDefaultScreen(), {90, 90}, {10, 10});
};

struct Case {
    const char* name;
    // A plain function pointer, which the lambdas fit because they capture nothing; what they need
    // is in the World.
    void (*play)(World&);
    const char* expected;
};

// clang-format off
const Case gestures[] = {
    {"the target keeps the gesture outside itself",
     [](World& w) { w.send(down, 65, 15); w.send(move, 5, 5); w.send(up, 5, 5); },
     "c:0@5,5 c:2@-55,-5 c:4@-55,-5"},
    {"the default screen is tried first, then the others from the front",
     [](World& w) { w.refusing = {"d", "B"}; w.send(down, 95, 95); w.send(up, 95, 95); },
     "d:0@5,5 B:0@45,95 A:0@95,95 A:4@95,95"},
    {"a container takes what its child refuses, and keeps it",
     [](World& w) { w.refusing = {"a"}; w.send(down, 5, 5); w.send(move, 25, 5); w.send(up, 25, 5); },
     "a:0@5,5 k:0@5,5 k:2@25,5 k:4@25,5"},
    {"a container that comes first keeps the gesture from its children",
     [](World& w) { w.k->setTouchDispatchMode(0); w.send(down, 5, 5); w.send(up, 5, 5); },
     "k:0@5,5 k:4@5,5"},
    {"or passes it on, and is not asked again",
     [](World& w) { w.k->setTouchDispatchMode(0); w.refusing = {"k"}; w.send(down, 5, 5); w.send(up, 5, 5); },
     "k:0@5,5 a:0@5,5 a:4@5,5"},
    {"in an unknown mode it takes no part",
     [](World& w) { w.k->setTouchDispatchMode(2); w.send(down, 5, 5); w.send(up, 5, 5); },
     "A:0@5,5 A:4@5,5"},
    {"a disabled container still leads to its children",
     [](World& w) { w.k->setEnabled(false); w.refusing = {"a"}; w.send(up, 5, 5); },
     "a:4@5,5 A:4@5,5"},
    {"two fingers must both hit, and both end",
     [](World& w) {
         // One finger is on a, the other on b. Neither child is hit by both, so their container
         // takes the touch.
         w.send(touch({finger(down, 5, 5), finger(down, 25, 5)}));
         // One finger is still moving, so the gesture goes on. The journal shows the first
         // finger's up.
         w.send(touch({finger(up, 5, 5), finger(move, 25, 5)}));
         // This point lies on b, but the last event still goes to k, which has kept the gesture.
         w.send(up, 25, 5);
     },
     "k:0@5,5 k:4@5,5 k:4@25,5"},
    {"a refusal half-way ends the gesture",
     [](World& w) { w.send(down, 5, 5); w.refusing = {"a"}; w.send(move, 65, 15); w.send(up, 65, 15); },
     "a:0@5,5 a:2@65,15 - c:4@5,5"},
    {"so does the removal of the target",
     [](World& w) { w.send(down, 65, 15); w.B->removeWidget(w.c); w.send(up, 5, 5); },
     "c:0@5,5 a:4@5,5"},
    {"and of its screen",
     [](World& w) { w.send(down, 65, 15); w.surface.removeScreen(w.B); w.send(up, 65, 15); },
     "c:0@5,5 A:4@65,15"},
    {"but not of an ancestor",
     [](World& w) { w.send(down, 5, 5); w.A->removeWidget(w.k); w.send(up, 65, 15); w.A->addWidget(w.k); },
     "a:0@5,5 a:4@65,15"},
    {"an invisible container lets its child go, a gone one does not",
     [](World& w) {
         // While k is gone, a still gets the move, at 25,5 and thus outside itself.
         w.send(down, 5, 5); w.k->setVisibility(Visibility::Gone); w.send(move, 25, 5);
         // Once k is invisible, a has lost the gesture. The up is searched for anew and arrives at
         // b as 5,5.
         w.k->setVisibility(Visibility::Invisible); w.send(up, 25, 5); w.k->setVisibility(Visibility::Visible);
     },
     "a:0@5,5 a:2@25,5 b:4@5,5"},
    {"a container takes a touch while the chain above it is cut",
     [](World& w) {
         // Runs inside k's handler, while the surface is still dispatching the down.
         w.duringNextEvent = [&] { w.surface.resetTouchedScreen(); };
         // No up follows: the reset alone must leave the surface without a touched screen,
         // although k consumes the event.
         w.send(down, 5, 30);
     },
     "k:0@5,30"},
    {"a handler that changes the list ends the search in it",
     [](World& w) {
         // Now b covers a and is asked first, being in front.
         w.b->setPosition(Vector2f(0, 0));
         w.refusing = {"b"};
         // The new child changes k's list while it is being searched. So a is not asked, though it
         // lies under the point, and k takes the event itself.
         w.duringNextEvent = [&] { addChild(*w.k, {}, {}); };
         w.send(up, 5, 5);
         // Puts b back, because the closing tap of the test expects it at 20,0.
         w.b->setPosition(Vector2f(20, 0));
     },
     "b:4@5,5 k:4@5,5"},
    {"an exception keeps the gesture, but not in its last event",
     [](World& w) { w.send(down, 65, 15); w.throwNext(); w.send(move, 5, 5); w.throwNext(); w.send(up, 5, 5); },
     "c:0@5,5 c:2@-55,-5 thrown c:4@-55,-5 thrown"},
    {"the power key cancels",
     [](World& w) { w.send(down, 65, 15); EXPECT_TRUE(w.surface.onKeyEvent(key(KeyCode::Power))); },
     "c:0@5,5 c:5@-60,-10"},
    {"a change of mode cancels",
     [](World& w) { w.send(down, 5, 5); w.surface.notifyModeChanged(1); },
     "a:0@5,5 a:5@0,0"},
    {"suspension cancels once, also when the handler suspends",
     [](World& w) {
         w.send(down, 5, 5);
         // A nested suspend reaches the surface while the first one is cancelling; the journal
         // must still hold a single cancel.
         w.a->onHook = [&](const std::string&) { w.surface.suspend(); };
         w.surface.suspend();
         // The hook goes first, or resuming could suspend the surface again.
         w.a->onHook = {};
         w.surface.resume();
     },
     "a:0@5,5 a:5@0,0"},
    {"or throws",
     [](World& w) {
         w.send(down, 5, 5); w.throwNext(); w.surface.suspend();
         // The exception from the cancel neither gets out of suspend nor keeps the surface from
         // being suspended.
         EXPECT_TRUE(w.surface.isSuspended());
         w.surface.resume();
     },
     "a:0@5,5 a:5@0,0"},
};

// Each level puts an entry before the event, so the first one arrives several times: these begin after it.
const Case hovers[] = {
    {"from child to child",
     [](World& w) { w.send(hoverMove, 25, 5); EXPECT_TRUE(w.b->isHovered() && !w.a->isHovered()); },
     "b:7@5,5 b:8@5,5 a:9@25,5"},
    {"from a child to its container, and back",
     [](World& w) { w.send(hoverMove, 5, 30); w.send(hoverMove, 5, 5); },
     "a:9@5,30 k:8@5,30 a:7@5,5 a:8@5,5 k:9@5,5"},
    {"from screen to screen, each in its own coordinates",
     [](World& w) { w.send(hoverMove, 55, 50); w.send(hoverMove, 45, 50); },
     "B:7@5,50 B:8@5,50 a:9@55,50 A:7@45,50 A:8@45,50 B:9@-5,50"},
    {"out of all screens",
     [](World& w) { w.send(hoverMove, 55, 50); w.send(hoverMove, 120, 50); w.send(hoverMove, 120, 50); },
     "B:7@5,50 B:8@5,50 a:9@55,50 B:9@70,50 - -"},
    {"an exit goes down the chain",
     [](World& w) { w.send(TouchAction::HoverExit, 25, 5); EXPECT_FALSE(w.a->isHovered()); },
     "a:9@25,5"},
    {"a child that refuses is forgotten without an exit",
     [](World& w) { w.refusing = {"a"}; w.send(hoverMove, 6, 6); EXPECT_TRUE(w.a->isHovered()); },
     "a:8@6,6 k:8@6,6"},
    {"a disabled child is passed over",
     [](World& w) { w.b->setEnabled(false); w.send(hoverMove, 25, 5); },
     "a:9@25,5 k:8@25,5"},
    {"a removed screen hears no more",
     [](World& w) { w.surface.removeScreen(w.A); w.send(hoverMove, 55, 50); },
     "B:7@5,50 B:8@5,50"},
};
// clang-format on

TEST(Gestures, ReachTheirReceiversAndLeaveNoChainBehind) {
    for (const Case& gesture : gestures) {
        SCOPED_TRACE(gesture.name);
        // A new World for each case, so none inherits the changes of another.
        World w;
        gesture.play(w);
        // Takes the journal out and leaves it empty for the tap below.
        EXPECT_EQ(std::exchange(w.journal, {}), gesture.expected);
        // Holds also for cases that send no up, such as those that cancel.
        EXPECT_FALSE(w.surface.hasTouchedScreen());

        // Undoes what the case may have set, so that only a forgotten target could lead the tap
        // astray. At 25,5 it must reach b, at 5,5 in its coordinates.
        w.refusing.clear();
        w.k->setTouchDispatchMode(TouchDispatchMode::ChildrenFirst);
        w.send(down, 25, 5);
        EXPECT_EQ(w.surface.getTouchTarget(), w.b.get());
        w.send(up, 25, 5);
        EXPECT_EQ(w.journal, "b:0@5,5 b:4@5,5");
    }
}

TEST(Hover, EntersAndLeavesInOrder) {
    for (const Case& hover : hovers) {
        SCOPED_TRACE(hover.name);
        World w;
        // Each case starts with the pointer on a. A move to 25,5 then enters b at 5,5 before a
        // hears its exit, which reads 25,5 because a lies at the origin.
        w.send(hoverMove, 5, 5);
        EXPECT_TRUE(w.a->isHovered() && w.a->getStates().at(1).flag);
        w.journal.clear();
        hover.play(w);
        EXPECT_EQ(w.journal, hover.expected);
    }
}

TEST(Hover, AContainerThatInterceptsEndsItsChildsHoverOnce) {
    struct Interceptor : Probe<> {
        using Probe::Probe;
        // Switched by the test, so that the container can begin to intercept when its child is
        // already hovered.
        bool onInterceptHoverEvent(const TouchEvent& /*event*/) override { return intercepts; }
        bool intercepts = false;
    };
    World w;
    const auto container = addChild<Interceptor>(*w.A, {0, 50}, {40, 40});
    w.watch(*container, "i");
    // Moves a out of k. It now lies at 0,50 in the window, so the hover at 5,55 falls on it.
    container->addWidget(w.a);
    w.send(hoverMove, 5, 55);
    w.journal.clear();
    container->intercepts = true;
    // The first intercepted move ends a's hover, at 6,6 in its coordinates. The second finds
    // nothing left to end and goes to the container alone.
    w.send(hoverMove, 6, 56);
    w.send(hoverMove, 7, 57);
    EXPECT_EQ(w.journal, "a:9@6,6 i:8@6,6 i:8@7,7");
}

} // namespace
} // namespace Mirath::UIEngine
