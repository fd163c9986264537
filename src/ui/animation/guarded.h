#pragma once

// Timing functions, interpolators and listeners are the application's code. What they throw ends one
// animation at most, never the frame.

#include "core/logging/failure_log.h"

namespace Mirath::UIEngine::Animations {

// The calling thread's own.
[[nodiscard]] Logging::FailureLog& getFailureLog();

// Runs the step and logs what it throws. False when it threw.
template <typename Step>
bool guarded(const char* what, Step step) {
    return getFailureLog().guard(what, step);
}

} // namespace Mirath::UIEngine::Animations
