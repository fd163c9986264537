// Texts of both directions, all the way from the string to the quads.

#include "core/system/utf_encoding.h"
#include "testing/engine/text_label.h"
#include "ui/text/tests/placed_quads.h"

#include <gtest/gtest.h>
#include <random>
#include <unicode/ubidi.h>

namespace Mirath::UIEngine {

namespace {

using namespace zel_testing;
using System::UTFEncoding;

// The part of a paragraph that stands on one line.
std::wstring reorderByIcu(const std::wstring& text, std::size_t begin = 0, std::size_t end = -1) {
    // ICU counts UTF-16 units, while begin and end count wide characters. With a rocket before an
    // "a", count(1) is 2 and count(2) is 3. The default end exceeds any length, so substr takes
    // the whole text.
    const auto count = [&](std::size_t letters) {
        return int32_t(UTFEncoding::toUString(UTFEncoding::toString(text.substr(0, letters))).size());
    };
    const System::UString units = UTFEncoding::toUString(UTFEncoding::toString(text));
    System::UString visual(count(end) - count(begin));
    // One variable serves all the calls: an ICU function returns at once when it is handed an
    // earlier failure, so a single check at the end is enough.
    UErrorCode error = U_ZERO_ERROR;
    const icu::LocalUBiDiPointer paragraph(ubidi_open());
    // The line refers to its paragraph's data, so it is declared second and thereby closed first.
    const icu::LocalUBiDiPointer line(ubidi_open());
    // The direction and the levels come from the whole paragraph, by its first strong letter, or
    // left-to-right if there is none. Only then is the line cut out, so it keeps the paragraph's
    // direction even if it starts with other letters.
    ubidi_setPara(paragraph.getAlias(), reinterpret_cast<const UChar*>(units.data()), units.size(),
                  UBIDI_DEFAULT_LTR, nullptr, &error);
    ubidi_setLine(paragraph.getAlias(), count(begin), count(end), line.getAlias(), &error);
    // Mirroring swaps brackets in right-to-left stretches, as the drawn glyphs do. It keeps the
    // number of units, so visual can be sized beforehand.
    ubidi_writeReordered(line.getAlias(), reinterpret_cast<UChar*>(visual.data()), visual.size(),
                         UBIDI_DO_MIRRORING, &error);
    EXPECT_TRUE(U_SUCCESS(error)) << u_errorName(error);
    return UTFEncoding::toWString(UTFEncoding::toString(visual));
}

// Needed for comparisons with show(), which can't see spaces at the ends of a line. A text of
// nothing but spaces becomes empty.
std::wstring trim(const std::wstring& text) {
    const std::size_t first = text.find_first_not_of(L' ');
    return first == text.npos ? L"" : text.substr(first, text.find_last_not_of(L' ') + 1 - first);
}

std::ptrdiff_t countInk(const std::wstring& text) {
    return std::ranges::count_if(text, [](wchar_t character) { return character != L' '; });
}

class TextOrder : public testing::Test {
protected:
    TextOrder() {
        registerTextServices();
        atlas = makeGlyphAtlas();
        for (const wchar_t character : alphabet) {
            GlyphParagraph runs;
            // The size must be the one that show() uses, so that its labels find these same glyphs
            // in the atlas.
            atlas->addText(UTFEncoding::toString(std::wstring{character}), typeface, 0, runs, 20);
            atlas->validate();
            glyphs[character] = atlas->getGlyph(runs.at(0).keys.at(0));
        }
    }

    wchar_t identify(const PlacedQuad& quad) const {
        for (const auto& [character, glyph] : glyphs) {
            // Compared exactly: a quad has to carry the atlas's own coordinates and texture
            // unchanged.
            if (glyph->texLeft == quad.textureCoords.left && glyph->texTop == quad.textureCoords.top &&
                atlas->getChunkTexture(glyph->chunkId).get() == quad.texture)
                return character;
        }
        ADD_FAILURE() << "a glyph outside the alphabet";
        return L' ';
    }

