/*
 * Keeps one failure log per thread, made on first use.
 */
#include "ui/animation/guarded.h"

namespace Mirath::UIEngine::Animations {

Logging::FailureLog& getFailureLog() {
    thread_local Logging::FailureLog log;
    return log;
}

} // namespace Mirath::UIEngine::Animations
