#pragma once

// The pixel of ColorConfig::RGB565 that is nearest to a colour of 8 bits a channel.

#include <cstdint>

namespace Mirath::Image {

[[nodiscard]] constexpr std::uint16_t toRGB565(std::uint8_t red, std::uint8_t green, std::uint8_t blue) {
    const auto scale = [](unsigned channel, unsigned largest) { return (channel * largest + 127) / 255; };
    return static_cast<std::uint16_t>(scale(red, 31) << 11 | scale(green, 63) << 5 | scale(blue, 31));
}

} // namespace Mirath::Image
