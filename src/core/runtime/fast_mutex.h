#pragma once

// A plain lock without heap storage. Not recursive: its holder must not acquire it again.

#include "core/runtime/lock_guard.h"
#include "core/system/non_copyable.h"

#include <pthread.h>

namespace Mirath::Runtime {

class FastMutex : private System::NonCopyable {
public:
    FastMutex();
    virtual ~FastMutex();

    void acquire();
    void release();

private:
    pthread_mutex_t platformMutex;
};

} // namespace Mirath::Runtime
