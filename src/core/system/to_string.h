#pragma once

// Plain text of single values: decimal digits without filling or grouping, whatever the locale.

#include <cstdint>
#include <string>

namespace Mirath::System {

inline std::string toString(int64_t number) {
    return std::to_string(number);
}
inline std::string toString(int32_t number) {
    return std::to_string(number);
}

// White space gives no text.
inline std::string toString(char character) {
    const bool isSpace = character == ' ' || (character >= '\t' && character <= '\r');
    return isSpace ? std::string() : std::string(1, character);
}

} // namespace Mirath::System
