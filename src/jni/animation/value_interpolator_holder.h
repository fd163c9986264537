#pragma once

// What a Java interpolator derives from: it turns the five overloads into methods of their own names, which
// take plain floats, so that a call makes no Java object of its arguments. Threads as for its base.

#include "api/animation/callbacks/value_interpolator.h"

class AnimationValueInterpolatorHolder : public Qenx::AnimationValueInterpolator {
public:
    float interpolate(float t, float start, float end) override { return interpolateF(t, start, end); }
    Qenx::Vector2f interpolate(float t, const Qenx::Vector2f& a, const Qenx::Vector2f& b) override {
        return interpolate2F(t, a.x, a.y, b.x, b.y);
    }
    Qenx::Vector3f interpolate(float t, const Qenx::Vector3f& a, const Qenx::Vector3f& b) override {
        return interpolate3F(t, a.x, a.y, a.z, b.x, b.y, b.z);
    }
    Qenx::Vector4f interpolate(float t, const Qenx::Vector4f& a, const Qenx::Vector4f& b) override {
        return interpolate4F(t, a.x, a.y, a.z, a.w, b.x, b.y, b.z, b.w);
    }
    Qenx::Quaternion interpolate(float t, const Qenx::Quaternion& a, const Qenx::Quaternion& b) override {
        return interpolateQ(t, a.x, a.y, a.z, a.w, b.x, b.y, b.z, b.w);
    }

    virtual float interpolateF(float t, float start, float end) = 0;
    virtual Qenx::Vector2f interpolate2F(float t, float x0, float y0, float x1, float y1) = 0;
    virtual Qenx::Vector3f interpolate3F(float t, float x0, float y0, float z0, float x1, float y1,
                                         float z1) = 0;
    virtual Qenx::Vector4f interpolate4F(float t, float x0, float y0, float z0, float w0, float x1, float y1,
                                         float z1, float w1) = 0;
    virtual Qenx::Quaternion interpolateQ(float t, float x0, float y0, float z0, float w0, float x1, float y1,
                                          float z1, float w1) = 0;
};
