#pragma once

// The bytes behind an object that a garbage collector, which sees only its proxy, may have to end. What owns
// them has one of these as a member, so they count as long as they are there. Any thread; one at a time for
// each.

#include "core/system/non_copyable.h"

#include <atomic>
#include <cstdint>
#include <utility>

namespace Mirath::System {

class NativeMemory : private NonCopyable {
public:
    explicit NativeMemory(std::int64_t bytes = 0) noexcept { set(bytes); }
    ~NativeMemory() { set(0); }

    void set(std::int64_t next) noexcept { total += next - std::exchange(bytes, next); }

    // Of all that live.
    [[nodiscard]] static std::int64_t getTotal() noexcept { return total; }

private:
    static inline std::atomic<std::int64_t> total = 0;
    std::int64_t bytes = 0;
};

} // namespace Mirath::System
