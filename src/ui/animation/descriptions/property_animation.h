#pragma once

// Describes how one property of a layer changes: which property, the type of its values, and the key frames
// that they pass through. Threads as for `AnimationBase`.

#include "ui/animation/curves/value_interpolator.h"
#include "ui/animation/descriptions/animation_base.h"
#include "ui/animation/descriptions/clip.h"
#include "ui/animation/descriptions/value_types.h"

#include <string>
#include <type_traits>

namespace Mirath::UIEngine::Animations {

class PropertyAnimation : public AnimationBase {
public:
    PropertyAnimation() { setType(AnimationType::Property); }

    [[nodiscard]] SmartPtr<AnimationBase> clone() const override;
    [[nodiscard]] const char* getClassName() const override {
        return "Mirath::UIEngine::Animations::PropertyAnimation";
    }

    void setValueType(int type) { valueType = type; }
    [[nodiscard]] int getValueType() const { return valueType; }
    void setPropertyType(int type) { propertyType = type; }
    [[nodiscard]] int getPropertyType() const { return propertyType; }
    // Without one, the animation starts from the value that the property has when it is registered.
    void setHasStartKeyFrame(bool has) { startKeyFrame = has; }
    [[nodiscard]] bool hasStartKeyFrame() const { return startKeyFrame; }
    void setPropertyName(const std::string& name) { propertyName = name; }
    [[nodiscard]] const std::string& getPropertyName() const { return propertyName; }

    // Throws unless the type is one of the twelve that have a name.
    [[nodiscard]] static const std::string& getPropertyName(int propertyType);
    // `PropertyType::Custom` for every other name.
    [[nodiscard]] static int getPropertyType(const std::string& name);
    // `ValueType::None` where any will do.
    [[nodiscard]] static int getValueTypeOfProperty(unsigned propertyType);
    [[nodiscard]] static const char* getValueTypeName(int valueType);

private:
    int valueType = ValueType::None;
    int propertyType = PropertyType::None;
    bool startKeyFrame = false;
    std::string propertyName;
};

// T is one of ZEL_ANIMATED_TYPES.
template <typename T>
class PropertyAnimationT : public PropertyAnimation {
public:
    PropertyAnimationT() : clip(new Clip<T>("", Duration())) { setValueType(valueTypeOf<T>); }
    PropertyAnimationT(const PropertyAnimationT& source)
        : PropertyAnimation(source),
          startValue(source.startValue),
          endValue(source.endValue),
          clip(shareOrCopy(source.clip)) {}
    // Settings are taken over through `AnimationBase`.
    PropertyAnimationT& operator=(const PropertyAnimationT&) = delete;

    [[nodiscard]] SmartPtr<AnimationBase> clone() const override {
        return SmartPtr<AnimationBase>(new PropertyAnimationT(*this));
    }

    // These two also set the keys at 0 and 1.
    void setStartValue(const T& value) {
        startValue = value;
        addKeyFrame(0, startValue);
    }
    void setEndValue(const T& value) {
        endValue = value;
        addKeyFrame(1, endValue);
    }
    [[nodiscard]] const T& getStartValue() const { return startValue; }
    [[nodiscard]] const T& getEndValue() const { return endValue; }

    bool addKeyFrame(float time, const T& value) {
        const bool added = clip->addKeyFrame(time, value);
        if (added && time == 0)
            setHasStartKeyFrame(true);
        return added;
    }
    bool removeKeyFrame(float time) { return clip->removeKeyFrame(time); }
    [[nodiscard]] const SmartPtr<Clip<T>>& getClip() const { return clip; }

    // The value at an eased progress. False without a value interpolator.
    bool evaluate(T& value, float progress) const {
        if (!getValueInterpolator())
            return false;
        const auto segment = clip->findSegment(progress);
        interpolateInto(value, *getValueInterpolator(), segment.from, segment.to, segment.fraction);
        return true;
    }

private:
    static T getZeroValue() {
        if constexpr (std::is_same_v<T, Math::Quaternionf>)
            return T::identity();
        return T{};
    }

    T startValue = getZeroValue();
    T endValue = getZeroValue();
    SmartPtr<Clip<T>> clip;
};

// Animates the property of a name. `Base` is a PropertyAnimationT.
template <typename Base>
class CustomPropertyAnimation : public Base {
public:
    explicit CustomPropertyAnimation(const std::string& name) {
        this->setPropertyName(name);
        this->setPropertyType(PropertyType::Custom);
    }

    [[nodiscard]] SmartPtr<AnimationBase> clone() const override {
        const SmartPtr<CustomPropertyAnimation> copy(new CustomPropertyAnimation(*this));
        copy->setPropertyType(PropertyType::Custom);
        return copy;
    }
};

#define ZEL_DECLARE_ANIMATION(code, T) extern template class PropertyAnimationT<T>;
ZEL_ANIMATED_TYPES(ZEL_DECLARE_ANIMATION)
#undef ZEL_DECLARE_ANIMATION

} // namespace Mirath::UIEngine::Animations
