#pragma once

// A signed span of time in whole microseconds; a plain value, free to copy between threads.
// Sums and differences stay at `max` and `min` instead of wrapping, so "now + max" never lies in the past.

#include <compare>
#include <cstdint>
#include <iosfwd>
#include <limits>
#include <string>

namespace Mirath::System {

class Duration {
public:
    constexpr Duration() = default;
    constexpr explicit Duration(int64_t microseconds) : microseconds(microseconds) {}

    static constexpr Duration fromYears(int64_t count) { return Duration(count * microsecondsPerYear); }
    static constexpr Duration fromDays(int64_t count) { return Duration(count * microsecondsPerDay); }
    static constexpr Duration fromHours(int64_t count) { return Duration(count * microsecondsPerHour); }
    static constexpr Duration fromMinutes(int64_t count) { return Duration(count * microsecondsPerMinute); }
    static constexpr Duration fromSeconds(int64_t count) { return Duration(count * microsecondsPerSecond); }
    static constexpr Duration fromMilliseconds(int64_t count) {
        return Duration(count * microsecondsPerMillisecond);
    }
    static constexpr Duration fromMicroseconds(int64_t count) { return Duration(count); }

    // Waits take the longest duration as "no time limit".
    static constexpr Duration max() { return Duration(std::numeric_limits<int64_t>::max()); }
    static constexpr Duration min() { return Duration(std::numeric_limits<int64_t>::min()); }
    static constexpr Duration infinite() { return max(); }

    // The monotonic clock. Its zero is arbitrary: only differences mean anything.
    static Duration monotonicNow();

    constexpr int64_t toYears() const { return microseconds / microsecondsPerYear; }
    constexpr int64_t toDays() const { return microseconds / microsecondsPerDay; }
    constexpr int64_t toHours() const { return microseconds / microsecondsPerHour; }
    constexpr int64_t toMinutes() const { return microseconds / microsecondsPerMinute; }
    constexpr int64_t toSeconds() const { return microseconds / microsecondsPerSecond; }
    constexpr int64_t toMilliseconds() const { return microseconds / microsecondsPerMillisecond; }
    constexpr int64_t toMicroseconds() const { return microseconds; }

    constexpr bool isNonZero() const { return microseconds != 0; }
    constexpr bool isNegative() const { return microseconds < 0; }
    constexpr bool isPositive() const { return microseconds > 0; }

    constexpr auto operator<=>(const Duration&) const = default;

    constexpr Duration& operator+=(Duration other) {
        if (__builtin_add_overflow(microseconds, other.microseconds, &microseconds))
            *this = other.isNegative() ? min() : max();
        return *this;
    }
    constexpr Duration& operator-=(Duration other) {
        if (__builtin_sub_overflow(microseconds, other.microseconds, &microseconds))
            *this = other.isNegative() ? max() : min();
        return *this;
    }
    // Scaling works in single precision: about seven significant digits survive.
    Duration& operator*=(float factor);
    Duration& operator/=(float divisor);

    // "years days hours:minutes:seconds.milliseconds.microseconds", nothing filled with zeros.
    std::string toString() const;
    // Text after a pattern of "%" directives; an unknown directive stands for its own letter.
    //   totals:  %D days  %H hours  %M minutes  %S seconds  %C milliseconds  %U microseconds  %y years
    //   parts:   %d days  %h hours  %m minutes  %s seconds  %c milliseconds  %u microseconds
    std::string format(const std::string& pattern) const;

private:
    static constexpr int64_t microsecondsPerMillisecond = 1000;
    static constexpr int64_t microsecondsPerSecond = 1000 * microsecondsPerMillisecond;
    static constexpr int64_t microsecondsPerMinute = 60 * microsecondsPerSecond;
    static constexpr int64_t microsecondsPerHour = 60 * microsecondsPerMinute;
    static constexpr int64_t microsecondsPerDay = 24 * microsecondsPerHour;
    static constexpr int64_t microsecondsPerYear = 365 * microsecondsPerDay;

    int64_t microseconds = 0;
};

constexpr Duration operator+(Duration a, Duration b) {
    return a += b;
}
constexpr Duration operator-(Duration a, Duration b) {
    return a -= b;
}
inline Duration operator*(Duration duration, float factor) {
    return duration *= factor;
}
inline Duration operator*(float factor, Duration duration) {
    return duration *= factor;
}
inline Duration operator/(Duration duration, float divisor) {
    return duration /= divisor;
}

// Streams carry the plain count of microseconds.
std::ostream& operator<<(std::ostream& stream, Duration duration);
std::istream& operator>>(std::istream& stream, Duration& duration);

} // namespace Mirath::System
