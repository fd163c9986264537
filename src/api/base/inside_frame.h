#pragma once

// Stands around the application's code that runs in the middle of a frame or a hit test: generators, timing
// functions, renderers. The engine is then walking its trees, holds its lock or has its context current, so
// what would end, wait for or begin a frame is refused, and the end of engine objects is put off. A local
// object of any thread.

#include "core/system/non_copyable.h"

#include <stdexcept>
#include <utility>

namespace Qenx {

class InsideFrame : private Mirath::System::NonCopyable {
public:
    InsideFrame() noexcept = default;
    ~InsideFrame() { inside = wasInside; }

    [[nodiscard]] static bool isThisThread() noexcept { return inside; }
    static void refuse() {
        if (inside)
            throw std::logic_error("Operation not allowed in a call-back inside a frame");
    }

private:
    static inline thread_local bool inside = false;
    const bool wasInside = std::exchange(inside, true);
};

} // namespace Qenx
