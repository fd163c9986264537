// Layers whose surface has ended come onto others, and go on there as if nothing had happened.

#include "core/math/rotations.h"
#include "core/math/transform.h"
#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/visual_layers/kinds/tests/picture_stage.h"
#include "ui/widget_layers/kinds/widget_layer_skeleton.h"
#include "ui/widget_layers/kinds/widget_layer_text.h"
#include "ui/widget_layers/tests/tinted.h"

namespace pictures {
namespace {

constexpr int cell = 24;
constexpr int columns = 4;
// Four by four cells of 24 pixels, 96 on a side, more than enough for the eleven exhibits.
constexpr int side = cell * columns;

// Red on one diagonal and blue on the other, so flipping it either way swaps the colours.
SmartPtr<Mirath::Image::Image> makePicture() {
    return paintImage(2, 2, [](int x, int y) { return x == y ? red : blue; });
}

SmartPtr<Bone> makeTurnedBone(float angle) {
    const SmartPtr<Bone> bone(new Bone(0, "bone"));
    // Comes before the turn, so that the turn is a departure from the bind pose and reaches the
    // matrices of the skin.
    bone->setupBindPose();
    bone->setLocalTransform(Mirath::Math::rotation(axisQuaternion(Mirath::Math::Axis::Z, angle)));
    return bone;
}

// A layer of each kind, each in a cell of its own, and with all that belongs to a surface.
struct Exhibits {
    // The order decides the cell of each layer. Two objects of this type therefore have the same
    // kinds in the same places, and their pictures can be compared.
    Exhibits() {
        const auto image = add<WidgetLayerImage>();
        image->setImage(makePicture());
        addTo<WidgetLayerImage>(*image)->setNinePatchImage(makeFrame());
        add<WidgetLayerBitmap>(CanvasFormat::RGBA8888)->setRedrawListener(&painter);
        const auto text = add<WidgetLayerText>();
        text->setText("bdh");
        text->setTextSelection(0, 1);
        add<WidgetLayerOGL>(&renderer, 0);
        add<WidgetLayerVideo>(&film);

        const auto clipping = add<WidgetLayer>();
        clipping->setChildrenClipping(true);
        clipping->setGeometryGenerator(generator);
        clipping->setGeometryGeneratorParam(1);
        addTo<WidgetLayerImage>(*clipping)->setImage(makePicture());

        const auto skeleton = add<WidgetLayerSkeleton>();
        skeleton->setSkeleton(makeTurnedBone(0.8F));
        addTo<WidgetLayerImage>(*skeleton)->setProperty("QEProgram", skinned);

        // Two filters of three passes each, alike but for the first pass, whose content is
        // declared static in one of them.
        for (const bool isStatic : {false, true}) {
            const auto filtered = add<WidgetLayerImage>();
            filtered->setImage(makePicture());
            const auto filter = make<Filter>();
            for (const float tint : {0.2F, 0.5F, 0.8F})
                filter->addFilterPass(tinted.makePass({tint, 1 - tint, 0, 1}));
            filter->getFilterPass(0)->setStaticContentEnabled(isStatic);
            filtered->addFilter(filter);
        }

        const auto painted = add<WidgetLayerImage>();
        painted->addMaterial(tinted.makeMaterial({1, 1, 0, 1}));

        const auto camera = add<WidgetLayerCamera>();
        camera->setClearColorEnabled(false);
        WidgetLayerCamera::setupScreenCamera(camera, {0, 0, side, side}, {side - cell, 0, side, cell},
                                             LayersSurface::cameraDistance);
    }

    template <typename Kind, typename... Arguments>
    SmartPtr<Kind> add(const Arguments&... arguments) {
        // Goes into the list but onto no surface yet, which is left to showOn. Place 5 is column 1
        // of row 1 and so at (24, 24). The size of 22 leaves a gap of two pixels to the next cell.
        const SmartPtr<Kind> layer(new Kind(arguments...));
        const auto place = int(layers.size());
        layer->setPosition(Vector2f(float(place % columns * cell), float(place / columns * cell)));
        layer->setSize({cell - 2, cell - 2});
        layers.push_back(layer);
        return layer;
    }
    template <typename Kind>
    static SmartPtr<Kind> addTo(WidgetLayer& parent) {
        const SmartPtr<Kind> child(new Kind);
        // At (4, 4) with 18 pixels on a side, the child ends exactly at the edge of its parent of
        // 22.
        child->setPosition(Vector2f(4, 4));
        child->setSize({cell - 6, cell - 6});
        parent.addLayer(child);
        return child;
    }

    // Every `step`th from `first` on.
    Picture showOn(LayerWindow& stage, std::size_t first = 0, std::size_t step = 1) {
        // With a step of 2, the first values 0 and 1 share out all layers between two windows.
        for (std::size_t i = first; i < layers.size(); i += step)
            stage.root().addLayer(layers[i]);
        return stage.draw();
    }

