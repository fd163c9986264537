#pragma once

// The engine's recursive lock: its thread may acquire it again and releases it as many times.

#include "core/runtime/lock_guard.h"
#include "core/runtime/platform_mutex.h"
#include "core/system/non_copyable.h"

namespace Mirath::Runtime {

class Mutex : private System::NonCopyable {
public:
    Mutex();
    virtual ~Mutex() = default;

    void acquire();
    void release();

private:
    PlatformMutex platformMutex;
};

} // namespace Mirath::Runtime
