/*
 * Lets the engine ask an API object, or a ready engine curve, for eased time. The bridge serves
 * both: with a curve it asks that directly, without one it calls its owner. toEngine hands out the
 * bridge, and getOwnerOf recovers the owner from it.
 */
#include "api/animation/callbacks/timing_function.h"

#include "ui/animation/curves/simple_timing_function.h"

#include <utility>

namespace Qenx {

using Animations::IAnimationTimingFunction;

namespace {

class AnimationTimingFunctionBridge final : public AdapterOf<AnimationTimingFunction>,
                                            public IAnimationTimingFunction {
public:
    explicit AnimationTimingFunctionBridge(AnimationTimingFunction& owner,
                                           std::unique_ptr<IAnimationTimingFunction> curve = nullptr)
        : AdapterOf(owner), curve(std::move(curve)) {}

    float getInterpolationTime(float t) override {
        if (curve)
            return curve->getInterpolationTime(t);
        // Starts as t, so if the owner is not called the animation runs linearly: 0.25 gives 0.25.
        // The lambda writes to this local by reference and must therefore run before the return.
        float eased = t;
        callInsideFrame([&](AnimationTimingFunction& owner) { eased = owner.getInterpolationTime(t); });
        return eased;
    }

private:
    const std::unique_ptr<IAnimationTimingFunction> curve; // only a holder's
};

} // namespace

// The bridge is made here, together with its curve, because toEngine asks for it without one.
TimingFunctionHolder::TimingFunctionHolder(std::unique_ptr<IAnimationTimingFunction> curve)
    : bridge(getAdapter<AnimationTimingFunctionBridge>(*this, std::move(curve))) {}

SmartPtr<IAnimationTimingFunction> toEngine(AnimationTimingFunction* function) {
    // Null yields a fresh curve, so the engine gets a usable function.
    if (function == nullptr)
        return SmartPtr<IAnimationTimingFunction>(new Animations::SimpleTimingFunction);
    return function->getAdapter<AnimationTimingFunctionBridge>(*function).share<IAnimationTimingFunction>();
}

AnimationTimingFunction* getOwnerOf(IAnimationTimingFunction* function) {
    const auto* const bridge = dynamic_cast<AnimationTimingFunctionBridge*>(function);
    return bridge != nullptr ? bridge->getOwner() : nullptr;
}

} // namespace Qenx
