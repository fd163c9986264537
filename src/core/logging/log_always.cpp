/*
 * Formats a line into a buffer on the stack and writes it to the Android log, without passing
 * through modules, filters or appenders.
 */
#include "core/logging/log_always.h"

#include <android/log.h>

#include <cstdarg>
#include <cstdio>

namespace Mirath::Logging {
namespace {

constexpr size_t longestLine = 4000; // about what the log of a device keeps of one

android_LogPriority toAndroid(Priority priority) {
    switch (priority) {
    case Priority::Fatal:
    case Priority::Alert:
    case Priority::Critical:
        return ANDROID_LOG_FATAL;
    case Priority::Error:
        return ANDROID_LOG_ERROR;
    case Priority::Warning:
        return ANDROID_LOG_WARN;
    case Priority::Notice:
    case Priority::Information:
        return ANDROID_LOG_INFO;
    case Priority::Debug:
        return ANDROID_LOG_DEBUG;
    default:
        // Reached by NotSet and by numbers that have no name.
        return ANDROID_LOG_DEFAULT;
    }
}

} // namespace

void logAlways(Priority priority, const char* tag, const char* format, ...) noexcept {
    // The extra byte holds the terminating null: of 5000 characters the first 4000 are written.
    char text[longestLine + 1] = "";
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    __android_log_write(toAndroid(priority), tag, text);
}

} // namespace Mirath::Logging
