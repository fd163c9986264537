#pragma once

// A moment of the wall clock in UTC, as microseconds since the start of year 0 of the Gregorian calendar.
// A plain value, free to copy between threads. Zero stands for "no date"; negative values mirror positive
// ones.

#include "core/system/duration.h"

#include <compare>
#include <cstdint>
#include <ctime>
#include <iosfwd>
#include <string>

namespace Mirath::System {

class DateTime {
public:
    constexpr DateTime() = default;
    constexpr explicit DateTime(Duration sinceYearZero) : microseconds(sinceYearZero.toMicroseconds()) {}
    constexpr explicit DateTime(int64_t microseconds) : microseconds(microseconds) {}

    static DateTime now();
    static DateTime fromTimeT(std::time_t time);

    // Throws Exception for a field below its range or a month or year outside it. Larger days, hours and
    // smaller units carry over: January 32 is February 1.
    static DateTime create(int64_t year, int64_t month, int64_t day, int64_t hour, int64_t minute,
                           int64_t second, int64_t millisecond, int64_t microsecond);
    static DateTime createWithLocalOffset(int64_t year, int64_t month, int64_t day, int64_t hour,
                                          int64_t minute, int64_t second, int64_t millisecond,
                                          int64_t microsecond);
    // The mirror image of the same date before year 0.
    static DateTime createNegative(int64_t year, int64_t month, int64_t day, int64_t hour, int64_t minute,
                                   int64_t second, int64_t millisecond, int64_t microsecond);

    static constexpr DateTime max() { return DateTime(Duration::max()); }
    static constexpr DateTime min() { return DateTime(Duration::min()); }
    // The time from year 0 to the start of 1970.
    static constexpr Duration getUnixEpoch() { return Duration::fromMilliseconds(62167219200000); }
    // What local clocks show ahead of UTC at this moment, daylight saving included.
    static Duration getLocalOffset();

    int64_t getYear() const;
    int64_t getMonth() const;
    int64_t getDay() const;
    int64_t getHour() const;
    int64_t getMinute() const;
    int64_t getSecond() const;
    int64_t getMillisecond() const;
    int64_t getMicrosecond() const;
    bool isLeapYear() const;

    constexpr Duration toDuration() const { return Duration(microseconds); }

    constexpr auto operator<=>(const DateTime&) const = default;

    constexpr DateTime& operator+=(Duration duration) { return *this = DateTime(toDuration() + duration); }
    constexpr DateTime& operator-=(Duration duration) { return *this = DateTime(toDuration() - duration); }

    // "year-month-day hour:minute:second.millisecond.microsecond", nothing filled with zeros.
    std::string toString() const;
    // Text after a pattern of "%" directives: %YYYY %MM %DD %HH %mm %SS %CCC %VVV fill with zeros, single
    // letters do not, %YY keeps two digits. %u shows the next value with the local offset taken off, %U as
    // stored; "%u{...}" does so up to the brace. Throws Exception for a letter repeated too often.
    std::string format(const std::string& pattern) const;

private:
    int64_t microseconds = 0;
};

constexpr DateTime operator+(DateTime time, Duration duration) {
    return time += duration;
}
constexpr DateTime operator-(DateTime time, Duration duration) {
    return time -= duration;
}
constexpr Duration operator-(DateTime later, DateTime earlier) {
    return later.toDuration() - earlier.toDuration();
}

// The plain count of microseconds.
std::ostream& operator<<(std::ostream& stream, DateTime time);

} // namespace Mirath::System
