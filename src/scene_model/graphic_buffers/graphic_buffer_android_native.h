#pragma once

// Memory that the processor writes and the GPU samples without a copy, from the platform's private
// graphic-buffer library. The application may hold the pixels of a direct texture while the render thread
// copies patches into them: locks are counted and the pixels stay mapped until the last unlock.

#include "core/runtime/fast_mutex.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

#include <cstddef>

namespace Mirath::EngineModel {

class GraphicBufferAndroidNative : public GraphicBuffer {
public:
    // Bytes in RGB, RGBA or BGRA, or 5-6-5 in RGB; throws for everything else.
    GraphicBufferAndroidNative(uint32_t width, uint32_t height, uint32_t space, uint32_t format);
    ~GraphicBufferAndroidNative() override;

    // Freed with this buffer. An image made of it holds the pixels on its own.
    [[nodiscard]] ANativeWindowBuffer* getNativeBuffer() const override { return nativeBuffer; }
    [[nodiscard]] void* lock() override;
    void unlock() override;
    [[nodiscard]] uint32_t getStride() const override { return strideBytes; }

private:
    static constexpr std::size_t storageSize = 1024;

    // The platform's object is constructed in place in it.
    struct alignas(std::max_align_t) Storage {
        std::byte bytes[storageSize];
    };

    struct DestroyPlatformObject {
        void operator()(Storage* object) const;
    };

    void checkNativeBuffer() const;

    Runtime::FastMutex lockMutex; // guards the next two
    void* lockedAddress = nullptr;
    uint32_t lockCount = 0;
    std::unique_ptr<Storage, DestroyPlatformObject> platformObject;
    ANativeWindowBuffer* nativeBuffer = nullptr;
    uint32_t strideBytes = 0;
};

} // namespace Mirath::EngineModel
