#pragma once

// The bytes behind a Java object of which the collector sees only a few. What owns them in the engine has one
// of these as a member, so they count as long as they are there. Any thread; one at a time for each.

#include "core/system/non_copyable.h"

#include <atomic>
#include <cstdint>
#include <utility>

namespace Qenx {

class NativeMemory : private Mirath::System::NonCopyable {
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

// An engine object that the application makes and fills.
template <typename Object>
class Counted final : public Object {
public:
    using Object::Object;

    // Does nothing for one that the engine has made.
    static void setMemory(Object& object, std::uint64_t bytes) {
        if (auto* const counted = dynamic_cast<Counted*>(&object))
            counted->memory.set(std::int64_t(bytes));
    }

private:
    NativeMemory memory;
};

} // namespace Qenx
