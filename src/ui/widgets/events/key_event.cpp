/*
 * Fills, resets and compares key events. Both constructors go through `setKeyEvent`, which leaves
 * the down time, repeat count and modifiers alone.
 */
#include "ui/widgets/events/key_event.h"

namespace Mirath::MessageController {

KeyEvent::KeyEvent(uint32_t code, uint32_t action, const DateTime& at, const std::string& text,
                   uint32_t flag) {
    setKeyEvent(code, action, at, text, flag);
}

KeyEvent::KeyEvent(uint32_t code, uint32_t action, const std::string& text, uint32_t flag) {
    setKeyEvent(code, action, text, flag);
}

void KeyEvent::setKeyEvent(uint32_t code, uint32_t action, const DateTime& at, const std::string& text,
                           uint32_t flag) {
    keyCode = code;
    keyAction = action;
    eventTime = at;
    character = text;
    keyFlag = flag;
}

void KeyEvent::setKeyEvent(uint32_t code, uint32_t action, const std::string& text, uint32_t flag) {
    setKeyEvent(code, action, DateTime::now(), text, flag);
}

// The time stamp of the base class stays as well.
void KeyEvent::reset() {
    eventTime = DateTime::now();
    downTime = DateTime::now();
    keyCode = keyFlag = repeatCount = 0;
    keyAction = noAction;
    modifiers = {};
}

bool KeyEvent::operator==(const KeyEvent& other) const {
    // A copy of the other's modifiers gets this event's caps lock, so the default comparison finds
    // that field equal: on here and off there still matches.
    KeyModifiers compared = other.modifiers;
    compared.capsLock = modifiers.capsLock;
    return downTime == other.downTime && eventTime == other.eventTime && keyCode == other.keyCode &&
           keyAction == other.keyAction && repeatCount == other.repeatCount && modifiers == compared;
}

} // namespace Mirath::MessageController
