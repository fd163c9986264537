// The layers whose pixels the application makes on the thread that draws: OpenGL and video.

#include "core/logging/logging.h"
#include "core/math/transform.h"
#include "core/runtime/exception.h"
#include "platform/log/log_capture.h"
#include "scene_model/nodes/group.h"
#include "ui/visual_layers/kinds/tests/picture_stage.h"

#include <cmath>
#include <deque>
#include <random>

namespace pictures {
namespace {

// Runs each test once for every Drawing value given at the end of the fixture's tests. The stage
// is the last member and so ends first, before the renderers and videos whose addresses its layers
// have been given.
class ExternalLayers : public testing::TestWithParam<Drawing> {
protected:
    // What has ended goes in one frame, and its caches in the next.
    void drawTwice() {
        stage.waitUntilDrawn();
        stage.waitUntilDrawn();
    }

    // Red with half its alpha, and an opaque blue pixel at the origin of OpenGL's coordinates.
    struct CornerRenderer : ColorRenderer {
        CornerRenderer() : ColorRenderer({255, 0, 0, 128}) {}
        void draw() override {
            ColorRenderer::draw();
            glEnable(GL_SCISSOR_TEST);
            // OpenGL counts from the lower left, so in a layer 20 high these four rows are rows 16
            // to 19 from the top. A picture put upside down would have its blue corner at (1, 1)
            // instead of (1, 18).
            glScissor(0, 0, 4, 4);
            glClearColor(0, 0, 1, 1);
            glClear(GL_COLOR_BUFFER_BIT);
            // Left enabled, the scissor would also cut off later clears and draws in the same
            // context.
            glDisable(GL_SCISSOR_TEST);
        }
    };

