/*
 * Feeds client pixels, platform buffers, compressed blocks, named images and video updaters to the
 * renderer's texture caches and checks what comes out. Most tests fill a texture property, let
 * paint() obtain and bind its cache and draw the texture, and compare the result with a picture
 * worked out on the processor. Others count GL calls, log records or updater events. Driver
 * settings are global and are meant to be in place before the renderer starts, which is why
 * setDriver() starts it again and the fixture resets them at the end.
 */
#include "platform/egl/driver_settings.h"
#include "platform/gles/call_capture.h"
#include "platform/log/log_capture.h"
#include "renderer/caches/buffers/render_pixel_buffer_cache.h"
#include "renderer/caches/cache_creation.h"
#include "renderer/caches/textures/render_cube_map_texture_cache.h"
#include "renderer/caches/textures/render_external_texture_2d_cache.h"
#include "renderer/caches/textures/render_texture_2d_cache.h"
#include "renderer/caches/textures/render_texture_2d_direct_cache.h"
#include "renderer/caches/textures/render_texture_2d_native_cache.h"
#include "renderer/caches/textures/render_texture_2d_video_cache.h"
#include "renderer/tests/texel_buffer.h"
#include "scene_model/graphic_buffers/graphic_buffer_android_native.h"
#include "scene_model/textures/cube_map_texture_property.h"
#include "scene_model/textures/external_texture_2d_property.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "scene_model/textures/texture_2d_direct_property.h"
#include "scene_model/textures/texture_2d_video_property.h"
#include "testing/engine/refusal.h"
#include "testing/engine/render_window.h"
#include "testing/engine/texture_painter.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

using namespace Mirath::EngineModel;
using namespace Mirath::GraphicsEngine;
using Mirath::Image::ColorConfig;
using Mirath::System::refusalOf;
using zel_testing::Picture;
using zel_testing::Pixel;
using zel_testing::samePicture;

namespace {

// Odd and unequal sides bring out mistakes in row length and axis order: 13 texels of RGB565 take
// 26 bytes and 13 single-byte ones take 13, neither a multiple of four.
constexpr int width = 13;
constexpr int height = 7;

class TextureCachesTest : public testing::Test {
protected:
    // The settings belong to the process and not to the fixture, so they would otherwise reach the
    // next test.
    ~TextureCachesTest() override { platform::setDriverSettings({}); }

    // From the next renderer on.
    void setDriver(const platform::DriverSettings& settings) {
        platform::setDriverSettings(settings);
        window.restartRender();
    }

    template <typename Model>
    Picture paint(Model& model, int pictureWidth = width, int pictureHeight = height,
                  const TexturePainter& painter = TexturePainter()) {
        // The static type of the model selects the cache, which is why callers name
        // Texture2DProperty for a GraphicBufferTexture2DProperty. Binding must come first, because
        // the painter is not told of a texture and samples the one that is bound.
        obtainCache(*window.render, model, 0U).bind(*window.render, 0);
        return painter.paint(*window.render, pictureWidth, pictureHeight);
    }

    const zel_testing::RecordingLibrary recording;
    RenderWindow window;
};

SmartPtr<TexelBuffer> makeBuffer(uint32_t space, uint32_t format, uint32_t padding = 0,
                                 uint32_t bufferWidth = width, uint32_t bufferHeight = height) {
    return SmartPtr<TexelBuffer>(new TexelBuffer(bufferWidth, bufferHeight, space, format, padding));
}

SmartPtr<TexelBuffer> makeBuffer(int side) {
    return makeBuffer(ColorConfig::RGBA, ColorConfig::Byte, 0, uint32_t(side), uint32_t(side));
}

// Tests tell these settings from the default ones by the version string, which is empty there.
platform::DriverSettings versionTwo() {
    platform::DriverSettings settings;
    settings.glVersion = "OpenGL ES 2.0";
    settings.missing = {"GL_APPLE_texture_max_level"};
    return settings;
}

// What a copy of the region leaves in the picture.
void copyRegion(const TexelBuffer& buffer, const Texture2DProperty::Region& region, Picture& picture) {
    // A region whose width or height is zero or negative sets no pixel.
    for (int y = 0; y < region.height; ++y)
        for (int x = 0; x < region.width; ++x)
            picture.set(int(region.x) + x, int(region.y) + y,
                        buffer.getColor(std::size_t(region.left + x), std::size_t(region.top + y)));
}

} // namespace

