/*
 * Checks which part of a surface is redrawn when buffers may be several frames old. A change goes
 * into updateDirtyRegion, which leaves the area to draw in scissorRect; one test replays this on a
 * pixel model with random changes, the others compare exact rectangles. Changes count rows from
 * the top and scissor rectangles from the bottom, so expected values are flipped.
 */
#include "testing/engine/plain_render.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <random>

using namespace Mirath::GraphicsEngine;

namespace Mirath::GraphicsEngine {

// Lives in the namespace of ScissorRect, because the test macros find it by argument-dependent
// lookup. The same holds for PrintTo.
static bool operator==(const ScissorRect& a, const ScissorRect& b) {
    return a.x == b.x && a.y == b.y && a.width == b.width && a.height == b.height;
}

static void PrintTo(const ScissorRect& rect, std::ostream* out) {
    *out << "x " << rect.x << ", y " << rect.y << ", " << rect.width << " x " << rect.height;
}

} // namespace Mirath::GraphicsEngine

namespace {

// Takes x first, while the struct declares y first and designated initializers have to keep that
// order.
ScissorRect scissor(int x, int y, int width, int height) {
    return {.y = y, .x = x, .width = width, .height = height};
}

// Three frames of history and tiles of 32 pixels: age 3 is still accepted, age 4 is refused.
void prepare(Render& render, int width, int height) {
    render.surfaceWidth = width;
    render.surfaceHeight = height;
    render.initDamageHistory(3, 32);
}

// What a surface shows: for each pixel the frame that changed it last.
class Surface {
public:
    // Pixels start at 0, which no frame uses, as frames count from 1.
    Surface(int width, int height)
        : width(width), height(height), pixels(static_cast<std::size_t>(width * height)) {}

    bool operator==(const Surface&) const = default;

    // The right and lower edges are exclusive, so a rectangle without width or height changes
    // nothing.
    void fill(const DirtyRect& rect, int value) {
        for (int y = int(rect.y0); y < int(rect.y1); ++y)
            for (int x = int(rect.x0); x < int(rect.x1); ++x)
                at(x, y) = value;
    }

    // Copies the area from the current frame, turning rows from the bottom into rows from the top:
    // with height 110, y 78 and height 32 it covers rows 0 to 31.
    void redraw(const Surface& current, const ScissorRect& area) {
        for (int y = height - area.y - area.height; y < height - area.y; ++y)
            for (int x = area.x; x < area.x + area.width; ++x)
                at(x, y) = current.at(x, y);
    }

private:
    int& at(int x, int y) { return pixels.at(static_cast<std::size_t>(y * width + x)); }
    int at(int x, int y) const { return pixels.at(static_cast<std::size_t>(y * width + x)); }

    int width;
    int height;
    std::vector<int> pixels;
};

class MissedFrames : public testing::TestWithParam<bool> {};

} // namespace

// Buffers that missed up to two frames show the current one again, whether the platform tells their age or
// not.
TEST_P(MissedFrames, areDrawnAgain) {
    // Neither side is a multiple of 32, so the tiles at two borders are cut off.
    constexpr int width = 150, height = 110;
    const bool ageKnown = GetParam();
    // A fixed seed repeats the same 500 frames in each run.
    std::mt19937 random(7);
    const auto below = [&random](int end) { return int(random() % unsigned(end)); };

    PlainRender render;
    prepare(render, width, height);
    int bufferAge = 0;
    if (ageKnown)
        render.setBufferAgeCallback([&bufferAge](int& age) {
            age = bufferAge;
            return true;
        });

    Surface current(width, height);
    std::vector<Surface> frames;
    for (int frame = 1; frame <= 500; ++frame) {
        DirtyRect changed;
        // About one frame in four changes nothing. In the others the + 1 lets the rectangle reach
        // the far border, and it may also be empty.
        if (below(4) != 0) {
            changed = {float(below(width)), float(below(height)), 0, 0};
            changed.x1 = changed.x0 + float(below(width - int(changed.x0) + 1));
            changed.y1 = changed.y0 + float(below(height - int(changed.y0) + 1));
        }
        current.fill(changed, frame);

        // No buffer can be older than the frames drawn so far: frame 1 gets age 0. Age 3 picks the
        // third last picture, which missed two frames.
        bufferAge = std::min(below(4), frame - 1);
        Surface buffer =
            bufferAge == 0 ? Surface(width, height) : frames[frames.size() - std::size_t(bufferAge)];
        // A known age of 0 promises nothing, so -1 everywhere forces a full redraw. When the age
        // is not told, the buffer holds the last frame instead, if there is one.
        if (bufferAge == 0 && ageKnown)
            buffer.fill({0, 0, width, height}, -1); // undefined
        else if (bufferAge == 0 && !frames.empty())
            buffer = frames.back();
        render.updateDirtyRegion(false, changed);
        buffer.redraw(current, render.scissorRect);
        ASSERT_EQ(buffer, current) << "frame " << frame << ", age " << bufferAge;
        frames.push_back(current);
    }
}

