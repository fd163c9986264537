#pragma once

// A large scene does not fit the processor's caches, and a frame waits for memory more than it computes.
// Loops over drawables therefore ask for what they will read a few steps later. Asking is only a hint: any
// address will do, also that of an object that is gone.

#include <cstddef>

namespace Mirath::GraphicsEngine {

inline constexpr std::size_t cacheLineSize = 64;
// So many drawables take about as long as one answer from memory.
inline constexpr std::size_t prefetchDistance = 4;

// Inlined by force, as are its callers in headers: the compiler drops calls of a function without any effect.
[[gnu::always_inline]] inline void prefetch(const void* address, std::size_t size) {
    const auto* const bytes = static_cast<const char*>(address);
#pragma GCC unroll 8
    for (std::size_t offset = 0; offset < size; offset += cacheLineSize)
        __builtin_prefetch(bytes + offset);
    __builtin_prefetch(bytes + size - 1);
}

[[gnu::always_inline]] inline void prefetchRange(const void* begin, const void* end) {
    prefetch(begin, std::size_t(static_cast<const char*>(end) - static_cast<const char*>(begin)));
}

template <typename Object>
[[gnu::always_inline]] inline void prefetchEnd(const Object& object) {
    __builtin_prefetch(reinterpret_cast<const char*>(&object) + sizeof(Object) - 1);
}

} // namespace Mirath::GraphicsEngine
