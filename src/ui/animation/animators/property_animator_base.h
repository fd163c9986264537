#pragma once

// What all animators of a typed value share. `A` is the description, whose `evaluate` gives a T. Threads as
// for `Animator`.

#include "ui/animation/animators/animator.h"
#include "ui/animation/animators/visual_value.h"

namespace Mirath::UIEngine::Animations {

template <typename T, typename A>
class AnimatorBase : public Animator {
public:
    AnimatorBase(const SmartPtr<A>& animation, const Duration& startTime) : Animator(animation, startTime) {}

    // False, and nothing is shown, without a value interpolator.
    bool applyProgress(float progress) override {
        if (!getDescription().evaluate(evaluated, progress))
            return false;
        applyValue(evaluated);
        return true;
    }

    virtual bool applyValue(const T& /*value*/) { return true; }

    [[nodiscard]] A& getDescription() const { return static_cast<A&>(*getAnimation()); }

private:
    T evaluated{}; // kept for the storage of its arrays
};

// Keeps the value that listeners are shown.
template <typename T, typename A>
class PropertyAnimatorBase : public AnimatorBase<T, A> {
public:
    PropertyAnimatorBase(const SmartPtr<A>& animation, const Duration& startTime,
                         const SmartPtr<VisualValue>& visualValue)
        : AnimatorBase<T, A>(animation, startTime), visualValue(visualValue) {}

    [[nodiscard]] SmartPtr<VisualValue> getCurrentValue() const override { return visualValue; }

protected:
    const SmartPtr<VisualValue> visualValue;
};

} // namespace Mirath::UIEngine::Animations
