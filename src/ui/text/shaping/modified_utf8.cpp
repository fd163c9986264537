/*
 * Decodes a text to UTF-16 one sequence at a time, and throws at the first one it cannot read.
 */
#include "ui/text/shaping/modified_utf8.h"

#include "core/system/unicode.h"
#include "ui/base/exception.h"

namespace Mirath::UIEngine {

std::u16string decodeModifiedUtf8(std::string_view text) {
    std::u16string units;
    // Enough for the whole text, as no sequence yields more units than bytes: four bytes give two.
    units.reserve(text.size());
    while (!text.empty()) {
        const auto sequence = System::Unicode::readSequence(text);
        if (!sequence)
            throw Exception("TextShaperAndroid: Couldn't convert from Modified UTF8 to UTF16.");
        System::Unicode::forEachUnit(sequence->code, [&](char16_t unit) { units.push_back(unit); });
        text.remove_prefix(sequence->length);
    }
    return units;
}

} // namespace Mirath::UIEngine
