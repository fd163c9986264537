/*
 * Gives value types and properties fixed numbers, and lets templates find the number of a C++ type
 * at compile time. One list macro pairs codes with types; expanding it specialises `valueTypeOf`
 * for each pair. A new animated type therefore needs both an enumerator and a list entry of the
 * same name.
 */
#pragma once

// The types of values that property animations move, and the properties that they know by number.

#include "core/math/quaternion.h"
#include "core/math/vector.h"

#include <cstdint>
#include <vector>

// The types that a named property can be animated with: TYPE(name of the code, type), in the codes' order.
#define ZEL_ANIMATED_TYPES(TYPE)                                                                             \
    TYPE(Float, float)                                                                                       \
    TYPE(Vec2f, Math::Vector2f)                                                                              \
    TYPE(Vec3f, Math::Vector3f)                                                                              \
    TYPE(Vec4f, Math::Vector4f)                                                                              \
    TYPE(Quatf, Math::Quaternionf)                                                                           \
    TYPE(FloatArray, std::vector<float>)                                                                     \
    TYPE(Vec2fArray, std::vector<Math::Vector2f>)                                                            \
    TYPE(Vec3fArray, std::vector<Math::Vector3f>)                                                            \
    TYPE(Vec4fArray, std::vector<Math::Vector4f>)                                                            \
    TYPE(QuatfArray, std::vector<Math::Quaternionf>)

namespace Mirath::UIEngine::Animations {

// The struct scopes the names while the plain enum inside still converts to an integer without a
// cast.
struct ValueType {
    enum Code : int32_t {
        None = -1,
        Float = 0,
        Vec2f = 1,
        Vec3f = 2,
        Vec4f = 3,
        Quatf = 4,
        FloatArray = 5,
        Vec2fArray = 6,
        Vec3fArray = 7,
        Vec4fArray = 8,
        QuatfArray = 9,
        // This code and the next have no entry in the list, so its expansion does not tie them to
        // a type.
        BoneParams = 10,
        PoseParams = 11,
    };
};

// The answer for types without a specialisation. The match is exact: `double` and `const float`
// both give None.
template <typename T>
inline constexpr ValueType::Code valueTypeOf = ValueType::None;

// The entry for Vec2f makes `valueTypeOf<Math::Vector2f>` equal to 1. Listing the same type twice
// does not compile, as it would be specialised twice. The specialisations have to precede the
// first use of `valueTypeOf` with their types, so they follow the template directly.
#define ZEL_VALUE_TYPE_OF(code, T)                                                                           \
    template <>                                                                                              \
    inline constexpr ValueType::Code valueTypeOf<T> = ValueType::code;
ZEL_ANIMATED_TYPES(ZEL_VALUE_TYPE_OF)
#undef ZEL_VALUE_TYPE_OF

struct PropertyType {
    enum Code : int32_t {
        None = -1,
        Position = 0,
        PositionPivot = 1,
        Rotation = 2,
        RotationPivot = 3,
        Scale = 4,
        ScalePivot = 5,
        Size = 6,
        Opacity = 7,
        GeometryGeneratorParam = 8,
        TextureRect = 9,
        TextureScale = 10,
        TextureScalePivot = 11,
        // Here BoneParams and PoseParams are 12 and 13, in `ValueType` 10 and 11, so a number from
        // one enum must not be used as the other.
        BoneParams = 12,
        PoseParams = 13,
        Custom = 14, // by name; a widget layer turns the first twelve into this one
    };
};

} // namespace Mirath::UIEngine::Animations
