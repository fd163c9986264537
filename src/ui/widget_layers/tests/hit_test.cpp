/*
 * Draws a scene of overlapping layers under three cameras and checks, at the pixels away from
 * edges, that the search for a layer finds the one whose colour is there. The fixture writes each
 * layer's number into the red channel, so the picture itself says what to expect. Layers that must
 * stay unseen are added after the seen ones, and the camera is set up before anything is drawn or
 * searched. Two more tests deal with the local points that a hit test hands out and with numbers
 * out of bounds.
 */
#include "ui/widget_layers/tests/layer_kit.h"

#include "core/math/rotations.h"
#include "core/math/transform.h"
#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

#include <limits>

namespace Mirath::UIEngine {
namespace {

using Math::axisQuaternion;

enum View { Perspective, Orthographic, OffCentre };

class LayerHits : public testing::TestWithParam<View> {
protected:
    static constexpr int side = 128;

    // Its number is in its colour.
    Layer add(const Vector3f& position, const Vector2f& size, const Vector3f& scale = {1, 1, 1},
              WidgetLayer* parent = nullptr) {
        const auto layer = stage.add<WidgetLayerImage>({}, size, parent);
        layers.push_back(layer);
        layer->setPosition(position);
        layer->setScale(scale);
        // The layer is in the list already, so the first one gets a red of 10 and 0 is left for
        // the background. Steps of ten leave room for rounding, and a byte is enough for 25
        // layers.
        layer->setColor(Image::Color(255, static_cast<unsigned char>(10 * layers.size()), 0, 0));
        return layer;
    }

    void addLayersThatAreSeen() {
        const Layer turned = add({30, 2, 0}, {50, 30});
        turned->setRotation(axisQuaternion(Vector3f(0, 0, 1), 0.5F));
        add({30, 10, 20}, {40, 12}, {1, -1, 1}, turned.get());
        add({5, 60, 0}, {70, 40})->setRotation(axisQuaternion(Vector3f(0.6F, 0.8F, 0), 1.0F));
        add({100, 4, 0}, {5000, 5000}, {0.004F, 0.004F, 0.004F});
        // Flat in z, so its transform has no inverse in space, but it still covers 14 by 20 and is
        // drawn.
        add({4, 4, 0}, {14, 20}, {1, 1, 0});
        const Layer round = add({70, 70, -40}, {50, 50});
        round->setGeometryGenerator(make<CircleGeometryGenerator>(Vector2f(0.5F, 0.5F), 200, 0.5F));
        round->setGeometryGeneratorParam(1);
        // It passes the camera: its far end is drawn, and what is behind would be mirrored into the window.
        add({0, 105, -400}, {40, 1500})->setRotation(axisQuaternion(Vector3f(1, 0, 0), 1.55F));
    }

    void addLayersThatAreNotSeen() {
        for (const Vector3f& scale :
             {Vector3f(0, 1, 1), Vector3f(1, 0, 1), Vector3f(0, 0, 1), Vector3f(0, 0, 0)})
            add({20, 20, 0}, {90, 90}, scale);
        // Turns the layer's x axis into the depth, so that it stands edge-on in the middle of the
        // window, which is 128 wide.
        add({64, 0, 0}, {90, 90})->setLocalTransform({{0, 0, 1, 0, 0, 1, 0, 0, -1, 0, 0, 0, 0, 0, 0, 1}});
        add({0, 0, 700}, {128, 128});
        const Layer hidden = add({0, 0, 0}, {128, 128});
        hidden->setVisibility(false);
        add({0, 0, 0}, {128, 128}, {1, 1, 1}, hidden.get());
    }

    void setUpCamera() {
        WidgetLayerCamera& camera = *stage.surface->getDefaultCamera();
        // The off-centre shift comes after the projection: 0.1 of a clip space 2 wide moves the
        // picture by 6.4 of 128 pixels. The orthographic view lays 128 units over 1.9 of those 2,
        // and its minus turns y downwards. The perspective view keeps the default camera.
        if (GetParam() == View::OffCentre)
            camera.setProjection(Math::translation({0.1F, -0.05F, 0}) * camera.getProjection());
        else if (GetParam() == View::Orthographic)
            camera.setProjection(Math::translation({0, 0, -1}) *
                                 Math::scaling({1.9F / side, -1.9F / side, -0.002F}));
    }

