#pragma once

// Brings the end of surfaces, layers and widgets to the UI thread, from whichever thread lets them go last.
// The first context makes the one queue of the process, which is never destroyed. Any thread.

#include "core/runtime/fast_mutex.h"
#include "core/runtime/invoker.h"
#include "core/runtime/thread.h"

#include <cstdint>
#include <memory>

namespace Qenx {

class UIDeleteQueue;

// Lies inside what it destroys, so queuing allocates nothing.
class ContextBoundDeleter : private Mirath::System::NonCopyable {
public:
    using Destroy = void (*)(void* object);

    // Throws on a thread that is not bound.
    ContextBoundDeleter(void* object, Destroy destroy);

    // Once only. On the UI thread the object ends at once; from any other, and inside a frame, with the next
    // drain.
    void release() noexcept;
    [[nodiscard]] bool isOnUiThread() const;

private:
    friend class UIDeleteQueue;

    void run() noexcept;

    UIDeleteQueue& queue;
    void* const object;
    const Destroy destroy;
    ContextBoundDeleter* next = nullptr;
};

class UIDeleteQueue final : private Mirath::Runtime::InvokerListener {
public:
    // The first call makes the queue, for the calling thread, and binds that thread.
    static void createInstance();
    [[nodiscard]] static bool exists() noexcept;
    // The calling thread's. Throws std::logic_error for one that has neither made the first context nor been
    // attached.
    static UIDeleteQueue& requireBinding();
    [[noreturn]] static void refuseThread();

    // For the rest of the thread's life.
    void bindCurrentThread();
    [[nodiscard]] bool isOwnerThread() const { return Thread::getCurrentThreadId() == ownerThread; }
    [[nodiscard]] Mirath::Runtime::ThreadKey getOwnerThreadKey() const {
        return static_cast<Mirath::Runtime::ThreadKey>(ownerThread);
    }

private:
    friend class ContextBoundDeleter;
    using Thread = Mirath::Runtime::Thread;

    UIDeleteQueue();

    void append(ContextBoundDeleter& deleter);
    [[nodiscard]] ContextBoundDeleter* takeAll();
    void onInvoke() override;

    Mirath::Runtime::FastMutex lock; // for the list and `scheduled`
    std::unique_ptr<Mirath::Runtime::Invoker> invoker;
    ContextBoundDeleter* head = nullptr;
    ContextBoundDeleter* tail = nullptr;
    bool scheduled = false; // a drain is posted and has not begun
    const std::uint64_t ownerThread = Thread::getCurrentThreadId();
};

} // namespace Qenx