TEST_F(TextureCachesTest, showPixelsOfEveryFormat) {
    constexpr std::pair<uint32_t, uint32_t> formats[] = {
        {ColorConfig::RGB, ColorConfig::RGB565},
        {ColorConfig::RGB, ColorConfig::Byte},
        {ColorConfig::RGBA, ColorConfig::Byte},
        {ColorConfig::RGBA, ColorConfig::RGBA4444},
        {ColorConfig::BGRA, ColorConfig::Byte},
        {ColorConfig::Grayscale, ColorConfig::Byte},
        {ColorConfig::GrayscaleAlpha, ColorConfig::Byte},
        {ColorConfig::R, ColorConfig::Byte},
        {ColorConfig::RG, ColorConfig::Byte},
        {ColorConfig::RGB, ColorConfig::SignedByte},
        {ColorConfig::RGBA, ColorConfig::SignedByte},
        {ColorConfig::Grayscale, ColorConfig::SignedByte},
        {ColorConfig::R, ColorConfig::SignedByte},
        {ColorConfig::RG, ColorConfig::SignedByte},
    };
    for (const auto& settings : {platform::DriverSettings(), versionTwo()}) {
        setDriver(settings);
        for (const auto& [space, format] : formats) {
            // Twelve bytes are a whole number of texels for sizes of one to four bytes. One byte
            // is not, except for single-byte texels: an RGBA row then has 53 bytes, which no row
            // length counted in texels can express.
            for (const uint32_t padding : {0U, 1U, 12U}) {
                SCOPED_TRACE(testing::Message() << settings.glVersion << " space " << space << ", format "
                                                << format << ", padding " << padding);
                const auto buffer = makeBuffer(space, format, padding);
                GraphicBufferTexture2DProperty texture;
                texture.setGraphicBuffer(buffer);
                EXPECT_TRUE(samePicture(buffer->getPicture(), paint<Texture2DProperty>(texture), 1));

                // The native cache may refuse some formats. If it throws, the format has to be
                // among those listed below; if it does not, the picture has been compared inside
                // the lambda. A listed format that is accepted and shown correctly passes as well.
                if (refusalOf([&] {
                        Texture2DNativeProperty canvas(false, 1, 1, 2, 2);
                        canvas.setGraphicBuffer(buffer);
                        EXPECT_TRUE(samePicture(buffer->getPicture(), paint(canvas), 1));
                    }) != "nothing was thrown") {
                    EXPECT_TRUE(format == ColorConfig::SignedByte || space > ColorConfig::Grayscale ||
                                format == ColorConfig::RGBA4444 ||
                                (space == ColorConfig::RGB && format == ColorConfig::Byte));
                }
            }
        }
    }
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
}

