/*
 * Checks the first pictures of a window: they show the clear colour at once, and a transaction
 * open while the window is made or resized does not set its camera in motion.
 */
#include "testing/engine/layer_window.h"
#include "ui/animation/descriptions/animation_transaction.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

#include <optional>

using namespace Mirath;
using namespace Mirath::UIEngine;
using Animations::AnimationTransaction;
using namespace zel_testing;

TEST(FirstFrame, ShowsTheClearColorAndFollowsIt) {
    for (const Drawing drawing : {Drawing::OnRenderThread, Drawing::OnTimer}) {
        LayerWindow stage({.width = 8, .height = 4, .drawing = drawing});
        stage.add({1, 1}, {2, 2}); // a plain layer shows nothing
        stage.surface->getDefaultCamera()->setClearColor(Image::Color(0xFFFF0000));
        EXPECT_TRUE(samePicture(Picture(8, 4, {255, 0, 0, 255}), stage.draw()));
        stage.surface->getDefaultCamera()->setClearColor(Image::Color(0xFF0000FF));
        EXPECT_TRUE(samePicture(Picture(8, 4, {0, 0, 255, 255}), stage.draw()));
    }
}

// The application's transactions move what it changes, not the camera through which it is seen.
TEST(FirstFrame, StandsStillWhileChangesAreAnimated) {
    const auto animated = [](const auto& change) {
        // Lives until the lambda returns, so change() runs inside it. After an hour's duration has
        // barely begun, an animated value would still be near its start and spoil the picture.
        AnimationTransaction transaction;
        transaction.setDuration(System::Duration::fromHours(1));
        transaction.begin();
        change();
    };
    // Optional, so that the window can be made inside the transaction and used after it.
    std::optional<LayerWindow> stage;
    animated([&] { stage.emplace(SurfaceOptions{.width = 8, .height = 4}); });
    stage->add<WidgetLayerImage>({0, 0}, {2, 4})->setColor(Image::Color(0xFFFF0000));
    Picture expected(8, 4, {});
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 2; ++x)
            expected.set(x, y, {255, 0, 0, 255});
    EXPECT_TRUE(samePicture(expected, stage->draw()));
    // The detour to a width of 16, outside a transaction, gives the shrinking below a different
    // size to start from.
    stage->surface->setSize({16, 4});
    stage->waitUntilDrawn();
    animated([&] { stage->surface->setSize({8, 4}); });
    EXPECT_TRUE(samePicture(expected, stage->draw()));
}
