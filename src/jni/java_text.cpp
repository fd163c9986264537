/*
 * Converts strings and string arrays between Java and native text, and translates bitmap
 * configuration names into codes and back through one small table. The readers share getText,
 * which turns a pending Java exception into a native one that their guards catch. The two lookups
 * by name have no guard of their own, so what they throw reaches the caller.
 */
#include "jni/java_text.h"

#include "core/runtime/java_text.h"
#include "jni/call_frame.h"
#include "jni/java_arrays.h"
#include "jni/java_lookup.h"

#include <stdexcept>

namespace Qenx::JavaWrapper {

namespace {

// The string must not be null here: the single-string callers test that first.
std::string getText(JNIEnv* env, jstring string) {
    std::string text = Mirath::Runtime::readJavaText(*env, string);
    throwIfJavaExceptionPending(env);
    return text;
}

struct BitmapConfig {
    std::string_view name;
    int bitmapFormat;
    int textureFormat;
};
// One name has two unrelated codes: RGB_565 is 1 as a bitmap format but 7 as a texture format. The
// names are compared exactly, including case.
constexpr BitmapConfig bitmapConfigs[] = {{"ARGB_8888", 0, 1}, {"RGB_565", 1, 7}};

const BitmapConfig& findBitmapConfig(JNIEnv* env, jstring name) {
    if (name == nullptr)
        throw std::invalid_argument("Object is null");
    const std::string text = getText(env != nullptr ? env : Mirath::Runtime::JavaMachine::getEnv(), name);
    for (const BitmapConfig& config : bitmapConfigs)
        if (config.name == text)
            return config;
    throw std::invalid_argument("Unsupported bitmap format");
}

} // namespace

jstring createString(JNIEnv* env, std::string_view text) noexcept {
    return createGuarded<jstring>(
        env, [&] { return env->NewStringUTF(Mirath::Runtime::toJavaText(text).c_str()); });
}

jobjectArray createStringArray(JNIEnv* env, const std::vector<std::string>& texts) noexcept {
    static constinit JavaClass stringClass("java/lang/String");
    return createGuarded<jobjectArray>(env, [&] {
        // createString never throws. It reports a failure as null with a Java exception pending,
        // and that is what buildObjectArray gets to see.
        return buildObjectArray(env, stringClass.get(env), texts.size(),
                                [&](std::size_t index) { return createString(env, texts[index]); });
    });
}

bool readString(JNIEnv* env, jstring string, std::string& text) noexcept {
    return guard(env, [&] {
        requireNotNull(env, string != nullptr, "null string");
        // Assigned only after the whole text has been read, so a failure leaves the caller's
        // string as it was.
        text = getText(env, string);
    });
}

bool readStringArray(JNIEnv* env, jobjectArray array, std::vector<std::string>& texts) noexcept {
    return guard(env, [&] {
        // Makes room beyond what the vector already holds: 2 texts and an array of 3 reserve 5.
        // Elements read before a failure stay appended.
        texts.reserve(texts.size() + getLength(env, array));
        forEachElement(env, array, [&](std::size_t, jobject element) {
            texts.push_back(getText(env, static_cast<jstring>(element)));
        });
    });
}

int getBitmapFormat(JNIEnv* env, jstring name) {
    return findBitmapConfig(env, name).bitmapFormat;
}

int getTextureFormat(JNIEnv* env, jstring name) {
    return findBitmapConfig(env, name).textureFormat;
}

jstring getBitmapFormatName(JNIEnv* env, int format) noexcept {
    // Searches by bitmap code only: 1 gives RGB_565, while 7, a texture code, gives null without
    // an exception.
    for (const BitmapConfig& config : bitmapConfigs)
        if (config.bitmapFormat == format)
            return createString(env, config.name);
    return nullptr;
}

} // namespace Qenx::JavaWrapper
