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

std::wstring reorderByIcu(const std::wstring& text) {
    const System::UString units = UTFEncoding::toUString(UTFEncoding::toString(text));
    System::UString visual(units.size());
    UErrorCode error = U_ZERO_ERROR;
    const icu::LocalUBiDiPointer bidi(ubidi_open());
    ubidi_setPara(bidi.getAlias(), reinterpret_cast<const UChar*>(units.data()), units.size(),
                  UBIDI_DEFAULT_LTR, nullptr, &error);
    ubidi_writeReordered(bidi.getAlias(), reinterpret_cast<UChar*>(visual.data()), visual.size(),
                         UBIDI_DO_MIRRORING, &error);
    EXPECT_TRUE(U_SUCCESS(error));
    return UTFEncoding::toWString(UTFEncoding::toString(visual));
}

std::wstring trim(const std::wstring& text) {
    const std::size_t first = text.find_first_not_of(L' ');
    return first == text.npos ? L"" : text.substr(first, text.find_last_not_of(L' ') + 1 - first);
}

class TextOrder : public testing::Test {
protected:
    TextOrder() {
        registerTextServices();
        atlas = makeGlyphAtlas();
        for (const wchar_t character : alphabet) {
            GlyphParagraph runs;
            atlas->addText(UTFEncoding::toString(std::wstring{character}), typeface, 0, runs, 20);
            atlas->validate();
            glyphs[character] = atlas->getGlyph(runs.at(0).keys.at(0));
        }
    }

    wchar_t identify(const PlacedQuad& quad) const {
        for (const auto& [character, glyph] : glyphs) {
            if (glyph->texLeft == quad.textureCoords.left && glyph->texTop == quad.textureCoords.top &&
                atlas->getChunkTexture(glyph->chunkId).get() == quad.texture)
                return character;
        }
        ADD_FAILURE() << "a glyph outside the alphabet";
        return L' ';
    }

    // The lines from left to right, with spaces for the gaps between the glyphs.
    std::vector<std::wstring> show(const std::wstring& text, float width) {
        TextLabel label(*atlas, {width, 1000});
        label.setText({UTFEncoding::toString(text)}, typeface, 20);
        label.buildGeometry();
        std::map<int, std::map<int, wchar_t>> byBaselineAndPen;
        for (const PlacedQuad& quad : readQuads(label.geometries, label.textures, {width, 1000})) {
            const wchar_t character = identify(quad);
            const GlyphMetrics& metrics = glyphs[character]->metrics;
            byBaselineAndPen[quad.pixels[1] - metrics.top][quad.pixels[0] - metrics.left] = character;
        }
        std::vector<std::wstring> lines;
        for (const auto& [baseline, byPen] : byBaselineAndPen) {
            std::wstring& line = lines.emplace_back();
            int end = byPen.begin()->first;
            for (const auto& [pen, character] : byPen) {
                line += std::wstring((pen - end) / glyphs[L' ']->metrics.advance, L' ') + character;
                end = pen + glyphs[character]->metrics.advance;
            }
        }
        return lines;
    }

    const std::wstring alphabet = L"\u05D0\u05D1\u05D2\u05D3\u05D4abc12()[]  \U0001F680";
    const System::SmartPtr<Typeface> typeface = makeTypeface();
    std::unique_ptr<GlyphAtlasCache> atlas;
    std::map<wchar_t, const GlyphAtlasCache::Glyph*> glyphs;
};

} // namespace

TEST_F(TextOrder, randomLinesEqualTheReorderingOfIcu) {
    std::mt19937 random(7);
    for (int count = 0; count < 3000; ++count) {
        std::wstring text(1 + random() % 16, L' ');
        for (wchar_t& character : text)
            character = alphabet[random() % alphabet.size()];
        const std::vector<std::wstring> lines = show(text, 1000);
        ASSERT_EQ(lines.empty() ? L"" : lines[0], trim(reorderByIcu(text))) << UTFEncoding::toString(text);
    }
}

TEST_F(TextOrder, wrappedRightToLeftTextIsReadFromLineToLine) {
    const std::wstring first = L"\u05D0\u05D1\u05D2 \u05D3\u05D4\u05D0";
    const std::wstring second = L"\u05D1\u05D1\u05D2 12 \u05D3";
    const std::wstring third = L"\u05D4\u05D4\u05D0 abc";
    EXPECT_EQ(show(first + L" " + second + L" " + third, 95),
              (std::vector{reorderByIcu(first), reorderByIcu(second), reorderByIcu(third)}));
}

TEST_F(TextOrder, oneRightToLeftLineTurnsTheTextAndMarksFollowTheirLetters) {
    const std::vector<std::string> lines{"a", "", "\u05D2\u05B8\u05D1 b"};
    std::vector<GlyphParagraph> paragraphs(3);
    for (std::size_t i = 0; i < lines.size(); ++i)
        atlas->addText(lines[i], typeface, 0, paragraphs[i], 20);
    orderForArranger(lines, paragraphs);
    atlas->validate();

    EXPECT_EQ(paragraphs[0].at(0), (GlyphRun{{}, {}, true}));
    EXPECT_TRUE(paragraphs[1].empty());
    std::wstring read;
    for (const GlyphRun& run : paragraphs[2]) {
        for (const uint64_t key : run.keys)
            read += wchar_t(atlas->getGlyph(key)->charValue);
    }
    EXPECT_EQ(UTFEncoding::toString(read), lines[2]);
    EXPECT_EQ(paragraphs[2].at(1).clusterValues, (std::vector<uint32_t>{0, 0, 2, 3}));
}

} // namespace Mirath::UIEngine
