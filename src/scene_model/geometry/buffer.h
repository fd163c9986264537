#pragma once

// Vertex and index data. A kind of buffer is put together from up to three small bases: a solid block of
// bytes with a render cache, a scalar type, and a primitive type. Consumers tell the kinds apart through a
// BufferVisitor. The application fills a buffer on its own thread while the renderer uploads it: whoever
// moves the bytes (a resize) or reads them (an upload) holds `lockData`.

#include "core/runtime/fast_mutex.h"
#include "scene_model/cache.h"
#include "scene_model/codes.h"
#include "scene_model/nodes/visitor.h"

#include <atomic>
#include <cstddef>
#include <cstdint>

namespace Mirath::EngineModel {

class Buffer {
public:
    virtual ~Buffer() = default;

    virtual void accept(BufferVisitor& visitor) { visitor.visit(*this); }
    [[nodiscard]] virtual const char* getTypeName() const { return "Mirath::EngineModel::Buffer"; }
};

class SolidBufferStrategy;

// The lock of a buffer's bytes and the way to them. The renderer's caches share it, since the buffer may end
// on the application's thread while they are about to upload its bytes.
struct BufferAccess {
    explicit BufferAccess(SolidBufferStrategy& buffer) : buffer(&buffer) {}

    Runtime::FastMutex mutex;
    SolidBufferStrategy* buffer; // null once the buffer ends
};

class SolidBufferStrategy : private System::NonCopyable {
public:
    SolidBufferStrategy() : access(new BufferAccess(*this)) {}
    virtual ~SolidBufferStrategy();

    // The first byte, or null without data. It stays there until the buffer is resized.
    [[nodiscard]] virtual void* getBuffer() = 0;
    [[nodiscard]] virtual const void* getBuffer() const = 0;
    [[nodiscard]] virtual std::size_t getBufferSize() const = 0; // bytes
    [[nodiscard]] virtual uint32_t getUsageType() const = 0;

    // A share of its own: `swap` may replace the cache on another thread.
    [[nodiscard]] SmartPtr<Cache> getCache() const { return cache.getShared(); }
    // A cache's first upload is whole, whatever was invalidated before.
    virtual void setCache(const SmartPtr<Cache>& next);
    [[nodiscard]] virtual const char* getTypeName() const {
        return "Mirath::EngineModel::SolidBufferStrategy";
    }

    // The whole block changed.
    void invalidate();
    // Only the first `count` elements (vertices or indices) changed. Larger changes that still wait for their
    // upload stay in force.
    void invalidate(uint64_t count);
    [[nodiscard]] bool isPartiallyInvalid() const { return partiallyInvalid; }
    [[nodiscard]] uint64_t getInvalidCount() const { return invalidCount; }
    // What an upload sends, from the first byte on; never more than there is.
    [[nodiscard]] std::size_t getInvalidSize(std::size_t elementSize) const;

    // Grows with every such change: for those who copied the data.
    [[nodiscard]] uint64_t getRevision() const { return revision; }

    // The two buffers trade their GPU buffers; data, codes and the extent of changes stay. Contents that were
    // up to date stay as traded; otherwise both are uploaded anew.
    void swap(SolidBufferStrategy& other);
    // Grows with every swap in the process: recorded drawing commands hold plain pointers to caches and are
    // recorded anew when it has moved.
    [[nodiscard]] static uint64_t getSwapCount();

    // Held by every operation that moves the bytes and by whoever reads them: the renderer clears its cache's
    // `invalid` under it, asks what to upload and uploads. Never held while listeners, destructors or Java
    // run. Not recursive: getters do not take it.
    [[nodiscard]] Runtime::LockGuard<Runtime::FastMutex> lockData() const {
        return Runtime::LockGuard<Runtime::FastMutex>(access->mutex);
    }
    [[nodiscard]] const SmartPtr<BufferAccess>& getAccess() const { return access; }

protected:
    // The first thing that the destructor of the object's own class does: waits for those who read the bytes.
    void closeAccess();

private:
    const SmartPtr<BufferAccess> access;
    CacheSlot cache;
    std::atomic<bool> partiallyInvalid = false;
    std::atomic<uint64_t> invalidCount = 0;
    std::atomic<uint64_t> revision = 0;
};

class TypedBufferStrategy {
public:
    virtual ~TypedBufferStrategy() = default;

    [[nodiscard]] virtual uint32_t getDataType() const = 0; // a BufferDataType
    [[nodiscard]] virtual const char* getTypeName() const {
        return "Mirath::EngineModel::TypedBufferStrategy";
    }
};

class PrimitiveTypeStrategy {
public:
    virtual ~PrimitiveTypeStrategy() = default;

    [[nodiscard]] virtual uint32_t getPrimitiveType() const = 0; // a PrimitiveType
};

class VertexBuffer : public Buffer, public SolidBufferStrategy, public TypedBufferStrategy {
public:
    void accept(BufferVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::VertexBuffer"; }

    [[nodiscard]] virtual std::size_t getComponentsPerElement() const = 0;
    [[nodiscard]] virtual std::size_t getVertexCount() const = 0;
};

class IndexBuffer : public Buffer,
                    public SolidBufferStrategy,
                    public TypedBufferStrategy,
                    public PrimitiveTypeStrategy {
public:
    void accept(BufferVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::IndexBuffer"; }

    [[nodiscard]] virtual std::size_t getIndexCount() const = 0;
};

// Several vertex buffers interleaved in one block. Its parts stand in for the originals.
class CompositeVertexBuffer : public Buffer, public SolidBufferStrategy {
public:
    void accept(BufferVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::CompositeVertexBuffer";
    }

    [[nodiscard]] virtual std::size_t getPartsCount() const = 0;
};

// One attribute inside a composite buffer, which it keeps alive. It has no bytes of its own; its scalars may
// lie at any address.
class PartVertexBuffer : public Buffer, public TypedBufferStrategy {
public:
    void accept(BufferVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::PartVertexBuffer"; }

    [[nodiscard]] virtual const SmartPtr<Cache>& getCache() const { return cache.get(); }
    virtual void setCache(const SmartPtr<Cache>& next) { cache.set(next); }

    [[nodiscard]] virtual std::size_t getStride() const = 0; // bytes from one vertex to the next
    [[nodiscard]] virtual std::size_t getOffset() const = 0; // bytes from the start of a vertex
    [[nodiscard]] virtual SmartPtr<CompositeVertexBuffer> getCompositeBuffer() const = 0;
    [[nodiscard]] virtual std::size_t getComponentsPerElement() const = 0;

private:
    CacheSlot cache;
};

} // namespace Mirath::EngineModel
