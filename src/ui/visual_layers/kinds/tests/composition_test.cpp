// A tree of layers of every kind of picture, against the same tree painted point by point.

#include "core/math/rotations.h"
#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/visual_layers/kinds/tests/picture_stage.h"

#include <cmath>
#include <list>
#include <numbers>

namespace pictures {
namespace {

constexpr int side = 128;

// The model of one layer. Its position counts from the parent's corner, in the parent's own turned
// coordinates, and later children lie on top.
struct Sheet {
    Vector2f position;
    Vector2f size;
    float opacity = 1;
    std::function<Pixel(float x, float y)> content; // not premultiplied
    float angle = 0;                                // about the centre
    bool clips = false;
    bool round = false;
    // A list, because the test keeps references to sheets while it adds others and moves them
    // between parents; splicing leaves them valid.
    std::list<Sheet> children{};

    // Turns the point back by the sheet's angle. At 90 degrees a point 10 below the centre comes
    // out 10 to the right of it, so with y downwards the sheet itself appears turned clockwise.
    [[nodiscard]] Vector2f toLocal(const Vector2f& point) const {
        const Vector2f centre(size.x / 2, size.y / 2);
        const Vector2f arm = point - position - centre;
        return centre + Vector2f(arm.x * std::cos(angle) + arm.y * std::sin(angle),
                                 arm.y * std::cos(angle) - arm.x * std::sin(angle));
    }

    // The far edges are outside, so sheets side by side never share a point. The round case takes
    // its radius from the width and so expects a square.
    [[nodiscard]] bool covers(const Vector2f& local) const {
        if (round)
            return std::hypot(local.x - size.x / 2, local.y - size.y / 2) < size.x / 2;
        return local.x >= 0 && local.y >= 0 && local.x < size.x && local.y < size.y;
    }

    // Blends the sheet over what is in `pixel`, then its children over that. Opacity multiplies on
    // the way down: the photo gets 0.9 * 0.8 * 0.7 = 0.504, and its half transparent quarter 0.504
    // * 128 / 255, about 0.25. The pixel's own alpha is left alone.
    void paint(const Vector2f& point, float inherited, Pixel& pixel) const {
        const Vector2f local = toLocal(point);
        if (covers(local)) {
            const Pixel color = content(local.x, local.y);
            const float alpha = inherited * opacity * color[3] / 255;
            for (std::size_t channel = 0; channel < 3; ++channel)
                pixel[channel] = uint8_t(std::lround(color[channel] * alpha + pixel[channel] * (1 - alpha)));
        } else if (clips) {
            // Leaves out the whole subtree. Without clipping, children are still painted where
            // they stick out.
            return;
        }
        for (const Sheet& child : children)
            child.paint(local, inherited * opacity, pixel);
    }
};

auto plain(Pixel color) {
    return [color](float, float) { return color; };
}

// Split at the middle of the photo's 40 by 30. The image and the model both use this function, so
// they cannot drift apart.
Pixel quarters(float x, float y) {
    return x < 20 ? (y < 15 ? red : Pixel{0, 255, 0, 128}) : (y < 15 ? white : nothing);
}

// Only channels of 0 and 255, which RGB565 holds exactly.
Pixel halves(float /*x*/, float y) {
    return y < 28 ? Pixel{255, 255, 0, 255} : Pixel{0, 255, 255, 255};
}

// Keeps the model and the real layers side by side. Nothing links them after building, so each
// step of the test has to change both.
class Composition : public testing::TestWithParam<Drawing> {
protected:
    template <typename Layer, typename... Arguments>
    SmartPtr<Layer> build(const Sheet& sheet, WidgetLayer* parent, const Arguments&... arguments) {
        const auto layer = stage.add<Layer>(sheet.position, sheet.size, parent, arguments...);
        layer->setOpacity(sheet.opacity);
        // The pivot is the centre, as in `Sheet::toLocal`. The round outline is not carried over
        // here; the test sets it through a generator.
        layer->setRotationPivot(Vector2f(0.5F, 0.5F));
        layer->setRotation(axisQuaternion(Mirath::Math::Axis::Z, sheet.angle));
        layer->setChildrenClipping(sheet.clips);
        return layer;
    }

    SmartPtr<WidgetLayerImage> buildPlain(const Sheet& sheet, WidgetLayer* parent) {
        const auto layer = build<WidgetLayerImage>(sheet, parent);
        // One point stands for the whole sheet, so this suits only sheets of a single colour.
        // Pixel has alpha last, Color takes it first.
        const Pixel color = sheet.content(0, 0);
        layer->setColor(Color(color[3], color[0], color[1], color[2]));
        return layer;
    }

    [[nodiscard]] Pixel expectedAt(float x, float y) const {
        Pixel pixel{0, 0, 0, 255};
        ground.paint({x, y}, 1, pixel);
        return pixel;
    }

