/*
 * Copies touch events between the engine's class and the record, for toRecord and toEvent.
 */
#include "api/ui/touch_event.h"

namespace Qenx {

using Mirath::System::DateTime;

void fromNative(const Mirath::MessageController::TouchEvent& event, TouchEvent& record) {
    record.eventTime = event.getEventTime().toDuration();
    record.baseTime = event.getTime().toDuration();
    // A list of the record's own, so it does not depend on the event afterwards.
    record.pointers = std::make_unique<TouchEvent::Pointers>(event.getPointers());
    // The engine counts buttons from 1: slot 0 holds button 1, slot 4 button 5.
    for (std::size_t i = 0; i < record.buttonStates.size(); ++i)
        record.buttonStates[i] = event.getButtonState(int(i) + 1);
}

void toNative(const TouchEvent& record, Mirath::MessageController::TouchEvent& event) {
    event.setEventTime(DateTime(record.eventTime));
    event.setTime(DateTime(record.baseTime));
    if (record.pointers)
        event.setPointers(*record.pointers);
    for (std::size_t i = 0; i < record.buttonStates.size(); ++i)
        event.setButtonState(int(i) + 1, record.buttonStates[i]);
}

} // namespace Qenx
