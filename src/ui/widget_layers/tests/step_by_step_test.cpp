// A tree that was changed step by step shows what a new one shows that is built from its getters.

#include "ui/widget_layers/tests/tinted.h"

#include "core/math/rotations.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/geometry/shapes/triangle_geometry_generator.h"

namespace Mirath::UIEngine {
namespace {

std::vector<SmartPtr<GeometryGenerator>> makeGenerators() {
    return {{},
            make<CircleGeometryGenerator>(Vector2f(0.5F, 0.5F), 12, 0.5F),
            make<TriangleGeometryGenerator>(Vector2f(0, 0), Vector2f(1, 0.2F), Vector2f(0.3F, 1))};
}

// A surface, and the objects that cannot be cloned for it.
struct Side {
    LayerWindow stage;
    Tinted tinted;
    std::vector<SmartPtr<GeometryGenerator>> generators = makeGenerators();
};

class Rebuilder {
public:
    explicit Rebuilder(const Side& from) : from(from) {}

    Picture draw() {
        to.stage.root().removeAllLayers();
        copyChildren(from.stage.root(), to.stage.root());
        return to.stage.draw();
    }

private:
    void copyProperties(const auto& source, auto& target) const {
        for (std::size_t i = 0; i < source.getPropertyCount(); ++i) {
            const SmartPtr<Property>& property = source.getProperty(i);
            target.setProperty(source.getPropertyName(i), property == from.tinted.flat ? to.tinted.flat
                                                          : property == from.tinted.filtering
                                                              ? to.tinted.filtering
                                                              : property->clone());
        }
    }

    SmartPtr<Filter> copyFilter(const Filter& source) const {
        const auto filter = make<Filter>();
        for (const SmartPtr<FilterPass>& original : source) {
            const auto pass = make<FilterPass>(false);
            copyProperties(*original, *pass);
            filter->addFilterPass(pass);
        }
        return filter;
    }

    Layer copyLayer(const WidgetLayer& source) const {
        const Layer layer = dynamic_cast<const WidgetLayerImage*>(&source) != nullptr
                                ? Layer(new WidgetLayerImage)
                                : Layer(new WidgetLayer);
        copyProperties(source, *layer);
        layer->setTransformationHint(source.getTransformationHint());
        layer->setFilterFrameBufferSize(source.getFilterFrameBufferSize().x,
                                        source.getFilterFrameBufferSize().y);
        layer->setFiltersOptions(source.getFiltersOptions());
        layer->setGeometryGenerator(to.generators[std::size_t(
            std::ranges::find(from.generators, source.getGeometryGenerator()) - from.generators.begin())]);
        for (std::size_t i = 0; i < source.getMaterialsCount(); ++i) {
            const auto material = make<Material>();
            copyProperties(*source.getMaterial(i), *material);
            layer->addMaterial(material);
        }
        for (std::size_t i = 0; i < source.getFilterCount(); ++i)
            layer->addFilter(copyFilter(*source.getFilter(i)));
        copyChildren(source, *layer);
        return layer;
    }

    void copyChildren(const WidgetLayer& source, WidgetLayer& target) const {
        for (std::size_t i = 0; i < source.getLayersCount(); ++i)
            target.addLayer(copyLayer(*source.getLayer(i)));
    }

    const Side& from;
    Side to;
};

class Script {
public:
    Script(Side& side, unsigned seed) : side(side), dice(seed) {
        for (int i = 0; i < 8; ++i)
            side.stage.root().addLayer(layers.emplace_back(makeLayer()));
        for (int i = 0; i < 3; ++i) {
            materials.push_back(side.tinted.makeMaterial(color()));
            passes.push_back(side.tinted.makePass(color()));
            filters.push_back(make<Filter>());
        }
    }

    // Steps come in runs on one layer, so that they meet within a frame.
    void step() {
        if (dice.oneIn(3))
            current = dice.below(layers.size());
        std::optional<Animated> transaction;
        if (dice.oneIn(3))
            transaction.emplace(ms(std::int64_t(dice.below(25))));
        const Layer layer = layers[current];
        switch (dice.below(8)) {
        case 0:
        case 1:
            return changeTree(layer);
        case 2:
            return changePlace(*layer);
        case 3:
            return changeLook(*layer);
        case 4:
            return changeMaterials(*layer);
        case 5:
            return changeFilters(*layer);
        case 6:
            return changeValue(*dice.oneOf(passes));
        default:
            return changeProperties(*layer);
        }
    }

