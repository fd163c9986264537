#pragma once

// For the application's code in places that no exception may leave.

#include "core/logging/logging.h"
#include "core/system/run_or_report.h"

namespace Mirath::UIEngine {

template <typename Step>
void runLogged(const char* module, const char* place, Step step) {
    System::runOrReport(step, "undefined", [&](const char* text) {
        Logging::getModule(module).debug("Exception in %s: %s", place, text);
    });
}

} // namespace Mirath::UIEngine
