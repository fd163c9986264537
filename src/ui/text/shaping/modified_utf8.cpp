#include "ui/text/shaping/modified_utf8.h"

#include "ui/base/exception.h"

#include <bit>
#include <cstdint>

namespace Mirath::UIEngine {

namespace {

[[noreturn]] void refuse() {
    throw Exception("TextShaperAndroid: Couldn't convert from Modified UTF8 to UTF16.");
}

// Takes one sequence off the front of a text that is not empty.
uint32_t takeSequence(std::string_view& text) {
    constexpr uint32_t smallestOfLength[] = {0, 0, 0x80, 0x800, 0x10000};
    const auto lead = uint8_t(text.front());
    const auto length = std::size_t(std::countl_one(lead));
    if (length == 0) {
        text.remove_prefix(1);
        return lead;
    }
    if (length == 1 || length > 4 || length > text.size())
        refuse();

    uint32_t value = lead & (0x7FU >> length);
    for (const char byte : text.substr(1, length - 1)) {
        if ((byte & 0xC0) != 0x80)
            refuse();
        value = value << 6 | uint32_t(byte & 0x3F);
    }
    const bool isModifiedZero = length == 2 && value == 0;
    if ((value < smallestOfLength[length] && !isModifiedZero) || value > 0x10FFFF)
        refuse();
    text.remove_prefix(length);
    return value;
}

} // namespace

std::u16string decodeModifiedUtf8(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    while (!text.empty()) {
        const uint32_t value = takeSequence(text);
        if (value < 0x10000) {
            units.push_back(char16_t(value));
            continue;
        }
        units.push_back(char16_t(0xD800 + ((value - 0x10000) >> 10)));
        units.push_back(char16_t(0xDC00 + (value & 0x3FF)));
    }
    return units;
}

} // namespace Mirath::UIEngine