// Rectangles of all places and sizes, some of them partly or wholly outside their buffer or the texture.
TEST_F(TextureCachesTest, patchExactlyTheirRectangles) {
    std::mt19937 random(5);
    const auto pick = [&random](int from, int to) {
        return std::uniform_int_distribution<int32_t>(from, to)(random);
    };
    GraphicBufferTexture2DProperty texture;
    Texture2DNativeProperty canvas(false, 0, 0, 2, 2);
    const auto first = makeBuffer(ColorConfig::RGBA, ColorConfig::Byte);
    texture.setGraphicBuffer(first);
    canvas.setGraphicBuffer(first);
    Picture expected = first->getPicture();

    for (int round = 0; round < 60; ++round) {
        // Up to three patches pile up before a paint, so overlapping ones must be applied in the
        // order in which they were added.
        for (int i = pick(1, 3); i > 0; --i) {
            const auto buffer =
                makeBuffer(ColorConfig::RGBA, ColorConfig::Byte, uint32_t(pick(0, 1)) * 4, 5, 4);
            // Braces evaluate their elements from left to right, so the random numbers are handed
            // out in a fixed order.
            const Texture2DProperty::Patch patch{buffer,      pick(-2, width), pick(-2, height), pick(-3, 5),
                                                 pick(-3, 5), pick(-3, 8),     pick(-3, 8)};
            // A region that still reaches outside the texture is expected to be dropped whole, not
            // cut. With a width of 13, three columns from x 11 would end at 14, so the picture
            // stays as it was.
            const Texture2DProperty::Region region = patch.getUploadRegion();
            if (region.x >= 0 && region.y >= 0 && region.x + region.width <= width &&
                region.y + region.height <= height)
                copyRegion(*buffer, region, expected);
            texture.addPatch(patch);
            canvas.addPatch(patch);
        }
        // Later rounds build on the same picture, so the test stops at the first difference.
        ASSERT_TRUE(samePicture(expected, paint<Texture2DProperty>(texture))) << "round " << round;
        ASSERT_TRUE(samePicture(expected, paint(canvas))) << "round " << round;
    }
}

TEST_F(TextureCachesTest, leaveOutPixelsThatDoNotFit) {
    const platform::LogCapture log;
    const auto small = makeBuffer(ColorConfig::RGB, ColorConfig::RGB565, 0, 4, 4);
    const auto large = makeBuffer(8);

    GraphicBufferTexture2DProperty texture;
    texture.setGraphicBuffer(large);
    texture.addPatch({small}); // would be read as four bytes a texel
    EXPECT_TRUE(samePicture(large->getPicture(), paint<Texture2DProperty>(texture, 8, 8)));
    EXPECT_EQ(log.records().size(), 1U);

    // Level 1 of an 8 by 8 picture has to be 4 by 4. The 2 by 2 buffer is left out with a log
    // record of its own, which brings the count to 2, and level 0 must still be shown.
    GraphicBufferTexture2DProperty levels(4, 4);
    levels.setGraphicBuffer(large);
    levels.setNumMipmaps(2);
    levels.setGraphicBuffer(makeBuffer(2), 1); // 4 by 4 are expected
    EXPECT_TRUE(samePicture(large->getPicture(), paint<Texture2DProperty>(levels, 8, 8)));
    EXPECT_EQ(log.records().size(), 2U);
}

// Level n of the client is a picture of its own, so that it can be told from a generated one.
TEST_F(TextureCachesTest, showTheLevelsThatThereAre) {
    // Level 10 is far beyond what an 8 by 8 picture can have, and OpenGL clamps the request to the
    // last level available.
    const TexturePainter smallest("sampler2D", "textureLod(picture, place, 10.0)");
    struct Case {
        std::size_t levelCount;
        bool generates;
        std::size_t shown; // at the smallest size; 4 is the average of level 0
    };
    for (const auto& settings : {platform::DriverSettings(), versionTwo()}) {
        setDriver(settings);
        // Sides of 8, 4, 2 and 1 make four levels. With four from the client, its own level 3 must
        // win even though generating is on; with one, the smallest level has to be a generated
        // average.
        for (const Case& c : {Case{1, false, 0}, {2, false, 1}, {4, false, 3}, {1, true, 4}, {4, true, 3}}) {
            SCOPED_TRACE(testing::Message() << c.levelCount << " levels, generates " << c.generates);
            GraphicBufferTexture2DProperty texture;
            texture.setGenerateMipmapsEnabled(c.generates);
            texture.setMinFilter(TextureFilter::NearestMipmapNearest);
            texture.setNumMipmaps(c.levelCount);
            std::vector<SmartPtr<TexelBuffer>> levels;
            for (std::size_t level = 0; level < c.levelCount; ++level) {
                levels.push_back(makeBuffer(8 >> level));
                texture.setGraphicBuffer(levels.back(), level);
            }
            // Version 2 can't be told the last level and shows level 0 unless all are there.
            const bool isTwo = !settings.glVersion.empty();
            const std::size_t shown = isTwo && c.levelCount < 4 && !c.generates ? 0 : c.shown;
            // The picture is painted at the size of the level: 8 >> 3 is 1 for level 3. The
            // remainder turns the 4 that stands for the average into level 0; that picture is not
            // compared, and the average is painted again below at 1 by 1.
            const Picture picture =
                paint<Texture2DProperty>(texture, 8 >> (shown % 4), 8 >> (shown % 4), smallest);
            if (shown < 4) {
                EXPECT_TRUE(samePicture(levels[shown]->getPicture(), picture));
            } else {
                // The mean alpha of 64 random texels lies near 128, so a wide range around it
                // leaves room for the way in which a driver averages.
                const Picture average = paint<Texture2DProperty>(texture, 1, 1, smallest);
                EXPECT_GT(average.at(0, 0)[3], 64);
                EXPECT_LT(average.at(0, 0)[3], 192);
            }
        }
    }
}

