#pragma once

// The pixels of a Java bitmap. The bitmap is held by the Java object registry under this buffer's address for
// as long as the buffer lives. Locks are counted: the pixels stay mapped until the last `unlock`. Two
// threads may lock it: a canvas draws into the bitmap that it has kept while the renderer still uploads it.

#include "core/runtime/fast_mutex.h"
#include "core/runtime/java_machine.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

namespace Mirath::EngineModel {

class GraphicBufferOnBitmap : public GraphicBuffer {
public:
    // A new bitmap of at least one pixel.
    GraphicBufferOnBitmap(int width, int height, uint32_t space, uint32_t format);
    // Over an existing one. With a compressed type the bitmap carries `byteSize` bytes of compressed data.
    GraphicBufferOnBitmap(jobject bitmap, uint32_t compressedType, uint64_t byteSize, bool recycleOnRelease);
    ~GraphicBufferOnBitmap() override;

    [[nodiscard]] ANativeWindowBuffer* getNativeBuffer() const override { return nullptr; }
    [[nodiscard]] void* lock() override;
    void unlock() override;
    [[nodiscard]] uint32_t getStride() const override { return strideBytes; }

    // The android/graphics/Bitmap, null when the registry has let it go.
    [[nodiscard]] Runtime::JavaMachine::SharedLocalRef getBitmap() const;
    // Frees the bitmap's pixels in Java.
    void recycle();
    // The bitmap stays its caller's after all: it is not recycled when this buffer goes.
    void keepBitmap() { recycleOnRelease = false; }

private:
    void lockPixels();

    uint32_t strideBytes = 0;
    void* lockedAddress = nullptr;
    int32_t lockCount = 0;
    Runtime::FastMutex mutex; // for these two
    bool recycleOnRelease = false;
};

} // namespace Mirath::EngineModel
