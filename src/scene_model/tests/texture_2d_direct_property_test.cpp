/*
 * Tests a texture whose pixels live in a GraphicBuffer and are changed by patches, each naming a
 * source buffer, a target point and a source rectangle. A patch is checked before anything
 * changes, then copied into the pixels. After cloning, the copy owns the pixel buffer while the
 * original takes further patches, which reach the owner by assign(). The fixture's 7 x 5 texture
 * starts black and is compared as hexadecimal text.
 */
#include "scene_model/textures/texture_2d_direct_property.h"

#include "platform/graphic_buffer/faults.h"
#include "scene_model/tests/fakes.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

namespace Mirath::EngineModel {
namespace {

using Image::ColorConfig;
using System::refusalOf;
using Patch = Texture2DProperty::Patch;

// Unequal sides let a mix-up of columns and rows show in the results.
constexpr uint32_t pictureWidth = 7;
constexpr uint32_t pictureHeight = 5;

// Each pixel tells its column and row.
SmartPtr<GraphicBuffer> makeSource(uint32_t width = pictureWidth, uint32_t height = pictureHeight,
                                   uint32_t space = ColorConfig::RGBA, uint32_t format = ColorConfig::Byte) {
    const SmartPtr<GraphicBuffer> source(new GraphicBufferRawMemory(width, height, space, format));
    auto* const bytes = static_cast<uint8_t*>(source->lock());
    // All four bytes of a pixel hold its column plus 16 times its row: pixel 17 lies in column 3
    // of row 2 and becomes 0x23. This assumes four bytes per pixel and rows without padding.
    for (uint64_t i = 0; i < source->getSize(); ++i)
        bytes[i] = uint8_t(i / 4 % width + 16 * (i / 4 / width));
    return source;
}

class DirectTexture : public testing::Test {
protected:
    // The first byte of each pixel, a row to a line.
    static std::string pixelsOf(Texture2DProperty& texture) {
        const Texture2DProperty::Pixels pixels = texture.lock(0);
        std::string text;
        for (uint32_t y = 0; y < pictureHeight; ++y) {
            for (uint32_t x = 0; x < pictureWidth; ++x) {
                // Room for two digits, the space and the terminating zero.
                char number[4];
                // Rows are found through rowSize, since a row in memory may be longer than its
                // visible pixels.
                std::snprintf(number, sizeof(number), "%02x ",
                              static_cast<uint8_t*>(pixels.data)[y * pixels.rowSize + 4 * x]);
                text += number;
            }
            // Turns the space after the last pixel into the line break.
            text.back() = '\n';
        }
        texture.unlock(0);
        return text;
    }

    // The faults live outside the fixture, so a test that stops early must not leave a failing
    // lock to the next one.
    ~DirectTexture() override { platform::graphicBufferFaults() = {}; }

