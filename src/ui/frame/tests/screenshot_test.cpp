/*
 * Compares screenshots, into buffers and into textures, with pictures painted by hand and with the
 * window itself. The fixture gives each of its tests the same card inside a moved parent, and
 * expect() paints that card at a chosen offset and scale, so that a crop or an enlargement is just
 * another set of numbers. Requests that wait return a result or throw at once; queued ones are
 * answered through a Listener once the loop has turned. The last test covers what is refused, and
 * when.
 */
#include "ui/frame/tests/stage.h"
#include "ui/frame/visual_logic.h"

#include <climits>

namespace Mirath::UIEngine {

namespace {

// A red card of 32 by 24 with a green and a blue mark, inside a parent that is moved.
struct Screenshots : WithBothControllers {
    Screenshots() {
        stage.addTile({4, 2, 12, 8}, green, card.get());
        stage.addTile({20, 14, 30, 22}, blue, card.get());
    }

    // The card with its corner at (x, y).
    static Picture expect(int width, int height, int x, int y, int scale = 1) {
        Picture picture(width, height);
        // Marks are scaled first and moved afterwards. At scale 2 and x = -12 the green mark runs
        // from 4 * 2 - 12 = -4 to 12 * 2 - 12 = 12, so a part of it is outside the picture, as in
        // a crop.
        const auto mark = [&](const Recti& r, Color color) {
            paint(picture, {x + r.left * scale, y + r.top * scale, x + r.right * scale, y + r.bottom * scale},
                  color);
        };
        mark({0, 0, 32, 24}, red);
        mark({4, 2, 12, 8}, green);
        mark({20, 14, 30, 22}, blue);
        return picture;
    }

