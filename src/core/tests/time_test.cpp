#include "core/system/date_time.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>
#include <sstream>

namespace Mirath::System {
namespace {

class InZone {
public:
    explicit InZone(const char* zone) { set(zone); }
    ~InZone() { set("UTC"); }

private:
    static void set(const char* zone) {
        setenv("TZ", zone, 1);
        tzset();
    }
};

Duration systemClock() {
    timespec time{};
    clock_gettime(CLOCK_REALTIME, &time);
    return DateTime::getUnixEpoch() + Duration(time.tv_sec * 1000000 + time.tv_nsec / 1000);
}

DateTime date(int64_t year, int64_t month, int64_t day, int64_t hour = 0, int64_t minute = 0,
              int64_t second = 0, int64_t millisecond = 0, int64_t microsecond = 0) {
    return DateTime::create(year, month, day, hour, minute, second, millisecond, microsecond);
}

} // namespace

TEST(Duration, LimitsHoldWhereTimeWouldWrap) {
    EXPECT_EQ(DateTime::now() + Duration::max(), DateTime::max());
    EXPECT_EQ(Duration(-2) - Duration::max(), Duration::min());
    EXPECT_EQ(Duration(1) - Duration::min(), Duration::max());
    EXPECT_EQ(Duration::max() * 2.0f, Duration::max());
    EXPECT_EQ(Duration::min() / 0.5f, Duration::min());
}

TEST(Duration, UnitsTruncateTowardsZeroAndScalingIsSinglePrecision) {
    EXPECT_EQ(Duration::fromMilliseconds(-1500).toSeconds(), -1);
    EXPECT_EQ(Duration(-1999).toMilliseconds(), -1);
    EXPECT_EQ((Duration(16777219) * 1.0f).toMicroseconds(), 16777220);
    EXPECT_EQ((1.5f * Duration(-3)).toMicroseconds(), -4);
}

TEST(Duration, StreamsCarryMicroseconds) {
    std::stringstream stream;
    stream << Duration::fromMilliseconds(-2) << " x";
    Duration read(7);
    stream >> read;
    EXPECT_EQ(read, Duration(-2000));
    stream >> read;
    EXPECT_TRUE(stream.fail());
    EXPECT_EQ(read, Duration());
}

TEST(Duration, Text) {
    const Duration duration = Duration::fromDays(1) + Duration::fromHours(2) + Duration::fromMinutes(3) +
                              Duration::fromSeconds(4) + Duration(5);
    EXPECT_EQ(duration.toString(), "0 1 2:3:4.0.5");

    struct {
        Duration duration;
        const char* pattern;
        const char* text;
    } cases[] = {
        {Duration::fromSeconds(3725), "%h:%m:%s", "01:02:05"},
        {Duration::fromSeconds(3725), "%hh %H %M %S %C %U", "01h 1 62 3725 3725000 3725000000"},
        {Duration::fromDays(800) + Duration(12034), "%y %d %D %c %u", "2 70 800 12 34"},
        {Duration::fromSeconds(-65), "%m:%s", "0-1:0-5"},
        {Duration(), "%x\t100%% {%", "x100% {"},
    };
    for (const auto& [value, pattern, text] : cases)
        EXPECT_EQ(value.format(pattern), text) << pattern;
}

TEST(DateTime, NowIsTheSystemClockInEveryZone) {
    for (const char* zone : {"Asia/Seoul", "Europe/Berlin"}) {
        const InZone here(zone);
        DateTime previous;
        for (int i = 0; i < 200000; ++i) {
            const Duration before = systemClock();
            const DateTime now = DateTime::now();
            const Duration after = systemClock();
            ASSERT_LE(before, now.toDuration()) << zone;
            ASSERT_LE(now.toDuration(), after) << zone;
            ASSERT_LE(previous, now) << zone;
            previous = now;
        }
    }
    const InZone here("Asia/Seoul");
    EXPECT_EQ(DateTime::fromTimeT(0), date(1970, 1, 1));
    EXPECT_EQ(DateTime::getLocalOffset(), Duration::fromHours(9));
    EXPECT_EQ(DateTime::createWithLocalOffset(2017, 1, 1, 0, 0, 0, 0, 0), date(2017, 1, 1, 9));
}

TEST(DateTime, EveryDayAgreesWithTheSystemCalendar) {
    constexpr std::time_t secondsPerDay = 86400;
    const std::time_t firstDay = -719528 * secondsPerDay;
    for (std::time_t day = 1; day < 2401 * 366; ++day) {
        const std::time_t time = firstDay + day * secondsPerDay;
        tm expected{};
        gmtime_r(&time, &expected);
        const DateTime value = DateTime::fromTimeT(time);
        ASSERT_EQ(value.getYear(), expected.tm_year + 1900) << day;
        ASSERT_EQ(value.getMonth(), expected.tm_mon + 1) << day;
        ASSERT_EQ(value.getDay(), expected.tm_mday) << day;
        ASSERT_EQ(date(value.getYear(), value.getMonth(), value.getDay()), value) << day;
    }
}

TEST(DateTime, LargeFieldsCarryOver) {
    EXPECT_EQ(date(2017, 1, 32), date(2017, 2, 1));
    EXPECT_EQ(date(2017, 12, 31, 24), date(2018, 1, 1));
    EXPECT_EQ(date(2017, 1, 1, 0, 0, 0, 0, 3600000000), date(2017, 1, 1, 1));
}

TEST(DateTime, ZeroAndNegativeValues) {
    const DateTime zero;
    EXPECT_EQ(zero.toString(), "0-0-0 0:0:0.0.0");
    EXPECT_EQ(DateTime(-Duration::fromDays(1).toMicroseconds()).toString(), "0-1-2 0:0:0.0.0");

    const DateTime mirrored = DateTime::createNegative(4, 1, 1, 5, 6, 7, 8, 9);
    EXPECT_EQ(mirrored.toString(), "-4-1-1 5:6:7.8.9");
    EXPECT_FALSE(mirrored.isLeapYear());
    EXPECT_TRUE(date(4, 1, 1).isLeapYear());
    EXPECT_TRUE(DateTime::createNegative(400, 1, 1, 0, 0, 0, 0, 0).isLeapYear());
    EXPECT_FALSE(date(2100, 1, 1).isLeapYear());
    EXPECT_EQ(DateTime::max().format("%Y-%M-%D"), "292277-1-9");
    EXPECT_EQ(DateTime::min().format("%Y-%M-%D"), "-292277-1-9");
}

TEST(DateTime, RefusesFieldsOutOfRange) {
    const std::string start = "Create date and time, invalid argument: ";
    EXPECT_EQ(refusalOf([] { date(-1, 13, 1); }), start + "Year -1 is out of range [0, 292277).");
    EXPECT_EQ(refusalOf([] { date(292277, 1, 1); }), start + "Year 292277 is out of range [0, 292277).");
    EXPECT_EQ(refusalOf([] { date(2017, 13, 0); }), start + "Month 13 is out of range [1, 12]");
    EXPECT_EQ(refusalOf([] { date(2017, 1, 0); }), start + "Day 0 is zero or negative.");
    EXPECT_EQ(refusalOf([] { date(2017, 1, 1, -1); }), start + "Hour -1 is negative.");
    EXPECT_EQ(refusalOf([] { date(2017, 1, 1, 0, -1); }), start + "Minutes -1are negative.");
    EXPECT_EQ(refusalOf([] { date(2017, 1, 1, 0, 0, -1); }), start + "Seconds -1 are negative.");
    EXPECT_EQ(refusalOf([] { date(2017, 1, 1, 0, 0, 0, -1); }), start + "Milliseconds -1 are negative.");
    EXPECT_EQ(refusalOf([] { date(2017, 1, 1, 0, 0, 0, 0, -1); }), start + "Microseconds -1 are negative.");
}

TEST(DateTime, TextAfterAPattern) {
    const InZone here("Asia/Seoul");
    const DateTime time = date(2017, 10, 11, 9, 5, 3, 7, 20);
    EXPECT_EQ(time.toString(), "2017-10-11 9:5:3.7.20");

    struct {
        const char* pattern;
        const char* text;
    } cases[] = {
        {"%YYYY-%MM-%DD %HH:%mm:%SS.%CCC", "2017-10-11 09:05:03.007"},
        {"%YY %Y %M %D %H:%m:%S.%C.%V %VVV", "17 2017 10 11 9:5:3.7.20 020"},
        {"%u%HH %HH", "00 09"},
        {"%u{%HH %HH} %HH", "00 00 09"},
        {"%u{%HH %U%HH %HH}%HH", "00 09 0009"},
        {"}%H{\t%%%y%", "9%y"},
    };
    for (const auto& [pattern, text] : cases)
        EXPECT_EQ(time.format(pattern), text) << pattern;

    EXPECT_EQ(date(5, 1, 1).format("%YY %YYYY"), "05 0005");
    EXPECT_EQ(date(12345, 1, 1).format("%YYYY"), "2345");
}

TEST(DateTime, RefusesPatternsWithTooManyLetters) {
    struct {
        const char* pattern;
        const char* message;
    } cases[] = {
        {"%CC", "Incorrect milliseconds format"}, {"%DDD", "Incorrect day format"},
        {"%HHH", "Incorrect hour format"},        {"%MMM", "Incorrect month format"},
        {"%SSS", "Incorrect seconds format"},     {"%VV", "Incorrect microseconds format"},
        {"%YYY", "Incorrect year format"},        {"%mmm", "Incorrect minutes format"},
    };
    for (const auto& [pattern, message] : cases)
        EXPECT_EQ(refusalOf([&pattern = pattern] { DateTime(1).format(pattern); }), message);
}

} // namespace Mirath::System
