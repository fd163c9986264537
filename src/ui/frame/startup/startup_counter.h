#pragma once

// How many starts of the engine are not yet matched by a shutdown. One for the process; starts and shutdowns
// come from one thread at a time.

#include "core/system/lifetime_policy_at_exit.h"
#include "core/system/non_copyable.h"
#include "ui/base/exception.h"

#include <cstdint>

namespace Mirath::UIEngine {

class StartupCounter : private System::NonCopyable {
public:
    static StartupCounter& getInstance() {
        return System::LifetimePolicyAtExit<StartupCounter>::getInstance();
    }
    virtual ~StartupCounter() = default;

    [[nodiscard]] uint64_t getCount() const { return count; }
    void increment() { ++count; }
    void decrement() {
        if (count == 0)
            throw Exception("Error: Decrement of StartupCounter called on 0 value!");
        --count;
    }

private:
    friend class System::LifetimePolicyAtExit<StartupCounter>;
    StartupCounter() = default;

    uint64_t count = 0;
};

} // namespace Mirath::UIEngine