    // The order matters: parent and card are made from the stage, and the constructor's body then
    // adds the marks to the card.
    Stage stage{{.drawing = GetParam()}};
    const SmartPtr<WidgetLayer> parent = stage.add({6, 4}, {50, 50});
    // In the window the card's corner is at (6 + 2, 4 + 6) = (8, 10), the offset that the tests
    // expect there.
    const SmartPtr<Tile> card = stage.addTile({2, 6, 34, 30}, red, parent.get());
};
RUN_WITH_BOTH_CONTROLLERS(Screenshots);

// Four by four pixels whose memory can't be had.
struct LostBuffer : EngineModel::GraphicBufferRawMemory {
    explicit LostBuffer(uint32_t stride = 0)
        : GraphicBufferRawMemory(4, 4, Image::ColorConfig::RGBA, Image::ColorConfig::Byte), stride(stride) {}
    [[nodiscard]] void* lock() override { return nullptr; }
    [[nodiscard]] uint32_t getStride() const override { return stride; }
    const uint32_t stride;
};

// Shots of the camera have their rows in the opposite order to those of a layer. In a picture four
// rows high, row 0 is taken from row 3.
Picture upsideDown(const Picture& picture) {
    Picture turned = picture;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            turned.set(x, y, picture.at(x, picture.height - 1 - y));
    return turned;
}

} // namespace

TEST_P(Screenshots, NoTextureTakesGigabytes) {
    stage.waitUntilDrawn();
    const SmartPtr<VisualLogic> logic = stage.surface->getVisualLogic();
    // This size is 33177600 pixels and passes unchanged. The endless one is cut to 8192 by 4096,
    // or 33554432 pixels, which is 128 MiB at four bytes each.
    EXPECT_EQ(logic->limitToTextureSize({7680, 4320}), Vector2i(7680, 4320));
    EXPECT_EQ(logic->limitToTextureSize({1e30F, 1e30F}), Vector2i(8192, 4096));
}

TEST_P(Screenshots, BufferTextureAndWindowShowTheSame) {
    const Picture expected = expect(32, 24, 0, 0);
    EXPECT_TRUE(samePicture(expected, shoot(*card)));
    Listener listener;
    const SmartPtr<GraphicBuffer> buffer = makeBuffer(32, 24);
    card->makeScreenShot(listener.forBuffer(), buffer, ScreenShotOptions());
    card->makeScreenShot(listener.forTexture(), ScreenShotOptions());
    ASSERT_TRUE(stage.hears(listener, 2));
    EXPECT_TRUE(samePicture(expected, toPicture(*buffer)));
    const Picture window = stage.draw();
    EXPECT_TRUE(samePicture(expect(64, 64, 8, 10), window));

    const SmartPtr<Property> texture = card->makeScreenShot(ScreenShotOptions());
    // With the card hidden, a white tile of the same 32 by 24 at the same place shows the texture,
    // so the window must look as it did before.
    parent->setVisibility(false);
    const auto copy = stage.addTile({8, 10, 40, 34}, Color(0xFFFFFFFF));
    for (const SmartPtr<Property>& shown : {texture, listener.texture}) {
        copy->setTexture(shown);
        EXPECT_TRUE(samePicture(window, stage.draw()));
    }
}

// Nothing else sends the drawing to the GPU while the surface that made it rests.
TEST_P(Screenshots, ATextureShowsOnAnotherSurfaceAtOnce) {
    Stage other;
    Stage composing({.drawing = GetParam(), .offscreen = true});
    const auto copy = other.addTile({8, 10, 40, 34}, Color(0xFFFFFFFF));
    const auto composed = composing.addTile({0, 0, 32, 24}, blue);
    const auto show = [&](const SmartPtr<Property>& texture) {
        copy->setTexture(texture);
        return other.draw();
    };
    stage.waitUntilDrawn();
    // The copy lies on the other surface where the card lies on its own, so the same expected
    // picture serves for both.
    EXPECT_TRUE(samePicture(expect(64, 64, 8, 10), show(card->makeScreenShot(ScreenShotOptions()))));
    Listener listener;
    card->makeScreenShot(listener.forTexture(), ScreenShotOptions());
    ASSERT_TRUE(stage.hears(listener));
    EXPECT_TRUE(samePicture(expect(64, 64, 8, 10), show(listener.texture)));
    Picture expected(64, 64);
    paint(expected, {8, 10, 40, 34}, blue);
    EXPECT_TRUE(samePicture(expected, show(composed->makeScreenShot(ScreenShotOptions()))));
}

TEST_P(Screenshots, CropsShowTheAskedPart) {
    // The rectangle is 20 by 14, so the first shot is at scale 1 and the next at scale 2. The
    // third begins at (-4, -2), outside the card, which leaves an empty margin and puts the corner
    // at (4, 2).
    EXPECT_TRUE(samePicture(expect(20, 14, -6, -4), shoot(*card, {6, 4, 26, 18}, 20, 14)));
    EXPECT_TRUE(samePicture(expect(40, 28, -12, -8, 2), shoot(*card, {6, 4, 26, 18}, 40, 28)));
    EXPECT_TRUE(samePicture(expect(40, 30, 4, 2), shoot(*card, {-4, -2, 36, 28}, 40, 30)));

    WidgetLayer& camera = *stage.surface->getDefaultCamera();
    EXPECT_TRUE(samePicture(expect(64, 64, 8, 10), upsideDown(shoot(camera))));
    // The camera counts from the window's corner: 14 - 8 = 6 and 14 - 10 = 4 make this the same
    // part of the card as above.
    EXPECT_TRUE(samePicture(expect(20, 14, -6, -4), upsideDown(shoot(camera, {14, 14, 34, 28}, 20, 14))));
    EXPECT_TRUE(samePicture(expect(40, 28, -12, -8, 2), upsideDown(shoot(camera, {14, 14, 34, 28}, 40, 28))));
}

TEST_P(Screenshots, AClippingLayerClipsAsInTheWindow) {
    card->setChildrenClipping(true);
    // This tile begins at 32, where the card ends, so clipping must remove it entirely.
    stage.addTile({32, 0, 40, 30}, blue, card.get());
    for (const bool nested : {false, true}) {
        parent->setChildrenClipping(nested);
        EXPECT_TRUE(samePicture(expect(40, 30, 0, 0), shoot(*card, {0, 0, 40, 30}, 40, 30))) << nested;
    }
}

TEST(SimpleClipping, ClipsScreenshotsBeforeTheFirstFrameAsItDoesTheWindow) {
    Stage stage({.drawing = Drawing::OnTimer, .configuration{.simpleClipping = true}});
    const auto outer = stage.add({4, 8}, {30, 20});
    const auto inner = stage.add({10, 2}, {40, 10}, outer.get());
    outer->setChildrenClipping(true);
    inner->setChildrenClipping(true);
    stage.addTile({-20, -20, 70, 70}, red, inner.get());
    stage.addTile({50, 50, 54, 54}, green);
    Picture expected(64, 64);
    // The outer layer covers 4 to 34 by 8 to 28 and the inner one 14 to 54 by 10 to 20, of which
    // 14 to 34 by 10 to 20 is common. The green tile is outside both and must not be clipped.
    paint(expected, {14, 10, 34, 20}, red);
    paint(expected, {50, 50, 54, 54}, green);
    EXPECT_TRUE(samePicture(expected, shoot(stage.root(), {0, 0, 64, 64}, 64, 64)));
    EXPECT_TRUE(samePicture(expected, stage.draw()));
}

TEST_P(Screenshots, AnEmptyRectangleGivesAClearedPicture) {
    WidgetLayerCamera& camera = *stage.surface->getDefaultCamera();
    camera.setClearColor(blue);
    const Picture cleared(4, 4, {0, 0, 255, 255});
    // This rectangle has no width and the next no height. A layer's shot stays empty unless the
    // surface's colour is asked for, while the camera's has that colour even with clearing turned
    // off.
    EXPECT_TRUE(samePicture(Picture(4, 4), shoot(*card, {3, 3, 3, 9}, 4, 4)));
    EXPECT_TRUE(samePicture(cleared, shoot(*card, {3, 3, 9, 3}, 4, 4, {.useSurfaceClearColor = true})));
    camera.setClearColorEnabled(false);
    EXPECT_TRUE(samePicture(cleared, shoot(camera, {}, 4, 4)));

    for (WidgetLayer* const layer : std::initializer_list<WidgetLayer*>{card.get(), &camera})
        EXPECT_NO_THROW(shoot(*layer, {INT_MIN, INT_MAX, INT_MAX, INT_MIN}, 4, 4));
}

TEST_P(Screenshots, UnsuitableRequestsAreRefusedAndTheOthersGoOn) {
    Listener listener;
    const auto queue = [&](const SmartPtr<GraphicBuffer>& buffer) {
        card->makeScreenShot(listener.forBuffer(), buffer, ScreenShotOptions());
    };
    const SmartPtr<GraphicBuffer> rgb(
        new EngineModel::GraphicBufferRawMemory(4, 4, Image::ColorConfig::RGB, Image::ColorConfig::Byte));
    const std::string rest =
        "and format are not supported for screenshoting. User RGBA as space and Byte as format.";
    // The two calls word the refusal alike but for a space: two before "and" here, one when
    // queued.
    EXPECT_EQ(refusalOf([&] { card->makeScreenShot(rgb.get(), {}); }), "Your buffer space  " + rest);
    EXPECT_EQ(refusalOf([&] { queue(rgb); }), "Your buffer space " + rest);

    // A row of four RGBA pixels needs 16 bytes, more than the 12 given here.
    const SmartPtr<GraphicBuffer> shortRows(new LostBuffer(12));
    const SmartPtr<GraphicBuffer> tooWide = makeBuffer(int(stage.surface->getMaxTextureSize()) + 1, 1);
    for (const SmartPtr<GraphicBuffer>& buffer : {shortRows, tooWide}) {
        EXPECT_ANY_THROW(card->makeScreenShot(buffer.get(), {}));
        EXPECT_ANY_THROW(queue(buffer));
    }
    const SmartPtr<GraphicBuffer> lost(new LostBuffer);
    EXPECT_ANY_THROW(card->makeScreenShot(lost.get(), {}));
    // The memory is locked only when the request is served. Its failure must neither call the
    // listener nor stop the good request queued behind it, hence the single call below.
    EXPECT_NO_THROW(queue(lost)); // nobody knows yet
    queue(makeBuffer(4, 4));
    EXPECT_TRUE(samePicture(expect(64, 64, 8, 10), stage.draw()));
    EXPECT_TRUE(stage.hears(listener));
    EXPECT_EQ(listener.calls, 1);

    stage.surface->suspend();
    // The state is checked before the buffer, which is unsuitable as well.
    EXPECT_EQ(refusalOf([&] { queue(rgb); }), "Can`t shot widget in suspend state");
    stage.surface->destroy();
    // After destroy() even an unsuitable buffer is accepted without a word, and the waiting call
    // returns no texture.
    EXPECT_NO_THROW(queue(rgb));
    EXPECT_FALSE(card->makeScreenShot(ScreenShotOptions()));
}

} // namespace Mirath::UIEngine
