/*
 * Reads the monotonic clock, scales durations and turns them into text and back. format copies the
 * pattern and hands the letter after a % to directiveText, where capital letters give the whole
 * span in one unit and small ones, apart from %y, the rest left by the next larger unit. Years
 * count 365 days throughout.
 */
#include "core/system/duration.h"

#include "core/math/saturate.h"
#include "core/system/to_string.h"

#include <ctime>
#include <istream>
#include <ostream>

namespace Mirath::System {
namespace {

std::string filledToTwo(int64_t number) {
    return (number <= 9 ? "0" : "") + toString(number);
}

// 3725 seconds give 62 for %M but 02 for %m, since 62 % 60 is 2; %h gives 01 and %s 05.
std::string directiveText(const Duration& duration, char directive) {
    switch (directive) {
    case 'C':
        return toString(duration.toMilliseconds());
    case 'D':
        return toString(duration.toDays());
    case 'H':
        return toString(duration.toHours());
    case 'M':
        return toString(duration.toMinutes());
    case 'S':
        return toString(duration.toSeconds());
    case 'U':
        return toString(duration.toMicroseconds());
    case 'c':
        return toString(duration.toMilliseconds() % 1000);
    case 'd':
        return toString(duration.toDays() % 365);
    case 'h':
        return filledToTwo(duration.toHours() % 24);
    case 'm':
        return filledToTwo(duration.toMinutes() % 60);
    case 's':
        return filledToTwo(duration.toSeconds() % 60);
    case 'u':
        return toString(duration.toMicroseconds() % 1000);
    case 'y':
        return toString(duration.toYears());
    // Also makes "%%" a literal percent sign.
    default:
        return std::string(1, directive);
    }
}

} // namespace

Duration Duration::monotonicNow() {
    timespec time{};
    clock_gettime(CLOCK_MONOTONIC, &time);
    return fromSeconds(time.tv_sec) + Duration(time.tv_nsec / 1000);
}

Duration& Duration::operator*=(float factor) {
    // A float holds 24 significant bits: 16777217 microseconds, under 17 seconds, times 1 come
    // back as 16777216.
    microseconds = Math::saturate<int64_t>(static_cast<float>(microseconds) * factor);
    return *this;
}

Duration& Duration::operator/=(float divisor) {
    microseconds = Math::saturate<int64_t>(static_cast<float>(microseconds) / divisor);
    return *this;
}

std::string Duration::toString() const {
    using System::toString;
    return toString(toYears()) + " " + toString(toDays() % 365) + " " + toString(toHours() % 24) + ":" +
           toString(toMinutes() % 60) + ":" + toString(toSeconds() % 60) + "." +
           toString(toMilliseconds() % 1000) + "." + toString(microseconds % 1000);
}

std::string Duration::format(const std::string& pattern) const {
    std::string text;
    // The branch for % advances position itself to take its letter; a % at the very end adds
    // nothing.
    for (size_t position = 0; position < pattern.size(); ++position) {
        const char character = pattern[position];
        if (character == ' ')
            text += ' ';
        else if (character != '%')
            text += System::toString(character);
        else if (++position < pattern.size())
            text += directiveText(*this, pattern[position]);
    }
    return text;
}

std::ostream& operator<<(std::ostream& stream, Duration duration) {
    return stream << duration.toMicroseconds();
}

std::istream& operator>>(std::istream& stream, Duration& duration) {
    // Without a readable number the duration becomes zero, so callers tell failure by the stream,
    // not by the value.
    int64_t microseconds = 0;
    stream >> microseconds;
    duration = Duration(microseconds);
    return stream;
}

} // namespace Mirath::System
