/*
 * Decodes a picture block by block: a decoder chosen once by the format's code fills a tile of 4
 * by 4 texels, whose rows are then copied to their place in the picture. The format sets how far
 * the input advances for each block, the caller's pixel size how wide the texels are. So a picture
 * can go into pixels with more channels than it has.
 */
#include "import/texture/etc_decoder.h"

#include "import/texture/eac_block.h"
#include "import/texture/etc_color_block.h"
#include "renderer/gl_loader/gl.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace Mirath::EtcDecoder {

namespace {

constexpr std::size_t half = 8; // bytes of a block of 16 that hold its first channel

struct BlockDecoder {
    std::size_t blockSize;
    void (*decode)(const uint8_t* block, const BlockTexels& texels);
};

template <auto DECODE_CHANNEL>
constexpr BlockDecoder oneChannel{
    half, [](const uint8_t* block, const BlockTexels& texels) { DECODE_CHANNEL(block, 0, texels); }};

template <auto DECODE_CHANNEL>
constexpr BlockDecoder twoChannels{2 * half, [](const uint8_t* block, const BlockTexels& texels) {
                                       DECODE_CHANNEL(block, 0, texels);
                                       DECODE_CHANNEL(block + half, 1, texels);
                                   }};

void decodeColorsAndAlpha(const uint8_t* block, const BlockTexels& texels) {
    // The colours have to come first: they set the alpha of 4-byte texels to 255, which the second
    // call replaces. Needs texels of 4 bytes.
    decodeEtcColors(block + half, texels);
    decodeEacAlpha(block, 3, texels);
}

// Codes without a case get the plain colour decoder, so callers have to check the code before, as
// softwareDecompress does.
BlockDecoder findDecoder(uint32_t code) {
    switch (code) {
    case GL_COMPRESSED_R11_EAC:
        return oneChannel<decodeEac11>;
    case GL_COMPRESSED_SIGNED_R11_EAC:
        return oneChannel<decodeSignedEac11>;
    case GL_COMPRESSED_RG11_EAC:
        return twoChannels<decodeEac11>;
    case GL_COMPRESSED_SIGNED_RG11_EAC:
        return twoChannels<decodeSignedEac11>;
    case GL_COMPRESSED_RGB8_PUNCHTHROUGH_ALPHA1_ETC2:
        return {half, decodeEtcColorsWithHoles};
    case GL_COMPRESSED_RGBA8_ETC2_EAC:
        return {2 * half, decodeColorsAndAlpha};
    default: // ETC2 reads ETC1, too
        return {half, decodeEtcColors};
    }
}

} // namespace

void decode(uint32_t code, const uint8_t* blocks, uint8_t* pixels, uint32_t width, uint32_t height,
            std::size_t pixelSize) {
    constexpr uint32_t sideLength = BlockTexels::sideLength;
    const BlockDecoder decoder = findDecoder(code);
    // Cleared once and used for all blocks. Decoders don't touch the bytes of channels they lack,
    // so these stay 0.
    std::array<uint8_t, BlockTexels::largestSize> tile{};
    const BlockTexels texels{tile.data(), pixelSize};
    for (uint32_t top = 0; top < height; top += sideLength)
        for (uint32_t left = 0; left < width; left += sideLength, blocks += decoder.blockSize) {
            decoder.decode(blocks, texels);
            // Blocks may stick out at the right and lower edges. At width 6, the second block of a
            // row gives 2 of its 4 columns, while the input still advances by a whole block.
            const std::size_t rowSize = std::min(sideLength, width - left) * pixelSize;
            for (uint32_t row = 0; row < std::min(sideLength, height - top); ++row) {
                const uint64_t place = uint64_t(top + row) * width + left;
                std::memcpy(pixels + place * pixelSize, texels.at(0, row), rowSize);
            }
        }
}

} // namespace Mirath::EtcDecoder
