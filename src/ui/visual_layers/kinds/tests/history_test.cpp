// Layers bring their nodes up to date change by change, and go on from one surface to the next. Whatever way
// a tree has come, it must look like one that was built so from the start.

#include "core/math/rotations.h"
#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/visual_layers/kinds/tests/picture_stage.h"
#include "ui/widget_layers/kinds/widget_layer_text.h"
#include "ui/widget_layers/tests/tinted.h"

#include <optional>
#include <random>

namespace pictures {
namespace {

constexpr int layerCount = 8;
// The two special places lie directly below the indexes, so one random number shifted down by one
// or two covers them along with the layers.
enum Place : int { Nowhere = -2, Root = -1 }; // else the index of a layer

// Each takes a number below 12.
enum Trait { Position, Size, Angle, Opacity, Inherits, Visible, Clips, Round, Passes, Extra, Content, Hint };
// Hint has to stay the last trait, or the count and the tables sized by it would miss some.
constexpr int traitCount = Hint + 1;

// A layer counts as below itself. The walk goes up through the parents and ends with false above
// the topmost one.
bool isBelow(const WidgetLayer* layer, const WidgetLayer* ancestor) {
    return layer != nullptr && (layer == ancestor || isBelow(layer->getParent(), ancestor));
}

// The layers of one surface.
struct Tree {
    Tree(WidgetLayer& root, const Tinted& tinted) : root(&root), tinted(tinted) {
        for (int i = 0; i < layerCount; ++i)
            layers.push_back(makeLayer(i));
    }
    // The window outlives the tree and is used again by the next one, so it has to be left empty.
    ~Tree() { root->removeAllLayers(); }

    // The kind depends on the index alone, so the same index means the same kind in every tree: 0
    // and 4 are plain layers, 1 is a text, 2 a canvas, and 3, 5, 6 and 7 are images.
    Layer makeLayer(int index) {
        if (index % 4 == 0)
            return make<WidgetLayer>();
        if (index == 1)
            return make<WidgetLayerText>();
        if (index != 2)
            return make<WidgetLayerImage>();
        const auto canvas = make<WidgetLayerBitmap>(CanvasFormat::RGB565);
        canvas->setRedrawListener(&painter);
        return canvas;
    }

    void move(int index, int place) {
        // A layer put under itself or under one of its descendants would close a circle. Such a
        // move is dropped, and the layer stays where it is.
        if (place >= 0 && isBelow(layers[place].get(), layers[index].get()))
            return;
        if (place != Nowhere)
            (place == Root ? *root : *layers[place]).addLayer(layers[index]);
        else if (WidgetLayer* const parent = layers[index]->getParent())
            parent->removeLayer(layers[index]);
    }

    [[nodiscard]] std::vector<Layer> getShown() const {
        std::vector<Layer> shown;
        for (std::size_t i = 0; i < root->getLayersCount(); ++i)
            shown.push_back(root->getLayer(i));
        return shown;
    }

    // Builds the filter anew each time. The passes differ in their red, 0.2 more for each, so that
    // a missing or misplaced pass can show. A count of 0 still adds a filter, one without passes.
    void setFilter(WidgetLayer& layer, int passCount) const {
        layer.removeAllFilters();
        const auto filter = make<Filter>();
        for (int i = 0; i < passCount; ++i)
            filter->addFilterPass(tinted.makePass({0.2F * float(i), 0.5F, 0, 1}));
        layer.addFilter(filter);
    }

    // A layer that is neither text nor image ignores the value.
    static void setContent(WidgetLayer& layer, int value) {
        if (auto* const text = dynamic_cast<WidgetLayerText*>(&layer)) {
            // Value 6 gives "GG", and 0, 4 and 8 give an empty text. An odd value always gives one
            // or three letters, so the selection of value % 2 letters never reaches past the text.
            text->setText(std::string(value % 4, char('A' + value)));
            text->setTextSize(14);
            text->setTextSelection(0, value % 2);
            text->setShadow({1, 1}, Color(0xFF00FF00), float(value % 3), 0);
        } else if (auto* const image = dynamic_cast<WidgetLayerImage*>(&layer)) {
            if (value % 3 == 0)
                image->setNinePatchImage(makeFrame());
            else if (value % 3 == 1)
                image->setImage(paintImage(2, 1, [](int x, int) { return x == 0 ? red : blue; }));
            else
                image->setTexture({});
        }
    }

