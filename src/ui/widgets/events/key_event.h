/*
 * Describes a key press or release for those who handle input. An event is filled by a constructor
 * or `setKeyEvent`, while the down time, repeat count and modifiers have setters of their own and
 * must be set separately. Receivers tell it from other events by comparing the address from
 * `getEventType` with the one from `getStaticEventType`.
 */
#pragma once

// One action of one key. A plain value of the UI thread, which carries the platform's codes as they are.

#include "ui/widgets/events/event.h"

#include <cstdint>
#include <string>

namespace Mirath::MessageController {

// The platform's codes of the keys that the engine itself answers.
struct KeyCode {
    // An unscoped enum, so its values compare directly with the `uint32_t` from `getKeyCode`.
    enum Code : uint32_t { Up = 19, Down = 20, Left = 21, Right = 22, Power = 26, Tab = 61 };
};

// All off by default. Left and right keys are kept apart, so a check for either Ctrl key has to
// ask for both.
struct KeyModifiers {
    bool leftCtrl = false;
    bool rightCtrl = false;
    bool leftShift = false;
    bool rightShift = false;
    bool leftAlt = false;
    bool rightAlt = false;
    bool function = false;
    bool meta = false;
    bool sym = false;
    bool numLock = false;
    bool capsLock = false;
    bool scrollLock = false;
    bool system = false;
    bool printable = false;

    // Counts every field, caps lock included; `KeyEvent` evens that one out before it compares.
    bool operator==(const KeyModifiers&) const = default;
};

class KeyEvent : public Event {
public:
    KeyEvent() = default;
    KeyEvent(uint32_t code, uint32_t action, const DateTime& at, const std::string& text, uint32_t flag);
    // Takes the current time as the event time.
    KeyEvent(uint32_t code, uint32_t action, const std::string& text, uint32_t flag);

    // Gives the type of the actual object, even through a reference to `Event`; the static form
    // below needs no object.
    [[nodiscard]] const EventType* getEventType() const override { return &type; }
    [[nodiscard]] static const EventType* getStaticEventType() { return &type; }

    // Replaces the text too, so an event that is used again does not keep its old character.
    void setKeyEvent(uint32_t code, uint32_t action, const DateTime& at, const std::string& text,
                     uint32_t flag);
    void setKeyEvent(uint32_t code, uint32_t action, const std::string& text, uint32_t flag);
    // The character stays.
    void reset();

    [[nodiscard]] uint32_t getKeyCode() const { return keyCode; }
    [[nodiscard]] uint32_t getKeyAction() const { return keyAction; }
    [[nodiscard]] uint32_t getKeyFlag() const { return keyFlag; }
    // What the key has typed, in UTF-8.
    [[nodiscard]] const std::string& getCharacter() const { return character; }
    [[nodiscard]] uint32_t getRepeatCount() const { return repeatCount; }
    // Stored as given; `setKeyEvent` does not touch it, but `reset` sets it to 0.
    void setRepeatCount(uint32_t count) { repeatCount = count; }
    [[nodiscard]] DateTime getEventTime() const { return eventTime; }
    void setEventTime(const DateTime& at) { eventTime = at; }
    [[nodiscard]] DateTime getDownTime() const { return downTime; }
    void setDownTime(const DateTime& at) { downTime = at; }

    // Replaces the whole set, so a field left at its default turns that modifier off.
    void setModifiers(const KeyModifiers& newModifiers) { modifiers = newModifiers; }
    [[nodiscard]] bool isLeftCtrlPressed() const { return modifiers.leftCtrl; }
    [[nodiscard]] bool isRightCtrlPressed() const { return modifiers.rightCtrl; }
    [[nodiscard]] bool isLeftShiftPressed() const { return modifiers.leftShift; }
    [[nodiscard]] bool isRightShiftPressed() const { return modifiers.rightShift; }
    [[nodiscard]] bool isLeftAltPressed() const { return modifiers.leftAlt; }
    [[nodiscard]] bool isRightAltPressed() const { return modifiers.rightAlt; }
    [[nodiscard]] bool isFunctionPressed() const { return modifiers.function; }
    [[nodiscard]] bool isMetaPressed() const { return modifiers.meta; }
    [[nodiscard]] bool isSymPressed() const { return modifiers.sym; }
    [[nodiscard]] bool isNumLockOn() const { return modifiers.numLock; }
    [[nodiscard]] bool isCapsLockOn() const { return modifiers.capsLock; }
    [[nodiscard]] bool isScrollLockOn() const { return modifiers.scrollLock; }
    [[nodiscard]] bool isSystem() const { return modifiers.system; }
    [[nodiscard]] bool isPrintable() const { return modifiers.printable; }

    // Caps lock, the character, the flag and the time stamp do not count.
    [[nodiscard]] bool operator==(const KeyEvent& other) const;

private:
    // The action of an event that is new or has been reset.
    static constexpr uint32_t noAction = 4;
    // Hides the one in `Event`, so key events have an address of their own. Being inline, it is a
    // single object for the whole program.
    static inline EventType type;

    uint32_t keyAction = noAction;
    uint32_t keyFlag = 0;
    uint32_t keyCode = 0;
    std::string character;
    uint32_t repeatCount = 0;
    // The base class is built first, so its time stamp is ready here and a default event starts
    // with three equal times.
    DateTime downTime = getTime();
    DateTime eventTime = getTime();
    KeyModifiers modifiers;
};

} // namespace Mirath::MessageController
