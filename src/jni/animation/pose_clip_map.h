#pragma once

// Java's map of clips, from which a pose animation is made. It fails as the conversions of jni/java_wrapper.h
// do.

#include "api/animation/kinds/pose_animation.h"

#include <jni.h>

namespace Qenx::JavaWrapper {

bool readPoseClips(JNIEnv* env, jobject map, PoseClipMap& clips) noexcept;

} // namespace Qenx::JavaWrapper
