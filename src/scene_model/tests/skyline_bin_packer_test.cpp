/*
 * Tests a packer that places rectangles in a bin of fixed size, first along a skyline and then in
 * gaps and freed areas. insert() returns the place or an empty Rect on refusal, and remove() takes
 * a placed rectangle back for reuse. Small cases pin down exact places, while a long random run
 * compares the packer with a pixel map and condenses its choices into one number.
 */
#include "scene_model/textures/skyline_bin_packer.h"

#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <vector>

namespace Mirath::EngineModel {

// Googletest finds this by argument-dependent lookup, so it has to stay in the namespace of
// RectanglePacker, outside the unnamed one.
void PrintTo(const RectanglePacker::Rect& rect, std::ostream* out) {
    *out << rect.width << " x " << rect.height << " at " << rect.x << ", " << rect.y;
}

namespace {

using Rect = RectanglePacker::Rect;

TEST(SkylineBinPacker, PutsRectanglesWhereTheSkylineIsLowest) {
    SkylineBinPacker packer(64, 64);
    const Rect tall = packer.insert({10, 20});
    EXPECT_EQ(tall, (Rect{0, 0, 10, 20}));
    EXPECT_EQ(packer.insert({20, 10}), (Rect{10, 0, 20, 10}));
    EXPECT_EQ(packer.insert({30, 10}), (Rect{30, 0, 30, 10}));
    // The full width can only rest on the highest column, 20. This shuts in two gaps: 50 x 10 at
    // 10, 10 and 4 x 20 at 60, 0, which the next two rectangles use.
    EXPECT_EQ(packer.insert({64, 30}), (Rect{0, 20, 64, 30}));
    // Below the last one, where the best fitting gap is tried first.
    EXPECT_EQ(packer.insert({4, 9}), (Rect{60, 0, 4, 9}));
    EXPECT_EQ(packer.insert({50, 10}), (Rect{10, 10, 50, 10}));
    const uint32_t used = packer.getUsedArea();
    EXPECT_EQ(packer.insert({65, 1}), Rect());
    EXPECT_EQ(packer.getUsedArea(), used);

    packer.remove(tall);
    // The freed place fits exactly, so the same coordinates come back.
    EXPECT_EQ(packer.insert({10, 20}), tall);
    packer.clear();
    EXPECT_EQ(packer.getUsedArea(), 0U);
    EXPECT_EQ(packer.insert({64, 64}), (Rect{0, 0, 64, 64}));
    EXPECT_EQ(packer.getOccupancy(), 1.0F);
}

TEST(SkylineBinPacker, JoinsFreedNeighbours) {
    SkylineBinPacker packer(64, 64);
    std::vector<Rect> quarters;
    for (int i = 0; i < 4; ++i)
        quarters.push_back(packer.insert({32, 32}));
    EXPECT_EQ(quarters,
              (std::vector<Rect>{{0, 0, 32, 32}, {32, 0, 32, 32}, {0, 32, 32, 32}, {32, 32, 32, 32}}));
    EXPECT_EQ(packer.insert({1, 1}), Rect());
    packer.remove(quarters[2]);
    packer.remove(quarters[0]);
    // The two left quarters were freed lower one first. A rectangle of 32 x 64 fits only if they
    // were joined, whatever the order.
    EXPECT_EQ(packer.insert({32, 64}), (Rect{0, 0, 32, 64}));
    packer.remove(quarters[3]);
    // What is removed need not match the original quarters; the joined rectangle goes back as a
    // whole, leaving quarter 1 with 1024 pixels.
    packer.remove({0, 0, 32, 64});
    EXPECT_EQ(packer.getUsedArea(), 32U * 32U);
}

TEST(SkylineBinPacker, LeavesTheLargerRestOfAFreedRectangleWhole) {
    // From a freed 64 x 64, 10 x 20 leaves the 44 rows below it at full width, and 20 x 10 leaves
    // the 44 columns beside it at full height. The second insertion fits only if that strip was
    // not divided.
    const std::pair<RectanglePacker::Size, Rect> cases[] = {{{10, 20}, {0, 20, 64, 44}},
                                                            {{20, 10}, {20, 0, 44, 64}}};
    for (const auto& [size, rest] : cases) {
        SkylineBinPacker packer(64, 64);
        packer.remove(packer.insert({64, 64}));
        EXPECT_EQ(packer.insert(size), (Rect{0, 0, size.width, size.height}));
        EXPECT_EQ(packer.insert({rest.width, rest.height}), rest);
    }
}

TEST(SkylineBinPacker, RefusesWhatItCannotMeasure) {
    // Sides are 16-bit signed numbers, so 32767 is the largest bin side and 32768 is refused by
    // the constructor.
    EXPECT_EQ(System::refusalOf([] { SkylineBinPacker(32768, 1); }),
              "SkylineBinPacker, the bin is too large");
    SkylineBinPacker packer(32767, 32767);
    // The cast turns 40000 into -25536. A negative height must be refused without harming the
    // packer, as the next insertion shows.
    EXPECT_EQ(packer.insert({10, int16_t(40000)}), Rect());
    EXPECT_EQ(packer.insert({10, 10}), (Rect{0, 0, 10, 10}));
    // A bin without area reports 0 instead of dividing by zero.
    EXPECT_EQ(SkylineBinPacker(0, 10).getOccupancy(), 0.0F);
}

// Knows for every pixel of the bin whether a rectangle lies there.
class Pixels {
public:
    explicit Pixels(int side) : side(side), taken(size_t(side) * size_t(side)) {}

