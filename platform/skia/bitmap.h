#pragma once

// Pixels that belong to the caller, and how to paint over them. Used by one thread at a time.

#include <cstddef>
#include <cstdint>

namespace platform::skia {

// Channels from 0 to 1, not premultiplied.
struct Color {
    float red = 0;
    float green = 0;
    float blue = 0;
    float alpha = 0;

    [[nodiscard]] static Color fromArgb(uint32_t argb);
};

struct ImageInfo {
    enum ColorType : uint32_t {
        Alpha8 = 1,
        Rgba8888 = 4, // not premultiplied
    };

    void* colorSpace = nullptr;
    int32_t width = 0;
    int32_t height = 0;
    uint32_t colorType = 0;
    uint32_t alphaType = 0;
};

class Bitmap {
public:
    // Row bytes 0 means packed rows. What cannot be had leaves a bitmap without pixels.
    bool setInfo(const ImageInfo& newInfo, std::size_t newRowBytes);
    void setPixels(void* address) { pixels = static_cast<uint8_t*>(address); }

    // 0 while there are no pixels.
    [[nodiscard]] int32_t getWidth() const { return pixels != nullptr ? info.width : 0; }
    [[nodiscard]] int32_t getHeight() const { return pixels != nullptr ? info.height : 0; }

    // Overwrites every pixel.
    void fill(const Color& color) const;
    // Paints over a pixel inside the bitmap.
    void blend(int32_t x, int32_t y, const Color& color) const;

private:
    [[nodiscard]] uint8_t* getPixel(int32_t x, int32_t y) const;
    void store(uint8_t* pixel, const Color& color) const;

    ImageInfo info;
    std::size_t pixelBytes = 0;
    std::size_t rowBytes = 0;
    uint8_t* pixels = nullptr;
};

} // namespace platform::skia
