#pragma once

// Texts on their way to and from Java. The engine's are UTF-8; JNI's are its modified form, which writes a
// character beyond U+FFFF as two surrogates of three bytes each, and zero in two bytes. Any thread.

#include <jni.h>
#include <string>
#include <string_view>

namespace Mirath::Runtime {

// Any bytes as JNI demands them: what is in its form already passes unchanged, and an invalid byte becomes
// U+FFFD. Names out of files reach Java in results and in exceptions.
[[nodiscard]] std::string toJavaText(std::string_view text);

// The text of a Java string. A surrogate without its other half keeps its three bytes, and zero its two, so
// that toJavaText gives the same string back.
[[nodiscard]] std::string readJavaText(JNIEnv& env, jstring string);

} // namespace Mirath::Runtime
