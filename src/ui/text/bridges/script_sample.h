#pragma once

// The scripts for which a fallback font is looked for, each with a character and a language of its own.
// Constant data, for any thread.

#include <cstdint>

namespace Mirath::UIEngine {

// Scripts and the tables of fonts are named by four letters, the first in the top byte.
[[nodiscard]] constexpr uint32_t makeTag(const char (&letters)[5]) {
    return uint32_t(letters[0]) << 24 | uint32_t(letters[1]) << 16 | uint32_t(letters[2]) << 8 |
           uint32_t(letters[3]);
}

struct ScriptSample {
    static constexpr uint32_t noCharacter = 0xFFFFFFFF;

    uint32_t script = 0;
    uint32_t sampleCharacter = noCharacter;
    const char* language = nullptr;

    [[nodiscard]] bool isValid() const { return sampleCharacter != noCharacter; }
};

// Never null: a script outside the table gives a record that is not valid.
[[nodiscard]] const ScriptSample* findScriptSample(uint32_t script);

} // namespace Mirath::UIEngine
