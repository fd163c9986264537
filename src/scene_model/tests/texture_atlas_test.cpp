/*
 * Tests an atlas that shares one texture among many small rectangles. addRect() asks a packer for
 * a place and returns a key, which the other calls use to find the rectangle, and addPatch() cuts
 * an image to it before passing it to the texture. The packer comes from a factory registered for
 * the current thread, so registration has to precede the making of an atlas. The atlas either
 * creates its texture or takes one over, if its type is suitable.
 */
#include "scene_model/textures/texture_atlas.h"

#include "core/runtime/thread.h"
#include "scene_model/engine_model_manager.h"
#include "scene_model/textures/cube_map_texture_property.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "scene_model/textures/skyline_bin_packer.h"
#include "scene_model/textures/texture_2d_direct_property.h"
#include "scene_model/textures/texture_2d_native_property.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>

namespace Mirath::EngineModel {
namespace {

using Image::ColorConfig;
using System::refusalOf;

class TextureAtlasTest : public testing::Test {
protected:
    TextureAtlasTest() { registerFactory(SmartPtr<RectanglePackerFactory>(new SkylineBinPackerFactory)); }
    // Destroying the manager after each test keeps a factory, or its absence, from reaching the
    // next one.
    ~TextureAtlasTest() override { EngineModelManager::destroy(); }

    static void registerFactory(const SmartPtr<RectanglePackerFactory>& factory) {
        // The qualified name selects the manager for packer factories among the bases of
        // EngineModelManager.
        EngineModelManager::getInstance().Runtime::Manager<RectanglePackerFactory>::set(
            factory, Runtime::Thread::getCurrentThreadKey());
    }

