/*
 * Maps property types to names and value types, and back from names, through one table whose row
 * number is the property type. Names without a row count as custom properties. The member
 * functions of the typed animations are also instantiated here, once for each animated type.
 */
#include "ui/animation/descriptions/property_animation.h"

#include <array>
#include <cstddef>

namespace Mirath::UIEngine::Animations {

namespace {

struct BuiltInProperty {
    std::string name;
    ValueType::Code valueType;
};

// The rows must follow the order of the property types, with TextureScalePivot last. A missing row
// would not stop the build: the array would end in an entry with an empty name.
constexpr std::size_t builtInCount = PropertyType::TextureScalePivot + 1;

// By property type. Never destroyed: a render thread may still ask while the process exits.
const std::array<BuiltInProperty, builtInCount>& getBuiltInProperties() {
    static const auto& properties = *new std::array<BuiltInProperty, builtInCount>{{
        {"QEPosition", ValueType::Vec3f},
        {"QEPositionPivot", ValueType::Vec3f},
        {"QERotation", ValueType::Quatf},
        {"QERotationPivot", ValueType::Vec3f},
        {"QEScale", ValueType::Vec3f},
        {"QEScalePivot", ValueType::Vec3f},
        {"QESize", ValueType::Vec2f},
        {"QEOpacity", ValueType::Float},
        {"QEGeometryGeneratorParam", ValueType::Float},
        {"QETextureRect", ValueType::Vec4f},
        {"QETextureScale", ValueType::Vec2f},
        {"QETextureScalePivot", ValueType::Vec2f},
    }};
    return properties;
}

} // namespace

// Copies only what this class holds. A derived class with key frames must override it, or its
// clone would lose them.
SmartPtr<AnimationBase> PropertyAnimation::clone() const {
    return SmartPtr<AnimationBase>(new PropertyAnimation(*this));
}

const std::string& PropertyAnimation::getPropertyName(int propertyType) {
    // A negative type becomes a huge index, so the one comparison below refuses both ends.
    const auto index = static_cast<std::size_t>(propertyType);
    if (index >= builtInCount)
        throw Exception("Invalid property type value");
    return getBuiltInProperties()[index].name;
}

// Names must match exactly: "QERotation" is in the third row and gives 2, while "qerotation" gives
// Custom.
int PropertyAnimation::getPropertyType(const std::string& name) {
    for (std::size_t type = 0; type < builtInCount; ++type)
        if (getBuiltInProperties()[type].name == name)
            return static_cast<int>(type);
    return PropertyType::Custom;
}

int PropertyAnimation::getValueTypeOfProperty(unsigned propertyType) {
    // Bone and pose parameters have no row in the table, so they are answered before the lookup.
    if (propertyType == PropertyType::BoneParams)
        return ValueType::BoneParams;
    if (propertyType == PropertyType::PoseParams)
        return ValueType::PoseParams;
    return propertyType < builtInCount ? getBuiltInProperties()[propertyType].valueType : ValueType::None;
}

const char* PropertyAnimation::getValueTypeName(int valueType) {
    switch (valueType) {
// Joins the code's own spelling to the suffix, so BoneParams gives "BoneParamsAnimation". The
// results are string literals and need no owner.
#define ZEL_NAME(code, T)                                                                                    \
    case ValueType::code:                                                                                    \
        return #code "Animation";
        ZEL_ANIMATED_TYPES(ZEL_NAME)
        ZEL_NAME(BoneParams, )
        ZEL_NAME(PoseParams, )
#undef ZEL_NAME
    case ValueType::None:
        return "None";
    default:
        return "Unknown";
    }
}

// Matches the extern template declarations in the header, which keep other sources from
// instantiating these classes implicitly.
#define ZEL_DEFINE_ANIMATION(code, T) template class PropertyAnimationT<T>;
ZEL_ANIMATED_TYPES(ZEL_DEFINE_ANIMATION)
#undef ZEL_DEFINE_ANIMATION

} // namespace Mirath::UIEngine::Animations
