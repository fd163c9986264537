#pragma once

// A picture in main memory. Copies have pixels of their own; images built from one ImageData share them. One
// thread uses an image at a time.

#include "core/system/smart_ptr.h"
#include "image/color_config.h"
#include "image/image_data.h"

#include <cstdint>

namespace Mirath::Image {

class Image {
public:
    // 0 x 0 pixels, RGBA in bytes.
    Image();
    // Zero-filled. Throws Exception for a packed format in another space than its own.
    Image(uint32_t width, uint32_t height, uint32_t space, uint32_t format);
    explicit Image(const System::SmartPtr<ImageData>& storage);
    Image(const Image& other);
    Image& operator=(const Image& other);
    virtual ~Image() = default;

    [[nodiscard]] virtual const char* getClassName() const { return "Mirath::Image::Image"; }

    // Replaces the pixels by zero-filled ones.
    void create(uint32_t width, uint32_t height, uint32_t space, uint32_t format);
    void swap(Image& other) noexcept;

    [[nodiscard]] uint32_t getWidth() const { return width; }
    [[nodiscard]] uint32_t getHeight() const { return height; }
    [[nodiscard]] uint32_t getSpace() const { return space; }
    [[nodiscard]] uint32_t getFormat() const { return format; }

    // The first pixel, writable, or null when there are none.
    [[nodiscard]] unsigned char* getData() const { return storage->getData(); }
    [[nodiscard]] uint16_t* getData16() const { return reinterpret_cast<uint16_t*>(getData()); }

    [[nodiscard]] uint32_t getComponentsCount() const { return ColorConfig::getComponentsCount(space); }
    [[nodiscard]] uint32_t getBytesPerPixel() const { return ColorConfig::getBytesPerPixel(space, format); }
    [[nodiscard]] uint32_t getBitsPerPixel() const { return 8 * getBytesPerPixel(); }
    [[nodiscard]] uint32_t getBitsPerComponent(uint32_t component) const;
    [[nodiscard]] uint64_t getDataSize() const {
        return ColorConfig::getDataSize(width, height, space, format);
    }
    [[nodiscard]] uint64_t getPixelsCount() const { return uint64_t(width) * height; }

    // Copies the rectangle from (x0, y0) up to, not including, (x1, y1). Both images may be the same.
    static void extractSubset(const Image& source, Image& destination, uint32_t x0, uint32_t y0, uint32_t x1,
                              uint32_t y1);

    // Names the components anew without touching the pixels, so their count must stay the same.
    void setSpace(uint32_t newSpace);
    [[nodiscard]] bool canSetSpace(uint32_t newSpace) const;

    // Multiplies the colours of an RGBA image in bytes by their alpha.
    void premultiply();
    void flipVertical();

    // The first four bytes of a pixel as one word, byte 0 on top (red, for RGBA). Outside the image reading
    // gives 0 and writing does nothing.
    [[nodiscard]] uint32_t getPixel(uint32_t x, uint32_t y) const;
    void setPixel(uint32_t x, uint32_t y, uint32_t value);

    // Turns the picture about its centre; it becomes RGBA in bytes, as large as the turned rectangle needs.
    // Angles in degrees; those that are not positive leave the image as it is.
    void rotate(float angle);

private:
    [[nodiscard]] unsigned char* findPixel(uint32_t x, uint32_t y) const;

    uint32_t width = 0;
    uint32_t height = 0;
    uint32_t space = ColorConfig::RGBA;
    uint32_t format = ColorConfig::Byte;
    System::SmartPtr<ImageData> storage; // never empty
};

} // namespace Mirath::Image
