#pragma once

// The colour-space and pixel-format codes of images, graphic buffers and textures, and what one pixel of each
// takes. Files and applications may bring codes outside the lists: those count as having no components and no
// bytes.

#include <cstdint>
#include <limits>

namespace Mirath::Image {

struct ColorConfig {
    enum Space : uint32_t {
        RGB = 0,
        RGBA = 1,
        BGR = 2,
        BGRA = 3,
        Grayscale = 4,
        GrayscaleAlpha = 5,
        FourComponents = 6,
        ThreeComponents7 = 7,
        ThreeComponents8 = 8,
        ThreeComponents9 = 9,
        R = 10,
        RG = 11,
        SpaceMax = 12,
    };

    enum Format : uint32_t {
        RGB565 = 0,
        Byte = 1,
        SignedByte = 2,
        Short = 3,
        Long = 4,
        Float = 5,
        Double = 6,
        RGBA4444 = 7,
        FormatMax = 8,
    };

    static constexpr uint32_t getComponentsCount(uint32_t space) {
        constexpr uint8_t counts[] = {3, 4, 3, 4, 1, 2, 4, 3, 3, 3, 1, 2, 0};
        return space <= SpaceMax ? counts[space] : 0;
    }

    static constexpr uint32_t getBytesPerPixel(uint32_t space, uint32_t format) {
        switch (format) {
        case RGB565:
        case RGBA4444:
            return 2;
        case Byte:
        case SignedByte:
            return getComponentsCount(space);
        case Short:
            return 2 * getComponentsCount(space);
        case Long:
        case Float:
            return 4 * getComponentsCount(space);
        case Double:
            return 8 * getComponentsCount(space);
        default:
            return 0;
        }
    }

    // Bytes of width x height pixels in packed rows. A size beyond 64 bits gives the largest number, which no
    // allocation grants.
    static constexpr uint64_t getDataSize(uint32_t width, uint32_t height, uint32_t space, uint32_t format) {
        const uint64_t pixels = uint64_t(width) * height;
        const uint64_t pixelSize = getBytesPerPixel(space, format);
        constexpr uint64_t largest = std::numeric_limits<uint64_t>::max();
        return pixelSize && pixels > largest / pixelSize ? largest : pixels * pixelSize;
    }

    static constexpr const char* getFormatName(uint32_t format) {
        constexpr const char* NAMES[] = {"RGB565", "Byte",   "SignedByte", "Short",    "Long",
                                         "Float",  "Double", "RGBA4444",   "FormatMax"};
        return format <= FormatMax ? NAMES[format] : "Undefined";
    }
};

} // namespace Mirath::Image