    // The result must depend on the trait and its value, and not on what was set before. The tree
    // built for comparison gets just the latest values, while the other one has gone through all
    // the earlier ones.
    void set(int index, int trait, int value) {
        WidgetLayer& layer = *layers[index];
        const float number = float(value);
        switch (trait) {
        case Position:
            // As 5 and 12 share no factor, the twelve values give twelve different heights: 3
            // gives (6, 3) and 5 gives (10, 1).
            return layer.setPosition(Vector2f(2 * number, float(value * 5 % 12)));
        case Size:
            return layer.setSize({16 + 3 * number, 44 - 2 * number});
        case Angle:
            return layer.setRotation(axisQuaternion(Mirath::Math::Axis::Z, value < 4 ? number / 10 : 0));
        case Opacity:
            // Reaches 1 at value 4, as 0.5 + 4 / 8 = 1, so two thirds of the values are opaque.
            return layer.setOpacity(std::min(0.5F + number / 8, 1.0F));
        case Inherits:
            return layer.setInheritOpacity(value > 2);
        case Visible:
            return layer.setVisibility(value != 0);
        case Clips:
            return layer.setChildrenClipping(value < 5);
        case Round:
            layer.setGeometryGeneratorParam(1);
            return layer.setGeometryGenerator(SmartPtr<GeometryGenerator>(
                value < 3 ? new CircleGeometryGenerator({0.5F, 0.5F}, 5 + value, 0.5F) : nullptr));
        case Passes:
            return setFilter(layer, value < 4 ? value : 0);
        case Extra:
            layer.removeAllMaterials();
            if (value < 2)
                layer.addMaterial(tinted.makeMaterial({number, 1, 0, 1}));
            return;
        case Content:
            return setContent(layer, value);
        default:
            return layer.setTransformationHint(value == 0 ? TransformationHint::PixelAlign
                                                          : TransformationHint::None);
        }
    }

    // A pointer, because the layers move on to the root of another surface. The destructor then
    // empties the root that was set last.
    WidgetLayer* root;
    const Tinted& tinted;
    // Shared by the canvases of all trees and never ended before them.
    static inline CanvasPainter painter{flat(green)};
    std::vector<Layer> layers;
};

// Rebuilds the same hierarchy by index, parents before children and siblings in order. Each layer
// found below the parent has to be in from.layers, since the search result is used as an index
// unchecked.
void copyChildren(const Tree& from, const WidgetLayer& parent, Tree& to, int place) {
    for (std::size_t i = 0; i < parent.getLayersCount(); ++i) {
        const int index = int(std::ranges::find(from.layers, parent.getLayer(i)) - from.layers.begin());
        to.move(index, place);
        copyChildren(from, *from.layers[index], to, index);
    }
}

using History = testing::TestWithParam<Drawing>;

TEST_P(History, LeavesNoTraceInThePicture) {
    // Each way of drawing gets a sequence of its own, which is the same in every run.
    std::mt19937 random(unsigned(GetParam()) + 1);
    const auto below = [&random](int limit) { return int(random() % unsigned(limit)); };
    // One for each tree, so that the two share no program, material or pass through it.
    const Tinted tinted[2];
    LayerWindow fresh;
    // Optional, so that emplace can end the old window before it makes the next one.
    std::optional<LayerWindow> changing;
    const auto changeSurface = [&] {
        changing.emplace(SurfaceOptions{.drawing = GetParam()});
        changing->surface->setPartialUpdateEnabled(true);
    };
    changeSurface();

    Tree tree(changing->root(), tinted[0]);
    int values[layerCount][traitCount];
    // Notes each value as it is set. The table thus always describes the present state of the
    // tree, from which its counterpart is built.
    const auto change = [&](int index, int trait) {
        tree.set(index, trait, values[index][trait] = below(12));
    };
    for (int index = 0; index < layerCount; ++index) {
        // Gives the root or a layer with a smaller index: layer 0 always gets -1, the root, and
        // layer 3 gets -1 to 2. No circle can arise, so none of these moves is dropped.
        tree.move(index, below(index + 1) - 1);
        for (int trait = 0; trait < traitCount; ++trait)
            change(index, trait);
    }

    for (int step = 0; step < 150; ++step) {
        // Makes one to three changes in a step, so that several can meet in one frame.
        for (int changes = below(3); changes >= 0; --changes) {
            const int index = below(layerCount);
            // Four times in five a trait changes. Otherwise a layer moves, in a quarter of these
            // cases to the root and else to any place from Nowhere to layer 7, which may be one
            // that move refuses.
            if (below(5) != 0)
                change(index, below(traitCount));
            else
                tree.move(index, below(4) == 0 ? Root : below(layerCount + 2) - 2);
        }
        if (step % 8 == 7) {
            // Taken before the surface changes, as tree.root points into the old window and is not
            // valid again until it is set below. Layers further down stay with their parents and
            // need no adding.
            const std::vector<Layer> shown = tree.getShown();
            changeSurface();
            tree.root = &changing->root();
            for (const Layer& layer : shown)
                tree.root->addLayer(layer);
        }
        Tree built(fresh.root(), tinted[1]);
        for (int index = 0; index < layerCount; ++index) {
            for (int trait = 0; trait < traitCount; ++trait)
                built.set(index, trait, values[index][trait]);
        }
        // Comes after the traits, so this tree has each of them set once and its structure built
        // once, with no history to leave a trace.
        copyChildren(tree, *tree.root, built, Root);
        ASSERT_TRUE(samePicture(fresh.draw(), changing->draw())) << "step " << step;
    }
}

INSTANTIATE_TEST_SUITE_P(Pictures, History, testing::Values(Drawing::OnRenderThread, Drawing::OnTimer));

} // namespace
} // namespace pictures
