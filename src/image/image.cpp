/*
 * Implements pixel work on images kept in packed rows. An image holds its own copy of width,
 * height, space and format beside a storage object that other images may share. Operations that
 * change the size or the space build a new image first and swap it in at the end, so a throw
 * leaves the old one whole and other users of the storage are unaffected. premultiply,
 * flipVertical and setPixel write in place instead, and every image on that storage sees the
 * change.
 */
#include "image/image.h"

#include "core/math/saturate.h"
#include "core/runtime/exception.h"
#include "core/system/image_exception.h"
#include "image/image_data_raw_memory.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

namespace Mirath::Image {

namespace {

System::SmartPtr<ImageData> makeStorage(uint32_t width, uint32_t height, uint32_t space, uint32_t format) {
    return System::SmartPtr<ImageData>(new ImageDataRawMemory(width, height, space, format));
}

// Null when the space of an image in `format` may become one with `newCount` components, else why not.
const char* findSpaceObstacle(uint32_t format, uint32_t count, uint32_t newCount) {
    // The packed formats are tested first, so they are refused even when the space would stay the
    // same.
    if (format == ColorConfig::RGB565)
        return "Can`t change color space of image with RGB565 format";
    if (format == ColorConfig::RGBA4444)
        return "Can`t change color space of image with RGBA4444 format";
    if (count != newCount)
        return "Can`t change color space: number of components in source and destination format are "
               "different";
    return nullptr;
}

// The exactly rounded value of a * b / 255.
unsigned char multiplyChannels(unsigned char a, unsigned char b) {
    // Adding 128 rounds to nearest, and adding the product's own high byte turns a division by 256
    // into one by 255. For 100 and 130: 13000 + 128 = 13128, plus 51 is 13179, and shifted by 8
    // that gives 51, for an exact 50.98.
    const unsigned product = a * b + 128u;
    return static_cast<unsigned char>((product + (product >> 8)) >> 8);
}

// Serves twice: as the limit an angle must exceed to turn the image, and as the addend that keeps
// an inverse distance finite.
constexpr float tolerance = std::numeric_limits<float>::epsilon();

// A rotation about the centre of an image, and the upright rectangle that the turned image fills.
struct Rotation {
    Rotation(const Image& source, float degrees)
        : sine(std::sin(degrees * 0.017453292f)),
          cosine(std::cos(degrees * 0.017453292f)),
          halfWidth(source.getWidth() / 2),
          halfHeight(source.getHeight() / 2) {
        // Subtracting the half from the full size keeps the sides right for odd sizes: a width of
        // 5 has its half at 2 and its corners at -2 and 3.
        const int64_t width = source.getWidth();
        const int64_t height = source.getHeight();
        for (const int64_t x : {-halfWidth, width - halfWidth}) {
            for (const int64_t y : {-halfHeight, height - halfHeight})
                addCorner(float(x), float(y));
        }
    }

    void addCorner(float x, float y) {
        // The result is brought into the range of int, since converting a float beyond it is
        // undefined.
        const int turnedX = Math::saturate<int>(x * cosine - y * sine);
        const int turnedY = Math::saturate<int>(x * sine + y * cosine);
        minX = std::min(minX, turnedX);
        maxX = std::max(maxX, turnedX);
        minY = std::min(minY, turnedY);
        maxY = std::max(maxY, turnedY);
    }