    std::vector<Layer> layers;

private:
    Vector4f color() { return {dice.between(0, 1), dice.between(0, 1), dice.between(0, 1), 1}; }
    Vector2f pair(float low, float high) { return {dice.between(low, high), dice.between(low, high)}; }

    Layer makeLayer() {
        const Layer layer = dice.oneIn(5) ? Layer(new WidgetLayer) : Layer(new WidgetLayerImage);
        layer->setProperty("tint", makeProperty(color()));
        layer->setProperty("QEColor", makeProperty(color()));
        layer->setPosition(pair(0, 30));
        layer->setSize(pair(10, 40));
        layer->setGeometryGeneratorParam(1);
        return layer;
    }

    static bool isWithin(const WidgetLayer* layer, const WidgetLayer* top) {
        return layer != nullptr && (layer == top || isWithin(layer->getParent(), top));
    }

    void changeTree(const Layer& layer) {
        WidgetLayer* const parent = layer->getParent();
        const std::size_t choice = parent == nullptr ? 9 : dice.below(10);
        if (choice <= 1)
            parent->removeLayer(layer);
        if (choice == 1)
            layers[current] = makeLayer(); // the old one ends
        else if (choice == 2)
            parent->sendLayerToBack(layer);
        else if (choice == 3)
            parent->swapLayers(layer, parent->getLayer(0));
        if (choice <= 3)
            return;
        WidgetLayer* target = dice.oneOf(layers).get();
        if (dice.oneIn(2) || isWithin(target, layer.get()))
            target = &side.stage.root();
        target->addLayer(layer, dice.below(target->getLayersCount() + (target == parent ? 0 : 1)));
    }

    void changePlace(WidgetLayer& layer) {
        switch (dice.below(6)) {
        case 0:
            return layer.setPosition(pair(0, 30));
        case 1:
            return layer.setSize(pair(10, 40));
        case 2:
            return layer.setScale(pair(0.6F, 1.4F));
        case 3:
            return layer.setPivots(pair(0, 0.5F));
        case 4:
            return layer.setTransformationHint(dice.oneIn(3) ? 3 : 0);
        default:
            return layer.setRotation(Math::axisQuaternion(Vector3f(0, 0, 1), dice.between(-0.6F, 0.6F)));
        }
    }

    void changeLook(WidgetLayer& layer) {
        switch (dice.below(7)) {
        case 0:
            return layer.setOpacity(dice.oneIn(2) ? 1 : dice.between(0.3F, 1));
        case 1:
            return layer.setVisibility(!dice.oneIn(4));
        case 2:
            return layer.setChildrenClipping(dice.oneIn(2));
        case 3:
            return layer.setInheritOpacity(dice.oneIn(2));
        case 4:
            return layer.setGeometryGenerator(dice.oneOf(side.generators));
        case 5:
            return layer.setGeometryGeneratorParam(dice.between(0.5F, 1));
        default:
            return write(layer.getProperty("QEColor"), color());
        }
    }

    void changeProperties(WidgetLayer& layer) {
        switch (dice.below(6)) {
        case 0:
            return layer.setProperty("QEProgram", side.tinted.flat);
        case 1:
            return layer.removeProperty("QEProgram");
        case 2:
            return layer.setProperty("tint", makeProperty(color()));
        case 3:
            return layer.setProperty("QEPosition", makeProperty(Vector3f(dice.between(0, 30), 5, 0)));
        case 4:
            return layer.setProperty("QEScale", dice.oneOf(layers)->getProperty("QEScale"));
        default:
            return write(layer.getProperty("tint"), color());
        }
    }

    void changeMaterials(WidgetLayer& layer) {
        const SmartPtr<Material>& material = dice.oneOf(materials);
        switch (dice.below(7)) {
        case 0:
        case 1:
            return layer.addMaterial(material);
        case 2:
        case 3:
            return layer.removeMaterial(material);
        case 4:
            return layer.removeAllMaterials();
        default:
            return changeValue(*material);
        }
    }

    void changeFilters(WidgetLayer& layer) {
        const SmartPtr<Filter>& filter = dice.oneOf(filters);
        switch (dice.below(10)) {
        case 0:
        case 1:
            return layer.addFilter(filter);
        case 2:
        case 3:
            return layer.removeFilter(filter);
        case 4:
            return layer.removeAllFilters();
        case 5:
        case 6:
            return filter->addFilterPass(dice.oneOf(passes));
        case 7:
            return filter->removeFilterPass(dice.oneOf(passes));
        case 8:
            return layer.setFiltersOptions(uint32_t(dice.below(4)));
        default:
            return dice.oneIn(2) ? layer.setFilterFrameBufferSize(16, 24)
                                 : layer.resetFilterFrameBufferSize();
        }
    }