// The pictures are read at the smallest level, so the change from white to all zeros can only be
// seen if that level is generated again from the patched level 0.
TEST_F(TextureCachesTest, renewMipmapsAfterAPatch) {
    const auto white = makeBuffer(4);
    std::memset(white->lock(), 255, white->getSize());
    const auto black = makeBuffer(4);
    std::memset(black->lock(), 0, black->getSize());
    GraphicBufferTexture2DProperty texture;
    texture.setGenerateMipmapsEnabled(true);
    texture.setMinFilter(TextureFilter::NearestMipmapNearest);
    texture.setGraphicBuffer(white);
    const TexturePainter smallest("sampler2D", "textureLod(picture, place, 10.0)");
    EXPECT_EQ(paint<Texture2DProperty>(texture, 1, 1, smallest).at(0, 0), (Pixel{255, 255, 255, 255}));
    texture.addPatch({black});
    EXPECT_EQ(paint<Texture2DProperty>(texture, 1, 1, smallest).at(0, 0), Pixel());
}

TEST_F(TextureCachesTest, uploadOnceAndBindForNothing) {
    GraphicBufferTexture2DProperty texture(TextureWrap::Repeat, TextureWrap::MirroredRepeat);
    const auto buffer = makeBuffer(ColorConfig::RGBA, ColorConfig::Byte);
    texture.setGraphicBuffer(buffer);
    auto& cache = createCache(*window.render, static_cast<Texture2DProperty&>(texture), 0U);
    // Recording starts after the cache has been made, so its upload does not count. With nothing
    // changed, binding must not make a single call.
    platform::GlCallCapture capture;
    cache.bind(*window.render, 0);
    EXPECT_EQ(capture.take().size(), 0U);

    // A new filter may cost parameter calls but no upload. The picture painted at the end shows
    // that the texels survived the change.
    texture.setMagFilter(TextureFilter::Nearest); // the pixels are gone by now
    cache.bind(*window.render, 0);
    const std::vector<platform::GlCall> calls = capture.take();
    EXPECT_EQ(calls.size(), 4U);
    for (const platform::GlCall& call : calls)
        EXPECT_STREQ(call.name, "glTexParameteri");
    EXPECT_TRUE(samePicture(buffer->getPicture(), paint<Texture2DProperty>(texture)));
}

TEST_F(TextureCachesTest, clampOddSizesWhereTheDeviceCanNotRepeatThem) {
    platform::DriverSettings settings;
    settings.missing = {"GL_OES_texture_npot", "GL_ARB_texture_non_power_of_two"};
    setDriver(settings);
    // A side of 8 is a power of two and keeps its wrap modes, while 12 is not and has to be
    // clamped in both directions. This applies to both kinds of cache.
    const std::tuple<int, GLint, GLint> cases[] = {{8, GL_REPEAT, GL_MIRRORED_REPEAT},
                                                   {12, GL_CLAMP_TO_EDGE, GL_CLAMP_TO_EDGE}};
    for (const auto& [side, wrapS, wrapT] : cases) {
        GraphicBufferTexture2DProperty texture(TextureWrap::Repeat, TextureWrap::MirroredRepeat);
        texture.setGraphicBuffer(makeBuffer(side));
        Texture2DNativeProperty canvas(false, 1, 1, TextureWrap::Repeat, TextureWrap::MirroredRepeat);
        canvas.setGraphicBuffer(makeBuffer(side));
        // Reads the modes of the texture bound at that moment, so it has to run right after
        // createCache(), which leaves its new texture bound.
        const auto expectWrap = [expected = std::pair(wrapS, wrapT)] {
            std::pair<GLint, GLint> modes;
            glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, &modes.first);
            glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, &modes.second);
            EXPECT_EQ(modes, expected);
        };
        createCache(*window.render, static_cast<Texture2DProperty&>(texture), 0U);
        expectWrap();
        createCache(*window.render, canvas, 0U);
        expectWrap();
    }
}

