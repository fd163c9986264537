#pragma once

// What is fixed about each compressed texture format that files may hold. Formats are named by their OpenGL
// ES codes.

#include "image/color_config.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>

namespace Mirath {

// The texels that one compressed block covers.
struct BlockFootprint {
    uint8_t width = 0;
    uint8_t height = 0;

    bool operator==(const BlockFootprint&) const = default;
};

struct CompressedFormat {
    uint32_t code = 0;
    BlockFootprint block;
    uint8_t blockSize = 0; // bytes
    Image::ColorConfig::Space space = Image::ColorConfig::RGBA;
    Image::ColorConfig::Format format = Image::ColorConfig::Byte;
    bool isDecodable = false; // in software

    [[nodiscard]] uint64_t getDataSize(uint32_t width, uint32_t height) const;
};

// In the order of the codes from GL_COMPRESSED_RGBA_ASTC_4x4_KHR, and of their sRGB variants.
inline constexpr std::array<BlockFootprint, 14> astcFootprints{{{4, 4},
                                                                {5, 4},
                                                                {5, 5},
                                                                {6, 5},
                                                                {6, 6},
                                                                {8, 5},
                                                                {8, 6},
                                                                {8, 8},
                                                                {10, 5},
                                                                {10, 6},
                                                                {10, 8},
                                                                {10, 10},
                                                                {12, 10},
                                                                {12, 12}}};

[[nodiscard]] constexpr uint64_t divideRoundUp(uint64_t value, uint64_t divisor) {
    return (value + divisor - 1) / divisor;
}

// Empty for codes that this engine knows nothing of. A driver may still take them.
[[nodiscard]] std::optional<CompressedFormat> findCompressedFormat(uint32_t code);

} // namespace Mirath
