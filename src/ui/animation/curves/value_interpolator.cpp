/*
 * Forwards every value type to the matching overload of Math::mix, so that the arithmetic lives
 * there and this class only makes it available through the virtual interface.
 */
#include "ui/animation/curves/value_interpolator.h"

#include "core/math/interpolation.h"

namespace Mirath::UIEngine::Animations {

using namespace Math;

// The fraction is not clamped, because a Bezier timing curve may overshoot.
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
    return mix(from, to, t);
}

} // namespace Mirath::UIEngine::Animations
