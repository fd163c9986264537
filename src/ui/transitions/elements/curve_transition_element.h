#pragma once

// A page that bends and turns over like paper, with a picture on either side. Its spine lies along its y
// axis. Its effect owns it, on the thread that drives the frames.

#include "ui/transitions/elements/faced_transition_element.h"
#include "ui/transitions/meshes/animation_model_curve.h"

namespace Mirath::UIEngine {

class CurveTransitionElement final : public FacedTransitionElement, public TargetPositionVec3fPropertyHolder {
public:
    CurveTransitionElement(TransitionProgramPropertyStorage* programStorage, int32_t program);

    // x is how far it has turned, from 0 to 1; y is the place on its edge by which it is led. Rewrites both
    // faces.
    void setTargetPosition(const Vector3f& position) override;
    [[nodiscard]] const Vector3f& getTargetPosition() const { return curveModel.getTargetPosition(); }
    ZEL_ELEMENT_ANIMATIONS(TargetPosition, Vec3f)

    // From the next target position on: the spine lies along x; the page begins on the spine's negative side.
    void setRotated() { curveModel.getSettings().rotated = true; }
    void setMirrored() { curveModel.getSettings().mirrored = true; }

private:
    void rebuildFaces();

    AnimationModelCurve curveModel;
};

} // namespace Mirath::UIEngine
