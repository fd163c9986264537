/*
 * Keeps named buffers in the order in which they were added and looks them up by name or index
 * under one mutex. The index buffer and primitive type are fixed at construction and are read
 * without it. A box that was set explicitly takes precedence over the one that the base class
 * computes from the buffers.
 */
#include "scene_model/geometry/geometry_holder.h"

#include "core/runtime/exception.h"
#include "scene_model/exception.h"
#include "scene_model/geometry/buffer.h"

namespace Mirath::EngineModel {

// Points matter only for an empty pointer; otherwise `getPrimitiveType` asks the index buffer.
GeometryHolder::GeometryHolder(const SmartPtr<IndexBuffer>& indexBuffer)
    : indexBuffer(indexBuffer), primitiveType(PrimitiveType::Points) {}

GeometryHolder::GeometryHolder(uint32_t primitiveType) : primitiveType(primitiveType) {}

SmartPtr<Buffer> GeometryHolder::getBuffer(const std::string& name) const {
    const Runtime::LockGuard lock(buffersMutex);
    const Entry* const entry = find(name);
    if (entry == nullptr)
        throw Exception("GeometryHolder, getBuffer error - buffer " + name + " was not found");
    return entry->buffer;
}

SmartPtr<Buffer> GeometryHolder::getBuffer(std::size_t index) const {
    const Runtime::LockGuard lock(buffersMutex);
    if (index >= buffers.size())
        throw Exception("GeometryHolder, getBuffer - index is out of list size");
    return buffers[index].buffer;
}

// The reference is used after the lock is gone. That holds because entries are only appended to a
// deque, which does not move them, and names are not changed afterwards.
const std::string& GeometryHolder::getBufferName(std::size_t index) const {
    const Runtime::LockGuard lock(buffersMutex);
    if (index >= buffers.size())
        throw Exception("GeometryHolder, getBufferName - index is out of list size");
    return buffers[index].name;
}

std::size_t GeometryHolder::getBuffersCount() const {
    const Runtime::LockGuard lock(buffersMutex);
    return buffers.size();
}

uint32_t GeometryHolder::getPrimitiveType() const {
    return indexBuffer ? indexBuffer->getPrimitiveType() : primitiveType;
}

BoundingBox GeometryHolder::getBoundingBox() const {
    {
        // The lock must end with this block: the base class calls `getBuffer`, which takes the
        // same mutex.
        const Runtime::LockGuard lock(buffersMutex);
        if (explicitBoundingBox)
            return *explicitBoundingBox;
    }
    return Geometry::getBoundingBox();
}

void GeometryHolder::addBuffer(const std::string& name, const SmartPtr<Buffer>& buffer) {
    if (name.empty())
        throw Exception("GeometryHolder, addBuffer error - empty buffer name is forbidden");
    if (!buffer)
        throw Runtime::NullPointerException("GeometryHolder, addBuffer error - null buffer is forbidden");

    const Runtime::LockGuard lock(buffersMutex);
    // The search and the insertion share one lock, so two threads cannot both add the same name.
    if (find(name) != nullptr)
        throw Exception("GeometryHolder, addBuffer error - buffer " + name + " is already in list");
    buffers.push_back({name, buffer});
}

void GeometryHolder::setBoundingBox(const BoundingBox& box) {
    const Runtime::LockGuard lock(buffersMutex);
    explicitBoundingBox = box;
}

// The caller must hold `buffersMutex`, here and for as long as it uses the returned entry.
const GeometryHolder::Entry* GeometryHolder::find(const std::string& name) const {
    for (const Entry& entry : buffers) {
        if (entry.name == name)
            return &entry;
    }
    return nullptr;
}

} // namespace Mirath::EngineModel
