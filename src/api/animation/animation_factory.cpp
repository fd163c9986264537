/*
 * Builds an engine description for each kind of animation and wraps it in the matching handle.
 * Most creators go through createWithDefaultDuration, and the property ones add either a built-in
 * property code or a custom name. Skeletal and pose animations are built from clips instead, and
 * transitions pass everything to the constructor. No state is kept between calls, so each result
 * has a description of its own.
 */
#include "api/animation/animation_factory.h"

#include <utility>
#include <vector>

namespace Qenx {

using Animations::PropertyType;
using AnimationWrapper::defaultDuration;

namespace {

// Forwards its arguments to the constructor of Kind, then sets the duration, so a description
// never leaves here with whatever duration its constructor chose.
template <typename Kind, typename... Arguments>
SmartPtr<Kind> createWithDefaultDuration(Arguments&&... arguments) {
    const SmartPtr<Kind> animation(new Kind(std::forward<Arguments>(arguments)...));
    animation->setDuration(defaultDuration);
    return animation;
}

// Kind is the handle class and Kind::Description the engine class it wraps. The handle fixes the
// value type while the property is only a run-time code, so the caller must pair them properly:
// Size goes with a Vector2f handle, Opacity with a float one.
template <typename Kind>
Kind createBuiltIn(PropertyType::Code property) {
    const auto animation = createWithDefaultDuration<typename Kind::Description>();
    animation->setPropertyType(property);
    return Kind(makeHandle(animation));
}

// Wraps the handle's description type in CustomPropertyAnimation, which takes the property's name.
// No property code is set here, as the name identifies the target.
template <typename Kind>
Kind createCustom(const std::string& name) {
    using Description = Animations::CustomPropertyAnimation<typename Kind::Description>;
    return Kind(makeHandle(createWithDefaultDuration<Description>(name)));
}

// Sets no default duration, since that would replace the one taken from the clips. The value type
// is looked up from the property code, so the two cannot disagree.
template <typename Description, typename Clips>
Handle createFromClips(PropertyType::Code property, const Clips& clips) {
    const SmartPtr<Description> animation(new Description(clips));
    animation->setPropertyType(property);
    animation->setValueType(Description::getValueTypeOfProperty(property));
    return makeHandle(animation);
}

} // namespace

// The direction is moved up by one for the engine: the default 0 is passed as 1, and -1 wraps
// round to 0 because unsigned arithmetic is modular. The type is passed on unchecked.
TransitionAnimation AnimationFactory::createTransitionAnimation(int type, int direction) {
    return TransitionAnimation(
        makeHandleOfNew<TransitionEffectExt>(unsigned(type), unsigned(direction) + 1, defaultDuration));
}

SpriteAnimation AnimationFactory::createSpriteAnimation() {
    return SpriteAnimation(makeHandle(createWithDefaultDuration<Animations::SpriteAnimation>()));
}

// The group gets the default duration like the other kinds, and its mode is chosen once here from
// the flag.
GroupAnimation AnimationFactory::createGroupAnimation(bool parallel) {
    const auto group = createWithDefaultDuration<Animations::AnimationGroup>();
    group->setGroupMode(parallel ? Animations::GroupMode::Parallel : Animations::GroupMode::Sequential);
    return GroupAnimation(makeHandle(group));
}

SkeletalAnimation AnimationFactory::createSkeletalAnimation(const ClipBoneParams& clip) {
    return SkeletalAnimation(createFromClips<Animations::SkeletalAnimation>(
        PropertyType::BoneParams, toNative<Animations::Clip<UIEngine::BoneParams>>(clip)));
}

// Each name is paired with the engine's clip taken from its handle, in the order in which the map
// is walked. An empty map gives an empty list, which is still passed on.
PoseAnimation AnimationFactory::createPoseAnimation(const PoseClipMap& clips) {
    std::vector<Animations::PoseAnimation::NamedClip> namedClips;
    for (const auto& [name, clip] : clips)
        namedClips.emplace_back(name, toNative<Animations::Clip<float>>(clip));
    return PoseAnimation(createFromClips<Animations::PoseAnimation>(PropertyType::PoseParams, namedClips));
}

Vector3fAnimation AnimationFactory::createPositionAnimation() {
    return createBuiltIn<Vector3fAnimation>(PropertyType::Position);
}

Vector3fAnimation AnimationFactory::createPositionPivotAnimation() {
    return createBuiltIn<Vector3fAnimation>(PropertyType::PositionPivot);
}

QuaternionAnimation AnimationFactory::createRotationAnimation() {
    return createBuiltIn<QuaternionAnimation>(PropertyType::Rotation);
}

Vector3fAnimation AnimationFactory::createRotationPivotAnimation() {
    return createBuiltIn<Vector3fAnimation>(PropertyType::RotationPivot);
}

Vector3fAnimation AnimationFactory::createScaleAnimation() {
    return createBuiltIn<Vector3fAnimation>(PropertyType::Scale);
}

Vector3fAnimation AnimationFactory::createScalePivotAnimation() {
    return createBuiltIn<Vector3fAnimation>(PropertyType::ScalePivot);
}

Vector2fAnimation AnimationFactory::createSizeAnimation() {
    return createBuiltIn<Vector2fAnimation>(PropertyType::Size);
}

FloatAnimation AnimationFactory::createOpacityAnimation() {
    return createBuiltIn<FloatAnimation>(PropertyType::Opacity);
}

// Named after the geometry, but what it drives is the single float parameter of the geometry's
// generator.
FloatAnimation AnimationFactory::createGeometryAnimation() {
    return createBuiltIn<FloatAnimation>(PropertyType::GeometryGeneratorParam);
}

// The content rectangle of this API is the engine's texture rectangle; the scale below maps to
// TextureScale in the same way.
Vector4fAnimation AnimationFactory::createContentRectAnimation() {
    return createBuiltIn<Vector4fAnimation>(PropertyType::TextureRect);
}

Vector2fAnimation AnimationFactory::createContentRectScaleAnimation() {
    return createBuiltIn<Vector2fAnimation>(PropertyType::TextureScale);
}

// The custom creators differ only in the handle type, which decides the type of the values. The
// name is passed on as given, without a check that such a property exists.
FloatAnimation AnimationFactory::createCustomFloatAnimation(const std::string& name) {
    return createCustom<FloatAnimation>(name);
}

Vector2fAnimation AnimationFactory::createCustomVector2fAnimation(const std::string& name) {
    return createCustom<Vector2fAnimation>(name);
}

Vector3fAnimation AnimationFactory::createCustomVector3fAnimation(const std::string& name) {
    return createCustom<Vector3fAnimation>(name);
}

Vector4fAnimation AnimationFactory::createCustomVector4fAnimation(const std::string& name) {
    return createCustom<Vector4fAnimation>(name);
}

Vector3fArrayAnimation AnimationFactory::createCustomVector3fArrayAnimation(const std::string& name) {
    return createCustom<Vector3fArrayAnimation>(name);
}

QuaternionArrayAnimation AnimationFactory::createCustomQuaternionArrayAnimation(const std::string& name) {
    return createCustom<QuaternionArrayAnimation>(name);
}

} // namespace Qenx
