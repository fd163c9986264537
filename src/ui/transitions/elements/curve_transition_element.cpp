#include "ui/transitions/elements/curve_transition_element.h"

namespace Mirath::UIEngine {

CurveTransitionElement::CurveTransitionElement(TransitionProgramPropertyStorage* programStorage,
                                               int32_t program)
    : FacedTransitionElement(programStorage) {
    const Uniform<float> shininess = createUniform(0.65F);
    addFace(program, curveModel.getCellCount()).material->setShininess(shininess);
    addFace(program, curveModel.getCellCount()).material->setShininess(shininess);
    rebuildFaces();
}

void CurveTransitionElement::setTargetPosition(const Vector3f& position) {
    curveModel.setTargetPosition(position);
    rebuildFaces();
    invalidateTransform();
}

void CurveTransitionElement::rebuildFaces() {
    curveModel.calculate();
    CurveModelUpdateParam& settings = curveModel.getSettings();
    for (const FaceIndex face : {Front, Back}) {
        settings.backWinding = face == Back;
        settings.backTexture = face == Back;
        curveModel.getBuildParam()->setGeometry(getFaces()[face].geometry);
        curveModel.update();
    }
}

} // namespace Mirath::UIEngine
