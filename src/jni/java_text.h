#pragma once

// Java's strings as arguments and results of the exports. Their text is UTF-8 here: see
// core/runtime/java_text.h.

#include <jni.h>
#include <string>
#include <string_view>
#include <vector>

namespace Qenx::JavaWrapper {

[[nodiscard]] jstring createString(JNIEnv* env, std::string_view text) noexcept;
[[nodiscard]] jobjectArray createStringArray(JNIEnv* env, const std::vector<std::string>& texts) noexcept;

bool readString(JNIEnv* env, jstring string, std::string& text) noexcept;
// Appends.
bool readStringArray(JNIEnv* env, jobjectArray array, std::vector<std::string>& texts) noexcept;

// The codes for the name of a `Bitmap.Config`. These two throw std::invalid_argument; `env` may be null.
[[nodiscard]] int getBitmapFormat(JNIEnv* env, jstring name);
[[nodiscard]] int getTextureFormat(JNIEnv* env, jstring name);
// Null for an unknown bitmap format.
[[nodiscard]] jstring getBitmapFormatName(JNIEnv* env, int format) noexcept;

} // namespace Qenx::JavaWrapper
