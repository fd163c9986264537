#pragma once

// The check before each call that has the driver make room for a picture. Any thread.

#include "image/picture_limits.h"
#include "renderer/exception.h"

#include <string>

namespace Mirath::GraphicsEngine {

inline void checkPictureSize(std::uint64_t width, std::uint64_t height) {
    if (!Image::isWithinPictureLimits(width, height))
        throw Exception(Exception::ArgumentOutOfRange, "A picture of " + std::to_string(width) + " x " +
                                                           std::to_string(height) + " is too large");
}

} // namespace Mirath::GraphicsEngine
