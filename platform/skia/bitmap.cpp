/*
 * Paints colors with float channels into byte pixels that the caller owns. setInfo fixes the
 * layout and also drops the pixel address, so setPixels has to come after it. Alpha is the last
 * byte of a pixel in both formats, which lets them share most of the code.
 */
#include "platform/skia/bitmap.h"

#include <algorithm>
#include <cstring>

namespace platform::skia {

namespace {

float toChannel(uint32_t byte) {
    return float(byte & 0xFF) / 255;
}

uint8_t toByte(float channel) {
    // Adding 0.5 before the cut rounds to the nearest byte: 0.5 gives 127.5 + 0.5 = 128.
    return uint8_t(std::clamp(channel, 0.0F, 1.0F) * 255 + 0.5F);
}

} // namespace

Color Color::fromArgb(uint32_t argb) {
    return {toChannel(argb >> 16), toChannel(argb >> 8), toChannel(argb), toChannel(argb >> 24)};
}

bool Bitmap::setInfo(const ImageInfo& newInfo, std::size_t newRowBytes) {
    *this = {};
    const bool isAlpha = newInfo.colorType == ImageInfo::Alpha8;
    if ((!isAlpha && newInfo.colorType != ImageInfo::Rgba8888) || newInfo.width < 0 || newInfo.height < 0)
        return false;
    pixelBytes = isAlpha ? 1 : 4;
    const std::size_t packed = pixelBytes * std::size_t(newInfo.width);
    rowBytes = newRowBytes != 0 ? newRowBytes : packed;
    if (rowBytes < packed)
        return false;
    // Stored last, so a refused layout keeps size 0 even if an address is set afterwards.
    info = newInfo;
    return true;
}

void Bitmap::fill(const Color& color) const {
    if (getWidth() == 0 || getHeight() == 0)
        return;
    for (int32_t x = 0; x < info.width; ++x)
        store(getPixel(x, 0), color);
    // Copies the finished first row without its padding, so bytes between rows stay untouched.
    for (int32_t y = 1; y < info.height; ++y)
        std::memcpy(getPixel(0, y), pixels, pixelBytes * std::size_t(info.width));
}

void Bitmap::blend(int32_t x, int32_t y, const Color& color) const {
    // Beyond saving work, this keeps the division by alpha below away from zero.
    if (color.alpha <= 0)
        return;
    uint8_t* const pixel = getPixel(x, y);
    // The share of the old pixel that still shows: half-transparent paint over an opaque pixel
    // gives 0.5, so alpha becomes 1 and each channel the average of both.
    const float below = toChannel(pixel[pixelBytes - 1]) * (1 - color.alpha);
    const float alpha = color.alpha + below;
    if (info.colorType == ImageInfo::Alpha8) {
        *pixel = toByte(alpha);
        return;
    }
    const auto mix = [&](float over, uint8_t under) {
        return (over * color.alpha + toChannel(under) * below) / alpha;
    };
    store(pixel, {mix(color.red, pixel[0]), mix(color.green, pixel[1]), mix(color.blue, pixel[2]), alpha});
}

uint8_t* Bitmap::getPixel(int32_t x, int32_t y) const {
    return pixels + std::size_t(y) * rowBytes + std::size_t(x) * pixelBytes;
}

void Bitmap::store(uint8_t* pixel, const Color& color) const {
    if (info.colorType == ImageInfo::Rgba8888) {
        *pixel++ = toByte(color.red);
        *pixel++ = toByte(color.green);
        *pixel++ = toByte(color.blue);
    }
    *pixel = toByte(color.alpha);
}

} // namespace platform::skia
