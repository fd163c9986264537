/*
 * Turns calendar fields, time_t values and the system clock into one signed count of microseconds
 * and takes the fields back out. Creation checks the fields first, then adds day number and time
 * of day as durations. For reading, year, month and day go through dateOf, and the time of day
 * comes from remainders. Both ways drop the sign, so a negative moment shows the fields of its
 * positive mirror, and getYear alone puts the sign back.
 */
#include "core/system/date_time.h"

#include "core/system/calendar.h"
#include "core/system/exception.h"
#include "core/system/to_string.h"

#include <cstdlib>
#include <ostream>

namespace Mirath::System {
namespace {

void refuse(const std::string& reason) {
    throw Exception("Create date and time, invalid argument: " + reason);
}

// Lower limits are checked for every field, upper ones only for year and month: the month goes to
// dayOfCalendarDate as it is, while days and smaller units are added up and carry over.
void checkCalendarFields(int64_t year, int64_t month, int64_t day, int64_t hour, int64_t minute,
                         int64_t second, int64_t millisecond, int64_t microsecond) {
    // The last representable moment falls inside this year, so the year is excluded as a whole.
    const int64_t endYear = DateTime::max().getYear();
    if (year < 0 || year >= endYear)
        refuse("Year " + toString(year) + " is out of range [0, " + toString(endYear) + ").");
    if (month < 1 || month > 12)
        refuse("Month " + toString(month) + " is out of range [1, 12]");
    if (day < 1)
        refuse("Day " + toString(day) + " is zero or negative.");
    if (hour < 0)
        refuse("Hour " + toString(hour) + " is negative.");
    if (minute < 0)
        refuse("Minutes " + toString(minute) + "are negative.");
    if (second < 0)
        refuse("Seconds " + toString(second) + " are negative.");
    if (millisecond < 0)
        refuse("Milliseconds " + toString(millisecond) + " are negative.");
    if (microsecond < 0)
        refuse("Microseconds " + toString(microsecond) + " are negative.");
}

// toDays truncates towards zero, so -1.5 days and 1.5 days both give day 1.
CalendarDate dateOf(Duration sinceYearZero) {
    return calendarDateOfDay(std::abs(sinceYearZero.toDays()));
}

} // namespace

DateTime DateTime::now() {
    // One reading of one clock: seconds and microseconds taken from two clocks can lie a second apart.
    timespec time{};
    clock_gettime(CLOCK_REALTIME, &time);
    return fromTimeT(time.tv_sec) + Duration(time.tv_nsec / 1000);
}

DateTime DateTime::fromTimeT(std::time_t time) {
    return DateTime(getUnixEpoch() + Duration::fromSeconds(time));
}

DateTime DateTime::create(int64_t year, int64_t month, int64_t day, int64_t hour, int64_t minute,
                          int64_t second, int64_t millisecond, int64_t microsecond) {
    checkCalendarFields(year, month, day, hour, minute, second, millisecond, microsecond);
    // Counts from the first of the month, so February 30, 2023 becomes February 1 plus 29 days,
    // March 2.
    const int64_t days = dayOfCalendarDate({year, month, 1}) + day - 1;
    return DateTime(Duration::fromDays(days) + Duration::fromHours(hour) + Duration::fromMinutes(minute) +
                    Duration::fromSeconds(second) + Duration::fromMilliseconds(millisecond) +
                    Duration(microsecond));
}

DateTime DateTime::createWithLocalOffset(int64_t year, int64_t month, int64_t day, int64_t hour,
                                         int64_t minute, int64_t second, int64_t millisecond,
                                         int64_t microsecond) {
    // Adds the offset in force at the call, whatever the given date: 10:00 with an offset of two
    // hours gives 12:00.
    return create(year, month, day, hour, minute, second, millisecond, microsecond) + getLocalOffset();
}

DateTime DateTime::createNegative(int64_t year, int64_t month, int64_t day, int64_t hour, int64_t minute,
                                  int64_t second, int64_t millisecond, int64_t microsecond) {
    const DateTime mirrored = create(year, month, day, hour, minute, second, millisecond, microsecond);
    return DateTime(-mirrored.microseconds);
}

Duration DateTime::getLocalOffset() {
    const std::time_t now = std::time(nullptr);
    tm local{};
    tzset(); // localtime_r alone would miss a change of the zone
    // Without a readable local time the offset is zero, as if the zone were UTC.
    if (!localtime_r(&now, &local))
        return Duration();
    return Duration::fromSeconds(local.tm_gmtoff);
}

int64_t DateTime::getYear() const {
    const int64_t year = dateOf(toDuration()).year;
    return microseconds > 0 ? year : -year;
}

int64_t DateTime::getMonth() const {
    // Zero means no date, so month and day answer 0, outside their usual range from 1.
    return microseconds == 0 ? 0 : dateOf(toDuration()).month;
}

int64_t DateTime::getDay() const {
    return microseconds == 0 ? 0 : dateOf(toDuration()).day;
}

int64_t DateTime::getHour() const {
    return std::abs(toDuration().toHours() % 24);
}

int64_t DateTime::getMinute() const {
    // A remainder takes the sign of the dividend: -90 minutes leave -30, shown as 30.
    return std::abs(toDuration().toMinutes() % 60);
}

int64_t DateTime::getSecond() const {
    return std::abs(toDuration().toSeconds() % 60);
}

int64_t DateTime::getMillisecond() const {
    return std::abs(toDuration().toMilliseconds() % 1000);
}

int64_t DateTime::getMicrosecond() const {
    return std::abs(microseconds % 1000);
}

bool DateTime::isLeapYear() const {
    // A mirrored year keeps its sign here, so it is a leap year only as a multiple of 400.
    const int64_t year = getYear();
    return year % 400 == 0 || (year % 4 == 0 && year % 100 > 0);
}

std::ostream& operator<<(std::ostream& stream, DateTime time) {
    return stream << time.toDuration().toMicroseconds();
}

} // namespace Mirath::System
