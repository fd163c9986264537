#pragma once

// Runs a step when its scope ends, however it ends. A local object of one thread.

#include "core/system/non_copyable.h"

#include <utility>

namespace Mirath::System {

template <typename Step>
class ScopeExit : private NonCopyable {
public:
    [[nodiscard]] explicit ScopeExit(Step step) : step(std::move(step)) {}
    ~ScopeExit() { step(); }

private:
    Step step;
};

} // namespace Mirath::System
