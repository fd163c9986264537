#include "ui/transitions/elements/grid_transition_element.h"

namespace Mirath::UIEngine {

GridTransitionElement::GridTransitionElement(TransitionProgramPropertyStorage* programStorage,
                                             const GridSize& size, int32_t program)
    : FacedTransitionElement(programStorage),
      quadModel(std::size_t(size.rows), std::size_t(size.columns)),
      gridSize(size) {
    const SmartPtr<TransitionGeometry> mesh = addFace(program, getElementCount()).geometry;
    mesh->resizeBuffer(getElementCount() * TransitionGeometry::verticesPerCell,
                       EngineModel::PROPERTY_NAME_COLORS);
    quadModel.getBuildParam()->setGeometry(mesh);
    quadModel.update();
}

void GridTransitionElement::setElementPosition(std::size_t index, const Vector3f& position) {
    getElement(index)->setPosition(position);
    quadModel.update();
}

Vector3f GridTransitionElement::getPagePoint(std::size_t index, const Vector2f& point) const {
    const auto columns = std::size_t(gridSize.columns);
    return {(Vector2f(float(index % columns), float(index / columns)) + point) * getElement(index)->getSize(),
            0};
}

} // namespace Mirath::UIEngine
