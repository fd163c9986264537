#pragma once

// Computes an animation's value between two key frames: written in Java, or the linear one. Java owns it; the
// engine holds its bridge, and calls on the thread that drives the frames.

#include "api/base/base.h"
#include "api/base/value_types.h"
#include "api/render/handles.h"
#include "ui/animation/curves/value_interpolator.h"

namespace Qenx {

class AnimationValueInterpolator : public Base {
public:
    virtual float interpolate(float t, float start, float end) = 0;
    virtual Vector2f interpolate(float t, const Vector2f& start, const Vector2f& end) = 0;
    virtual Vector3f interpolate(float t, const Vector3f& start, const Vector3f& end) = 0;
    virtual Vector4f interpolate(float t, const Vector4f& start, const Vector4f& end) = 0;
    virtual Quaternion interpolate(float t, const Quaternion& start, const Quaternion& end) = 0;
};

// Along the straight line; rotations along the shorter arc.
class LinearValueInterpolator final : public AnimationValueInterpolator {
public:
    LinearValueInterpolator();

    float interpolate(float t, float start, float end) override { return bridge.interpolate(start, end, t); }
    Vector2f interpolate(float t, const Vector2f& start, const Vector2f& end) override {
        return bridge.interpolate(start, end, t);
    }
    Vector3f interpolate(float t, const Vector3f& start, const Vector3f& end) override {
        return bridge.interpolate(start, end, t);
    }
    Vector4f interpolate(float t, const Vector4f& start, const Vector4f& end) override {
        return bridge.interpolate(start, end, t);
    }
    Quaternion interpolate(float t, const Quaternion& start, const Quaternion& end) override {
        return bridge.interpolate(start, end, t);
    }

private:
    Animations::IAnimationValueInterpolator& bridge;
};

// The interpolator's Java object lives as long as the result; once it is deleted, values are linear. For null
// a new linear one.
[[nodiscard]] SmartPtr<Animations::IAnimationValueInterpolator>
toEngine(AnimationValueInterpolator* interpolator);
// Null for what did not come from an object, and when that is deleted.
[[nodiscard]] AnimationValueInterpolator* getOwnerOf(Animations::IAnimationValueInterpolator* interpolator);

} // namespace Qenx