INSTANTIATE_TEST_SUITE_P(DamageHistory, MissedFrames, testing::Values(true, false));

TEST(DamageHistory, redrawsWholeTilesInsideTheSurface) {
    constexpr float infinite = std::numeric_limits<float>::infinity();
    // Tiles are counted from the bottom. The first row spans x 0 to 224 and starts at 1920 - 224 =
    // 1696. In the second, the right edge 1088 is cut to 1080, leaving 88. In the third, the
    // additional tiles lie to the right and above.
    constexpr struct {
        DirtyRect rect;
        ScissorRect expected;
    } cases[] = {
        {{10, 10, 200, 200}, {.y = 1696, .x = 0, .width = 224, .height = 224}},
        {{1000, 0, 1080, 32}, {.y = 1888, .x = 992, .width = 88, .height = 32}},
        {{32, 32, 64, 64},
         {.y = 1856, .x = 32, .width = 64, .height = 64}}, // one tile more, also at a border
        {{-500, -500, -400, -400}, {.y = 1920, .x = 0, .width = 0, .height = 0}},
        {{-infinite, -infinite, infinite, infinite}, {.y = 0, .x = 0, .width = 1080, .height = 1920}},
    };
    DamageHistory history;
    history.init(3, 32);
    for (const auto& [rect, expected] : cases)
        EXPECT_EQ(history.alignRect(1080, 1920, rect), expected) << rect.x0 << ", " << rect.y0;
}

TEST(DamageHistory, startsWithTheWholeSurfaceAndAfterEachReset) {
    PlainRender render;
    prepare(render, 1080, 1920);
    render.updateDirtyRegion(false, {10, 10, 20, 20});
    EXPECT_EQ(render.scissorRect, scissor(0, 0, 1080, 1920));
    // After three small frames the full one is out of reach of the history, so a single tile
    // remains, at 1920 - 32 = 1888.
    for (int frame = 0; frame < 3; ++frame)
        render.updateDirtyRegion(false, {10, 10, 20, 20});
    EXPECT_EQ(render.scissorRect, scissor(0, 1888, 32, 32));

    // Nothing changed: a point at the last change.
    render.updateDirtyRegion(false, {});
    EXPECT_EQ(render.dirtyRect.x1, 10);
    EXPECT_EQ(render.scissorRect, scissor(0, 1888, 32, 32));

    // Clearing the flag discards the record, so the next small change redraws everything.
    render.historyValid = false;
    render.updateDirtyRegion(false, {10, 10, 20, 20});
    EXPECT_EQ(render.scissorRect, scissor(0, 0, 1080, 1920));
}

TEST(DamageHistory, refusesBufferAgesThatItDoesNotReachBackTo) {
    PlainRender render;
    prepare(render, 100, 100);
    render.setBufferAgeCallback([](int& age) {
        age = 4;
        return true;
    });
    // The first frame redraws everything whatever the age, so the refusal comes with the second.
    render.updateDirtyRegion(false, {});
    EXPECT_EQ(Mirath::System::refusalOf([&] {
                  render.updateDirtyRegion(false, {1, 1, 2, 2});
              }),
              "Buffer age is not in allowed boundaries!, Buffer age value = 4");
    // The exception leaves the flag set; the caller has to clear it before the next frame can be
    // drawn in full.
    EXPECT_TRUE(render.historyValid);
    render.historyValid = false; // what the renderer does then
    render.updateDirtyRegion(false, {1, 1, 2, 2});
    EXPECT_EQ(render.scissorRect, scissor(0, 0, 100, 100));
}
