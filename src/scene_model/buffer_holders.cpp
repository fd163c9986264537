#include "scene_model/buffer_holders.h"

#include "scene_model/checked_size.h"

namespace Mirath::EngineModel {

namespace {

// The count is stored last: one that the data cannot follow must not remain.
void resizeElements(System::Data& data, std::atomic<uint64_t>& storedCount, std::size_t count,
                    std::size_t scalarsPerElement, uint32_t dataType) {
    if (const std::size_t scalarSize = BufferDataType::getSize(dataType); scalarSize != 0)
        data.resize(multiplySizes(count, multiplySizes(scalarsPerElement, scalarSize)));
    storedCount = count;
}

} // namespace

void VertexBufferHolder::setVertexCount(std::size_t count) {
    const auto lock = lockData();
    resizeElements(data, vertexCount, count, componentsPerElement, dataType);
}

void IndexBufferHolder::setSize(std::size_t count) {
    const auto lock = lockData();
    resizeElements(data, indexCount, count, 1, dataType);
}

} // namespace Mirath::EngineModel
