#pragma once

// Decodes compressed textures with the machine's OpenGL ES driver, for comparison.

#include <array>
#include <cstdint>
#include <vector>

namespace Mirath {

using FloatPixel = std::array<float, 4>; // red, green, blue, alpha

// What shaders see of a texture, in the order of its rows.
[[nodiscard]] std::vector<FloatPixel> decodeWithDriver(uint32_t code, int width, int height,
                                                       const void* blocks, uint64_t size);

} // namespace Mirath