    LayerWindow stage{{.width = side, .height = side}};
    std::vector<Layer> layers;
};

TEST_P(LayerHits, TheLayerAtAPointIsTheOneWhoseColourIsThere) {
    stage.root().setSize({}); // it has no colour
    addLayersThatAreSeen();
    const std::size_t seenCount = layers.size();
    addLayersThatAreNotSeen();
    setUpCamera();
    const Picture picture = stage.draw();

    int points = 0;
    std::set<const WidgetLayer*> found;
    for (int y = 1; y < side - 1; ++y) {
        for (int x = 1; x < side - 1; ++x) {
            if (!picture.isAwayFromEdges(x, y))
                continue;
            // Rounds to the nearest ten: a red of 28 or 32 gives 3. Zero is the background, where
            // the search must find nothing.
            const int number = (picture.at(x, y)[0] + 5) / 10;
            const WidgetLayer* const drawn = number == 0 ? nullptr : layers.at(std::size_t(number - 1)).get();
            ASSERT_EQ(stage.root().getLayerAtPoint({float(x) + 0.5F, float(y) + 0.5F}), drawn)
                << x << ", " << y << " shows layer " << number;
            found.insert(drawn);
            ++points;
        }
    }
    EXPECT_GE(points, 10000);
    EXPECT_EQ(found.size(), seenCount + 1);
    EXPECT_NO_THROW(static_cast<void>(stage.root().getLayerAtPoint({64, 20}))) << "along the edge-on layer";
}

INSTANTIATE_TEST_SUITE_P(Cameras, LayerHits,
                         testing::Values(View::Perspective, View::Orthographic, View::OffCentre));

TEST(LayerPoints, AreGivenAlsoWhereTheyDoNotHit) {
    LayerWindow stage;
    const Layer layer = stage.add({10, 20}, {20, 20});
    layer->setScale(Vector2f(2, 2));
    Vector3f local;
    for (const bool use2D : {false, true}) {
        EXPECT_TRUE(layer->isRawPointOnLayer({30, 40}, local, use2D));
        EXPECT_LT(length(local - Vector3f(10, 10, 0)), 0.001);
        // The layer spans x from 10 to 50. A point 0.001 outside still counts as a hit, one 0.004
        // outside does not.
        EXPECT_TRUE(layer->isRawPointOnLayer({50.001F, 40}, use2D));
        EXPECT_FALSE(layer->isRawPointOnLayer({9.996F, 40}, use2D));
    }

    layer->setPosition(Vector3f(10, 20, 2 * LayersSurface::cameraDistance));
    // The layer is as far behind the camera as the window plane is before it. The line through
    // (34, 24) and the camera over (32, 32) meets it at (30, 40), which is (10, 10) in the layer:
    // no hit, but still a point.
    EXPECT_FALSE(layer->isRawPointOnLayer({34, 24}, local, false));
    EXPECT_LT(length(local - Vector3f(10, 10, 0)), 0.001);

    layer->setScale(Vector3f());
    EXPECT_FALSE(layer->isRawPointOnLayer({10, 20}, local, false));
    EXPECT_TRUE(std::isnan(local.x));
}

TEST(LayerBadInput, NumbersOutOfAllBoundsAreDrawnSearchedAndForgotten) {
    LayerWindow stage;
    const auto layer = stage.add<WidgetLayerImage>({8, 8}, {20, 20});
    stage.add<WidgetLayerImage>({4, 4}, {30, 8}, layer.get())->setColor(Image::Color(0xFF00FF00));
    layer->setChildrenClipping(true);
    const Picture before = stage.draw();

    constexpr float infinity = std::numeric_limits<float>::infinity();
    for (const float bad : {std::nanf(""), infinity, -infinity, 3e38F, -1e9F, 1e-30F}) {
        const std::pair<const char*, SmartPtr<Property>> values[] = {
            {"QESize", makeProperty(Vector2f(bad, bad))},
            {"QEScale", makeProperty(Vector3f(bad, 1, bad))},
            {"QEPosition", makeProperty(Vector3f(bad, 0, bad))},
            {"QERotation", makeProperty(Quaternionf(bad, 0, 0, bad))},
            {"QETextureRect", makeProperty(Vector4f(bad, 0, 1, bad))},
            {"QEOpacity", makeProperty(bad)},
        };
        for (const auto& [name, value] : values) {
            // The old property object is kept and put back, so the last picture shows whether
            // anything that the bad value led to has stayed behind.
            const SmartPtr<Property> good = layer->getProperty(name);
            layer->setProperty(name, value);
            stage.waitUntilDrawn();
            static_cast<void>(layer->getScreenBounds());
            static_cast<void>(stage.root().getLayerAtPoint({12, 12}));
            layer->setProperty(name, good);
            ASSERT_TRUE(samePicture(before, stage.draw())) << name << " " << bad;
        }
        EXPECT_NE(stage.root().getLayerAtPoint({bad, bad}), layer.get());
    }
}

} // namespace
} // namespace Mirath::UIEngine
