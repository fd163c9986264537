/*
 * Draws scenes of plain quads through the renderer and reads single pixels back, to check which GL
 * state a frame sets up for itself and what it leaves alone. A test changes materials, cameras or
 * render settings, calls draw() and compares pixels, log records, flags or captured calls. The
 * fixture keeps one window for the frames of a test, so what one frame leaves behind is what the
 * next one starts with.
 */
#include "platform/gles/call_capture.h"
#include "platform/log/log_capture.h"
#include "renderer/tests/fill.h"
#include "renderer/tests/quad_scene.h"
#include "scene_model/graphic_buffers/graphic_buffer_android_native.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/textures/render_target.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <functional>
#include <stdexcept>

using namespace Mirath::GraphicsEngine;
using namespace zel_testing;

namespace {

// An application that draws with its own OpenGL ES code and tidies up nothing.
struct Application final : ExternalRenderInterface {
    bool needRedraw() override { return true; }
    void draw() override { code(); }

    // Has to be set before a frame uses the application, since calling an empty std::function
    // throws std::bad_function_call.
    std::function<void()> code;
};

class StateDrawing : public testing::Test {
protected:
    Camera& camera() { return *scene.cameras.front(); }

    const zel_testing::RecordingLibrary recording;
    Application application; // the renderer lets it go last
    QuadScene scene;
};

constexpr Pixel black{0, 0, 0, 255};

// The clear comes before the scissor is narrowed and the colour mask closed, so that green can
// reach the target. Much of what follows would spoil later drawing if it stayed: a scissor and a
// viewport of one pixel, depth and stencil tests that never pass, culling of both faces and a
// blend that yields zero.
void leaveAMess() {
    glClearColor(0, 1, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    GLuint arrays = 0;
    glGenVertexArrays(1, &arrays);
    glBindVertexArray(arrays);
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 0, 1, 1);
    glViewport(0, 0, 1, 1);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_NEVER);
    glEnable(GL_CULL_FACE);
    glCullFace(GL_FRONT_AND_BACK);
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_NEVER, 0, 0xFF);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ZERO, GL_ZERO);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    glActiveTexture(GL_TEXTURE3);
    glBindTexture(GL_TEXTURE_2D, 0);
    glUseProgram(0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
}

} // namespace

TEST_F(StateDrawing, cutsWhatACameraDrawsToAllItsAreas) {
    const SmartPtr<Quad> background = scene.addQuad(red, 0, 0, QuadScene::width, QuadScene::height);
    const SmartPtr<Quad> clipStart = scene.addQuad(blue, 20, 20, 100, 100);
    const SmartPtr<Quad> clipped = scene.addQuad(green, 0, 0, 200, 60);
    const SmartPtr<Quad> clipEnd = scene.addQuad(blue, 20, 20, 100, 100);
    scene.addQuad(white, 100, 100, 156, 50);
    // The green quad lies between the two markers and is cut to their rectangle; the white one
    // follows the end marker and is not. The markers themselves must not show: the blue end marker
    // covers (25, 25), yet green is expected there.
    clipStart->setSimpleClipStart(true);
    clipEnd->setSimpleClipEnd(true);
    camera().setScissorsRect({10, 10}, {140, 120});
    camera().setScissors(true);
    scene.render.simpleClipping = true;

    // The camera's scissor is a position and a size, so it spans x 10 to 149 and y 10 to 129:
    // (145, 125) is inside, (155, 125) is not. The markers span 20 to 119, so green shows at x 119
    // and the red background at x 121.
    const struct {
        int x, y;
        Pixel color;
    } places[] = {
        {5, 5, black}, {145, 125, white}, {155, 125, black}, {120, 135, black}, // the camera's own scissor
        {15, 15, red}, {25, 25, green},   {119, 25, green},  {121, 25, red},    // the clipping region
    };
    fill(black);
    scene.draw();
    for (const auto& [x, y, color] : places)
        EXPECT_EQ(QuadScene::at(x, y), color) << x << ' ' << y;

    camera().setScissors(false);
    scene.render.partialUpdateEnabled = true;
    scene.settle();
    // Black marks the pixels that the next frame leaves alone. The white quad covers both (190,
    // 120) and (230, 120), so white at the first and black at the second means that just part of
    // it was drawn again.
    fill(black);
    clipped->setColor(blue);
    scene.draw();
    EXPECT_EQ(QuadScene::at(25, 25), blue);
    EXPECT_EQ(QuadScene::at(190, 120), white);
    EXPECT_EQ(QuadScene::at(230, 120), black); // outside of what has changed
    EXPECT_FALSE(glIsEnabled(GL_SCISSOR_TEST));

    scene.settle(); // drawables that only clip are never drawn, and don't count as changed for ever
    EXPECT_TRUE(scene.render.dirtyRect.isEmpty());
}

