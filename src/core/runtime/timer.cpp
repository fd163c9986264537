#include "core/runtime/timer.h"

namespace Mirath::Runtime {

using System::DateTime;

void Timer::invoke() {
    const DateTime now = DateTime::now();
    const bool isDue = pending != DateTime::min() && now >= pending;
    if (!isDue)
        schedule(now);
}

void Timer::invokeWithDelay(const System::Duration& delay) {
    invokeAt(DateTime::now() + delay);
}

void Timer::invokeAt(const DateTime& at) {
    const bool isSoonEnough = pending != DateTime::min() && at >= pending;
    if (!isSoonEnough)
        schedule(at);
}

void Timer::cancel() {
    if (pending == DateTime::min())
        return;
    cancelImpl();
    pending = DateTime::min();
}

void Timer::fire(const DateTime& now) {
    pending = DateTime::min();
    if (listener != nullptr)
        listener->onInvoke(now);
}

void Timer::schedule(const DateTime& at) {
    const DateTime former = pending;
    pending = at;
    try {
        invokeImpl(at);
    } catch (...) {
        // No call will come for this request; the next one must try again.
        pending = former;
        throw;
    }
}

} // namespace Mirath::Runtime
