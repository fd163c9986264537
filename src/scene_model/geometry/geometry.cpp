/*
 * Answers what a renderer asks of a geometry, its box and the number of elements to draw, and
 * passes changes on to the registered drawables. Boxes and counts come from visitors sent to a
 * buffer at each call, so nothing computed is kept here. The one thing that `invalidate` stores is
 * a limit on the count, which `getCount` applies later.
 */
#include "scene_model/geometry/geometry.h"

#include "scene_model/exception.h"
#include "scene_model/geometry/buffer.h"
#include "scene_model/geometry/geometry_visitors.h"
#include "scene_model/nodes/drawable.h"

#include <algorithm>

namespace Mirath::EngineModel {

BoundingBox Geometry::getBoundingBox() const {
    const SmartPtr<Buffer> buffer = findBoundingBoxBuffer();
    if (!buffer)
        throw Exception("Buffer for bounding box was not found");
    BoundBoxBufferVisitor visitor;
    buffer->accept(visitor);
    return visitor.getBoundingBox();
}

bool Geometry::hasBoundingBox() const {
    const SmartPtr<Buffer> buffer = findBoundingBoxBuffer();
    if (!buffer)
        return false;
    HasBoundBoxBufferVisitor visitor;
    buffer->accept(visitor);
    return visitor.hasBoundingBox();
}

SmartPtr<Buffer> Geometry::findBoundingBoxBuffer() const {
    // The positions are a fallback for an empty pointer only; a `getBuffer` that throws for a
    // missing name ends the search here.
    if (const SmartPtr<Buffer> buffer = getBuffer(getBoundingBoxBufferName()))
        return buffer;
    return getBuffer(PROPERTY_NAME_POSITIONS);
}

void Geometry::setBoundingBoxBufferName(const std::string& name) {
    const Runtime::LockGuard lock(mutex);
    boundingBoxBufferName = name;
}

// Returns a copy, since another thread may replace the name once the lock is released.
std::string Geometry::getBoundingBoxBufferName() const {
    const Runtime::LockGuard lock(mutex);
    return boundingBoxBufferName;
}

void Geometry::addDrawable(Drawable* drawable) {
    const Runtime::LockGuard lock(mutex);
    drawables.add(drawable);
}

void Geometry::removeDrawable(Drawable* drawable) {
    const Runtime::LockGuard lock(mutex);
    drawables.remove(drawable);
}

void Geometry::notifyDrawablesCacheInvalid() {
    const Runtime::LockGuard lock(mutex);
    drawables.forEach<Drawable>([](Drawable& drawable) { drawable.invalidateCache(); });
}

void Geometry::notifyDrawablesBoundingBoxDirty() {
    const Runtime::LockGuard lock(mutex);
    drawables.forEach<Drawable>([](Drawable& drawable) { drawable.setBoundingBoxDirty(); });
}

void Geometry::invalidate() {
    // Lifts the limit before the drawables hear of the change, so one that asks for the count sees
    // the new state.
    countLimit = unlimited;
    notifyDrawablesCacheInvalid();
    notifyDrawablesBoundingBoxDirty();
}

void Geometry::invalidate(std::size_t count) {
    // With 100 vertices, 60 limits drawing to 60, while 100 or more sets no limit, so vertices
    // added later are drawn too.
    countLimit = computeCount() > count ? count : unlimited;
    notifyDrawablesCacheInvalid();
    notifyDrawablesBoundingBoxDirty();
}

std::size_t Geometry::getCount() const {
    return std::min<uint64_t>(countLimit, computeCount()); // buffers may have shrunk since the limit was set
}

std::size_t Geometry::computeCount() const {
    GetCountBufferVisitor visitor;
    // Without indices the first buffer's count stands for the whole geometry.
    if (const SmartPtr<IndexBuffer> indexBuffer = getIndexBuffer())
        indexBuffer->accept(visitor);
    else if (const SmartPtr<Buffer> buffer = getBuffer(std::size_t(0)))
        buffer->accept(visitor);
    return visitor.getCount();
}

// Goes through the names by index, because asking `getBuffer` for a name may throw.
SmartPtr<Buffer> findBuffer(const Geometry& geometry, const std::string& name) {
    const std::size_t count = geometry.getBuffersCount();
    for (std::size_t index = 0; index < count; ++index) {
        if (geometry.getBufferName(index) == name)
            return geometry.getBuffer(index);
    }
    return {};
}

} // namespace Mirath::EngineModel
