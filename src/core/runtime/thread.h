#pragma once

// A thread of the engine, running from construction until its Runnable returns. One owner creates it, joins
// it and only then destroys it; the Runnable outlives it.

#include "core/runtime/runnable.h"
#include "core/runtime/thread_key.h"
#include "core/system/duration.h"
#include "core/system/non_copyable.h"

#include <cstdint>
#include <memory>
#include <pthread.h>

namespace Mirath::Runtime {

class Thread : private System::NonCopyable {
public:
    explicit Thread(Runnable* runnable);
    virtual ~Thread() = default;

    // Waits for the thread's end; returns the platform's result, 0 on success.
    int join();

    pthread_t* getHandle() const { return handle.get(); }
    // What setAffinity and getAffinity take.
    unsigned getKernelThreadId() const { return kernelThreadId; }

    // The platform handle of the calling thread.
    static std::uint64_t getCurrentThreadId();
    static ThreadKey getCurrentThreadKey() { return static_cast<ThreadKey>(getCurrentThreadId()); }

    static void sleep(const System::Duration& duration);

    // Bit n of a mask is processor n. `threadId` points at a kernel thread id, null is the calling thread.
    static int setAffinity(const unsigned& mask, const unsigned* threadId); // 0, or -1 on failure
    static unsigned getAffinity(const unsigned* threadId);                  // 0xFFFFFFFF on failure

private:
    struct Start;
    static void* enter(void* start);

    std::unique_ptr<pthread_t> handle;
    Runnable* runnable;
    unsigned kernelThreadId = 0;
};

} // namespace Mirath::Runtime
