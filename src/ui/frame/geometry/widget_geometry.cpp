/*
 * Keeps up to three typed vertex buffers and an index buffer for one mesh. Vertex data is written
 * through useBuffer, which maps a name to its slot and makes the buffer on first use; readers go
 * by name or index and get an empty pointer for a missing one. interleaveStrip then turns the
 * finished mesh into the geometry that is drawn.
 */
#include "ui/frame/geometry/widget_geometry.h"

#include "core/runtime/exception.h"
#include "scene_model/geometry/composite_vertex_buffer_builder.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/properties/property_names.h"
#include "ui/base/exception.h"

#include <array>

namespace Mirath::UIEngine {

using EngineModel::Buffer;
using EngineModel::PROPERTY_NAME_NORMALS;
using EngineModel::PROPERTY_NAME_POSITIONS;
using EngineModel::PROPERTY_NAME_TEXTURE_COORDS;

namespace {

// The order must match the array in getBuffer(index), because the lookup by name finds an index
// here and uses it there.
constexpr std::array bufferNames{&PROPERTY_NAME_POSITIONS, &PROPERTY_NAME_NORMALS,
                                 &PROPERTY_NAME_TEXTURE_COORDS};

template <typename Kind>
Kind& obtain(SmartPtr<Kind>& slot) {
    if (!slot)
        slot.reset(new Kind);
    return *slot;
}

// Turns a missing buffer into an exception with the given text, so that the builder does not
// receive an empty pointer.
SmartPtr<EngineModel::VertexBuffer> requireBuffer(const WidgetGeometry& mesh, const std::string& name,
                                                  const char* otherwise) {
    const SmartPtr<Buffer> buffer = mesh.getBuffer(name);
    if (!buffer)
        throw Runtime::NullPointerException(otherwise);
    return SmartPtr<EngineModel::VertexBuffer>(buffer);
}

} // namespace

SmartPtr<Buffer> WidgetGeometry::getBuffer(const std::string& name) const {
    for (std::size_t index = 0; index < getBuffersCount(); ++index) {
        if (getBufferName(index) == name)
            return getBuffer(index);
    }
    return emptyPointer<Buffer>();
}

SmartPtr<Buffer> WidgetGeometry::getBuffer(std::size_t index) const {
    // The slots differ in type, so they are brought to the common base type first. Index 3 gives
    // an empty pointer, while getBufferName(3) throws.
    const SmartPtr<Buffer> buffers[] = {positions, normals, textureCoords};
    return index < std::size(buffers) ? buffers[index] : emptyPointer<Buffer>();
}

const std::string& WidgetGeometry::getBufferName(std::size_t index) const {
    if (index >= bufferNames.size())
        throw Exception("GeometryHolder, getBufferName - index is out of list size");
    return *bufferNames[index];
}

// Takes a generic callable since the slots hold different buffer types. resizeBuffer and
// setBufferData thereby also make a buffer that createBuffer has not made.
template <typename Use>
void WidgetGeometry::useBuffer(const std::string& name, Use use) {
    if (name == PROPERTY_NAME_POSITIONS)
        use(obtain(positions));
    else if (name == PROPERTY_NAME_NORMALS)
        use(obtain(normals));
    else if (name == PROPERTY_NAME_TEXTURE_COORDS)
        use(obtain(textureCoords));
}

void WidgetGeometry::createBuffer(const std::string& name) {
    useBuffer(name, [](auto&) {});
}

void WidgetGeometry::createIndexBuffer(uint32_t primitiveType) {
    // An index buffer that is there keeps its primitive type, whatever is passed.
    if (!indexBuffer)
        indexBuffer.reset(new GIndexBuffer(primitiveType));
}

void WidgetGeometry::resizeBuffer(std::size_t count, const std::string& name) {
    useBuffer(name, [count](auto& buffer) { buffer.resize(count); });
}

void WidgetGeometry::resizeIndexBuffer(std::size_t count) {
    // Cannot make the buffer itself, as no primitive type is known here.
    if (!indexBuffer)
        throw Runtime::NullPointerException(
            "WidgetGeometry::resizeIndexBuffer error - index buffer was not created");
    indexBuffer->resize(count);
}

void WidgetGeometry::setBufferData(std::size_t count, const void* data, const std::string& name) {
    useBuffer(name, [&](auto& buffer) { buffer.setData(count, data); });
}

void WidgetGeometry::copyFrom(const SmartPtr<Geometry>& source) {
    // The cast also gives null for an empty source, which therefore throws too.
    const auto* const mesh = dynamic_cast<const WidgetGeometry*>(source.get());
    if (mesh == nullptr)
        throw Exception("WidgetGeometry::copyFrom error - source is no WidgetGeometry");
    for (const std::string* const name : bufferNames) {
        // The SmartPtr is a temporary, but the source mesh still holds the buffer, so the raw
        // pointer stays good.
        if (const auto* const buffer =
                static_cast<const EngineModel::VertexBuffer*>(mesh->getBuffer(*name).get()))
            setBufferData(buffer->getVertexCount(), buffer->getBuffer(), *name);
    }
    if (const GIndexBuffer* const indices = mesh->indexBuffer.get()) {
        createIndexBuffer(indices->getPrimitiveType());
        indexBuffer->setData(indices->getIndexCount(), indices->getBuffer());
    }
}

SmartPtr<EngineModel::Geometry> interleaveStrip(const WidgetGeometry& mesh) {
    using EngineModel::GeometryHolder;
    // Normals are left out even if the mesh has them. A mesh lacking positions or texture
    // coordinates throws before anything is built.
    const auto parts = EngineModel::CompositeVertexBufferBuilder::create(
        {{PROPERTY_NAME_POSITIONS,
          requireBuffer(mesh, PROPERTY_NAME_POSITIONS, "No position buffer in new geometry")},
         {PROPERTY_NAME_TEXTURE_COORDS, requireBuffer(mesh, PROPERTY_NAME_TEXTURE_COORDS,
                                                      "Not texture coordinates Buffer in new geometry")}},
        EngineModel::BufferUsage::StaticDraw);
    const SmartPtr<EngineModel::IndexBuffer> indices = mesh.getIndexBuffer();
    const SmartPtr<GeometryHolder> geometry(
        indices ? new GeometryHolder(indices)
                : new GeometryHolder(EngineModel::PrimitiveType::TriangleStrip));
    for (std::size_t i = 0; i < parts->getBuffersCount(); ++i)
        geometry->addBuffer(parts->getBufferName(i), parts->getBuffer(i));
    geometry->setBoundingBox(mesh.getBoundingBox());
    return geometry;
}

} // namespace Mirath::UIEngine
