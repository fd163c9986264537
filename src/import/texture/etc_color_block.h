#pragma once

// Decodes the colours of one ETC1 or ETC2 block as OpenGL ES 3.0 defines them. Pure functions.

#include "import/texture/block_texels.h"

namespace Mirath {

// Texels of 3 bytes get red, green and blue, those of 4 bytes an alpha of 255, too.
void decodeEtcColors(const uint8_t* block, const BlockTexels& texels);
// For texels of 4 bytes, each opaque or transparent black.
void decodeEtcColorsWithHoles(const uint8_t* block, const BlockTexels& texels);

} // namespace Mirath
