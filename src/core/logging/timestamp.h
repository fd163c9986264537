#pragma once

// The wall-clock time of a log event, in seconds since 1970-01-01 UTC and milliseconds.

#include <cstdint>

namespace Mirath::Logging {

class Timestamp {
public:
    constexpr Timestamp() = default;
    constexpr Timestamp(int64_t seconds, uint16_t milliseconds)
        : seconds(seconds), milliseconds(milliseconds) {}

    static Timestamp now();

    void set(int64_t newSeconds, uint16_t newMilliseconds) { *this = {newSeconds, newMilliseconds}; }
    int64_t getSeconds() const { return seconds; }
    void setSeconds(int64_t newSeconds) { seconds = newSeconds; }
    uint16_t getMilliseconds() const { return milliseconds; }
    void setMilliseconds(uint16_t newMilliseconds) { milliseconds = newMilliseconds; }

private:
    int64_t seconds = 0;
    uint16_t milliseconds = 0;
};

} // namespace Mirath::Logging
