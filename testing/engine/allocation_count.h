#pragma once

// How often the calling thread has allocated memory in C++. The sanitizers bring their own allocator: with
// them nothing is counted.

#include <algorithm>
#include <cstddef>
#include <cstdint>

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

// The least of several frames: how often the message loop turns meanwhile is up to the machine.
template <typename Frame>
[[nodiscard]] std::size_t countAllocationsOfFrame(Frame frame) {
    std::size_t least = SIZE_MAX;
    for (int i = 0; i < 12; ++i)
        least = std::min(least, countAllocations([&] { frame(i); }));
    return least;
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
