/*
 * Follows effects through their life: construction, program storage, start, update, stop and, if
 * they are reusable, another start. `Slide` is a small effect whose camera, page and buffers the
 * tests can look into or choose, and the fixture's `start` gives it a layer of the size asked for.
 * Elements are made when an effect receives its program storage, so that call comes before the
 * start. The last tests take the whole list of effects through refusals and through odd
 * directions, durations and sizes.
 */
#include "core/runtime/exception.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/group.h"
#include "scene_model/textures/render_target.h"
#include "ui/base/exception.h"
#include "ui/frame/visual_logic.h"
#include "ui/transitions/effects/transition_effect.h"
#include "ui/transitions/tests/transition_stage.h"
#include "ui/widget_layers/transition_command.h"

#include <limits>

namespace Mirath::UIEngine {

namespace {

using EngineModel::Camera;
using EngineModel::Group;

constexpr Duration second = Duration::fromSeconds(1);

// One page that slides, and one that stands still.
class Slide : public TransitionEffect<Slide> {
public:
    Slide(unsigned direction, const Duration& duration, bool aspectCorrect = false)
        : TransitionEffect(direction, duration, aspectCorrect) {}

    [[nodiscard]] Group& getScene() const { return static_cast<Group&>(*getOutputGroup()->getChild(0)); }
    [[nodiscard]] Camera& getCamera() const {
        std::size_t index = 0;
        // Nothing but a camera ends this search, so the scene must have one, as it does after a
        // start.
        while (dynamic_cast<Camera*>(getScene().getChild(index).get()) == nullptr)
            ++index;
        return static_cast<Camera&>(*getScene().getChild(index));
    }
    [[nodiscard]] float getX() const { return page->getNode()->getLocalTransformation()(0, 3); }

    Vector2f textureScale{1, 1};
    bool depth = true;
    bool stencil = false;
    Page page;

private:
    void createElements() override {
        addElement(createOldPage(Program::Picture));
        // Kept so that `setUp` can animate it and a test can tell whether it was made anew.
        page = createNewPage(Program::Picture);
        addElement(page);
    }
    void setUp(VisualLayer* /*layer*/, const Duration& startTime) override {
        page->animatePositionTo(startTime, getDuration(), {1, 0, 0});
    }
    Vector2f getTextureScale() const override { return textureScale; }
    bool needsDepthBuffer() const override { return depth; }
    bool needsStencilBuffer() const override { return stencil; }
};

class TransitionLife : public testing::Test {
protected:
    void start(Transition& effect, const Vector2f& size = {300, 200}) {
        stage.layer->setSize(size);
        // The effect gets the visual layer, not the widget layer whose size was just set, so a
        // frame has to pass in between.
        stage.waitUntilDrawn();
        effect.setProgramStorage(&programs);
        effect.start(stage.layer->getVisualLayer().get(), Duration());
    }