// A new window holds magenta, depth 0 and stencil 0xAA. The red quad shows where both of its tests pass.
TEST(CameraSetup, clearsWhatTheCameraAsksFor) {
    // The quad passes its stencil test where the buffer holds the listed value. Without a stencil
    // clear that is the old 0xAA. Without a depth clear the old 0 hides the quad and the camera's
    // white shows. "no colour" asks for 1 where the buffer holds 0, so the quad fails and magenta
    // stays. In the last case (5, 5) lies left of the viewport, where the clear reaches but the
    // quad does not.
    const struct {
        const char* name;
        void (*change)(Camera&);
        uint32_t stencil;
        Pixel color;
    } cases[] = {
        {"everything", [](Camera&) {}, 0, red},
        {"another stencil value", [](Camera& c) { c.setStencilClearValue(7); }, 7, red},
        {"no stencil", [](Camera& c) { c.setClearStencil(false); }, 0xAA, red},
        {"no depth", [](Camera& c) { c.setClearDepth(false); }, 0, white},
        {"no colour", [](Camera& c) { c.setClearColorEnabled(false); }, 1, {255, 0, 255, 255}},
        {"beyond the viewport",
         [](Camera& c) {
             c.setViewport({20, 0}, {100, 100});
         },
         0, white},
    };
    for (const auto& [name, change, stencilValue, color] : cases) {
        QuadScene scene;
        const SmartPtr<DepthProperty> depth(new DepthProperty);
        depth->setDepthTestEnabled(true);
        const SmartPtr<StencilProperty> stencil(new StencilProperty);
        stencil->setStencilPropertyEnabled(true);
        stencil->setFunction(StencilFunction::Equal, stencilValue, 0xFF);
        const SmartPtr<Quad> quad = scene.addQuad(red, 0, 0, 20, 20);
        quad->material->setProperty("depth", depth);
        quad->material->setProperty("stencil", stencil);
        change(*scene.cameras.front());
        scene.draw();
        EXPECT_EQ(QuadScene::at(5, 5), color) << name;
    }
}

TEST_F(StateDrawing, keepsTheBackBufferWhenAsked) {
    scene.addQuad(red, 0, 0, 20, 20);
    for (const bool preserved : {true, false}) {
        scene.render.bufferPreserved = preserved;
        scene.draw();
        scene.window.context.swapBuffers();
        EXPECT_EQ(QuadScene::at(5, 5) == red, preserved);
    }
}

TEST_F(StateDrawing, tellsThePlatformWhereItIsGoingToDraw) {
    std::vector<int> region;
    scene.render.setDamageRegionCallback([&](int x, int y, int width, int height) {
        region = {x, y, width, height};
        return true;
    });
    const SmartPtr<Quad> quad = scene.addQuad(red, 140, 10, 100, 20);
    scene.render.partialUpdateEnabled = true;
    for (const Pixel& color : {red, green, blue, red, green}) { // until the first, whole frame is forgotten
        quad->setColor(color);
        scene.draw();
    }
    const ScissorRect& drawn = scene.render.scissorRect;
    EXPECT_EQ(region, (std::vector<int>{drawn.x, drawn.y, drawn.width, drawn.height}));
    // The quad starts at x 140 and y 10, so swapped axes would fail here, and so would a region
    // that starts at 0, 0 like the whole window.
    EXPECT_GT(drawn.x, drawn.y);
}

// glClear obeys the colour mask, and the quad is drawn with all four channels closed. The second
// frame has to open them before it clears, or the new colour 0x80FF0000 would not arrive as red
// 255 with alpha 128.
TEST_F(StateDrawing, clearsWhateverTheLastDrawableLeft) {
    const SmartPtr<Quad> quad = scene.addQuad(red, 0, 0, 10, 10);
    const SmartPtr<ColorMaskProperty> mask(new ColorMaskProperty);
    mask->setColorMaskingEnabled(true);
    mask->setWriteState(false, false, false, false);
    quad->material->setProperty("mask", mask);
    scene.draw();
    camera().setClearColor(Mirath::Image::Color(0x80FF0000));
    scene.draw();
    EXPECT_EQ(QuadScene::at(5, 5), (Pixel{255, 0, 0, 128}));
}

