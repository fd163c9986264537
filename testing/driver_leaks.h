#pragma once

// Leaks of the machine's OpenGL ES driver that a test can't avoid. What is allocated on this thread while one
// of these lives does not count as leaked; without the sanitizer it does nothing.

extern "C" {
[[gnu::weak]] void __lsan_disable();
[[gnu::weak]] void __lsan_enable();
}

namespace zel_testing {

class DriverLeaks {
public:
    DriverLeaks() {
        if (__lsan_disable)
            __lsan_disable();
    }
    ~DriverLeaks() {
        if (__lsan_enable)
            __lsan_enable();
    }
    DriverLeaks(const DriverLeaks&) = delete;
    DriverLeaks& operator=(const DriverLeaks&) = delete;
};

} // namespace zel_testing
