// What the synchronisation takes along, and what it costs.

#include "ui/widget_layers/tests/tinted.h"

#include "scene_model/graphic_buffers/graphic_buffer_image_wrap.h"
#include "testing/engine/allocation_count.h"
#include "ui/geometry/shapes/rect_geometry_generator.h"

#include <thread>

namespace Mirath::UIEngine {
namespace {

// Writes itself into a borrowed log each time it is synchronised, then does the ordinary work, so
// a test can see which layers a frame touched and how often. The log has to outlive the layer,
// which is why it is made before the stage.
struct Counted : WidgetLayerImage {
    explicit Counted(std::vector<WidgetLayer*>* log) : log(log) {}
    void syncWithVisualModel() override {
        log->push_back(this);
        WidgetLayerImage::syncWithVisualModel();
    }
    std::vector<WidgetLayer*>* log;
};

TEST(LayerFrames, OnlyALayerThatMovesIsSynchronisedAndItsNeighboursCostNothing) {
    std::vector<std::size_t> allocations;
    // The same frames are measured with 10 and with 1000 layers. The number of neighbours is the
    // difference between the two, so equal results mean that the cost does not grow with it.
    for (const int count : {10, 1000}) {
        std::vector<WidgetLayer*> synchronised;
        LayerWindow stage({.drawing = Drawing::OnTimer}); // so this thread does all of the frame
        for (int i = 0; i < count; ++i)
            stage.add<Counted>({float(i % 60), float(i / 60)}, {2, 2}, nullptr, &synchronised);
        stage.waitUntilDrawn();
        EXPECT_EQ(synchronised.size(), std::size_t(count));

        synchronised.clear();
        stage.waitUntilDrawn();
        EXPECT_TRUE(synchronised.empty());

        // The least of several frames: how often the message loop turns meanwhile is up to the machine.
        const Layer moved = stage.root().getLayer(5);
        allocations.push_back(SIZE_MAX);
        for (int frame = 0; frame < 12; ++frame) {
            synchronised.clear();
            const std::size_t before = getAllocationCount();
            moved->setPosition(Vector2f(float(frame), 40));
            moved->setOpacity(1);
            stage.waitUntilDrawn();
            allocations.back() = std::min(allocations.back(), getAllocationCount() - before);
            // One entry, although two setters ran: what changes within a turn is gathered into one
            // synchronisation.
            EXPECT_EQ(synchronised, std::vector{moved.get()});
        }
    }
    EXPECT_EQ(allocations[0], allocations[1]);
}

// Each frame asks which animations still move what transactions have written.
TEST(LayerFrames, AnAnimationWhosePassHasGoneCostsNothingWhileAnotherOneGlides) {
    std::vector<std::size_t> allocations;
    for (const std::string name : {"custom", "QEOpacity"}) { // layers have the second one too
        LayerWindow stage({.drawing = Drawing::OnTimer});
        const Layer layer = stage.add({}, {8, 8});
        std::vector<SmartPtr<FilterPass>> passes;
        // Both passes have a property of the same name, each in a filter of its own. The second
        // gets the animation and is taken away; the first stays and is moved by the transaction.
        for (int i = 0; i < 2; ++i) {
            passes.push_back(make<FilterPass>(false));
            passes[i]->setProperty(name, makeProperty(0.0F));
            const auto filter = make<Filter>();
            filter->addFilterPass(passes[i]);
            layer->addFilter(filter);
        }
        layer->addAnimation(makeAnimation(name, 1, longerThanAnyTest), passes[1]->getId());
        stage.waitUntilDrawn();
        // With its filter goes the pass that the hour-long animation was meant for, so the
        // animation is far from its end but has nothing left to move.
        layer->removeFilter(1);
        // Still open when the allocations are counted, so the write below glides from 0 to 1 over
        // an hour and keeps moving during the measured frames.
        const Animated transaction(longerThanAnyTest);
        write(passes[0]->getProperty(name), 1.0F);
        stage.waitUntilDrawn();

        allocations.push_back(countAllocationsOfFrame([&](int) { stage.waitUntilDrawn(); }));
    }
    EXPECT_EQ(allocations[0], allocations[1]);
}

TEST(LayerFrames, GettersAndHitTestsAllocateNothing) {
    LayerWindow stage;
    const Layer layer = stage.add({4, 4}, {20, 20}, stage.add({1, 1}, {40, 40}).get());
    const WidgetLayer loose;
    const std::string missing = "missing";
    const auto ask = [&] {
        Vector3f local;
        return std::tuple(layer->getPosition(), layer->getRotation(), layer->getScale(), layer->getOpacity(),
                          layer->getVisibilityMask(), layer->getProperty(missing),
                          layer->getProgramProperty(), layer->getGeometryGenerator(), layer->getTransition(),
                          layer->findLayerByName(missing), layer->findMaterialById(1),
                          layer->findFilterPassById(1), layer->getClippingDepth(), layer->getWorldTransform(),
                          layer->getScreenBounds(), layer->getParentBounds(), layer->getWeakThis(),
                          layer->getSurface(), loose.getSurface(), layer->hasActiveTransition(),
                          layer->isRawPointOnLayer({9, 9}, true), layer->hitsRawPoint({9, 9}, local),
                          stage.root().getLayerAtPoint({9, 9}));
    };
    ask(); // the shared empty pointers are made at their first use
    // The new scale changes the transform and the bounds, so the measured round cannot just repeat
    // the answers of the first. What the setter itself allocates falls before the count.
    layer->setScale(Vector2f(2, 2));
    const std::size_t before = getAllocationCount();
    ask();
    EXPECT_EQ(getAllocationCount(), before);
}

TEST(LayerFrames, APageFilledWhileItWasAwayIsShownAndReorderingGeneratesNothingBelow) {
    struct Generator : RectGeometryGenerator {
        Generator() : RectGeometryGenerator({0, 0}, {0, 0, 1, 1}, 1, 1) {}
        SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current, float height,
                                    float width) override {
            ++calls;
            return RectGeometryGenerator::generate(parameter, current, height, width);
        }
        int calls = 0;
    };
    LayerWindow stage({.drawing = Drawing::OnTimer});
    // A sibling that the page can be sent behind. Alone, the page would be at the back already and
    // the reordering would change nothing.
    stage.add({}, {});
    const Layer page = stage.add({}, {64, 64});
    // The handle keeps the page alive while it is away, and its child is added meanwhile.
    stage.root().removeLayer(page);
    const auto generator = make<Generator>();
    stage.add<WidgetLayerImage>({}, {8, 8}, page.get())->setGeometryGenerator(generator);
    stage.waitUntilDrawn();
    EXPECT_EQ(generator->calls, 0);