    TransitionStage stage;
    TransitionProgramPropertyStorage programs;
};

TEST_F(TransitionLife, FramesThePageInATargetThatCanBeMade) {
    const auto largest = float(stage.surface->getMaxTextureSize());
    // The target has the layer's size in whole pixels, at least 1 and at most the largest texture:
    // 300.9 gives 300, and 0 gives 1. A texture scale of 2 doubles the height to 400, while 0.5
    // leaves the width at 300. With aspect correction the shorter side of the page is 1: 300 by
    // 200 becomes 1.5 by 1, and the eye stands before its middle at (0.75, 0.5).
    const struct {
        Vector2f layer;
        bool aspectCorrect;
        Vector2f scale, target;
        Vector3f eye;
    } cases[] = {
        {{300.9F, 200}, false, {1, 1}, {300, 200}, {0.5F, 0.5F, 1}},
        {{300, 200}, true, {1, 1}, {300, 200}, {0.75F, 0.5F, 1}},
        {{200, 400}, true, {1, 1}, {200, 400}, {0.5F, 1, 2}},
        {{300, 200}, false, {0.5F, 2}, {300, 400}, {0.5F, 0.5F, 2}},
        {{4, 0}, true, {1, 1}, {4, 1}, {2, 0.5F, 1}},
        {{1e6F, 10}, false, {1, 1}, {largest, 10}, {0.5F, 0.5F, 1}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        Slide effect(1, second, c.aspectCorrect);
        effect.textureScale = c.scale;
        start(effect, c.layer);
        const Camera& camera = effect.getCamera();
        EXPECT_EQ(Vector2f(float(camera.getRenderTarget()->getWidth()),
                           float(camera.getRenderTarget()->getHeight())),
                  c.target);
        EXPECT_EQ(camera.getViewportSize(), c.target);
        EXPECT_LT(length(camera.getLocalTransformation().transformPoint({}) - c.eye), 1e-5);
        // For 200 by 400 the page is 1 wide and the eye is 2 away, which gives 2 / 0.5 = 4, the
        // same as 2 * 400 / 200.
        EXPECT_NEAR(camera.getProjection()(0, 0), c.aspectCorrect ? 2 * c.target.y / c.target.x : 2, 1e-5);
    }
}

TEST_F(TransitionLife, AttachesTheBuffersThatTheEffectNeeds) {
    // The driver packs depth and stencil.
    const std::tuple<bool, bool, int> cases[] = {{true, false, 8}, {true, true, 10}, {false, true, 0}};
    for (const auto& [depth, stencil, attached] : cases) {
        Slide effect(1, second);
        effect.depth = depth;
        effect.stencil = stencil;
        start(effect);
        // In the third case none of these points may be taken: a stencil buffer without depth is
        // not attached at all.
        for (const int point : {8, 9, 10})
            EXPECT_EQ(effect.getCamera().getRenderTarget()->getAttachment(
                          EngineModel::AttachmentPoint(point)) != nullptr,
                      point == attached);
    }
}

TEST_F(TransitionLife, MakesItsElementsAnewOnlyWhileItCanStillStart) {
    Slide effect(1, second, true);
    effect.setReusable();
    // Given twice before the first start, here and in `start`. The count of children below shows
    // that pages made earlier do not stay in the scene.
    effect.setProgramStorage(&programs);
    for (int run = 0; run < 2; ++run) {
        start(effect);
        const auto page = effect.page;
        // During a run this must change nothing, or the page that is moving would be replaced.
        effect.setProgramStorage(&programs);
        EXPECT_EQ(effect.page, page);
        EXPECT_TRUE(effect.update(second));
        // The animation ends at x = 1, which is multiplied by the aspect ratio 300 / 200.
        EXPECT_EQ(effect.getX(), 1.5F) << "stretched to the page";
        EXPECT_EQ(effect.getScene().getChildCount(), 3U) << "two pages and the camera";
        effect.stop();
        EXPECT_FALSE(effect.update(second));
    }
    effect.setPageCache(3, {stage.oldTexture, stage.newTexture});
    EXPECT_EQ(effect.getPageCache(3).second, stage.newTexture);

    Slide once(1, second);
    once.setPageCache(3, {stage.oldTexture, stage.newTexture});
    EXPECT_FALSE(once.getPageCache(3).second);
    start(once);
    once.stop();
    // A finished effect accepts further calls, a second stop included, and has given up its output
    // group.
    once.stop();
    once.setProgramStorage(&programs);
    once.setClearColor(1);
    EXPECT_FALSE(once.getOutputGroup());
}

TEST_F(TransitionLife, RunsWaitingCommandsOnceAtItsStart) {
    struct Note : TransitionCommand, Runtime::Runnable {
        Note(std::string& log, char letter) : TransitionCommand(nullptr), log(log), letter(letter) {}
        Runtime::Runnable* createTask() override { return this; }
        void run() override { log += letter; }
        std::string& log;
        char letter;
    };
    std::string log;
    Slide effect(1, second);
    effect.setReusable();
    for (const char letter : {'a', 'b'})
        effect.addPendingCommand(SmartPtr<Note>(new Note(log, letter)));
    start(effect);
    // Added while the effect runs, `c` is run neither now nor at the second start, and `a` and `b`
    // are not run again.
    effect.addPendingCommand(SmartPtr<Note>(new Note(log, 'c')));
    effect.stop();
    start(effect);
    EXPECT_EQ(log, "ab");
}

// Catches the engine's own exceptions only. Any other goes on to the test framework and fails the
// test.
std::string getFailure(const std::function<void()>& operation) {
    try {
        operation();
    } catch (const System::ExceptionBase& exception) {
        return exception.getMessage();
    }
    return "nothing was thrown";
}

TEST_F(TransitionLife, RefusesWithTheseWords) {
    const auto message = [](const std::string& kind, const std::string& module, const std::string& text) {
        return "Exception: " + kind + "; Module: Core::" + module + "; Additional information: " + text;
    };
    const auto ui = [&](const std::string& text) { return message("UndefinedException", "UIEngine", text); };
    const auto null = [&](const std::string& text) { return message("UndefinedException", "Runtime", text); };
    const auto state = [&](const std::string& text) { return message("Illegal state", "Animation", text); };
    const auto argument = [&](const std::string& text) {
        return message("Invalid argument", "Animation", text);
    };

    Slide effect(1, second);
    VisualLayer orphan(false);
    KeyAnimator<float> path;
    // The rows share `effect` and `path`, so their order counts. A start without visual logic does
    // not use the effect up, and the row after it succeeds. The effect then refuses because it is
    // running and, once stopped, because it is not reusable. `path` has to be animated while it is
    // still empty, before the next row gives it a key.
    const std::pair<std::function<void()>, std::string> cases[] = {
        {[] { Slide(1, Duration(-1)); }, ui("Transition::constructor() Duration has negative value")},
        {[&] { effect.start(&orphan, {}); }, null("Visual Logic is dead")},
        {[&] { start(effect); }, "nothing was thrown"},
        {[&] { start(effect); }, ui("try to start transition which running")},
        {[&] { effect.stop(), start(effect); }, ui("try to start transition twice")},
        {[&] { start(effect); }, ui("try to start transition which running")},
        {[&] { (void)path.animate(0); }, state("KeyAnimator, animate error, key list is empty")},
        {[&] {
             // The key at 0.6 is accepted; the one at 0.5 lies before it and causes the refusal.
             path.addKey({0.6F, nullptr}), path.addKey({0.5F, nullptr});
         },
         argument("KeyAnimator addKey error, keys must be sorted")},
        {[] { Animation::AccelerateDecelerateInterpolator(0, 0.25F).setPlateau(0.5F); },
         argument("InterpolatorException, start time - 0, end time - 0.25, start value - 0, end value - 1, "
                  "repeat count - 1, reverse time - 0, reverse value - 0; Additional message: a plato value "
                  "must be less than 0.5")},
        {[] { (void)TransitionGeometry().getBufferName(4); },
         argument("TransitionGeometry, getBufferName - index is out of list size")},
        {[] { TransitionGeometry().resizeIndexBuffer(6); },
         state("TransitionGeometry::resizeIndexBuffer error - index buffer was not created")},
        {[&] { stage.surface->getVisualLogic()->createTransitionMaterial(11)->setProgram(nullptr); },
         null("TransitionMaterial: Bad material type")},
    };
    for (const auto& [operation, expected] : cases)
        EXPECT_EQ(getFailure(operation), expected);

    for (const auto& [name, create] : effects) {
        const SmartPtr<Transition> bare = create(1, second);
        EXPECT_EQ(getFailure([&] { bare->setProgramStorage(nullptr); }),
                  message("Illegal state", "Runtime", "Material could not be created"));
        // Without elements a start still succeeds, but the first update already reports that the
        // effect is over.
        bare->resetElements();
        bare->start(stage.layer->getVisualLayer().get(), {});
        EXPECT_FALSE(bare->update(second)) << name << " has no elements";
    }
}

TEST_F(TransitionLife, EndsWhateverItIsGiven) {
    constexpr float nan = std::numeric_limits<float>::quiet_NaN();
    // Directions outside 1 to 4, a duration of 0, and layers that are empty, narrower than a
    // pixel, not a number or very long. None of these may keep an effect from reaching its end.
    const struct {
        unsigned direction;
        int milliseconds;
        Vector2f size;
    } cases[] = {{0, 3, {120, 90}}, {5, 2, {120, 90}},   {0xFFFFFFFF, 1, {120, 90}}, {1, 0, {120, 90}},
                 {1, 3, {0, 0}},    {2, 3, {0.4F, 300}}, {3, 3, {nan, nan}},         {4, 3, {100000, 10}}};
    for (const auto& c : cases) {
        stage.layer->setSize(c.size);
        for (const auto& [name, create] : effects)
            ASSERT_TRUE(stage.runToEnd(create(c.direction, Duration::fromMilliseconds(c.milliseconds))))
                << name << ", case " << &c - cases;
    }
    // The runs ended as finished; none was reported as stopped.
    EXPECT_EQ(stage.endings->stopped, 0);
}

} // namespace

} // namespace Mirath::UIEngine