    CanvasPainter painter{flat(green)};
    ColorRenderer renderer{red};
    ColorVideo film{red};
    const Tinted tinted;
    const SmartPtr<GeometryGenerator> generator{new CircleGeometryGenerator({0.5F, 0.5F}, 12, 0.5F)};
    // Turns two elements of the first bone matrix into red and green. A bone that is not turned
    // would give 1 and 0, so a lost turn changes the colour.
    const SmartPtr<Property> skinned =
        makeProgram("uniform vec4 QEMatrixes[3];", "vec4(QEMatrixes[0].x, QEMatrixes[1].x, 0.0, 1.0)");
    // The last member, so these references are dropped before the painter, renderer and film end.
    std::vector<Layer> layers;
};

using NextSurface = testing::TestWithParam<Drawing>;

TEST_P(NextSurface, ShowsWhatLayersShowThatWereMadeThere) {
    const SurfaceOptions options{.width = side, .height = side, .drawing = GetParam()};
    // Made first and so ended last, after all layers and windows. It spans the times in which no
    // window exists.
    const StartedEngine engine;
    Exhibits moving;
    Exhibits fresh;
    {
        // Gives the layers a surface to have lived on. It ends with this block, while the layers
        // stay.
        LayerWindow first(options);
        static_cast<void>(moving.showOn(first));
    }
    {
        // Layers that shared one surface now part, those with even places to one window and those
        // with odd places to the other. Each half is compared with layers that have never been
        // anywhere else.
        LayerWindow next[2]{LayerWindow(options), LayerWindow(options)};
        LayerWindow other[2]{LayerWindow(options), LayerWindow(options)};
        for (const std::size_t i : {0, 1})
            EXPECT_TRUE(samePicture(fresh.showOn(other[i], i, 2), moving.showOn(next[i], i, 2))) << i;
        for (ColorRenderer* const renderer : {&fresh.renderer, &moving.renderer})
            renderer->show(green);
        // The OpenGL layer has place 3, which is odd, so window 1 is the one that has to follow
        // the renderers.
        EXPECT_TRUE(samePicture(other[1].draw(), next[1].draw())) << "the renderer draws on";
    }
    // The reference for all rounds. Its renderer begins with green, which the moving one shows by
    // now.
    Exhibits last;
    last.renderer.show(green);
    LayerWindow expected(options);
    const Picture picture = last.showOn(expected);
    for (int round = 0; round < 10; ++round) {
        {
            // Takes the layers and ends without having drawn them. They must not count as settled
            // there, or the next window would show them incompletely.
            LayerWindow brief(options); // ends before its first frame
            for (const Layer& layer : moving.layers)
                brief.root().addLayer(layer);
        }
        LayerWindow next(options);
        ASSERT_TRUE(samePicture(picture, moving.showOn(next))) << round;
    }
}

TEST_P(NextSurface, GivesAnOpenGLLayerAnotherSize) {
    const StartedEngine engine;
    ColorRenderer renderer{red};
    const auto layer = make<WidgetLayerOGL>(&renderer, 0);
    // One layer passes through both windows. The pixel at size - 1 is its last, (15, 15) and then
    // (31, 31), and the new colour rules out the old picture.
    for (const auto& [size, color] : {std::pair(16, red), {32, green}}) {
        LayerWindow stage({.drawing = GetParam()});
        layer->setSize({float(size), float(size)});
        renderer.show(color);
        stage.root().addLayer(layer);
        EXPECT_EQ(stage.draw().at(size - 1, size - 1), color);
    }
}

// The order matters, as animate uses the number to pick the slot of the animation.
enum class Tint { OfLayer, OfMaterial, OfPass };

// The uniform "tint", which all layers share that have been given it.
struct SharedTint {
    explicit SharedTint(Tint kind) : kind(kind) {
        // The pass belongs to the filter only for this kind. The filter exists for the others too,
        // but they do not add it to a layer.
        if (kind == Tint::OfPass)
            filter->addFilterPass(pass);
    }

    Layer addLayer(LayerWindow& stage, float x) const {
        const auto layer = stage.add<WidgetLayerImage>({x, 0}, {16, 16});
        if (kind == Tint::OfPass) {
            layer->addFilter(filter);
        } else if (kind == Tint::OfMaterial) {
            layer->addMaterial(material);
        } else {
            layer->setProperty("QEProgram", tinted.flat);
            // The property object of the material itself, not a new one, so all layers of this
            // kind begin with the same one.
            layer->setProperty("tint", material->getProperty("tint"));
        }
        return layer;
    }
    [[nodiscard]] Picture animate(LayerWindow& stage, const Layer& layer, const Vector4f& end) const {
        using Animations::CustomPropertyAnimation;
        const auto animation =
            make<CustomPropertyAnimation<Animations::PropertyAnimationT<Vector4f>>>("tint");
        animation->setEndValue(end);
        animation->setDuration(ms(1));
        const uint32_t slots[] = {0, material->getId(), pass->getId()};
        // Slot 0 means the layer's own properties, the others name the material or the pass by its
        // id.
        layer->addAnimation(animation, slots[int(kind)]);
        return drawAtRest(stage, {layer});
    }

