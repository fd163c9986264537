/*
 * Builds an animator for a named property from the value type of its description. The switch picks
 * the C++ type, `create` checks the description and the layer's property against it, and
 * `takeStartValue` settles where the animation begins. The animator then writes its values into a
 * property object of its own and passes that to the layer through the handle.
 */
#include "ui/animation/animators/custom_property_animator.h"

#include "scene_model/properties/typed_array_property.h"
#include "scene_model/properties/typed_property.h"
#include "ui/animation/animators/property_animator_base.h"
#include "ui/animation/descriptions/description_cast.h"
#include "ui/animation/descriptions/property_animation.h"

namespace Mirath::UIEngine::Animations {

namespace {

using EngineModel::Property;

// The kind of property that holds a T.
template <typename T>
struct PropertyOf {
    using Kind = EngineModel::TypedProperty<T>;
    using Holder = EngineModel::TypedPropertyHolder<T>;
    static const T& read(Kind& property) { return property.get(); }
    static void write(Holder& property, const T& value) { property.set(value); }
};

// Arrays have property classes and accessors of their own. This specialisation hides the
// difference, so that the code below is written once for both kinds.
template <typename T>
struct PropertyOf<std::vector<T>> {
    using Kind = EngineModel::TypedArrayProperty<T>;
    using Holder = EngineModel::TypedArrayPropertyHolder<Kind>;
    static const std::vector<T>& read(Kind& property) { return property.getArray(); }
    static void write(Holder& property, const std::vector<T>& value) { property.setArray(value); }
};

template <typename T>
class CustomPropertyAnimator final : public PropertyAnimatorBase<T, PropertyAnimationT<T>> {
public:
    // The reported value and the layer's property both begin with the start value, so an event
    // queued before the first step already has a value to carry.
    CustomPropertyAnimator(const SmartPtr<PropertyAnimationT<T>>& animation, const Duration& startTime,
                           const SmartPtr<ICustomPropertyHandle>& handle, const T& startValue)
        : PropertyAnimatorBase<T, PropertyAnimationT<T>>(
              animation, startTime, makeVisualValue(animation->getPropertyName(), startValue)),
          property(new Holder(startValue)),
          handle(handle) {}

    // Updates the copy for events and the one for the layer together, so that they agree. The
    // result is the handle's answer.
    bool applyValue(const T& value) override {
        this->visualValue->setValue(value);
        // The cast holds because the constructor creates the property as a `Holder`.
        PropertyOf<T>::write(static_cast<Holder&>(*property), value);
        return handle->setCustomProperty(this->getDescription().getPropertyName(), property);
    }

private:
    using Holder = typename PropertyOf<T>::Holder;

    const SmartPtr<Property> property; // the layer is handed the same object in every frame
    const SmartPtr<ICustomPropertyHandle> handle;
};

// A key frame at 0 comes first, then a start value that the description already has. Failing both,
// the current property's value is stored in the description, or `T{}` if the layer has no such
// property; for an array that is an empty one. The reference may point into the description, which
// must outlive its use.
template <typename T>
const T& takeStartValue(PropertyAnimationT<T>& animation, typename PropertyOf<T>::Kind* current) {
    if (animation.getClip()->findKeyFrame(0))
        return animation.getClip()->getKeyFrame(0);
    if (!animation.hasStartKeyFrame())
        animation.setStartValue(current != nullptr ? PropertyOf<T>::read(*current) : T{});
    return animation.getStartValue();
}

template <typename T>
SmartPtr<Animator> create(const SmartPtr<PropertyAnimation>& description, const Duration& startTime,
                          Property* current, const SmartPtr<ICustomPropertyHandle>& handle) {
    const auto animation = descriptionCast<PropertyAnimationT<T>>(description);
    auto* const typed =
        current != nullptr ? EngineModel::propertyCast<typename PropertyOf<T>::Kind>(*current) : nullptr;
    // `typed` is also null when there is no current property, which is allowed. An existing one of
    // another type is refused here, before `takeStartValue` could change the description.
    if (current != nullptr && typed == nullptr)
        throw Exception(std::string("A ") + PropertyAnimation::getValueTypeName(valueTypeOf<T>) +
                        " does not fit the property " + animation->getPropertyName());
    const T& startValue = takeStartValue(*animation, typed);
    return SmartPtr<Animator>(new CustomPropertyAnimator<T>(animation, startTime, handle, startValue));
}

} // namespace

SmartPtr<Animator> createCustomPropertyAnimator(const SmartPtr<PropertyAnimation>& animation,
                                                const Duration& startTime, const SmartPtr<Property>& current,
                                                const SmartPtr<ICustomPropertyHandle>& handle) {
    switch (animation->getValueType()) {
#define ZEL_CREATE(code, T)                                                                                  \
    case ValueType::code:                                                                                    \
        return create<T>(animation, startTime, current.get(), handle);
        // Expands to one case for each type in the list. A type added there also needs a
        // `PropertyOf` that fits it.
        ZEL_ANIMATED_TYPES(ZEL_CREATE)
#undef ZEL_CREATE
    default:
        throw Exception("The animation of " + animation->getPropertyName() + " has no type of a property");
    }
}

} // namespace Mirath::UIEngine::Animations
