#pragma once

// The process-wide registry of what the runtime takes from the platform: timers, invokers and tasks.
// Its registries are its bases: RuntimeManager::getInstance().Manager<TimerFactory>::get(threadKey).

#include "core/runtime/manager.h"
#include "core/runtime/task_manager.h"
#include "core/system/lifetime_policy_at_exit.h"
#include "core/system/non_copyable.h"

namespace Mirath::Runtime {

class InvokerFactory;
class TimerFactory;
class TimerGroup;

class RuntimeManager : public Manager<TimerFactory>,
                       public Manager<TimerGroup>,
                       public Manager<InvokerFactory>,
                       public Manager<TaskManager>,
                       private System::NonCopyable {
public:
    // Created on first use, and again after destroy().
    static RuntimeManager& getInstance();
    // Destroys the instance and every registration in it; without one it throws.
    static void destroy();

private:
    friend class System::LifetimePolicyAtExit<RuntimeManager>;
    RuntimeManager() = default;
};

} // namespace Mirath::Runtime
