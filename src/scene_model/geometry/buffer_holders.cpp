/*
 * Both setters end in one `resize`, which turns elements into bytes and works under the buffer's
 * lock.
 */
#include "scene_model/geometry/buffer_holders.h"

#include "scene_model/checked_size.h"

namespace Mirath::EngineModel {

template <typename Kind>
void BufferHolder<Kind>::resize(std::size_t count, std::size_t scalarsPerElement) {
    const auto lock = this->lockData();
    // With 4-byte scalars, 100 vertices of 3 components take 100 * (3 * 4) = 1200 bytes.
    if (const std::size_t scalarSize = BufferDataType::getSize(dataType); scalarSize != 0)
        data.resize(multiplySizes(count, multiplySizes(scalarsPerElement, scalarSize)));
    memory.set(int64_t(data.getSize()));
    elementCount = count; // last: one that the data cannot follow must not remain
}

void VertexBufferHolder::setVertexCount(std::size_t count) {
    resize(count, componentsPerElement);
}

void IndexBufferHolder::setSize(std::size_t count) {
    resize(count, 1);
}

} // namespace Mirath::EngineModel
