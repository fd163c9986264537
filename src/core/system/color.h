#pragma once

// A colour packed as 0xAARRGGBB: what layers, widgets and text store, and what crosses to Java as one int.
// A plain value.

#include "core/math/vector.h"
#include "core/system/named_colors.h"

#include <cstdint>
#include <iosfwd>
#include <string>

namespace Mirath::Image {

class Color {
public:
    constexpr Color() = default;
    constexpr explicit Color(std::uint32_t argb) : value(argb) {}
    constexpr Color(unsigned char a, unsigned char r, unsigned char g, unsigned char b)
        : value(std::uint32_t(a) << 24 | std::uint32_t(r) << 16 | std::uint32_t(g) << 8 | b) {}
    // Red, green, blue and alpha from 0 to 1. Channels above 1 wrap.
    explicit Color(const Math::Vector4f& rgba);
    // "RRGGBB" or "RRGGBBAA" in hexadecimal digits. Throws Exception for anything else.
    explicit Color(const std::string& text);

    // The word with red in the top byte, the order in which pixels lie in memory: 0xRRGGBBAA.
    [[nodiscard]] static constexpr Color fromRgba(std::uint32_t rgba) {
        return Color(rgba >> 8 | rgba << 24);
    }
    [[nodiscard]] constexpr std::uint32_t toRgba() const { return value << 8 | value >> 24; }

    [[nodiscard]] constexpr std::uint32_t getValue() const { return value; }
    [[nodiscard]] Math::Vector4f toVector4f() const;
    // "#rrggbbaa"
    [[nodiscard]] std::string toHexString() const;

    constexpr bool operator==(const Color&) const = default;

#define MIRATH_DECLARE_COLOR(name, argb) static const Color name;
    MIRATH_NAMED_COLORS(MIRATH_DECLARE_COLOR)
#undef MIRATH_DECLARE_COLOR

private:
    std::uint32_t value = 0;
};

// Constants of the compiler: usable before and after `main`.
#define MIRATH_DEFINE_COLOR(name, argb) inline constexpr Color Color::name{std::uint32_t(argb)};
MIRATH_NAMED_COLORS(MIRATH_DEFINE_COLOR)
#undef MIRATH_DEFINE_COLOR

// The form of `toHexString`. Unreadable text gives the transparent colour and a failed stream.
std::ostream& operator<<(std::ostream& stream, const Color& color);
std::istream& operator>>(std::istream& stream, Color& color);

} // namespace Mirath::Image
