#pragma once

// For what has to be told whether debug information is switched on or off, failures above all: modules are
// silent while it is off. Writes one line straight to the platform's log. Any thread, until the process ends.

#include "core/logging/priority.h"

namespace Mirath::Logging {

// After a printf format. The log files the line under the tag.
[[gnu::format(printf, 3, 4)]] void logAlways(Priority priority, const char* tag, const char* format,
                                             ...) noexcept;

} // namespace Mirath::Logging
