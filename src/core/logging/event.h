#pragma once

// One log record on its way from a module through filters and layouts to the appenders.

#include "core/logging/priority.h"
#include "core/logging/timestamp.h"

#include <string>

namespace Mirath::Logging {

class Event {
public:
    Event() = default;
    // From the calling thread.
    Event(const std::string& module, const std::string& message, Priority priority);
    Event(const std::string& module, const std::string& message, Priority priority,
          const std::string& threadId);
    virtual ~Event() = default;

    const std::string& getModule() const { return module; }
    void setModule(const std::string& name) { module = name; }
    const std::string& getMessage() const { return message; }
    void setMessage(const std::string& text) { message = text; }
    Priority getPriority() const { return priority; }
    void setPriority(Priority newPriority) { priority = newPriority; }
    const std::string& getThreadId() const { return threadId; }
    void setThreadId(const std::string& id) { threadId = id; }
    const Timestamp& getTimestamp() const { return timestamp; }
    void setTimestamp(const Timestamp& time) { timestamp = time; }

private:
    std::string module; // its full name
    std::string message;
    Priority priority = Priority::NotSet;
    std::string threadId;
    Timestamp timestamp = Timestamp::now();
};

} // namespace Mirath::Logging
