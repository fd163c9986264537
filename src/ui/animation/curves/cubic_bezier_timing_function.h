#pragma once

// A cubic Bezier curve from (0, 0) to (1, 1), read as the eased progress y over the linear progress x. Owners
// and thread as for every timing function.

#include "ui/animation/curves/timing_function.h"

#include <cstdint>

namespace Mirath::UIEngine::Animations {

class CubicBezierTimingFunction : public IAnimationTimingFunction {
public:
    enum Kind : uint32_t { EaseIn = 0, EaseOut = 1, EaseInOut = 2, EaseOutIn = 3, Custom = 4 };

    float getInterpolationTime(float t) override;
    [[nodiscard]] const char* getClassName() const override {
        return "Mirath::UIEngine::Animations::CubicBezierTimingFunction";
    }

    // From `Custom` on, the control points stay as they are.
    void setPreset(unsigned newKind);
    [[nodiscard]] unsigned getKind() const { return kind; }

    // Both refuse values of which all four lie outside [0, 1]; the first also unless the kind is `Custom`.
    bool setControlPoints(float x1, float y1, float x2, float y2);
    bool forceControlPoints(float x1, float y1, float x2, float y2);
    bool getControlPoints(float& x1, float& y1, float& x2, float& y2) const;

private:
    struct ControlPoints {
        float x1, y1, x2, y2;
    };

    ControlPoints points{0.25F, 0.1F, 0.25F, 1};
    unsigned kind = Custom;
};

} // namespace Mirath::UIEngine::Animations
