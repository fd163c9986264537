#pragma once

// For the application's code in places that no exception may leave.

#include "core/logging/logging.h"

#include <exception>

namespace Mirath::UIEngine {

template <typename Step>
void runLogged(const char* module, const char* place, Step step) {
    const auto report = [&](const char* text) {
        Logging::getModule(module).debug("Exception in %s: %s", place, text);
    };
    try {
        step();
    } catch (const std::exception& failure) {
        report(failure.what());
    } catch (...) {
        report("undefined");
    }
}

} // namespace Mirath::UIEngine
