#pragma once

// The curves of a dropped ball: it bounces at the start, at the end, or at both. They have no state.

#include "ui/animation/curves/timing_function.h"

namespace Mirath::UIEngine::Animations {

class BounceEaseInTimingFunction : public IAnimationTimingFunction {
public:
    float getInterpolationTime(float t) override;
};

class BounceEaseOutTimingFunction : public BounceEaseInTimingFunction {
public:
    float getInterpolationTime(float t) override;
};

class BounceEaseInOutTimingFunction : public BounceEaseInTimingFunction {
public:
    float getInterpolationTime(float t) override;
};

} // namespace Mirath::UIEngine::Animations