TEST_F(TextureCachesTest, showCompressedDataAndItsPlaceholder) {
    constexpr uint32_t etc2 = GL_COMPRESSED_RGB8_ETC2;
    for (const uint32_t type : {etc2, uint32_t(CompressedType::Placeholder)}) {
        const SmartPtr<GraphicBuffer> buffer(
            new GraphicBufferRawMemory(8, 4, 4, ColorConfig::RGB, ColorConfig::Byte, type));
        // One colour, a little above 0x88, 0x44, 0x22.
        const uint8_t block[8] = {0x88, 0x44, 0x22};
        std::memcpy(buffer->lock(), block, sizeof(block));
        GraphicBufferTexture2DProperty texture;
        // OpenGL ES does not generate mipmaps for compressed data, and a texture whose filter
        // wants mipmaps that are missing is incomplete. The picture can only appear if the cache
        // deals with both settings. The placeholder type has to come out as opaque black whatever
        // the buffer holds.
        texture.setGenerateMipmapsEnabled(true);
        texture.setMinFilter(TextureFilter::LinearMipmapLinear);
        texture.setGraphicBuffer(buffer);
        const Pixel expected = type == etc2 ? Pixel{0x8A, 0x46, 0x24, 255} : Pixel{0, 0, 0, 255};
        EXPECT_TRUE(samePicture(Picture(4, 4, expected), paint<Texture2DProperty>(texture, 4, 4)));
    }
}

TEST_F(TextureCachesTest, showTheFacesOfACube) {
    // One direction for each face in the order +x, -x, +y, -y, +z, -z, with s and t running from
    // -1 to 1 across the face. The signs undo OpenGL's own mapping, so each face appears neither
    // mirrored nor turned.
    const char* const directions[] = {"1, -t, -s", "-1, -t, s", "s, 1, t",
                                      "s, -1, -t", "s, -t, 1",  "-s, -t, -1"};
    CubeMapTextureProperty cube(TextureFilter::NearestMipmapNearest, 0, 2, 2, 2);
    SmartPtr<TexelBuffer> buffers[6];
    SmartPtr<Texture2DProperty> faces[6];
    for (int face = 0; face < 6; ++face) {
        buffers[face] = makeBuffer(4);
        const SmartPtr<GraphicBufferTexture2DProperty> texture(new GraphicBufferTexture2DProperty());
        texture->setGraphicBuffer(buffers[face]);
        faces[face] = texture;
    }
    cube.setTextures(faces[0], faces[1], faces[2], faces[3], faces[4], faces[5]);
    for (int face = 0; face < 6; ++face) {
        std::string direction = directions[face];
        // Puts the shader's expression in place of each letter, which occurs at most once in a
        // direction. The brackets keep a minus sign in front valid for the whole term. The text
        // inserted for s must not contain a t, or the second search would find that one.
        for (const auto& [name, value] :
             {std::pair('s', "(place.x * 2.0 - 1.0)"), {'t', "(place.y * 2.0 - 1.0)"}})
            if (const auto at = direction.find(name); at != std::string::npos)
                direction.replace(at, 1, value);
        const TexturePainter painter("samplerCube", "texture(picture, vec3(" + direction + "))");
        EXPECT_TRUE(samePicture(buffers[face]->getPicture(), paint(cube, 4, 4, painter))) << face;
    }
}

