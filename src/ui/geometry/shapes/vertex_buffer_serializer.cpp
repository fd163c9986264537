/*
 * Copies vertex data into a new, tightly packed holder, chosen by the kind of buffer visited. A
 * plain buffer is copied as one block, an interleaved attribute element by element. Both visits
 * store the copy in `result` before they lock the source and fill it.
 */
#include "ui/geometry/shapes/vertex_buffer_serializer.h"

#include "scene_model/checked_size.h"
#include "scene_model/geometry/buffer_holders.h"
#include "ui/base/exception.h"

#include <algorithm>
#include <cstring>

namespace Mirath::UIEngine {

using EngineModel::VertexBufferHolder;
using System::SmartPtr;

namespace {

// Only those that lie wholly inside the data.
std::size_t countElements(const EngineModel::PartVertexBuffer& part, std::size_t elementSize,
                          std::size_t dataSize) {
    // The offset is compared first, since the unsigned subtraction would otherwise wrap around.
    // With 60 bytes, offset 12, stride 20 and elements of 8 bytes, the line below gives 40 / 20 +
    // 1 = 3.
    if (part.getStride() == 0 || part.getOffset() >= dataSize || elementSize > dataSize - part.getOffset())
        return 0;
    return (dataSize - part.getOffset() - elementSize) / part.getStride() + 1;
}

} // namespace

// The copy is sized before the source is locked: the locks of two buffers are taken in a fixed order only.
void VertexBufferSerializer::visit(EngineModel::VertexBuffer& buffer) {
    const SmartPtr<VertexBufferHolder> copy(new VertexBufferHolder(
        buffer.getComponentsPerElement(), buffer.getDataType(), buffer.getUsageType()));
    copy->setVertexCount(buffer.getVertexCount());
    result = copy;

    const auto lock = buffer.lockData();
    // The size is read again under the lock, and the smaller one keeps the copy within both
    // buffers. `memcpy` is left out for 0 bytes, as it needs valid pointers even then.
    if (const std::size_t size = std::min(buffer.getBufferSize(), copy->getBufferSize()); size != 0)
        std::memcpy(copy->getBuffer(), buffer.getBuffer(), size);
}

void VertexBufferSerializer::visit(EngineModel::PartVertexBuffer& part) {
    const std::size_t scalarSize = EngineModel::BufferDataType::getSize(part.getDataType());
    if (scalarSize == 0)
        throw Exception("VertexBufferSerializer. Invalid data type of vertex buffer");
    const std::size_t elementSize = EngineModel::multiplySizes(scalarSize, part.getComponentsPerElement());
    const SmartPtr<EngineModel::CompositeVertexBuffer> composite = part.getCompositeBuffer();
    const std::size_t count =
        countElements(part, elementSize, composite->getBufferSize()); // it is never resized

    const SmartPtr<VertexBufferHolder> copy(new VertexBufferHolder(
        part.getComponentsPerElement(), part.getDataType(), composite->getUsageType()));
    copy->setVertexCount(count);
    result = copy;
    auto* const target = static_cast<unsigned char*>(copy->getBuffer());
    // Without storage there is nothing to fill, and the empty copy is already the result.
    if (target == nullptr)
        return;

    const auto lock = composite->lockData();
    const auto* const source = static_cast<const unsigned char*>(composite->getBuffer()) + part.getOffset();
    // The source advances by its stride and the target by the bare element, for example by 20 and
    // 8 bytes.
    for (std::size_t i = 0; i < count; ++i)
        std::memcpy(target + i * elementSize, source + i * part.getStride(), elementSize);
}

} // namespace Mirath::UIEngine
