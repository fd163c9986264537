#include "platform/gles/call_capture.h"
#include "platform/log/log_capture.h"
#include "renderer/tests/fill.h"
#include "renderer/tests/quad_scene.h"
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
    clipStart->setSimpleClipStart(true);
    clipEnd->setSimpleClipEnd(true);
    camera().setScissorsRect({10, 10}, {140, 120});
    camera().setScissors(true);
    scene.render.simpleClipping = true;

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
    for (const platform::LogRecord& record : log.records())
        if (record.text.find("is left out") != std::string::npos)
            failures.push_back(record.text.substr(0, record.text.find(' ', 2)));
    EXPECT_EQ(failures, (std::vector<std::string>{"A drawable", "A camera"}));
}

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
    scene.render.glConnectionInfo.extensions = {}; // no fences
    scene.render.requestFence();
    EXPECT_EQ(finishes(), 1);
    EXPECT_EQ(finishes(), 0);
}
