/*
 * Checks the keys by which glyphs are told apart and the steps into which a morph is divided. The
 * font names must map to stable ids, the keys must have a strict order, and a step must turn any
 * progress, even one that is no number, into a valid index.
 */
#include "ui/geometry/glyphs/glyph_key.h"

#include "ui/geometry/glyphs/morph_step.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace Mirath::UIEngine {
namespace {

TEST(FontNameRegistry, KnowsNamesByTheirAsciiLowerCase) {
    const int32_t id = GlyphKey('a', 1, "Some FONT \xC4").fontId();
    EXPECT_EQ(FontNameRegistry::getFontId("some font \xC4"), id);
    // The two bytes would be one letter in two cases in Latin-1, yet they get separate ids,
    // because only ASCII letters are folded.
    EXPECT_EQ(FontNameRegistry::getFontId("some font \xE4"), id + 1);
    std::string name;
    EXPECT_TRUE(FontNameRegistry::getFontName(id, name));
    for (const int32_t unknown : {-1, 0, id + 2})
        EXPECT_FALSE(FontNameRegistry::getFontName(unknown, name));
    // The failed lookups must leave `name` untouched.
    EXPECT_EQ(name, "some font \xC4");
}

TEST(GlyphKey, OrdersByCodeThenFontThenStyle) {
    const GlyphKey keys[] = {{}, {'a', 5, -1}, {'a', 5, 1}, {'a', 1, 2}, {'a', 5, 2}, {0x80000000, 1, 1}};
    // Finding no neighbours with `>=` proves a strictly rising order. The font, the third value,
    // weighs more than the second, it compares as signed, and the code 0x80000000 compares as
    // unsigned.
    EXPECT_EQ(std::ranges::adjacent_find(keys, std::greater_equal()), std::end(keys));
    const GlyphPairKey pairs[] = {
        {keys[0], keys[2], 3}, GlyphPairKey(keys[1]), {keys[1], keys[2], 1}, {keys[1], keys[2], 2}};
    EXPECT_EQ(std::ranges::adjacent_find(pairs, std::greater_equal()), std::end(pairs));
}

TEST(MorphStep, RoundsProgressDownToItsGrid) {
    // The expected indices fit progress times count, rounded down and held below count: 0.9 * 3 =
    // 2.7 gives 2, and 0.6 * 33 = 19.8 gives 19. Counts of 2 and 1000 become 3 and 257.
    const struct {
        uint64_t asked;
        float progress;
        uint64_t index, count;
    } cases[] = {{2, 0.9F, 2, 3},    {1000, 0.5F, 128, 257}, {33, 1, 32, 33},       {33, 0.6F, 19, 33},
                 {25, -0.5F, 0, 25}, {25, NAN, 0, 25},       {25, INFINITY, 24, 25}};
    for (const auto& [asked, progress, index, count] : cases) {
        const MorphStep step(asked, progress);
        EXPECT_EQ(std::pair(step.getIndex(), step.getCount()), std::pair(index, count));
        EXPECT_EQ(step.getProgress(), float(index) / float(count - 1));
        EXPECT_TRUE(step.equalsProgress(progress));
    }
}

TEST(MorphStep, ComparesAsAFractionAndStopsAtItsEnds) {
    // Index over count is what compares: 1/3 equals 2/6, and 4/257 is just less than 1/64.
    EXPECT_EQ(MorphStep(3, 0.34F), MorphStep(6, 0.34F));
    EXPECT_EQ(MorphStep(257, 0.016F).compare(MorphStep(64, 0.016F)), -1);

    MorphStep step(5, 0);
    EXPECT_FALSE(step.previous());
    step.mirror();
    EXPECT_TRUE(step.isLast());
    EXPECT_FALSE(step.next());
    // The order matters: 4 goes back to 3, which is an inner step, and then on to 4 again.
    EXPECT_TRUE(step.previous() && step.isInner() && step.next());
    step.setCount(3);
    step.mirror();
    // Index 2 after mirroring means that `setCount` went back to index 0.
    EXPECT_EQ(step.getIndex(), 2U);
}

} // namespace
} // namespace Mirath::UIEngine
