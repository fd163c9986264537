#pragma once

// How large a picture may be that is given memory or handed to the driver. A driver's own limits do not
// serve: its largest square takes gigabytes, and some lay out the mipmap levels before they check the sides,
// which overruns their stack.

#include <cstdint>

namespace Mirath::Image {

[[nodiscard]] constexpr bool isWithinPictureLimits(std::uint64_t width, std::uint64_t height) {
    constexpr std::uint64_t longestSide = 1 << 14;
    constexpr std::uint64_t mostPixels = 1 << 26;
    return width <= longestSide && height <= longestSide && width * height <= mostPixels;
}

} // namespace Mirath::Image
