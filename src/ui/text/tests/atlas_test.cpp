/*
 * Checks the glyph keys, the shadow filter and the atlas that counts, draws and places glyphs.
 * Adding returns keys at once and releasing lowers counts; validate then makes new glyphs known,
 * drops those without references and frees empty chunks, so most checks follow it. A known glyph
 * is told by the message of getGlyph, filtered pixels are compared with worked-out ones, and
 * random use at the end shows that no two glyphs share a texel.
 */
#include "scene_model/codes.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "scene_model/textures/texture_atlas.h"
#include "testing/engine/allocation_count.h"
#include "testing/engine/refusal.h"
#include "ui/text/atlas/glyph_key.h"
#include "ui/text/atlas/shadow_filter.h"
#include "ui/text/tests/fake_glyphs.h"

#include <malloc.h>
#include <random>

namespace Mirath::UIEngine {

namespace {

using System::refusalOf;
using Bytes = std::vector<uint8_t>;

const std::string unknownGlyph = "GlyphAtlasCacheDefault::getGlyph: unknown glyph hash";

class GlyphAtlas : public FakeGlyphsTest {
protected:
    bool isKnown(uint64_t key) const {
        return refusalOf([&] { (void)atlas->getGlyph(key); }) != unknownGlyph;
    }

    // Only for a glyph with pixels: a space has chunk 0 and no place in a texture.
    EngineModel::Texture2DProperty& getChunk(uint64_t key) const {
        return static_cast<EngineModel::Texture2DProperty&>(
            *atlas->getChunkTexture(atlas->getGlyph(key)->chunkId));
    }

    // What waits for the renderer in an alpha chunk.
    Bytes getLastPatch(uint64_t key) const {
        // The last patch belongs to the glyph that was placed last in this chunk, so ask right
        // after the validate that placed it.
        EngineModel::GraphicBuffer& bitmap =
            *static_cast<EngineModel::GraphicBufferTexture2DProperty&>(getChunk(key))
                 .getPatches()
                 .back()
                 .buffer;
        const auto* const pixels = static_cast<const uint8_t*>(bitmap.lock());
        return {pixels, pixels + bitmap.getSize()};
    }

