// A picture that Java decoded must reach the renderer unchanged, whatever kind of texture carries it.

#include "scene_model/graphic_buffers/graphic_buffer_on_bitmap.h"
#include "scene_model/textures/cube_map_texture_property.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "scene_model/textures/texture_2d_direct_property.h"
#include "scene_model/textures/texture_2d_native_property.h"
#include "testing/engine/refusal.h"
#include "testing/java_vm.h"
#include "testing/picture.h"
#include "testing/png_writer.h"

#include <cstring>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <thread>

namespace Mirath::EngineModel {
namespace {

using Image::ColorConfig;
using zel_testing::Picture;
using Bytes = std::vector<uint8_t>;

// A row takes 52 bytes as RGBA, 26 as 5-6-5 and 13 as a single channel, so a reader that ignored
// the row size would shift each row after the first.
constexpr int pictureSize = 13; // in no format does a row end where the bitmap's next one begins

// Colours that 5-6-5 holds exactly; opaque, or with an alpha of their own.
Picture makePicture(bool isOpaque) {
    Picture picture(pictureSize, pictureSize);
    for (int y = 0; y < pictureSize; ++y) {
        for (int x = 0; x < pictureSize; ++x) {
            // Spreads a channel value over 0 to 255, rounding so that toBytes gets it back: 1 of
            // 31 becomes (255 + 15) / 31 = 8, and 8 >> 3 is 1 again.
            const auto expand = [](int value, int largest) {
                return uint8_t((value * 255 + largest / 2) / largest);
            };
            // With x and y up to 12, the values stay in range: red reaches 30 of 31, green 60 of
            // 63, blue 15 of 31 and alpha 252 of 255. Larger pictures would overflow them.
            picture.set(x, y,
                        {expand(2 * x + y / 2, 31), expand(4 * y + x, 63), expand(x ^ y, 31),
                         isOpaque ? uint8_t(255) : uint8_t(20 * x + y)});
        }
    }
    return picture;
}

// As bitmaps hold it: colours are multiplied by their alpha.
Bytes toBytes(const Picture& picture, uint32_t format, uint32_t space) {
    Bytes bytes;
    for (int y = 0; y < pictureSize; ++y) {
        for (int x = 0; x < pictureSize; ++x) {
            const auto [red, green, blue, alpha] = picture.at(x, y);
            if (format == ColorConfig::RGB565) {
                // Red takes the top five bits, green the middle six, blue the low five. Pure red
                // packs to 0xF800 and is stored low byte first, as 00 F8.
                const int packed = (red >> 3) << 11 | (green >> 2) << 5 | blue >> 3;
                bytes.insert(bytes.end(), {uint8_t(packed), uint8_t(packed >> 8)});
            } else {
                for (const int color : {red, green, blue}) {
                    // Grayscale skips the colours and leaves one byte for each pixel, the alpha,
                    // because that is what drawing into such a bitmap keeps. The 127 rounds to
                    // nearest: colour 8 at alpha 40 gives (320 + 127) / 255 = 1.
                    if (space == ColorConfig::RGBA)
                        bytes.push_back(uint8_t((color * alpha + 127) / 255));
                }
                bytes.push_back(alpha);
            }
        }
    }
    return bytes;
}

// Steps by rowSize but copies packedSize bytes, so padding between rows stays out of the
// comparison. Null pixels give no bytes, which then differ from the expected ones instead of
// crashing.
Bytes readRows(const void* pixels, std::size_t rowSize, std::size_t packedSize) {
    if (pixels == nullptr)
        return {};
    Bytes bytes;
    for (int y = 0; y < pictureSize; ++y) {
        const auto* const row = static_cast<const uint8_t*>(pixels) + y * rowSize;
        bytes.insert(bytes.end(), row, row + packedSize);
    }
    return bytes;
}

// The parameter is a pair of colour space and pixel format. The fixture derives both the picture
// and the expected bytes from it.
class DecodedPicture : public testing::TestWithParam<std::pair<uint32_t, uint32_t>> {
protected:
    // A buffer on the bitmap that Java decoded or, for other formats, drew the decoded one into.
    SmartPtr<GraphicBuffer> decode() {
        // The process id keeps test processes that run side by side from overwriting each other's
        // file.
        const auto file =
            std::filesystem::temp_directory_path() / ("texture_picture_" + std::to_string(getpid()) + ".png");
        zel_testing::writePng(file, picture);
        std::ifstream stream(file, std::ios::binary);
        const std::string png(std::istreambuf_iterator<char>(stream), {});
        std::filesystem::remove(file);

        const jbyteArray data = env->NewByteArray(jsize(png.size()));
        env->SetByteArrayRegion(data, 0, jsize(png.size()), reinterpret_cast<const jbyte*>(png.data()));
        const jclass factory = env->FindClass("android/graphics/BitmapFactory");
        const jobject decoded = env->CallStaticObjectMethod(
            factory, env->GetStaticMethodID(factory, "decodeByteArray", "([BII)Landroid/graphics/Bitmap;"),
            data, 0, jsize(png.size()));
        // A pending Java exception has to be cleared before further JNI calls, so it is taken
        // after each step that may throw.
        EXPECT_EQ(java.takeException(), "");
        // The decoder's own bitmap already has this format. The other two need a bitmap of their
        // own, filled through a Canvas.
        if (space == ColorConfig::RGBA)
            return SmartPtr<GraphicBuffer>(new GraphicBufferOnBitmap(decoded, 0, 0, true));

        const SmartPtr<GraphicBufferOnBitmap> buffer(
            new GraphicBufferOnBitmap(pictureSize, pictureSize, space, format));
        const jclass canvasClass = env->FindClass("android/graphics/Canvas");
        const jobject canvas = env->NewObject(
            canvasClass, env->GetMethodID(canvasClass, "<init>", "(Landroid/graphics/Bitmap;)V"),
            buffer->getBitmap().get());
        EXPECT_EQ(java.takeException(), "");
        env->CallVoidMethod(canvas,
                            env->GetMethodID(canvasClass, "drawBitmap",
                                             "(Landroid/graphics/Bitmap;FFLandroid/graphics/Paint;)V"),
                            decoded, jfloat(0), jfloat(0), nullptr);
        EXPECT_EQ(java.takeException(), "");
        return buffer;
    }

