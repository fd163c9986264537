#pragma once

// Which records reach standard error. Written like the device's own log filter: blank-separated
// TAG:LEVEL pairs with the levels V D I W E F S, where * stands for every other tag, for example
// "libZel.Surface:D *:W". Without any text, or for a tag nothing speaks of, everything passes. The log makes
// one for the process and never changes it; any thread.

#include <map>
#include <string>

namespace platform {

class LogFilter {
public:
    explicit LogFilter(const char* text);

    [[nodiscard]] bool passes(const std::string& tag, int priority) const;

private:
    std::map<std::string, int, std::less<>> levels;
};

} // namespace platform
