// What frames of many layers cost, counted: allocations, draw calls and notifications.

#include "platform/egl/driver_settings.h"
#include "platform/gles/call_capture.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "testing/engine/allocation_count.h"
#include "testing/engine/layer_contents.h"
#include "testing/gl_library.h"
#include "ui/base/pass_on.h"
#include "ui/frame/tests/stage.h"
#include "ui/frame/visual_logic.h"

namespace Mirath::UIEngine {

namespace {

constexpr int columns = 10;
constexpr int layerCount = columns * columns;
constexpr int side = 256;

// The first stands apart: partial redraw works in whole tiles.
Vector2i getPlace(int layer, int shift) {
    // Layers are 4 wide and stand 6 apart, so a shift of 1 lets no two of them overlap. Layer 0 is
    // at (0, 0), layer 1 at (166, 160) and layer 99 at (214, 214); the last ends at 218, inside
    // the 256 of the window.
    const int corner = layer == 0 ? 0 : 160;
    return {corner + layer % columns * 6 + shift, corner + layer / columns * 6};
}

// Image layers that share a texture and a batching group. The test's thread does all of each frame.
struct Crowd : Stage {
    Crowd() : Stage({.width = side, .height = side, .drawing = Drawing::OnTimer}) {
        setPicture(red);
        group->setBatchingGroupEnabled(true);
        for (int i = 0; i < layerCount; ++i) {
            layers.push_back(add<WidgetLayerImage>({}, {4, 4}));
            layers.back()->setTexture(texture);
            layers.back()->setProperty(PROPERTY_NAME_BATCHING_GROUP, group);
        }
        // Until here the layers have the same empty position. Now they take the places that
        // getExpected() paints for a shift of 0.
        move(layerCount, 0);
    }

    void setPicture(Color color) const {
        // The colour goes through paint() first, so the texels get the value that getExpected()
        // paints for the same colour. The layers share the texture, so one call recolours the
        // whole crowd.
        Picture pixel(1, 1);
        paint(pixel, {0, 0, 1, 1}, color);
        texture->setImage(zel_testing::paintImage(2, 2, zel_testing::flat(pixel.at(0, 0))));
    }
    void setBatching(bool enabled) const {
        surface->getDefaultCamera()->setProperty(PROPERTY_NAME_BATCHING_ENABLED, makeProperty(enabled));
    }
    void move(int count, int shift) const {
        for (int i = 0; i < count; ++i) {
            const Vector2i place = getPlace(i, shift);
            layers[std::size_t(i)]->setPosition(Vector2f(float(place.x), float(place.y)));
        }
    }

    // With the first `count` moved.
    [[nodiscard]] static Picture getExpected(Color color, int count, int shift) {
        Picture picture(side, side);
        for (int i = 0; i < layerCount; ++i) {
            const Vector2i place = getPlace(i, i < count ? shift : 0);
            paint(picture, {place.x, place.y, place.x + 4, place.y + 4}, color);
        }
        return picture;
    }

