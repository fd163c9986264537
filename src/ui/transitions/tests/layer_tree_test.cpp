/*
 * Puts transitions on a layer inside a tree of widget layers and looks at the whole window before,
 * during and after the change. `show` swaps the children, and the transition is added before
 * another frame is waited for, because it has to begin with the old picture. This is repeated
 * under clipping and filtering parents and with partial redraw. The last test draws on a render
 * thread while animations and layers are taken away at random moments.
 */
#include "scene_model/properties/program_property.h"
#include "ui/transitions/effects/flip3_transition.h"
#include "ui/transitions/effects/rotate_cube_transition.h"
#include "ui/transitions/tests/transition_stage.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

#include <random>

namespace Mirath::UIEngine {

namespace {

using EngineModel::ShaderType;

void show(TransitionStage& stage, WidgetLayer& parent, const TestPage& page) {
    parent.removeAllLayers();
    stage.add<WidgetLayerImage>({0, 0}, {TestPage::width, TestPage::height}, &parent)
        ->setImage(page.getImage());
}

// `.bgra` exchanges red and blue and leaves green and alpha. Under a parent with this filter the
// blue of a page is therefore found in channel 0.
SmartPtr<Filter> createRedBlueSwap() {
    const auto shader = [](uint32_t type, const char* text) {
        return SmartPtr<EngineModel::ShaderProperty>(new EngineModel::StringShaderProperty(type, text));
    };
    const SmartPtr<FilterPass> pass(new FilterPass(true));
    pass->setProperty(
        PROPERTY_NAME_PROGRAM,
        SmartPtr<Property>(new EngineModel::ShaderHolderProgramProperty(
            shader(ShaderType::Vertex, "attribute vec3 QEPositions; attribute vec2 QETextureCoords;"
                                       "uniform mat4 QEWorldViewProjection; varying vec2 place;"
                                       "void main() { place = QETextureCoords;"
                                       "gl_Position = QEWorldViewProjection * vec4(QEPositions, "
                                       "1.0); }"),
            shader(ShaderType::Fragment, "precision mediump float; uniform sampler2D QETexture; "
                                         "varying vec2 place;"
                                         "void main() { gl_FragColor = texture2D(QETexture, "
                                         "place).bgra; }"))));
    const SmartPtr<Filter> filter(new Filter);
    filter->addFilterPass(pass);
    return filter;
}

struct FrameCount : DrawControllerEndFrameCallback {
    void onFrameEnd() override { ++count; }
    int count = 0;
};

enum class Parent { Plain, Clipping, Filtered };

// The window before the change, at four points of a transition from 0 to 1, and
// after it has been removed.
std::vector<Picture> recordChange(Parent parent, bool partialRedraw) {
    TransitionStage stage(200, 150);
    stage.surface->setPartialUpdateEnabled(partialRedraw);
    const SmartPtr<WidgetLayer> outer = stage.add({20, 10}, {100, 80});
    outer->setChildrenClipping(parent == Parent::Clipping);
    if (parent == Parent::Filtered)
        outer->addFilter(createRedBlueSwap());
    // It stands at (35, 35) in the window, while the parent ends at x = 120 and y = 90. The point
    // (125, 80), checked later, is thus beyond the parent.
    stage.layer = stage.add({15, 25}, {TestPage::width, TestPage::height}, outer.get());
    show(stage, *stage.layer, oldPage);
    // Until every buffer of the window has been drawn whole.
    for (int frame = 0; frame < 4; ++frame)
        stage.waitUntilDrawn();
    std::vector<Picture> frames{stage.window.picture()};

    show(stage, *stage.layer, newPage);
    stage.layer->addAnimation(stage.describe(RotateCubeTransition::create(1, TransitionStage::longTime)));
    for (const float progress : {0.0F, 0.4F, 0.6F, 1.0F})
        frames.push_back(stage.drawAt(progress));
    // The transition still answers after it has reached 1. This also leaves a half-turned picture
    // in the window, so the frame after the removal cannot pass by keeping the old pixels.
    EXPECT_NE(stage.drawAt(0.5F), frames.back());
    stage.layer->removeAllAnimations();
    frames.push_back(stage.draw());
    return frames;
}

TEST(TransitionInATree, GoesFromTheOldChildrenToTheNewWithPartialRedrawToo) {
    for (const Parent parent : {Parent::Plain, Parent::Clipping, Parent::Filtered}) {
        SCOPED_TRACE(int(parent));
        // By index: 0 is before the change, 1 to 4 are at progress 0, 0.4, 0.6 and 1, and 5 is
        // after the removal.
        const std::vector<Picture> whole = recordChange(parent, false);
        EXPECT_TRUE(samePicture(whole[0], whole[1], 1)) << "it begins with what was there";
        EXPECT_TRUE(samePicture(whole[5], whole[4], 1)) << "it ends with what stays";
        const std::size_t blue = parent == Parent::Filtered ? 0 : 2;
        EXPECT_EQ(whole[0].at(60, 50)[blue], oldPage.blue);
        EXPECT_EQ(whole[5].at(60, 50)[blue], newPage.blue);
        EXPECT_EQ(whole[2].at(125, 80)[blue] != 0, parent == Parent::Plain) << "beyond the parent";

        // If a redrawn region were too small, old pixels would be left behind. The comparison with
        // frames drawn whole brings them out.
        const std::vector<Picture> partial = recordChange(parent, true);
        for (std::size_t frame = 0; frame < whole.size(); ++frame)
            EXPECT_TRUE(samePicture(whole[frame], partial[frame])) << "frame " << frame;
    }
}

TEST(TransitionInATree, LeavesTheNewContentAndASurfaceAtRest) {
    // The surface is given its address, so it is declared before the stage and outlives it.
    FrameCount frames;
    TransitionStage stage;
    stage.surface->setPartialUpdateEnabled(true);
    show(stage, *stage.layer, oldPage);
    stage.waitUntilDrawn();
    show(stage, *stage.layer, newPage);
    // It stays at 40 % to its last frame.
    ASSERT_TRUE(stage.runToEnd(Flip3Transition::create(1, Duration::fromMilliseconds(20))));

    stage.surface->setDrawFrameListener(&frames);
    EXPECT_TRUE(stage.vm.runUntil([&] { return stage.window.picture() == newPage.getPicture(); }));
    stage.vm.runFor(std::chrono::milliseconds(100));
    // The listener counts from the end of the transition. The last change may take a frame or two,
    // but if something still asked for redrawing, 100 ms would bring many more.
    EXPECT_LE(frames.count, 2);
}

TEST(TransitionThreads, ComeAndGoWithTheirLayersWhileFramesRun) {
    TransitionStage stage(TestPage::width, TestPage::height, zel_testing::Drawing::OnRenderThread);
    // The fixed seed repeats the choices from run to run, though not the timing of the threads.
    std::mt19937 random(19);
    for (int round = 0; round < 150; ++round) {
        const CreateEffect create = std::next(effects.begin(), round % effects.size())->second;
        show(stage, *stage.layer, round % 2 == 0 ? oldPage : newPage);
        // A transition of 3 ms may end by itself while the round is still going; a long one lasts
        // until something takes it away.
        stage.layer->addAnimation(
            stage.describe(create(1 + random() % 4, random() % 2 == 0 ? Duration::fromMilliseconds(3)
                                                                      : TransitionStage::longTime)));
        stage.progress->value = float(random() % 100) / 100;
        // About one round in four goes on without waiting, so an animation can be removed before
        // it was ever drawn.
        if (random() % 4 != 0)
            stage.waitUntilDrawn();

        // With choice 2 the animation stays, and the next round swaps the children and adds
        // another to the same layer.
        if (const auto choice = random() % 3; choice == 0) {
            stage.layer->removeAllAnimations();
        } else if (choice == 1) {
            stage.root().removeLayer(stage.layer);
            stage.layer = stage.add({0, 0}, {TestPage::width, TestPage::height});
        }
    }
    stage.layer->removeAllAnimations();
    show(stage, *stage.layer, newPage);
    stage.waitUntilDrawn();
    EXPECT_TRUE(samePicture(newPage.getPicture(), stage.draw()));
}

} // namespace

} // namespace Mirath::UIEngine
