#pragma once

// What the kinds of element have in common: a front face and perhaps a back face, of which the viewer sees
// one at a time. Both blend premultiplied colours and test depth, and each shows one of the two pages. Its
// effect owns it, on the thread that drives the frames.

#include "ui/transitions/meshes/transition_geometry.h"
#include "ui/transitions/transition_element.h"
#include "ui/visual_layers/materials/transition_material.h"

#include <vector>

namespace Mirath::UIEngine {

class FacedTransitionElement : public TransitionElement {
public:
    // The front takes side 0 and the back side 1; any other is ignored.
    void setTexture(unsigned side, const SmartPtr<Property>& texture) override;
    // The other way round, for the textures that come afterwards.
    void setSidesSwapped() { sidesSwapped = true; }
    void disableDepthTest() { depthProperty->setDepthTestEnabled(false); }

protected:
    struct Face {
        SmartPtr<TransitionMaterial> material;
        SmartPtr<TransitionGeometry> geometry;
    };
    enum FaceIndex : std::size_t { Front, Back };

    explicit FacedTransitionElement(TransitionProgramPropertyStorage* programStorage);

    // First the front, then the back. The reference is good until the next call.
    const Face& addFace(int32_t program, std::size_t cellCount);
    [[nodiscard]] const std::vector<Face>& getFaces() const { return faces; }

private:
    std::vector<Face> faces;
    const SmartPtr<EngineModel::DepthProperty> depthProperty{new EngineModel::DepthProperty};
    const SmartPtr<EngineModel::CullFaceProperty> cullProperty{new EngineModel::CullFaceProperty};
    bool sidesSwapped = false;
};

} // namespace Mirath::UIEngine
