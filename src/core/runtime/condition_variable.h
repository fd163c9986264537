#pragma once

// A condition with its own recursive lock. The caller holds the lock, acquired once, around the waits and
// around the state changes that it signals. A wait may also end unsignalled: check the state in a loop.

#include "core/runtime/lock_guard.h"
#include "core/runtime/platform_mutex.h"
#include "core/system/duration.h"
#include "core/system/non_copyable.h"

namespace Mirath::Runtime {

class ConditionVariable : private System::NonCopyable {
public:
    ConditionVariable();
    virtual ~ConditionVariable() = default;

    void acquire();
    void release();

    // Duration::max() waits without limit, a negative timeout is already over. A timeout is an exception of
    // kind Timeout for `wait` and false for `tryWait`.
    void wait(const System::Duration& timeout);
    [[nodiscard]] bool tryWait(const System::Duration& timeout);

    void signal();
    void broadcast();

private:
    struct DestroyCondition {
        void operator()(pthread_cond_t* condition) const noexcept;
    };

    PlatformMutex mutex;
    std::unique_ptr<pthread_cond_t, DestroyCondition> condition;
};

} // namespace Mirath::Runtime
