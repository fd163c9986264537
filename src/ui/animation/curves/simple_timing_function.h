#pragma once

// The identity, a power, a root or an S of tanh, with one parameter for how strongly the curve bends. Owners
// and thread as for every timing function.

#include "ui/animation/curves/timing_function.h"

#include <cstdint>

namespace Mirath::UIEngine::Animations {

class SimpleTimingFunction : public IAnimationTimingFunction {
public:
    // Higher codes draw the S too, but their parameter does not bend it.
    enum Kind : uint32_t { Identity = 0, Power = 1, InversePower = 2, SCurve = 3 };

    float getInterpolationTime(float t) override;
    [[nodiscard]] const char* getClassName() const override {
        return "Mirath::UIEngine::Animations::SimpleTimingFunction";
    }

    // Resets the parameter.
    void setKind(unsigned newKind);
    [[nodiscard]] unsigned getKind() const { return kind; }
    // Refuses 1 and more for the powers, 0.5 and more for the S.
    bool setParameter(float newParameter);
    [[nodiscard]] float getParameter() const { return parameter; }

private:
    static constexpr float defaultParameter = 0.25F;

    float parameter = defaultParameter;
    unsigned kind = SCurve;
    float factor = 4; // the exponent or steepness that the parameter stands for
};

} // namespace Mirath::UIEngine::Animations
