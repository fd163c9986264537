#pragma once

// Plays one of the page transitions, chosen by its number, between a layer's old and new content. Threads as
// for `Animation`.

#include "api/animation/animation.h"
#include "api/render/properties/property.h"
#include "ui/animation/descriptions/transition_animation.h"

namespace Qenx {

// A description that knows how to make its effect, so that every clone has one of its own and can run beside
// the others. For a type that names no effect it has none.
class TransitionEffectExt final : public Animations::TransitionAnimation {
public:
    // The direction is the engine's, which counts from 1.
    TransitionEffectExt(unsigned transitionType, unsigned direction, const Animations::Duration& duration);
    TransitionEffectExt(const TransitionEffectExt& source);
    TransitionEffectExt& operator=(const TransitionEffectExt&) = delete;

    [[nodiscard]] SmartPtr<AnimationBase> clone() const override;
    [[nodiscard]] unsigned getTransitionType() const { return transitionType; }

private:
    void createTransition();

    const unsigned transitionType;
};

class TransitionAnimation : public HandleOf<TransitionEffectExt, Animation> {
public:
    TransitionAnimation() = default;
    explicit TransitionAnimation(const Handle& handle) : HandleOf(handle) {}

    [[nodiscard]] int getTransitionType() const { return int(native().getTransitionType()); }
    [[nodiscard]] int getTransitionDirection() const { return int(native().getTransitionDirection() - 1); }

    void enableAlphaBlending(bool enabled) { native().enableAlphaBlending(enabled); }
    [[nodiscard]] bool isAlphaBlendingEnabled() const { return native().isAlphaBlendingEnabled(); }

    // Null, like an empty handle, takes the texture away again.
    void overrideSourceTexture(const Property* texture) { overrideTexture(Native::sourcePage, texture); }
    void overrideTargetTexture(const Property* texture) { overrideTexture(Native::targetPage, texture); }

private:
    void overrideTexture(unsigned page, const Property* texture) {
        native().setTexture(page, texture != nullptr ? toNative<EngineModel::Property>(*texture) : nullptr);
    }
};

} // namespace Qenx
