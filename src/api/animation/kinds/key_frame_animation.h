/*
 * Reads and writes the key frames of the engine's property animations in the interface's types.
 * Each value passes through `convertValue` on its way in and out, while times go through
 * unchanged. The template is written once, and the aliases at the end name the types in use.
 */
#pragma once

// Animations of one property through key frames, one class for each type of value. Threads as for
// `Animation`.

#include "api/animation/animation.h"
#include "api/animation/convert_value.h"
#include "ui/animation/descriptions/property_animation.h"

#include <vector>

namespace Qenx {

// `Stored` is what the engine has for `T`.
template <typename T, typename Stored = T>
class KeyFrameAnimation : public HandleOf<Animations::PropertyAnimationT<Stored>, PropertyAnimation> {
public:
    using Description = Animations::PropertyAnimationT<Stored>;

    KeyFrameAnimation() = default;
    // The base depends on the template's parameters, so its name is reached through the class, and
    // `native()` below through `this`.
    explicit KeyFrameAnimation(const Handle& handle) : KeyFrameAnimation::HandleOf(handle) {}

    void setStartValue(const T& value) { this->native().setStartValue(convertValue<Stored>(value)); }
    // The value is a copy, so a change to it reaches the animation only through the setter. An
    // array of three quaternions comes back as a new vector of three, converted one by one.
    [[nodiscard]] T getStartValue() const { return convertValue<T>(this->native().getStartValue()); }
    void setEndValue(const T& value) { this->native().setEndValue(convertValue<Stored>(value)); }
    [[nodiscard]] T getEndValue() const { return convertValue<T>(this->native().getEndValue()); }

    bool addKeyFrame(float time, const T& value) {
        return this->native().addKeyFrame(time, convertValue<Stored>(value));
    }
    // A frame is found by its time alone, so no value is needed.
    bool removeKeyFrame(float time) { return this->native().removeKeyFrame(time); }
};

using FloatAnimation = KeyFrameAnimation<float>;
using Vector2fAnimation = KeyFrameAnimation<Vector2f>;
using Vector3fAnimation = KeyFrameAnimation<Vector3f>;
using Vector4fAnimation = KeyFrameAnimation<Vector4f>;
using QuaternionAnimation = KeyFrameAnimation<Quaternion, Mirath::Math::Quaternionf>;
using Vector3fArrayAnimation = KeyFrameAnimation<std::vector<Vector3f>>;
using QuaternionArrayAnimation =
    KeyFrameAnimation<std::vector<Quaternion>, std::vector<Mirath::Math::Quaternionf>>;

} // namespace Qenx
