#include "ui/transitions/elements/faced_transition_element.h"

#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"

namespace Mirath::UIEngine {

using EngineModel::BlendFactor;
using EngineModel::Drawable;

FacedTransitionElement::FacedTransitionElement(TransitionProgramPropertyStorage* programStorage)
    : TransitionElement(programStorage) {
    setBlendFunction(BlendFactor::One, BlendFactor::OneMinusSourceAlpha);
    depthProperty->setDepthTestEnabled(true);
    cullProperty->setFaceCullingEnabled(true);
}

const FacedTransitionElement::Face& FacedTransitionElement::addFace(int32_t program, std::size_t cellCount) {
    const bool isFront = faces.empty();
    const SmartPtr<TransitionMaterial> material(
        new TransitionMaterial(programStorage->getProgramProperty(program)));
    material->setAlphaBlend(alphaBlend);
    material->setColor(isFront ? firstColor : secondColor);
    material->setTextureRect(isFront ? firstRegion : secondRegion);
    material->setProperty("__depth_test__", depthProperty);
    material->setProperty("__cull_face__", cullProperty);
    faces.push_back({material, TransitionGeometry::createCells(cellCount)});

    const SmartPtr<Drawable> drawable(new Drawable);
    drawable->addMaterial(material);
    drawable->setGeometry(faces.back().geometry);
    getNode()->addChild(drawable);
    return faces.back();
}

void FacedTransitionElement::setTexture(unsigned side, const SmartPtr<Property>& texture) {
    // A side above 1 stays above 1.
    const std::size_t face = sidesSwapped ? side ^ 1U : side;
    if (face < faces.size())
        faces[face].material->setTexture(texture);
}

} // namespace Mirath::UIEngine