    const Tint kind;
    // Has to stand before material, pass and filter, as the first two are made from it.
    const Tinted tinted;
    const SmartPtr<Material> material = tinted.makeMaterial({1, 0, 0, 1});
    const SmartPtr<FilterPass> pass = tinted.makePass({1, 0, 0, 1});
    const SmartPtr<Filter> filter = make<Filter>();
};

TEST_P(NextSurface, KeepsWhatAnimationsHaveReached) {
    const SurfaceOptions options{.drawing = GetParam()};
    const StartedEngine engine;
    for (const Tint kind : {Tint::OfLayer, Tint::OfMaterial, Tint::OfPass}) {
        SCOPED_TRACE(int(kind));
        const SharedTint tint(kind);
        LayerWindow last(options);
        // Stays at x = 32 in a window that remains open throughout. Pixel (40, 8) belongs to it,
        // and (8, 8) to the layer that travels.
        const Layer neighbour = tint.addLayer(last, 32);
        Picture picture = last.draw();
        const Pixel first = picture.at(40, 8);

        Layer layer;
        {
            LayerWindow former(options);
            layer = tint.addLayer(former, 0);
            // The opacity is animated too, so that a value of the layer's own has to survive along
            // with the tint.
            layer->addAnimation(makeAnimation("QEOpacity", 0.5F, ms(1)));
            picture = tint.animate(former, layer, {0, 1, 0, 1});
        }
        {
            LayerWindow next(options);
            next.root().addLayer(layer);
            EXPECT_TRUE(samePicture(picture, next.draw()));
        }
        // With the opacity full again, the pixels compared below can differ by the tint alone.
        layer->setOpacity(1);
        last.root().addLayer(layer);
        picture = last.draw();
        EXPECT_EQ(picture.at(40, 8), first);
        if (kind == Tint::OfLayer) {
            EXPECT_NE(picture.at(8, 8), first) << "its own";
            continue;
        }
        // Material and pass are one object for both layers. The surface on which the neighbour
        // already shows them keeps its values, and the newcomer takes these in place of what it
        // reached elsewhere.
        EXPECT_EQ(picture.at(8, 8), first) << "the values of the surface that shows it already";
        // Animated through the neighbour, yet both layers have to change, as they now share the
        // value on this surface.
        picture = tint.animate(last, neighbour, {0, 0, 1, 1});
        EXPECT_NE(picture.at(40, 8), first);
        EXPECT_EQ(picture.at(8, 8), picture.at(40, 8));
    }
}

TEST_P(NextSurface, KeepsWhatItHasShownWhereTheOtherOneIsBehind) {
    const SurfaceOptions options{.drawing = GetParam()};
    const StartedEngine engine;
    for (const Tint kind : {Tint::OfLayer, Tint::OfMaterial, Tint::OfPass}) {
        for (const bool isAnimated : {false, true}) {
            SCOPED_TRACE(testing::Message() << int(kind) << (isAnimated ? " animated" : ""));
            const SharedTint tint(kind);
            LayerWindow last(options);
            tint.addLayer(last, 0);
            last.waitUntilDrawn();
            // Leaves this surface with a tint that it has shown once and no longer shows. What it
            // may still hold of it grows old while the other surface goes on.
            last.root().removeAllLayers();
            last.waitUntilDrawn();

            LayerWindow former(options);
            const Layer layer = tint.addLayer(former, 0);
            // For the layer's own tint this also reaches the layer, which was given the material's
            // property. The animated case goes on from this value to blue.
            write((kind == Tint::OfPass ? *tint.pass : *tint.material).getProperty("tint"),
                  Vector4f(0, 1, 0, 1));
            const Picture picture = isAnimated ? tint.animate(former, layer, {0, 0, 1, 1}) : former.draw();
            // Ends the former surface while its window still exists, and before the layer comes
            // onto the older one, which must show the newer value.
            former.surface->destroy();
            former.surface.reset();
            last.root().addLayer(layer);
            EXPECT_TRUE(samePicture(picture, last.draw()));
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Pictures, NextSurface, testing::Values(Drawing::OnRenderThread, Drawing::OnTimer));

} // namespace
} // namespace pictures
