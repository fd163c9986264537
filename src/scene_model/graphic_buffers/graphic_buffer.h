#pragma once

// A block of pixels that the processor can reach: what textures are filled from. Colour space and pixel
// format are codes of Image::ColorConfig. One thread at a time uses a buffer; every successful `lock` is
// paired with one `unlock` on the same thread.

#include "core/system/native_memory.h"
#include "core/system/non_copyable.h"
#include "image/color_config.h"
#include "scene_model/fwd.h"

#include <cstdint>
#include <memory>

struct ANativeWindowBuffer;

namespace Mirath::EngineModel {

class GraphicBuffer : private System::NonCopyable {
public:
    GraphicBuffer(uint32_t width, uint32_t height, uint32_t space, uint32_t format, uint32_t compressedType)
        : width(width), height(height), space(space), format(format), compressedType(compressedType) {}
    virtual ~GraphicBuffer() = default;

    // The platform's buffer, which can become a texture without a copy; null for buffers that have none.
    [[nodiscard]] virtual ANativeWindowBuffer* getNativeBuffer() const = 0;
    // The first pixel, or null when the memory cannot be had.
    [[nodiscard]] virtual void* lock() = 0;
    virtual void unlock() = 0;
    // Bytes from one row to the next; 0 where rows are packed.
    [[nodiscard]] virtual uint32_t getStride() const = 0;
    [[nodiscard]] uint64_t getSize() const { return size; } // bytes
    // Counts them. A texture keeps it beyond the buffer, since its pixels live on in the renderer.
    [[nodiscard]] const SmartPtr<const System::NativeMemory>& getMemory() const { return memory; }
    // Bytes from one row to the next, of packed rows too.
    [[nodiscard]] uint64_t getRowSize() const {
        const uint32_t stride = getStride();
        return stride ? stride : Image::ColorConfig::getDataSize(width, 1, space, format);
    }

    [[nodiscard]] uint32_t getWidth() const { return width; }
    [[nodiscard]] uint32_t getHeight() const { return height; }
    [[nodiscard]] uint32_t getSpace() const { return space; }   // RGB, RGBA ...
    [[nodiscard]] uint32_t getFormat() const { return format; } // bytes, 5-6-5 ...
    // Other than 0, the buffer holds the data of a compressed texture.
    [[nodiscard]] uint32_t getCompressedType() const { return compressedType; }

    // Whether the buffer can be used in place of another one.
    [[nodiscard]] bool isCompatible(const GraphicBuffer& other) const {
        return isCompatible(other.width, other.height, other.space, other.format, other.compressedType);
    }
    [[nodiscard]] bool isCompatible(uint32_t otherWidth, uint32_t otherHeight, uint32_t otherSpace,
                                    uint32_t otherFormat, uint32_t otherCompressedType) const {
        return width == otherWidth && height == otherHeight && space == otherSpace && format == otherFormat &&
               compressedType == otherCompressedType;
    }

protected:
    void setSize(uint64_t bytes) {
        size = bytes;
        memory = SmartPtr<const System::NativeMemory>::make(int64_t(bytes));
    }
    [[nodiscard]] uint64_t getPackedSize() const {
        return Image::ColorConfig::getDataSize(width, height, space, format);
    }

    // A wrapped bitmap learns them only while it is constructed.
    uint32_t width;
    uint32_t height;
    uint32_t space;
    uint32_t format;
    uint32_t compressedType;

private:
    uint64_t size = 0;
    SmartPtr<const System::NativeMemory> memory;
};

// Holds the pixels of a buffer for the length of a scope; null when they cannot be had.
class GraphicBufferLock : private System::NonCopyable {
public:
    explicit GraphicBufferLock(GraphicBuffer& buffer)
        : buffer(buffer), pixels(static_cast<uint8_t*>(buffer.lock())) {}
    ~GraphicBufferLock() {
        if (pixels != nullptr)
            buffer.unlock();
    }

    [[nodiscard]] uint8_t* get() const { return pixels; }

private:
    GraphicBuffer& buffer;
    uint8_t* const pixels;
};

// Plain memory, not cleared, with packed rows; always mapped.
class GraphicBufferRawMemory : public GraphicBuffer {
public:
    // A row length in pixels above 0 replaces the width in the size of the memory.
    GraphicBufferRawMemory(uint32_t width, uint32_t height, uint32_t space, uint32_t format,
                           uint32_t rowLength = 0);
    // For compressed data of that many bytes.
    GraphicBufferRawMemory(uint64_t byteSize, uint32_t width, uint32_t height, uint32_t space,
                           uint32_t format, uint32_t compressedType);

    [[nodiscard]] ANativeWindowBuffer* getNativeBuffer() const override { return nullptr; }
    [[nodiscard]] void* lock() override { return data.get(); }
    void unlock() override {}
    [[nodiscard]] uint32_t getStride() const override { return strideBytes; }

private:
    uint32_t strideBytes = 0;
    std::unique_ptr<uint8_t[]> data;
};

// For code that does not care which kind it gets; registered for each thread in the EngineModelManager.
class GraphicBufferFactory {
public:
    virtual ~GraphicBufferFactory() = default;
    // A new buffer that the caller owns.
    [[nodiscard]] virtual GraphicBuffer* createGraphicBuffer(uint32_t width, uint32_t height, uint32_t space,
                                                             uint32_t format) = 0;
};

class GraphicBufferRawMemoryFactory : public GraphicBufferFactory {
public:
    [[nodiscard]] GraphicBuffer* createGraphicBuffer(uint32_t width, uint32_t height, uint32_t space,
                                                     uint32_t format) override {
        return new GraphicBufferRawMemory(width, height, space, format);
    }
};

} // namespace Mirath::EngineModel
