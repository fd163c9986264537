#pragma once

// Keeps the engine's threads out of the driver and the singletons while `exit` takes those down. A thread
// holds a pass for each piece of its work; at exit no more are given, and those that are out get a second to
// come back.

#include "core/system/non_copyable.h"

namespace Mirath::UIEngine {

class ExitGate {
public:
    class Pass : private System::NonCopyable {
    public:
        Pass();
        ~Pass();
        // False when the process is ending: a thread of the engine's own then lets go of its locks and calls
        // `sleepForGood`.
        explicit operator bool() const { return granted; }

    private:
        bool granted = false;
    };

    // After the driver is loaded, so that the gate closes before the driver's own end.
    static void install();
    // From then on a thread of the engine may sleep for good, and nobody may join it.
    [[nodiscard]] static bool isClosed() { return !Pass(); }
    // Even ending a thread would touch the singletons.
    [[noreturn]] static void sleepForGood();
};

} // namespace Mirath::UIEngine
