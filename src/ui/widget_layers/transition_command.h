#pragma once

// Something to do to one page transition. It is made on the UI thread; its task runs on the thread that
// draws.

#include "core/runtime/runnable.h"
#include "core/system/non_copyable.h"
#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

class TransitionCommand : private System::NonCopyable {
public:
    explicit TransitionCommand(const Transition* target) : target(target) {}
    virtual ~TransitionCommand() = default;

    // Holds the transition from now on. False, with nothing changed, for any other than the target.
    bool bind(const SmartPtr<Transition>& transition) {
        if (transition.get() != target)
            return false;
        boundTransition = transition;
        return true;
    }

    // The command owns it.
    [[nodiscard]] virtual Runtime::Runnable* createTask() = 0;

protected:
    SmartPtr<Transition> boundTransition;

private:
    const Transition* const target;
};

} // namespace Mirath::UIEngine
