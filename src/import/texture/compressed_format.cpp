/*
 * Finds what is known of a compressed format by its code and works out how many bytes a picture
 * takes. S3TC, ATC, ETC and EAC formats come from a table; ASTC codes run in two unbroken rows, so
 * findAstcFormat computes their block shape from the distance to the first code.
 */
#include "import/texture/compressed_format.h"

#include "renderer/gl_loader/gl.h"

namespace Mirath {

namespace {

using Image::ColorConfig;

constexpr BlockFootprint fourByFour{4, 4};

// These can't be decoded in software, unlike those from makeEtc.
constexpr CompressedFormat makeSampledOnly(uint32_t code, uint8_t blockSize) {
    return {code, fourByFour, blockSize, ColorConfig::RGBA, ColorConfig::Byte, false};
}

constexpr CompressedFormat makeEtc(uint32_t code, uint8_t blockSize, ColorConfig::Space space,
                                   ColorConfig::Format format = ColorConfig::Byte) {
    return {code, fourByFour, blockSize, space, format, true};
}

constexpr CompressedFormat formats[] = {
    makeSampledOnly(GL_COMPRESSED_RGB_S3TC_DXT1_EXT, 8),
    makeSampledOnly(GL_COMPRESSED_RGBA_S3TC_DXT1_EXT, 8),
    makeSampledOnly(GL_COMPRESSED_RGBA_S3TC_DXT3_EXT, 16),
    makeSampledOnly(GL_COMPRESSED_RGBA_S3TC_DXT5_EXT, 16),
    makeSampledOnly(GL_ATC_RGBA_INTERPOLATED_ALPHA_AMD, 16),
    makeSampledOnly(GL_ATC_RGB_AMD, 8),
    makeSampledOnly(GL_ATC_RGBA_EXPLICIT_ALPHA_AMD, 16),
    makeEtc(GL_ETC1_RGB8_OES, 8, ColorConfig::RGB),
    makeEtc(GL_COMPRESSED_R11_EAC, 8, ColorConfig::R),
    makeEtc(GL_COMPRESSED_SIGNED_R11_EAC, 8, ColorConfig::R, ColorConfig::SignedByte),
    makeEtc(GL_COMPRESSED_RG11_EAC, 16, ColorConfig::RG),
    makeEtc(GL_COMPRESSED_SIGNED_RG11_EAC, 16, ColorConfig::RG, ColorConfig::SignedByte),
    makeEtc(GL_COMPRESSED_RGB8_ETC2, 8, ColorConfig::RGB),
    makeEtc(GL_COMPRESSED_RGB8_PUNCHTHROUGH_ALPHA1_ETC2, 8, ColorConfig::RGBA),
    makeEtc(GL_COMPRESSED_RGBA8_ETC2_EAC, 16, ColorConfig::RGBA),
};

std::optional<CompressedFormat> findAstcFormat(uint32_t code, uint32_t firstCode, bool isDecodable) {
    // The lower bound is tested first, as the unsigned difference would wrap. A code 2 above the
    // first gives the 5 x 5 footprint.
    if (code < firstCode || code - firstCode >= astcFootprints.size())
        return std::nullopt;
    return CompressedFormat{
        code, astcFootprints[code - firstCode], 16, ColorConfig::RGBA, ColorConfig::Byte, isDecodable};
}

} // namespace

uint64_t CompressedFormat::getDataSize(uint32_t width, uint32_t height) const {
    // Partly covered blocks count whole: 10 x 10 texels in 4 x 4 blocks of 8 bytes take 3 * 3 * 8
    // = 72. The product is in 64 bits.
    return divideRoundUp(width, block.width) * divideRoundUp(height, block.height) * blockSize;
}

std::optional<CompressedFormat> findCompressedFormat(uint32_t code) {
    for (const CompressedFormat& format : formats)
        if (format.code == code)
            return format;
    if (const auto astc = findAstcFormat(code, GL_COMPRESSED_RGBA_ASTC_4x4_KHR, true))
        return astc;
    return findAstcFormat(code, GL_COMPRESSED_SRGB8_ALPHA8_ASTC_4x4_KHR, false);
}

} // namespace Mirath
