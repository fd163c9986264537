#pragma once

// Vertex and index buffers that own their bytes. The application resizes them, fills the bytes in place and
// then calls `invalidate`. Geometries share them; threads as for Buffer.

#include "core/system/data.h"
#include "core/system/native_memory.h"
#include "scene_model/geometry/buffer.h"

namespace Mirath::EngineModel {

// What both have in common; `Kind` is the buffer that it implements.
template <typename Kind>
class BufferHolder : public Kind {
public:
    [[nodiscard]] uint32_t getDataType() const override { return dataType; }
    [[nodiscard]] void* getBuffer() override { return data.isEmpty() ? nullptr : data.getPointer(); }
    [[nodiscard]] const void* getBuffer() const override {
        return data.isEmpty() ? nullptr : data.getPointer();
    }
    [[nodiscard]] std::size_t getBufferSize() const override { return data.getSize(); }
    [[nodiscard]] uint32_t getUsageType() const override { return usage; }

protected:
    BufferHolder(uint32_t dataType, uint32_t usage) : dataType(dataType), usage(usage) {}

    [[nodiscard]] std::size_t getElementCount() const { return elementCount; }
    // New bytes are zero. A size that cannot be had throws and changes nothing; an unknown data type leaves
    // the data as they are.
    void resize(std::size_t count, std::size_t scalarsPerElement);

private:
    const uint32_t dataType;
    const uint32_t usage;
    std::atomic<uint64_t> elementCount = 0;
    System::Data data;
    System::NativeMemory memory; // of the data
};

class VertexBufferHolder : public BufferHolder<VertexBuffer> {
public:
    VertexBufferHolder(std::size_t componentsPerElement, uint32_t dataType, uint32_t usage)
        : BufferHolder(dataType, usage), componentsPerElement(componentsPerElement) {}
    ~VertexBufferHolder() override { closeAccess(); }

    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::VertexBufferHolder";
    }
    [[nodiscard]] std::size_t getComponentsPerElement() const override { return componentsPerElement; }
    [[nodiscard]] std::size_t getVertexCount() const override { return getElementCount(); }
    void setVertexCount(std::size_t count);

private:
    const std::size_t componentsPerElement;
};

class IndexBufferHolder : public BufferHolder<IndexBuffer> {
public:
    IndexBufferHolder(uint32_t primitiveType, uint32_t dataType, uint32_t usage)
        : BufferHolder(dataType, usage), primitiveType(primitiveType) {}
    ~IndexBufferHolder() override { closeAccess(); }

    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::IndexBufferHolder";
    }
    [[nodiscard]] uint32_t getPrimitiveType() const override { return primitiveType; }
    [[nodiscard]] std::size_t getIndexCount() const override { return getElementCount(); }
    void setSize(std::size_t count);

private:
    const uint32_t primitiveType;
};

} // namespace Mirath::EngineModel
