/*
 * Checks the scene model's textures without drawing: whom they tell of changes, how pixels and
 * patches reach their copies, and what they refuse. Most hand-over tests follow one path: a buffer
 * or patch is put on the application's texture, getCachedCopy or assign carries it to a copy, and
 * the copy is read. Pixels move instead of being duplicated, so the order of copies decides who
 * has them, and a repeated copy must neither bring them back nor erase them. Watches count
 * notifications since they were last asked, so each take also starts the next count. Refusals are
 * mostly compared by their full text.
 */
#include "scene_model/textures/texture_property.h"

#include "core/system/native_memory.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/tests/fakes.h"
#include "scene_model/textures/cube_map_texture_property.h"
#include "scene_model/textures/external_texture_2d_property.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "scene_model/textures/texture_2d_native_property.h"
#include "scene_model/textures/texture_2d_video_property.h"
#include "testing/engine/refusal.h"

#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <thread>

namespace Mirath::EngineModel {
namespace {

using Image::ColorConfig;
using System::refusalOf;
using Patch = Texture2DProperty::Patch;

// The defaults take four bytes a pixel, so a 10 by 10 buffer holds 400 bytes.
SmartPtr<GraphicBuffer> makeBuffer(uint32_t width, uint32_t height, uint32_t space = ColorConfig::RGBA,
                                   uint32_t format = ColorConfig::Byte) {
    return SmartPtr<GraphicBuffer>(new GraphicBufferRawMemory(width, height, space, format));
}

// A patch of the whole buffer.
Patch makePatch(int32_t x, int32_t y, uint32_t width, uint32_t height) {
    // First comes the place in the texture, then the left, top, right and bottom edges within the
    // buffer; right and bottom are exclusive.
    return {makeBuffer(width, height), x, y, 0, 0, int32_t(width), int32_t(height)};
}

// The left edges of the patches.
std::vector<int32_t> placesOf(const std::vector<Patch>& patches) {
    // Keeps the order of the patches, so tests that compare places also check the order of
    // uploading.
    std::vector<int32_t> places;
    for (const Patch& patch : patches)
        places.push_back(patch.originX);
    return places;
}

using Places = std::vector<int32_t>;

TEST(TextureProperty, TellsOfChangedSamplerStateOnly) {
    GraphicBufferTexture2DProperty texture;
    CachedPropertyWatch watch(texture);
    // These are the values a new texture has, so setting them again must stay silent.
    texture.setMinFilter(TextureFilter::Linear);
    texture.setMagFilter(TextureFilter::Linear);
    texture.setWrapType(TextureWrap::ClampToEdge, TextureWrap::ClampToEdge, TextureWrap::ClampToEdge);
    EXPECT_EQ(watch.take(), 0);
    texture.setMinFilter(TextureFilter::Nearest);
    // Only the third direction differs, which is enough for one notification. With the filter
    // above that makes two.
    texture.setWrapType(TextureWrap::ClampToEdge, TextureWrap::ClampToEdge, TextureWrap::Repeat);
    EXPECT_EQ(watch.take(), 2);
    // A listener that redraws at once must already find the cache invalid, or it would show the
    // old state.
    EXPECT_TRUE(watch.invalidatedFirst);

    texture.makeReadOnly();
    // Sampler setters on a read-only texture do nothing and do not throw, unlike setGraphicBuffer
    // and addPatch.
    texture.setWrapType(TextureWrap::Repeat, TextureWrap::Repeat, TextureWrap::Repeat);
    EXPECT_EQ(watch.take(), 0);
    EXPECT_EQ(texture.getWrapS(), TextureWrap::ClampToEdge);
}

TEST(TextureProperty, KnowsTheSizeOfATexel) {
    // Four channels of four bytes make 16. Depth16 has a fixed size of two bytes, whatever the
    // data type says.
    EXPECT_EQ(TextureProperty::getFormatSize(InternalFormat::RGBA, DataType::Float), 16U);
    EXPECT_EQ(TextureProperty::getFormatSize(InternalFormat::LuminanceAlpha, DataType::UnsignedByte), 2U);
    EXPECT_EQ(TextureProperty::getFormatSize(InternalFormat::Depth16, DataType::Float), 2U);
    EXPECT_EQ(refusalOf([] { (void)TextureProperty::getFormatSize(15, 0); }),
              "getFormatSize: Invalid internal format.");
    EXPECT_EQ(refusalOf([] { (void)TextureProperty::getFormatSize(InternalFormat::RGB, 10); }),
              "getDataTypeSize: Invalid data type.");
}

TEST(TexturePatch, UploadsWhatTheBufferHolds) {
    constexpr int32_t smallestInt = std::numeric_limits<int32_t>::min();
    constexpr int32_t largestInt = std::numeric_limits<int32_t>::max();
    const SmartPtr<GraphicBuffer> buffer = makeBuffer(10, 10);
    // The first four numbers are the patch's edges in a 10 by 10 buffer, placed at 100, 100. Four
    // zeros mean the whole buffer. A left edge of -3 moves the place to 103 and starts reading at
    // 0; a right edge of 20 is cut to 10, so from 8 two columns remain. The last case has a place
    // of 100 + 2147483648, which 32 bits cannot hold.
    const struct {
        int32_t left, top, right, bottom;
        Texture2DProperty::Region region;
    } CASES[] = {
        {2, 3, 6, 8, {100, 100, 2, 3, 4, 5}},
        {0, 0, 0, 0, {100, 100, 0, 0, 10, 10}},
        {-3, -1, 4, 5, {103, 101, 0, 0, 4, 5}},
        {8, 9, 20, 20, {100, 100, 8, 9, 2, 1}},
        {smallestInt,
         smallestInt,
         largestInt,
         largestInt,
         {100 - int64_t(smallestInt), 100 - int64_t(smallestInt), 0, 0, 10, 10}},
    };
    for (const auto& [left, top, right, bottom, expected] : CASES) {
        const auto region = Patch{buffer, 100, 100, left, top, right, bottom}.getUploadRegion();
        EXPECT_EQ(region.x, expected.x);
        EXPECT_EQ(region.y, expected.y);
        EXPECT_EQ(region.left, expected.left);
        EXPECT_EQ(region.top, expected.top);
        EXPECT_EQ(region.width, expected.width);
        EXPECT_EQ(region.height, expected.height);
    }
    // This patch starts at column 12 of a buffer ten wide, so nothing is left to upload. The next
    // one has no buffer at all.
    EXPECT_TRUE((Patch{buffer, 0, 0, 12, 0, 20, 5}.getUploadRegion().isEmpty()));
    EXPECT_TRUE(Patch().getUploadRegion().isEmpty());
}

TEST(GraphicBufferTexture, TakesItsFormatsFromLevel0) {
    GraphicBufferTexture2DProperty texture;
    CachedPropertyWatch watch(texture);
    // Level 1 is stored and told of, yet the formats stay unknown, since they are read from level
    // 0.
    texture.setGraphicBuffer(makeBuffer(50, 20), 1);
    EXPECT_EQ(watch.take(), 1);
    EXPECT_EQ(refusalOf([&] { (void)texture.getDataType(); }),
              "GraphicBufferTexture2DProperty::getDataType: NULL GraphicBuffer");
    EXPECT_EQ(refusalOf([&] {
                  texture.setGraphicBuffer(makeBuffer(4, 4, ColorConfig::RGBA, ColorConfig::Double));
              }),
              "GraphicBufferTexture2DProperty::setGraphicBuffer: "
              "Can`t use Image::ColorConfig::Format::Double image as texture");
    // The refused buffer is neither told of nor kept: level 0 is still empty in the next check.
    EXPECT_EQ(watch.take(), 0);
    EXPECT_EQ(refusalOf([&] { (void)texture.getInternalFormat(); }),
              "GraphicBufferTexture2DProperty::getInternalFormat: NULL GraphicBuffer");

    texture.setGraphicBuffer(makeBuffer(100, 40, ColorConfig::BGRA));
    EXPECT_EQ(watch.take(), 2);
    EXPECT_TRUE(watch.invalidatedFirst);
    // The internal format has no channel order, so BGRA becomes RGBA here and shows its order in
    // the data format alone.
    EXPECT_EQ(texture.getInternalFormat(), InternalFormat::RGBA);
    EXPECT_EQ(texture.getDataFormat(), DataFormat::BGRA);
    EXPECT_EQ(texture.getDataType(), DataType::UnsignedByte);
}

TEST(GraphicBufferTexture, HalvesTheSizeOfItsLevels) {
    GraphicBufferTexture2DProperty texture;
    for (std::size_t level = 0; level < 8; ++level)
        texture.setGraphicBuffer(makeBuffer(100, 3), level);
    // With a buffer on each level and no mipmap count, a level reports the size of its own buffer.
    EXPECT_EQ(texture.getWidth(3), 100U);
    // Given a count, sizes are computed by halving: 100 / 8 is 12 for level 3, and 3 / 128 would
    // be 0 for level 7 but is raised to 1.
    texture.setNumMipmaps(2);
    EXPECT_EQ(texture.getWidth(3), 12U);
    EXPECT_EQ(texture.getHeight(7), 1U);
    constexpr auto refused = "GraphicBufferTexture2DProperty::lock(): aMipNumber is not allowed!";
    // Levels run from 0 to 7. Asking for a width refuses with the same text as lock.
    EXPECT_EQ(refusalOf([&] { (void)texture.getWidth(8); }), refused);
    EXPECT_EQ(refusalOf([&] { (void)texture.lock(8); }), refused);
}

TEST(GraphicBufferTexture, HandsEachChangeToOneCopy) {
    GraphicBufferTexture2DProperty texture;
    texture.setGraphicBuffer(makeBuffer(8, 8));
    // This first copy takes the pixels, so the texture and any later clone of it have none.
    const SmartPtr<Property> twin = texture.getCachedCopy();
    auto& shown = *propertyCast<Texture2DProperty>(*twin);
    EXPECT_NE(shown.lock(0).data, nullptr);
    EXPECT_EQ(texture.lock(0).data, nullptr);
    EXPECT_EQ(propertyCast<Texture2DProperty>(*texture.clone())->lock(0).data, nullptr);

    for (const int32_t x : {1, 2, 3})
        texture.addPatch(makePatch(x, 0, 2, 2));
    // The first assign moves the three waiting patches. The second finds none and must leave those
    // in the copy alone, neither doubling nor dropping them.
    twin->assign(texture);
    twin->assign(texture);
    EXPECT_EQ(placesOf(shown.getPatches()), (Places{1, 2, 3}));
    EXPECT_EQ(placesOf(texture.getPatches()), Places());

    // What waited for the old picture does not spoil the new one.
    texture.addPatch(makePatch(4, 0, 2, 2));
    // A new buffer replaces the whole picture, so the patch at 4 is dropped, and so are 1, 2 and 3
    // in the copy. The patch at 5 comes after it and stays.
    texture.setGraphicBuffer(makeBuffer(8, 8));
    texture.addPatch(makePatch(5, 0, 2, 2));
    twin->assign(texture);
    EXPECT_EQ(placesOf(shown.getPatches()), Places{5});
    // It spans columns 4 to 7 and rows 0 to 1, which contains the waiting patch at columns 5 and
    // 6.
    texture.addPatch(makePatch(4, 0, 4, 2)); // covers it
    twin->assign(texture);
    EXPECT_EQ(placesOf(shown.getPatches()), Places{4});

    // Once uploaded, the texture keeps its formats and gives no pixels.
    shown.discardData();
    EXPECT_EQ(shown.lock(0).data, nullptr);
    shown.unlock(0);
    EXPECT_EQ(shown.getWidth(0), 8U);
    EXPECT_EQ(placesOf(shown.getPatches()), Places());
}

// A layer's picture goes from the application's texture to the layer's, and from there to the renderer's.
TEST(GraphicBufferTexture, PassesChangesOnThroughSeveralCopies) {
    GraphicBufferTexture2DProperty texture;
    GraphicBufferTexture2DProperty between;
    GraphicBufferTexture2DProperty shown;
    // The middle texture must pass on what it has just received, although nobody set anything on
    // it directly.
    const auto passOn = [&] {
        between.assign(texture);
        shown.assign(between);
    };
    // The second round shows that a new buffer gets through after patches, and that the patch at 1
    // is gone by then.
    for (const int32_t x : {1, 2}) {
        const auto buffer = makeBuffer(8, 8);
        texture.setGraphicBuffer(buffer);
        passOn();
        // The address is compared, not the content: the buffer itself travels through both copies.
        EXPECT_EQ(shown.lock(0).data, buffer->lock());
        texture.addPatch(makePatch(x, 0, 2, 2));
        passOn();
        EXPECT_EQ(placesOf(shown.getPatches()), Places{x});
    }
}

// One surface's thread marks the picture while another's has nothing left to tell of.
TEST(GraphicBufferTexture, IsOutOfDateForAllSurfacesAtOnce) {
    struct SlowCache final : FakeCache {
        void invalidate() override {
            // Runs the given function once, just before the cache is really marked invalid.
            // Emptying it first keeps a second invalidation from running it again.
            if (const auto run = std::exchange(meanwhile, {}))
                run();
            FakeCache::invalidate();
        }
        std::function<void()> meanwhile;
    };
    const RenderSide side;
    const RenderSide otherSide;
    GraphicBufferTexture2DProperty texture;
    const SmartPtr<SlowCache> cache(new SlowCache);
    texture.getPicture().setCache(cache);
    // Refreshing goes in two steps: from the application's texture to one side's copy, and from
    // that copy to the picture that side draws.
    const auto handOver = [&texture](const RenderSide& to) { return texture.getRefreshedCopy(to.getId()); };
    const auto show = [&](const RenderSide& on) { (void)handOver(on)->getRefreshedCopy(on.getId()); };
    // Both sides have shown the texture once before the change, and the cache is valid, so it is
    // the new buffer alone that can invalidate it.
    show(side);
    show(otherSide);
    cache->validate();

    texture.setGraphicBuffer(makeBuffer(8, 8));
    // Both copies know of the change before either passes it on. Whichever comes second may find
    // nothing left to tell.
    const SmartPtr<Property> twin = handOver(side);
    const SmartPtr<Property> otherTwin = handOver(otherSide);
    bool drawsOldPicture = false;
    std::thread other;
    cache->meanwhile = [&] {
        other = std::thread([&] {
            (void)otherTwin->getRefreshedCopy(otherSide.getId());
            // Once its refresh has returned, this side may draw, so the cache has to be invalid by
            // then, even if the other side is the one invalidating it.
            drawsOldPicture = cache->isValid();
        });
        // Gives the other thread time to get ahead if nothing holds it back. Joining here could
        // hang, as that thread may have to wait for this invalidation to end.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    };
    (void)twin->getRefreshedCopy(side.getId());
    // Joining orders the write to drawsOldPicture before the reading of it.
    other.join();
    EXPECT_FALSE(drawsOldPicture);
}

TEST(GraphicBufferTexture, HasItsPixelsWhenListenersHearOfThem) {
    struct Copier : System::Listener<Property*> {
        // Copies from within the notification. If the texture told its listeners before storing
        // the buffer, this copy would come out empty.
        void onNotify(Property* changed) override { copy.assign(*changed); }
        GraphicBufferTexture2DProperty copy;
    } copier;
    GraphicBufferTexture2DProperty texture;
    texture.addListener(&copier);
    const auto buffer = makeBuffer(8, 8);
    texture.setGraphicBuffer(buffer);
    EXPECT_EQ(copier.copy.lock(0).data, buffer->lock());
}

// The first copy takes the pixels; what else the texture says is for all.
TEST(GraphicBufferTexture, TellsThePictureOfEachCopyWhetherItHasMipmaps) {
    GraphicBufferTexture2DProperty texture;
    texture.setGraphicBuffer(makeBuffer(8, 8));
    texture.setGenerateMipmapsEnabled(true);
    // The second copy gets no pixels, but the mipmap setting must reach its picture all the same.
    for (int copy = 0; copy < 2; ++copy) {
        GraphicBufferTexture2DProperty shown;
        TextureProperty& picture = shown.getPicture();
        shown.assign(texture);
        // The picture learns of what was assigned to its texture when it takes the changes, so
        // this has to come before the check.
        picture.takeChanges();
        EXPECT_TRUE(picture.isGenerateMipmapsEnabled()) << copy;
    }
}

TEST(GraphicBufferTexture, ReadOnlyOnesAreFilledByTheirMakerAlone) {
    const auto texture = GraphicBufferTexture2DProperty::createReadOnly(makeBuffer(8, 8));
    GraphicBufferTexture2DProperty copy;
    // Copying from a read-only texture is allowed, and the copy can be changed afterwards. Writing
    // to the original is refused in each way tried below.
    copy.assign(*texture);
    EXPECT_EQ(copy.getWidth(0), 8U);
    copy.setGraphicBuffer(makeBuffer(4, 4));
    EXPECT_EQ(refusalOf([&] { texture->assign(copy); }), "Property is not copyable");
    EXPECT_EQ(refusalOf([&] { texture->setGraphicBuffer(makeBuffer(4, 4)); }),
              "GraphicBufferTexture2DProperty::setGraphicBuffer(): graphic buffer is not user modifiable");
    EXPECT_EQ(refusalOf([&] { texture->addPatch({makeBuffer(4, 4)}); }),
              "GraphicBufferTexture2DProperty::addPatch(): graphic buffer is not user modifiable");

    // Native and general textures are not assignable to each other, in either direction, although
    // both are 2D textures.
    Texture2DNativeProperty native(false, 0, 0, 2, 2);
    EXPECT_EQ(refusalOf([&] { native.assign(copy); }), "Bad cast, properties types mismatch");
    EXPECT_EQ(refusalOf([&] { copy.assign(native); }), "Bad cast, properties types mismatch");
}

TEST(ImageTexture, KeepsItsImageUntilItIsUploaded) {
    SmartPtr<Image::Image> image(new Image::Image(4, 2, ColorConfig::RGBA, ColorConfig::Byte));
    const WeakPtr<Image::Image> watched = image;
    ImageTexture2DProperty texture;
    texture.setImage(image);
    EXPECT_EQ(refusalOf([&] { texture.setImage(nullptr); }),
              "ImageTexture2DProperty::setImage error, - try to set invalid image");
    // The refused null has not displaced the image set before.
    EXPECT_EQ(texture.lock(0).data, image->getData());
    // From here on just the textures keep the image alive, which the weak pointer can observe.
    image.reset();

    const SmartPtr<Property> clone = texture.clone();
    EXPECT_STREQ(clone->getTypeName(), "Mirath::EngineModel::ImageTexture2DProperty");
    // The clone shares the image, so discarding it in one texture must not free it. It ends with
    // the last holder.
    texture.discardData();
    EXPECT_TRUE(watched.lock());
    propertyCast<Texture2DProperty>(*clone)->discardData();
    EXPECT_FALSE(watched.lock());
}

class CubeMap : public testing::Test {
protected:
    // Each call makes a texture and buffer of its own, so faces in these tests do not share
    // pixels.
    static SmartPtr<Texture2DProperty> makeFace(uint32_t width, uint32_t height) {
        const SmartPtr<GraphicBufferTexture2DProperty> face(new GraphicBufferTexture2DProperty);
        face->setGraphicBuffer(makeBuffer(width, height));
        return face;
    }

    // Five good faces and the given last one.
    void setFaces(uint32_t size, const SmartPtr<Texture2DProperty>& last) {
        cubeMap.setTextures(makeFace(size, size), makeFace(size, size), makeFace(size, size),
                            makeFace(size, size), makeFace(size, size), last);
    }

    CubeMapTextureProperty cubeMap{1, 1, 2, 2, 2};
};

// The checks build on each other: no faces at first, then a refused set, a good one, and a bad one
// that must not disturb the size.
TEST_F(CubeMap, TakesSixSquaresOfOneSize) {
    constexpr auto invalidSize = "CubeMapTextureProperty::setTextures: invalid size of texture";
    CachedPropertyWatch watch(cubeMap);
    EXPECT_EQ(refusalOf([&] { cubeMap.bufferChanged(); }),
              "Try to call CubeMapTextureProperty::bufferChanged() with no texture set. "
              "Use CubeMapTextureProperty::setTextures.");
    EXPECT_EQ(refusalOf([&] { setFaces(8, nullptr); }), "CubeMapTextureProperty::setTextures: NULL texture");
    // After the refusal above, the last face is still missing.
    EXPECT_EQ(refusalOf([&] { (void)cubeMap.getDataType(5); }),
              "CubeMapTextureProperty::getDataType: NULL texture");
    setFaces(8, makeFace(8, 8));
    // Six faces arrive, but listeners hear of one change.
    EXPECT_EQ(watch.take(), 1);
    EXPECT_EQ(cubeMap.getSize(0), 8U);
    EXPECT_EQ(refusalOf([&] { (void)cubeMap.getSize(1); }), "CubeMapTextureProperty::getSize: aMipNumber!=0");

    // Smaller faces are kept, but nobody may read eight rows from them.
    EXPECT_EQ(refusalOf([&] { setFaces(4, makeFace(4, 2)); }), invalidSize);
    EXPECT_EQ(watch.take(), 0);
    // The size remains 8 from the last good set, while face 5 is now 4 by 2. Reading 8 rows from
    // it would run past its end, so lock gives null.
    EXPECT_EQ(cubeMap.getSize(0), 8U);
    EXPECT_EQ(cubeMap.getTexture(5)->getHeight(0), 2U);
    EXPECT_EQ(cubeMap.lock(0, 0).data, nullptr);
    cubeMap.unlock(0, 0);
    // Faces are numbered 0 to 5.
    EXPECT_THROW((void)cubeMap.lock(6, 0), Exception);
}

TEST_F(CubeMap, HandsItsFacesToTheRenderSide) {
    setFaces(8, makeFace(8, 8));
    const SmartPtr<Property> twin = cubeMap.getCachedCopy();
    auto& shown = *propertyCast<CubeMapTextureProperty>(*twin);
    EXPECT_NE(shown.lock(5, 0).data, nullptr);
    shown.unlock(5, 0);
    // The faces' pixels went to the copy, so the application's cube map has none left.
    EXPECT_EQ(cubeMap.lock(5, 0).data, nullptr);

    // Copies that follow bring nothing old back.
    setFaces(16, makeFace(16, 16));
    twin->assign(cubeMap);
    // This changes no pixels. The next assign must carry the filter over and keep the faces that
    // the copy already has; assigning the copy to itself must not lose them either.
    cubeMap.setMinFilter(TextureFilter::Nearest);
    twin->assign(cubeMap);
    twin->assign(*twin);
    EXPECT_EQ(shown.getMinFilter(), TextureFilter::Nearest);
    // Sixteen rows of sixteen pixels at four bytes make 1024, so these are the new faces, not the
    // first ones of 8 by 8.
    EXPECT_EQ(shown.lock(5, 0).size, 16U * 16 * 4);
    shown.unlock(5, 0);

    shown.discardData();
    EXPECT_EQ(shown.lock(5, 0).data, nullptr);
    shown.unlock(5, 0);
}

TEST_F(CubeMap, TellsThePictureOfEachCopyWhetherItHasMipmaps) {
    cubeMap.setGenerateMipmapsEnabled(true);
    // Two rounds are needed because the first copy takes the faces, and the second must learn of
    // the mipmaps without them.
    for (int copy = 0; copy < 2; ++copy) {
        CubeMapTextureProperty shown(1, 1, 2, 2, 2);
        TextureProperty& picture = shown.getPicture();
        shown.assign(cubeMap);
        picture.takeChanges();
        EXPECT_TRUE(picture.isGenerateMipmapsEnabled()) << copy;
    }
}

TEST(TextureProperty, DropsWaitingPatchesThatNobodyWouldSee) {
    GraphicBufferTexture2DProperty general;
    Texture2DNativeProperty native(false, 1, 1, 2, 2);
    for (Texture2DProperty* const texture : std::initializer_list<Texture2DProperty*>{&general, &native}) {
        CachedPropertyWatch watch(*texture);
        texture->addPatch(makePatch(10, 10, 4, 4));
        texture->addPatch(makePatch(30, 10, 4, 4));
        // The edges at -1 lie outside the buffer, so the 6 by 6 pixels land at 9, 9 and reach to
        // 15. That covers the patch at 10, 10, which ends at 14, but not the one at 30.
        const Patch withMargin{makeBuffer(6, 6), 8, 8, -1, -1, 6, 6};
        texture->addPatch(withMargin);
        texture->addPatch(withMargin);
        // Each addPatch tells, even the one that merely replaces an equal patch. Of the four, two
        // are left: 30 and the later margin patch, whose origin is still 8.
        EXPECT_EQ(watch.take(), 4);
        EXPECT_EQ(placesOf(texture->getPatches()), (Places{30, 8}));
    }
    // Reading the patches above has taken them out of the texture.
    EXPECT_EQ(placesOf(native.getPatches()), Places());
}

TEST(TextureProperty, CountsThePixelsThatTheRendererHasUntilItEnds) {
    using System::NativeMemory;
    // The total covers the whole process, so the test compares differences.
    const int64_t before = NativeMemory::getTotal();
    auto texture = std::make_unique<GraphicBufferTexture2DProperty>();
    texture->setGraphicBuffer(makeBuffer(10, 10));
    const SmartPtr<Property> twin = texture->getCachedCopy(); // which ends later
    auto& picture = static_cast<Texture2DProperty&>(texture->getPicture());
    picture.takeChanges();
    // After discarding, the buffer's 10 * 10 * 4 = 400 bytes still count, as the renderer has them
    // now.
    picture.discardData();
    EXPECT_EQ(NativeMemory::getTotal(), before + 400);
    // The count must fall when the texture ends, although its copy is still alive.
    texture.reset();
    EXPECT_EQ(NativeMemory::getTotal(), before);
}

TEST(NativeTexture, PassesItsDrawingToTheRenderer) {
    Texture2DNativeProperty texture(false, 1, 1, 2, 2);
    const SmartPtr<Property> twin = texture.getCachedCopy();
    auto& shown = *propertyCast<Texture2DNativeProperty>(*twin);

    // The renderer draws no frame between these copies.
    texture.addPatch(makePatch(1, 1, 2, 2));
    twin->assign(texture);
    texture.setGraphicBuffer(makeBuffer(8, 4));
    twin->assign(texture);
    const SmartPtr<GraphicBuffer> latest = makeBuffer(16, 4);
    texture.setGraphicBuffer(latest);
    texture.addPatch(makePatch(3, 3, 2, 2));
    twin->assign(texture);
    // Nothing new is waiting, so this copy and the one onto itself must leave the latest buffer
    // and its patch in place.
    twin->assign(texture);
    twin->assign(*twin);

    EXPECT_FALSE(texture.takeGraphicBuffer());
    // Only the last buffer arrives; the 8 by 4 one was replaced before anyone took it. Taking it
    // hands it over, so a second try gives nothing.
    EXPECT_EQ(shown.takeGraphicBuffer(), latest);
    EXPECT_FALSE(shown.takeGraphicBuffer());
    EXPECT_EQ(placesOf(shown.getPatches()), Places{3});
    // Setting no buffer keeps the last known size.
    texture.setGraphicBuffer(nullptr);
    EXPECT_EQ(texture.getWidth(0), 16U);
    EXPECT_EQ(refusalOf([&] { (void)texture.lock(0); }),
              "Texture2DNativeProperty::lock() called - OBSOLETE AND REMOVED");
}

TEST(VideoTexture, PublishesTheVisiblePartOfEachFrame) {
    // The name given first creates the rectangle property. Without it there is none, as the last
    // check shows.
    Texture2DVideoProperty texture("QEVideoTextureRect", 1, 1, 2, 2);
    CachedPropertyWatch watch(texture);
    CountingListener<Property> rectListener;
    texture.getTextureRectProperty()->addListener(&rectListener);
    EXPECT_EQ(texture.getTextureRectProperty()->get(), Math::Vector4f(0, 0, 1, 1));

    // Upside down: y becomes 1 - y, and the lower half only.
    texture.updateTextureMatrix({1, 0, 0, 0, 0, -0.5F, 0, 1, 0, 0, 1, 0, 0, 0, 0, 1});
    EXPECT_EQ(texture.getTextureRectProperty()->get(), Math::Vector4f(0, 1, 1, 0.5F));
    EXPECT_EQ(rectListener.take(), 1);
    // A new matrix is told to listeners of the rectangle, not to those of the texture.
    EXPECT_EQ(watch.take(), 0);

    // A new frame tells listeners but leaves the cache valid; touch is what invalidates it.
    texture.textureUpdated();
    EXPECT_TRUE(watch.cache->isValid());
    EXPECT_EQ(watch.take(), 1);
    texture.touch();
    EXPECT_FALSE(watch.cache->isValid());
    EXPECT_EQ(Texture2DVideoProperty(1, 1, 2, 2).getTextureRectProperty(), nullptr);
}

TEST(ExternalTexture, IsItsName) {
    ExternalTexture2DProperty texture("first");
    const ExternalTexture2DProperty other("second");
    CachedPropertyWatch watch(texture);
    texture.assign(other);
    // The name is already the same, so this and the assignment after it tell nobody, which leaves
    // one notification.
    texture.assign(other);
    texture = other;
    EXPECT_EQ(watch.take(), 1);
    EXPECT_EQ(texture.getName(), "second");
}

} // namespace
} // namespace Mirath::EngineModel
