/*
 * Connects an animation list to one visual layer. The target answers what animations start from
 * and creates handles bound to a slot; animators then push their values through such a handle into
 * the same layer. Target and handles hold a plain reference to the layer, so neither keeps it
 * alive.
 */
#include "ui/animation/animation_target.h"

#include "ui/animation/animators/animator_transition.h"
#include "ui/animation/animators/property_handles.h"
#include "ui/animation/descriptions/transition_animation.h"
#include "ui/animation/skeleton/bone_params.h"
#include "ui/transitions/transition.h"
#include "ui/visual_layers/visual_layer.h"

namespace Mirath::UIEngine::Animations {

namespace {

using EngineModel::Property;

// Animators may outlive the layer on their way to the UI thread, but are not stepped any more by then.
class VisualLayerAnimationHandler final : public IPropertyAnimationHandle {
public:
    VisualLayerAnimationHandler(VisualLayer& layer, unsigned animationSlot, bool isImplicit)
        : layer(layer), animationSlot(animationSlot), isImplicit(isImplicit) {}

    bool setBoneParams(const BoneParams& pose) override {
        layer.setBoneParams(pose);
        return true;
    }

    void getBoneParams(BoneParams& pose) const override { layer.getBoneParams(pose); }

    bool setPoseParams(const PoseWeights& weights) override {
        layer.setPoseParams(weights);
        return true;
    }

    bool setCustomProperty(const std::string& name, const SmartPtr<Property>& value) override {
        // Slot 0 registers the property object itself with the layer, and `isImplicit` has no
        // effect there. For any other slot the value is dereferenced, so it must not be empty, and
        // the layer is told whether an implicit animation set it.
        if (animationSlot == 0)
            layer.registerPropertyValue(name, value, 0);
        else
            layer.setAnimatedValue(name, *value, animationSlot, isImplicit);
        return true;
    }

private:
    VisualLayer& layer;
    const unsigned animationSlot;
    const bool isImplicit;
};

class VisualLayerTarget final : public AnimationTarget {
public:
    explicit VisualLayerTarget(VisualLayer& layer) : layer(layer) {}

    SmartPtr<IPropertyAnimationHandle> createHandle(unsigned slot, bool isImplicit) override {
        return SmartPtr<IPropertyAnimationHandle>(new VisualLayerAnimationHandler(layer, slot, isImplicit));
    }

    SmartPtr<Property> getProperty(const std::string& name, unsigned slot) override {
        const SmartPtr<Property>& own = layer.getProperty(name, slot);
        // The condition groups as `(own || slot != 0)`: an existing property is returned as it is,
        // a missing one of slot 0 gets a default to start from, and a missing one of another slot
        // stays empty.
        return own || slot != 0 ? own : layer.makeDefaultProperty(name);
    }

    BoneParams getBoneParams() override {
        BoneParams pose;
        layer.getBoneParams(pose);
        return pose;
    }

    Math::Vector4f getBaseRect() override { return layer.getBaseRect(); }

    SmartPtr<Animator> createTransitionAnimator(const SmartPtr<TransitionAnimation>& animation,
                                                const Duration& startTime) override {
        animation->resolveTextureOverrides(layer.getRenderSide());
        const SmartPtr<AnimatorTransition> animator(new AnimatorTransition(animation, startTime));
        animator->setTarget(&layer);
        // The program storage goes to the transition that the animation holds, not to the
        // animator.
        animation->getTransition()->setProgramStorage(layer.getTransitionProgramStorage());
        return animator;
    }

    void releaseNode() override { layer.releaseNode(); }

private:
    VisualLayer& layer;
};

} // namespace

SmartPtr<AnimationTarget> makeAnimationTarget(VisualLayer& layer) {
    return SmartPtr<AnimationTarget>(new VisualLayerTarget(layer));
}

} // namespace Mirath::UIEngine::Animations
