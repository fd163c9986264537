/*
 * Sends a log record to standard error if the filter passes it, then to every registered capture
 * whatever the filter said. Both C entry points end in the same internal write, the printf-style
 * one after turning its arguments into text. Captures join a shared list when constructed and
 * leave it when destroyed; the list's mutex is held while records are handed out, so none can
 * vanish while it receives one.
 */
#include "log_capture.h"
#include "log_filter.h"

#include <algorithm>
#include <android/log.h>
#include <cstdarg>
#include <cstdio>
#include <string>
#include <unistd.h>

namespace platform {

namespace {

// Never destroyed: objects with static storage log while the process ends.
struct Captures {
    // Taken before a capture's own mutex, as in write; the opposite order elsewhere could
    // deadlock.
    std::mutex mutex;
    std::vector<LogCapture*> list;
};

Captures& captures() {
    static auto* const instance = new Captures;
    return *instance;
}

void print(const LogRecord& record) {
    static constexpr char kLetters[] = "??VDIWEFS";
    // Clamping keeps the index within the nine letters: 3 prints D, -5 prints ? and 12 prints S.
    const int priority = std::clamp(record.priority, 0, static_cast<int>(ANDROID_LOG_SILENT));
    std::string line;
    line += kLetters[priority];
    line += '/' + record.tag + '(' + std::to_string(getpid()) + "): " + record.text + '\n';
    // One call, so that lines of several threads stay whole.
    std::fwrite(line.data(), 1, line.size(), stderr);
}

void write(const LogRecord& record) {
    // The variable is read once, at the first record; later changes to it have no effect.
    static const auto* const filter = new LogFilter(std::getenv("ANDROID_LOG_TAGS"));
    if (filter->passes(record.tag, record.priority)) {
        print(record);
    }
    Captures& all = captures();
    const std::lock_guard lock(all.mutex);
    for (LogCapture* capture : all.list) {
        capture->add(record);
    }
}

std::string formatted(const char* format, va_list arguments) {
    va_list measured;
    // Measuring uses up an argument list, so it gets a copy and the original is left for the
    // second pass.
    va_copy(measured, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, measured);
    va_end(measured);
    std::string text(static_cast<size_t>(std::max(length, 0)), '\0');
    // The extra byte is for the final zero, which lands on the string's own terminator.
    std::vsnprintf(text.data(), text.size() + 1, format, arguments);
    return text;
}

} // namespace

LogCapture::LogCapture() {
    Captures& all = captures();
    const std::lock_guard lock(all.mutex);
    all.list.push_back(this);
}

LogCapture::~LogCapture() {
    Captures& all = captures();
    const std::lock_guard lock(all.mutex);
    std::erase(all.list, this);
}

std::vector<LogRecord> LogCapture::records() const {
    const std::lock_guard lock(mutex);
    return kept;
}

int LogCapture::countWith(const std::string& part) const {
    const std::lock_guard lock(mutex);
    return static_cast<int>(std::ranges::count_if(
        kept, [&](const LogRecord& record) { return record.text.find(part) != std::string::npos; }));
}

void LogCapture::add(const LogRecord& record) {
    const std::lock_guard lock(mutex);
    kept.push_back(record);
}

} // namespace platform

int __android_log_write(int prio, const char* tag, const char* text) {
    platform::write({prio, tag ? tag : "", text ? text : ""});
    return 1;
}

int __android_log_print(int prio, const char* tag, const char* fmt, ...) {
    va_list arguments;
    va_start(arguments, fmt);
    const std::string text = platform::formatted(fmt, arguments);
    va_end(arguments);
    return __android_log_write(prio, tag, text.c_str());
}