    const SmartPtr<EngineModel::ImageTexture2DProperty> texture{new EngineModel::ImageTexture2DProperty};
    const SmartPtr<EngineModel::BatchingGroupProperty> group{new EngineModel::BatchingGroupProperty(1)};
    std::vector<SmartPtr<WidgetLayerImage>> layers;
};

// Of a frame. `change` makes another picture each time.
template <typename Change>
std::size_t countAllocations(Crowd& crowd, Change change) {
    return zel_testing::countAllocationsOfFrame([&](int frame) {
        // The parity of the frame gives 0 or 1, so two frames in a row never set the same value.
        change(frame % 2);
        crowd.waitUntilDrawn();
    });
}

// The vertices of each draw call of the frame in which `change` leads to the expected picture. The first
// `count` have moved before.
template <typename Change>
std::vector<int> listDraws(Crowd& crowd, int count, Change change, const Picture& expected) {
    for (int frame = 0; frame < 4; ++frame) { // until all buffers of the window are known
        // The shifts are 0, 1, 0 and 0. The moved layers are thus back at their first places when
        // the capture begins, and a change that shifts them by 1 really moves them.
        crowd.move(count, frame < 3 ? frame % 2 : 0);
        crowd.waitUntilDrawn();
    }
    // Made after the last wait, so the draws of the frames above stay out of the list. The calls
    // are taken after the expected picture has appeared, when the frame in question has been
    // drawn.
    platform::GlCallCapture capture;
    change();
    EXPECT_TRUE(crowd.comesToShow(expected));
    std::vector<int> draws;
    // glDrawArrays takes mode, first and count: argument 0 tells the points apart and argument 2
    // is the number of vertices.
    for (const platform::GlCall& call : capture.take()) {
        if (call.is("glDrawArrays") && call.arguments[0].bits != GL_POINTS) // which only moves vertices
            draws.push_back(int(call.arguments[2].bits));
    }
    return draws;
}

void allowPartialRedraw() {
    // Both tests that use this call it before they make a Crowd and enable partial updates on its
    // surface.
    platform::DriverSettings driver;
    driver.glVendor = "Qualcomm";
    platform::setDriverSettings(driver);
}

} // namespace

TEST(FrameCost, AMovedFadedRecolouredOrAnimatedLayerAllocatesNothing) {
    if (!zel_testing::countsAllocations)
        GTEST_SKIP();
    for (const bool batching : {false, true}) {
        SCOPED_TRACE(batching);
        Crowd crowd;
        crowd.setBatching(batching);
        const auto moveFirst = [&crowd](int step) { crowd.move(1, step); };
        // The yardstick is a frame in which one layer moves, plus 50. The fixed cost of a frame is
        // thus allowed, but a single allocation for each of the 100 layers would exceed the limit.
        const std::size_t limit = countAllocations(crowd, moveFirst) + layerCount / 2;
        EXPECT_LT(countAllocations(crowd, [&](int step) { crowd.move(layerCount, step); }), limit);
        const auto fade = [&crowd](int step) {
            for (const auto& layer : crowd.layers)
                layer->setOpacity(step == 0 ? 0.4F : 0.6F);
        };
        EXPECT_LT(countAllocations(crowd, fade), limit);
        for (const auto& layer : crowd.layers) {
            // The property is there before the animation that names it. Both slides take an hour,
            // so they are still running while frames are counted.
            layer->setProperty("uniform", makeProperty(Vector3f()));
            for (const std::string& name : {PROPERTY_NAME_POSITION, std::string("uniform")})
                layer->addAnimation(makeSlide(Duration::fromHours(1), name));
        }
        // The change is empty because the running animations alone alter the frame. They are not
        // removed, so they also run during the count of the recolouring below.
        EXPECT_LT(countAllocations(crowd, [](int) {}), limit);

        const SmartPtr<Material> shared(new Material);
        // One colour property in one material serves the 100 layers, so a single set() recolours
        // them together.
        const auto color = SmartPtr<EngineModel::TypedPropertyHolder<Vector4f>>::make();
        shared->setProperty(PROPERTY_NAME_COLOR, color);
        for (const auto& layer : crowd.layers)
            layer->addMaterial(shared);
        EXPECT_LT(countAllocations(crowd, [&](int step) { color->set({float(step), 0, 0, 1}); }), limit);
    }
}

TEST(FrameCost, BatchingDrawsAllLayersAtOnceAndPartialRedrawOnlyTheMovedOne) {
    const zel_testing::RecordingLibrary library;
    allowPartialRedraw();
    // Each call makes its own Crowd, so no setting, buffer or position carries over from one
    // combination to the next.
    const auto drawsOf = [](bool batching, bool partial, int movingCount) {
        Crowd crowd;
        crowd.surface->setPartialUpdateEnabled(partial);
        crowd.setBatching(batching);
        return listDraws(
            crowd, movingCount, [&] { crowd.move(movingCount, 1); }, Crowd::getExpected(red, movingCount, 1));
    };
    // Without batching a layer is a draw call of 4 vertices, so this is a list of 100 fours. The
    // round brackets matter: braces would make a list of the two numbers 100 and 4.
    EXPECT_EQ(drawsOf(false, false, layerCount), std::vector(layerCount, 4));
    // Batched, a layer takes 6 vertices, as two separate triangles do, and the list has one entry
    // of 600.
    EXPECT_EQ(drawsOf(true, false, layerCount), std::vector{6 * layerCount});
    // Layer 0 moves far from the others, which begin at 160, so the redrawn area holds none of
    // them and a single layer's vertices remain.
    EXPECT_EQ(drawsOf(false, true, 1), std::vector{4});
    EXPECT_EQ(drawsOf(true, true, 1), std::vector{6});
}

TEST(FrameCost, PartialRedrawOfAFadeLeavesOutThoseThatDoNotFadeWithTheirParent) {
    const zel_testing::RecordingLibrary library;
    allowPartialRedraw();
    Crowd crowd;
    crowd.surface->setPartialUpdateEnabled(true);
    // Starts at 1: layer 0 keeps inheriting, so it alone vanishes when the root's opacity becomes
    // 0. The other 99 stay as they are and must not be drawn again.
    for (int i = 1; i < layerCount; ++i)
        crowd.layers[std::size_t(i)]->setInheritOpacity(false);
    Picture expected = Crowd::getExpected(red, 0, 0);
    paint(expected, {0, 0, 4, 4}, Color(0));
    EXPECT_EQ(listDraws(
                  crowd, 1, [&] { crowd.root().setOpacity(0); }, expected),
              std::vector{4});
}

// Each of them listens to what is drawn, so a refresh for each would take the square of their number.
TEST(FrameCost, WhatLayersShareReachesTheRendererOnceForAll) {
    // Declared before the crowd and so destroyed after it, which keeps the listener alive as long
    // as the crowd's properties may call it.
    struct Counter : System::Listener<Property*> {
        void onNotify(Property*) override { ++count; }
        int count = 0;
    } counter;
    Crowd crowd;
    crowd.waitUntilDrawn();
    const auto side = crowd.surface->getVisualLogic()->getRenderSide();
    // The listener sits on the twin of the twin, not on the property that the test changes, so it
    // counts what has been passed on from there.
    getTwin(getTwin(SmartPtr<Property>(crowd.texture), side), side)->addListener(&counter);
    getTwin(getTwin(SmartPtr<Property>(crowd.group), side), side)->addListener(&counter);

    for (const Color color : {green, blue}) {
        counter.count = 0;
        crowd.setPicture(color);
        crowd.group->notifyListeners();
        EXPECT_TRUE(samePicture(Crowd::getExpected(color, 0, 0), crowd.draw()));
        // One notification for the texture and one for the group. If each layer passed them on by
        // itself, the count would grow with the 100 layers.
        EXPECT_EQ(counter.count, 2);
    }
}

} // namespace Mirath::UIEngine
