#pragma once

// The platform's Java objects as arguments and results; platform_types.swg gives them their Java types.

#include "api/base/value_types.h"

#include <cstddef>
#include <jni.h>
#include <span>

namespace Qenx::JavaWrapper {

// These pass unchanged: the operation looks into them, inside the guard and after all other arguments.
using JavaBitmap = jobject;
using JavaAssetManager = jobject;
using JavaAssetStream = jobject;
using JavaDescriptorSource = jobject; // anything with getFD and close
using JavaByteBuffer = jobject;
using JavaBitmapConfig = jstring; // its name

// Native memory, which Java gets as a direct ByteBuffer.
using DirectBytes = std::span<std::byte>;
[[nodiscard]] jobject createByteBuffer(JNIEnv* env, DirectBytes bytes) noexcept;

// android.graphics.RectF and Rect. Null raises a NullPointerException.
bool readRect(JNIEnv* env, jobject object, Rect& rect) noexcept;
bool readRect(JNIEnv* env, jobject object, Recti& rect) noexcept;
[[nodiscard]] jobject createRect(JNIEnv* env, const Rect& rect) noexcept;
[[nodiscard]] jobject createRect(JNIEnv* env, const Recti& rect) noexcept;

} // namespace Qenx::JavaWrapper
