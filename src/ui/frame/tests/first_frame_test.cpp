#include "testing/engine/layer_window.h"

using namespace Mirath;
using namespace Mirath::UIEngine;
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
