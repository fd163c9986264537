/*
 * Writes one error line to the platform's log, putting an empty text for null, which "%s" cannot
 * take.
 */
#include "api/base/log_failure.h"

#include "core/logging/log_always.h"

namespace Qenx {

void logFailure(const char* where, const char* text) noexcept {
    Mirath::Logging::logAlways(Mirath::Logging::Priority::Error, "Core", "%s: %s", where,
                               text != nullptr ? text : "");
}

} // namespace Qenx
