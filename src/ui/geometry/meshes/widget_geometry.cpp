/*
 * Guards access to a layer's mesh and turns the finished mesh into what is drawn. Buffers are
 * filled through the base class; here come the checks that throw on a bad index, missing indices
 * or a source of the wrong class. Positions and texture coordinates must both be there before the
 * mesh is interleaved.
 */
#include "ui/geometry/meshes/widget_geometry.h"

#include "core/runtime/exception.h"
#include "scene_model/geometry/composite_vertex_buffer_builder.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/properties/property_names.h"
#include "ui/base/exception.h"

namespace Mirath::UIEngine {

using EngineModel::Buffer;
using EngineModel::PROPERTY_NAME_POSITIONS;
using EngineModel::PROPERTY_NAME_TEXTURE_COORDS;

namespace {

// `otherwise` is the message of the exception when the mesh has no such buffer.
SmartPtr<EngineModel::VertexBuffer> requireBuffer(const WidgetGeometry& mesh, const std::string& name,
                                                  const char* otherwise) {
    const SmartPtr<Buffer> buffer = mesh.getBuffer(name);
    if (!buffer)
        throw Runtime::NullPointerException(otherwise);
    return SmartPtr<EngineModel::VertexBuffer>(buffer);
}

} // namespace

const std::string& WidgetGeometry::getBufferName(std::size_t index) const {
    if (index >= commonBufferCount)
        throw Exception("GeometryHolder, getBufferName - index is out of list size");
    return getCommonBufferName(index);
}

void WidgetGeometry::resizeIndexBuffer(std::size_t count) {
    // Making the buffer here is no option, because it needs a primitive type that never changes
    // afterwards.
    if (!indexBuffer)
        throw Runtime::NullPointerException(
            "WidgetGeometry::resizeIndexBuffer error - index buffer was not created");
    indexBuffer->resize(count);
}

void WidgetGeometry::copyFrom(const SmartPtr<Geometry>& source) {
    // The cast gives null for an empty pointer as well as for another class, so one check covers
    // both.
    const auto* const mesh = dynamic_cast<const WidgetGeometry*>(source.get());
    if (mesh == nullptr)
        throw Exception("WidgetGeometry::copyFrom error - source is no WidgetGeometry");
    copyCommonBuffers(*mesh);
}

SmartPtr<EngineModel::Geometry> interleaveStrip(const WidgetGeometry& mesh) {
    using EngineModel::GeometryHolder;
    // The list is evaluated in order, so if both buffers are missing the error names the
    // positions. Normals are not passed on.
    const auto parts = EngineModel::CompositeVertexBufferBuilder::create(
        {{PROPERTY_NAME_POSITIONS,
          requireBuffer(mesh, PROPERTY_NAME_POSITIONS, "No position buffer in new geometry")},
         {PROPERTY_NAME_TEXTURE_COORDS, requireBuffer(mesh, PROPERTY_NAME_TEXTURE_COORDS,
                                                      "Not texture coordinates Buffer in new geometry")}},
        EngineModel::BufferUsage::StaticDraw);
    const SmartPtr<EngineModel::IndexBuffer> indices = mesh.getIndexBuffer();
    // With indices the primitive type comes from their buffer; without them the vertices are drawn
    // in order as a strip.
    const SmartPtr<GeometryHolder> geometry(
        indices ? new GeometryHolder(indices)
                : new GeometryHolder(EngineModel::PrimitiveType::TriangleStrip));
    for (std::size_t i = 0; i < parts->getBuffersCount(); ++i)
        geometry->addBuffer(parts->getBufferName(i), parts->getBuffer(i));
    geometry->setBoundingBox(mesh.getBoundingBox());
    return geometry;
}

} // namespace Mirath::UIEngine
