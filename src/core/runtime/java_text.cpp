#include "core/runtime/java_text.h"

#include "core/system/unicode.h"

#include <cstdint>

namespace Mirath::Runtime {

namespace {

namespace Unicode = System::Unicode;

// What stands for a byte that begins no sequence.
constexpr Unicode::Sequence replacement{.code = 0xFFFD, .length = 1};

uint32_t takeCharacter(std::string_view& text) {
    const Unicode::Sequence character = Unicode::readSequence(text).value_or(replacement);
    text.remove_prefix(character.length);
    return character.code;
}

void append(std::string& text, uint32_t code) {
    if (code == 0)
        text += "\xC0\x80";
    else
        Unicode::appendSequence(text, code);
}

std::string joinSurrogates(std::string_view text) {
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) {
        uint32_t code = takeCharacter(text);
        if (std::string_view rest = text; Unicode::isHighSurrogate(code) && !rest.empty()) {
            if (const uint32_t next = takeCharacter(rest); Unicode::isLowSurrogate(next)) {
                code = Unicode::joinSurrogates(code, next);
                text = rest;
            }
        }
        append(result, code);
    }
    return result;
}

} // namespace

std::string toJavaText(std::string_view text) {
    std::string result;
    result.reserve(text.size());
    while (!text.empty())
        Unicode::forEachUnit(takeCharacter(text), [&](char16_t unit) { append(result, unit); });
    return result;
}

std::string readJavaText(JNIEnv& env, jstring string) {
    // Some VMs write a closing zero, for which a std::string has room.
    std::string text(static_cast<std::size_t>(env.GetStringUTFLength(string)), '\0');
    env.GetStringUTFRegion(string, 0, env.GetStringLength(string), text.data());
    constexpr char leadOfSurrogates = '\xED';
    return text.find(leadOfSurrogates) == std::string::npos ? text : joinSurrogates(text);
}

} // namespace Mirath::Runtime
