#pragma once

// Texts on their way to and from Java. What comes from Java stays modified UTF-8.

#include <jni.h>
#include <string>
#include <string_view>
#include <vector>

namespace Qenx::JavaWrapper {

// Any bytes as the modified UTF-8 that JNI demands: that passes unchanged, a four-byte character becomes a
// surrogate pair, an invalid byte U+FFFD. Names out of files reach Java in results and in exceptions.
[[nodiscard]] std::string toJavaText(std::string_view text);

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
