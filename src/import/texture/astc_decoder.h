#pragma once

// Decodes pictures of the ASTC format. Any thread; decodings don't disturb each other.

#include <cstddef>
#include <cstdint>

namespace Mirath::AstcDecoder {

// Writes packed rows of 8-bit RGBA, the top one first, or last with `flip`. `size` is the number of bytes
// that `blocks` holds. Throws Image::Exception when the codec fails.
void decode(const uint8_t* blocks, std::size_t size, uint8_t* pixels, uint32_t width, uint32_t height,
            uint32_t blockX, uint32_t blockY, bool flip = false);

} // namespace Mirath::AstcDecoder
