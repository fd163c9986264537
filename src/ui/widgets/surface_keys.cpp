/*
 * Leads a key to the screen that should have it and keeps track of which screen has the focus.
 * Power ends the current touch and goes no further. Any other key goes to the focused screen, or,
 * when there is none, to the visible and enabled screens from the front. A Tab that the focused
 * screen leaves goes on to the others. Handlers may change the list of screens or the focus while
 * a key is under way, so the code works on copies and looks again after each handler.
 */
#include "ui/widgets/surface.h"

#include "core/logging/logging.h"
#include "core/system/scope_exit.h"
#include "ui/base/exception.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace Mirath::UIEngine {

using MessageController::KeyCode;

namespace {

// Digits, letters, space, punctuation and the number pad. Java may send them without their character.
bool isTypingKey(uint32_t code) {
    // Both ends of a range belong to it: 18 is a typing key, 19 lies between two ranges and is
    // not.
    constexpr std::pair<uint32_t, uint32_t> ranges[] = {{7, 18},  {29, 56}, {62, 62},
                                                        {68, 77}, {81, 81}, {144, 163}};
    return std::ranges::any_of(
        ranges, [code](const auto& range) { return code >= range.first && code <= range.second; });
}

// What is typed may be a password, so the record does not tell it.
void logKeyEvent(Logging::Module& log, const KeyEvent& event) {
    if (!Logging::Logging::isDebugInfoEnabled())
        return;
    const bool hasCharacter = !event.getCharacter().empty();
    const uint32_t code = hasCharacter || isTypingKey(event.getKeyCode()) ? 0 : event.getKeyCode();
    log.debug() << "onKeyEvent, time - " << event.getEventTime().toString() << " , KeyCode - "
                << int32_t(code) << ", Char - " << (hasCharacter ? "*" : "") << ", RepeatCount - "
                << int32_t(event.getRepeatCount()) << ", NumLock: " << event.isNumLockOn()
                << ", CapsLock: " << event.isCapsLockOn() << ", ScrollLock: " << event.isScrollLockOn()
                << ", Ctrl: " << event.isLeftCtrlPressed() << ", Alt: " << event.isLeftAltPressed()
                << ", Shift: " << event.isLeftShiftPressed() << ", FN: " << event.isFunctionPressed()
                << ", Meta: " << event.isMetaPressed() << ", Sym: " << event.isSymPressed() << "."
                << Logging::endMessage;
}

} // namespace

bool Surface::onKeyEvent(const KeyEvent& event) {
    logKeyEvent(log, event);
    if (cancelTouchOnPowerKey(event))
        return true;
    if (const SmartPtr<Screen> screen = focusedScreen.lock())
        return dispatchKeyToFocusedScreen(screen, event);
    // The copy holds the screens while handlers change the list itself.
    return offerKeyFromFront(Screens(screens), event);
}

bool Surface::cancelTouchOnPowerKey(const KeyEvent& event) {
    if (event.getKeyCode() != KeyCode::Power)
        return false;
    cancelTouch();
    return true;
}

bool Surface::dispatchKeyToFocusedScreen(const SmartPtr<Screen>& screen, const KeyEvent& event) {
    if (screen->dispatchKeyEvent(event))
        return true;
    if (event.getKeyCode() != KeyCode::Tab)
        return false;
    // The default screen has no place in the list, so there is no point from which Tab could go
    // round.
    if (screen == defaultScreen)
        throw Exception("Focused screen is not in Surface");
    const auto entry = findScreen(screen.get());
    if (entry == screens.end()) // a handler has removed it
        return false;

    // Tab goes round: to the screens behind this one, then to those in front of it.
    Screens others(std::next(entry), screens.cend());
    // With A, B, C from back to front and B focused, this gives C, A. Read from its end, A is
    // asked first and then C.
    others.insert(others.end(), screens.cbegin(), entry);
    if (offerKeyFromFront(others, event))
        return true;
    // Nobody else took Tab, so the same screen gives up its focus and looks for it afresh.
    clearFocus();
    return screen->setFocus();
}

bool Surface::offerKeyFromFront(const Screens& receivers, const KeyEvent& event) {
    return std::any_of(receivers.rbegin(), receivers.rend(), [&](const SmartPtr<Screen>& screen) {
        // The list is asked again because the handler of an earlier receiver may have removed this
        // screen.
        return isListed(screen.get()) && screen->isVisible() && screen->isEnabled() &&
               screen->dispatchKeyEvent(event);
    });
}

bool Surface::setFocusedScreen(Widget* screen) {
    if (focusedScreen.lock()) {
        log.error("Focusing screen error. Focus was not cleared. Use clear focus first.");
        return false;
    }
    if (const auto entry = findScreen(screen); entry != screens.end())
        focusedScreen.set(*entry);
    else if (screen == defaultScreen.get())
        focusedScreen.set(defaultScreen);
    // A screen that is neither listed nor the default one has set nothing above, so the answer is
    // false.
    return focusedScreen.leadsTo(screen);
}

void Surface::clearFocus() {
    const SmartPtr<Screen> screen = focusedScreen.lock();
    if (!screen)
        return;
    if (!screen->isInFocus())
        return forgetFocusedScreen(screen.get());
    // The screen calls this again. A widget that has kept the focus by then would keep it every time.
    if (std::exchange(clearingFocus, true))
        return;
    // Lowers the flag also when a handler throws; otherwise no later call could clear the focus.
    const System::ScopeExit done([this] { clearingFocus = false; });
    screen->clearFocus();
}

// Does nothing for a screen other than the focused one, so a late call cannot drop its successor.
void Surface::forgetFocusedScreen(const Widget* screen) {
    if (focusedScreen.leadsTo(screen))
        focusedScreen.clear();
}

Widget* Surface::findFocus() const {
    const SmartPtr<Screen> screen = focusedScreen.lock();
    return screen ? screen->findFocusedDescendant() : nullptr;
}

} // namespace Mirath::UIEngine
