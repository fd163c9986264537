// The text forms of DateTime.
#include "core/system/date_time.h"
#include "core/system/exception.h"
#include "core/system/to_string.h"

#include <algorithm>
#include <utility>

namespace Mirath::System {
namespace {

// One value letter of a pattern: how many letters ask for the zero-filled form, which getter
// answers and what the exception says when the count is wrong.
struct Directive {
    char letter;
    size_t fullWidth;
    bool alwaysStored; // seconds and below do not depend on the zone
    int64_t (DateTime::*getValue)() const;
    const char* refusal;
};

constexpr Directive directives[] = {
    {'C', 3, true, &DateTime::getMillisecond, "Incorrect milliseconds format"},
    {'D', 2, false, &DateTime::getDay, "Incorrect day format"},
    {'H', 2, false, &DateTime::getHour, "Incorrect hour format"},
    {'M', 2, false, &DateTime::getMonth, "Incorrect month format"},
    {'S', 2, true, &DateTime::getSecond, "Incorrect seconds format"},
    {'V', 3, true, &DateTime::getMicrosecond, "Incorrect microseconds format"},
    {'Y', 4, false, &DateTime::getYear, "Incorrect year format"},
    {'m', 2, false, &DateTime::getMinute, "Incorrect minutes format"},
};

// Case matters: 'M' is the month, 'm' the minute. Null sends the caller on to %U, %u and literal
// characters.
const Directive* findDirective(char letter) {
    for (const Directive& directive : directives) {
        if (directive.letter == letter)
            return &directive;
    }
    return nullptr;
}

// Fills with zeros on the left, or drops the leading characters that do not fit.
std::string fitted(const std::string& text, size_t width) {
    if (text.size() < width)
        return std::string(width - text.size(), '0') + text;
    return text.substr(text.size() - width);
}

// Walks the pattern once and appends to text. Values are read from current, and saved is the
// moment to return to; %u and %U replace current, and a closing brace or the next value swaps the
// two back. Keeps a reference to the pattern, which must outlive it.
class Formatter {
public:
    Formatter(DateTime time, const std::string& pattern) : stored(time), pattern(pattern) {
        // The zone is looked up only for patterns that can reach the %u branch.
        if (pattern.find("%u") != std::string::npos)
            withoutOffset = stored - DateTime::getLocalOffset();
    }

    // Moves the text out, so one formatter serves one call.
    std::string run() {
        while (position < pattern.size())
            step();
        return std::move(text);
    }

private:
    void step() {
        const char character = pattern[position];
        if (character == '%')
            return readDirective();
        // Braces only steer the source and are not printed here; "%{" gives a literal one.
        if (character == '}')
            std::swap(current, saved);
        else if (character == ' ')
            text += ' ';
        else if (character != '{')
            text += toString(character);
        ++position;
    }

    void readDirective() {
        // A lone % at the end is dropped.
        if (position + 1 == pattern.size()) {
            ++position;
            return;
        }
        const char letter = pattern[position + 1];
        if (const Directive* directive = findDirective(letter))
            return appendValue(*directive);
        // Stepping past the letter comes first: switchSource looks for the brace at position.
        position += 2;
        if (letter == 'U')
            switchSource(stored);
        else if (letter == 'u')
            switchSource(withoutOffset);
        else
            text += letter;
    }

    void switchSource(DateTime source) {
        saved = std::exchange(current, source);
        const bool opensBraces = position < pattern.size() && pattern[position] == '{';
        isForNextValueOnly = !opensBraces;
    }

    void appendValue(const Directive& directive) {
        const size_t first = position + 1;
        // In "%HH:%mm" the first run ends at the colon, a count of 2; a run that reaches the end
        // gives npos, hence min.
        const size_t end = std::min(pattern.find_first_not_of(directive.letter, first), pattern.size());
        const size_t count = end - first;
        const bool isTwoDigitYear = directive.letter == 'Y' && count == 2;
        if (count != 1 && count != directive.fullWidth && !isTwoDigitYear)
            throw Exception(directive.refusal);

        const DateTime& source = directive.alwaysStored ? stored : current;
        const std::string number = toString((source.*directive.getValue)());
        // For March %M gives "3" and %MM "03"; for 2024 %YY gives "24".
        text += count == 1 ? number : fitted(number, count);
        position = end;
        // Any value uses up a switch without braces, also seconds, which ignore it.
        if (std::exchange(isForNextValueOnly, false))
            std::swap(current, saved);
    }

    // Declared before current and saved, whose initialisers read it.
    const DateTime stored;
    const std::string& pattern;
    DateTime withoutOffset;
    DateTime current = stored;
    DateTime saved = stored;
    bool isForNextValueOnly = false;
    size_t position = 0;
    std::string text;
};

} // namespace

// The member hides the namespace function of the same name, hence the using declaration.
std::string DateTime::toString() const {
    using System::toString;
    return toString(getYear()) + "-" + toString(getMonth()) + "-" + toString(getDay()) + " " +
           toString(getHour()) + ":" + toString(getMinute()) + ":" + toString(getSecond()) + "." +
           toString(getMillisecond()) + "." + toString(getMicrosecond());
}

std::string DateTime::format(const std::string& pattern) const {
    return Formatter(*this, pattern).run();
}

} // namespace Mirath::System
