/*
 * Translates the colour space and pixel format of an image buffer into texture codes. Spaces go
 * through a table and pixel formats through a switch, and both answer with an empty optional for
 * values they do not know. The require functions call these lookups and turn an empty answer into
 * an exception, so the mapping itself exists once.
 */
#include "scene_model/textures/texture_format.h"

#include "image/color_config.h"
#include "scene_model/codes.h"
#include "scene_model/exception.h"

#include <iterator>
#include <string>

namespace Mirath::EngineModel {

namespace {

using Image::ColorConfig;

// By colour space.
constexpr struct {
    // A row's position is the numeric value of its colour space, so rows must keep the order of
    // that enumeration. The two codes may differ: space 3 is stored as RGBA but its pixels are
    // read as BGRA.
    uint32_t internalFormat;
    uint32_t dataFormat;
} SPACE_FORMATS[] = {
    {InternalFormat::RGB, DataFormat::RGB},
    {InternalFormat::RGBA, DataFormat::RGBA},
    {InternalFormat::RGB, DataFormat::BGR},
    {InternalFormat::RGBA, DataFormat::BGRA},
    {InternalFormat::Luminance, DataFormat::Luminance},
    {InternalFormat::LuminanceAlpha, DataFormat::LuminanceAlpha},
    {InternalFormat::RGBA, DataFormat::RGBA},
    {InternalFormat::RGB, DataFormat::RGB},
    {InternalFormat::RGB, DataFormat::RGB},
    {InternalFormat::RGB, DataFormat::RGB},
    {InternalFormat::Red, DataFormat::Red},
    {InternalFormat::RedGreen, DataFormat::RedGreen},
};
// Catches a space added without a row, but not rows in the wrong order.
static_assert(std::size(SPACE_FORMATS) == ColorConfig::SpaceMax);

uint32_t require(std::optional<uint32_t> code, const char* operation, const char* problem) {
    if (!code)
        throw Exception(std::string(operation) + ": " + problem);
    return *code;
}

} // namespace

std::optional<uint32_t> toInternalFormat(uint32_t space) {
    // The table has 12 rows, so 11 is the last space that passes and 12 gives an empty result.
    if (space >= std::size(SPACE_FORMATS))
        return std::nullopt;
    return SPACE_FORMATS[space].internalFormat;
}

std::optional<uint32_t> toDataFormat(uint32_t space) {
    if (space >= std::size(SPACE_FORMATS))
        return std::nullopt;
    return SPACE_FORMATS[space].dataFormat;
}

std::optional<uint32_t> toDataType(uint32_t pixelFormat) {
    switch (pixelFormat) {
    case ColorConfig::RGB565:
        return DataType::Packed565;
    case ColorConfig::Byte:
        return DataType::UnsignedByte;
    case ColorConfig::SignedByte:
        return DataType::Byte;
    // Short and Long map to the unsigned types; only bytes have a signed variant here.
    case ColorConfig::Short:
        return DataType::UnsignedShort;
    case ColorConfig::Long:
        return DataType::UnsignedInt;
    case ColorConfig::Float:
        return DataType::Float;
    case ColorConfig::RGBA4444:
        return DataType::Packed4444;
    default: // doubles too
        return std::nullopt;
    }
}

uint32_t requireInternalFormat(uint32_t space, const char* operation) {
    return require(toInternalFormat(space), operation, "Unknown internal format");
}

uint32_t requireDataFormat(uint32_t space, const char* operation) {
    return require(toDataFormat(space), operation, "Unknown data format");
}

uint32_t requireDataType(uint32_t pixelFormat, const char* operation) {
    // Doubles get a message of their own, since the format is known but has no texture type.
    return require(toDataType(pixelFormat), operation,
                   pixelFormat == ColorConfig::Double
                       ? "Can`t use Image::ColorConfig::Format::Double image as texture"
                       : "Unknown data type");
}

} // namespace Mirath::EngineModel