    static SmartPtr<GraphicBuffer> makeImage(uint32_t width, uint32_t height, uint32_t space, uint8_t value) {
        SmartPtr<GraphicBuffer> image =
            TextureAtlas::createPatchBuffer(width, height, space, ColorConfig::Byte);
        // Fills bytes, not pixels: all channels get the same value.
        std::memset(image->lock(), value, image->getSize());
        return image;
    }
};

TEST_F(TextureAtlasTest, KeysTellWhereRectanglesLie) {
    TextureAtlas atlas(64, 64);
    EXPECT_TRUE(atlas.isEmpty());
    const TextureAtlas::Key first = atlas.addRect(32, 32);
    const TextureAtlas::Key second = atlas.addRect(32, 32);
    // The low 32 bits hold the width above the height, and x goes into the top 16 bits. A real
    // rectangle has a size, so its key cannot be the 0 that stands for failure.
    EXPECT_EQ(first, 32U << 16 | 32U);
    EXPECT_EQ(second, uint64_t(32) << 48 | first);
    // A Rect holds edges, not a size: 32 and 64 are left and right. Divided by the side of 64 they
    // become 0.5 and 1.
    EXPECT_EQ(atlas.getRect(second), (TextureAtlas::Rect{32, 0, 64, 32}));
    EXPECT_EQ(atlas.getTextureCoords(second), (Math::Rectangle{0.5F, 0, 1, 0.5F}));
    EXPECT_EQ(atlas.addRect(10, 40000), 0U);
    EXPECT_NE(atlas.addRect(64, 32), 0U);
    EXPECT_EQ(atlas.addRect(1, 1), 0U);
    // The bin is full after 64 x 32, so even one pixel was refused.
    EXPECT_TRUE(atlas.isFilled());

    EXPECT_TRUE(atlas.removeRect(first));
    EXPECT_FALSE(atlas.removeRect(first));
    // The key is made from place and size, so the same spot gives the same key again; an old key
    // may thus come to name a new rectangle.
    EXPECT_EQ(atlas.addRect(32, 32), first);
    atlas.clear();
    EXPECT_TRUE(atlas.isEmpty());
    EXPECT_EQ(atlas.getRect(first), TextureAtlas::Rect());
    EXPECT_EQ(atlas.getTextureCoords(first), Math::Rectangle());

    TextureAtlas tall(16, 64);
    EXPECT_NE(tall.addRect(12, 8), 0U);
    EXPECT_NE(tall.addRect(4, 8), 0U);
    EXPECT_NE(tall.addRect(4, 8), 0U);
    // The 8 x 24 rectangle lies at 4, 8. Its edges 4 and 12 are divided by the width of 16, but 8
    // and 32 by the height of 64.
    EXPECT_EQ(tall.getTextureCoords(tall.addRect(8, 24)), (Math::Rectangle{0.25F, 0.125F, 0.75F, 0.5F}));
}

TEST_F(TextureAtlasTest, PatchesStayInsideTheirRectangles) {
    const SmartPtr<GraphicBufferTexture2DProperty> texture(new GraphicBufferTexture2DProperty);
    texture->setGraphicBuffer(makeImage(64, 64, ColorConfig::RGBA, 0));
    TextureAtlas atlas(texture);
    (void)atlas.addRect(16, 16);
    // The rectangle added before occupies the left corner, so this one starts at x = 16.
    const TextureAtlas::Key key = atlas.addRect(16, 16);
    const SmartPtr<GraphicBuffer> large = makeImage(20, 20, ColorConfig::RGBA, 1);
    const SmartPtr<GraphicBuffer> small = makeImage(8, 8, ColorConfig::RGBA, 1);

    // The image is first cut to the 16 x 16 rectangle. A positive offset then skips that much of
    // it: 20 becomes 16, less 10 leaves 6. A negative one moves the patch inwards instead, so -3
    // starts at 3 and leaves at most 13. The offset -32768 has no positive counterpart in 16 bits.
    const struct {
        const SmartPtr<GraphicBuffer>& image;
        TextureAtlas::Offset offset;
        int64_t left, top, width, height; // what becomes of the rectangle; no width: nothing
    } CASES[] = {
        {small, {0, 0}, 0, 0, 8, 8},     {large, {0, 0}, 0, 0, 16, 16}, {small, {4, 6}, 0, 0, 4, 2},
        {large, {10, 3}, 0, 0, 6, 13},   {small, {-3, 0}, 3, 0, 8, 8},  {large, {-3, -16}, 3, 0, 0, 0},
        {large, {16, 0}, 0, 0, 0, 0},    {small, {0, 8}, 0, 0, 0, 0},   {large, {-32768, 0}, 0, 0, 0, 0},
        {large, {-3, -5}, 3, 5, 13, 11},
    };
    for (const auto& expected : CASES) {
        SCOPED_TRACE(testing::Message() << expected.image->getWidth() << " wide at " << expected.offset.x
                                        << ", " << expected.offset.y);
        // Drops the patch of the case before, so that the last entry, if there is one, belongs to
        // this case.
        texture->discardData();
        // An image that ends up wholly outside still counts as success; false is kept for a
        // missing image or an unknown key.
        EXPECT_TRUE(atlas.addPatch(key, expected.image, expected.offset));
        const auto patches = texture->getPatches();
        const auto region = patches.empty() ? Texture2DProperty::Region() : patches.back().getUploadRegion();
        ASSERT_EQ(region.isEmpty(), expected.width == 0);
        if (region.isEmpty())
            continue;
        EXPECT_EQ(region.x, 16 + expected.left);
        EXPECT_EQ(region.y, expected.top);
        EXPECT_EQ(region.width, expected.width);
        EXPECT_EQ(region.height, expected.height);
    }
    EXPECT_FALSE(atlas.addPatch(key, nullptr));
    EXPECT_FALSE(atlas.addPatch(key + 1, small));
}

TEST_F(TextureAtlasTest, MakesItsOwnTexture) {
    // Grayscale yields a GraphicBufferTexture2DProperty and RGBA, further down, a
    // Texture2DDirectProperty. A wrong choice makes the dynamic_cast throw.
    TextureAtlas gray(33, 7, ColorConfig::Grayscale, ColorConfig::Byte, 1, 0, 2, 2, 2);
    auto& alpha = dynamic_cast<GraphicBufferTexture2DProperty&>(*gray.getTexture());
    EXPECT_EQ(alpha.getMinFilter(), 1U);
    EXPECT_EQ(alpha.getMagFilter(), 0U);
    const Texture2DProperty::Pixels pixels = alpha.lock(0);
    const auto* bytes = static_cast<const uint8_t*>(pixels.data);
    // The rows are packed without padding, 33 x 7 = 231 bytes, and start out as zeros.
    EXPECT_EQ(pixels.size, 33U * 7U);
    EXPECT_EQ(std::count(bytes, bytes + pixels.size, 0), 33 * 7);

    TextureAtlas colored(32, 32, ColorConfig::RGBA, ColorConfig::Byte, 1, 1, 2, 2, 2);
    (void)colored.addRect(10, 10);
    const TextureAtlas::Key key = colored.addRect(4, 4);
    EXPECT_TRUE(colored.addPatch(key, makeImage(6, 3, ColorConfig::RGBA, 0xAB), {1, 1}));
    auto& direct = dynamic_cast<Texture2DDirectProperty&>(*colored.getTexture());
    // The 6 x 3 image is cut to 4 x 3, and the offset then skips one column and one row, leaving 3
    // x 2 pixels at x = 10. This checks the second of those rows: 12 bytes.
    const auto* row = static_cast<const uint8_t*>(direct.lock(0).data) + direct.getStride();
    EXPECT_EQ(std::count(row + 10 * 4, row + 13 * 4, 0xAB), 3 * 4);
    direct.unlock(0);
    // The texture refuses the patch; the atlas goes on.
    EXPECT_EQ(
        refusalOf([&] { colored.addPatch(key, makeImage(4, 4, ColorConfig::RGB, 0)); }),
        "Patch check error: GraphicBuffer color space is incompatible with the color space of a texture");
    // refusalOf() gives this text when the call went through, which shows that the atlas still
    // works after the refused patch.
    EXPECT_EQ(refusalOf([&] { (void)colored.getTexture(); }), "nothing was thrown");
}

TEST_F(TextureAtlasTest, RefusesWhatItCannotShare) {
    const auto refusal = [](const SmartPtr<TextureProperty>& texture) {
        return refusalOf([&] { TextureAtlas atlas(texture); });
    };
    EXPECT_EQ(refusal(nullptr), "TextureAtlas, Texture can not be null.");
    EXPECT_EQ(refusal(SmartPtr<TextureProperty>(new CubeMapTextureProperty(1, 1, 2, 2, 2))),
              "TextureAtlas, Invalid texture type.");
    EXPECT_EQ(refusal(SmartPtr<TextureProperty>(new Texture2DNativeProperty(false, 1, 1, 2, 2))),
              "nothing was thrown");
    // Registering null leaves the thread without a factory, and the constructor then has no packer
    // to work with.
    registerFactory(nullptr);
    EXPECT_EQ(refusalOf([] { TextureAtlas(8, 8); }),
              "TextureAtlas, the thread has no RectanglePackerFactory.");
}

} // namespace
} // namespace Mirath::EngineModel
