#pragma once

// The arithmetic that the animations of layers and those of page transitions share. Nothing is clamped.

#include "core/math/quaternion.h"
#include "core/math/vector.h"

#include <cmath>
#include <cstddef>

namespace Mirath::Math {

// From `from` at 0 to `to` at 1, along the straight line; rotations along the shorter arc.
[[nodiscard]] inline float mix(float from, float to, float t) {
    return std::fma(t, to - from, from);
}

template <std::size_t N>
[[nodiscard]] Vector<float, N> mix(const Vector<float, N>& from, const Vector<float, N>& to, float t) {
    Vector<float, N> result;
    for (std::size_t i = 0; i < N; ++i)
        result[i] = mix(from[i], to[i], t);
    return result;
}

[[nodiscard]] inline Quaternionf mix(const Quaternionf& from, const Quaternionf& to, float t) {
    return slerp(from, to, t);
}

// An S from (0, 0) to (1, 1), made of the hyperbolic tangent: the steeper its middle, the flatter its ends.
[[nodiscard]] inline float sCurve(float t, float steepness) {
    const double limit = std::tanh(double(steepness * 0.5F));
    return float((std::tanh(double(steepness * (t - 0.5F))) + limit) / (2 * limit));
}

} // namespace Mirath::Math
