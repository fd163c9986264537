#pragma once

// Single characters in UTF-8 and UTF-16: the steps of which every conversion of text is made, the strict ones
// and those from and to Java's modified UTF-8. No state is kept.

#include <bit>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Mirath::System::Unicode {

inline constexpr std::uint32_t lastCodePoint = 0x10FFFF;

[[nodiscard]] constexpr bool isHighSurrogate(std::uint32_t unit) {
    return unit >= 0xD800 && unit <= 0xDBFF;
}

[[nodiscard]] constexpr bool isLowSurrogate(std::uint32_t unit) {
    return unit >= 0xDC00 && unit <= 0xDFFF;
}

[[nodiscard]] constexpr bool isSurrogate(std::uint32_t unit) {
    return isHighSurrogate(unit) || isLowSurrogate(unit);
}

[[nodiscard]] constexpr std::uint32_t joinSurrogates(std::uint32_t high, std::uint32_t low) {
    return 0x10000 + ((high - 0xD800) << 10) + (low - 0xDC00);
}

// Hands the one or two UTF-16 units of a character to `use`.
template <typename Use>
constexpr void forEachUnit(std::uint32_t code, Use use) {
    if (code < 0x10000) {
        use(static_cast<char16_t>(code));
        return;
    }
    use(static_cast<char16_t>(0xD800 + ((code - 0x10000) >> 10)));
    use(static_cast<char16_t>(0xDC00 + (code & 0x3FF)));
}

struct Sequence {
    std::uint32_t code = 0;
    std::size_t length = 1;

    // Neither of what only the modified form allows: a single surrogate, or zero in two bytes.
    [[nodiscard]] constexpr bool isStandard() const {
        return !isSurrogate(code) && (code != 0 || length == 1);
    }
};

// The first sequence of a text that is not empty, if either UTF-8 or its modified form allows it.
[[nodiscard]] constexpr std::optional<Sequence> readSequence(std::string_view text) {
    const auto lead = static_cast<std::uint8_t>(text.front());
    const auto length = static_cast<std::size_t>(std::countl_one(lead));
    if (length == 0)
        return Sequence{lead, 1};
    if (length == 1 || length > 4 || length > text.size())
        return std::nullopt;

    std::uint32_t code = lead & (0x7FU >> length);
    for (const char byte : text.substr(1, length - 1)) {
        if ((byte & 0xC0) != 0x80)
            return std::nullopt;
        code = code << 6 | static_cast<std::uint32_t>(byte & 0x3F);
    }
    constexpr std::uint32_t smallestOfLength[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isModifiedZero = length == 2 && code == 0;
    if ((code < smallestOfLength[length] && !isModifiedZero) || code > lastCodePoint)
        return std::nullopt;
    return Sequence{code, length};
}

// The shortest sequence for `code`, which may be a surrogate.
inline void appendSequence(std::string& text, std::uint32_t code) {
    if (code < 0x80) {
        text += static_cast<char>(code);
        return;
    }
    const int length = code < 0x800 ? 2 : code < 0x10000 ? 3 : 4;
    const std::uint32_t leadMark = 0xF00 >> length & 0xFF;
    text += static_cast<char>(leadMark | code >> 6 * (length - 1));
    for (int i = length - 2; i >= 0; --i)
        text += static_cast<char>(0x80 | (code >> 6 * i & 0x3F));
}

} // namespace Mirath::System::Unicode
