#pragma once

// Computes the value between two key frames. Animations share an interpolator and call it on the thread that
// drives their frames. The fraction may lie outside [0, 1].

#include "core/math/quaternion.h"
#include "core/math/vector.h"

#include <algorithm>
#include <cstddef>
#include <vector>

namespace Mirath::UIEngine::Animations {

class IAnimationValueInterpolator {
public:
    virtual ~IAnimationValueInterpolator() = default;

    virtual float interpolate(const float& from, const float& to, float t) = 0;
    virtual Math::Vector2f interpolate(const Math::Vector2f& from, const Math::Vector2f& to, float t) = 0;
    virtual Math::Vector3f interpolate(const Math::Vector3f& from, const Math::Vector3f& to, float t) = 0;
    virtual Math::Vector4f interpolate(const Math::Vector4f& from, const Math::Vector4f& to, float t) = 0;
    virtual Math::Quaternionf interpolate(const Math::Quaternionf& from, const Math::Quaternionf& to,
                                          float t) = 0;
    [[nodiscard]] virtual const char* getClassName() const {
        return "Mirath::UIEngine::Animations::IAnimationValueInterpolator";
    }
};

// Along the straight line; rotations along the shorter arc.
class LinearInterpolator : public IAnimationValueInterpolator {
public:
    float interpolate(const float& from, const float& to, float t) override;
    Math::Vector2f interpolate(const Math::Vector2f& from, const Math::Vector2f& to, float t) override;
    Math::Vector3f interpolate(const Math::Vector3f& from, const Math::Vector3f& to, float t) override;
    Math::Vector4f interpolate(const Math::Vector4f& from, const Math::Vector4f& to, float t) override;
    Math::Quaternionf interpolate(const Math::Quaternionf& from, const Math::Quaternionf& to,
                                  float t) override;
    [[nodiscard]] const char* getClassName() const override {
        return "Mirath::UIEngine::Animations::LinearInterpolator";
    }
};

template <typename T>
void interpolateInto(T& result, IAnimationValueInterpolator& interpolator, const T& from, const T& to,
                     float t) {
    result = interpolator.interpolate(from, to, t);
}

// Element by element, as far as the shorter array goes.
template <typename T>
void interpolateInto(std::vector<T>& result, IAnimationValueInterpolator& interpolator,
                     const std::vector<T>& from, const std::vector<T>& to, float t) {
    result.resize(std::min(from.size(), to.size()));
    for (std::size_t i = 0; i < result.size(); ++i)
        result[i] = interpolator.interpolate(from[i], to[i], t);
}

} // namespace Mirath::UIEngine::Animations
