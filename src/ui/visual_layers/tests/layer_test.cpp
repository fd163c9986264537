/*
 * Builds small scenes, changes them through the widget layers and reads the drawn pixels back. The
 * cases cover generators that fail, programs and materials that come and go, properties that the
 * application puts over a layer's own, clipping by a stencil test, and a layer that moves to a
 * second window. Where a draw stands between two changes matters: without one, both are meant to
 * fall into the same frame. Painters and renderers are declared before the window that uses them,
 * so that they outlive it.
 */
#include "platform/log/log_capture.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/visual_layers/kinds/tests/picture_stage.h"
#include "ui/widget_layers/tests/tinted.h"

namespace pictures {
namespace {

// A disc, for parameters from 1 on.
struct FailingGenerator : CircleGeometryGenerator {
    // Compared with ==, which is exact here, since a float holds both 0 and 0.5 without rounding.
    static constexpr float returnsNothing = 0;
    static constexpr float throws = 0.5F;

    FailingGenerator() : CircleGeometryGenerator({0.5F, 0.5F}, 64, 0.5F) {}

    using CircleGeometryGenerator::generate;
    // The parameter only picks the outcome: 0 gives null, 0.5 throws, and the others give the disc
    // of parameter 1.
    SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current, float height,
                                float width) override {
        // Counted first, so that calls that fail count too.
        ++calls;
        if (parameter == throws)
            throw std::runtime_error("no shape today");
        if (parameter == returnsNothing)
            return {};
        return CircleGeometryGenerator::generate(1, current, height, width);
    }

    std::atomic<int> calls = 0;
};

// The order is that of the names in PrintTo, which uses the value as an index.
enum class Shaped { Image, Canvas, Clipping, Filtered };

void PrintTo(Shaped shaped, std::ostream* out) {
    constexpr const char* names[] = {"image", "canvas", "clipping", "filtered"};
    *out << names[int(shaped)];
}

// A red square of 32 pixels that gets its shape in one of four ways, and a later sibling.
class Generators : public testing::TestWithParam<Shaped> {
protected:
    // The member initializers have built the layer by now, so this sibling is drawn after it. If a
    // failing shape ended the frame early, its green would be missing.
    Generators() {
        stage.add<WidgetLayerImage>({56, 56}, {8, 8})->setColor(Color(0xFF00FF00));
        layer->setGeometryGenerator(generator);
    }

    // Initializes the last member and uses the painter and the stage, which must therefore be
    // declared above it. The result is the layer that gets the generator: one that draws by itself
    // or, for Clipping and Filtered, a parent that has only a red child to shape.
    Layer build() {
        if (GetParam() == Shaped::Canvas) {
            const auto canvas =
                stage.add<WidgetLayerBitmap>({0, 0}, {32, 32}, nullptr, CanvasFormat::RGBA8888);
            canvas->setRedrawListener(&painter);
            return canvas;
        }
        const Layer parent = GetParam() == Shaped::Image ? Layer() : stage.add({0, 0}, {32, 32});
        const auto image = stage.add<WidgetLayerImage>({0, 0}, {32, 32}, parent.get());
        image->setColor(Color(0xFFFF0000));
        if (GetParam() == Shaped::Image)
            return image;
        parent->setChildrenClipping(GetParam() == Shaped::Clipping);
        if (GetParam() == Shaped::Filtered) {
            const auto pass = make<FilterPass>(false);
            pass->setProperty("QEProgram",
                              makeProgram("uniform sampler2D QETexture;", "texture2D(QETexture, at)"));
            const auto filter = make<Filter>();
            filter->addFilterPass(pass);
            parent->addFilter(filter);
        }
        return parent;
    }

    // Two samples tell the shapes apart. The middle of pixel 1, 1 is 14.5 away from the centre on
    // each axis, 20.5 in all, so it is outside a disc of radius 16 but inside the square.
    [[nodiscard]] std::string drawShape(int left = 0) {
        const Picture picture = stage.draw();
        EXPECT_EQ(picture.at(60, 60), green);
        if (picture.at(left + 16, 16) != red)
            return "nothing";
        return picture.at(left + 1, 1) == red ? "square" : "disc";
    }