TEST_F(TextureCachesTest, loadNamedImagesThroughTheDataProvider) {
    ExternalTexture2DProperty texture("logo");
    // Without an image of that name the first attempt is refused. The same texture must work
    // later, once the provider has the image, so the failure may not stick.
    EXPECT_EQ(refusalOf([&] { paint(texture); }),
              "ImageTexture2DProperty::setImage error, - try to set invalid image");
    const SmartPtr<Mirath::Image::Image> image(
        new Mirath::Image::Image(width, height, ColorConfig::RGBA, ColorConfig::Byte));
    Picture expected(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // The value holds red, green, blue and alpha from the top byte down: the pixel at (3,
            // 2) is 0x030280FF and is expected as 3, 2, 0x80, 0xFF. With its place in its colour,
            // a flipped or transposed picture would not match.
            image->setPixel(uint32_t(x), uint32_t(y), uint32_t(x) << 24 | uint32_t(y) << 16 | 0x80FF);
            expected.set(x, y, {uint8_t(x), uint8_t(y), 0x80, 0xFF});
        }
    }
    window.provider->images["logo"] = image;
    EXPECT_TRUE(samePicture(expected, paint(texture)));
}

// A canvas changes between platform buffers and plain ones of the same size.
TEST_F(TextureCachesTest, neverCopyIntoAPlatformBufferThatIsShown) {
    Texture2DNativeProperty canvas(false, TextureFilter::LinearMipmapLinear, 1, 2, 2);
    const auto plain = makeBuffer(ColorConfig::RGBA, ColorConfig::Byte);
    const auto patch = makeBuffer(ColorConfig::RGBA, ColorConfig::Byte, 0, 3, 2);
    const SmartPtr<GraphicBuffer> native(
        new GraphicBufferAndroidNative(width, height, ColorConfig::RGBA, ColorConfig::Byte));
    std::memset(native->lock(), 99, native->getSize());
    native->unlock();

    canvas.setGraphicBuffer(plain);
    EXPECT_TRUE(samePicture(plain->getPicture(), paint(canvas)));
    canvas.setGraphicBuffer(native);
    Picture expected(width, height, {99, 99, 99, 99});
    EXPECT_TRUE(samePicture(expected, paint(canvas)));
    // A second canvas on the same platform buffer watches its contents. Buffer and plain pixels
    // have the same size, so a cache that simply reused its texture for the plain pixels would
    // write them into the platform buffer, and the witness would no longer show 99.
    Texture2DNativeProperty witness(false, 1, 1, 2, 2);
    witness.setGraphicBuffer(native);
    EXPECT_TRUE(samePicture(expected, paint(witness)));
    canvas.setGraphicBuffer(plain);
    EXPECT_TRUE(samePicture(plain->getPicture(), paint(canvas)));
    EXPECT_TRUE(samePicture(expected, paint(witness)));

    canvas.setGraphicBuffer(native);
    // Three by two texels from (4, 5) end at x 7 and y 7, which just fits into a height of 7.
    canvas.addPatch({patch, 4, 5}); // belongs to the same frame
    copyRegion(*patch, {4, 5, 0, 0, 3, 2}, expected);
    EXPECT_TRUE(samePicture(expected, paint(canvas)));
}

TEST_F(TextureCachesTest, copyPlatformBuffersThatHaveNoImage) {
    platform::DriverSettings settings;
    settings.failures["eglCreateImageKHR"] = 0x3003;
    // Set without a new renderer, since the failure concerns an EGL call that is yet to come.
    platform::setDriverSettings(settings);
    const SmartPtr<GraphicBuffer> native(
        new GraphicBufferAndroidNative(width, height, ColorConfig::RGBA, ColorConfig::Byte));
    std::memset(native->lock(), 77, native->getSize());
    native->unlock();
    Texture2DNativeProperty canvas(false, 0, 0, 2, 2);
    canvas.setGraphicBuffer(native);
    EXPECT_TRUE(samePicture(Picture(width, height, {77, 77, 77, 77}), paint(canvas)));

    Texture2DDirectProperty direct(width, height, ColorConfig::RGBA, ColorConfig::Byte, 0, 0, 2, 2, 2);
    // Begins after the canvas has been painted, so that its messages do not count. For the direct
    // texture createCache() has to return without an image and leave exactly one record.
    const platform::LogCapture log;
    createCache(*window.render, direct, 0U);
    EXPECT_EQ(log.records().size(), 1U);
}

