#include "ui/transitions/meshes/transition_geometry.h"

#include "ui/transitions/timing/exception.h"

namespace Mirath::UIEngine {

using EngineModel::PROPERTY_NAME_COLORS;

SmartPtr<TransitionGeometry> TransitionGeometry::createCells(std::size_t count) {
    const SmartPtr<TransitionGeometry> mesh(new TransitionGeometry);
    for (std::size_t index = 0; index < commonBufferCount; ++index)
        mesh->resizeBuffer(count * verticesPerCell, getCommonBufferName(index));
    mesh->createIndexBuffer(EngineModel::PrimitiveType::Triangles);
    mesh->resizeIndexBuffer(count * indicesPerCell);
    return mesh;
}

bool TransitionGeometry::holdsCells(std::size_t count) const {
    const auto holds = [](const auto& buffer, std::size_t size) {
        return buffer && buffer->getElements().size() >= size;
    };
    const std::size_t vertices = count * verticesPerCell;
    return holds(positions, vertices) && holds(normals, vertices) && holds(textureCoords, vertices) &&
           holds(indexBuffer, count * indicesPerCell);
}

SmartPtr<EngineModel::Buffer> TransitionGeometry::getBuffer(std::size_t index) const {
    if (index == commonBufferCount)
        return colors;
    return ArrayGeometry::getBuffer(index);
}

const std::string& TransitionGeometry::getBufferName(std::size_t index) const {
    if (index > commonBufferCount)
        throw Animation::Exception(Animation::Exception::InvalidArgument,
                                   "TransitionGeometry, getBufferName - index is out of list size");
    return index == commonBufferCount ? PROPERTY_NAME_COLORS : getCommonBufferName(index);
}

void TransitionGeometry::createBuffer(const std::string& name) {
    if (name == PROPERTY_NAME_COLORS)
        obtain(colors);
    else
        ArrayGeometry::createBuffer(name);
}

void TransitionGeometry::resizeBuffer(std::size_t count, const std::string& name) {
    if (name == PROPERTY_NAME_COLORS)
        obtain(colors).resize(count);
    else
        ArrayGeometry::resizeBuffer(count, name);
}

void TransitionGeometry::resizeIndexBuffer(std::size_t count) {
    if (!indexBuffer)
        throw Animation::Exception(
            Animation::Exception::IllegalState,
            "TransitionGeometry::resizeIndexBuffer error - index buffer was not created");
    indexBuffer->resize(count);
}

void TransitionGeometry::writeIndices(std::size_t cell, const Winding& winding) {
    for (std::size_t i = 0; i < indicesPerCell; ++i)
        indexBuffer->getElements()[cell * indicesPerCell + i] = uint16_t(cell * verticesPerCell + winding[i]);
}

void TransitionGeometry::invalidateBuffers() {
    for (EngineModel::SolidBufferStrategy* const buffer :
         std::initializer_list<EngineModel::SolidBufferStrategy*>{
             positions.get(), normals.get(), textureCoords.get(), colors.get(), indexBuffer.get()}) {
        if (buffer != nullptr)
            buffer->invalidate();
    }
}

} // namespace Mirath::UIEngine
