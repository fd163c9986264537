#include "core/system/utf_encoding.h"

#include "core/system/case_table.h"
#include "core/system/exception.h"

#include <algorithm>
#include <cwctype>

namespace Mirath::System {
namespace {

constexpr uint32_t lastCodePoint = 0x10FFFF;

constexpr bool isHighSurrogate(uint32_t unit) {
    return unit >= 0xD800 && unit <= 0xDBFF;
}
constexpr bool isLowSurrogate(uint32_t unit) {
    return unit >= 0xDC00 && unit <= 0xDFFF;
}
constexpr bool isCodePoint(uint32_t value) {
    return value <= lastCodePoint && !isHighSurrogate(value) && !isLowSurrogate(value);
}

// The smallest code point that needs a sequence of 1, 2, 3 and 4 bytes.
constexpr uint32_t smallestOfLength[] = {0, 0, 0x80, 0x800, 0x10000};

// Reads one well-formed sequence and moves behind it. False, without moving, when there is none.
bool readSequence(const std::string& text, size_t& position, uint32_t& codePoint) {
    const uint8_t lead = static_cast<uint8_t>(text[position]);
    if (lead < 0x80) {
        codePoint = lead;
        ++position;
        return true;
    }
    if (lead < 0xC0 || lead >= 0xF8)
        return false;

    const size_t length = UTFEncoding::getSequenceLength(text[position]);
    if (length > text.size() - position)
        return false;
    uint32_t value = lead & (0x7F >> length);
    for (size_t i = 1; i < length; ++i) {
        const uint8_t byte = static_cast<uint8_t>(text[position + i]);
        if ((byte & 0xC0) != 0x80)
            return false;
        value = value << 6 | (byte & 0x3F);
    }
    if (value < smallestOfLength[length] || !isCodePoint(value))
        return false;
    codePoint = value;
    position += length;
    return true;
}

// Hands every code point to `append`. A bad first sequence has a message of its own.
template <typename Append>
void decode(const std::string& text, const char* invalidStart, const char* failure, Append append) {
    for (size_t position = 0; position < text.size();) {
        const bool isFirst = position == 0;
        uint32_t codePoint = 0;
        if (!readSequence(text, position, codePoint))
            throw Exception(isFirst ? invalidStart : failure);
        append(codePoint);
    }
}

void appendSequence(std::string& text, uint32_t codePoint) {
    if (codePoint < 0x80) {
        text += static_cast<char>(codePoint);
        return;
    }
    const int length = codePoint < 0x800 ? 2 : codePoint < 0x10000 ? 3 : 4;
    const uint32_t leadMark = 0xF00 >> length & 0xFF;
    text += static_cast<char>(leadMark | codePoint >> 6 * (length - 1));
    for (int i = length - 2; i >= 0; --i)
        text += static_cast<char>(0x80 | (codePoint >> 6 * i & 0x3F));
}

template <typename Text>
std::string encodeUTF32(const Text& text) {
    std::string result;
    result.reserve(text.size());
    for (const auto unit : text) {
        const uint32_t codePoint = static_cast<uint32_t>(unit);
        if (!isCodePoint(codePoint))
            throw Exception("UTFEncoding::toString - Converting from UTF32 to UTF8 is failed ");
        appendSequence(result, codePoint);
    }
    return result;
}

template <typename Map>
std::wstring mapped(const std::wstring& text, Map map) {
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
        if (isHighSurrogate(codePoint) && i + 1 < text.size() && isLowSurrogate(text[i + 1]))
            codePoint = 0x10000 + ((codePoint - 0xD800) << 10) + (text[++i] - 0xDC00);
        if (!isCodePoint(codePoint))
            throw Exception("UTFEncoding::toString - Converting from UTF16 to UTF8 is failed ");
        appendSequence(result, codePoint);
    }
    return result;
}

std::wstring UTFEncoding::toWString(const std::string& text) {
    std::wstring result;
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
    result.reserve(getLength(text));
    decode(text, "UTFEncoding::toWString - Invalid UTF8 string",
           "UTFEncoding::toWString - Converting from UTF8  to UTF16 is failed ", [&](uint32_t codePoint) {
               if (codePoint >= 0x10000) {
                   result.push_back(0xD800 + ((codePoint - 0x10000) >> 10));
                   result.push_back(0xDC00 + (codePoint & 0x3FF));
               } else {
                   result.push_back(codePoint);
               }
           });
    return result;
}

int32_t UTFEncoding::getLength(const std::string& text) {
    int32_t length = 0;
    for (size_t position = 0; position < text.size(); position += getSequenceLength(text[position]))
        ++length;
    return length;
}

int32_t UTFEncoding::getSequenceLength(char leadByte) {
    const uint8_t lead = static_cast<uint8_t>(leadByte);
    if (lead < 0x80)
        return 1;
    if (!(lead & 0x20))
        return 2;
    return lead & 0x10 ? 4 : 3;
}

wchar_t UTFEncoding::toLower(wchar_t character) {
    for (const CaseRun& run : caseRuns) {
        if (run.contains(character))
            return character + run.toLower;
    }
    return std::towlower(character);
}

wchar_t UTFEncoding::toUpper(wchar_t character) {
    for (const CaseRun& run : caseRuns) {
        if (run.contains(character - run.toLower))
            return character - run.toLower;
    }
    return std::towupper(character);
}

std::wstring UTFEncoding::toLower(const std::wstring& text) {
    return mapped(text, [](wchar_t character) { return toLower(character); });
}

std::wstring UTFEncoding::toUpper(const std::wstring& text) {
    return mapped(text, [](wchar_t character) { return toUpper(character); });
}

} // namespace Mirath::System
