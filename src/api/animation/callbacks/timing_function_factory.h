#pragma once

// The engine's curves as timing functions, which the caller owns. Any thread. A factor or control points that
// the curve refuses leave it at its defaults.

#include "api/animation/callbacks/timing_function.h"

namespace Qenx {

struct TimingFunctionFactory {
    [[nodiscard]] static AnimationTimingFunction* createLinearTimingFunction();
    // 0 a power, 1 a root, 2 an S.
    [[nodiscard]] static AnimationTimingFunction* createAccelerateTimingFunction(int type);
    [[nodiscard]] static AnimationTimingFunction* createAccelerateTimingFunction(int type, float factor);
    // 0 in, 1 out, 2 both; else null.
    [[nodiscard]] static AnimationTimingFunction* createBounceEaseTimingFunction(int type);
    [[nodiscard]] static AnimationTimingFunction* createCubicBezierTimingFunction(int type);
    [[nodiscard]] static AnimationTimingFunction* createCubicBezierTimingFunction(float x1, float y1,
                                                                                  float x2, float y2);
    // Null outside 0 to 9.
    [[nodiscard]] static AnimationTimingFunction* createPredefinedTimingFunction(int type);
};

} // namespace Qenx
