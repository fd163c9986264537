/*
 * Sizes and allocates plain memory for pixels, either from the picture's dimensions or from a
 * given byte count for compressed data.
 */
#include "scene_model/graphic_buffers/graphic_buffer.h"

#include "scene_model/codes.h"

#include <algorithm>

namespace Mirath::EngineModel {

GraphicBufferRawMemory::GraphicBufferRawMemory(uint32_t width, uint32_t height, uint32_t space,
                                               uint32_t format, uint32_t rowLength)
    : GraphicBuffer(width, height, space, format, CompressedType::None) {
    const uint32_t storedWidth = std::max(width, rowLength);
    // A stride is kept only when rows are longer than the picture: width 100 and row length 128 at
    // four bytes per pixel give 512, while row length 0 leaves it at 0, meaning packed.
    if (storedWidth > width)
        strideBytes = storedWidth * Image::ColorConfig::getBytesPerPixel(space, format);
    setSize(Image::ColorConfig::getDataSize(storedWidth, height, space, format));
    data = std::make_unique_for_overwrite<uint8_t[]>(getSize());
}

GraphicBufferRawMemory::GraphicBufferRawMemory(uint64_t byteSize, uint32_t width, uint32_t height,
                                               uint32_t space, uint32_t format, uint32_t compressedType)
    : GraphicBuffer(width, height, space, format, compressedType),
      data(std::make_unique_for_overwrite<uint8_t[]>(byteSize)) {
    setSize(byteSize);
}

} // namespace Mirath::EngineModel