TEST_F(TextureCachesTest, followTheBufferOfADirectTexture) {
    const TexturePainter painter("samplerExternalOES");
    Texture2DDirectProperty texture(width, height, ColorConfig::RGBA, ColorConfig::Byte, 1, 1, 2, 2, 2);
    createCache(*window.render, texture, 0U);
    // The painter is called directly, because paint() would go through the cache and give it a
    // chance to update. The new values can then only come from memory that the texture shares with
    // the buffer.
    for (const uint8_t value : {10, 20}) { // no cache hears of it
        std::memset(texture.lock(0).data, value, texture.getSize());
        texture.unlock(0);
        EXPECT_TRUE(samePicture(Picture(width, height, {value, value, value, value}),
                                painter.paint(*window.render, width, height)));
    }

    const Texture2DDirectProperty other(0xFF336699, width, height, ColorConfig::RGBA, ColorConfig::Byte, 1, 1,
                                        2, 2, 2);
    other.copyTo(texture);
    EXPECT_TRUE(samePicture(Picture(width, height, {0x33, 0x66, 0x99, 0xFF}),
                            paint(texture, width, height, painter)));
}

// Writes down the calls in the order in which they come, and whether the texture passed along was
// the one bound to the external target at that moment. The reference count starts at 0 and has to
// return there once nobody holds the updater.
struct Updater final : ExternalVideoTextureUpdaterInterface {
    void onCreateTexture(uint32_t texture) override { events += "create " + describe(texture); }
    void onDestroyTexture() override { events += "destroy; "; }
    void onDraw(uint32_t texture) override { events += "draw " + describe(texture); }
    void takeReference() override { ++references; }
    void dropReference() override { --references; }

    std::string describe(uint32_t texture) {
        GLint bound = 0;
        glGetIntegerv(GL_TEXTURE_BINDING_EXTERNAL_OES, &bound);
        return texture != 0 && GLuint(bound) == texture ? "bound; " : "unbound; ";
    }
    // Empties the list as well, so each check sees just what happened since the one before.
    std::string takeEvents() { return std::exchange(events, {}); }

    std::string events;
    int references = 0;
};

TEST_F(TextureCachesTest, showWhatIsWrittenIntoADirectTextureUnderALock) {
    const TexturePainter painter("samplerExternalOES");
    Texture2DDirectProperty texture(width, height, ColorConfig::RGBA, ColorConfig::Byte, 1, 1, 2, 2, 2);
    createCache(*window.render, texture, 0U);
    for (const uint8_t value : {10, 20, 30}) {
        std::memset(texture.lock(0).data, value, texture.getSize());
        if (value != 10) // the first lock is never given back
            texture.unlock(0);
        // In the first round the buffer is still locked, so this call is all that announces the
        // new pixels.
        texture.textureUpdated();
        EXPECT_TRUE(samePicture(Picture(width, height, {value, value, value, value}),
                                paint(texture, width, height, painter)));
    }
}

// Creating the cache announces the texture but does not draw it. A refresh then draws once, and
// draws again only after touch().
TEST_F(TextureCachesTest, letTheUpdaterFillAVideoTexture) {
    Updater updater;
    Texture2DVideoProperty video(1, 1, 2, 2);
    video.setUpdater(&updater);
    auto& cache = createCache(*window.render, video, 0U);
    EXPECT_EQ(updater.takeEvents(), "create bound; ");
    cache.refresh(*window.render, 0);
    EXPECT_EQ(updater.takeEvents(), "draw bound; ");
    cache.refresh(*window.render, 0);
    EXPECT_EQ(updater.takeEvents(), "");
    video.touch();
    cache.refresh(*window.render, 0);
    EXPECT_EQ(updater.takeEvents(), "draw bound; ");
    video.touch(); // after the refresh of a frame that then draws the texture
    // Binding has to make up for a touch that came after the refresh, and also has to count as
    // having handled it: the refresh that follows must not add a second draw.
    cache.bind(*window.render, 0);
    cache.refresh(*window.render, 0);
    EXPECT_EQ(updater.takeEvents(), "draw bound; ");
    window.render.reset();
    EXPECT_EQ(updater.takeEvents(), "destroy; ");
}

