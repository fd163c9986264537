#pragma once

// Drives one value of one target: turns a time into a fraction, shapes it with an interpolator and writes the
// value that its path has there. Time may run either way. A list owns it, on the thread that drives the
// frames.

#include "ui/transitions/timing/animation_param.h"

#include <vector>

namespace Mirath::UIEngine {

class AnimationProperty {
public:
    using Key = const void*;
    using Properties = std::vector<SmartPtr<AnimationProperty>>;

    AnimationProperty(const Duration& duration, const SmartPtr<Animation::Interpolator>& interpolator,
                      const Duration& start)
        : AnimationProperty(SmartPtr<AnimationParam>(new AnimationParam(duration, interpolator)), start) {}
    AnimationProperty(const SmartPtr<AnimationParam>& param, const Duration& start)
        : param(param), startTime(start), lastTime(start) {}
    virtual ~AnimationProperty() = default;

    // In a list, properties with the same key replace each other.
    [[nodiscard]] virtual Key getKey() const = 0;
    // The other one is of the same kind.
    virtual void takeAnimator(const AnimationProperty& other) = 0;
    virtual void apply(float fraction) = 0;
    // Applies the end value.
    virtual bool finish();

    // False once it has finished. One that lasts less than a millisecond never writes and never finishes.
    bool step(const Duration& now);
    void shiftStartTime(const Duration& delta);
    // Begins anew with the timing and the path of another of its kind.
    void adopt(const AnimationProperty& source);

    [[nodiscard]] const SmartPtr<AnimationParam>& getParam() const { return param; }
    // The first step at or after the end applies the fraction 1, and only the next one finishes.
    void setHoldLastFrame(bool hold) { holdLastFrame = hold; }
    [[nodiscard]] bool getHoldLastFrame() const { return holdLastFrame; }

private:
    void applyEased(float fraction) { apply(param->getInterpolator()->interpolate(fraction)); }

    SmartPtr<AnimationParam> param;
    Duration startTime;
    Duration lastTime; // never before `startTime`
    bool holdLastFrame = false;
    bool lastFrameApplied = false;
};

} // namespace Mirath::UIEngine
