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

} // namespace zel_testing
