#pragma once

// A key event as Java builds and reads it. A plain value: a proxy owns one, or borrows the one on the stack
// of a dispatch. One thread at a time.

#include "core/system/date_time.h"

#include <cstdint>
#include <string>

namespace Mirath::MessageController {
class KeyEvent;
}

// Bit, name, and the engine's field. The last two bits do not reach the engine.
#define QENX_CARRIED_KEY_MODIFIERS(X)                                                                        \
    X(1, LeftCtrlPressed, leftCtrl)                                                                          \
    X(2, RightCtrlPressed, rightCtrl)                                                                        \
    X(4, LeftShiftPressed, leftShift)                                                                        \
    X(8, RightShiftPressed, rightShift)                                                                      \
    X(16, LeftAltPressed, leftAlt)                                                                           \
    X(32, RightAltPressed, rightAlt)                                                                         \
    X(64, FunctionPressed, function)                                                                         \
    X(128, MetaPressed, meta)                                                                                \
    X(256, SymPressed, sym)                                                                                  \
    X(512, NumLockOn, numLock)                                                                               \
    X(1024, CapsLockOn, capsLock)                                                                            \
    X(2048, ScrollLockOn, scrollLock)
#define QENX_KEY_MODIFIERS(X)                                                                                \
    QENX_CARRIED_KEY_MODIFIERS(X)                                                                            \
    X(4096, System, system)                                                                                  \
    X(8192, Printable, printable)

namespace Qenx {

// Microseconds on the scale of DateTime.
using KeyTime = Mirath::System::Duration;

// Java's are milliseconds since 1970. Those beyond 9e15 either way are limited to that.
[[nodiscard]] KeyTime toKeyTime(std::int64_t javaTime);
[[nodiscard]] std::int64_t toJavaTime(KeyTime time);

class KeyEvent {
public:
    KeyEvent() = default;
    KeyEvent(int keyCode, int action, int flag = 0) : keyCode(keyCode), action(action), flag(flag) {}
    KeyEvent(int code, int newAction, KeyTime time, const std::string& text, int newFlag = 0) {
        setKeyEvent(code, newAction, time, text, newFlag);
    }

    // The repeat count, the modifiers and the down time stay.
    void setKeyEvent(int code, int newAction, KeyTime time, const std::string& text, int newFlag = 0);
    void resetKeyEvent() { *this = {}; }

    [[nodiscard]] int getKeyCode() const { return keyCode; }
    [[nodiscard]] int getKeyAction() const { return action; }
    [[nodiscard]] int getKeyFlag() const { return flag; }
    [[nodiscard]] const std::string& getCharacter() const { return character; }
    void setRepeatCount(int count) { repeatCount = count; }
    [[nodiscard]] int getRepeatCount() const { return repeatCount; }
    void setEventTime(KeyTime time) { eventTime = time; }
    [[nodiscard]] KeyTime getEventTime() const { return eventTime; }
    void setDownTime(KeyTime time) { downTime = time; }
    [[nodiscard]] KeyTime getDownTime() const { return downTime; }

#define QENX_ACCESSORS(bit, Name, field)                                                                     \
    [[nodiscard]] bool is##Name() const {                                                                    \
        return (modifiers & bit##u) != 0;                                                                    \
    }                                                                                                        \
    void set##Name(bool on) {                                                                                \
        modifiers = on ? modifiers | bit##u : modifiers & ~bit##u;                                           \
    }
    QENX_KEY_MODIFIERS(QENX_ACCESSORS)
#undef QENX_ACCESSORS

private:
    static constexpr int noAction = 3;

    int keyCode = 0;
    int repeatCount = 0;
    std::string character; // UTF-8
    KeyTime downTime = Mirath::System::DateTime::now().toDuration();
    KeyTime eventTime = Mirath::System::DateTime::now().toDuration();
    int action = noAction; // the engine's less one
    int flag = 0;          // an index, where the engine has a bit
    std::uint32_t modifiers = 0;
};

// The targets are new ones. The repeat count does not cross.
void fromNative(const Mirath::MessageController::KeyEvent& event, KeyEvent& record);
void toNative(const KeyEvent& record, Mirath::MessageController::KeyEvent& event);

} // namespace Qenx
