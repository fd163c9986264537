/*
 * Packs separate vertex buffers into one block in which the attributes of a vertex lie side by
 * side. `measure` goes over the inputs first and gives the bytes per vertex and the greatest
 * vertex count. `create` then allocates the composite once and walks the inputs in the same order,
 * making a part that describes each attribute's place and copying the attribute there. Sources are
 * locked one at a time, in both passes.
 */
#include "scene_model/geometry/composite_vertex_buffer_builder.h"

#include "core/runtime/exception.h"
#include "scene_model/checked_size.h"
#include "scene_model/geometry/buffer.h"

#include <algorithm>
#include <cstring>

namespace Mirath::EngineModel {

namespace {

// Its size is fixed at construction and the bytes start as zero, so an input with fewer vertices
// than the longest leaves zeros in the vertices that it does not reach.
class CompositeVertexBufferImpl : public CompositeVertexBuffer {
public:
    CompositeVertexBufferImpl(std::size_t size, uint32_t usage, std::size_t partsCount)
        : bytes(size), usage(usage), partsCount(partsCount) {}
    ~CompositeVertexBufferImpl() override { closeAccess(); }

    [[nodiscard]] void* getBuffer() override { return bytes.empty() ? nullptr : bytes.data(); }
    [[nodiscard]] const void* getBuffer() const override { return bytes.empty() ? nullptr : bytes.data(); }
    [[nodiscard]] std::size_t getBufferSize() const override { return bytes.size(); }
    [[nodiscard]] uint32_t getUsageType() const override { return usage; }
    [[nodiscard]] std::size_t getPartsCount() const override { return partsCount; }

private:
    std::vector<unsigned char> bytes;
    const uint32_t usage;
    const std::size_t partsCount;
};

// Describes one attribute inside the composite. It copies the data type and component count from
// the original and keeps no pointer to it, but it does hold the composite.
class PartVertexBufferImpl : public PartVertexBuffer {
public:
    PartVertexBufferImpl(const SmartPtr<CompositeVertexBuffer>& composite, const VertexBuffer& original,
                         std::size_t offset, std::size_t stride)
        : composite(composite),
          dataType(original.getDataType()),
          componentsPerElement(original.getComponentsPerElement()),
          offset(offset),
          stride(stride) {}

    [[nodiscard]] uint32_t getDataType() const override { return dataType; }
    [[nodiscard]] std::size_t getStride() const override { return stride; }
    [[nodiscard]] std::size_t getOffset() const override { return offset; }
    [[nodiscard]] SmartPtr<CompositeVertexBuffer> getCompositeBuffer() const override { return composite; }
    [[nodiscard]] std::size_t getComponentsPerElement() const override { return componentsPerElement; }

private:
    const SmartPtr<CompositeVertexBuffer> composite;
    const uint32_t dataType;
    const std::size_t componentsPerElement;
    const std::size_t offset;
    const std::size_t stride;
};

// A data type without a known size counts as float: 3 such components take 3 * sizeof(float)
// bytes.
std::size_t getVertexSize(const VertexBuffer& buffer) {
    const std::size_t scalarSize = BufferDataType::getSize(buffer.getDataType());
    return multiplySizes(scalarSize != 0 ? scalarSize : sizeof(float), buffer.getComponentsPerElement());
}

// By the bytes that are there, whatever count the buffer gives.
std::size_t countVertices(const VertexBuffer& buffer, std::size_t vertexSize) {
    // An incomplete vertex at the end is dropped: 40 bytes at 12 per vertex give 3. A buffer of
    // zero components has no vertices, which also avoids dividing by zero.
    return vertexSize != 0 ? buffer.getBufferSize() / vertexSize : 0;
}

// `count` is what the composite has room for; `target` is the attribute's place in its first vertex.
void copyVertices(const VertexBuffer& buffer, unsigned char* target, std::size_t stride, std::size_t count) {
    const auto lock = buffer.lockData();
    const std::size_t vertexSize = getVertexSize(buffer);
    const auto* source = static_cast<const unsigned char*>(buffer.getBuffer());
    // The lock was released after measuring, so the buffer may have grown since; the smaller count
    // keeps the copy within the composite.
    for (std::size_t left = std::min(count, countVertices(buffer, vertexSize)); left > 0; --left) {
        std::memcpy(target, source, vertexSize);
        source += vertexSize;
        target += stride;
    }
}

} // namespace

CompositeVertexBufferBuilder::Layout CompositeVertexBufferBuilder::measure(const std::vector<Input>& inputs) {
    Layout layout;
    for (const auto& [name, buffer] : inputs) {
        if (!buffer)
            throw Runtime::NullPointerException("CompositeVertexBufferBuilder, create error - null buffer");
        const auto lock = buffer->lockData();
        const std::size_t vertexSize = getVertexSize(*buffer);
        // Three floats and then two floats give a stride of 12 + 8 = 20, with the parts at offsets
        // 0 and 12.
        layout.stride = addSizes(layout.stride, vertexSize);
        layout.vertexCount = std::max(layout.vertexCount, countVertices(*buffer, vertexSize));
    }
    return layout;
}

SmartPtr<CompositeVertexBufferBuilder> CompositeVertexBufferBuilder::create(const std::vector<Input>& inputs,
                                                                            uint32_t usage) {
    // Comes first also because it throws for a null input; the loop below dereferences each buffer
    // without a check.
    const auto [stride, count] = measure(inputs);
    const SmartPtr<CompositeVertexBufferBuilder> builder(new CompositeVertexBufferBuilder);
    builder->composite = SmartPtr<CompositeVertexBuffer>(
        new CompositeVertexBufferImpl(multiplySizes(stride, count), usage, inputs.size()));
    auto* const bytes = static_cast<unsigned char*>(builder->composite->getBuffer());
    std::size_t offset = 0;
    for (const auto& [name, buffer] : inputs) {
        builder->parts.emplace_back(name, SmartPtr<PartVertexBuffer>(new PartVertexBufferImpl(
                                              builder->composite, *buffer, offset, stride)));
        // Null when the composite has no bytes. The parts are made all the same, so their indices
        // still match the inputs.
        if (bytes != nullptr)
            copyVertices(*buffer, bytes + offset, stride, count);
        offset += getVertexSize(*buffer);
    }
    return builder;
}

} // namespace Mirath::EngineModel
