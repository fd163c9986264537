/*
 * Dates each log event and notes its thread, the calling one unless an id is given.
 */
#include "core/logging/event.h"

#include "core/runtime/thread.h"
#include "core/system/date_time.h"

namespace Mirath::Logging {

Timestamp Timestamp::now() {
    const System::Duration sinceEpoch =
        System::DateTime::now().toDuration() - System::DateTime::getUnixEpoch();
    // 1234567 ms since the epoch become 1234 seconds and 567 milliseconds.
    return Timestamp(sinceEpoch.toSeconds(), sinceEpoch.toMilliseconds() % 1000);
}

Event::Event(const std::string& module, const std::string& message, Priority priority)
    : Event(module, message, priority, std::to_string(Runtime::Thread::getCurrentThreadKey())) {}

// The timestamp comes from its member initializer, so it marks construction, not output.
Event::Event(const std::string& module, const std::string& message, Priority priority,
             const std::string& threadId)
    : module(module), message(message), priority(priority), threadId(threadId) {}

} // namespace Mirath::Logging
