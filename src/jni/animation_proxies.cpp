// Chooses the Java class of an animation by its kind and the type of its values.

#include "api/animation/animation.h"
#include "jni/java_proxies.h"
#include "ui/animation/descriptions/value_types.h"

#include <string>

namespace Qenx::JavaWrapper {

namespace {

using Animations::ValueType;

// Matters for property animations alone. A type without a case of its own falls back to the
// general Property class.
const char* getValueKindName(int valueType) {
    switch (valueType) {
    case ValueType::Float:
        return "Float";
    case ValueType::Vec2f:
        return "Vector2f";
    case ValueType::Vec3f:
        return "Vector3f";
    case ValueType::Vec4f:
        return "Vector4f";
    case ValueType::Quatf:
        return "Quaternion";
    case ValueType::BoneParams:
        return "Skeletal";
    case ValueType::PoseParams:
        return "Pose";
    default:
        return "Property";
    }
}

// The switch has no default, so that a compiler can warn when a new type gets no case; the return
// after it serves values outside the enumerators.
const char* getKindName(const Animation& animation) {
    switch (animation.getType()) {
    case Animation::Type::Group:
        return "Group";
    case Animation::Type::Property:
        return getValueKindName(animation.getValueType());
    case Animation::Type::Sprite:
        return "Sprite";
    case Animation::Type::Transition:
        return "Transition";
    }
    return "";
}

} // namespace

// A null handle becomes a Java null before anything is looked up. A property animation of Vec3f
// values gives QEVector3fAnimation, a group QEGroupAnimation; these names must match the Java
// classes, which no compiler checks.
jobject createJavaAnimation(const Handle& animation) {
    if (animation.get() == nullptr)
        return nullptr;
    const std::string name = std::string("com/corvane/android/sdk/zel/animation/QE") +
                             getKindName(Animation(animation)) + "Animation";
    return createJavaObject(name.c_str(), animation);
}

} // namespace Qenx::JavaWrapper
