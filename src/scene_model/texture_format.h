/*
 * Three constexpr switches translate independently: the colour space gives the internal format and
 * the data format, the pixel format gives the data type. Whether a space and a pixel format fit
 * together is not checked here. A caller that can do without a code tests the optional; one that
 * cannot uses the require functions, which throw instead.
 */
#pragma once

// How the colour space and pixel format of a graphic buffer become the codes of a texture. Empty for what no
// texture can hold.

#include "image/color_config.h"
#include "scene_model/codes.h"

#include <optional>

namespace Mirath::EngineModel {

[[nodiscard]] constexpr std::optional<uint32_t> toInternalFormat(uint32_t space) {
    using Image::ColorConfig;
    switch (space) {
    case ColorConfig::RGBA:
    // BGRA shares the code of RGBA, and BGR that of RGB, because the order of channels is told by
    // toDataFormat.
    case ColorConfig::BGRA:
    case ColorConfig::FourComponents:
        return InternalFormat::RGBA;
    case ColorConfig::RGB:
    case ColorConfig::BGR:
    case ColorConfig::ThreeComponents7:
    case ColorConfig::ThreeComponents8:
    case ColorConfig::ThreeComponents9:
        return InternalFormat::RGB;
    case ColorConfig::Grayscale:
        return InternalFormat::Luminance;
    case ColorConfig::GrayscaleAlpha:
        return InternalFormat::LuminanceAlpha;
    case ColorConfig::R:
        return InternalFormat::Red;
    case ColorConfig::RG:
        return InternalFormat::RedGreen;
    default:
        return std::nullopt;
    }
}

[[nodiscard]] constexpr std::optional<uint32_t> toDataFormat(uint32_t space) {
    using Image::ColorConfig;
    switch (space) {
    // The reversed orders keep codes of their own here, so a BGRA buffer is stored as RGBA but
    // described as BGRA.
    case ColorConfig::BGR:
        return DataFormat::BGR;
    case ColorConfig::BGRA:
        return DataFormat::BGRA;
    case ColorConfig::RGBA:
    case ColorConfig::FourComponents:
        return DataFormat::RGBA;
    case ColorConfig::RGB:
    case ColorConfig::ThreeComponents7:
    case ColorConfig::ThreeComponents8:
    case ColorConfig::ThreeComponents9:
        return DataFormat::RGB;
    case ColorConfig::Grayscale:
        return DataFormat::Luminance;
    case ColorConfig::GrayscaleAlpha:
        return DataFormat::LuminanceAlpha;
    case ColorConfig::R:
        return DataFormat::Red;
    case ColorConfig::RG:
        return DataFormat::RedGreen;
    default:
        return std::nullopt;
    }
}

// ColorConfig::Double has none either.
[[nodiscard]] constexpr std::optional<uint32_t> toDataType(uint32_t pixelFormat) {
    using Image::ColorConfig;
    switch (pixelFormat) {
    // This and RGBA4444 pack a whole pixel into one value; the other types describe a single
    // channel.
    case ColorConfig::RGB565:
        return DataType::Packed565;
    case ColorConfig::Byte:
        return DataType::UnsignedByte;
    // The names cross over: Byte of a buffer is UnsignedByte for a texture, and SignedByte is
    // Byte.
    case ColorConfig::SignedByte:
        return DataType::Byte;
    case ColorConfig::Short:
        return DataType::UnsignedShort;
    case ColorConfig::Long:
        return DataType::UnsignedInt;
    case ColorConfig::Float:
        return DataType::Float;
    case ColorConfig::RGBA4444:
        return DataType::Packed4444;
    // A pixel format added to ColorConfig ends up here, and is refused by requireDataType, until
    // it gets a case.
    default:
        return std::nullopt;
    }
}

// The same for textures, which cannot do without: a refusal names the operation.
[[nodiscard]] uint32_t requireInternalFormat(uint32_t space, const char* operation);
[[nodiscard]] uint32_t requireDataFormat(uint32_t space, const char* operation);
[[nodiscard]] uint32_t requireDataType(uint32_t pixelFormat, const char* operation);

} // namespace Mirath::EngineModel