    Texture2DDirectProperty texture{
        pictureWidth, pictureHeight, ColorConfig::RGBA, ColorConfig::Byte, 1, 1, 2, 2, 2};
};

TEST_F(DirectTexture, CopiesAPatchBesideItsNeighbours) {
    CachedPropertyWatch watch(texture);
    // The right and bottom edges are exclusive: columns 1 to 3 and rows 2 to 3 of the source land
    // at column 3, row 1.
    texture.addPatch({makeSource(), 3, 1, 1, 2, 4, 4});
    EXPECT_EQ(watch.take(), 1);
    EXPECT_EQ(pixelsOf(texture), "00 00 00 00 00 00 00\n"
                                 "00 00 00 21 22 23 00\n"
                                 "00 00 00 31 32 33 00\n"
                                 "00 00 00 00 00 00 00\n"
                                 "00 00 00 00 00 00 00\n");

    // Whole rows between two buffers of the same kind go as one block.
    const Texture2DDirectProperty other(makeSource(), 1, 1, 2, 2, 2);
    // Takes rows 1 and 2 at their full width of 7 and puts them at row 3; the pixels of the first
    // patch must remain.
    const Patch rows{other.getGraphicBuffer(), 0, 3, 0, 1, pictureWidth, 3};
    EXPECT_TRUE(texture.canBlockCopy(rows));
    texture.addPatch(rows);
    EXPECT_EQ(pixelsOf(texture), "00 00 00 00 00 00 00\n"
                                 "00 00 00 21 22 23 00\n"
                                 "00 00 00 31 32 33 00\n"
                                 "10 11 12 13 14 15 16\n"
                                 "20 21 22 23 24 25 26\n");
}

TEST_F(DirectTexture, RefusesPatchesThatDoNotFit) {
    constexpr int32_t largestInt = std::numeric_limits<int32_t>::max();
    const SmartPtr<GraphicBuffer> source = makeSource();
    const SmartPtr<GraphicBuffer> compressed(new GraphicBufferRawMemory(
        8, pictureWidth, pictureHeight, ColorConfig::RGBA, ColorConfig::Byte, 0x8D64));
    constexpr auto outsideWidth = "source rect is out of bounds of GraphicBuffer (width)";
    constexpr auto outsideHeight = "source rect is out of bounds of GraphicBuffer (height)";
    // The cases sit just past the limits: a right edge of 8 against 7 columns, or 5 + 3 = 8 and 3
    // + 3 = 6 against the 7 x 5 texture. Those with the largest integer would overflow if the
    // check simply subtracted or added in 32 bits.
    const struct {
        Patch patch;
        const char* problem;
    } CASES[] = {
        {{}, "GraphicBuffer not set"},
        {{compressed, 0, 0, 0, 0, 1, 1}, "GraphicBuffer is compressed"},
        {{makeSource(4, 4, ColorConfig::RGB, ColorConfig::RGB565), 0, 0, 0, 0, 1, 1},
         "GraphicBuffer format (RGB565) is incompatible with the format of a texture (Byte)"},
        {{makeSource(4, 4, ColorConfig::RGB), 0, 0, 0, 0, 1, 1},
         "GraphicBuffer color space is incompatible with the color space of a texture"},
        {{source, 0, 0, 4, 0, 8, 1}, outsideWidth},
        {{source, 0, 0, -1, 0, 2, 1}, outsideWidth},
        {{source, 0, 0, largestInt, 0, -largestInt, 1}, outsideWidth},
        {{source, 0, 0, 0, 5, 1, 6}, outsideHeight},
        {{source, 0, 0, 0, -1, 1, 2}, outsideHeight},
        {{source, -1, 0, 0, 0, 1, 1}, "origin point x is less then 0"},
        {{source, 0, -1, 0, 0, 1, 1}, "origin point y is less then 0"},
        {{source, 5, 0, 0, 0, 3, 1}, "source rect does not fit into a texture buffer (width)"},
        {{source, largestInt, 0, 0, 0, 3, 1}, "source rect does not fit into a texture buffer (width)"},
        {{source, 0, 3, 0, 0, 1, 3}, "source rect does not fit into a texture buffer (height)"},
    };
    CachedPropertyWatch watch(texture);
    const std::string before = pixelsOf(texture);
    for (const auto& [patch, problem] : CASES)
        EXPECT_EQ(refusalOf([&] { texture.addPatch(patch); }), std::string("Patch check error: ") + problem);
    // Refusal comes before any effect: no listener was told and no pixel differs.
    EXPECT_EQ(watch.take(), 0);
    EXPECT_EQ(pixelsOf(texture), before);
    // Both the source rectangle and its place end exactly at 7 and 5, the last values allowed.
    texture.addPatch({source, 4, 3, 4, 3, 7, 5}); // up to the corner
    EXPECT_EQ(refusalOf([&] { Texture2DDirectProperty(compressed, 1, 1, 2, 2, 2); }),
              "Patch check error: GraphicBuffer is compressed");
}

TEST_F(DirectTexture, ForgetsAPatchThatFailed) {
    platform::graphicBufferFaults().lockFails = true;
    EXPECT_EQ(refusalOf([&] {
                  texture.addPatch({makeSource(), 0, 0, 0, 0, pictureWidth, pictureHeight});
              }),
              "Texture2DDirectProperty: the pixels of a GraphicBuffer are not accessible");
    platform::graphicBufferFaults().lockFails = false;
    // Brings one pixel, 0x46, to the origin. Had the failed patch been kept and tried again, its
    // neighbour would read 01 instead of 00.
    texture.addPatch({makeSource(), 0, 0, 6, 4, 7, 5});
    EXPECT_EQ(pixelsOf(texture).substr(0, 6), "46 00 ");
}

TEST_F(DirectTexture, WorksOnThroughTheCopyThatOwnsItsPixels) {
    SmartPtr<Property> copy = texture.clone();
    auto& owner = *propertyCast<Texture2DDirectProperty>(*copy);
    // Cloning hands the buffer over to the copy, yet both still refer to the same pixels.
    EXPECT_FALSE(texture.getGraphicBuffer());
    EXPECT_EQ(texture.getBuffer(), owner.getBuffer());

    texture.addPatch({makeSource(), 0, 0, 1, 1, 2, 2});
    // The patch of 0x11 is only waiting in the original; the owner gets to see it through the
    // assignment that follows.
    EXPECT_EQ(pixelsOf(owner).substr(0, 3), "00 ");
    copy->assign(texture);
    // Assigning to itself must neither lose the buffer nor the pixels.
    copy->assign(*copy);
    EXPECT_EQ(pixelsOf(owner).substr(0, 3), "11 ");
    EXPECT_TRUE(owner.getGraphicBuffer());

    copy.reset();
    // The original can still reach the pixels after their owner is gone.
    EXPECT_EQ(pixelsOf(texture).substr(0, 3), "11 ");
}

TEST_F(DirectTexture, DropsWaitingPatchesThatNobodyWouldSee) {
    // With a cached copy in place, patches wait in the texture instead of being copied at once.
    const SmartPtr<Property> twin = texture.getCachedCopy();
    SmartPtr<GraphicBuffer> source = makeSource();
    // The weak pointer tells whether the texture still holds the first source after the test has
    // let it go.
    const WeakPtr<GraphicBuffer> waiting(source);
    texture.addPatch({source, 0, 0, 0, 0, pictureWidth, pictureHeight});
    source = nullptr;
    // An empty patch covers nothing, so the first must go on waiting. The full-size one after it
    // hides the first completely, which is then released.
    texture.addPatch({makeSource(), 0, 0, 0, 0, 0, 0}); // copies nothing
    EXPECT_TRUE(waiting.lock());
    texture.addPatch({makeSource(), 0, 0, 0, 0, pictureWidth, pictureHeight});
    EXPECT_FALSE(waiting.lock());
}

TEST_F(DirectTexture, StartsWithAColour) {
    // The colour reads as alpha 80, red FF, green 40, blue 10. In RGB565 this gives 31, 16 and 2,
    // or 0xFA02, stored with the low byte first.
    const struct {
        uint32_t space, format;
        std::vector<uint8_t> pixel; // of 0x80FF4010
    } CASES[] = {
        {ColorConfig::RGBA, ColorConfig::Byte, {0xFF, 0x40, 0x10, 0x80}},
        {ColorConfig::BGRA, ColorConfig::Byte, {0x10, 0x40, 0xFF, 0x80}},
        {ColorConfig::RGB, ColorConfig::Byte, {0xFF, 0x40, 0x10}},
        {ColorConfig::RGB, ColorConfig::RGB565, {0x02, 0xFA}},
    };
    for (const auto& [space, format, pixel] : CASES) {
        Texture2DDirectProperty filled(0x80FF4010, pictureWidth, pictureHeight, space, format, 1, 1, 2, 2, 2);
        const Texture2DProperty::Pixels pixels = filled.lock(0);
        // The last pixel of the last row is examined, which a fill that stopped early or ignored
        // the row size would miss.
        const auto* const last = static_cast<uint8_t*>(pixels.data) + (pictureHeight - 1) * pixels.rowSize +
                                 (pictureWidth - 1) * pixel.size();
        EXPECT_EQ(std::vector<uint8_t>(last, last + pixel.size()), pixel);
        // Reads one byte past the last pixel, so it relies on the buffer going on beyond the seven
        // pixels of that row.
        EXPECT_EQ(last[pixel.size()], 0) << "written beyond the row";
        filled.unlock(0);
    }
    GraphicBufferRawMemory gray(1, 1, ColorConfig::Grayscale, ColorConfig::Byte);
    EXPECT_EQ(refusalOf([&] { Texture2DDirectProperty::fillBuffer(gray, 0); }),
              "Texture2DDirectProperty::fillBuffer() unsupported color config");
}

} // namespace
} // namespace Mirath::EngineModel
