/*
 * Serves many listeners from one timer. Each request stores the listener's own time and asks the
 * timer for a call; when that comes, the due listeners are called and the timer is set for the
 * earliest time left. The entries are held by a shared pointer, so that a listener may unregister
 * others or destroy the group during the call.
 */
#include "core/runtime/timer_group.h"

#include "core/runtime/exception.h"
#include "core/system/first_failure.h"

#include <algorithm>

namespace Mirath::Runtime {

using System::DateTime;
using System::Duration;

TimerGroup::TimerGroup(const System::SmartPtr<Timer>& timer) : timer(timer) {
    this->timer->setListener(this);
}

TimerGroup::~TimerGroup() {
    // A call-back under way shares these entries: emptying them keeps it from calling further
    // listeners or touching the destroyed group.
    entries->clear();
    // The timer may live on, with this group or another as its listener.
    if (timer->getListener() == this)
        timer->setListener(nullptr);
}

void TimerGroup::registerListener(TimerListener* listener) {
    // A second registration changes nothing before it throws, so a pending time survives it.
    if (!entries->emplace(listener, Duration::max()).second)
        throw Exception(Exception::IllegalArgument,
                        "TimerGroup, can not register a listener, listener already registered.");
}

void TimerGroup::unregisterListener(TimerListener* listener) {
    if (entries->erase(listener) == 0)
        throw Exception(Exception::IllegalArgument,
                        "TimerGroup, can not unregister a listener, listener did not register.");
}

bool TimerGroup::isRegistered(TimerListener* listener) const {
    return entries->contains(listener);
}

std::size_t TimerGroup::getListenersCount() const {
    return entries->size();
}

void TimerGroup::invoke(TimerListener* listener) {
    request(listener, {}, "TimerGroup, can not invoke a listener, listener did not register.");
}

void TimerGroup::invokeWithDelay(TimerListener* listener, const Duration& delay) {
    request(listener, delay, "TimerGroup, can not invoke a listener with delay, listener did not register.");
}

void TimerGroup::invokeAt(TimerListener* listener, const DateTime& at) {
    request(listener, at - DateTime::now(),
            "TimerGroup, can not invoke listener at time, listener did not register.");
}

void TimerGroup::cancelInvoke(TimerListener* listener) {
    // The timer may still call: it then finds nothing due.
    pendingTime(listener, "TimerGroup, can not cancel to invoke listener, listener did not register.") =
        Duration::max();
}

void TimerGroup::request(TimerListener* listener, const Duration& delay, const char* problem) {
    // Overwrites the former time, even with a later one. The timer may then call too early;
    // onInvoke() finds nothing due and sets it again for the time that is left.
    pendingTime(listener, problem) = Duration::monotonicNow() + delay;
    timer->invokeWithDelay(delay);
}

std::vector<TimerListener*> TimerGroup::takeDue(Entries& entries, Duration& next) {
    const Duration now = Duration::monotonicNow();
    std::vector<TimerListener*> due;
    for (auto& [listener, time] : entries) {
        if (time <= now) {
            // Cleared before any listener runs, so that a new request made from within onInvoke()
            // is kept.
            time = Duration::max();
            due.push_back(listener);
        }
        // At 100, the times 90, 100 and 130 make the first two due and leave 130 in `next`.
        next = std::min(next, time);
    }
    return due;
}

void TimerGroup::onInvoke(const DateTime& aDateTime) {
    const System::SmartPtr<Entries> called = entries;
    // Holds only requests known before the calls; those that listeners add meanwhile reach the
    // timer through request().
    Duration next = Duration::max();
    System::FirstFailure failure;
    for (TimerListener* listener : takeDue(*called, next)) {
        // An earlier one may have unregistered and deleted it.
        if (called->contains(listener))
            failure.run([&] { listener->onInvoke(aDateTime); });
    }

    // Empty also when a listener has destroyed this group.
    if (!called->empty() && next != Duration::max())
        timer->invokeWithDelay(next - Duration::monotonicNow());
    // Comes after the timer is set again, so that one listener's failure does not cost the others
    // their later calls.
    failure.rethrow();
}

Duration& TimerGroup::pendingTime(TimerListener* listener, const char* problem) {
    const auto entry = entries->find(listener);
    if (entry == entries->end())
        throw Exception(Exception::IllegalArgument, problem);
    // A reference into the map, valid until this listener is unregistered.
    return entry->second;
}

} // namespace Mirath::Runtime
