#pragma once

// Numbers by which the renderer tells an object from a later one at the same address. Any thread.

#include <atomic>
#include <cstdint>

namespace Mirath::GraphicsEngine {

// Never 0, and never the same twice.
[[nodiscard]] inline std::uint64_t makeSerial() {
    static std::atomic<std::uint64_t> last = 0;
    return ++last;
}

} // namespace Mirath::GraphicsEngine
