#include "ui/transitions/elements/quad_transition_element.h"

#include <algorithm>

namespace Mirath::UIEngine {

namespace {

// Of the front and of the back, which so wind in opposite directions.
constexpr Vector2f corners[2][4] = {{{0, 0}, {1, 1}, {0, 1}, {1, 0}}, {{1, 0}, {0, 1}, {1, 1}, {0, 0}}};

} // namespace

QuadTransitionElement::QuadTransitionElement(TransitionProgramPropertyStorage* programStorage,
                                             int32_t program, bool twoSided)
    : FacedTransitionElement(programStorage) {
    addQuad(program);
    if (twoSided)
        addQuad(program);
    writeAllCorners();
}

void QuadTransitionElement::addQuad(int32_t program) {
    const Vector3f normal(0, 0, getFaces().empty() ? 1 : -1);
    const Face& face = addFace(program, 1);
    face.material->setSwipe(swipeProperty);
    std::ranges::fill(face.geometry->getNormals()->getElements(), normal);
    face.geometry->writeIndices(0, {0, 2, 1, 0, 1, 3});
}

void QuadTransitionElement::setTexture(unsigned side, const SmartPtr<Property>& texture) {
    if (!textureOnBothFaces)
        return FacedTransitionElement::setTexture(side, texture);
    if (side == 0)
        return;
    for (const Face& face : getFaces())
        face.material->setTexture(texture);
}

void QuadTransitionElement::setPivot(const Vector3f& pivot) {
    FacedTransitionElement::setPivot(pivot);
    writeAllCorners();
}

void QuadTransitionElement::setTextureFlip(bool vertical, bool horizontal) {
    flipVertical = vertical;
    flipHorizontal = horizontal;
    writeAllCorners();
}

void QuadTransitionElement::setBackTextureFlip(bool vertical, bool horizontal) {
    if (getFaces().size() <= Back)
        return;
    flipVertical = vertical;
    flipHorizontal = horizontal;
    writeCorners(Back);
}

void QuadTransitionElement::writeAllCorners() {
    for (std::size_t face = 0; face < getFaces().size(); ++face)
        writeCorners(face);
}

void QuadTransitionElement::writeCorners(std::size_t face) {
    const TransitionGeometry& mesh = *getFaces()[face].geometry;
    for (std::size_t i = 0; i < TransitionGeometry::verticesPerCell; ++i) {
        const Vector2f corner = corners[face][i];
        mesh.getPositions()->getElements()[i] = Vector3f(corner, 0) - getPivot();
        mesh.getTextureCoords()->getElements()[i] = {flipHorizontal ? 1 - corner.x : corner.x,
                                                     flipVertical ? 1 - corner.y : corner.y};
    }
    mesh.getPositions()->invalidate();
    mesh.getTextureCoords()->invalidate();
}

} // namespace Mirath::UIEngine
