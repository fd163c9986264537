/*
 * Counts the passes that are out, under one lock, and has an exit handler wait for them. Taking a
 * pass raises the count unless the gate is closed; destroying it lowers the count and wakes the
 * handler. Once closed, the gate doesn't open again.
 */
#include "ui/frame/controllers/exit_gate.h"

#include "core/logging/logging.h"
#include "core/runtime/condition_variable.h"
#include "core/runtime/lock_guard.h"
#include "core/runtime/runtime_manager.h"
#include "core/runtime/thread_tree.h"
#include "import/font/font_manager_factory.h"

#include <cstdlib>
#include <unistd.h>

namespace Mirath::UIEngine {

using System::Duration;

namespace {

struct Gate {
    Runtime::ConditionVariable changed;
    unsigned passesOut = 0;
    bool closed = false;
};

Gate& getGate() {
    static Gate& gate = *new Gate; // in use until the very end
    return gate;
}

// It joins nothing: a thread may be stuck in a call to Java.
void closeGate() {
    Gate& gate = getGate();
    const Runtime::LockGuard lock(gate.changed);
    gate.closed = true;
    const Duration deadline = Duration::monotonicNow() + Duration::fromSeconds(1);
    // The deadline is fixed once: if a pass returns after 300 ms and another is still out, at most
    // 700 ms remain. With `closed` already set, the count can only fall.
    while (gate.passesOut != 0 && gate.changed.tryWait(deadline - Duration::monotonicNow())) {
    }
}

} // namespace

ExitGate::Pass::Pass() {
    Gate& gate = getGate();
    const Runtime::LockGuard lock(gate.changed);
    granted = !gate.closed;
    if (granted)
        ++gate.passesOut;
}

ExitGate::Pass::~Pass() {
    // A refused pass was never counted, and taking it off would wrap a count of 0.
    if (!granted)
        return;
    Gate& gate = getGate();
    const Runtime::LockGuard lock(gate.changed);
    --gate.passesOut;
    gate.changed.broadcast();
}

void ExitGate::install() {
    [[maybe_unused]] static const int registered = [] {
        // What registers its end earlier ends later.
        static_cast<void>(Logging::Logging::getInstance());
        static_cast<void>(Runtime::ThreadTree::getInstance());
        static_cast<void>(Runtime::RuntimeManager::getInstance());
        static_cast<void>(Image::FontManagerFactoryTtf().getFontManagerTtf()); // morphing labels read it
        return std::atexit(closeGate);
    }();
}

void ExitGate::sleepForGood() {
    // `pause` returns after a handled signal, hence the loop.
    while (true)
        pause();
}

} // namespace Mirath::UIEngine
