/*
 * Keeps vertex or index data in one block, beside an element count and the codes that describe it.
 * The sizing methods work out the bytes from the count and the scalar size, resize the block under
 * `lockData` and store the count last, so a resize that throws leaves the old count. The getters
 * take no lock, because those who already hold the one that is not recursive call them too. A
 * resize may move the block, so a pointer from `getBuffer` must be fetched again after it.
 */
#pragma once

// Vertex and index buffers that own their bytes. The application resizes them, fills the bytes in place and
// then calls `invalidate`.

#include "core/system/data.h"
#include "scene_model/buffer.h"

namespace Mirath::EngineModel {

class VertexBufferHolder : public VertexBuffer {
public:
    // Starts empty: `getBuffer` answers null until `setVertexCount` has made room. The codes are
    // stored unchecked.
    VertexBufferHolder(std::size_t componentsPerElement, uint32_t dataType, uint32_t usage)
        : componentsPerElement(componentsPerElement), dataType(dataType), usage(usage) {}

    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::VertexBufferHolder";
    }
    [[nodiscard]] std::size_t getComponentsPerElement() const override { return componentsPerElement; }
    [[nodiscard]] std::size_t getVertexCount() const override { return vertexCount; }
    [[nodiscard]] uint32_t getDataType() const override { return dataType; }
    [[nodiscard]] void* getBuffer() override { return data.isEmpty() ? nullptr : data.getPointer(); }
    [[nodiscard]] const void* getBuffer() const override {
        return data.isEmpty() ? nullptr : data.getPointer();
    }
    [[nodiscard]] std::size_t getBufferSize() const override { return data.getSize(); }
    [[nodiscard]] uint32_t getUsageType() const override { return usage; }

    // New bytes are zero. A size that cannot be had throws and changes nothing; an unknown data type leaves
    // the data as they are.
    void setVertexCount(std::size_t count);

private:
    const std::size_t componentsPerElement;
    const uint32_t dataType;
    const uint32_t usage;
    // Atomic because it is written under the lock but read without it. An unknown data type still
    // changes the count and not the data, so take the size in bytes from `getBufferSize`.
    std::atomic<uint64_t> vertexCount = 0;
    System::Data data;
};

// Here an element is a single scalar: 12 indices of type UnsignedShort take 24 bytes.
class IndexBufferHolder : public IndexBuffer {
public:
    IndexBufferHolder(uint32_t primitiveType, uint32_t dataType, uint32_t usage)
        : primitiveType(primitiveType), dataType(dataType), usage(usage) {}

    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::IndexBufferHolder";
    }
    [[nodiscard]] std::size_t getIndexCount() const override { return indexCount; }
    [[nodiscard]] uint32_t getPrimitiveType() const override { return primitiveType; }
    [[nodiscard]] uint32_t getDataType() const override { return dataType; }
    [[nodiscard]] void* getBuffer() override { return data.isEmpty() ? nullptr : data.getPointer(); }
    [[nodiscard]] const void* getBuffer() const override {
        return data.isEmpty() ? nullptr : data.getPointer();
    }
    [[nodiscard]] std::size_t getBufferSize() const override { return data.getSize(); }
    [[nodiscard]] uint32_t getUsageType() const override { return usage; }

    // As VertexBufferHolder::setVertexCount.
    void setSize(std::size_t count);

private:
    const uint32_t primitiveType;
    const uint32_t dataType;
    const uint32_t usage;
    std::atomic<uint64_t> indexCount = 0;
    System::Data data;
};

} // namespace Mirath::EngineModel
