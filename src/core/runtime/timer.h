#pragma once

// A timer calls its listener once, at or after a requested time, on the thread that created the timer.
// Requests may come from any thread, but its users see to it that they and the call-back never run at the
// same time. A change of the wall clock moves no call.

#include "core/system/date_time.h"
#include "core/system/non_copyable.h"

namespace Mirath::Runtime {

class TimerListener {
public:
    virtual ~TimerListener() = default;
    // `aDateTime` is the time of the call.
    virtual void onInvoke(const System::DateTime& aDateTime) = 0;
};

class Timer : private System::NonCopyable {
public:
    virtual ~Timer() = default;

    // Requests only ever bring the pending call forward: one for a later time changes nothing.
    void invoke() { invokeWithDelay({}); }
    void invokeWithDelay(const System::Duration& delay);
    void invokeAt(const System::DateTime& at) { invokeWithDelay(at - System::DateTime::now()); }
    void cancel();
    // Has a call of its own, whatever is pending.
    void forceInvoke() { forceInvokeImpl(); }

    // Not owned.
    void setListener(TimerListener* timerListener) { listener = timerListener; }
    [[nodiscard]] TimerListener* getListener() const { return listener; }

    // For the platform's call-back. The listener may destroy the timer.
    void fire(const System::DateTime& now);

protected:
    virtual void invokeImpl(const System::Duration& delay) = 0;
    virtual void cancelImpl() = 0;
    virtual void forceInvokeImpl() { invoke(); }

private:
    TimerListener* listener = nullptr;
    System::Duration pending = System::Duration::max(); // on the monotonic clock; max: no call is pending
};

class TimerFactory {
public:
    virtual ~TimerFactory() = default;
    // The caller owns the timer.
    [[nodiscard]] virtual Timer* createTimer() = 0;
};

} // namespace Mirath::Runtime
