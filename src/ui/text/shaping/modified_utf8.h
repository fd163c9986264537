#pragma once

// Reads the texts of text layers: UTF-8, which may hold what only Java's strings have.
// Any thread may call; no Java VM is needed.

#include <string>
#include <string_view>

namespace Mirath::UIEngine {

// Takes well-formed UTF-8, and also C0 80 for U+0000 and surrogates of three bytes each, paired or not.
// Throws for anything else.
[[nodiscard]] std::u16string decodeModifiedUtf8(std::string_view text);

} // namespace Mirath::UIEngine
