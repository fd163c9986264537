#include "core/logging/appender_android.h"

#include <android/log.h>

namespace Mirath::Logging {
namespace {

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
        return ANDROID_LOG_DEFAULT;
    }
}

} // namespace

void AppenderAndroid::write(const Event& event, const std::string& text) {
    __android_log_write(toAndroid(event.getPriority()), event.getModule().c_str(), text.c_str());
}

const std::string& AppenderAndroid::getName() const {
    static const std::string& name = *new std::string("Android");
    return name;
}

} // namespace Mirath::Logging
