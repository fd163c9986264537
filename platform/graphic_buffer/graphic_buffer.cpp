/*
 * Builds zeroed pixel blocks with padded rows and lends their address out between lock and unlock.
 * The constructor leaves the descriptor's pixels empty when the allocation was refused, and lock
 * and unlock turn that into -ENODEV. The fault switches are read at each construction and each
 * lock, so a change shows at the next call.
 */
#include "platform/graphic_buffer/graphic_buffer.h"

#include <cerrno>
#include <new>
#include <stdexcept>

#include "platform/graphic_buffer/faults.h"

namespace {

constexpr uint32_t largestSide = 32768;

// Always wider than the picture, so that code which takes rows for packed shows a skewed one.
int paddedStride(int width) {
    constexpr int alignment = 16;
    // Width 16 gives (16 / 16 + 1) * 16 = 32, so even an aligned width gains 16 pixels.
    return (width / alignment + 1) * alignment;
}

platform::PixelBlockRef allocatePixels(uint32_t width, uint32_t height, platform::PixelFormat format) {
    if (width == 0 || height == 0 || width > largestSide || height > largestSide || !bytesPerPixel(format))
        return {};
    const int stride = paddedStride(int(width));
    const size_t size = size_t(stride) * height * bytesPerPixel(format);
    // The trailing parentheses zero the bytes, and nothrow turns exhausted memory into an empty
    // reference.
    std::unique_ptr<std::byte[]> bytes(new (std::nothrow) std::byte[size]());
    if (!bytes)
        return {};
    auto* block = new platform::PixelBlock;
    block->width = int(width);
    block->height = int(height);
    block->stride = stride;
    block->format = format;
    block->bytes = std::move(bytes);
    // The block starts with a count of one, which this handle adopts without adding another.
    return platform::PixelBlockRef(block);
}

} // namespace

namespace android {

GraphicBuffer::GraphicBuffer(uint32_t width, uint32_t height, int format, uint32_t, const char*)
    : descriptor{} {
    const platform::GraphicBufferFaults& faults = platform::graphicBufferFaults();
    if (faults.constructorThrows)
        throw std::runtime_error("no graphic memory");
    descriptor.common.magic = platform::NativeBuffer::expectedMagic;
    descriptor.common.version = sizeof(ANativeWindowBuffer);
    descriptor.format = format;
    descriptor.pixels = allocatePixels(width, height, platform::PixelFormat(format));
    if (!descriptor.pixels)
        return;
    descriptor.width = descriptor.pixels->width;
    descriptor.height = descriptor.pixels->height;
    // A forced stride changes only what the descriptor reports; the block keeps the one it was
    // allocated with.
    descriptor.stride = faults.stride.value_or(descriptor.pixels->stride);
}

GraphicBuffer::~GraphicBuffer() {
    if (descriptor.pixels && descriptor.pixels->isLocked)
        unlock();
    // Whoever still holds the descriptor's address is refused instead of reading a dead buffer.
    descriptor.common.magic = 0;
}

int GraphicBuffer::lock(uint32_t, void** address) {
    *address = nullptr;
    if (!descriptor.pixels)
        return -ENODEV;
    if (platform::graphicBufferFaults().lockFails)
        return -EBUSY;
    // Runs before the address is handed out, so that the caller finds the drawn pixels in the
    // block.
    if (const auto fetchRendered = descriptor.pixels->fetchRendered.load())
        fetchRendered(*descriptor.pixels);
    descriptor.pixels->isLocked = true;
    *address = descriptor.pixels->bytes.get();
    return 0;
}

int GraphicBuffer::unlock() {
    if (!descriptor.pixels)
        return -ENODEV;
    // Release order lets a reader that acquires the new count see the pixels written before it.
    descriptor.pixels->unlockCount.fetch_add(1, std::memory_order_release);
    descriptor.pixels->isLocked = false;
    return 0;
}

ANativeWindowBuffer* GraphicBuffer::getNativeBuffer() const {
    return &descriptor;
}

} // namespace android
