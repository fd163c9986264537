/*
 * Translates between the engine's animation codes and the ones this API hands out. The two type
 * getters throw std::out_of_range for a code they do not list, while an unknown fill mode is
 * replaced instead. The fill mode goes through the same check when written and when read.
 */
#include "api/animation/animation.h"

#include "ui/animation/descriptions/property_animation.h"

#include <stdexcept>

namespace Qenx {

using Animations::AnimationType;
using Animations::FillAfterMode;
using Animations::ValueType;

// Taking the mode as unsigned lets one comparison cover both ends: -1 becomes the largest unsigned
// value, exceeds EndValue and so gives Natural.
static unsigned toKnownMode(unsigned mode) {
    return mode <= FillAfterMode::EndValue ? mode : unsigned{FillAfterMode::Natural};
}

Animation::Type Animation::getType() const {
    switch (native().getType()) {
    case AnimationType::Group:
        return Type::Group;
    case AnimationType::Property:
        return Type::Property;
    case AnimationType::Sprite:
        return Type::Sprite;
    case AnimationType::Transition:
        return Type::Transition;
    default:
        throw std::out_of_range("Animation type is incorrect");
    }
}

int Animation::getValueType() const {
    // The listed codes are returned unchanged, so callers see the engine's own numbers.
    switch (const int type = requireNative<Animations::PropertyAnimation>(*this).getValueType()) {
    case ValueType::Float:
    case ValueType::Vec2f:
    case ValueType::Vec3f:
    case ValueType::Vec4f:
    case ValueType::Quatf:
    case ValueType::Vec3fArray:
    case ValueType::QuatfArray:
    case ValueType::BoneParams:
    case ValueType::PoseParams:
        return type;
    default:
        throw std::out_of_range("Unsupported animation property type");
    }
}

void Animation::setFillAfterMode(int mode) {
    native().setFillAfterMode(toKnownMode(unsigned(mode)));
}

// Checked again on reading, because the description is shared and its mode may not have come
// through the setter here.
int Animation::getFillAfterMode() const {
    return int(toKnownMode(native().getFillAfterMode()));
}

} // namespace Qenx
