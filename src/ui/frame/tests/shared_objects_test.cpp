// What several surfaces show at once belongs to the application: it may change while each of them draws.

#include "platform/egl/driver_settings.h"
#include "renderer/caches/cache_creation.h"
#include "renderer/caches/fill_turn.h"
#include "renderer/caches/textures/render_texture_2d_cache.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "ui/frame/tests/stage.h"
#include "ui/widget_layers/tests/tinted.h"

namespace Mirath::UIEngine {

namespace {

using EngineModel::GraphicBufferTexture2DProperty;

// Tests objects that surfaces share while these are uploaded or changed. UploadBesideThreads holds
// a texture upload open on one surface's renderer with a FillTurn and checks a second surface
// meanwhile: its window keeps the last whole frame while it tries again, and a screenshot waits
// for the upload to end. SharedObjects gives layers of two surfaces the same weights, material,
// filter and picture, then changes them step by step while both draw. Verdicts come from comparing
// whole pictures, and frame counts from the watch of each stage.
constexpr int side = 32;

// One object of each kind that layers take copies of.
struct SharedObjects {
    SharedObjects() {
        filter->addFilterPass(pass);
        picture->setGraphicBuffer(makeFlat(8, 0));
    }

    Layer showOn(Stage& stage) const {
        Layer all = stage.add({0, 0}, {side, side});
        const auto layer = stage.addTile({0, 0, side, side}, blue, all.get());
        layer->setProperty("weights", weights);
        layer->addMaterial(material);
        layer->addFilter(filter);
        stage.addTile({0, 0, side / 2, side / 2}, Color(0xFFFFFFFF), all.get())->setTexture(picture);
        return all;
    }

    // Other values, of other sizes, and properties that come and go.
    void change(int step) const {
        // The length stays between 2 and 5001: step 1 gives 39 floats of 0.1, step 136 gives 5032
        // % 5000 + 2 = 34 floats of 0.6.
        const std::vector<float> values(std::size_t(2 + step * 37 % 5000), float(step % 10) / 10);
        weights->setArray(values);
        passWeights->setArray(values);
        material->setProperty("tint", makeProperty(Vector4f(float(step % 5) / 5, 0, 1, 1)));
        material->setProperty("more", make<Weights>(values));
        if (step % 3 == 0)
            material->removeProperty("more");
        // Steps 0, 4, 8 and so on set a new buffer of 8 to 12 pixels a side, the others patch it.
        // Offsets reach 3 and 2 at most, so a patch of 4 pixels ends at 7 and fits even the
        // smallest buffer.
        if (step % 4 == 0)
            picture->setGraphicBuffer(makeFlat(8 + step % 5, step));
        else
            picture->addPatch({makeFlat(4, step), step % 4, step % 3});
    }

    static SmartPtr<GraphicBuffer> makeFlat(int size, int step) {
        const SmartPtr<GraphicBuffer> buffer = makeBuffer(size, size);
        std::memset(buffer->lock(), step % 200 + 50, buffer->getSize());
        return buffer;
    }

    const SmartPtr<GraphicBufferTexture2DProperty> picture = make<GraphicBufferTexture2DProperty>();
    const Tinted tinted;
    const SmartPtr<Weights> weights = make<Weights>(std::vector{1.0F, 0.0F});
    const SmartPtr<Weights> passWeights = make<Weights>(std::vector{1.0F, 0.0F});
    const SmartPtr<Material> material = tinted.makeMaterial({0, 1, 0, 1});
    const SmartPtr<Filter> filter = make<Filter>();
    // Has to stay below tinted and passWeights: the initialiser uses both, and members are
    // initialised in order of declaration.
    const SmartPtr<FilterPass> pass = [this] {
        const SmartPtr<FilterPass> made = tinted.makePass({0, 0, 1, 1});
        made->setProperty("weights", passWeights);
        return made;
    }();
};

// A surface without a render thread, and one that uploads what both show for as long as the test says. The
// parameter is the driver's vendor, who decides how a part of a window is drawn.
struct UploadBesideThreads : testing::TestWithParam<const char*> {
    UploadBesideThreads() {
        fill(blue);
        stage.surface->setPartialUpdateEnabled(true);
        for (Stage* const shown : {&other, &stage}) {
            shown->addTile(place, Color(0xFFFFFFFF))->setTexture(picture);
            shown->waitUntilDrawn();
        }
    }

    void fill(Color color) const {
        Picture flat(8, 8);
        paint(flat, {0, 0, 8, 8}, color);
        const SmartPtr<GraphicBuffer> buffer = makeBuffer(8, 8);
        std::ranges::copy(flat.rgba, static_cast<uint8_t*>(buffer->lock()));
        picture->setGraphicBuffer(buffer);
    }

    // The picture gets its new colour first, then the turn is taken on the cache that the other
    // surface's renderer has for it. It stays open until the test resets upload.
    void beginUpload(Color color) {
        fill(color);
        auto& render = static_cast<GraphicsEngine::RenderOpenGL&>(*other.surface->getRender());
        upload.emplace(obtainCache(render, static_cast<EngineModel::Texture2DProperty&>(*picture)), render);
        upload->begin();
    }

