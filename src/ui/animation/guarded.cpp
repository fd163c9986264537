#include "ui/animation/guarded.h"

namespace Mirath::UIEngine::Animations {

GraphicsEngine::FailureLog& getFailureLog() {
    thread_local GraphicsEngine::FailureLog log;
    return log;
}

} // namespace Mirath::UIEngine::Animations