    // Pixels near an edge count as right.
    void expectPainted(const char* when) {
        const Picture actual = stage.draw();
        // Starts as the drawn picture, so pixels that are left out below compare equal.
        Picture expected = actual;
        int compared = 0;
        for (int y = 0; y < side; ++y) {
            for (int x = 0; x < side; ++x) {
                const Pixel centre = expectedAt(x + 0.5F, y + 0.5F);
                const auto agrees = [&](float dx, float dy) { return expectedAt(x + dx, y + dy) == centre; };
                // The corners of a square that reaches 0.8 pixels from the centre each way. Where
                // one has another colour, an edge is near and antialiasing or rounding may decide.
                // The outermost pixels drop out too, since some of their corners miss the ground.
                if (agrees(-0.3F, -0.3F) && agrees(1.3F, -0.3F) && agrees(-0.3F, 1.3F) &&
                    agrees(1.3F, 1.3F)) {
                    expected.set(x, y, centre);
                    ++compared;
                }
            }
        }
        // Guards against a comparison that passes because it skipped nearly everything: at least
        // 12289 of the 16384 pixels have to count.
        EXPECT_GT(compared, side * side * 3 / 4) << when;
        EXPECT_TRUE(samePicture(expected, actual, 3)) << when;
    }

    Sheet ground{{0, 0}, {side, side}, 1, plain({40, 40, 40, 255})};
    // The renderer and the painter come before the stage, so they are destroyed after it; its
    // layers are given pointers to both.
    ColorRenderer renderer{green};
    CanvasPainter painter{[](int x, int y) { return halves(float(x), float(y)); }};
    LayerWindow stage{{.width = side, .height = side, .drawing = GetParam()}};
};

TEST_P(Composition, EqualsTheTreePaintedPointByPoint) {
    // Turned by 30 degrees and clipping, so what is below it is cut along slanted edges.
    Sheet& turned = ground.children.emplace_back(
        Sheet{{20, 24}, {88, 76}, 0.9F, plain({200, 60, 20, 255}), std::numbers::pi_v<float> / 6, true});
    Sheet& disc = turned.children.emplace_back(Sheet{{24, 14}, {72, 72}, 0.8F, halves, 0, true, true});
    // Sticks out of the disc on the left, so the round clipping has something to cut.
    Sheet& photo = disc.children.emplace_back(Sheet{{-4, 2}, {40, 30}, 0.7F, quarters});
    disc.children.push_back({{26, 34}, {44, 26}, 1, [](float x, float y) {
                                 return frameColor(x, y, {44, 26});
                             }});
    const Sheet& framed = disc.children.back();
    Sheet& own = disc.children.emplace_back(Sheet{{0, 40}, {20, 24}, 1, plain(green)});
    const Sheet& cousin = turned.children.emplace_back(Sheet{{-10, 50}, {44, 16}, 1, plain(blue)});
    const Sheet& sibling =
        ground.children.emplace_back(Sheet{{70, 4}, {50, 44}, 0.5F, plain({255, 0, 255, 255})});

    const auto groundLayer = buildPlain(ground, nullptr);
    const auto turnedLayer = buildPlain(turned, groundLayer.get());
    const auto discLayer = build<WidgetLayerBitmap>(disc, turnedLayer.get(), CanvasFormat::RGB565);
    discLayer->setRedrawListener(&painter);
    // A circle around the middle with half the side as radius, in fractions of the layer, as
    // `Sheet::covers` has it.
    discLayer->setGeometryGenerator(
        SmartPtr<GeometryGenerator>(new CircleGeometryGenerator({0.5F, 0.5F}, 128, 0.5F)));
    discLayer->setGeometryGeneratorParam(1);
    const auto photoLayer = build<WidgetLayerImage>(photo, discLayer.get());
    photoLayer->setImage(paintImage(40, 30, [](int x, int y) { return quarters(float(x), float(y)); }));
    build<WidgetLayerImage>(framed, discLayer.get())->setNinePatchImage(makeFrame());
    build<WidgetLayerOGL>(own, discLayer.get(), &renderer, 0);
    buildPlain(cousin, turnedLayer.get());
    buildPlain(sibling, groundLayer.get());
    expectPainted("as built");

    discLayer->invalidate();
    expectPainted("with a new drawing without alpha");

    // The photo leaves two clipping parents and their opacity, 0.504 becoming 0.7, and its
    // position now counts from the ground. It goes to the end in both trees, above the sibling.
    groundLayer->addLayer(photoLayer);
    ground.children.splice(ground.children.end(), disc.children, disc.children.begin());
    expectPainted("with a child moved out");

    // Index 0 puts it below the other children again, as the splice to the front does.
    discLayer->addLayer(photoLayer, 0);
    disc.children.splice(disc.children.begin(), ground.children, std::prev(ground.children.end()));
    expectPainted("with the child back");

    // The disc becomes its full square, which also widens what its children may cover.
    discLayer->setGeometryGenerator({});
    disc.round = false;
    expectPainted("without the generator");

    stage.surface->setPartialUpdateEnabled(true);
    // Each colour differs from the one before, starting from green, so every round changes the
    // small layer while the rest of the picture has to stay right.
    for (const Pixel color : {red, blue, white, green, red, blue}) {
        renderer.show(color);
        own.content = plain(color);
        expectPainted("with partial redraw");
    }
}

INSTANTIATE_TEST_SUITE_P(Pictures, Composition, testing::Values(Drawing::OnRenderThread, Drawing::OnTimer));

} // namespace
} // namespace pictures
