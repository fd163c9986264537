/*
 * Gives access to the bytes of engine buffers and creates and resizes vertex and index buffers.
 * The handle's body keeps the solid and typed sides of a buffer, found once when it was made, and
 * an operation on a side that is missing throws. Both constructors make the engine's holder first
 * and then size it through the same checked setter that the application calls.
 */
#include "api/render/geometry/buffers.h"

#include "scene_model/codes.h"
#include "scene_model/geometry/buffer_holders.h"

#include <stdexcept>

namespace Qenx {

namespace {

using EngineModel::BufferDataType;

template <typename Part>
Part& requirePart(Part* part) {
    if (part == nullptr)
        throw std::logic_error("operation not supported by this buffer type");
    return *part;
}

} // namespace

EngineModel::SolidBufferStrategy& Buffer::getSolidPart() const {
    return requirePart(requireBody<EngineModel::Buffer>(*this).solid);
}

std::span<std::byte> Buffer::getBuffer() const {
    EngineModel::SolidBufferStrategy& solid = getSolidPart();
    return {static_cast<std::byte*>(solid.getBuffer()), solid.getBufferSize()};
}

std::uint32_t Buffer::getDataType() const {
    return requirePart(requireBody<EngineModel::Buffer>(*this).typed).getDataType();
}

void Buffer::invalidate(int count) {
    // Zero is passed on as a count of zero; only a negative number means the whole buffer.
    if (count < 0)
        getSolidPart().invalidate();
    else
        getSolidPart().invalidate(count);
}

VertexBuffer::VertexBuffer(std::uint32_t componentsPerElement, std::uint32_t dataType,
                           std::uint32_t usageType, int vertexCount) {
    if (componentsPerElement == 0)
        throw std::invalid_argument("Invalid componentsPerElement");
    // Assigned here and not in the initializer list, so that a component count of zero is refused
    // before an engine object is made.
    Handle::operator=(
        makeHandleOfNew<EngineModel::VertexBufferHolder>(componentsPerElement, dataType, usageType));
    setVertexCount(vertexCount);
}

// The engine's own geometries may hold buffers that do not own their bytes.
void VertexBuffer::setVertexCount(int count) {
    auto& holder = requirePart(dynamic_cast<EngineModel::VertexBufferHolder*>(&native()));
    // Checked before the holder is touched, so a refused count leaves the buffer as it was.
    checkBlockSize(count, holder.getComponentsPerElement() * BufferDataType::getSize(holder.getDataType()));
    holder.setVertexCount(count);
}

IndexBuffer::IndexBuffer(std::uint32_t primitiveType, std::uint32_t usageType, int size)
    : HandleOf(makeHandleOfNew<EngineModel::IndexBufferHolder>(primitiveType, BufferDataType::UnsignedShort,
                                                               usageType)) {
    setSize(size);
}

void IndexBuffer::setSize(int size) {
    auto& holder = requirePart(dynamic_cast<EngineModel::IndexBufferHolder*>(&native()));
    checkBlockSize(size, BufferDataType::getSize(holder.getDataType()));
    holder.setSize(size);
}

} // namespace Qenx
