#pragma once

// The curve that eases an animation's progress: written in Java, or one of the engine's. Java owns it; the
// engine holds its bridge, and calls on the thread that drives the frames.

#include "api/base/base.h"
#include "api/render/handles.h"
#include "ui/animation/curves/timing_function.h"

#include <memory>

namespace Qenx {

class AnimationTimingFunction : public Base {
public:
    virtual float getInterpolationTime(float t) = 0;
};

// One of the engine's curves. Its bridge owns the curve, so animations keep it after this object has ended.
class TimingFunctionHolder final : public AnimationTimingFunction {
public:
    explicit TimingFunctionHolder(std::unique_ptr<Animations::IAnimationTimingFunction> curve);

    float getInterpolationTime(float t) override { return bridge.getInterpolationTime(t); }

private:
    Animations::IAnimationTimingFunction& bridge;
};

// The function's Java object lives as long as the result; once it is deleted, the progress stays linear. For
// null a new curve of the engine's default kind.
[[nodiscard]] SmartPtr<Animations::IAnimationTimingFunction> toEngine(AnimationTimingFunction* function);
// Null for what did not come from an object, and when that is deleted.
[[nodiscard]] AnimationTimingFunction* getOwnerOf(Animations::IAnimationTimingFunction* function);

} // namespace Qenx
