#pragma once

// All that an animation list asks of the layer that it moves. The list owns it and calls it under the draw
// controller's mutex.

#include "core/math/vector.h"
#include "scene_model/fwd.h"
#include "ui/animation/fwd.h"

#include <string>

namespace Mirath::UIEngine::Animations {

// A slot is 0 for the layer's own properties, else the id of one of its filter passes or materials.
class AnimationTarget {
public:
    virtual ~AnimationTarget() = default;

    // For an implicit animation, or for any other.
    [[nodiscard]] virtual SmartPtr<IPropertyAnimationHandle> createHandle(unsigned slot, bool isImplicit) = 0;

    // What animations start from. The property is empty when there is none of that name.
    [[nodiscard]] virtual SmartPtr<EngineModel::Property> getProperty(const std::string& name,
                                                                      unsigned slot) = 0;
    [[nodiscard]] virtual BoneParams getBoneParams() = 0;
    [[nodiscard]] virtual Math::Vector4f getBaseRect() = 0;

    // Makes an `AnimatorTransition` for the layer, and has the effect build its elements.
    [[nodiscard]] virtual SmartPtr<Animator>
    createTransitionAnimator(const SmartPtr<TransitionAnimation>& animation, const Duration& startTime) = 0;
    // The layer shows its own content again.
    virtual void releaseNode() = 0;
};

[[nodiscard]] SmartPtr<AnimationTarget> makeAnimationTarget(VisualLayer& layer);

} // namespace Mirath::UIEngine::Animations
