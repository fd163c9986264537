#pragma once

// A touch or hover event on its way through the handle of a widget. It lies on the stack of one dispatch, on
// the UI thread, and never reaches Java.

#include "ui/widgets/events/touch_event.h"

#include <array>
#include <memory>
#include <vector>

namespace Qenx {

struct TouchEvent {
    using Pointers = std::vector<Mirath::MessageController::TouchEvent::Pointer>;

    std::array<bool, 5> buttonStates{}; // of the buttons 1 to 5
    Mirath::System::Duration eventTime = Mirath::System::DateTime::now().toDuration();
    Mirath::System::Duration baseTime = eventTime;
    std::unique_ptr<Pointers> pointers;
};

void fromNative(const Mirath::MessageController::TouchEvent& event, TouchEvent& record);
// A record without a list of pointers leaves the event's as it is.
void toNative(const TouchEvent& record, Mirath::MessageController::TouchEvent& event);

} // namespace Qenx
