/*
 * Makes the values that listeners are shown and binds each, when it is made, to the visitor method
 * it will call. A property name is turned into a property type, which picks a member pointer from
 * a table, provided that method takes the value's type. Whatever finds no method there keeps its
 * name and goes to `visitCustomProperty` instead. Texture base rectangles, bone poses and pose
 * weights skip the lookup and give their method directly.
 */
#include "ui/animation/animators/visual_value.h"

#include "ui/animation/descriptions/property_animation.h"
#include "ui/animation/skeleton/bone_params.h"

#include <type_traits>
#include <utility>

namespace Mirath::UIEngine::Animations {

namespace {

using Visitor = VisualValueVisitor;
template <typename T>
using Visit = void (Visitor::*)(const T&);

template <typename T>
class VisualValueT final : public VisualValue {
public:
    VisualValueT(Visit<T> visit, const T& value) : visit(visit), value(value) {}

    using VisualValue::setValue;
    // Replaces only the overload for T. Calls with other types still reach the base's empty ones,
    // which the using declaration keeps from being hidden.
    void setValue(const T& newValue) override { value = newValue; }
    // A call through a pointer to a virtual member still dispatches, so the visitor's own override
    // is reached, or `visitOther` where it has none.
    void accept(Visitor& visitor) const override { (visitor.*visit)(value); }
    SmartPtr<VisualValue> clone() const override { return SmartPtr<VisualValue>(new VisualValueT(*this)); }

private:
    Visit<T> visit;
    T value;
};

template <typename T>
class NamedVisualValueT final : public VisualValue {
public:
    NamedVisualValueT(std::string name, const T& value) : name(std::move(name)), value(value) {}

    using VisualValue::setValue;
    void setValue(const T& newValue) override { value = newValue; }
    void accept(Visitor& visitor) const override { visitor.visitCustomProperty(name, value); }
    SmartPtr<VisualValue> clone() const override {
        return SmartPtr<VisualValue>(new NamedVisualValueT(*this));
    }

private:
    std::string name;
    T value;
};

class VisualValueOther final : public VisualValue {
public:
    void accept(Visitor& visitor) const override { visitor.visitOther(); }
    SmartPtr<VisualValue> clone() const override { return makeOtherValue(); }
};

template <typename T>
SmartPtr<VisualValue> makeValue(Visit<T> visit, const T& value) {
    return SmartPtr<VisualValue>(new VisualValueT<T>(visit, value));
}

// Null unless the property is built in and of the type T.
template <typename T>
Visit<T> findVisit(int propertyType) {
    const auto ofType = []<typename U>(Visit<U> visit) -> Visit<T> {
        // The choice must be made at compile time: a pointer to a method with another argument
        // type does not convert to the return type.
        if constexpr (std::is_same_v<T, U>)
            return visit;
        return nullptr;
    };
    // By property type.
    const Visit<T> visits[] = {
        ofType(&Visitor::visitPosition),
        ofType(&Visitor::visitPositionPivot),
        ofType(&Visitor::visitRotation),
        ofType(&Visitor::visitRotationPivot),
        ofType(&Visitor::visitScale),
        ofType(&Visitor::visitScalePivot),
        ofType(&Visitor::visitSize),
        ofType(&Visitor::visitOpacity),
        ofType(&Visitor::visitGeometryGeneratorParam),
        ofType(&Visitor::visitTextureRect),
        ofType(&Visitor::visitTextureRectScale),
        ofType(&Visitor::visitTextureRectScalePivot),
    };
    // Custom must be caught before it is used as an index. The other types are positions in the
    // table, so its order has to follow their numbering.
    return propertyType == PropertyType::Custom ? nullptr : visits[propertyType];
}

template <typename T>
SmartPtr<VisualValue> makePropertyValue(const std::string& name, const T& value) {
    // The name alone does not decide: a Vector2f under the name of the opacity property gets null
    // here, since `visitOpacity` takes a float, and becomes a custom value.
    if (const Visit<T> visit = findVisit<T>(PropertyAnimation::getPropertyType(name)))
        return makeValue(visit, value);
    return SmartPtr<VisualValue>(new NamedVisualValueT<T>(name, value));
}

} // namespace

#define ZEL_MAKE_VISUAL_VALUE(code, T)                                                                       \
    SmartPtr<VisualValue> makeVisualValue(const std::string& name, const T& value) {                         \
        return makePropertyValue(name, value);                                                               \
    }
ZEL_ANIMATED_TYPES(ZEL_MAKE_VISUAL_VALUE)
#undef ZEL_MAKE_VISUAL_VALUE

SmartPtr<VisualValue> makeTextureBaseRectValue(const Math::Vector4f& rect) {
    return makeValue(&Visitor::visitTextureBaseRect, rect);
}

SmartPtr<VisualValue> makeBoneParamsValue(const BoneParams& pose) {
    return makeValue(&Visitor::visitBoneParams, pose);
}

SmartPtr<VisualValue> makePoseParamsValue(const PoseWeights& weights) {
    return makeValue(&Visitor::visitPoseParams, weights);
}

SmartPtr<VisualValue> makeOtherValue() {
    return SmartPtr<VisualValue>(new VisualValueOther);
}

} // namespace Mirath::UIEngine::Animations
