/*
 * Reads rectangles of a drawn frame back into graphic buffers and checks the copied colours, or
 * the message with which a buffer is refused. A scene of two quads on white is drawn once, and the
 * same frame is then read with several texel formats and paddings. The refusals go from the
 * buffer's format over its lock to the framebuffer itself.
 */
#include "renderer/tests/quad_scene.h"
#include "renderer/tests/texel_buffer.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

using namespace zel_testing;
using Mirath::Image::ColorConfig;
using Mirath::System::refusalOf;

namespace {

// Has an accepted format but gives no memory when locked, and reports a failure if it is unlocked
// nonetheless.
struct LostBuffer final : GraphicBuffer {
    LostBuffer() : GraphicBuffer(4, 4, ColorConfig::RGBA, ColorConfig::Byte, 0) {}

    [[nodiscard]] ANativeWindowBuffer* getNativeBuffer() const override { return nullptr; }
    [[nodiscard]] void* lock() override { return nullptr; }
    void unlock() override { ADD_FAILURE() << "was never locked"; }
    [[nodiscard]] uint32_t getStride() const override { return 0; }
};

} // namespace

TEST(FrameReadBack, deliversTheLowestRowFirst) {
    QuadScene scene;
    scene.addQuad(red, 3, 4, 2, 3);
    scene.addQuad(Pixel{100, 150, 200, 255}, 5, 4, 1, 1);
    scene.draw();
    const struct {
        uint32_t space, format;
        int padding;
    } layouts[] = {{ColorConfig::RGBA, ColorConfig::Byte, 0},
                   {ColorConfig::RGBA, ColorConfig::Byte, 12},
                   {ColorConfig::RGB, ColorConfig::RGB565, 0}, // its rows end anywhere
                   {ColorConfig::RGB, ColorConfig::RGB565, 6}};
    for (const auto& [space, format, padding] : layouts) {
        TexelBuffer buffer(5, 7, space, format, padding);
        scene.render.getFrameBuffer(2, 3, buffer);
        // Reading starts at (2, 3), so the red quad at (3, 4) lands at (1, 1) of the buffer and
        // fills x 1 to 2 and y 1 to 3.
        Picture expected(5, 7, white);
        for (int y = 1; y < 4; ++y)
            for (int x = 1; x < 3; ++x)
                expected.set(x, y, red);
        expected.set(3, 1, {100, 150, 200, 255});
        // RGB565 keeps 5 bits of red and blue: 200 becomes 24 of 31, which is about 197 again, so
        // a difference of 4 is allowed.
        EXPECT_TRUE(samePicture(expected, buffer.getPicture(), format == ColorConfig::Byte ? 0 : 4));

        scene.render.getFrameBuffer(buffer);
        EXPECT_EQ(buffer.getColor(3, 4), red);
        EXPECT_EQ(buffer.getColor(3, 3), white);
    }
}

TEST(FrameReadBack, refusesBuffersThatItCannotFill) {
    const struct {
        uint32_t space, format;
        int padding;
        const char* message;
    } cases[] = {
        {ColorConfig::BGRA, ColorConfig::Byte, 0, "Render::getFrameBuffer() Uncompatible buffer format"},
        {ColorConfig::RGBA, ColorConfig::RGBA4444, 0,
         "Render::getFrameBuffer() RGBA supported only with 8888"},
        {ColorConfig::RGB, ColorConfig::Byte, 0,
         "Render::getFrameBuffer() RGB space supports only RGB565 format"},
        {ColorConfig::RGBA, ColorConfig::Byte, -4, "Render::getFrameBuffer() Buffer must not have aligment"},
    };
    QuadScene scene;
    for (const auto& [space, format, padding, message] : cases) {
        TexelBuffer buffer(100, 2, space, format, padding);
        EXPECT_EQ(refusalOf([&] { scene.render.getFrameBuffer(buffer); }), message);
    }
    LostBuffer lost;
    EXPECT_EQ(refusalOf([&] { scene.render.getFrameBuffer(lost); }),
              "Render::getFrameBuffer() Buffer can not be locked");

    // Without an attachment the framebuffer is incomplete, and OpenGL ES reads no pixels from it.
    // It stays bound, so this case comes last.
    GLuint incomplete = 0;
    glGenFramebuffers(1, &incomplete);
    glBindFramebuffer(GL_FRAMEBUFFER, incomplete);
    TexelBuffer buffer(4, 4, ColorConfig::RGBA, ColorConfig::Byte);
    EXPECT_EQ(refusalOf([&] { scene.render.getFrameBuffer(buffer); }),
              "Render::getFrameBuffer() Pixels can not be read");
}