    // False when a pixel lies outside or was so before.
    bool mark(const Rect& rect, bool take) {
        // The bounds come first because the iterators below would otherwise leave the vector.
        if (rect.x < 0 || rect.y < 0 || rect.x + rect.width > side || rect.y + rect.height > side)
            return false;
        for (int y = rect.y; y < rect.y + rect.height; ++y) {
            const auto row = taken.begin() + y * side;
            // Looks for a pixel already in the wanted state. Taking therefore fails on an overlap
            // and freeing fails on a pixel that was free; rows handled before the failure stay
            // changed.
            if (std::find(row + rect.x, row + rect.x + rect.width, take) != row + rect.x + rect.width)
                return false;
            std::fill_n(row + rect.x, rect.width, take);
        }
        return true;
    }

private:
    const int side;
    std::vector<bool> taken;
};

TEST(SkylineBinPacker, NeverLetsRectanglesOverlap) {
    constexpr int sideLength = 128;
    // The seed is fixed and the numbers are reduced by a plain remainder, since the standard
    // distributions may differ between libraries and would change the fingerprint.
    std::mt19937 random(7);
    const auto below = [&](int limit) { return int(random() % unsigned(limit)); };
    uint32_t fingerprint = 0;
    // With 130, some sides exceed the bin's 128, so refusals also come from sizes that could never
    // fit.
    for (const int largest : {12, 40, 130}) {
        SCOPED_TRACE(largest);
        SkylineBinPacker packer(sideLength, sideLength);
        Pixels pixels(sideLength);
        std::vector<Rect> placed;
        uint32_t area = 0;
        int refused = 0;
        float fullest = 0;
        for (int step = 0; step < 10000; ++step) {
            // Fills the bin for a while, then empties it for a while.
            if (!placed.empty() && below(100) < (step / 1000 % 2 ? 60 : 30)) {
                // The order of the placed rectangles has no meaning, so swapping with the last one
                // makes removal cheap.
                std::swap(placed[size_t(below(int(placed.size())))], placed.back());
                ASSERT_TRUE(pixels.mark(placed.back(), false));
                packer.remove(placed.back());
                area -= uint32_t(placed.back().width * placed.back().height);
                placed.pop_back();
            } else {
                // Braces evaluate from left to right, which fixes the order of the two random
                // draws. The width may be 0, the height is at least 1.
                const RectanglePacker::Size size{int16_t(below(largest)), int16_t(1 + below(largest))};
                const Rect rect = packer.insert(size);
                fingerprint = fingerprint * 31 + uint32_t(rect.y * sideLength + rect.x);
                // As no request has height 0, a zero height can only mean refusal; a zero width
                // alone is an accepted, empty rectangle.
                if (rect.height == 0) {
                    ++refused;
                    continue;
                }
                ASSERT_EQ(rect.width, size.width);
                ASSERT_EQ(rect.height, size.height);
                if (rect.width == 0)
                    continue;
                ASSERT_TRUE(pixels.mark(rect, true)) << "step " << step;
                placed.push_back(rect);
                area += uint32_t(rect.width * rect.height);
            }
            ASSERT_EQ(packer.getUsedArea(), area);
            fullest = std::max(fullest, packer.getOccupancy());
        }
        EXPECT_GT(refused, 0);
        EXPECT_GT(fullest, 0.6F);
    }
    // Depends on each place chosen in all three runs and on their order, refusals included. A
    // different but valid packing changes it too.
    EXPECT_EQ(fingerprint, 1497294087U)
        << "not the places that a merge of all pairs of free rectangles leads to";
}

} // namespace
} // namespace Mirath::EngineModel