TEST_F(TextureCachesTest, tellEachUpdaterOfAVideoTextureWhenItComesAndGoes) {
    Updater first;
    Updater second;
    // Held by a pointer so that the property can end in the middle of the test, while the renderer
    // lives on.
    auto video = std::make_unique<Texture2DVideoProperty>(1, 1, 2, 2);
    auto& cache = createCache(*window.render, *video, 0U);
    cache.refresh(*window.render, 0);

    video->setUpdater(&first);
    cache.refresh(*window.render, 0);
    EXPECT_EQ(first.takeEvents(), "create bound; draw bound; ");
    video->setUpdater(&second);
    // The property has already let go of the first updater, so the one reference left is the
    // cache's. It is dropped at the next refresh, after the destroy event and before the second
    // updater is in use.
    EXPECT_EQ(first.references, 1) << "the cache has yet to say goodbye";
    cache.refresh(*window.render, 0);
    EXPECT_EQ(first.takeEvents(), "destroy; ");
    EXPECT_EQ(first.references, 0);
    EXPECT_EQ(second.takeEvents(), "create bound; draw bound; ");
    video->setUpdater(nullptr);
    cache.refresh(*window.render, 0);
    EXPECT_EQ(second.takeEvents(), "destroy; ");

    video->setUpdater(&first);
    cache.refresh(*window.render, 0);
    video.reset();
    EXPECT_EQ(first.takeEvents(), "create bound; draw bound; ") << "the end comes with the context current";
    // The end of the property alone sends no event. The cache still holds the updater until this
    // call, which reports the destruction and gives the last reference back.
    window.render->killDeadCaches();
    EXPECT_EQ(first.takeEvents(), "destroy; ");
    EXPECT_EQ(first.references + second.references, 0);
}

// The messages are compared word for word, so a change to their text has to be made here too. The
// same texture is used again after each refusal and must show its picture once the bad value has
// been replaced.
TEST_F(TextureCachesTest, refuseCodesThatOpenGLDoesNotHave) {
    const auto buffer = makeBuffer(ColorConfig::BGR, ColorConfig::Byte);
    GraphicBufferTexture2DProperty texture;
    texture.setGraphicBuffer(buffer);
    EXPECT_EQ(refusalOf([&] { paint<Texture2DProperty>(texture); }), "GL_BGR not allowed under GLES2");
    const auto good = makeBuffer(ColorConfig::RGBA, ColorConfig::Byte);
    texture.setGraphicBuffer(good);
    texture.setWrapType(TextureWrap::Clamp, 2, 2);
    EXPECT_EQ(refusalOf([&] { paint<Texture2DProperty>(texture); }), "GL_CLAMP not allowed under GLES2");
    texture.setWrapType(2, 2, 2);
    EXPECT_TRUE(samePicture(good->getPicture(), paint<Texture2DProperty>(texture)));

    Texture2DNativeProperty canvas(false, 0, 0, 2, 2);
    // The native cache has rules of its own: three-byte RGB, which the other cache shows, is
    // refused here, and BGR gets a different message.
    canvas.setGraphicBuffer(makeBuffer(ColorConfig::RGB, ColorConfig::Byte));
    EXPECT_EQ(refusalOf([&] { paint(canvas); }),
              "RenderTexture2DNativeCache::validateCopy() RGB supported only with 565");
    canvas.setGraphicBuffer(buffer);
    EXPECT_EQ(refusalOf([&] { paint(canvas); }),
              "RenderTexture2DNativeCache::validateCopy() Uncompatible buffer format");
}
