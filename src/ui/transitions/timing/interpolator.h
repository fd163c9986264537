#pragma once

// The timing curves of page transitions: a window of input is mapped through a curve onto a range of output.
// They are shared, and any thread may read one that is configured.

#include "core/system/smart_ptr.h"

#include <string>

namespace Mirath::Animation {

class Interpolator {
public:
    Interpolator() = default;
    Interpolator(float startTime, float endTime, float startValue = 0, float endValue = 1,
                 float repeatCount = 1)
        : Interpolator(false, false, startTime, endTime, startValue, endValue, repeatCount) {}
    Interpolator(bool reverseTime, bool reverseValue, float startTime, float endTime, float startValue,
                 float endValue, float repeatCount)
        : startTime(startTime),
          endTime(endTime),
          startValue(startValue),
          endValue(endValue),
          repeatCount(repeatCount),
          reverseTime(reverseTime),
          reverseValue(reverseValue) {}
    virtual ~Interpolator() = default;

    // The shape, on [0, 1].
    [[nodiscard]] virtual float curve(float t) const = 0;
    [[nodiscard]] virtual const char* getClassName() const { return "Mirath::Animation::Interpolator"; }

    [[nodiscard]] float interpolate(float x) const;
    [[nodiscard]] bool isTimeReversed() const { return reverseTime; }
    [[nodiscard]] bool isValueReversed() const { return reverseValue; }
    // The settings, for messages.
    [[nodiscard]] std::string describe() const;

    // Neither the curve nor `reverseValue` takes part.
    [[nodiscard]] bool operator==(const Interpolator& other) const;

private:
    [[nodiscard]] float getWindowPosition(float x) const;

    float startTime = 0;
    float endTime = 1;
    float startValue = 0;
    float endValue = 1;
    float repeatCount = 1;
    bool reverseTime = false;
    bool reverseValue = false;
};

class LinearInterpolator : public Interpolator {
public:
    using Interpolator::Interpolator;

    [[nodiscard]] float curve(float t) const override { return t; }
    [[nodiscard]] const char* getClassName() const override {
        return "Mirath::Animation::LinearInterpolator";
    }
};

// An S made of the hyperbolic tangent. The plateau is the length of its flat ends.
class AccelerateDecelerateInterpolator : public Interpolator {
public:
    using Interpolator::Interpolator;

    [[nodiscard]] float curve(float t) const override;
    [[nodiscard]] const char* getClassName() const override {
        return "Mirath::Animation::AccelerateDecelerateInterpolator";
    }

    // Throws unless it is below 0.5.
    void setPlateau(float plateau);
    [[nodiscard]] float getPlateau() const { return 0.5F - 1 / steepness; }

private:
    float steepness = 4;
};

// The linear one that all animations share which name no other.
[[nodiscard]] const System::SmartPtr<Interpolator>& getDefaultInterpolator();
[[nodiscard]] System::SmartPtr<Interpolator> createEasing(float plateau = 0.25F);

} // namespace Mirath::Animation
