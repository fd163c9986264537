#include "api/base/adapter.h"

#include "api/base/log_failure.h"
#include "core/runtime/java_machine.h"

namespace Qenx {

using Mirath::Runtime::JavaMachine;
using Mirath::Runtime::LockGuard;
using Mirath::System::SmartPtr;

namespace {

// The calls of a thread form a chain through its stack.
thread_local const void* innermostCall = nullptr;

} // namespace

// A call counts itself before it reads the owner, and `orphan` clears the owner before it reads the count:
// one of the two always sees the other.
Adapter::Call::Call(Adapter& adapter) noexcept
    : adapter(adapter), outer(static_cast<const Call*>(std::exchange(innermostCall, this))) {
    adapter.retain();
    ++adapter.runningCalls;
    owner = adapter.owner;
}

Adapter::Call::~Call() {
    innermostCall = outer;
    --adapter.runningCalls;
    if (adapter.isOrphan())
        adapter.runningCalls.notify_all();
    adapter.unref();
}

std::uint32_t Adapter::Call::countOnThisThread(const Adapter& adapter) noexcept {
    std::uint32_t calls = 0;
    for (auto* call = static_cast<const Call*>(innermostCall); call != nullptr; call = call->outer)
        calls += &call->adapter == &adapter;
    return calls;
}

void Adapter::unref() noexcept {
    if (count.fetch_sub(1, std::memory_order_acq_rel) == 1)
        delete this;
}

void Adapter::orphan() noexcept {
    owner = nullptr;
    const std::uint32_t ownCalls = Call::countOnThisThread(*this);
    for (std::uint32_t running = runningCalls; running != ownCalls; running = runningCalls)
        runningCalls.wait(running);
}

// Within a call, so that an orphan never names an address that another object has by now.
void Adapter::hold() {
    if (const Call call(*this); call.getOwner() != nullptr)
        JavaMachine::addToManagementList(call.getOwner());
    retain();
}

void Adapter::drop() noexcept {
    if (const Call call(*this); call.getOwner() != nullptr)
        logFailureOf("Adapter::drop", [&] { JavaMachine::removeFromManagementList(call.getOwner()); });
    unref();
}

SmartPtr<Adapter> Adapter::shareAdapter() {
    {
        const LockGuard guard(sharedLock);
        if (SmartPtr<Adapter> existing = shared.lock())
            return existing;
    }
    hold(); // runs Java, so outside the lock
    const SmartPtr<Adapter> fresh(this, [](Adapter* adapter, void*) { adapter->drop(); });
    const LockGuard guard(sharedLock);
    if (SmartPtr<Adapter> existing = shared.lock())
        return existing;
    shared = fresh;
    return fresh;
}

AdapterOwner::~AdapterOwner() {
    orphanAdapters(); // for an owner that did not end through `destroy`
    for (Adapter* adapter = firstAdapter; adapter != nullptr;)
        std::exchange(adapter, adapter->nextOfOwner)->unref();
}

void AdapterOwner::orphanAdapters() noexcept {
    for (Adapter* adapter = firstAdapter; adapter != nullptr; adapter = adapter->nextOfOwner)
        adapter->orphan();
}

bool AdapterOwner::prepend(Adapter& adapter, Adapter*& first) noexcept {
    adapter.nextOfOwner = first;
    return firstAdapter.compare_exchange_strong(first, &adapter);
}

} // namespace Qenx
