/*
 * Holds the defaults of layer properties and numbers the properties, so that code can go from a
 * number to a member, a name or a bit, and from a member to its type and number. Two macro lists
 * drive this: the enum, the specialisations of placeOf, the name table and the switch in visit are
 * expanded from them, so their orders agree. A property added to a list gets its place, name and
 * case at once, and the places after it move up by one.
 */
#pragma once

// The built-in properties of layers as plain values. A widget layer owns them until somebody asks for a
// property's object, and hands those that have changed to its partner. They belong to the layer's thread.

#include "ui/base/fwd.h"
#include "ui/base/layer_property_names.h"

#include <cstdint>
#include <string>
#include <type_traits>
#include <utility>

namespace Mirath::UIEngine {

// The order of the members has no effect on their places: localTransform stands before visibility
// here, yet has place 15 against 12. A member that is in neither list still compiles, but visit
// never reaches it and placeOf gives countOfImageLayers for it.
struct LayerValues {
    float opacity = 1;
    Vector3f position;
    Vector3f scale{1, 1, 1};
    Quaternionf rotation = Quaternionf::identity();
    Vector3f positionPivot;
    Vector3f scalePivot;
    Vector3f rotationPivot;
    Vector2f size{1, 1};
    Vector2f textureScale{1, 1};
    Vector2f textureScalePivot{0.5F, 0.5F};
    Vector4f textureRect{0, 0, 1, 1};
    float geometryGeneratorParam = 0;
    Matrix4f localTransform = Matrix4f::identity();
    unsigned long long cameraVisibilityMask = ~0ULL;
    bool visibility = true;
    bool clipChildren = false;
    bool inheritOpacity = true;
    bool lightReceiving = true;
    bool shadowCasting = true;

    // Of image layers only
    bool alphaBlendEnabled = true;
    bool premultiplied = false;
    int blendMode = 2;
    Vector4f color{1, 1, 1, 1};
};

// In the order of a layer's properties. After the first list comes the batching group, which has no plain
// value; the second belongs to image layers.
#define ZEL_LAYER_VALUES(VALUE)                                                                              \
    VALUE(opacity, PROPERTY_NAME_OPACITY)                                                                    \
    VALUE(position, PROPERTY_NAME_POSITION)                                                                  \
    VALUE(scale, PROPERTY_NAME_SCALE)                                                                        \
    VALUE(rotation, PROPERTY_NAME_ROTATION)                                                                  \
    VALUE(positionPivot, PROPERTY_NAME_POSITION_PIVOT)                                                       \
    VALUE(scalePivot, PROPERTY_NAME_SCALE_PIVOT)                                                             \
    VALUE(rotationPivot, PROPERTY_NAME_ROTATION_PIVOT)                                                       \
    VALUE(size, PROPERTY_NAME_SIZE)                                                                          \
    VALUE(textureScale, PROPERTY_NAME_TEXTURE_SCALE)                                                         \
    VALUE(textureScalePivot, PROPERTY_NAME_TEXTURE_SCALE_PIVOT)                                              \
    VALUE(textureRect, PROPERTY_NAME_TEXTURE_RECT)                                                           \
    VALUE(geometryGeneratorParam, PROPERTY_NAME_GEOMETRY_GENERATOR_PARAM)                                    \
    VALUE(visibility, PROPERTY_NAME_VISIBILITY)                                                              \
    VALUE(clipChildren, PROPERTY_NAME_CLIP_CHILDREN)                                                         \
    VALUE(inheritOpacity, PROPERTY_NAME_INHERIT_OPACITY)                                                     \
    VALUE(localTransform, PROPERTY_NAME_LOCAL_TRANSFORM)                                                     \
    VALUE(lightReceiving, PROPERTY_NAME_LIGHT_RECEIVING)                                                     \
    VALUE(shadowCasting, PROPERTY_NAME_SHADOW_CASTING)                                                       \
    VALUE(cameraVisibilityMask, PROPERTY_NAME_CAMERA_VISIBILITY_MASK)
// These follow the batching group's place 19, so color is 20 and premultiplied 23.
#define ZEL_IMAGE_LAYER_VALUES(VALUE)                                                                        \
    VALUE(color, PROPERTY_NAME_COLOR)                                                                        \
    VALUE(alphaBlendEnabled, PROPERTY_NAME_ALPHA_BLEND_ENABLED)                                              \
    VALUE(blendMode, PROPERTY_NAME_BLEND_MODE)                                                               \
    VALUE(premultiplied, PROPERTY_NAME_PREMULTIPLIED)

// The place of each among a layer's properties, and its bit in a mask.
namespace LayerValue {

#define ZEL_PLACE(MEMBER, NAME) MEMBER,
enum Place : uint32_t {
    ZEL_LAYER_VALUES(ZEL_PLACE) batchingGroup,
    ZEL_IMAGE_LAYER_VALUES(ZEL_PLACE) countOfImageLayers,
    // This is 19 + 1 = 20, the same number as color. A loop that stays below it covers the common
    // properties and the batching group, and stops before those of image layers.
    countOfOthers = batchingGroup + 1,
};
#undef ZEL_PLACE

// The place must be less than the 32 bits of the result, or the shift is undefined. The highest
// place is 23; bitOf(rotation) is 1 << 3 = 8.
constexpr uint32_t bitOf(uint32_t place) {
    return 1U << place;
}

// The member access gives a reference, such as float&& for opacity, which is stripped to a plain
// float.
template <auto member>
using TypeOf = std::remove_cvref_t<decltype(std::declval<LayerValues>().*member)>;

// The general case is one past the last place, 24, and so stands for no place. Listed members get
// theirs from the specialisations below.
template <auto member>
inline constexpr Place placeOf = countOfImageLayers;
// MEMBER alone on the right is the enumerator, as the fields of LayerValues are not in scope here.
#define ZEL_PLACE_OF(MEMBER, NAME)                                                                           \
    template <>                                                                                              \
    inline constexpr Place placeOf<&LayerValues::MEMBER> = MEMBER;
ZEL_LAYER_VALUES(ZEL_PLACE_OF)
ZEL_IMAGE_LAYER_VALUES(ZEL_PLACE_OF)
#undef ZEL_PLACE_OF

[[nodiscard]] inline const std::string& getName(uint32_t place) {
#define ZEL_NAME(MEMBER, NAME) &NAME,
    // Each expanded entry ends with a comma, so this & takes an address and is no bitwise
    // operator. The entry fills index 19 and thereby keeps the name of color at 20.
    static const std::string* const names[] = {ZEL_LAYER_VALUES(ZEL_NAME) & PROPERTY_NAME_BATCHING_GROUP,
                                               ZEL_IMAGE_LAYER_VALUES(ZEL_NAME)};
#undef ZEL_NAME
    // The index is not checked: place must be below countOfImageLayers.
    return *names[place];
}

// Calls `use` with the pointer to the member at that place, unless it has no plain value.
template <typename Use>
void visit(uint32_t place, Use use) {
    // Each case passes a pointer to member of its own type, so `use` must accept them all, as a
    // generic lambda does, and return void.
    switch (place) {
#define ZEL_CASE(MEMBER, NAME)                                                                               \
    case MEMBER:                                                                                             \
        return use(&LayerValues::MEMBER);
        ZEL_LAYER_VALUES(ZEL_CASE)
        ZEL_IMAGE_LAYER_VALUES(ZEL_CASE)
#undef ZEL_CASE
    default:
        // Reached for batchingGroup and for numbers from 24 up.
        return;
    }
}

} // namespace LayerValue

} // namespace Mirath::UIEngine
