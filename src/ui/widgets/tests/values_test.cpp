/*
 * Checks the small value types on their own, without a surface: key and touch events, States and
 * the text form of Visibility. Most checks pin down edges, such as what equality ignores, what a
 * reset keeps, and which message a wrong argument gives.
 */
#include "testing/engine/refusal.h"
#include "ui/widgets/events/key_event.h"
#include "ui/widgets/events/touch_event.h"
#include "ui/widgets/states.h"
#include "ui/widgets/visibility.h"

#include <gtest/gtest.h>

#include <sstream>

namespace Mirath::UIEngine {
namespace {

using namespace MessageController;
using System::refusalOf;

TEST(Events, KeysAreEqualWhateverTheirCapsLockCharacterAndFlag) {
    KeyEvent a(29, 1, DateTime(int64_t(5)), "a", 8);
    KeyEvent b = a;
    // Character, flag and caps lock now differ, yet the events stay equal; num lock further down
    // does make them unequal.
    b.setKeyEvent(29, 1, a.getEventTime(), "A", 16);
    b.setModifiers({.capsLock = true});
    EXPECT_TRUE(a == b);
    b.setModifiers({.numLock = true});
    EXPECT_TRUE(a != b);

    // A reset clears the key code, flag and num lock, but the character stays and the action
    // becomes 4, not 0.
    b.reset();
    EXPECT_EQ(std::tuple(b.getKeyCode(), b.getKeyAction(), b.getKeyFlag(), b.isNumLockOn(), b.getCharacter()),
              std::tuple(0U, 4U, 0U, false, "A"));
    EXPECT_EQ(a.getDownTime(), a.getTime());
    EXPECT_EQ(a.getEventType(), KeyEvent::getStaticEventType());
    EXPECT_NE(a.getEventType(), TouchEvent().getEventType());
}

TEST(Events, TouchesCheckTheirArgumentsAndCopiesOwnTheirPointers) {
    TouchEvent event;
    event.setPointers({{.x = 1, .y = 2, .z = 3, .rawX = 4, .rawY = 5, .rawZ = 6}});
    // The coordinates are chosen to match the axis numbers: axis 2 reads y = 2 and raw y = 5.
    for (const int axis : {1, 2, 3}) {
        EXPECT_EQ(event.getPosition(axis), axis);
        EXPECT_EQ(event.getRawPosition(axis), axis + 3);
    }
    event.setButtonState(5, true);
    EXPECT_TRUE(event.getButtonState(5) && !event.getButtonState(4));

    EXPECT_EQ(refusalOf([&] { (void)event.getX(1); }), "TouchEvent::getPointerByIndex, aPointerIndex out of "
                                                       "range, aPointerIndex - 1, pointerList.size() - 1");
    // Both arguments are wrong here, and the message shows that the axis is checked before the
    // pointer index.
    EXPECT_EQ(refusalOf([&] { (void)event.getPosition(4, 99); }),
              "TouchEvent::getPosition, incorect the argument aAxis - 4");
    EXPECT_EQ(refusalOf([&] { (void)event.getRawPosition(-1); }),
              "TouchEvent::getRawPosition, incorect the argument aAxis - -1");
    EXPECT_EQ(refusalOf([&] { (void)event.getButtonState(0); }),
              "TouchEvent::getButtonState, incorect the argument aButton - 0");
    EXPECT_EQ(refusalOf([&] { event.setButtonState(6, true); }),
              "TouchEvent::setButtonState, incorect the argument aButton - 6");

    const TouchEvent copy = event.withAction(9);
    EXPECT_EQ(std::pair(event.getAction(), copy.getAction()), std::pair(0U, 9U));
    // The addresses are equal: the copy has its own action but refers to the same samples.
    EXPECT_EQ(&copy.getSamples(), &event.getSamples());
}

TEST(States, ChangeOnlyWithTheirContent) {
    States states;
    EXPECT_FALSE(states.setStates({}));
    EXPECT_TRUE(states.setStates({{2, true}, {6, false}}));
    // The same pairs in another order are no change. A changed value, another key or a missing
    // pair is, as the next three lines show.
    EXPECT_FALSE(states.setStates({{6, false}, {2, true}}));
    EXPECT_TRUE(states.setStates({{6, true}, {2, true}}));
    EXPECT_TRUE(states.setStates({{6, true}, {3, true}}));
    EXPECT_TRUE(states.setStates({{6, true}}));
}

TEST(Visibility, IsWrittenAndReadByName) {
    std::stringstream text;
    text << Visibility::Gone << ' ' << Visibility::Invisible << " gone";
    EXPECT_EQ(text.str(), "Gone Invisible gone");
    Visibility first{}, second{}, third = Visibility::Gone;
    EXPECT_TRUE(text >> first >> second);
    // Names are case-sensitive, so "gone" fails, and the failed read also overwrites the variable
    // with Visible.
    EXPECT_FALSE(text >> third);
    EXPECT_EQ(std::tuple(first, second, third),
              std::tuple(Visibility::Gone, Visibility::Invisible, Visibility::Visible));
    std::ostringstream unknown;
    // A value without a name puts the stream into a failed state.
    EXPECT_FALSE(unknown << Visibility(3));
}

} // namespace
} // namespace Mirath::UIEngine
