#pragma once

// Tells of what a frame had to leave out: a drawable, a texture or a camera that can't be drawn must not keep
// the rest of the surface from being drawn. Each cause is logged once, not once a frame. Part of the
// renderer.

#include "core/logging/told_once.h"
#include "core/system/run_or_report.h"

#include <string>

namespace Mirath::GraphicsEngine {

class FailureLog {
public:
    // Runs one step of the frame; a failure is logged and the frame goes on. False when the step failed.
    template <typename Step>
    bool guard(const char* what, Step step) {
        return System::runOrReport(step, "unknown failure", [&](const char* cause) { report(what, cause); });
    }

private:
    void report(const char* what, const std::string& cause);

    Logging::ToldOnce told;
};

} // namespace Mirath::GraphicsEngine
