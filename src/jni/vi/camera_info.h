#pragma once

// A scene file's camera as a QESceneNode.QECameraInfo. These fail as those of jni/java_wrapper.h do.

#include <jni.h>

namespace Qenx {
struct CameraInfo;
}

namespace Qenx::JavaWrapper {

bool readCameraInfo(JNIEnv* env, jobject object, CameraInfo& camera) noexcept;
[[nodiscard]] jobject createCameraInfo(JNIEnv* env, const CameraInfo& camera) noexcept;

} // namespace Qenx::JavaWrapper
