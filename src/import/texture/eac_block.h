#pragma once

// Decodes one EAC block, which holds a single channel, as OpenGL ES 3.0 defines it. Pure functions: each
// writes one byte of every texel.

#include "import/texture/block_texels.h"

namespace Mirath {

// The alpha of ETC2 colours.
void decodeEacAlpha(const uint8_t* block, unsigned channel, const BlockTexels& texels);
// The upper eight of eleven bits.
void decodeEac11(const uint8_t* block, unsigned channel, const BlockTexels& texels);
// The same for signed values: bytes from -127 to 127.
void decodeSignedEac11(const uint8_t* block, unsigned channel, const BlockTexels& texels);

} // namespace Mirath