    CanvasPainter painter{flat(red)};
    const RecordingLibrary recording;
    LayerWindow stage;
    const SmartPtr<FailingGenerator> generator{new FailingGenerator};
    const Layer layer = build();
};

TEST_P(Generators, ThatFailCostOnlyTheShapeUntilTheNextGoodValue) {
    const platform::LogCapture log;
    layer->setGeometryGeneratorParam(FailingGenerator::returnsNothing);
    // Nothing was drawn before, so there is no earlier disc to keep; a plain square or nothing at
    // all are both accepted.
    EXPECT_NE(drawShape(), "disc");
    EXPECT_EQ(log.countWith("Generated geometry is null"), 1);
    layer->setGeometryGeneratorParam(1);
    EXPECT_EQ(drawShape(), "disc");

    layer->setGeometryGeneratorParam(FailingGenerator::throws);
    // The move must arrive although the new shape does not, and takes the last good disc along.
    // The layer then ends at column 52, short of the sibling at 56.
    layer->setPosition(Vector2f(20, 0));
    EXPECT_EQ(drawShape(20), "disc");
    layer->setGeometryGenerator({});
    EXPECT_EQ(drawShape(20), "square");
}

TEST_P(Generators, RestWhileTheLayerMovesAndFades) {
    layer->setGeometryGeneratorParam(1);
    EXPECT_EQ(drawShape(), "disc");
    // Read after the first draw, and the capture starts here too, so only what moving and fading
    // cause is counted.
    const int calls = generator->calls;
    platform::GlCallCapture capture;
    layer->setPosition(Vector2f(20, 0));
    EXPECT_EQ(drawShape(20), "disc");
    layer->setOpacity(0.5F);
    stage.waitUntilDrawn();
    EXPECT_EQ(generator->calls, calls);
    EXPECT_EQ(takeUploads(capture), std::multiset<std::string>());
}

INSTANTIATE_TEST_SUITE_P(Layers, Generators,
                         testing::Values(Shaped::Image, Shaped::Canvas, Shaped::Clipping, Shaped::Filtered));

TEST(LayerPrograms, AreGeneratedForExtraMaterialsAndComeBackWhenTheApplicationsIsRemoved) {
    LayerWindow stage;
    const auto layer = stage.add<WidgetLayerImage>({0, 0}, {32, 32});
    layer->setColor(Color(0xFFFF0000));
    // This program ignores the colour, so white shows that it runs, and red that the generated one
    // is back.
    layer->setProperty("QEProgram", makeProgram("", "vec4(1.0)"));
    EXPECT_EQ(stage.draw().at(9, 9), white);
    layer->removeProperty("QEProgram");
    EXPECT_EQ(stage.draw().at(9, 9), red);

    const auto extra = make<Material>();
    extra->setProperty(PROPERTY_NAME_COLOR, makeProperty(Vector4f(0, 1, 0, 1)));
    layer->addMaterial(extra);
    EXPECT_EQ(stage.draw().at(9, 9), green);
    // Written into the property itself, without another setProperty, so the change has to find its
    // own way to what is drawn.
    write(extra->getProperty(PROPERTY_NAME_COLOR), Vector4f(0, 0, 1, 1));
    EXPECT_EQ(stage.draw().at(9, 9), blue);
    extra->setProperty(PROPERTY_NAME_OPACITY, makeProperty(0.2F));
    extra->setProperty(PROPERTY_NAME_PREMULTIPLIED, makeProperty(false));
    // Opacity 0.2 gives an alpha of 255 * 0.2 = 51. Blue stays at 255 until it is premultiplied,
    // and is then 51 as well.
    EXPECT_EQ(stage.draw().at(9, 9), (Pixel{0, 0, 255, 51}));
    write(extra->getProperty(PROPERTY_NAME_PREMULTIPLIED), true);
    EXPECT_EQ(stage.draw().at(9, 9), (Pixel{0, 0, 51, 51})) << "a value that the program depends on";
    layer->removeMaterial(extra);
    EXPECT_EQ(stage.draw().at(9, 9), red);
}

// Its value gets as far as the partner.
struct Stuck : Mirath::EngineModel::TypedPropertyHolder<float> {
    explicit Stuck(bool copied) : copied(copied) {}
    // Copying works for the original alone: its clone throws when it is cloned in turn, so the
    // failure comes at the second handover.
    SmartPtr<Property> clone() const override {
        if (copied)
            throw std::runtime_error("stuck");
        return make<Stuck>(true);
    }
    const bool copied;
};

TEST(LayerPrograms, AreLeftAloneWhileTheMaterialsCannotFollow) {
    LayerWindow stage;
    const auto layer = stage.add<WidgetLayerImage>({0, 0}, {32, 32});
    const auto neighbour = stage.add<WidgetLayerImage>({40, 0}, {8, 8});
    for (int i = 0; i < 100; ++i) {
        const auto extra = make<Material>();
        extra->setProperty(PROPERTY_NAME_COLOR, makeProperty(Vector4f(0, 1, 0, 1)));
        layer->addMaterial(extra);
    }
    EXPECT_EQ(stage.draw().at(9, 9), green);

    const auto pass = make<FilterPass>(false);
    pass->setProperty("stuck", make<Stuck>(false));
    const auto filter = make<Filter>();
    filter->addFilterPass(pass);
    layer->addFilter(filter);
    // Removing index 0 each time leaves the last material of the list, which the end of the test
    // turns red.
    while (layer->getMaterialsCount() > 1)
        layer->removeMaterial(std::size_t(0));
    neighbour->setColor(Color(0xFF0000FF));
    const Picture picture = stage.draw();
    // The neighbour has changed in the same frame: the failure of one layer must not hold its
    // colour back, while the failed layer keeps the green it had.
    EXPECT_EQ(picture.at(44, 4), blue);
    EXPECT_EQ(picture.at(9, 9), green) << "nor can the filter";
    layer->removeFilter(filter);
    write(layer->getMaterial(0)->getProperty(PROPERTY_NAME_COLOR), Vector4f(1, 0, 0, 1));
    EXPECT_EQ(stage.draw().at(9, 9), red);
}

// A picture with alpha, a canvas and an OpenGL picture, clipped in the middle.
struct OwnMaterials : testing::Test {
    // Against an opaque blue, blending can be told from copying, because whatever is blended picks
    // up blue.
    OwnMaterials() {
        stage.surface->getDefaultCamera()->setClearColor(Color(0xFF0000FF));
        clip->setChildrenClipping(true);
        image->setImage(paintImage(1, 1, flat(faint)));
        canvas->setRedrawListener(&painter);
    }

