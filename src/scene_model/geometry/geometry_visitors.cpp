/*
 * Computes bounding boxes and element counts for the different kinds of buffer. For a box, a plain
 * vertex buffer and a part of a composite are both reduced to a block of evenly spaced vertices,
 * and the data type then selects the loop that reads its scalars. Bytes are read under the lock of
 * the buffer that owns them, which for a part is the composite. A visit leaves its result in the
 * visitor, replacing the previous one.
 */
#include "scene_model/geometry/geometry_visitors.h"

#include "scene_model/exception.h"
#include "scene_model/geometry/buffer.h"

#include <algorithm>
#include <cstring>
#include <iterator>

namespace Mirath::EngineModel {

namespace {

// Equal vertices at equal distances.
struct VertexBlock {
    const unsigned char* data; // the first vertex
    std::size_t size;          // bytes from there to the end of the buffer
    std::size_t stride;        // 0 for vertices without a gap
    uint32_t dataType;
    std::size_t components;
};

// Needs 2 or 3 components, which `arePositions` ensures; more would overrun `scalars`. With 2, the
// third coordinate stays as the box was constructed.
template <typename Scalar>
BoundingBox computeBox(const VertexBlock& block) {
    BoundingBox box;
    const std::size_t vertexSize = sizeof(Scalar) * block.components;
    const std::size_t stride = block.stride != 0 ? block.stride : vertexSize;
    // Less than one whole vertex leaves the box as constructed, and the subtraction below cannot
    // wrap around.
    if (block.data == nullptr || block.size < vertexSize)
        return box;

    // The last vertex needs no full stride after it. In a composite of 40 bytes with stride 20, an
    // 8-byte part at offset 12 has 28 bytes left: (28 - 8) / 20 + 1 = 2 vertices, where 28 / 20
    // would give 1.
    const std::size_t count = (block.size - vertexSize) / stride + 1;
    for (std::size_t vertex = 0; vertex < count; ++vertex) {
        Scalar scalars[3]; // copied out: parts of composite buffers are not aligned
        std::memcpy(scalars, block.data + vertex * stride, vertexSize);
        for (std::size_t component = 0; component < block.components; ++component) {
            const auto value = static_cast<float>(scalars[component]);
            float& minimum = box.minimum[component];
            float& maximum = box.maximum[component];
            // The first vertex sets both limits, so the box's initial values do not widen the
            // result.
            minimum = vertex == 0 ? value : std::min(minimum, value);
            maximum = vertex == 0 ? value : std::max(maximum, value);
        }
    }
    return box;
}

// By the codes of BufferDataType.
constexpr BoundingBox (*COMPUTE_BOX[])(const VertexBlock&) = {
    computeBox<int8_t>,  computeBox<uint8_t>,  computeBox<int16_t>, computeBox<uint16_t>,
    computeBox<int32_t>, computeBox<uint32_t>, computeBox<float>,   computeBox<double>,
};

bool arePositions(uint32_t dataType, std::size_t components) {
    if (components != 2 && components != 3)
        return false;
    // Guards the index into the table. It comes after the component check, so a buffer of, say, 4
    // components gives false whatever its type.
    if (dataType >= std::size(COMPUTE_BOX))
        throw Exception("Buffer type is undefined");
    return true;
}

BoundingBox enclose(const VertexBlock& block) {
    return arePositions(block.dataType, block.components) ? COMPUTE_BOX[block.dataType](block)
                                                          : BoundingBox::none();
}

} // namespace

void BoundBoxBufferVisitor::visit(VertexBuffer& buffer) {
    const auto lock = buffer.lockData();
    const auto* const data = static_cast<const unsigned char*>(buffer.getBuffer());
    box = enclose({data, buffer.getBufferSize(), 0, buffer.getDataType(), buffer.getComponentsPerElement()});
}

void BoundBoxBufferVisitor::visit(PartVertexBuffer& buffer) {
    VertexBlock block{nullptr, 0, buffer.getStride(), buffer.getDataType(), buffer.getComponentsPerElement()};
    const SmartPtr<CompositeVertexBuffer> composite = buffer.getCompositeBuffer();
    if (!composite) {
        box = enclose(block);
        return;
    }
    const auto lock = composite->lockData();
    // A part that starts at or beyond the end keeps its null data; subtracting would wrap around.
    if (composite->getBufferSize() > buffer.getOffset()) {
        block.data = static_cast<const unsigned char*>(composite->getBuffer()) + buffer.getOffset();
        block.size = composite->getBufferSize() - buffer.getOffset();
    }
    box = enclose(block);
}

// Looks at the format only, so an empty buffer of 3 floats also counts as having a box.
void HasBoundBoxBufferVisitor::visit(VertexBuffer& buffer) {
    found = arePositions(buffer.getDataType(), buffer.getComponentsPerElement());
}

void HasBoundBoxBufferVisitor::visit(PartVertexBuffer& buffer) {
    found = arePositions(buffer.getDataType(), buffer.getComponentsPerElement());
}

void GetCountBufferVisitor::visit(VertexBuffer& buffer) {
    count = buffer.getVertexCount();
}

void GetCountBufferVisitor::visit(PartVertexBuffer& buffer) {
    const SmartPtr<CompositeVertexBuffer> composite = buffer.getCompositeBuffer();
    const std::size_t stride = buffer.getStride();
    // Counts whole strides of the composite, so all its parts give the same number: 40 bytes at
    // stride 20 are 2 vertices.
    count = composite && stride != 0 ? composite->getBufferSize() / stride : 0;
}

void GetCountBufferVisitor::visit(IndexBuffer& buffer) {
    count = buffer.getIndexCount();
}

} // namespace Mirath::EngineModel
