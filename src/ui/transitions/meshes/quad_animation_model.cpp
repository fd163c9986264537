#include "ui/transitions/meshes/quad_animation_model.h"

#include <algorithm>

namespace Mirath::UIEngine {

namespace {

template <typename Buffer>
auto getCell(Buffer* buffer, std::size_t index) {
    return buffer->getElements().subspan(index * TransitionGeometry::verticesPerCell,
                                         TransitionGeometry::verticesPerCell);
}

} // namespace

QuadAnimationModel::QuadAnimationModel(std::size_t rows, std::size_t columns) : rows(rows), columns(columns) {
    build();
    setBuildParam(new QuadAnimationModelBuildParam);
}

void QuadAnimationModel::build() {
    elements.resize(rows * columns);
    for (std::size_t index = 0; index < elements.size(); ++index)
        elements[index] = std::make_unique<QuadElement>(1 / float(columns), 1 / float(rows), this, index);
}

TransitionGeometry* QuadAnimationModel::findColoredMesh() const {
    TransitionGeometry* const mesh = findMesh(elements.size());
    const TransitionGeometry::Colors* const colors = mesh != nullptr ? mesh->getColors() : nullptr;
    return colors != nullptr &&
                   colors->getVertexCount() >= elements.size() * TransitionGeometry::verticesPerCell
               ? mesh
               : nullptr;
}

void QuadAnimationModel::update() {
    TransitionGeometry* const mesh = findColoredMesh();
    if (mesh == nullptr)
        return;
    for (std::size_t index = 0; index < elements.size(); ++index) {
        writeCorners(*mesh, index);
        writeColor(*mesh, index);
        writeFixedParts(*mesh, index);
    }
    mesh->invalidateBuffers();
}

void QuadAnimationModel::updateElementGeometry(std::size_t index) {
    if (TransitionGeometry* const mesh = findColoredMesh()) {
        writeCorners(*mesh, index);
        mesh->getPositions()->invalidate();
    }
}

void QuadAnimationModel::updateElementColor(std::size_t index) {
    if (TransitionGeometry* const mesh = findColoredMesh()) {
        writeColor(*mesh, index);
        mesh->getColors()->invalidate();
    }
}

void QuadAnimationModel::writeCorners(TransitionGeometry& mesh, std::size_t index) const {
    const QuadElement::Corners corners = getElement(index)->getCorners();
    std::ranges::copy(corners, getCell(mesh.getPositions(), index).begin());
}

void QuadAnimationModel::writeColor(TransitionGeometry& mesh, std::size_t index) const {
    const Vector4f& color = getElement(index)->getFirstColor();
    std::ranges::fill(getCell(mesh.getColors(), index), color);
}

// The normals do not turn with the quad.
void QuadAnimationModel::writeFixedParts(TransitionGeometry& mesh, std::size_t index) const {
    const Vector2f size = elements[index]->getSize();
    const Vector2f low = Vector2f(float(index % columns), float(index / columns)) * size;
    const Vector2f high = size + low;
    const Vector2f coords[] = {low, {low.x, high.y}, high, {high.x, low.y}};
    std::ranges::copy(coords, getCell(mesh.getTextureCoords(), index).begin());
    std::ranges::fill(getCell(mesh.getNormals(), index), Vector3f(0, 0, 1));
    mesh.writeIndices(index, {0, 1, 2, 0, 2, 3});
}

} // namespace Mirath::UIEngine
