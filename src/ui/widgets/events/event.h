#pragma once

// What all input events have: a time stamp and a kind. Events are plain values of the UI thread.

#include "core/system/date_time.h"

namespace Mirath::MessageController {

using System::DateTime;

// Each class of events owns one; only its address matters.
struct EventType {};

class Event {
public:
    Event() = default;
    explicit Event(const DateTime& time) : time(time) {}
    virtual ~Event() = default;

    [[nodiscard]] virtual const EventType* getEventType() const = 0;
    [[nodiscard]] static const EventType* getStaticEventType() { return &type; }

    [[nodiscard]] DateTime getTime() const { return time; }
    void setTime(const DateTime& newTime) { time = newTime; }

protected:
    Event(const Event&) = default;
    Event& operator=(const Event&) = default;

private:
    static inline EventType type;

    DateTime time = DateTime::now();
};

} // namespace Mirath::MessageController
