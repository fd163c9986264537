/*
 * Converts text one code point at a time and maps the case of wide characters. Everything read
 * from UTF-8 passes through decode, which validates and hands each code point to a caller's
 * function that stores it in the wanted form. Everything written as UTF-8 passes the isCodePoint
 * check and then appendSequence. Results are built in locals, so a conversion that throws leaves
 * no partial text behind.
 */
#include "core/system/utf_encoding.h"

#include "core/system/case_table.h"
#include "core/system/exception.h"
#include "core/system/unicode.h"

#include <algorithm>
#include <cwctype>

namespace Mirath::System {
namespace {

using namespace Unicode;

// Surrogates are halves of UTF-16 pairs and not characters, so no strict conversion may write one
// as UTF-8.
constexpr bool isCodePoint(uint32_t value) {
    return value <= lastCodePoint && !isSurrogate(value);
}

// Hands every code point to `append`. A bad first sequence has a message of its own.
template <typename Append>
void decode(const std::string& text, const char* invalidStart, const char* failure, Append append) {
    // The loop condition also guarantees readSequence the non-empty text it requires. The view
    // avoids copying the rest of the text at each step.
    for (size_t position = 0; position < text.size();) {
        const std::optional<Sequence> sequence = readSequence(std::string_view(text).substr(position));
        // readSequence also accepts Java's modified form; isStandard turns that away here, for
        // example C0 80 for zero or ED A0 80 for the single surrogate D800.
        if (!sequence || !sequence->isStandard())
            throw Exception(position == 0 ? invalidStart : failure);
        append(sequence->code);
        position += sequence->length;
    }
}

template <typename Text>
std::string encodeUTF32(const Text& text) {
    std::string result;
    result.reserve(text.size());
    for (const auto unit : text) {
        // Where wchar_t is signed, a negative unit becomes a huge unsigned value and fails the
        // range check below.
        const uint32_t codePoint = static_cast<uint32_t>(unit);
        if (!isCodePoint(codePoint))
            throw Exception("UTFEncoding::toString - Converting from UTF32 to UTF8 is failed ");
        appendSequence(result, codePoint);
    }
    return result;
}

template <typename Map>
std::wstring mapped(const std::wstring& text, Map map) {
    // One character gives exactly one, so a mapping that would lengthen the text, such as ß to SS,
    // cannot be expressed.
    std::wstring result(text.size(), L'\0');
    std::transform(text.begin(), text.end(), result.begin(), map);
    return result;
}

} // namespace

std::string UTFEncoding::toString(const std::wstring& text) {
    return encodeUTF32(text);
}

std::string UTFEncoding::toString(const UTF32String& text) {
    return encodeUTF32(text);
}

std::string UTFEncoding::toString(const UString& text) {
    std::string result;
    result.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        uint32_t codePoint = text[i];
        // The increment consumes the low half too. D83D DE00 becomes 0x10000 + 0xF400 + 0x200 =
        // 0x1F600. A half without its partner stays unchanged and is refused by the check below.
        if (isHighSurrogate(codePoint) && i + 1 < text.size() && isLowSurrogate(text[i + 1]))
            codePoint = joinSurrogates(codePoint, text[++i]);
        if (!isCodePoint(codePoint))
            throw Exception("UTFEncoding::toString - Converting from UTF16 to UTF8 is failed ");
        appendSequence(result, codePoint);
    }
    return result;
}

std::wstring UTFEncoding::toWString(const std::string& text) {
    std::wstring result;
    // getLength does not validate, so its count serves only to reserve space; decode finds the
    // errors.
    result.reserve(getLength(text));
    decode(text, "UTFEncoding::toWString - Invalid UTF8 string",
           "UTFEncoding::toWString - Converting from UTF8  to UTF16 is failed ",
           [&](uint32_t codePoint) { result += static_cast<wchar_t>(codePoint); });
    return result;
}

UTF32String UTFEncoding::toUTF32String(const std::string& text) {
    UTF32String result;
    result.reserve(getLength(text));
    decode(text, "UTFEncoding::toUString - Invalid UTF8 string",
           "UTFEncoding::toUTF32String - Converting from UTF8 to UTF32 is failed ",
           [&](uint32_t codePoint) { result.push_back(codePoint); });
    return result;
}

UString UTFEncoding::toUString(const std::string& text) {
    UString result;
    // Counts characters, not units: one above 0xFFFF takes two units, and the vector may then grow
    // past this reservation.
    result.reserve(getLength(text));
    decode(text, "UTFEncoding::toWString - Invalid UTF8 string",
           "UTFEncoding::toWString - Converting from UTF8  to UTF16 is failed ", [&](uint32_t codePoint) {
               forEachUnit(codePoint, [&](char16_t unit) { result.push_back(unit); });
           });
    return result;
}

// For the bytes 61 C3 A9 E2 82 AC the position goes 0, 1, 3, 6 and the count is 3. A sequence cut
// off at the end still counts as one, because the jump past the end just stops the loop.
int32_t UTFEncoding::getLength(const std::string& text) {
    int32_t length = 0;
    for (size_t position = 0; position < text.size(); position += getSequenceLength(text[position]))
        ++length;
    return length;
}

// Looks at two bits only: E2 has 0x20 but not 0x10 and gives 3, F0 has both and gives 4. A stray
// continuation byte counts as 2. The result is at least 1, which keeps getLength moving forward.
int32_t UTFEncoding::getSequenceLength(char leadByte) {
    const uint8_t lead = static_cast<uint8_t>(leadByte);
    if (lead < 0x80)
        return 1;
    if (!(lead & 0x20))
        return 2;
    return lead & 0x10 ? 4 : 3;
}

// The table goes first; only characters outside its runs reach the C library, whose answer depends
// on the current locale.
wchar_t UTFEncoding::toLower(wchar_t character) {
    for (const CaseRun& run : caseRuns) {
        if (run.contains(character))
            return character + run.toLower;
    }
    return std::towlower(character);
}

// Walks the same table backwards: it undoes the run's offset and asks whether the run holds the
// result. With an offset of 32, 'a' (97) gives 65, which must lie in the run.
wchar_t UTFEncoding::toUpper(wchar_t character) {
    for (const CaseRun& run : caseRuns) {
        if (run.contains(character - run.toLower))
            return character - run.toLower;
    }
    return std::towupper(character);
}

std::wstring UTFEncoding::toLower(const std::wstring& text) {
    // The lambda picks the overload for one character; the bare overloaded name could not be
    // deduced as a template argument.
    return mapped(text, [](wchar_t character) { return toLower(character); });
}

std::wstring UTFEncoding::toUpper(const std::wstring& text) {
    return mapped(text, [](wchar_t character) { return toUpper(character); });
}

} // namespace Mirath::System