    float sine;
    float cosine;
    int64_t halfWidth;
    int64_t halfHeight;
    // The bounds start reversed, so the first corner replaces all four of them.
    int minX = std::numeric_limits<int>::max();
    int maxX = std::numeric_limits<int>::min();
    int minY = std::numeric_limits<int>::max();
    int maxY = std::numeric_limits<int>::min();
};

// The four pixels around a point of the image, mixed by their inverse distances.
uint32_t samplePixel(const Image& source, float x, float y) {
    // Keeps neighbours inside the image. rotate lets through a coordinate equal to the width or
    // height, so even the first neighbour may lie one past the edge; there the edge pixel is
    // simply used twice.
    const auto clampTo = [](int64_t value, uint32_t size) {
        return uint32_t(std::max<int64_t>(0, std::min<int64_t>(value, int64_t(size) - 1)));
    };
    const int64_t column = int64_t(x);
    const int64_t row = int64_t(y);
    const uint32_t columns[] = {clampTo(column, source.getWidth()), clampTo(column + 1, source.getWidth())};
    const uint32_t rows[] = {clampTo(row, source.getHeight()), clampTo(row + 1, source.getHeight())};

    float weights[4];
    uint32_t pixels[4];
    float sum = 0;
    for (int i = 0; i < 4; ++i) {
        const uint32_t neighbourX = columns[i / 2];
        const uint32_t neighbourY = rows[i % 2];
        const float dx = x - float(neighbourX);
        const float dy = y - float(neighbourY);
        // On an exact hit the distance is 0 and the weight becomes 1 / epsilon = 8388608, against
        // at most about 1 for a neighbour one pixel away, so that pixel dominates.
        weights[i] = 1.0f / (std::sqrt(dx * dx + dy * dy) + tolerance);
        pixels[i] = source.getPixel(neighbourX, neighbourY);
        sum += weights[i];
    }

    uint32_t result = 0;
    for (int shift = 24; shift >= 0; shift -= 8) {
        float channel = 0;
        for (int i = 0; i < 4; ++i)
            channel += weights[i] / sum * float(pixels[i] >> shift & 0xFF);
        // Rounding in the weights could lift a full channel above 255, which would spill into the
        // next one.
        result |= std::min(uint32_t(channel), 255u) << shift;
    }
    return result;
}

} // namespace

// The arguments are the members, not parameters. They are ready because the class declares storage
// last; moving it up would read them uninitialised.
Image::Image() : storage(makeStorage(width, height, space, format)) {}

Image::Image(uint32_t imageWidth, uint32_t imageHeight, uint32_t imageSpace, uint32_t imageFormat)
    : width(imageWidth),
      height(imageHeight),
      space(imageSpace),
      format(imageFormat),
      storage(makeStorage(width, height, space, format)) {}

Image::Image(const System::SmartPtr<ImageData>& shared) : storage(shared) {
    if (!shared)
        throw Runtime::NullPointerException("Image data is not valid");
    // These are copies, so all size and format checks here rest on the storage never changing its
    // own.
    width = shared->getWidth();
    height = shared->getHeight();
    space = shared->getSpace();
    format = shared->getFormat();
}

Image::Image(const Image& other)
    : width(other.width),
      height(other.height),
      space(other.space),
      format(other.format),
      storage(other.storage->clone()) {}

Image& Image::operator=(const Image& other) {
    // The clone is made before anything is replaced, so a failed copy leaves this image intact.
    // Assigning to itself is skipped, which also keeps its storage shared.
    if (this != &other)
        Image(other).swap(*this);
    return *this;
}

void Image::create(uint32_t newWidth, uint32_t newHeight, uint32_t newSpace, uint32_t newFormat) {
    Image(newWidth, newHeight, newSpace, newFormat).swap(*this);
}

void Image::swap(Image& other) noexcept {
    std::swap(width, other.width);
    std::swap(height, other.height);
    std::swap(space, other.space);
    std::swap(format, other.format);
    storage.swap(other.storage);
}

uint32_t Image::getBitsPerComponent(uint32_t component) const {
    switch (format) {
    case ColorConfig::RGB565:
        // Green, component 1, has 6 bits. Only this format looks at the index; the others answer
        // the same for each component.
        return component > 2 ? 0 : component == 1 ? 6 : 5;
    case ColorConfig::Byte:
    case ColorConfig::SignedByte:
        return 8;
    case ColorConfig::Short:
        return 16;
    case ColorConfig::Long:
    case ColorConfig::Float:
        return 32;
    case ColorConfig::Double:
        return 64;
    case ColorConfig::RGBA4444:
        return 4;
    default:
        return 0;
    }
}

void Image::extractSubset(const Image& source, Image& destination, uint32_t x0, uint32_t y0, uint32_t x1,
                          uint32_t y1) {
    // Also refuses empty rectangles, so the subset has at least one pixel.
    if (x0 >= x1 || x1 > source.width || y0 >= y1 || y1 > source.height)
        throw Exception("Can`t extract subset, incrorect params");
    const unsigned char* from = source.getData();
    if (!from)
        throw Exception("Can`t extract subset, data is empty");
    Image subset(x1 - x0, y1 - y0, source.space, source.format);
    unsigned char* to = subset.getData();
    if (!to)
        throw Exception("Can`t extract subset, init destination failed");

    const size_t pixelSize = source.getBytesPerPixel();
    const size_t rowSize = pixelSize * subset.width;
    // The size_t row counter makes the offset wider than 32 bits where size_t is. With a source 10
    // wide, 4 bytes per pixel and x0 = 2, row 1 starts at (10 + 2) * 4 = 48.
    for (size_t y = y0; y < y1; ++y, to += rowSize)
        std::memcpy(to, from + (y * source.width + x0) * pixelSize, rowSize);
    subset.swap(destination);
}

void Image::setSpace(uint32_t newSpace) {
    const uint32_t newCount = ColorConfig::getComponentsCount(newSpace);
    if (const char* obstacle = findSpaceObstacle(format, getComponentsCount(), newCount))
        throw Exception(obstacle);
    if (newSpace == space)
        return;
    // A storage keeps its space for good, since other images may share it.
    Image renamed(width, height, newSpace, format);
    // Format and component count are unchanged, so both buffers have the same size. Afterwards
    // this image no longer shares its pixels.
    if (const unsigned char* pixels = getData(); pixels && renamed.getData())
        std::memcpy(renamed.getData(), pixels, getDataSize());
    renamed.swap(*this);
}

bool Image::canSetSpace(uint32_t newSpace) const {
    return !findSpaceObstacle(format, getComponentsCount(), ColorConfig::getComponentsCount(newSpace));
}

void Image::premultiply() {
    if (space != ColorConfig::RGBA || format != ColorConfig::Byte)
        throw Exception("Premultiply can only be cast on RGBA image with 'byte' format");
    unsigned char* pixel = getData();
    for (uint64_t left = pixel ? getPixelsCount() : 0; left > 0; --left, pixel += 4) {
        // Full alpha would leave the colours as they are. Nothing records that an image was
        // premultiplied, so a second call darkens translucent pixels again.
        if (pixel[3] == 255)
            continue;
        for (int channel = 0; channel < 3; ++channel)
            pixel[channel] = multiplyChannels(pixel[channel], pixel[3]);
    }
}

void Image::flipVertical() {
    unsigned char* pixels = getData();
    if (!pixels)
        return;
    const size_t rowSize = size_t(width) * getBytesPerPixel();
    // The middle row of an odd height stays put: with 5 rows, 0 swaps with 4 and 1 with 3.
    for (size_t y = 0; y < height / 2; ++y) {
        unsigned char* row = pixels + y * rowSize;
        std::swap_ranges(row, row + rowSize, pixels + (height - 1 - y) * rowSize);
    }
}

// The one bounds check behind getPixel and setPixel. Although const, it hands out a writable
// pointer into the storage.
unsigned char* Image::findPixel(uint32_t x, uint32_t y) const {
    unsigned char* pixels = getData();
    if (!pixels || x >= width || y >= height)
        return nullptr;
    return pixels + (size_t(y) * width + x) * getBytesPerPixel();
}

uint32_t Image::getPixel(uint32_t x, uint32_t y) const {
    const unsigned char* pixel = findPixel(x, y);
    if (!pixel)
        return 0;
    // Shorter pixels leave the low bytes zero: RGB bytes 1, 2, 3 read as 0x01020300. Of longer
    // pixels only the first four bytes take part.
    uint32_t value = 0;
    for (uint32_t i = 0; i < std::min(getBytesPerPixel(), 4u); ++i)
        value |= uint32_t(pixel[i]) << (24 - 8 * i);
    return value;
}

void Image::setPixel(uint32_t x, uint32_t y, uint32_t value) {
    unsigned char* pixel = findPixel(x, y);
    if (!pixel)
        return;
    for (uint32_t i = 0; i < std::min(getBytesPerPixel(), 4u); ++i)
        pixel[i] = static_cast<unsigned char>(value >> (24 - 8 * i));
}

void Image::rotate(float angle) {
    // Written as a negation so that NaN returns here too. An image left unturned also keeps its
    // space and format.
    if (!(angle > tolerance) || std::isinf(angle))
        return;
    const Rotation turn(*this, angle);
    Image turned(uint32_t(int64_t(turn.maxX) - turn.minX), uint32_t(int64_t(turn.maxY) - turn.minY),
                 ColorConfig::RGBA, ColorConfig::Byte);
    for (uint32_t j = 0; j < turned.height; ++j) {
        for (uint32_t i = 0; i < turned.width; ++i) {
            const float x = float(int64_t(turn.minX) + i);
            const float y = float(int64_t(turn.minY) + j);
            // Each target pixel is turned back by the opposite angle to find its source, so the
            // result has no holes. Targets that fall outside the source stay zero, which is
            // transparent black.
            const float sourceX = x * turn.cosine + y * turn.sine + float(turn.halfWidth);
            const float sourceY = -x * turn.sine + y * turn.cosine + float(turn.halfHeight);
            if (sourceX >= 0 && sourceX <= float(width) && sourceY >= 0 && sourceY <= float(height))
                turned.setPixel(i, j, samplePixel(*this, sourceX, sourceY));
        }
    }
    turned.swap(*this);
}

} // namespace Mirath::Image
