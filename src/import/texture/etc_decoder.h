#pragma once

// Decodes whole pictures of the ETC and EAC formats. A pure function.

#include <cstddef>
#include <cstdint>

namespace Mirath::EtcDecoder {

// Writes packed rows, the top one first. Bytes of a pixel that the format has no channel for become 0. `code`
// is one of the decodable ETC or EAC formats and `blocks` holds all of the picture's blocks.
void decode(uint32_t code, const uint8_t* blocks, uint8_t* pixels, uint32_t width, uint32_t height,
            std::size_t pixelSize);

} // namespace Mirath::EtcDecoder