    // Of a material or a pass.
    void changeValue(Material& holder) {
        const std::size_t choice = dice.below(holder.getProperty("turns") ? 7 : 5);
        if (choice == 0)
            holder.setProperty("tint", makeProperty(color()));
        else if (choice == 1 && !holder.removeProperty(PROPERTY_NAME_ALPHA_BLEND))
            holder.setProperty(PROPERTY_NAME_ALPHA_BLEND, make<EngineModel::AlphaBlendProperty>());
        else if (choice == 5)
            write(holder.getProperty("turns"), int(dice.below(2)));
        else if (choice == 6)
            static_cast<Weights&>(*holder.getProperty("weights"))
                .setArray({dice.between(0.6F, 0.9F), dice.between(0.1F, 0.3F)});
        else if (choice != 1)
            write(holder.getProperty("tint"), color());
    }

    Side& side;
    Dice dice;
    std::size_t current = 0;
    std::vector<SmartPtr<Material>> materials;
    std::vector<SmartPtr<FilterPass>> passes;
    std::vector<SmartPtr<Filter>> filters;
};

class LayerScript : public testing::TestWithParam<unsigned> {};

TEST_P(LayerScript, ChangedStepByStepEqualsBuiltAnew) {
    Side side;
    Rebuilder rebuilder(side);
    Script script(side, GetParam());
    Dice frames(GetParam() + 1000);
    Picture last;
    int otherPictures = 0;
    for (int step = 1; step <= 2000; ++step) {
        script.step();
        if (frames.oneIn(12))
            side.stage.waitUntilDrawn();
        if (step % 40 != 0)
            continue;
        const Picture shown = drawAtRest(side.stage, script.layers);
        ASSERT_TRUE(samePicture(rebuilder.draw(), shown)) << "after step " << step;
        otherPictures += std::exchange(last, shown) != shown ? 1 : 0;
    }
    EXPECT_GT(otherPictures, 40) << "the script shows too little";
}

INSTANTIATE_TEST_SUITE_P(Seeds, LayerScript, testing::Range(1U, 3U));

// Both sides of the comparison above could draw such a pass once.
TEST(LayerFilters, APassThatStandsInTwoFiltersIsDrawnTwice) {
    Side side;
    const auto layer = side.stage.add<WidgetLayerImage>({}, {64, 64});
    layer->setColor(Image::Color(0xFFFF0000));
    const SmartPtr<FilterPass> pass = side.tinted.makePass({});
    pass->setProperty("weights", make<Weights>(std::vector{1.0F, 0.0F}));
    for (const Pixel expected : {Pixel{0, 0, 255, 255}, Pixel{0, 255, 0, 255}}) {
        const auto filter = make<Filter>();
        filter->addFilterPass(pass);
        layer->addFilter(filter);
        EXPECT_EQ(side.stage.draw().at(32, 32), expected);
    }
}

// Such a texture gives its pixels to one copy only.
TEST(LayerFilters, ATextureOfAPassKeepsItsPixelsHoweverOftenThePassIsHandedOver) {
    Side side;
    const auto texture = make<EngineModel::ImageTexture2DProperty>();
    const auto paint = [&](const Pixel& color) {
        const auto image = make<Image::Image>(1U, 1U, Image::ColorConfig::RGBA, Image::ColorConfig::Byte);
        std::ranges::copy(color, static_cast<uint8_t*>(image->getData()));
        texture->setImage(image);
    };
    const Pixel red{255, 0, 0, 255};
    const Pixel green{0, 255, 0, 255};
    paint(red);
    const auto pass = make<FilterPass>(false);
    pass->setProperty("QEProgram", makeProgram("uniform sampler2D own;", "texture2D(own, at)"));
    pass->setProperty("own", texture);
    const auto first = make<Filter>();
    const auto last = make<Filter>();
    last->addFilterPass(pass);
    const Layer layer = side.stage.add({}, {64, 64});
    layer->addFilter(first);
    layer->addFilter(last);
    EXPECT_EQ(side.stage.draw().at(32, 32), red);

    paint(green);
    EXPECT_EQ(side.stage.draw().at(32, 32), green);
    paint(red);
    first->addFilterPass(side.tinted.makePass({}));
    EXPECT_EQ(side.stage.draw().at(32, 32), red);
}

} // namespace
} // namespace Mirath::UIEngine
