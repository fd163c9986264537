#include "core/runtime/timer.h"

#include <utility>

namespace Mirath::Runtime {

using System::Duration;

void Timer::invokeWithDelay(const Duration& delay) {
    const Duration at = Duration::monotonicNow() + delay;
    if (at >= pending)
        return;
    const Duration former = std::exchange(pending, at);
    try {
        invokeImpl(delay);
    } catch (...) {
        // No call will come for this request; the next one must try again.
        pending = former;
        throw;
    }
}

void Timer::cancel() {
    if (pending == Duration::max())
        return;
    cancelImpl();
    pending = Duration::max();
}

void Timer::fire(const System::DateTime& now) {
    pending = Duration::max();
    if (listener != nullptr)
        listener->onInvoke(now);
}

} // namespace Mirath::Runtime