TEST_F(StateDrawing, leavesOutWhatFailsAndSaysItOnce) {
    const SmartPtr<AlphaBlendProperty> blending(new AlphaBlendProperty);
    blending->setFactors(99, 99);
    scene.addQuad(red, 0, 0, 20, 20)->material->setProperty("blending", blending);
    scene.addQuad(green, 10, 10, 20, 20);

    const SmartPtr<Camera> failing = QuadScene::makeCamera();
    failing->setRenderTarget(SmartPtr<RenderTarget>(new RenderTargetExternalRender));
    const SmartPtr<Camera> last = QuadScene::makeCamera();
    last->setClearColorEnabled(false);
    scene.cameras = {nullptr, scene.cameras.front(), failing, last};

    const platform::LogCapture log;
    scene.draw();
    scene.draw();
    EXPECT_EQ(QuadScene::at(5, 5), white);
    EXPECT_EQ(QuadScene::at(15, 15), green);
    std::vector<std::string> failures;
    // Keeps the first two words of a message: the search for a space starts at index 2, past the
    // one after "A", so "A drawable" is what remains. Two frames with several cameras must still
    // give one entry for the quad and one for the camera.
    for (const platform::LogRecord& record : log.records())
        if (record.text.find("is left out") != std::string::npos)
            failures.push_back(record.text.substr(0, record.text.find(' ', 2)));
    EXPECT_EQ(failures, (std::vector<std::string>{"A drawable", "A camera"}));
}

// The target has a size but no attachment in the first frame, so nothing can be drawn into it. If
// the camera were marked as rendered all the same, it would not be tried again and the picture
// would stay missing.
TEST_F(StateDrawing, triesAScenesOnlyPictureUntilItIsDrawn) {
    const SmartPtr<RenderTargetToTexture> target(new RenderTargetToTexture);
    target->setSize(8, 8);
    const SmartPtr<Camera> once = QuadScene::makeCamera();
    once->setRenderOnce(true);
    once->setRenderTarget(target);
    const SmartPtr<Scene> picture(new Scene);
    picture->addChild(once);
    scene.root.addChild(picture);

    scene.draw();
    EXPECT_FALSE(once->isRendered()) << "the target has no texture yet";
    target->attachTexture2D(ColorAttachment0, makeTexture(), 0);
    scene.draw();
    EXPECT_TRUE(once->isRendered());
}

TEST_F(StateDrawing, outlivesTheApplicationsOwnCode) {
    const SmartPtr<RenderTargetExternalRender> target(new RenderTargetExternalRender);
    target->setSize(16, 16);
    target->setExternalRenderInterface(&application);
    const SmartPtr<Texture2DAttachmentProperty> texture = makeTexture();
    target->attachTexture2D(ColorAttachment0, texture, 0);

    scene.addQuad(red, 0, 0, 20, 20);
    const SmartPtr<Quad> screen = scene.addQuad(white, 100, 100, 50, 50);
    screen->showTexture(texture);
    const std::function<void()> codes[] = {leaveAMess, [] {
                                               leaveAMess();
                                               throw std::runtime_error("lost");
                                           }};
    for (const auto& code : codes) {
        application.code = code;
        // The second frame starts from the state left by the first. Green shows that the
        // application's clear reached the texture, even if it threw afterwards, and white that the
        // window's own clear was not held to a single pixel.
        for (int frame = 0; frame < 2; ++frame) {
            scene.draw();
            EXPECT_EQ(QuadScene::at(10, 10), red);
            EXPECT_EQ(QuadScene::at(110, 110), green);
            EXPECT_EQ(QuadScene::at(200, 20), white);
            EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
        }
    }
}

TEST_F(StateDrawing, waitsForTheGPUWhenSomebodyReadsAlong) {
    const auto finishes = [this] {
        platform::GlCallCapture capture;
        scene.draw();
        return std::ranges::count_if(capture.take(), [](const auto& call) { return call.is("glFinish"); });
    };
    EXPECT_EQ(finishes(), 0);
    // A requested fence then has to be replaced by glFinish. The request holds for one frame, so
    // the count is back at 0 in the next.
    scene.render.glConnectionInfo.extensions = {}; // no fences
    scene.render.requestFence();
    EXPECT_EQ(finishes(), 1);
    EXPECT_EQ(finishes(), 0);

    const SmartPtr<RenderTargetToTexture> target(new RenderTargetToTexture);
    target->setSize(8, 8);
    target->attachTexture2D(ColorAttachment0, makeTexture(), 0);
    camera().setRenderTarget(target);
    EXPECT_EQ(finishes(), 0);
    using Mirath::Image::ColorConfig;
    const SmartPtr<Texture2DAttachmentProperty> texture = makeTexture();
    texture->setGraphicBuffer(
        SmartPtr<GraphicBuffer>(new GraphicBufferAndroidNative(8, 8, ColorConfig::RGBA, ColorConfig::Byte)));
    target->attachTexture2D(ColorAttachment0, texture, 0);
    EXPECT_EQ(finishes(), 1) << "the processor may read a platform buffer right after the frame";
}
