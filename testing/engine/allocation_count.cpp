/*
 * Replaces the global operator new by one that raises a counter of the calling thread before it
 * asks malloc, and both deletes by ones that hand the memory to free.
 */
#include "testing/engine/allocation_count.h"

#include <cstdlib>
#include <new>

static thread_local std::size_t allocationCount = 0;

std::size_t zel_testing::getAllocationCount() {
    return allocationCount;
}

#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)

void* operator new(std::size_t size) {
    ++allocationCount;
    if (void* const memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept {
    std::free(memory);
}

void operator delete(void* memory, std::size_t /*size*/) noexcept {
    std::free(memory);
}

#endif
