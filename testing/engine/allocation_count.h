#pragma once

// How often the calling thread has allocated memory in C++. The sanitizers bring their own allocator: with
// them nothing is counted.

#include <cstddef>

namespace zel_testing {

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
inline constexpr bool countsAllocations = false;
#else
inline constexpr bool countsAllocations = true;
#endif

[[nodiscard]] std::size_t getAllocationCount();

template <typename Action>
[[nodiscard]] std::size_t countAllocations(Action action) {
    const std::size_t before = getAllocationCount();
    action();
    return getAllocationCount() - before;
}

// Of the steps 1 to 100. Step 0 goes before them, and may make what the others keep using.
template <typename Step>
[[nodiscard]] std::size_t countAllocationsOfSteps(Step step) {
    step(0.0F);
    return countAllocations([&] {
        for (int x = 1; x <= 100; ++x)
            step(float(x));
    });
}

} // namespace zel_testing
