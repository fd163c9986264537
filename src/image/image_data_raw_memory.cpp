/*
 * Heap storage for pixels, with size and format checked before any memory is requested. The
 * constructor runs checkedDataSize while initialising the byte buffer, so a refused combination
 * never yields an object.
 */
#include "image/image_data_raw_memory.h"

#include "core/system/image_exception.h"
#include "image/color_config.h"

#include <limits>

namespace Mirath::Image {

namespace {

size_t checkedDataSize(uint32_t width, uint32_t height, uint32_t space, uint32_t format) {
    if (format == ColorConfig::RGB565 && space != ColorConfig::RGB)
        throw Exception("Can`t create non RGB image data with RGB565 format");
    if (format == ColorConfig::RGBA4444 && space != ColorConfig::RGBA)
        throw Exception("Can`t create non RGBA image data with RGBA4444 format");
    const uint64_t size = ColorConfig::getDataSize(width, height, space, format);
    // A product beyond 64 bits arrives here as the largest number and is refused as well. 32768 x
    // 32768 pixels of 4 bytes make 4294967296, one more than the limit.
    if (size > std::numeric_limits<uint32_t>::max())
        throw Exception("Can`t create image data, image is too large");
    return size;
}

} // namespace

ImageDataRawMemory::ImageDataRawMemory(uint32_t dataWidth, uint32_t dataHeight, uint32_t dataSpace,
                                       uint32_t dataFormat, uint32_t dataExtra)
    : width(dataWidth),
      height(dataHeight),
      space(dataSpace),
      format(dataFormat),
      extra(dataExtra),
      bytes(checkedDataSize(width, height, space, format)) {}

System::SmartPtr<ImageData> ImageDataRawMemory::clone() const {
    return System::SmartPtr<ImageData>(new ImageDataRawMemory(*this));
}

} // namespace Mirath::Image
