// A tree that was changed step by step shows what a new one shows that is built from its getters.

#include "ui/widget_layers/tests/random_tree.h"

#include "scene_model/textures/image_texture_2d_property.h"

namespace Mirath::UIEngine {
namespace {

// The parameter is the seed of the script.
class LayerScript : public testing::TestWithParam<unsigned> {};

TEST_P(LayerScript, ChangedStepByStepEqualsBuiltAnew) {
    SharedObjects shared;
    LayerWindow stage;
    LayerWindow other;
    RandomTree tree(shared, GetParam());
    tree.setRoot(stage.root());
    tree.fill();
    // The frames have a dice of their own, so drawing more or less often doesn't shift the choices
    // of the tree.
    Dice frames(GetParam() + 1000);
    Picture last;
    int otherPictures = 0;
    for (int step = 1; step <= 2000; ++step) {
        tree.change();
        if (frames.oneIn(12))
            stage.waitUntilDrawn();
        // A check at each fortieth of 2000 steps makes 50 comparisons.
        if (step % 40 != 0)
            continue;
        tree.settle();
        const Picture shown = drawAtRest(stage, tree.layers);
        other.root().removeAllLayers();
        // The TreeCopy ends with this statement, and the new layers keep its objects by their own
        // pointers.
        TreeCopy(shared.stock).copyChildren(stage.root(), other.root());
        ASSERT_TRUE(samePicture(other.draw(), shown)) << "after step " << step;
        // Counts the checks whose picture differs from the one before. More than 40 of the 50
        // must, since pictures that hardly change would prove little.
        otherPictures += std::exchange(last, shown) != shown ? 1 : 0;
    }
    EXPECT_GT(otherPictures, 40) << "the script shows too little";
}

// Seeds 1 and 2, as the end of the range is left out.
INSTANTIATE_TEST_SUITE_P(Seeds, LayerScript, testing::Range(1U, 3U));

// Both sides of the comparison above could draw such a pass once.
TEST(LayerFilters, APassThatStandsInTwoFiltersIsDrawnTwice) {
    const Tinted tinted;
    LayerWindow stage;
    const auto layer = stage.add<WidgetLayerImage>({}, {64, 64});
    layer->setColor(Image::Color(0xFFFF0000));
    const SmartPtr<FilterPass> pass = tinted.makePass({});
    pass->setProperty("weights", make<Weights>(std::vector{1.0F, 0.0F}));
    // One filter with the pass gives blue, and a second one with the same pass moves the colour on
    // to green. If the pass were drawn once, the second round would show blue again.
    for (const Pixel expected : {Pixel{0, 0, 255, 255}, Pixel{0, 255, 0, 255}}) {
        const auto filter = make<Filter>();
        filter->addFilterPass(pass);
        layer->addFilter(filter);
        EXPECT_EQ(stage.draw().at(32, 32), expected);
    }
}

// Such a texture gives its pixels to one copy only.
TEST(LayerFilters, ATextureOfAPassKeepsItsPixelsHoweverOftenThePassIsHandedOver) {
    const Tinted tinted;
    LayerWindow stage;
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
    // Stays empty for now, so that a pass can later go ahead of the other without a change to
    // last.
    const auto first = make<Filter>();
    const auto last = make<Filter>();
    last->addFilterPass(pass);
    const Layer layer = stage.add({}, {64, 64});
    layer->addFilter(first);
    layer->addFilter(last);
    EXPECT_EQ(stage.draw().at(32, 32), red);

    paint(green);
    EXPECT_EQ(stage.draw().at(32, 32), green);
    paint(red);
    // The pass behind it samples only own, so the new one can't show through and red is expected.
    // Green would mean pixels from before.
    first->addFilterPass(tinted.makePass({}));
    EXPECT_EQ(stage.draw().at(32, 32), red);
}

} // namespace
} // namespace Mirath::UIEngine
