#pragma once

// Vertex and index data, which the application writes in place and then invalidates. The engine's buffers
// lock themselves against the renderer; the application changes them on one thread.

#include "api/render/handles.h"
#include "core/runtime/exception.h"

#include <cstddef>
#include <cstdint>
#include <span>

namespace Qenx {

// A part of a composite buffer answers only `getDataType`, a composite buffer all but that.
class Buffer : public Handle {
public:
    // Stands for no buffer.
    Buffer() = default;
    explicit Buffer(const Handle& handle) : Handle(handle) {}

    // The bytes stay where they are until the buffer is resized.
    [[nodiscard]] std::span<std::byte> getBuffer() const;
    [[nodiscard]] std::uint32_t getUsageType() const { return getSolidPart().getUsageType(); }
    [[nodiscard]] std::uint32_t getDataType() const;

    // The two trade their GPU buffers.
    void swap(const Buffer& other) { getSolidPart().swap(other.getSolidPart()); }
    // The first `count` elements changed; all of them for a negative count.
    void invalidate(int count = -1);

private:
    [[nodiscard]] EngineModel::SolidBufferStrategy& getSolidPart() const;
};

// The default constructors below stand for no buffer, too.
class VertexBuffer : public HandleOf<EngineModel::VertexBuffer, Buffer> {
public:
    VertexBuffer() = default;
    VertexBuffer(std::uint32_t componentsPerElement, std::uint32_t dataType, std::uint32_t usageType,
                 int vertexCount);
    explicit VertexBuffer(const SmartPtr<Native>& buffer) : HandleOf(makeHandle(buffer)) {}

    [[nodiscard]] std::uint32_t getComponentsPerElement() const { return native().getComponentsPerElement(); }
    [[nodiscard]] std::uint32_t getVertexCount() const { return native().getVertexCount(); }
    // Keeps the bytes that still fit; new ones are zero.
    void setVertexCount(int count);
};

class IndexBuffer : public HandleOf<EngineModel::IndexBuffer, Buffer> {
public:
    IndexBuffer() = default;
    // Of unsigned 16-bit indices.
    IndexBuffer(std::uint32_t primitiveType, std::uint32_t usageType, int size);
    explicit IndexBuffer(const SmartPtr<Native>& buffer) : HandleOf(makeHandle(buffer)) {}

    [[nodiscard]] std::uint32_t getPrimitiveType() const { return native().getPrimitiveType(); }
    void setSize(int size);
};

class CompositeVertexBuffer : public Buffer {
public:
    CompositeVertexBuffer() = default;
    explicit CompositeVertexBuffer(const SmartPtr<EngineModel::CompositeVertexBuffer>& buffer)
        : Buffer(makeHandle(buffer)) {}
};

class PartVertexBuffer : public HandleOf<EngineModel::PartVertexBuffer, Buffer> {
public:
    PartVertexBuffer() = default;
    explicit PartVertexBuffer(const SmartPtr<Native>& buffer) : HandleOf(makeHandle(buffer)) {}

    [[nodiscard]] std::uint32_t getStride() const { return native().getStride(); }
    [[nodiscard]] std::uint32_t getOffset() const { return native().getOffset(); }
    [[nodiscard]] std::uint32_t getComponentsPerElement() const { return native().getComponentsPerElement(); }
    [[nodiscard]] CompositeVertexBuffer getCompositeBuffer() const {
        return CompositeVertexBuffer(native().getCompositeBuffer());
    }
};

// The buffer as the kind that it must be. Refuses an empty pointer and every other kind.
template <typename Kind>
[[nodiscard]] SmartPtr<Kind> checkBufferType(const SmartPtr<EngineModel::Buffer>& buffer) {
    if (!buffer)
        throw Mirath::Runtime::NullPointerException("buffer is null");
    return {buffer, &Detail::castDown<Kind>(*buffer)};
}

} // namespace Qenx
