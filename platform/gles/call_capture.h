#pragma once

// Lets a test read which OpenGL ES functions the process calls, when it opened the recording build of the
// OpenGL ES library. A capture keeps every call, of all threads, while it lives; captures may overlap. Part
// of libEGL.so, which tests link, while the library that records is opened by path.

#include <cstdint>
#include <optional>
#include <string_view>
#include <thread>
#include <type_traits>
#include <vector>

#include "platform/include/platform_export.h"

namespace platform {

struct GlArgument {
    double number = 0; // integers and floating-point values
    uint64_t bits = 0; // integers and addresses

    template <typename Value>
    static GlArgument from(Value value) {
        if constexpr (std::is_pointer_v<Value>)
            return {0, reinterpret_cast<uintptr_t>(value)};
        else if constexpr (std::is_integral_v<Value>)
            return {double(value), uint64_t(value)};
        else
            return {double(value), 0};
    }
};

struct GlCall {
    const char* name = nullptr;
    std::vector<GlArgument> arguments;
    std::vector<float> values; // what the address given to a glUniform...fv function holds
    std::thread::id thread;

    bool is(std::string_view wanted) const { return wanted == name; }
};

class ZEL_PLATFORM_EXPORT GlCallCapture {
public:
    GlCallCapture();
    ~GlCallCapture();
    GlCallCapture(const GlCallCapture&) = delete;
    GlCallCapture& operator=(const GlCallCapture&) = delete;

    // The calls since the capture began or this was last asked.
    [[nodiscard]] std::vector<GlCall> take();

    // From now on no call reaches the driver: each returns this value, turned into the type of its result.
    void answerAll(uint64_t result);

private:
    friend class GlCallRecorder;
    std::vector<GlCall> calls;
    std::optional<uint64_t> answer;
};

// For the recording library.
class ZEL_PLATFORM_EXPORT GlCallRecorder {
public:
    // The result to return in place of the driver's, if a test wants that.
    static std::optional<uint64_t> record(const char* name, std::vector<GlArgument> arguments);
};

} // namespace platform