    // Of the glyphs with pixels, each lies in a chunk of its format, and shares no texel with another.
    void expectSoundPlaces(const std::set<uint64_t>& keys) const {
        std::set<std::array<uint32_t, 3>> texels;
        for (const uint64_t key : keys) {
            const GlyphAtlasCache::Glyph& glyph = *atlas->getGlyph(key);
            ASSERT_EQ(glyph.hasPixels(), !glyph.isSpace());
            if (glyph.isSpace())
                continue;
            ASSERT_EQ(getChunk(key).getDataFormat(),
                      glyph.alphaOnly ? EngineModel::DataFormat::Luminance : EngineModel::DataFormat::RGBA);
            // rectId packs four 16-bit numbers: x from bit 48, y from 32, width from 16, height
            // from 0. The insertion fails when another glyph has the same texel of the same chunk.
            const auto field = [&](int shift) { return uint32_t(uint16_t(glyph.rectId >> shift)); };
            for (uint32_t i = 0; i < field(16) * field(0); ++i)
                ASSERT_TRUE(
                    texels.insert({glyph.chunkId, field(48) + i % field(16), field(32) + i / field(16)})
                        .second);
        }
    }
};

Bytes filterLine(uint16_t shadowCode, auto pass, Bytes line) {
    Bytes result(line.size());
    const auto length = int32_t(line.size());
    (ShadowFilter(shadowCode).*pass)({line.data(), 1, length}, {result.data(), 1, length});
    return result;
}

} // namespace

TEST(GlyphKey, hashesTypefaceAndSize) {
    // The font hash fills the upper 32 bits of a key and the glyph number, here 0x24, the lower.
    EXPECT_EQ(makeGlyphKey(getFontHash(0x10000, 16), 0x24), 0xD217416B00000024U);
    EXPECT_EQ(getFontHash(0xFFFFFFFF, 20), 0x573EF911U);
    EXPECT_EQ(getFontHash(0, 0), 0U);
}

TEST(ShadowFilter, dilatesAndBlursLines) {
    const auto dilate = [](const Bytes& line) {
        return filterLine(1 | 50 << 10, &ShadowFilter::dilate, line);
    };
    EXPECT_EQ(dilate({0, 0, 0, 255, 0, 0, 0, 0}), (Bytes{0, 0, 255, 255, 255, 0, 0, 0}));
    EXPECT_EQ(dilate({0, 0, 100, 200, 50, 0, 0, 0, 0}), (Bytes{0, 100, 200, 200, 200, 50, 0, 0, 0}));
    EXPECT_EQ(dilate({80, 70, 60, 50, 40, 30, 20, 10}), (Bytes{70, 80, 70, 60, 50, 40, 30, 20}));
    EXPECT_EQ(filterLine(1, &ShadowFilter::blur, {0, 0, 255, 0, 0}), (Bytes{0, 66, 122, 66, 0}));
    EXPECT_EQ(filterLine(2, &ShadowFilter::blur, {0, 0, 0, 255, 0, 0, 0}), (Bytes{0, 21, 61, 87, 61, 21, 0}));
    // Beyond the ends the border value repeats: 122 from the pixel itself and 66 from its copy
    // outside make 188.
    EXPECT_EQ(filterLine(1, &ShadowFilter::blur, {255, 0}), (Bytes{188, 66}));

    EXPECT_EQ(getShadowSpread(0x0805), 0);
    EXPECT_EQ(getShadowSpread(5 | 63 << 10), 5);
}

TEST_F(GlyphAtlas, filtersShadowsInBothDirections) {
    const auto getShadowOfDot = [&](char glyphId, uint16_t shadowCode) {
        const uint64_t key = atlas->addGlyph(glyphId, colored, shadowCode, 1);
        atlas->validate();
        return getLastPatch(makeShadowKey(key, shadowCode));
    };
    // One texel, a spread of 1 and a border of 1 on each side make 5 by 5. The second pass filters
    // the result of the first: 122 * 122 / 255 gives 58, 122 * 66 / 255 gives 31 and 66 * 66 / 255
    // gives 17.
    EXPECT_EQ(getShadowOfDot('a', 1),
              (Bytes{0, 0, 0, 0, 0, 0, 17, 31, 17, 0, 0, 31, 58, 31, 0, 0, 17, 31, 17, 0, 0, 0, 0, 0, 0}));
    // Dilated by 2 both ways, one texel becomes a solid square of 5 by 5.
    EXPECT_EQ(std::ranges::count(getShadowOfDot('a', 2 | 50 << 10), 255), 25);
}

TEST_F(GlyphAtlas, aGlyphThatNobodyDrawsIsClear) {
    mallopt(M_PERTURB, 0x55); // new memory is not zero by chance
    const uint64_t key = atlas->addGlyph(FakeRenderer::undrawn, plain, 0, 48);
    mallopt(M_PERTURB, 0);
    atlas->validate();
    EXPECT_EQ(getLastPatch(key), Bytes(50 * 50, 0));
}

TEST_F(GlyphAtlas, countsEachDistinctGlyphOfATextOnce) {
    const GlyphParagraph runs = add("aab CD", 10, 2);
    ASSERT_EQ(runs.size(), 2U);
    EXPECT_EQ(runs[0].clusterValues, (std::vector<uint32_t>{0, 1, 2, 3}));
    EXPECT_TRUE(runs[1].rightToLeft);
    const uint64_t a = runs[0].keys[0];
    const uint64_t b = runs[0].keys[2];
    // The key exists at once, but the glyph only after validate.
    EXPECT_FALSE(isKnown(a));
    // A second reference to a, which the text counts once although it occurs twice.
    EXPECT_EQ(atlas->addGlyph('a', plain, 0, 10), a);
    atlas->validate();
    // a, b, C and D are drawn once for themselves and once for their shadows; the space is not
    // drawn.
    EXPECT_EQ(FakeRenderer::drawnCount, 8);
    EXPECT_EQ(atlas->getGlyph(runs[0].keys[3])->chunkId, 0U);

    // Released and added again between two validations, glyphs keep their places.
    const uint64_t place = atlas->getGlyph(b)->rectId;
    atlas->releaseRuns(runs, 2);
    add("aab CD", 10, 2);
    atlas->validate();
    EXPECT_EQ(FakeRenderer::drawnCount, 8);
    EXPECT_EQ(atlas->getGlyph(b)->rectId, place);

    // Gives back by text what add took. b lingers until validate; a stays through its own
    // reference, but its shadow goes.
    atlas->releaseText("aab CD", plain, 2, 10);
    EXPECT_TRUE(isKnown(b));
    atlas->validate();
    EXPECT_TRUE(isKnown(a));
    EXPECT_FALSE(isKnown(b) || isKnown(makeShadowKey(a, 2)));
    atlas->releaseGlyph('a', plain, 0, 10);
    atlas->releaseGlyph(a, 0); // once too often
    atlas->validate();
    EXPECT_FALSE(isKnown(a) || atlas->getChunkTexture(1));
}

TEST_F(GlyphAtlas, validatingWithNothingToDoAllocatesNothing) {
    add("abc");
    atlas->validate();
    const std::size_t before = zel_testing::getAllocationCount();
    atlas->validate();
    EXPECT_EQ(zel_testing::getAllocationCount(), before);
}

TEST_F(GlyphAtlas, givesLargeGlyphsTheirOwnChunksAndBlanksThoseThatAreTooLarge) {
    // With the border of 1 on each side, 62 just fills a chunk of 64, while 63 needs 65 and gets
    // one of 128.
    const uint64_t fitting = atlas->addGlyph('a', plain, 0, 62);
    const uint64_t large = atlas->addGlyph('a', colored, 0, 63);
    const uint64_t tooLarge = atlas->addGlyph('a', plain, 0, 199);
    EXPECT_EQ(FakeRenderer::drawnCount, 2);
    EXPECT_EQ(refusalOf([&] { atlas->validate(); }),
              "GlyphAtlasCacheDefault: Can not create chunk. The size of glyph too large");
    // The refusal comes once. The glyph that caused it stays known, without pixels but with its
    // advance, so a text keeps its spacing.
    atlas->validate();

    EXPECT_EQ(getChunk(fitting).getWidth(0), 64U);
    EXPECT_EQ(atlas->getGlyph(fitting)->texLeft, 1.0F / 64);
    EXPECT_EQ(atlas->getGlyph(fitting)->texBottom, 63.0F / 64);
    EXPECT_EQ(getChunk(large).getHeight(0), 128U);
    EXPECT_EQ(atlas->getGlyph(tooLarge)->metrics, GlyphMetrics{.advance = 204});
    EXPECT_FALSE(atlas->getGlyph(tooLarge)->hasPixels());
}

// Later glyphs would share its chunk, and vanish with it.
TEST_F(GlyphAtlas, aGlyphWhoseChunkNoRendererWouldTakeIsTooLarge) {
    atlas = zel_testing::makeGlyphAtlas(64, 16384);
    // The border brings it to 8193, for which a side of 8192 no longer suffices.
    atlas->addGlyph(FakeRenderer::undrawn, plain, 0, 8191);
    EXPECT_TRUE(refusalOf([&] { atlas->validate(); }).ends_with("too large"));
    const uint64_t small = atlas->addGlyph('a', plain, 0, 10);
    atlas->validate();
    EXPECT_EQ(getChunk(small).getWidth(0), 64U);
}

TEST_F(GlyphAtlas, staysUsableAfterFailures) {
    const uint64_t a = makeGlyphKey(getFontHash(plain->getId(), 10), 'a');
    add("a");
    // The failed add must give back the reference that it took for a, or the single release below
    // would not remove the glyph.
    EXPECT_THROW(add("a!"), std::bad_alloc);
    atlas->releaseGlyph(a, 0);
    atlas->validate();
    EXPECT_FALSE(isKnown(a));

    EngineModel::EngineModelManager::destroy();
    add("a");
    EXPECT_EQ(refusalOf([&] { atlas->validate(); }),
              "TextureAtlas, the thread has no RectanglePackerFactory.");
    EXPECT_EQ(atlas->getGlyph(a)->metrics, GlyphMetrics{.advance = 15});

    VIEngineManager::setFactory(SmartPtr<GlyphRendererFactory>());
    EXPECT_EQ(refusalOf([] { zel_testing::makeGlyphAtlas(); }),
              "GlyphAtlasCacheDefault: the thread has no GlyphRendererFactory");
}

TEST_F(GlyphAtlas, aHugeChunkWithOneSmallGlyphIsNotEmpty) {
    EngineModel::TextureAtlas chunk(16384, 16384);
    // Nine of 268435456 texels are a share so small that rounding could pass it for none.
    EXPECT_NE(chunk.addRect(3, 3), 0U);
    EXPECT_FALSE(chunk.isEmpty());
}

TEST_F(GlyphAtlas, randomUseNeverOverlapsGlyphsAndLeavesNoChunk) {
    struct Text {
        GlyphParagraph runs;
        uint16_t shadowCode;
    };
    std::vector<Text> texts;
    std::mt19937 random(1);
    for (int step = 0; step < 4000; ++step) {
        // The fuller the list, the more often a text is released. An empty list always gets a
        // text, so the remainder below is never taken by zero, and at 12 texts none is added.
        if (random() % 12 >= texts.size()) {
            const std::string letters{"abcD "[random() % 5], "abcD "[random() % 5], "efg"[random() % 3]};
            Text& text = texts.emplace_back(Text{{}, uint16_t(random() % 2)});
            atlas->addText(letters, random() % 3 ? plain : colored, text.shadowCode, text.runs,
                           float(1 + random() % 14));
        } else {
            const auto text = texts.begin() + random() % texts.size();
            atlas->releaseRuns(text->runs, text->shadowCode);
            texts.erase(text);
        }
        if (random() % 10 != 0)
            continue;
        atlas->validate();
        // A set, since a glyph shared by two texts would otherwise seem to overlap itself.
        std::set<uint64_t> keys;
        for (const Text& text : texts) {
            for (const GlyphRun& run : text.runs) {
                for (const uint64_t key : run.keys)
                    keys.insert({key, makeShadowKey(key, text.shadowCode)});
            }
        }
        // A failed ASSERT leaves only the helper; this ends the test too.
        ASSERT_NO_FATAL_FAILURE(expectSoundPlaces(keys));
    }
    for (const Text& text : texts)
        atlas->releaseRuns(text.runs, text.shadowCode);
    atlas->validate();
    for (uint32_t id = 0; id < 4000; ++id)
        ASSERT_FALSE(atlas->getChunkTexture(id)) << id;
}

} // namespace Mirath::UIEngine
