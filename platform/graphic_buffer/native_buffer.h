#pragma once

// What libui.so and libEGL.so of the stand-in platform share: the window buffer's descriptor with the pixels
// behind it. The pixel block has a reference count of its own, so that an EGL image keeps it after the buffer
// object is gone.

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <utility>

#include "nativebase/nativebase.h"

namespace platform {

enum class PixelFormat : int { RGBA_8888 = 1, RGB_888 = 3, RGB_565 = 4, BGRA_8888 = 5 };

constexpr int bytesPerPixel(PixelFormat format) {
    switch (format) {
    case PixelFormat::RGBA_8888:
    case PixelFormat::BGRA_8888:
        return 4;
    case PixelFormat::RGB_888:
        return 3;
    case PixelFormat::RGB_565:
        return 2;
    }
    return 0;
}

// Zero at first. The processor may write at any time; a reader sees a finished picture whenever unlockCount
// moved, and whatever is there while the block is locked.
struct PixelBlock {
    int width = 0;
    int height = 0;
    int stride = 0; // in pixels
    PixelFormat format = PixelFormat::RGBA_8888;
    std::unique_ptr<std::byte[]> bytes;
    std::atomic<uint32_t> unlockCount{0}; // one more after each unlock of the buffer
    std::atomic<bool> isLocked{false};
    std::atomic<uint32_t> references{1};
    // Set by libEGL.so once OpenGL ES may draw into the buffer: brings the drawn pixels before a lock shows
    // them.
    std::atomic<void (*)(PixelBlock&)> fetchRendered{nullptr};

    size_t rowBytes() const { return size_t(stride) * bytesPerPixel(format); }
};

// Holds one reference to a pixel block.
class PixelBlockRef {
public:
    PixelBlockRef() = default;
    // Takes over the reference that the caller has.
    explicit PixelBlockRef(PixelBlock* adopted) : block(adopted) {}
    PixelBlockRef(const PixelBlockRef& other) : block(other.block) {
        if (block)
            block->references.fetch_add(1, std::memory_order_relaxed);
    }
    PixelBlockRef(PixelBlockRef&& other) noexcept : block(std::exchange(other.block, nullptr)) {}
    PixelBlockRef& operator=(PixelBlockRef other) noexcept {
        std::swap(block, other.block);
        return *this;
    }
    ~PixelBlockRef() {
        if (block && block->references.fetch_sub(1, std::memory_order_acq_rel) == 1)
            delete block;
    }

    PixelBlock* operator->() const { return block; }
    PixelBlock& operator*() const { return *block; }
    explicit operator bool() const { return block != nullptr; }

private:
    PixelBlock* block = nullptr;
};

struct NativeBuffer : ANativeWindowBuffer {
    static constexpr int expectedMagic = '_' << 24 | 'b' << 16 | 'f' << 8 | 'r';

    PixelBlockRef pixels;

    // Null when the pointer that an application passed as a client buffer is none of ours.
    static NativeBuffer* fromClientBuffer(void* buffer) {
        auto* descriptor = static_cast<ANativeWindowBuffer*>(buffer);
        return descriptor && descriptor->common.magic == expectedMagic
                   ? static_cast<NativeBuffer*>(descriptor)
                   : nullptr;
    }
};

} // namespace platform