    const RecordingLibrary recording;
    CornerRenderer corner;
    ColorRenderer first{red};
    ColorRenderer second{green};
    ColorVideo film{red};
    ColorVideo otherFilm{green};
    LayerWindow stage{{.drawing = GetParam()}};
};

TEST_P(ExternalLayers, OpenGLPictureStandsUprightWithAlphaOnlyInModeZero) {
    stage.surface->getDefaultCamera()->setClearColor(Color(0xFF00FF00));
    const auto clear = stage.add<WidgetLayerOGL>({0, 0}, {20, 20}, nullptr, &corner, 0);
    Picture picture = stage.draw();
    EXPECT_EQ(picture.at(1, 18), blue);
    // Half transparent red over the opaque green of the camera: 255 * 128 / 255 = 128 of red, and
    // 255 * 127 / 255 = 127 of green is left.
    EXPECT_EQ(picture.at(1, 1), (Pixel{128, 127, 0, 255}));

    EXPECT_TRUE(clear->isAlphaBlendingEnabled());
    clear->setAlphaBlendingEnabled(false);
    first.show({255, 0, 0, 128});
    stage.add<WidgetLayerOGL>({30, 0}, {20, 20}, nullptr, &first, 2);
    picture = stage.draw();
    // Without blending the pixel arrives as it was drawn, its alpha of 128 included. The second
    // layer has the same colour but mode 2, and shows it as opaque red although green lies behind
    // it.
    EXPECT_EQ(picture.at(1, 1), (Pixel{255, 0, 0, 128}));
    EXPECT_EQ(picture.at(35, 5), red);
}

TEST_P(ExternalLayers, OpenGLTargetFollowsTheSizeWithinItsLimits) {
    const auto layer = stage.add<WidgetLayerOGL>({0, 0}, {5, 5}, nullptr, &first, 0);
    // A probe that none of the sizes below covers. White at (62, 62) shows that the frame was
    // drawn, whatever the other layer's size did.
    stage.add<WidgetLayerImage>({60, 60}, {4, 4});
    stage.waitUntilDrawn();
    const int largest = int(stage.surface->getMaxTextureSize());
    // Pairs of the size that is set and the target expected for it. Fractions are cut off, as 10.7
    // gives 10, and the result is kept from 1 to the largest texture size. NAN and negative
    // numbers give 1, and infinity gives the largest.
    const std::pair<Vector2f, Vector2i> cases[] = {{{10.7F, 20.2F}, {10, 20}},    {{0.5F, 0}, {1, 1}},
                                                   {{100000, 3}, {largest, 3}},   {{NAN, -4}, {1, 1}},
                                                   {{2, INFINITY}, {2, largest}}, {{30, 30}, {30, 30}}};
    for (const auto& [size, expected] : cases) {
        platform::GlCallCapture capture;
        layer->setSize(size);
        stage.waitUntilDrawn();
        first.show(blue); // a target gets its storage when it is drawn into
        EXPECT_EQ(stage.draw().at(62, 62), white);
        Vector2i allocated;
        for (const platform::GlCall& call : capture.take()) {
            // Arguments 3 and 4 of glTexImage2D are width and height. The last call wins, so a
            // target that is allocated more than once is judged by its final storage.
            if (call.is("glTexImage2D"))
                allocated = {int(call.arguments[3].number), int(call.arguments[4].number)};
        }
        EXPECT_EQ(allocated, expected) << size.x;
    }
    EXPECT_EQ(stage.draw().at(25, 25), blue);
    platform::GlCallCapture moving;
    layer->setPosition(Vector2f(10, 10));
    stage.waitUntilDrawn();
    for (const platform::GlCall& call : moving.take())
        EXPECT_FALSE(call.is("glFramebufferTexture2D")) << "a layer that moves keeps its target";
    EXPECT_EQ(stage.draw().at(35, 35), blue) << "a layer that moves keeps its picture";

    // The layer stands at (10, 10), so 48 by 32 takes it to (58, 42). Pixel (55, 40) lies outside
    // the former 30 by 30, and blue there shows that the old picture is spread over the new size.
    stage.window->setSize(64, 48);
    stage.surface->setSize({64, 48});
    layer->setSize({48, 32});
    EXPECT_EQ(stage.draw().at(55, 40), blue) << "what was drawn stays until the application draws again";
    first.show(red);
    EXPECT_EQ(stage.draw().at(55, 40), red);
}

TEST_P(ExternalLayers, OpenGLRendererIsHeldExactlyWhileItMayBeCalled) {
    Mirath::Logging::Logging::setDebugInfoEnabled(true);
    auto layer = stage.add<WidgetLayerOGL>({0, 0}, {20, 20}, nullptr, &first, 0);
    EXPECT_EQ(stage.draw().at(5, 5), red);
    layer->setRenderer(&second);
    // Checked before the next frame: drawing may still call the old renderer, so the layer must
    // not let go of it at once.
    EXPECT_GT(first.references, 0);
    EXPECT_EQ(stage.draw().at(5, 5), green);
    EXPECT_EQ(first.releases, 1);
    EXPECT_EQ(first.references, 0);

    const platform::LogCapture log;
    layer->setRenderer(nullptr);
    // Without a renderer the layer still shows what the last one drew. The move proves that this
    // picture goes along with the layer and was not merely left in the window.
    layer->setPosition(Vector2f(30, 30));
    EXPECT_THROW(static_cast<void>(layer->getRenderer()), Mirath::Runtime::NullPointerException);
    EXPECT_EQ(stage.draw().at(35, 35), green);
    EXPECT_EQ(second.releases, 1);
    EXPECT_EQ(second.references, 0);
    EXPECT_GT(log.countWith("Invalid Renderer. Call setRenderer() method"), 0);

    first.show(blue);
    layer->setRenderer(&first);
    EXPECT_EQ(stage.draw().at(35, 35), blue);
    // The exchange empties the local pointer, so the test no longer keeps the layer alive once
    // this statement ends.
    stage.root().removeLayer(std::exchange(layer, {}));
    drawTwice();
    EXPECT_EQ(first.references, 0);
}

TEST_P(ExternalLayers, VideoLatchesTheFramesThatAreAnnounced) {
    stage.surface->setPartialUpdateEnabled(true);
    const auto layer = stage.add<WidgetLayerVideo>({0, 0}, {32, 32}, nullptr, &film);
    // Each colour differs from the two before it, so a buffer that partial update left with either
    // of those frames would be noticed.
    for (const Pixel color : {red, green, blue, red, green, blue}) {
        film.color = color;
        layer->FrameInvalidator::invalidate();
        EXPECT_EQ(stage.draw().at(4, 4), color);
    }
    // The colour changes but no new frame is announced, so the one latched last has to stay.
    film.color = red;
    EXPECT_EQ(stage.draw().at(4, 4), blue);
}

TEST_P(ExternalLayers, VideoTakesItsMatrixBeforeTheFirstFrameAndWhileOneIsLatched) {
    // Scales first and moves after, which takes x to 1 - x. Pixel 28 of 32 lies at about 0.89 and
    // so reads the frame at about 0.11, where it is coloured. Unmirrored, the same pixel is white.
    const Matrix4f mirror = Mirath::Math::translation({1, 0, 0}) * Mirath::Math::scaling({-1, 1, 1});
    // Made by hand and not with stage.add, so that it has its matrix before it comes onto a
    // surface.
    const SmartPtr<WidgetLayerVideo> layer(new WidgetLayerVideo(&film));
    layer->setSize({32, 32});
    layer->updateTextureMatrix(mirror);
    stage.root().addLayer(layer);
    EXPECT_EQ(stage.draw().at(28, 4), red);
    layer->updateTextureMatrix(Matrix4f::identity());
    EXPECT_EQ(stage.draw().at(28, 4), white);

    // The matrix in force is the identity, under which (28, 4) is white. Green there means that
    // the matrix set from within the callback was taken and not lost.
    otherFilm.afterLatching = [shown = layer.get(), mirror] { shown->updateTextureMatrix(mirror); };
    layer->setRenderer(&otherFilm);
    EXPECT_EQ(stage.draw().at(28, 4), green);
}

TEST_P(ExternalLayers, VideoRendererHearsOfItsTexturesEndAndIsLetGo) {
    auto layer = stage.add<WidgetLayerVideo>({0, 0}, {32, 32}, nullptr, &film);
    stage.waitUntilDrawn();
    EXPECT_EQ(film.textures, 1);
    layer->setRenderer(nullptr);
    stage.waitUntilDrawn();
    EXPECT_EQ(film.textures, 0);
    EXPECT_EQ(film.references, 0);

    layer->setRenderer(&otherFilm);
    EXPECT_EQ(stage.draw().at(4, 4), green);
    const auto nodes = layer->getGroupNode(); // which keep the texture alive
    // The layer ends while its nodes live on in this test. The renderer therefore has to be let go
    // with the layer, and must not wait for the last holder of the texture.
    stage.root().removeLayer(std::exchange(layer, {}));
    drawTwice();
    EXPECT_EQ(otherFilm.textures, 0);
    EXPECT_EQ(otherFilm.references, 0);
}

INSTANTIATE_TEST_SUITE_P(Pictures, ExternalLayers,
                         testing::Values(Drawing::OnRenderThread, Drawing::OnTimer));

// Changes layers on this thread while frames are being drawn, and compares no picture on the way.
// What counts is that it runs through, leaves an empty window and lets go of every renderer and
// video.
TEST(PictureLayersThreads, ComeChangeAndGoWhileFramesAreDrawn) {
    // A deque keeps its elements in place when it grows. In a vector, emplace_back could move
    // renderers that the layers still use. Both stand before the stage and so outlive it.
    std::deque<ColorRenderer> renderers;
    std::deque<ColorVideo> videos;
    CanvasPainter painter(flat(blue));
    LayerWindow stage;
    // The fixed seed repeats the same values in each run, though not the same timing against the
    // frames.
    std::mt19937 random(7);
    const auto number = [&](int end) { return float(random() % end); };
    for (int round = 0; round < 12; ++round) {
        const auto image = stage.add<WidgetLayerImage>({0, 0}, {20, 20});
        const auto canvas = stage.add<WidgetLayerBitmap>({0, 0}, {40, 40}, image.get(), round % 3);
        const auto own = stage.add<WidgetLayerOGL>({0, 0}, {20, 20}, canvas.get(), nullptr, 0);
        const auto video = stage.add<WidgetLayerVideo>({0, 0}, {20, 20}, image.get(), nullptr);
        canvas->setRedrawListener(&painter);
        canvas->setBackBufferMode(round % 2 * 2);
        for (int step = 0; step < 10; ++step) {
            if (step % 3 == 0)
                image->setNinePatchImage(makeFrame());
            else if (step % 3 == 1)
                image->setImage(paintImage(4, 4, flat(red)));
            // Zero is among the numbers, so layers without any area occur too, as do matrices
            // further down that flatten the video to nothing.
            image->setSize({number(40), number(40)});
            if (step % 4 == 0)
                canvas->invalidate({number(20), number(20), 25, 25});
            else
                canvas->invalidate();
            own->setRenderer(step % 4 == 3 ? nullptr : &renderers.emplace_back(green));
            video->setRenderer(step % 4 == 2 ? nullptr : &videos.emplace_back(green));
            video->updateTextureMatrix(Mirath::Math::scaling({number(3), 1, 1}));
            video->FrameInvalidator::invalidate();
            stage.surface->forceSynchronization(); // does not wait for the frame
            // Pauses of 0 to 1999 microseconds let the next changes fall at different moments of a
            // frame.
            std::this_thread::sleep_for(std::chrono::microseconds(random() % 2000));
        }
        // The other three layers hang below the image, directly or through the canvas, so this
        // takes all of them off.
        stage.root().removeLayer(image);
    }
    stage.waitUntilDrawn();
    EXPECT_EQ(stage.draw(), Picture(64, 64));
    for (const ColorRenderer& renderer : renderers)
        EXPECT_EQ(renderer.references, 0);
    for (const ColorVideo& video : videos)
        EXPECT_EQ(video.references + video.textures, 0);
}

} // namespace
} // namespace pictures
