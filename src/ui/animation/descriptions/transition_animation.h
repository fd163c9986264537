#pragma once

// Describes the play of a page transition on a layer. Clones share the transition object, so only one of them
// can run. Threads as for `AnimationBase`.

#include "scene_model/fwd.h"
#include "scene_model/properties/render_side.h"
#include "ui/animation/descriptions/animation_base.h"

#include <map>

namespace Mirath::UIEngine::Animations {

class TransitionAnimation : public AnimationBase {
public:
    static constexpr unsigned sourcePage = 0;
    static constexpr unsigned targetPage = 1;

    // The direction is the effect's, not that of the progress.
    TransitionAnimation(unsigned transitionDirection, const Duration& duration);

    [[nodiscard]] SmartPtr<AnimationBase> clone() const override;
    // Refuses while there is no transition.
    bool prepare(WidgetLayer* /*layer*/) override { return static_cast<bool>(transition); }
    [[nodiscard]] const char* getClassName() const override {
        return "Mirath::UIEngine::Animations::TransitionAnimation";
    }

    // False for an empty pointer. The transition gets a linear interpolator: easing is the animation's.
    bool setTransition(const SmartPtr<Transition>& newTransition);
    [[nodiscard]] const SmartPtr<Transition>& getTransition() const { return transition; }
    [[nodiscard]] unsigned getTransitionDirection() const { return transitionDirection; }

    void enableAlphaBlending(bool enabled) { alphaBlendingEnabled = enabled; }
    [[nodiscard]] bool isAlphaBlendingEnabled() const { return alphaBlendingEnabled; }

    // Shown for the page instead of a picture of the layer. Does nothing while there is no transition.
    void setTexture(unsigned page, const SmartPtr<EngineModel::Property>& texture);
    [[nodiscard]] SmartPtr<EngineModel::Property> getTextureOverride(unsigned page) const;
    // Replaces the application's textures by their twins for that side, brought up to date.
    void resolveTextureOverrides(EngineModel::RenderSide::Id side);

private:
    unsigned transitionDirection;
    SmartPtr<Transition> transition;
    std::map<unsigned, SmartPtr<EngineModel::Property>> textureOverrides;
    bool alphaBlendingEnabled = true;
};

} // namespace Mirath::UIEngine::Animations