    // The lines from left to right, with spaces for the gaps between the glyphs.
    std::vector<std::wstring> show(const std::vector<std::wstring>& paragraphs, float width) {
        TextLabel label(*atlas, {width, 1000});
        std::vector<std::string> texts;
        for (const std::wstring& paragraph : paragraphs)
            texts.push_back(UTFEncoding::toString(paragraph));
        label.setText(texts, typeface, 20);
        label.buildGeometry();
        std::map<int, std::map<int, wchar_t>> byBaselineAndPen;
        for (const PlacedQuad& quad : readQuads(label.geometries, label.textures, {width, 1000})) {
            const wchar_t character = identify(quad);
            const GlyphMetrics& metrics = glyphs[character]->metrics;
            // Taking the glyph's own offsets off the quad's corner gives back the pen and the
            // baseline, so letters of different heights fall on one line. The maps then sort lines
            // downwards and pens rightwards.
            byBaselineAndPen[quad.pixels[1] - metrics.top][quad.pixels[0] - metrics.left] = character;
        }
        std::vector<std::wstring> lines;
        for (const auto& [baseline, byPen] : byBaselineAndPen) {
            std::wstring& line = lines.emplace_back();
            int end = byPen.begin()->first;
            for (const auto& [pen, character] : byPen) {
                // Spaces are recovered from the gap: with a space 6 wide, a gap of 12 gives two.
                line += std::wstring((pen - end) / glyphs[L' ']->metrics.advance, L' ') + character;
                end = pen + glyphs[character]->metrics.advance;
            }
        }
        return lines;
    }

    std::wstring makeText(std::size_t longest) {
        std::wstring text(1 + random() % longest, L' ');
        for (wchar_t& character : text)
            character = alphabet[random() % alphabet.size()];
        return text;
    }

    // The fixed seed repeats the same texts in each run.
    std::mt19937 random{7};
    const std::wstring alphabet = L"\u05D0\u05D1\u05D2\u05D3\u05D4abc12()[]  \U0001F680";
    const System::SmartPtr<Typeface> typeface = makeTypeface();
    std::unique_ptr<GlyphAtlasCache> atlas;
    std::map<wchar_t, const GlyphAtlasCache::Glyph*> glyphs;
};

} // namespace

TEST_F(TextOrder, randomLinesEqualTheReorderingOfIcu) {
    for (int count = 0; count < 3000; ++count) {
        const std::wstring text = makeText(16);
        const std::vector<std::wstring> lines = show({text}, 1000);
        // A text of spaces leaves no quads and so no lines, which has to match an empty trimmed
        // string.
        ASSERT_EQ(lines.empty() ? L"" : lines[0], trim(reorderByIcu(text))) << UTFEncoding::toString(text);
    }
}

// Where a line ends depends on widths; what stands on it and in which order does not.
TEST_F(TextOrder, wrappedParagraphsAreEachReadInTheirOwnDirection) {
    for (int count = 0; count < 1000; ++count) {
        const std::vector<std::wstring> paragraphs{makeText(60), makeText(60), makeText(60)};
        const std::vector<std::wstring> lines = show(paragraphs, 150);
        auto line = lines.begin();
        for (const std::wstring& text : paragraphs) {
            // Each round matches one line. It skips the spaces at the break, so for "ab  cd"
            // broken in the middle the rounds cover 0 to 2 and 4 to 6. A paragraph of spaces takes
            // no line.
            for (std::size_t end = 0, begin; (begin = text.find_first_not_of(L' ', end)) != text.npos;
                 ++line) {
                ASSERT_NE(line, lines.end());
                end = begin;
                // Moves end past as many visible characters as the line shows. Only their number
                // counts here; their order is compared below.
                for (auto ink = countInk(*line); ink > 0; ++end)
                    ink -= countInk(text.substr(end, 1));
                ASSERT_EQ(*line, trim(reorderByIcu(text, begin, end))) << UTFEncoding::toString(text);
            }
        }
        EXPECT_EQ(line, lines.end());
    }
}

TEST_F(TextOrder, wrappedRightToLeftTextIsReadFromLineToLine) {
    const std::wstring first = L"\u05D0\u05D1\u05D2 \u05D3\u05D4\u05D0";
    const std::wstring second = L"\u05D1\u05D1\u05D2 12 \u05D3";
    // Starts with a Hebrew letter like the others, so reordering it alone gives the same direction
    // as within the paragraph: "abc" comes out on the left.
    const std::wstring third = L"\u05D4\u05D4\u05D0 abc";
    EXPECT_EQ(show({first + L" " + second + L" " + third}, 95),
              (std::vector{reorderByIcu(first), reorderByIcu(second), reorderByIcu(third)}));
}

} // namespace Mirath::UIEngine
