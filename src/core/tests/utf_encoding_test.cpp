/*
 * Checks UTFEncoding against ICU, whose strict UTF-8 and UTF-16 conversions serve as the
 * reference. Two tests compare results and refusals, one over the whole code point range and one
 * over random sequences; the others pin exact messages, lengths and case mappings. The helpers
 * turn a refusal on either side into an empty optional, so one equality covers both the converted
 * text and the decision to refuse.
 */
#include "core/system/exception.h"
#include "core/system/utf_encoding.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>
#include <unicode/ustring.h>
#include <unicode/utf16.h>

#include <optional>
#include <random>

namespace Mirath::System {
namespace {

// Gives nothing when ICU reports malformed UTF-8. The buffer suffices because UTF-8 never takes
// fewer bytes than UTF-16 takes units (four bytes make two units); the extra unit holds the
// terminator.
std::optional<UString> referenceUString(const std::string& text) {
    UString units(text.size() + 1);
    int32_t length = 0;
    UErrorCode status = U_ZERO_ERROR;
    u_strFromUTF8(reinterpret_cast<UChar*>(units.data()), units.size(), &length, text.data(), text.size(),
                  &status);
    if (U_FAILURE(status))
        return std::nullopt;
    units.resize(length);
    return units;
}

std::optional<std::string> referenceString(const UString& units) {
    // One unit takes at most three bytes, and a surrogate pair takes four for its two units, so
    // three per unit plus a terminator is enough.
    std::string text(units.size() * 3 + 1, '\0');
    int32_t length = 0;
    UErrorCode status = U_ZERO_ERROR;
    u_strToUTF8(text.data(), text.size(), &length, reinterpret_cast<const UChar*>(units.data()), units.size(),
                &status);
    if (U_FAILURE(status))
        return std::nullopt;
    text.resize(length);
    return text;
}

// The result of a conversion, or nothing when it refuses the text.
template <typename Operation>
auto attempt(Operation operation) -> std::optional<decltype(operation())> {
    // Only Exception counts as a refusal; an exception of an unrelated type passes on to the test.
    try {
        return operation();
    } catch (const Exception&) {
        return std::nullopt;
    }
}

} // namespace

TEST(UTFEncoding, EveryCodePointConvertsAsInTheReference) {
    // The last round, 0x110000, lies one past the Unicode range and must be refused, as must the
    // surrogates 0xD800 to 0xDFFF.
    for (uint32_t codePoint = 0; codePoint <= 0x110000; ++codePoint) {
        const UTF32String single = {codePoint};
        const auto text = attempt([&] { return UTFEncoding::toString(single); });
        if (codePoint > 0x10FFFF || U_IS_SURROGATE(codePoint)) {
            ASSERT_FALSE(text) << codePoint;
            continue;
        }
        ASSERT_TRUE(text) << codePoint;
        // ICU reads the text that toString just made; its units are then the expected result of
        // toUString and the input for the way back.
        const std::optional<UString> units = referenceUString(*text);
        ASSERT_TRUE(units) << codePoint;
        ASSERT_EQ(UTFEncoding::toUString(*text), *units) << codePoint;
        ASSERT_EQ(UTFEncoding::toString(*units), *text) << codePoint;
        ASSERT_EQ(UTFEncoding::toUTF32String(*text), single) << codePoint;
        // Expects one wide character per code point, which above 0xFFFF needs a wchar_t wider than
        // 16 bits.
        ASSERT_EQ(UTFEncoding::toWString(*text), std::wstring(1, wchar_t(codePoint))) << codePoint;
        ASSERT_EQ(UTFEncoding::getLength(*text), 1) << codePoint;
    }
}

TEST(UTFEncoding, RandomTextIsAcceptedAndRefusedAsInTheReference) {
    // The bytes at which the rules change, so that many texts are well-formed and many only nearly so.
    const std::string bytes =
        "a\x7F\x80\x8F\x90\x9F\xA0\xBF\xC0\xC1\xC2\xDF\xE0\xE1\xEC\xED\xEE\xEF\xF0\xF1\xF3\xF4\xF5\xF8\xFF";
    const UString units = {'a', 0x7FF, 0xD7FF, 0xD800, 0xDBFF, 0xDC00, 0xDFFF, 0xE000, 0xFFFF};
    std::mt19937 random(1);
    int accepted = 0;
    for (int i = 0; i < 100000; ++i) {
        std::string text(1 + random() % 6, '\0');
        for (char& byte : text)
            byte = bytes[random() % bytes.size()];
        const std::optional<UString> expected = referenceUString(text);
        ASSERT_EQ(attempt([&] { return UTFEncoding::toUString(text); }), expected)
            << testing::PrintToString(text);
        // The reference yields UTF-16, so for wide text only acceptance is compared.
        ASSERT_EQ(attempt([&] { return UTFEncoding::toWString(text); }).has_value(), expected.has_value());
        accepted += expected.has_value();

        UString wide(1 + random() % 4);
        for (uint16_t& unit : wide)
            unit = units[random() % units.size()];
        ASSERT_EQ(attempt([&] { return UTFEncoding::toString(wide); }), referenceString(wide))
            << testing::PrintToString(wide);
    }
    // Guards the test itself: were nearly all texts malformed, it would exercise little but
    // refusals.
    EXPECT_GT(accepted, 1000);
}

TEST(UTFEncoding, MessagesTellABadStartFromABadRest) {
    using Encoding = UTFEncoding;
    const std::string badStart = "\xFF";
    // 0xFF can't start a sequence, whereas 0xC3 can but lacks its second byte here.
    const std::string badRest = "a\xC3";
    EXPECT_EQ(refusalOf([&] { Encoding::toWString(badStart); }),
              "UTFEncoding::toWString - Invalid UTF8 string");
    EXPECT_EQ(refusalOf([&] { Encoding::toUTF32String(badStart); }),
              "UTFEncoding::toUString - Invalid UTF8 string");
    EXPECT_EQ(refusalOf([&] { Encoding::toUString(badStart); }),
              "UTFEncoding::toWString - Invalid UTF8 string");
    EXPECT_EQ(refusalOf([&] { Encoding::toWString(badRest); }),
              "UTFEncoding::toWString - Converting from UTF8  to UTF16 is failed ");
    EXPECT_EQ(refusalOf([&] { Encoding::toUTF32String(badRest); }),
              "UTFEncoding::toUTF32String - Converting from UTF8 to UTF32 is failed ");
    EXPECT_EQ(refusalOf([&] { Encoding::toString(std::wstring(1, 0xD800)); }),
              "UTFEncoding::toString - Converting from UTF32 to UTF8 is failed ");
    EXPECT_EQ(refusalOf([&] { Encoding::toString(UString{0xD800}); }),
              "UTFEncoding::toString - Converting from UTF16 to UTF8 is failed ");
}

TEST(UTFEncoding, LengthFollowsLeadBytesOnly) {
    // Four lead bytes stand among these ten bytes. Below, a cut-off sequence still counts as one,
    // and bytes that can't start a sequence get a length too, so a length says nothing about
    // validity.
    EXPECT_EQ(UTFEncoding::getLength("a\xC3\xA9\xE2\x82\xAC\xF0\x9F\x98\x80"), 4);
    EXPECT_EQ(UTFEncoding::getLength("a\xF0"), 2);
    EXPECT_EQ(UTFEncoding::getSequenceLength('\xF8'), 4);
    EXPECT_EQ(UTFEncoding::getSequenceLength('\x80'), 2);
}

TEST(UTFEncoding, CaseTable) {
    struct {
        wchar_t upper;
        wchar_t lower;
    } pairs[] = {{'A', 'a'},       {'I', 'i'},       {0x178, 0xFF},    {0x1C4, 0x1C6},   {0x18E, 0x258},
                 {0x10C5, 0x10F5}, {0x1F59, 0x1F51}, {0x1E94, 0x1E95}, {0xFF3A, 0xFF5A}, {0, 0}};
    for (const auto& [upper, lower] : pairs) {
        EXPECT_EQ(UTFEncoding::toLower(upper), lower);
        EXPECT_EQ(UTFEncoding::toUpper(lower), upper);
    }
    EXPECT_EQ(UTFEncoding::toUpper(0x131), L'I');
    EXPECT_EQ(UTFEncoding::toLower(0x1F5A), std::wint_t(std::towlower(0x1F5A)));
    EXPECT_EQ(UTFEncoding::toLower(std::wstring(L"Zel 1")), L"zel 1");
    EXPECT_EQ(UTFEncoding::toUpper(std::wstring(L"Zel 1")), L"ZEL 1");
}

} // namespace Mirath::System