    // Reads the render-side copy on a thread of its own, as the renderer does.
    template <typename Read>
    void expectPicture(const char* kind, Property& texture, Read read) const {
        // The copy is made on the calling thread and just read on the other one. Joining at once
        // keeps the captured references alive and makes the bytes visible here.
        const SmartPtr<Property> twin = texture.getCachedCopy();
        Bytes bytes;
        std::thread([&] { bytes = read(*twin); }).join();
        EXPECT_EQ(bytes, expected) << kind;
    }

    Bytes readLevel(Property& texture) const {
        auto& level = static_cast<Texture2DProperty&>(texture);
        // Two locks are taken, one for the address and one for the row size, hence the two
        // unlocks. The bytes are copied out first, as discardData gives the pixels up.
        const Bytes bytes = readRows(level.lock(0).data, level.lock(0).rowSize, packedSize);
        level.unlock(0);
        level.unlock(0);
        level.discardData();
        return bytes;
    }

    // Members are initialised from top to bottom: packedSize needs space and format, expected
    // needs picture, and env needs java. Reordering them would read values that are not set yet.
    const uint32_t space = GetParam().first;
    const uint32_t format = GetParam().second;
    const std::size_t packedSize = pictureSize * ColorConfig::getBytesPerPixel(space, format);
    const Picture picture = makePicture(space == ColorConfig::RGB);
    const Bytes expected = toBytes(picture, format, space);
    const zel_testing::JavaVm java;
    JNIEnv* const env = java.env();
};

TEST_P(DecodedPicture, ComesOutOfEveryTextureUnchanged) {
    const SmartPtr<GraphicBuffer> buffer = decode();
    // Without padding at the end of a row, a texture that lost the row size would pass unnoticed.
    ASSERT_GT(buffer->getStride(), packedSize);

    const SmartPtr<GraphicBufferTexture2DProperty> plain(new GraphicBufferTexture2DProperty);
    plain->setGraphicBuffer(buffer);
    expectPicture("graphic buffer", *plain, [this](Property& twin) { return readLevel(twin); });

    Texture2DNativeProperty native(false, 1, 1, 2, 2);
    native.setGraphicBuffer(buffer);
    expectPicture("native", native, [this](Property& twin) {
        // This kind refuses lock, so the buffer itself is taken from the copy. The guard holds it
        // locked until readRows has copied the rows.
        const auto taken = static_cast<Texture2DNativeProperty&>(twin).takeGraphicBuffer();
        const GraphicBufferLock lock(*taken);
        return readRows(lock.get(), taken->getRowSize(), packedSize);
    });

    const SmartPtr<Image::Image> image(new Image::Image(pictureSize, pictureSize, space, format));
    std::memcpy(image->getData(), expected.data(), expected.size());
    ImageTexture2DProperty imageTexture;
    imageTexture.setImage(image);
    expectPicture("image", imageTexture, [this](Property& twin) { return readLevel(twin); });

    // The first copy took the buffer away from this texture, so it is set again before it serves
    // as all six faces.
    plain->setGraphicBuffer(buffer);
    CubeMapTextureProperty cubeMap(1, 1, 2, 2, 2);
    cubeMap.setTextures(plain, plain, plain, plain, plain, plain);
    expectPicture("cube map", cubeMap, [this](Property& twin) {
        auto& faces = static_cast<CubeMapTextureProperty&>(twin);
        // Face 5 is the last one. All faces are the same texture, so one reading stands for them.
        const Texture2DProperty::Pixels pixels = faces.lock(5, 0);
        const Bytes bytes = readRows(pixels.data, pixels.rowSize, packedSize);
        faces.unlock(5, 0);
        return bytes;
    });

    // A direct texture refuses this colour space in its constructor, so there is nothing left to
    // compare.
    if (space == ColorConfig::Grayscale) {
        EXPECT_THROW(Texture2DDirectProperty(buffer, 1, 1, 2, 2, 2), Exception);
        return;
    }
    Texture2DDirectProperty direct(buffer, 1, 1, 2, 2, 2);
    expectPicture("direct", direct, [this](Property& twin) { return readLevel(twin); });
}

INSTANTIATE_TEST_SUITE_P(Formats, DecodedPicture,
                         testing::Values(std::pair(ColorConfig::RGBA, ColorConfig::Byte),
                                         std::pair(ColorConfig::RGB, ColorConfig::RGB565),
                                         std::pair(ColorConfig::Grayscale, ColorConfig::Byte)));

} // namespace
} // namespace Mirath::EngineModel
