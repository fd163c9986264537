/*
 * Starts a platform thread, enters it in the ThreadTree under its creator and runs its Runnable.
 * The constructor lends the new thread a Start on its own stack and returns only when that thread
 * has signalled it. After the Runnable, the thread detaches from the Java VM and leaves the tree.
 * The affinity calls translate between 32-bit masks and the kernel's processor sets.
 */
#include "core/runtime/thread.h"

#include "core/logging/log_always.h"
#include "core/runtime/condition_variable.h"
#include "core/runtime/exception.h"
#include "core/runtime/java_machine.h"
#include "core/runtime/thread_tree.h"
#include "core/system/run_or_report.h"

#include <array>
#include <chrono>
#include <exception>
#include <sched.h>
#include <thread>
#include <unistd.h>

namespace Mirath::Runtime {

using System::Duration;

namespace {

constexpr unsigned maskBits = 32;

// Room for more processors than any kernel counts: the query fails when the kernel's mask does not fit.
using ProcessorMask = std::array<cpu_set_t, 8>;

// The kernel's affinity calls take 0 for the calling thread.
pid_t toKernelThread(const unsigned* threadId) {
    return threadId != nullptr ? static_cast<pid_t>(*threadId) : 0;
}

void logUncaught(const char* text) {
    Logging::logAlways(Logging::Priority::Error, "libZel.Thread", "%s", text);
}

// Nothing may leave a thread: that would end the process.
void runGuarded(Runnable& runnable) {
    System::runOrReport([&] { runnable.run(); }, "A thread ended by an unknown exception", logUncaught);
}

void leaveTree(ThreadKey key) {
    try {
        ThreadTree::getInstance().detach(key);
    } catch (const Exception&) {
        // While the process exits the tree may be gone before its last threads.
    }
}

} // namespace

// What creator and new thread tell each other; on the creator's stack, gone once `started` is signalled.
struct Thread::Start {
    Thread& thread;
    ThreadKey creator;
    ConditionVariable changed{};
    bool started = false;
    std::exception_ptr error{};

    // The loop covers both a signal sent before the wait began and a wake-up without a signal.
    void wait() {
        LockGuard guard(changed);
        while (!started)
            changed.wait(Duration::max());
    }

    void signal() {
        LockGuard guard(changed);
        started = true;
        changed.signal();
    }
};

Thread::Thread(Runnable* runnable) : runnable(runnable) {
    Start start{*this, getCurrentThreadKey()};
    auto created = std::make_unique<pthread_t>();
    if (pthread_create(created.get(), nullptr, &enter, &start) != 0)
        throw Exception(Exception::OsError, "Can not create a thread");
    handle = std::move(created);
    // The new thread uses `start` on this stack, so the constructor must not go on before the
    // signal.
    start.wait();
    if (start.error != nullptr) {
        // A thread that failed to attach ends without running its Runnable. It is joined here
        // because a throwing constructor leaves no object on which anyone could call join().
        join();
        std::rethrow_exception(start.error);
    }
}

void* Thread::enter(void* argument) {
    Start& start = *static_cast<Start*>(argument);
    // Fetched now, as `start` can no longer be read once the creator has been signalled.
    Runnable& runnable = *start.thread.runnable;
    const ThreadKey key = getCurrentThreadKey();
    // Only the thread itself can ask for this id. It is stored before the signal, so the creator
    // finds it set after construction.
    start.thread.kernelThreadId = static_cast<unsigned>(gettid());
    bool attached = false;
    try {
        // Attached while the creator still waits: its key cannot have passed to another thread
        // yet, and the Runnable finds its ancestors from its first line.
        ThreadTree::getInstance().attachStarted(start.creator, key);
        attached = true;
    } catch (...) {
        // An exception cannot cross from one thread to the other by itself; the creator rethrows
        // this one.
        start.error = std::current_exception();
    }
    // From here on only locals may be used, because the creator may already have left its
    // constructor.
    start.signal();
    if (!attached)
        return nullptr;

    runGuarded(runnable);
    // A thread that ends while attached keeps the Java VM from ever exiting.
    JavaMachine::detachCurrentThread();
    leaveTree(key);
    return nullptr;
}

int Thread::join() {
    if (handle == nullptr)
        throw Exception(Exception::IllegalState, "Can not join, thread do not created");
    return pthread_join(*handle, nullptr);
}

std::uint64_t Thread::getCurrentThreadId() {
    return static_cast<std::uint64_t>(pthread_self());
}

void Thread::sleep(const Duration& duration) {
    std::this_thread::sleep_for(std::chrono::microseconds(duration.toMicroseconds()));
}

int Thread::setAffinity(const unsigned& mask, const unsigned* threadId) {
    cpu_set_t processors;
    CPU_ZERO(&processors);
    // Mask 5, binary 101, selects processors 0 and 2.
    for (unsigned processor = 0; processor < maskBits; ++processor) {
        if ((mask >> processor & 1) != 0)
            CPU_SET(processor, &processors);
    }
    return sched_setaffinity(toKernelThread(threadId), sizeof processors, &processors);
}

unsigned Thread::getAffinity(const unsigned* threadId) {
    ProcessorMask processors{};
    if (sched_getaffinity(toKernelThread(threadId), sizeof processors, processors.data()) < 0)
        return 0xFFFFFFFF;
    unsigned mask = 0;
    // Processors from 32 on have no bit in the result: a thread allowed on 0, 2 and 40 gives 5.
    for (unsigned processor = 0; processor < maskBits; ++processor) {
        if (CPU_ISSET(processor, &processors[0]))
            mask |= 1U << processor;
    }
    return mask;
}

} // namespace Mirath::Runtime
