#pragma once

// For failures that nobody can be told of: in destructors, in deleters, on threads that never return to Java.
// They go to the platform's log, also while debug information is off. Any thread.

#include "core/system/run_or_report.h"

namespace Qenx {

void logFailure(const char* where, const char* text) noexcept;

// Runs the function; false when it threw, which is logged.
template <typename Function>
bool logFailureOf(const char* where, Function&& function) noexcept {
    return Mirath::System::runOrReport(function, "Unknown exception!",
                                       [where](const char* text) { logFailure(where, text); });
}

} // namespace Qenx