    stage.root().addLayer(page);
    EXPECT_EQ(stage.draw().at(4, 4), (Pixel{255, 255, 255, 255}));
    EXPECT_GT(std::exchange(generator->calls, 0), 0);
    stage.root().sendLayerToBack(page);
    stage.waitUntilDrawn();
    EXPECT_EQ(generator->calls, 0);
    generator->notifyGeometryChanged();
    stage.waitUntilDrawn();
    EXPECT_EQ(generator->calls, 1);
}

TEST(LayerFrames, AnotherThreadMayNotChangeAnAttachedLayer) {
    LayerWindow stage;
    const Layer layer = stage.add({}, {});
    stage.waitUntilDrawn();
    // The exception is caught on the thread that raises it, since one that left the thread
    // function would end the program. The join lets the thread finish before the layer and the
    // stage go.
    std::thread([&] { EXPECT_THROW(layer->setOpacity(0), Exception); }).join();
}

TEST(LayerCapture, RegionAndSizeAreTheLayersOwnUnlessGiven) {
    struct Listener : OnPropertyScreenshotListener {
        void onScreenshot(const SmartPtr<Property>& given) override { texture = given; }
        SmartPtr<Property> texture;
    } listener;
    LayerWindow stage;
    // The child starts at x = 10 and is 11 wide, so it reaches to 21, past the layer's 20.7. The
    // picture is 20 wide: its left half stays empty and its right half is filled.
    const Layer layer = stage.add({30, 30}, {20.7F, 10});
    stage.add<WidgetLayerImage>({10, 0}, {11, 10}, layer.get());
    stage.waitUntilDrawn();

    const auto image = make<Image::Image>(20U, 10U, Image::ColorConfig::RGBA, Image::ColorConfig::Byte);
    EngineModel::GraphicBufferImageWrap buffer(image);
    layer->makeScreenShot(&buffer, ScreenShotOptions());
    const auto* const pixels = static_cast<const uint8_t*>(image->getData());
    // Four bytes to a pixel and 20 pixels to a row: column 8 of row 5 begins at byte 432 and
    // column 11 at byte 444.
    EXPECT_EQ(pixels[4 * (5 * 20 + 8)], 0);
    EXPECT_EQ(pixels[4 * (5 * 20 + 11)], 255);

    layer->makeScreenShot(&listener, ScreenShotOptions());
    ASSERT_TRUE(stage.vm.runUntil([&] { return bool(listener.texture); }));
    const auto viewer = stage.add<WidgetLayerImage>({}, {20, 10});
    // The second picture is given a height of 5 and keeps the layer's own width. Stretched over
    // the viewer's 10 rows, its border still lies between columns 9 and 10.
    for (const auto& texture :
         {listener.texture, layer->makeScreenShot(Vector2i(-1, 5), ScreenShotOptions())}) {
        viewer->setTexture(texture);
        const Picture picture = stage.draw();
        EXPECT_EQ(picture.at(9, 5)[0], 0);
        EXPECT_EQ(picture.at(10, 5)[0], 255);
    }
}

} // namespace
} // namespace Mirath::UIEngine
