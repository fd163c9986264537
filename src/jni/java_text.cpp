#include "jni/java_text.h"

#include "jni/call_frame.h"
#include "jni/java_arrays.h"
#include "jni/java_lookup.h"

#include <stdexcept>

namespace Qenx::JavaWrapper {

namespace {

struct Character {
    char32_t code = 0xFFFD;
    std::size_t length = 1;
};

// Takes what either UTF-8 or its modified form allows: single surrogates, and zero in two bytes.
Character decodeFirst(std::string_view text) {
    const auto lead = static_cast<unsigned char>(text[0]);
    if (lead < 0x80)
        return {lead, 1};
    const std::size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    if (lead < 0xC0 || lead > 0xF4 || text.size() < length)
        return {};
    char32_t code = lead & (0x7F >> length);
    for (const char following : text.substr(1, length - 1)) {
        if ((following & 0xC0) != 0x80)
            return {};
        code = code << 6 | (following & 0x3F);
    }
    constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isOverlong = code < smallest[length] && !(code == 0 && length == 2);
    return isOverlong || code > 0x10FFFF ? Character{} : Character{code, length};
}

void appendUnit(std::string& text, char32_t unit) {
    if (unit != 0 && unit < 0x80) {
        text += static_cast<char>(unit);
        return;
    }
    if (unit < 0x800) {
        text += static_cast<char>(0xC0 | unit >> 6);
    } else {
        text += static_cast<char>(0xE0 | unit >> 12);
        text += static_cast<char>(0x80 | (unit >> 6 & 0x3F));
    }
    text += static_cast<char>(0x80 | (unit & 0x3F));
}

std::string getText(JNIEnv* env, jstring string) {
    // Some VMs write a closing zero, for which a std::string has room.
    std::string text(static_cast<std::size_t>(env->GetStringUTFLength(string)), '\0');
    env->GetStringUTFRegion(string, 0, env->GetStringLength(string), text.data());
    throwIfJavaExceptionPending(env);
    return text;
}

struct BitmapConfig {
    std::string_view name;
    int bitmapFormat;
    int textureFormat;
};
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

std::string toJavaText(std::string_view text) {
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) {
        const Character character = decodeFirst(text);
        if (character.code < 0x10000) {
            appendUnit(result, character.code);
        } else {
            appendUnit(result, 0xD800 + ((character.code - 0x10000) >> 10));
            appendUnit(result, 0xDC00 + (character.code & 0x3FF));
        }
        text.remove_prefix(character.length);
    }
    return result;
}

jstring createString(JNIEnv* env, std::string_view text) noexcept {
    return createGuarded<jstring>(env, [&] { return env->NewStringUTF(toJavaText(text).c_str()); });
}

jobjectArray createStringArray(JNIEnv* env, const std::vector<std::string>& texts) noexcept {
    static constinit JavaClass stringClass("java/lang/String");
    return createGuarded<jobjectArray>(env, [&] {
        return buildObjectArray(env, stringClass.get(env), texts.size(),
                                [&](std::size_t index) { return createString(env, texts[index]); });
    });
}

bool readString(JNIEnv* env, jstring string, std::string& text) noexcept {
    return guard(env, [&] {
        requireNotNull(env, string != nullptr, "null string");
        text = getText(env, string);
    });
}

bool readStringArray(JNIEnv* env, jobjectArray array, std::vector<std::string>& texts) noexcept {
    return guard(env, [&] {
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
    for (const BitmapConfig& config : bitmapConfigs)
        if (config.bitmapFormat == format)
            return createString(env, config.name);
    return nullptr;
}

} // namespace Qenx::JavaWrapper
