#pragma once

// Lets a test read what the process writes to the platform's log. While a capture lives it keeps every
// record, whatever the filter of standard error says; captures may overlap and be read from any thread.

#include "platform/include/platform_export.h"

#include <mutex>
#include <string>
#include <vector>

namespace platform {

struct LogRecord {
    int priority = 0;
    std::string tag;
    std::string text;

    bool operator==(const LogRecord&) const = default;
};

class ZEL_PLATFORM_EXPORT LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    [[nodiscard]] std::vector<LogRecord> records() const;
    // How many records have this in their text.
    [[nodiscard]] int countWith(const std::string& part) const;

    void add(const LogRecord& record);

private:
    mutable std::mutex mutex;
    std::vector<LogRecord> kept;
};

} // namespace platform
