/*
 * Gives checked access to the pointers and buttons of a touch event. Axis and button numbers start
 * at 1 and pass through `toIndex`, pointer indexes start at 0 and pass through
 * `getPointerByIndex`, and both throw Exception when out of range.
 */
#include "ui/widgets/events/touch_event.h"

#include "ui/widgets/events/exception.h"

#include <string>

namespace Mirath::MessageController {

namespace {

constexpr std::size_t axisCount = 3;

// Axes and buttons are counted from 1.
std::size_t toIndex(int32_t number, std::size_t count, const char* operation, const char* argument) {
    // The test for less than 1 comes first, so a negative number is never converted to a huge
    // unsigned one. With a count of 3, the numbers 1 to 3 become 0 to 2.
    if (number < 1 || std::size_t(number) > count)
        throw Exception(std::string("TouchEvent::") + operation + ", incorect the argument " + argument +
                        " - " + std::to_string(number));
    return std::size_t(number) - 1;
}

} // namespace

const TouchEvent::Pointer& TouchEvent::getPointerByIndex(std::size_t index) const {
    if (index >= pointerList.size())
        throw Exception("TouchEvent::getPointerByIndex, aPointerIndex out of range, aPointerIndex - " +
                        std::to_string(index) + ", pointerList.size() - " +
                        std::to_string(pointerList.size()));
    return pointerList[index];
}

float TouchEvent::getPosition(int32_t axis, std::size_t index) const {
    // Checked before the pointer, so a call with both arguments wrong reports the axis.
    const std::size_t component = toIndex(axis, axisCount, "getPosition", "aAxis");
    const Pointer& pointer = getPointerByIndex(index);
    return std::array{pointer.x, pointer.y, pointer.z}[component];
}

float TouchEvent::getRawPosition(int32_t axis, std::size_t index) const {
    const std::size_t component = toIndex(axis, axisCount, "getRawPosition", "aAxis");
    const Pointer& pointer = getPointerByIndex(index);
    return std::array{pointer.rawX, pointer.rawY, pointer.rawZ}[component];
}

TouchEvent TouchEvent::withAction(uint32_t action) const {
    // Throws for an event without pointers, which also makes `front()` below valid.
    Pointer first = getPointerByIndex(0);
    first.action = action;
    TouchEvent copy = *this;
    copy.pointerList.front() = first;
    // The other pointers, the buttons and the times are as in the original.
    return copy;
}

bool TouchEvent::getButtonState(int32_t button) const {
    return buttonStates[toIndex(button, buttonStates.size(), "getButtonState", "aButton")];
}

void TouchEvent::setButtonState(int32_t button, bool state) {
    buttonStates[toIndex(button, buttonStates.size(), "setButtonState", "aButton")] = state;
}

} // namespace Mirath::MessageController