    const RecordingLibrary recording;
    static constexpr Pixel faint{200, 100, 0, 128};
    CanvasPainter painter{flat({0, 100, 0, 128})};
    ColorRenderer renderer{faint};
    LayerWindow stage;
    // Half as high as its children, so the picture changes below row 32 when the clipping is lost.
    const Layer clip = stage.add({0, 0}, {64, 32});
    const SmartPtr<WidgetLayerImage> image = stage.add<WidgetLayerImage>({0, 0}, {20, 64}, clip.get());
    const SmartPtr<WidgetLayerBitmap> canvas =
        stage.add<WidgetLayerBitmap>({20, 0}, {20, 64}, clip.get(), CanvasFormat::RGBA8888);
    const SmartPtr<WidgetLayerOGL> drawn =
        stage.add<WidgetLayerOGL>({40, 0}, {20, 64}, clip.get(), &renderer, 0);
};

TEST_F(OwnMaterials, GetTheirPropertiesBackWhenTheApplicationsAreRemoved) {
    using namespace Mirath::EngineModel;
    const auto opaque = make<AlphaBlendProperty>();
    opaque->setAlphaBlendingEnabled(false);
    const auto texture = make<ImageTexture2DProperty>();
    texture->setImage(paintImage(1, 1, flat(white)));
    // Each of these takes the place of something that the layer has of its own and changes the
    // picture: the opaque blend keeps blue from showing through, and the fresh stencil test does
    // not clip.
    const std::pair<const char*, SmartPtr<Property>> cases[] = {
        {"QEAlphaBlend", opaque},
        {"QETexture", texture},
        {"stencil_test", make<StencilProperty>()},
        {"QEProgram", makeProgram("", "vec4(1.0)")},
    };
    const Picture own = stage.draw();
    for (const auto& [name, property] : cases) {
        for (const Layer& layer : std::initializer_list<Layer>{image, canvas}) {
            SCOPED_TRACE(testing::Message() << name << " of " << layer->getClassName());
            // Set and removed with no draw between them, which must leave the layer with its own
            // property and not with none.
            layer->setProperty(name, property);
            layer->removeProperty(name);
            EXPECT_EQ(stage.draw(), own) << "within one frame";
            // The same with a draw in between, which also proves that the property has an effect
            // at all.
            layer->setProperty(name, property);
            EXPECT_NE(stage.draw(), own);
            layer->removeProperty(name);
            EXPECT_EQ(stage.draw(), own);
        }
    }

    image->setProperty("QETexture", texture);
    stage.waitUntilDrawn();
    // The application's texture covers the new image, which must be remembered all the same, or
    // the removal would bring the faint one back.
    image->setImage(paintImage(1, 1, flat(red)));
    EXPECT_EQ(stage.draw().at(9, 9), white);
    image->removeProperty("QETexture");
    EXPECT_EQ(stage.draw().at(9, 9), red);
}

TEST_F(OwnMaterials, BlendWhereAskedForAndWhileTheyAreTranslucent) {
    const auto fade = [this](float opacity) {
        image->setOpacity(opacity);
        drawn->setOpacity(opacity);
    };
    const auto blend = [this](bool enabled) {
        image->setAlphaBlendingEnabled(enabled);
        drawn->setAlphaBlendingEnabled(enabled);
    };
    const auto expect = [this](Pixel color) {
        const Picture picture = stage.draw();
        for (const int x : {9, 49})
            EXPECT_TRUE(samePicture(Picture(1, 1, color), Picture(1, 1, picture.at(x, 9)), 2)) << x;
    };
    // The first round leaves the fade and the switch to one frame; the second draws the
    // translucent state before blending is turned off.
    for (const bool drawsBetween : {false, true}) {
        SCOPED_TRACE(drawsBetween);
        fade(0.5F);
        if (drawsBetween)
            stage.waitUntilDrawn();
        blend(false);
        // Half opacity blends although blending is off: alpha is 128 / 255 * 0.5 = 0.251, so red
        // is 200 * 0.251 = 50 and blue 255 * 0.749 = 191.
        expect({50, 25, 191, 255});
        fade(1);
        // Opaque and without blending, the pixel is copied with its alpha.
        expect(faint);
        blend(true);
        // Alpha is now 128 / 255 = 0.502, so red is 200 * 0.502 = 100 and blue 255 * 0.498 = 127.
        expect({100, 50, 127, 255});
    }
}

TEST(ClippedLayers, ShareOneStencilTestForAsLongAsTheyAreClipped) {
    LayerWindow stage;
    const Layer parent = stage.add({0, 0}, {32, 32});
    const auto addChild = [&] { return stage.add<WidgetLayerImage>({0, 0}, {64, 64}, parent.get()); };
    const SmartPtr<WidgetLayerImage> first = addChild();
    const SmartPtr<WidgetLayerImage> second = addChild();
    const auto getTest = [](WidgetLayer& layer) {
        return layer.getVisualLayer()->getDrawableCopy()->getMaterial()->getProperty("stencil_test");
    };
    for (const bool clips : {false, true, false, true}) {
        parent->setChildrenClipping(clips);
        stage.waitUntilDrawn();
        EXPECT_EQ(bool(getTest(*first)), clips);
        // Compares pointers, so two tests with equal contents would not do; while nothing clips,
        // both are null.
        EXPECT_EQ(getTest(*first), getTest(*second));
    }
}

TEST(ClippedLayers, LookTheSameInABatchingGroup) {
    LayerWindow stage;
    const Layer parent = stage.add({0, 0}, {32, 32});
    parent->setChildrenClipping(true);
    const auto group = make<Mirath::EngineModel::BatchingGroupProperty>(1);
    group->setBatchingGroupEnabled(true);
    // The children overlap from column 16 on and reach beyond the parent, so the picture depends
    // on their order and on the clipping: red up to column 16, then green up to 32.
    for (const auto& [x, color] : {std::pair(0.0F, 0xFFFF0000), {16.0F, 0xFF00FF00}}) {
        const auto child = stage.add<WidgetLayerImage>({x, 8}, {40, 40}, parent.get());
        child->setColor(Color(color));
        child->setProperty(PROPERTY_NAME_BATCHING_GROUP, group);
    }
    // Drawn before the camera turns batching on, as the reference for the batched picture.
    const Picture single = stage.draw();
    stage.surface->getDefaultCamera()->setProperty("QEBatchingEnabled", makeProperty(true));
    EXPECT_TRUE(samePicture(single, stage.draw()));
}

TEST(LayerLife, GoesOnOnAnotherSurfaceWhenItsOwnHasEnded) {
    const StartedEngine engine;
    CanvasPainter painter{flat(green)};
    SmartPtr<WidgetLayerImage> layer;
    {
        LayerWindow first;
        layer = first.add<WidgetLayerImage>({0, 0}, {32, 32});
        layer->setColor(Color(0xFFFF0000));
        first.add<WidgetLayerBitmap>({20, 20}, {8, 8}, layer.get(), CanvasFormat::RGBA8888)
            ->setRedrawListener(&painter);
        first.waitUntilDrawn();
        // Taken out while the window still lives; after the block, the pointer outside it keeps
        // the layer and its canvas.
        first.root().removeLayer(layer);
    }
    LayerWindow second;
    second.root().addLayer(layer);
    EXPECT_EQ(second.draw().at(9, 9), red);
    EXPECT_EQ(second.draw().at(24, 24), green) << "a canvas is drawn anew";
    // Changed after the move, to show that the layer reaches its new surface with more than the
    // state it brought along.
    layer->setColor(Color(0xFF0000FF));
    EXPECT_EQ(second.draw().at(9, 9), blue);
}

} // namespace
} // namespace pictures
