/*
 * Declares the creators that turn a choice of kind, property or name into a ready animation
 * handle. The built-in property creators take no arguments, because their name already fixes both
 * the property and the value type. The custom ones take the property's name at run time, and the
 * caller picks the value type by picking the function. Durations, listeners and curves are set on
 * the returned handle.
 */
#pragma once

// The one place where animations are made. Any thread.

#include "api/animation/kinds/group_animation.h"
#include "api/animation/kinds/key_frame_animation.h"
#include "api/animation/kinds/pose_animation.h"
#include "api/animation/kinds/skeletal_animation.h"
#include "api/animation/kinds/sprite_animation.h"
#include "api/animation/kinds/transition_animation.h"

#include <string>

namespace Qenx {

// Has static members only, so no object of it is needed.
struct AnimationFactory {
    // A type that names no effect gives an animation that no layer accepts.
    [[nodiscard]] static TransitionAnimation createTransitionAnimation(int type, int direction = 0);
    [[nodiscard]] static SpriteAnimation createSpriteAnimation();
    // True runs the children together, false one after another.
    [[nodiscard]] static GroupAnimation createGroupAnimation(bool parallel);
    // These two complete the clips and take their duration.
    [[nodiscard]] static SkeletalAnimation createSkeletalAnimation(const ClipBoneParams& clip);
    // The keys of the map become the names of the clips.
    [[nodiscard]] static PoseAnimation createPoseAnimation(const PoseClipMap& clips);

    // The return type tells which values the property takes: three floats for a position, a
    // quaternion for a rotation, one float for the opacity.
    [[nodiscard]] static Vector3fAnimation createPositionAnimation();
    [[nodiscard]] static Vector3fAnimation createPositionPivotAnimation();
    [[nodiscard]] static QuaternionAnimation createRotationAnimation();
    [[nodiscard]] static Vector3fAnimation createRotationPivotAnimation();
    [[nodiscard]] static Vector3fAnimation createScaleAnimation();
    [[nodiscard]] static Vector3fAnimation createScalePivotAnimation();
    [[nodiscard]] static Vector2fAnimation createSizeAnimation();
    [[nodiscard]] static FloatAnimation createOpacityAnimation();
    [[nodiscard]] static FloatAnimation createGeometryAnimation();
    [[nodiscard]] static Vector4fAnimation createContentRectAnimation();
    [[nodiscard]] static Vector2fAnimation createContentRectScaleAnimation();

    // The handle's value type should match that of the property named, as nothing here compares
    // them.
    [[nodiscard]] static FloatAnimation createCustomFloatAnimation(const std::string& name);
    [[nodiscard]] static Vector2fAnimation createCustomVector2fAnimation(const std::string& name);
    [[nodiscard]] static Vector3fAnimation createCustomVector3fAnimation(const std::string& name);
    [[nodiscard]] static Vector4fAnimation createCustomVector4fAnimation(const std::string& name);
    [[nodiscard]] static Vector3fArrayAnimation createCustomVector3fArrayAnimation(const std::string& name);
    [[nodiscard]] static QuaternionArrayAnimation
    createCustomQuaternionArrayAnimation(const std::string& name);
};

} // namespace Qenx
