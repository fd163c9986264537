#include "ui/animation/curves/value_interpolator.h"

#include <cmath>

namespace Mirath::UIEngine::Animations {

using namespace Math;

static float mix(float from, float to, float t) {
    return std::fma(t, to - from, from);
}

template <std::size_t N>
static Vector<float, N> mix(const Vector<float, N>& from, const Vector<float, N>& to, float t) {
    Vector<float, N> result;
    for (std::size_t i = 0; i < N; ++i)
        result[i] = mix(from[i], to[i], t);
    return result;
}

float LinearInterpolator::interpolate(const float& from, const float& to, float t) {
    return mix(from, to, t);
}

Vector2f LinearInterpolator::interpolate(const Vector2f& from, const Vector2f& to, float t) {
    return mix(from, to, t);
}

Vector3f LinearInterpolator::interpolate(const Vector3f& from, const Vector3f& to, float t) {
    return mix(from, to, t);
}

Vector4f LinearInterpolator::interpolate(const Vector4f& from, const Vector4f& to, float t) {
    return mix(from, to, t);
}

Quaternionf LinearInterpolator::interpolate(const Quaternionf& from, const Quaternionf& to, float t) {
    return slerp(from, to, t);
}

} // namespace Mirath::UIEngine::Animations
