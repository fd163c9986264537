#pragma once

// Image pixels on the heap, zero at first. Owners and thread as for ImageData.

#include "core/system/data.h"
#include "image/image_data.h"

namespace Mirath::Image {

class ImageDataRawMemory : public ImageData {
public:
    // Throws Exception for a packed format in another space than its own and for 4 GB of pixels or more.
    ImageDataRawMemory(uint32_t width, uint32_t height, uint32_t space, uint32_t format, uint32_t extra = 0);

    [[nodiscard]] System::SmartPtr<ImageData> clone() const override;
    [[nodiscard]] unsigned char* getData() override { return bytes.isEmpty() ? nullptr : bytes.getPointer(); }
    [[nodiscard]] uint32_t getWidth() const override { return width; }
    [[nodiscard]] uint32_t getHeight() const override { return height; }
    [[nodiscard]] uint32_t getSpace() const override { return space; }
    [[nodiscard]] uint32_t getFormat() const override { return format; }
    [[nodiscard]] uint32_t getExtra() const override { return extra; }

private:
    uint32_t width;
    uint32_t height;
    uint32_t space;
    uint32_t format;
    uint32_t extra;
    System::Data bytes;
};

} // namespace Mirath::Image
