/*
 * Destroys objects on one owner thread, whichever thread gives them up. A release on that thread
 * outside a frame runs at once; any other links the deleter into a locked list and asks the
 * invoker for `onInvoke`, which takes the whole list and runs it. Thread-local storage holds the
 * queue for each bound thread, and a deleter can't be constructed without it, so `createInstance`
 * or `bindCurrentThread` must come first.
 */
#include "api/vi/delete_queue.h"

#include "api/base/inside_frame.h"
#include "api/base/log_failure.h"
#include "core/runtime/runtime_manager.h"

#include <atomic>
#include <mutex>
#include <pthread.h>
#include <stdexcept>
#include <utility>

namespace Qenx {

using namespace Mirath::Runtime;

namespace {

pthread_key_t bindingKey; // valid once there is an instance
std::atomic<UIDeleteQueue*> instance = nullptr;

} // namespace

ContextBoundDeleter::ContextBoundDeleter(void* object, Destroy destroy)
    : queue(UIDeleteQueue::requireBinding()), object(object), destroy(destroy) {}

void ContextBoundDeleter::release() noexcept {
    if (isOnUiThread() && !InsideFrame::isThisThread())
        run();
    else
        logFailureOf("ContextBoundDeleter::release", [this] { queue.append(*this); });
}

bool ContextBoundDeleter::isOnUiThread() const {
    return queue.isOwnerThread();
}

void ContextBoundDeleter::run() noexcept {
    // The deleter lies inside `object`, so no member may be read once `destroy` has run.
    logFailureOf("UIDeleteQueue", [this] { destroy(object); });
}

UIDeleteQueue::UIDeleteQueue() {
    const auto factory = RuntimeManager::getInstance().Manager<InvokerFactory>::get(getOwnerThreadKey());
    if (!factory)
        throw std::logic_error("There is no invoker factory for this thread");
    invoker.reset(factory->createInvoker());
    invoker->setListener(this);
}

void UIDeleteQueue::createInstance() {
    static std::once_flag once;
    // An exception leaves the flag unset, so a later call tries again.
    std::call_once(once, [] {
        std::unique_ptr<UIDeleteQueue> queue(new UIDeleteQueue);
        if (pthread_key_create(&bindingKey, nullptr) != 0)
            throw std::logic_error("Set TLS failed");
        queue->bindCurrentThread();
        // Published last: whoever sees an instance may use `bindingKey`.
        instance = queue.release();
    });
}

bool UIDeleteQueue::exists() noexcept {
    return instance != nullptr;
}

UIDeleteQueue& UIDeleteQueue::requireBinding() {
    void* const binding = exists() ? pthread_getspecific(bindingKey) : nullptr;
    if (binding == nullptr)
        refuseThread();
    return *static_cast<UIDeleteQueue*>(binding);
}

void UIDeleteQueue::refuseThread() {
    throw std::logic_error("Thread isn't attached to any Surface");
}

void UIDeleteQueue::bindCurrentThread() {
    if (pthread_setspecific(bindingKey, this) != 0)
        throw std::logic_error("Set TLS failed");
}

void UIDeleteQueue::append(ContextBoundDeleter& deleter) {
    const LockGuard guard(lock);
    (head == nullptr ? head : tail->next) = &deleter;
    tail = &deleter;
    if (scheduled)
        return;
    invoker->forceInvoke();
    // Set only after the request, so that if `forceInvoke` throws, the next append asks again.
    scheduled = true;
}

ContextBoundDeleter* UIDeleteQueue::takeAll() {
    const LockGuard guard(lock);
    // Cleared in the same locked step that takes the list; a deleter appended later therefore
    // posts a new drain.
    scheduled = false;
    tail = nullptr;
    return std::exchange(head, nullptr);
}

// Not under the lock: a surface's end waits for its render thread, which may just be letting a layer go.
void UIDeleteQueue::onInvoke() {
    // Steps to `next` before running the deleter, whose memory goes with its object.
    for (ContextBoundDeleter* deleter = takeAll(); deleter != nullptr;)
        std::exchange(deleter, deleter->next)->run();
}

} // namespace Qenx
