/*
 * Walks over a material's properties or a geometry's buffers and notes whose turn it is before
 * letting it accept the scanner, so that the visit can ask for the name.
 */
#include "shader_generation/scanners.h"

#include "scene_model/geometry/buffer.h"
#include "scene_model/geometry/geometry.h"
#include "scene_model/properties/property.h"

namespace Mirath::EngineModel {

void MaterialScanner::scanProperties(const PropertyHolder& material) {
    for (const PropertyHolder::Entry& entry : material) {
        currentProperty = &entry;
        entry.property->accept(*this);
    }
}

void GeometryScanner::scanBuffers(const Geometry& geometry) {
    const std::size_t count = geometry.getBuffersCount();
    for (std::size_t index = 0; index < count; ++index) {
        currentBufferName = &geometry.getBufferName(index);
        // Geometries with a fixed set of slots leave some of them empty.
        if (const SmartPtr<Buffer> buffer = geometry.getBuffer(index))
            buffer->accept(*this);
    }
    if (const SmartPtr<IndexBuffer> indexBuffer = geometry.getIndexBuffer()) {
        // Static, because currentBufferName still points to it after this block has ended.
        static const std::string noName;
        currentBufferName = &noName;
        indexBuffer->accept(*this);
    }
}

} // namespace Mirath::EngineModel
