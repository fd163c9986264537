#pragma once

// Shares one timer among many listeners, each with a pending time of its own. Belongs to the timer's thread.

#include "core/runtime/timer.h"
#include "core/system/smart_ptr.h"

#include <cstddef>
#include <map>
#include <vector>

namespace Mirath::Runtime {

class TimerGroup : private System::NonCopyable, public TimerListener {
public:
    explicit TimerGroup(const System::SmartPtr<Timer>& timer);
    ~TimerGroup() override;

    // Listeners are not owned: they unregister before they go.
    void registerListener(TimerListener* listener);
    void unregisterListener(TimerListener* listener);
    [[nodiscard]] bool isRegistered(TimerListener* listener) const;
    [[nodiscard]] std::size_t getListenersCount() const;

    // The timer's requests, for a registered listener. Unlike there, the last request of a listener counts.
    void invoke(TimerListener* listener);
    void invokeWithDelay(TimerListener* listener, const System::Duration& delay);
    void invokeAt(TimerListener* listener, const System::DateTime& at);
    void cancelInvoke(TimerListener* listener);

    void onInvoke(const System::DateTime& aDateTime) override;

private:
    // On the monotonic clock; max where no call is pending.
    using Entries = std::map<TimerListener*, System::Duration>;

    // The pending time of a registered listener; throws `problem` for any other.
    System::Duration& pendingTime(TimerListener* listener, const char* problem);
    void request(TimerListener* listener, const System::Duration& delay, const char* problem);
    // Ends the requests that are due and returns their listeners. `next` takes the earliest other request.
    static std::vector<TimerListener*> takeDue(Entries& entries, System::Duration& next);

    System::SmartPtr<Timer> timer;
    // Shared with a call-back under way, which a listener can end by destroying the group.
    System::SmartPtr<Entries> entries{new Entries};
};

} // namespace Mirath::Runtime
