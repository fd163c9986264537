/*
 * Keeps, for each thread, a stack of open animation settings and one set of defaults, in two maps
 * under one mutex. The innermost stack entry wins over the defaults, which count only while
 * enabled. A flag local to the thread spares threads without settings the lock. The first push or
 * use of the defaults also plants an object that drops the thread's entries when the thread ends.
 */
#include "ui/animation/descriptions/transaction_registry.h"

#include "core/runtime/thread.h"
#include "core/system/lifetime_policy_at_exit.h"

#include <algorithm>
#include <iterator>

namespace Mirath::UIEngine::Animations {

using Runtime::LockGuard;
using Runtime::Thread;

namespace {

// The platform gives the key of an ended thread to a new one, which must not inherit its entries.
struct ThreadEnd {
    // Holds the registry weakly, because the process may destroy it before this thread ends; then
    // there is nothing left to clear.
    ~ThreadEnd() {
        if (const SmartPtr<TransactionRegistry> alive = registry.lock())
            alive->forget(Thread::getCurrentThreadKey());
    }

    System::WeakPtr<TransactionRegistry> registry;
};

// May be true with nothing to find, which costs one lookup. `getCurrentSettings` alone lowers it.
thread_local bool inUse = false;

void forgetAtThreadEnd() {
    // Constructed on a thread's first pass only. Callers come here before they lock the registry,
    // so its mutex is not held while `getInstance` takes the other one.
    thread_local const ThreadEnd end{TransactionRegistry::getInstance()};
}

} // namespace

SmartPtr<TransactionRegistry> TransactionRegistry::getInstance() {
    using Lifetime = System::LifetimePolicyAtExit<TransactionRegistry>;
    LockGuard guard(Lifetime::getMutex());
    Lifetime::getInstance();
    return Lifetime::getHolder();
}

bool TransactionRegistry::mayHaveSettings() {
    return inUse;
}

void TransactionRegistry::push(const SmartPtr<AnimationBase>& settings) {
    forgetAtThreadEnd();
    inUse = true;
    LockGuard guard(mutex);
    stacks[Thread::getCurrentThreadKey()].push_back(settings);
}

bool TransactionRegistry::pop() {
    // Outlives the lock: the last reference to a listener may go with it.
    SmartPtr<AnimationBase> popped;
    LockGuard guard(mutex);
    const auto stack = stacks.find(Thread::getCurrentThreadKey());
    if (stack == stacks.end() || stack->second.empty())
        return false;
    popped = stack->second.back();
    // An emptied stack stays in the map until the thread is forgotten, so lookups test for both a
    // missing and an empty one.
    stack->second.pop_back();
    return true;
}

SmartPtr<AnimationBase> TransactionRegistry::getCurrentSettings() {
    const Runtime::ThreadKey thread = Thread::getCurrentThreadKey();
    LockGuard guard(mutex);
    if (const auto stack = stacks.find(thread); stack != stacks.end() && !stack->second.empty())
        return stack->second.back();
    const auto own = defaults.find(thread);
    // Reached only without an open transaction, so the flag can follow the defaults alone.
    inUse = own != defaults.end() && own->second.enabled;
    return inUse ? own->second.settings : SmartPtr<AnimationBase>();
}

TransactionRegistry::ThreadDefaults& TransactionRegistry::getDefaults() {
    forgetAtThreadEnd();
    // Raised in advance, since the caller can enable the defaults through the returned reference.
    inUse = true;
    LockGuard guard(mutex);
    // Map entries stay in place when others come or go, so the reference outlives the lock; it
    // ends when the thread is forgotten.
    return defaults[Thread::getCurrentThreadKey()];
}

void TransactionRegistry::remove(Runtime::ThreadKey thread, const SmartPtr<AnimationBase>& settings) {
    LockGuard guard(mutex);
    const auto stack = stacks.find(thread);
    if (stack == stacks.end())
        return;
    auto& entries = stack->second;
    const auto entry = std::find(entries.rbegin(), entries.rend(), settings);
    // Turns the reverse iterator into a forward one to the same element. In A, B, A the last A
    // goes and the outer one stays.
    if (entry != entries.rend())
        entries.erase(std::next(entry).base());
}

void TransactionRegistry::forget(Runtime::ThreadKey thread) {
    // Both outlive the lock, as in `pop`.
    decltype(stacks)::node_type stack;
    decltype(defaults)::node_type own;
    LockGuard guard(mutex);
    stack = stacks.extract(thread);
    own = defaults.extract(thread);
}

} // namespace Mirath::UIEngine::Animations
