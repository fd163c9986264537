/*
 * Gives tests a graphic buffer full of noise and works out on the processor which colours it
 * should show. The constructor sizes and fills the bytes, users reach them through lock() and
 * getStride(), and getPicture() decodes the same bytes as the expected result. Writing through
 * lock() therefore changes the expected picture too.
 */
#pragma once

// Pixels of any format in client memory, with rows of any length, and the colours that they stand for.

#include "image/color_config.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "testing/picture.h"

#include <algorithm>
#include <cstring>
#include <random>
#include <vector>

class TexelBuffer final : public Mirath::EngineModel::GraphicBuffer {
public:
    using ColorConfig = Mirath::Image::ColorConfig;

    // Filled with random bytes. `padding` bytes follow each row but the last; below 0, rows overlap.
    TexelBuffer(uint32_t width, uint32_t height, uint32_t space, uint32_t format, int padding = 0)
        : GraphicBuffer(width, height, space, format, 0),
          texelSize(ColorConfig::getBytesPerPixel(space, format)),
          rowSize(width * texelSize + padding),
          bytes(rowSize * height - padding) {
        // One generator serves all buffers, so two of them differ, while a run that makes the same
        // buffers in the same order gets the same bytes.
        static std::mt19937 random(1);
        std::ranges::generate(bytes, [] { return uint8_t(random()); });
        setSize(bytes.size());
    }

    [[nodiscard]] ANativeWindowBuffer* getNativeBuffer() const override { return nullptr; }
    [[nodiscard]] void* lock() override { return bytes.data(); }
    void unlock() override {}
    [[nodiscard]] uint32_t getStride() const override { return uint32_t(rowSize); }

    // What a shader gets, as bytes.
    [[nodiscard]] zel_testing::Pixel getColor(std::size_t x, std::size_t y) const {
        const uint8_t* const texel = &bytes[y * rowSize + x * texelSize];
        uint16_t packed = 0;
        uint8_t c[4] = {};
        // Copied bytewise because odd padding puts texels at odd addresses. The second copy stops
        // at two bytes, or at one for single-byte texels.
        std::memcpy(c, texel, texelSize);
        std::memcpy(&packed, texel, std::min<std::size_t>(texelSize, 2));
        if (format == ColorConfig::RGB565)
            return {expand(packed >> 11, 31), expand(packed >> 5 & 63, 63), expand(packed & 31, 31), 255};
        if (format == ColorConfig::RGBA4444)
            return {expand(packed >> 12, 15), expand(packed >> 8 & 15, 15), expand(packed >> 4 & 15, 15),
                    expand(packed & 15, 15)};
        // Bytes from 128 up are negative and show as 0, while 127 becomes 255.
        if (format == ColorConfig::SignedByte)
            for (uint8_t& component : c)
                component = component < 128 ? expand(component, 127) : 0;
        switch (space) {
        case ColorConfig::BGRA:
            return {c[2], c[1], c[0], c[3]};
        case ColorConfig::Grayscale:
            return {c[0], c[0], c[0], 255};
        case ColorConfig::GrayscaleAlpha:
            return {c[0], c[0], c[0], c[1]};
        case ColorConfig::R:
            return {c[0], 0, 0, 255};
        case ColorConfig::RG:
            return {c[0], c[1], 0, 255};
        case ColorConfig::RGB:
            return {c[0], c[1], c[2], 255};
        default:
            return {c[0], c[1], c[2], c[3]};
        }
    }

    [[nodiscard]] zel_testing::Picture getPicture() const {
        zel_testing::Picture picture{int(width), int(height)};
        for (std::size_t y = 0; y < height; ++y)
            for (std::size_t x = 0; x < width; ++x)
                picture.set(int(x), int(y), getColor(x, y));
        return picture;
    }

private:
    // Adding half the divisor rounds to the nearest value: 16 of 31 gives (4080 + 15) / 31 = 132.
    static uint8_t expand(int value, int largest) { return uint8_t((value * 255 + largest / 2) / largest); }

    // The order matters, as each member is initialised from those before it. With 13 RGBA texels
    // and 12 bytes of padding a row has 64 bytes, and seven rows take 64 * 7 - 12 = 436.
    const std::size_t texelSize;
    const std::size_t rowSize;
    std::vector<uint8_t> bytes;
};
