#pragma once

// Conversions between UTF-8, UTF-16 and UTF-32 text, a character count and a mapping of case.
// All conversions are strict: they throw Exception for anything that is not well-formed. No state is kept.

#include <cstdint>
#include <string>
#include <vector>

namespace Mirath::System {

using UString = std::vector<uint16_t>;
using UTF32String = std::vector<uint32_t>;

class UTFEncoding {
public:
    UTFEncoding() = delete;

    static std::string toString(const std::wstring& text);
    static std::string toString(const UTF32String& text);
    static std::string toString(const UString& text);

    static std::wstring toWString(const std::string& text);
    static UTF32String toUTF32String(const std::string& text);
    static UString toUString(const std::string& text);

    // The number of characters as their lead bytes tell it; the bytes after them are not looked at.
    static int32_t getLength(const std::string& text);
    static int32_t getSequenceLength(char leadByte);

    static wchar_t toLower(wchar_t character);
    static wchar_t toUpper(wchar_t character);
    static std::wstring toLower(const std::wstring& text);
    static std::wstring toUpper(const std::wstring& text);
};

} // namespace Mirath::System