    // The mark starts at y 50 and place ends at 28, so neither covers the other. Color(0) serves
    // where the stage has no mark.
    static Picture expect(Color color, Color markColor, int markLeft) {
        Picture expected(width, width);
        paint(expected, place, color);
        paint(expected, {markLeft, 50, markLeft + 8, 58}, markColor);
        return expected;
    }

    static constexpr int width = 160; // a part of it is drawn in tiles
    static constexpr Recti place{4, 4, 36, 28};
    const SmartPtr<GraphicBufferTexture2DProperty> picture = make<GraphicBufferTexture2DProperty>();
    // The driver settings are made inside this initialiser, before either surface exists, so both
    // surfaces start with the vendor of the parameter.
    Stage other{[] {
        platform::DriverSettings settings;
        settings.glVendor = GetParam();
        settings.bufferAge = 2;
        platform::setDriverSettings(settings);
        return SurfaceOptions();
    }()};
    Stage stage{{.width = width, .height = width, .drawing = Drawing::OnTimer}};
    // Declared last and so destroyed first: when an assertion leaves a test early, an open turn
    // ends before the surfaces go.
    std::optional<GraphicsEngine::FillTurn> upload;
};

// Names follow the position in the list. A third value would be called BufferAge again, and
// googletest refuses duplicate names.
INSTANTIATE_TEST_SUITE_P(, UploadBesideThreads, testing::Values("", "Qualcomm"),
                         [](const auto& vendor) { return vendor.index == 0 ? "AnyDriver" : "BufferAge"; });

TEST_P(UploadBesideThreads, KeepsTheWindowAsItIsUntilAWholeFrameIsDrawn) {
    const auto mark = stage.addTile({0, 50, 8, 58}, red);
    // The window has several buffers, of which each misses what was drawn into the others.
    const auto expectInAllBuffers = [&](Color color, int markLeft) {
        // Each colour differs from the one before, so each draw has a change to show, and the mark
        // ends up red as it began.
        for (const Color markColor : {blue, green, blue, red}) {
            mark->setColor(markColor);
            EXPECT_TRUE(samePicture(expect(color, markColor, markLeft), stage.draw()));
        }
    };
    expectInAllBuffers(blue, 0);
    Listener drawn;
    Listener frameEnd;
    stage.surface->addChangesDrawnListener(&drawn);
    stage.surface->setDrawFrameListener(&frameEnd);
    const std::atomic<int>& frames = stage.surface->watch->frames;
    const int framesBefore = frames;
    const Duration start = Duration::monotonicNow();
    beginUpload(green);
    mark->setPosition(Vector2f(40, 50));

    // The watch counts a frame before it is drawn, so tries that are given up count too. Six tries
    // in 15 ms or more take at least 2.5 ms each on average.
    ASSERT_TRUE(stage.vm.runUntil([&] { return frames >= framesBefore + 6; }, patience));
    EXPECT_GE(Duration::monotonicNow() - start, Duration::fromMilliseconds(15)) << "it tries without a pause";
    EXPECT_TRUE(samePicture(expect(blue, red, 0), stage.window.picture()));
    EXPECT_EQ(drawn.calls + frameEnd.calls, 0);

    upload.reset();
    ASSERT_TRUE(stage.hears(drawn));
    EXPECT_EQ(frameEnd.calls, 1);
    EXPECT_EQ(stage.window->lastFrame().damageRegion, (platform::WindowArea{0, 0, width, width}));
    EXPECT_TRUE(samePicture(expect(green, red, 40), stage.window.picture()));
    expectInAllBuffers(green, 40);
}

TEST_P(UploadBesideThreads, IsWaitedForByPictures) {
    for (const Color color : {red, green}) {
        beginUpload(color);
        // The turn has begun before this thread starts, so the shot below cannot get ahead of it.
        // The join comes before the next round, which uses upload again.
        std::thread uploading([&] {
            std::this_thread::sleep_for(20ms);
            upload.reset();
        });
        EXPECT_TRUE(
            samePicture(expect(color, Color(0), 0), shoot(stage.root(), {0, 0, width, width}, width, width)));
        uploading.join();
    }
}

TEST(SharedObjectsThreads, ChangeWhileTwoSurfacesDrawThem) {
    const SurfaceOptions options{.width = side, .height = side};
    const SharedObjects shared;
    Layer moved[2]; // from a surface that has ended
    {
        Stage former(options);
        for (Layer& layer : moved)
            layer = shared.showOn(former);
        former.waitUntilDrawn();
    }
    Stage first(options);
    Stage second(options);
    first.root().addLayer(moved[0]);
    second.root().addLayer(moved[1]);
    shared.showOn(first);
    shared.showOn(second);
    const auto hasDrawn = [](const Stage& stage) { return stage.surface->watch->frames >= 1000; };
    const Duration end = Duration::monotonicNow() + Duration::fromSeconds(30); // sanitizers are slow
    for (int step = 0; (!hasDrawn(first) || !hasDrawn(second)) && Duration::monotonicNow() < end; ++step) {
        shared.change(step);
        first.surface->forceSynchronization();
        second.surface->forceSynchronization();
    }
    // Both stages hold a moved group and then a new one, made from the same objects, so once the
    // changes stop their pictures have to match.
    EXPECT_TRUE(samePicture(first.draw(), second.draw()));
}

} // namespace

} // namespace Mirath::UIEngine
