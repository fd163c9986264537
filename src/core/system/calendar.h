#pragma once

// The Gregorian calendar, extended backwards, in days since 0000-01-01.

#include <cstdint>

namespace Mirath::System {

struct CalendarDate {
    int64_t year;
    int64_t month; // 1 to 12
    int64_t day;   // 1 to 31

    constexpr bool operator==(const CalendarDate&) const = default;
};

// Both directions count years from March 1: a leap day is then the last day of its year and no month before
// it moves. One 400-year cycle is added at first and taken off at the end, which keeps every number positive.
inline constexpr int64_t daysPerCycle = 146097;
inline constexpr int64_t daysBeforeMarch = 60; // year 0 is a leap year

constexpr int64_t dayOfCalendarDate(const CalendarDate& date) {
    const int64_t marchYear = date.year + 400 - (date.month <= 2 ? 1 : 0);
    const int64_t marchMonth = (date.month + 9) % 12;
    const int64_t dayOfYear = (153 * marchMonth + 2) / 5 + date.day - 1;
    const int64_t leapDays = marchYear / 4 - marchYear / 100 + marchYear / 400;
    return 365 * marchYear + leapDays + dayOfYear + daysBeforeMarch - daysPerCycle;
}

constexpr CalendarDate calendarDateOfDay(int64_t day) {
    const int64_t shifted = day - daysBeforeMarch + daysPerCycle;
    const int64_t cycle = shifted / daysPerCycle;
    const int64_t dayOfCycle = shifted % daysPerCycle;
    const int64_t yearOfCycle =
        (dayOfCycle - dayOfCycle / 1460 + dayOfCycle / 36524 - dayOfCycle / 146096) / 365;
    const int64_t dayOfYear = dayOfCycle - (365 * yearOfCycle + yearOfCycle / 4 - yearOfCycle / 100);
    const int64_t marchMonth = (5 * dayOfYear + 2) / 153;

    const int64_t month = marchMonth < 10 ? marchMonth + 3 : marchMonth - 9;
    const int64_t year = (cycle - 1) * 400 + yearOfCycle + (month <= 2 ? 1 : 0);
    return {year, month, dayOfYear - (153 * marchMonth + 2) / 5 + 1};
}

} // namespace Mirath::System
