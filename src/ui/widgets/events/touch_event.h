#pragma once

// One event of all the fingers, pens or mice on a surface. A plain value of the UI thread: a widget rewrites
// the coordinates of a copy for each receiver.

#include "core/system/smart_ptr.h"
#include "ui/widgets/events/event.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace Mirath::MessageController {

// The actions that steer the dispatch; all others are only carried.
struct TouchAction {
    enum Code : uint32_t { Up = 4, Cancel = 5, HoverEnter = 7, HoverExit = 9, LastOfHover = 11 };

    [[nodiscard]] static bool endsPointer(uint32_t action) { return action == Up || action == Cancel; }
    [[nodiscard]] static bool isHover(uint32_t action) {
        return action >= HoverEnter && action <= LastOfHover;
    }
};

class TouchEvent : public Event {
public:
    struct Pointer {
        uint32_t action = 0;
        uint32_t id = 0;
        float x = 0; // in the coordinates of the receiver
        float y = 0;
        float z = 0;
        float rawX = 0; // in those of the window
        float rawY = 0;
        float rawZ = 0;
        float pressure = 0;
        uint32_t pointerType = 0;

        bool operator==(const Pointer&) const = default;
    };

    // Where the pointers were at an earlier time.
    struct SampleSet {
        std::vector<Pointer> samples;
        DateTime time;
    };

    TouchEvent() = default;
    explicit TouchEvent(const DateTime& time) : Event(time) {}

    [[nodiscard]] const EventType* getEventType() const override { return &type; }
    [[nodiscard]] static const EventType* getStaticEventType() { return &type; }

    [[nodiscard]] std::size_t getPointerCount() const { return pointerList.size(); }
    [[nodiscard]] const std::vector<Pointer>& getPointers() const { return pointerList; }
    [[nodiscard]] std::vector<Pointer>& getPointers() { return pointerList; }
    void setPointers(const std::vector<Pointer>& pointers) { pointerList = pointers; }
    [[nodiscard]] DateTime getEventTime() const { return eventTime; }
    void setEventTime(const DateTime& at) { eventTime = at; }
    // Copies of an event share them.
    [[nodiscard]] const std::vector<SampleSet>& getSamples() const { return *samples; }
    [[nodiscard]] std::vector<SampleSet>& getSamples() { return *samples; }

    // These throw Exception for a pointer that the event does not have.
    [[nodiscard]] const Pointer& getPointerByIndex(std::size_t index) const;
    [[nodiscard]] uint32_t getAction(std::size_t index = 0) const { return getPointerByIndex(index).action; }
    [[nodiscard]] uint32_t getPointerId(std::size_t index = 0) const { return getPointerByIndex(index).id; }
    [[nodiscard]] float getX(std::size_t index = 0) const { return getPointerByIndex(index).x; }
    [[nodiscard]] float getY(std::size_t index = 0) const { return getPointerByIndex(index).y; }
    [[nodiscard]] float getZ(std::size_t index = 0) const { return getPointerByIndex(index).z; }
    [[nodiscard]] float getRawX(std::size_t index = 0) const { return getPointerByIndex(index).rawX; }
    [[nodiscard]] float getRawY(std::size_t index = 0) const { return getPointerByIndex(index).rawY; }
    [[nodiscard]] float getRawZ(std::size_t index = 0) const { return getPointerByIndex(index).rawZ; }
    [[nodiscard]] float getPressure(std::size_t index = 0) const { return getPointerByIndex(index).pressure; }
    [[nodiscard]] uint32_t getPointerType(std::size_t index = 0) const {
        return getPointerByIndex(index).pointerType;
    }
    // The axes are 1, 2 and 3.
    [[nodiscard]] float getPosition(int32_t axis, std::size_t index = 0) const;
    [[nodiscard]] float getRawPosition(int32_t axis, std::size_t index = 0) const;
    // A copy in which the first pointer, which speaks for the event, has another action.
    [[nodiscard]] TouchEvent withAction(uint32_t action) const;

    // The buttons are 1 to 5.
    [[nodiscard]] bool getButtonState(int32_t button) const;
    void setButtonState(int32_t button, bool state);

private:
    static inline EventType type;

    std::array<bool, 5> buttonStates{};
    std::vector<Pointer> pointerList;
    DateTime eventTime = getTime();
    System::SmartPtr<std::vector<SampleSet>> samples{new std::vector<SampleSet>};
};

// Whoever takes touch and hover events. True means that the event is consumed.
class ITouchable {
public:
    virtual bool dispatchTouchEvent(const TouchEvent& event) = 0;
    virtual bool dispatchGenericMotionEvent(const TouchEvent& event) = 0;
    virtual bool onTouchEvent(const TouchEvent& event) = 0;
    virtual bool dispatchHoverEvent(const TouchEvent& event) = 0;
    virtual bool onHoverEvent(const TouchEvent& event) = 0;

protected:
    ~ITouchable() = default;
};

} // namespace Mirath::MessageController
