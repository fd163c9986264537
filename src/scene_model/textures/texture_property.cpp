/*
 * Implements the sampler setters, the size arithmetic for texture codes and the geometry of
 * patches. A setter calls valueChanged only when a value really differs. For a patch,
 * getUploadRegion clips the requested source to its buffer, and canHold then checks the clipped
 * region, not the requested one, against the texture.
 */
#include "scene_model/textures/texture_property.h"

#include "scene_model/exception.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/textures/texture_format.h"

#include <algorithm>
#include <cstdlib>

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
    const Wrap changed{wrapS, wrapT, wrapR};
    // The wrap modes are a plain struct, unlike the atomic filters, so they stay untouched on
    // textures that are not copyable, which the renderer may be reading meanwhile.
    if (!isCopyable() || wrap == changed)
        return;
    wrap = changed;
    valueChanged();
}

void TextureProperty::setMinFilter(uint32_t filter) {
    // The exchange stores the filter and yields the previous one in a single step, so setting the
    // same value again notifies nobody.
    if (minFilter.exchange(filter) != filter)
        valueChanged();
}

void TextureProperty::setMagFilter(uint32_t filter) {
    if (magFilter.exchange(filter) != filter)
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
    // From here on the internal format fixes the texel size by itself, and dataType is not looked
    // at.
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

bool Texture2DProperty::Region::covers(const Region& other) const {
    // Edges may coincide: 64 texels from 0 cover 32 from 32, as both end at 64, but not 32 from
    // 40, which end at 72. The sums are 64-bit, as the positions are.
    return !isEmpty() && x <= other.x && y <= other.y && x + width >= other.x + other.width &&
           y + height >= other.y + other.height;
}

namespace {

// One side of a region: cuts off what lies outside the buffer and moves the place in the texture along.
void cutSide(int64_t begin, int64_t end, uint32_t bufferSide, int64_t& place, int32_t& start,
             int32_t& length) {
    // With begin -2, end 6, a buffer side of 4 and place 10, inside becomes 0, place moves to 12
    // and the length is 4. A region wholly outside gets length 0.
    const int64_t inside = std::clamp<int64_t>(begin, 0, bufferSide);
    place += inside - begin;
    start = static_cast<int32_t>(inside);
    length = static_cast<int32_t>(std::clamp<int64_t>(end, inside, bufferSide) - inside);
}

} // namespace

Texture2DProperty::Region Texture2DProperty::Patch::getUploadRegion() const {
    Region region{originX, originY};
    if (!buffer)
        return region;
    // Widened first, because the difference of two 32-bit edges may not fit into 32 bits.
    const int64_t width = std::abs(int64_t(sourceRight) - sourceLeft);
    const int64_t height = std::abs(int64_t(sourceBottom) - sourceTop);
    // One side of zero is enough to select the whole buffer, and the source offsets are then
    // ignored too.
    const bool isWhole = width == 0 || height == 0;
    const int64_t left = isWhole ? 0 : sourceLeft;
    const int64_t top = isWhole ? 0 : sourceTop;
    const uint32_t bufferWidth = buffer->getWidth();
    const uint32_t bufferHeight = buffer->getHeight();
    cutSide(left, isWhole ? bufferWidth : left + width, bufferWidth, region.x, region.left, region.width);
    cutSide(top, isWhole ? bufferHeight : top + height, bufferHeight, region.y, region.top, region.height);
    return region;
}

bool Texture2DProperty::canHold(const Patch& patch) const {
    const Region region = patch.getUploadRegion();
    // Has to come first: a patch without a buffer yields an empty region and leaves here, before
    // the buffer is used below.
    if (region.isEmpty())
        return true;
    return getCompressedType() == CompressedType::None &&
           patch.buffer->getCompressedType() == CompressedType::None &&
           toDataFormat(patch.buffer->getSpace()) == getDataFormat() &&
           toDataType(patch.buffer->getFormat()) == getDataType() && region.x >= 0 && region.y >= 0 &&
           region.x + region.width <= int64_t(getWidth(0)) &&
           region.y + region.height <= int64_t(getHeight(0));
}

} // namespace Mirath::EngineModel
