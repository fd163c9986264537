/*
 * Keeps the vertex and index buffers of a mesh, which come into being on first use. Calls that
 * take a name go through one lookup, which picks the slot, fills it if it is empty and hands the
 * buffer to the caller's action. Copying takes the contents over into the mesh's own buffers, so
 * two meshes share none.
 */
#include "ui/geometry/meshes/array_geometry.h"

#include "scene_model/properties/property_names.h"

#include <array>

namespace Mirath::UIEngine {

using EngineModel::Buffer;
using EngineModel::PROPERTY_NAME_NORMALS;
using EngineModel::PROPERTY_NAME_POSITIONS;
using EngineModel::PROPERTY_NAME_TEXTURE_COORDS;

const std::string& ArrayGeometry::getCommonBufferName(std::size_t index) {
    // The order must match the buffers in the indexed `getBuffer`, or names and indices would
    // disagree.
    static constexpr std::array names{&PROPERTY_NAME_POSITIONS, &PROPERTY_NAME_NORMALS,
                                      &PROPERTY_NAME_TEXTURE_COORDS};
    return *names[index];
}

SmartPtr<Buffer> ArrayGeometry::getBuffer(const std::string& name) const {
    return EngineModel::findBuffer(*this, name);
}

SmartPtr<Buffer> ArrayGeometry::getBuffer(std::size_t index) const {
    const SmartPtr<Buffer> buffers[] = {positions, normals, textureCoords};
    return index < std::size(buffers) ? buffers[index] : nullptr;
}

// The slots have two different types, so `use` must accept either; hence the generic lambdas.
template <typename Use>
void ArrayGeometry::useBuffer(const std::string& name, Use use) {
    if (name == PROPERTY_NAME_POSITIONS)
        use(obtain(positions));
    else if (name == PROPERTY_NAME_NORMALS)
        use(obtain(normals));
    else if (name == PROPERTY_NAME_TEXTURE_COORDS)
        use(obtain(textureCoords));
}

void ArrayGeometry::createBuffer(const std::string& name) {
    useBuffer(name, [](auto&) {});
}

// The first primitive type stays: a later call with another one changes nothing.
void ArrayGeometry::createIndexBuffer(uint32_t primitiveType) {
    if (!indexBuffer)
        indexBuffer.reset(new GIndexBuffer(primitiveType));
}

void ArrayGeometry::resizeBuffer(std::size_t count, const std::string& name) {
    useBuffer(name, [count](auto& buffer) { buffer.resize(count); });
}

// The count is in elements, not bytes. Without data a missing buffer is still made, but stays
// empty.
void ArrayGeometry::setBufferData(std::size_t count, const void* data, const std::string& name) {
    useBuffer(name, [&](auto& buffer) { buffer.setData(count, data); });
}

void ArrayGeometry::copyCommonBuffers(const ArrayGeometry& source) {
    const auto copy = [](auto& own, const auto& other) {
        if (other)
            obtain(own).setData(other->getVertexCount(), other->getBuffer());
    };
    copy(positions, source.positions);
    copy(normals, source.normals);
    copy(textureCoords, source.textureCoords);
    if (const GIndexBuffer* const indices = source.indexBuffer.get()) {
        // This has no effect if there are indices already, so they keep their own primitive type
        // and only take the new contents.
        createIndexBuffer(indices->getPrimitiveType());
        indexBuffer->setData(indices->getIndexCount(), indices->getBuffer());
    }
}

} // namespace Mirath::UIEngine
