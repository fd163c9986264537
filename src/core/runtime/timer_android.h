#pragma once

// Timers that a Java peer runs on the message loop of the thread that creates them.

#include "core/runtime/java_peer.h"
#include "core/runtime/timer.h"

namespace Mirath::Runtime {

class TimerAndroid : public Timer {
public:
    TimerAndroid();

protected:
    void invokeImpl(const System::Duration& delay) override;
    void cancelImpl() override;
    void forceInvokeImpl() override;

private:
    JavaPeer peer;
};

class TimerFactoryAndroid : public TimerFactory {
public:
    Timer* createTimer() override { return new TimerAndroid; }
};

} // namespace Mirath::Runtime
