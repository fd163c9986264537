#pragma once

// Tells of what had to be left out: one drawable, layer or request that fails must not keep the others from
// their turn. Each cause is logged once, not once a frame. Owned by whoever runs the steps; one thread at a
// time.

#include "core/logging/told_once.h"
#include "core/system/run_or_report.h"

#include <string>

namespace Mirath::Logging {

class FailureLog {
public:
    // Runs one step of the frame; a failure is logged and the frame goes on. False when the step failed.
    template <typename Step>
    bool guard(const char* what, Step step) {
        return System::runOrReport(step, "unknown failure", [&](const char* cause) { report(what, cause); });
    }

private:
    void report(const char* what, const std::string& cause);

    ToldOnce told;
};

} // namespace Mirath::Logging
