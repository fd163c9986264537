/*
 * Logs a failure once per full text, so the same cause under another `what` is told again.
 */
#include "core/logging/failure_log.h"

#include "core/logging/log_always.h"

namespace Mirath::Logging {

void FailureLog::report(const char* what, const std::string& cause) {
    const std::string text = std::string(what) + " is left out: " + cause;
    if (told.isNew(text))
        logAlways(Priority::Error, "Core", "%s", text.c_str());
}

} // namespace Mirath::Logging
