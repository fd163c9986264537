/*
 * Translates key events between the engine's class and the plain record that Java sees. Actions
 * differ by one, and flags are an index on one side and a bit on the other. Times go through as
 * they are; only the two time functions move them between Java's epoch and that of DateTime.
 */
#include "api/ui/key_event.h"

#include "ui/widgets/events/key_event.h"

#include <algorithm>
#include <array>

namespace Qenx {

using Mirath::System::DateTime;

namespace {

// In milliseconds. As microseconds it is 9e18, below the 9.22e18 that 64 signed bits can hold,
// which leaves room for adding the epoch.
constexpr std::int64_t longestJavaTime = 9'000'000'000'000'000;

// The engine's value of each index: the platform's flags, in the order of their names.
constexpr std::array<std::uint32_t, 12> engineFlags{0,   0x20, 0x100, 0x10,  0x400, 0x8,
                                                    0x4, 0x80, 0x2,   0x200, 0x40,  0x1};

std::uint32_t toNativeFlag(int index) {
    // As unsigned, -1 is a huge number, so one comparison covers both ends. Index 3 gives 0x10; 12
    // or -1 gives 0.
    return unsigned(index) < engineFlags.size() ? engineFlags[unsigned(index)] : 0;
}

int toFlagIndex(std::uint32_t flag) {
    // Matches whole values: 0x10 gives 3, but two bits together, as in 0x30, are not in the table
    // and give 0.
    const auto found = std::find(engineFlags.begin(), engineFlags.end(), flag);
    return found != engineFlags.end() ? int(found - engineFlags.begin()) : 0;
}

} // namespace

KeyTime toKeyTime(std::int64_t javaTime) {
    return DateTime::getUnixEpoch() +
           KeyTime::fromMilliseconds(std::clamp(javaTime, -longestJavaTime, longestJavaTime));
}

std::int64_t toJavaTime(KeyTime time) {
    return time.toMilliseconds() - DateTime::getUnixEpoch().toMilliseconds();
}

void KeyEvent::setKeyEvent(int code, int newAction, KeyTime time, const std::string& text, int newFlag) {
    character = text;
    keyCode = code;
    action = newAction;
    eventTime = time;
    flag = newFlag;
}

void fromNative(const Mirath::MessageController::KeyEvent& event, KeyEvent& record) {
    // The engine's 4 becomes 3, which is noAction in the record. Its 0 becomes -1, and the
    // unsigned addition in toNative wraps that back to 0.
    record.setKeyEvent(int(event.getKeyCode()), int(event.getKeyAction() - 1),
                       event.getEventTime().toDuration(), event.getCharacter(),
                       toFlagIndex(event.getKeyFlag()));
    record.setDownTime(event.getDownTime().toDuration());
#define QENX_READ(bit, Name, field) record.set##Name(event.is##Name());
    // Expands to one setter call for each carried modifier. System and Printable are not in that
    // list, so the record keeps its own.
    QENX_CARRIED_KEY_MODIFIERS(QENX_READ)
#undef QENX_READ
}

void toNative(const KeyEvent& record, Mirath::MessageController::KeyEvent& event) {
    event.setKeyEvent(std::uint32_t(record.getKeyCode()), std::uint32_t(record.getKeyAction()) + 1,
                      record.getCharacter(), toNativeFlag(record.getKeyFlag()));
    event.setEventTime(DateTime(record.getEventTime()));
    event.setDownTime(DateTime(record.getDownTime()));
    // Gathered here first, since the engine takes the modifiers as one struct.
    Mirath::MessageController::KeyModifiers modifiers;
#define QENX_WRITE(bit, Name, field) modifiers.field = record.is##Name();
    QENX_CARRIED_KEY_MODIFIERS(QENX_WRITE)
#undef QENX_WRITE
    event.setModifiers(modifiers);
}

} // namespace Qenx
