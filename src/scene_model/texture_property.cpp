/*
 * Common part of the textures: it changes wrap modes and filters through one function that
 * compares before it announces, and works out how many bytes a texel takes from its format and
 * data type. The three format getters here just throw, so a kind of texture with a single format
 * has to override them.
 */
#include "scene_model/texture_property.h"

#include "scene_model/exception.h"

namespace Mirath::EngineModel {

uint32_t TextureProperty::getInternalFormat() const {
    throw Exception("getInternalFormat() mustn`t be called");
}

uint32_t TextureProperty::getDataFormat() const {
    throw Exception("getDataFormat() mustn`t be called");
}

uint32_t TextureProperty::getDataType() const {
    throw Exception("getDataType() mustn`t be called");
}

void TextureProperty::setWrapType(uint32_t wrapS, uint32_t wrapT, uint32_t wrapR) {
    // A texture that reports itself as not copyable keeps its wrap modes, and the caller gets no
    // error.
    if (isCopyable())
        changeSampler({sampler.minFilter, sampler.magFilter, wrapS, wrapT, wrapR});
}

void TextureProperty::setMinFilter(uint32_t filter) {
    Sampler changed = sampler;
    changed.minFilter = filter;
    changeSampler(changed);
}

void TextureProperty::setMagFilter(uint32_t filter) {
    Sampler changed = sampler;
    changed.magFilter = filter;
    changeSampler(changed);
}

void TextureProperty::changeSampler(const Sampler& changed) {
    // Setting the values that are already there does not call valueChanged, so setters may be
    // called repeatedly.
    if (sampler == changed)
        return;
    sampler = changed;
    valueChanged();
}

std::size_t TextureProperty::getDataTypeSize(uint32_t dataType) {
    switch (dataType) {
    case DataType::UnsignedByte:
    case DataType::Byte:
        return 1;
    case DataType::UnsignedShort:
    case DataType::Short:
    case DataType::Packed565:
    case DataType::Packed4444:
        return 2;
    case DataType::UnsignedInt:
    case DataType::Int:
    case DataType::Float:
    case DataType::Packed24_8:
        return 4;
    default:
        throw Exception("getDataTypeSize: Invalid data type.");
    }
}

// Formats without a fixed depth multiply their channel count by the size of one component: RGBA
// with Float gives 4 * 4 = 16 bytes. Formats that fix their depth ignore the data type, even one
// that getDataTypeSize would refuse.
std::size_t TextureProperty::getFormatSize(uint32_t internalFormat, uint32_t dataType) {
    switch (internalFormat) {
    case InternalFormat::Luminance:
    case InternalFormat::Depth:
    case InternalFormat::Stencil:
    case InternalFormat::Red:
        return getDataTypeSize(dataType);
    case InternalFormat::LuminanceAlpha:
    case InternalFormat::RedGreen:
        return 2 * getDataTypeSize(dataType);
    case InternalFormat::RGB:
        return 3 * getDataTypeSize(dataType);
    case InternalFormat::RGBA:
        return 4 * getDataTypeSize(dataType);
    case InternalFormat::Stencil8:
        return 1;
    case InternalFormat::Depth16:
        return 2;
    case InternalFormat::Depth24:
        return 3;
    case InternalFormat::Depth32:
    case InternalFormat::Depth24Stencil8:
        return 4;
    case InternalFormat::RGB32F:
        return 12;
    case InternalFormat::RGBA32F:
        return 16;
    default:
        throw Exception("getFormatSize: Invalid internal format.");
    }
}

} // namespace Mirath::EngineModel
