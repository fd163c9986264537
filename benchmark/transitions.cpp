// What a page transition costs on a layer as large as the window. The frames
// are drawn on this thread, and include the swap.

#include "benchmark/group.h"
#include "benchmark/table.h"
#include "testing/engine/layer_window.h"
#include "ui/animation/curves/timing_function.h"
#include "ui/animation/descriptions/transition_animation.h"
#include "ui/transitions/effects/curve_transition.h"
#include "ui/transitions/effects/fade_in_out_transition.h"
#include "ui/transitions/effects/through_transition.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

namespace benchmark {

namespace {

using namespace Mirath;
using namespace Mirath::UIEngine;

constexpr int width = 480;
constexpr int height = 300;
// With an hour to run, an animation does not end between two measured frames.
constexpr Duration longTime = Duration::fromHours(1);

using CreateEffect = SmartPtr<Transition> (*)(unsigned direction, const Duration& duration);

// Where most is moving.
struct HalfWay : Animations::IAnimationTimingFunction {
    // The time is ignored, so every frame shows the transition at the same 45 percent, however
    // long the measurement runs.
    float getInterpolationTime(float /*t*/) override { return 0.45F; }
};

class TransitionWindow : private DrawControllerEndFrameCallback {
public:
    TransitionWindow() {
        const SmartPtr<Image::Image> page(
            new Image::Image(width, height, Image::ColorConfig::RGBA, Image::ColorConfig::Byte));
        // Bytes of 255 make each pixel opaque white: 480 x 300 pixels of 4 bytes are 576,000
        // bytes.
        std::fill_n(page->getData(), page->getDataSize(), 0xFF);
        layer->setImage(page);
        stage.surface->setDrawFrameListener(this);
    }

    void addRows(std::vector<Row>& rows, const std::string& name, CreateEffect create) {
        // Builds a new animation and effect on each call and draws the first frame with them, so
        // that making them counts in the row that measures the start.
        const auto start = [this, create] {
            const SmartPtr<Animations::TransitionAnimation> animation(
                new Animations::TransitionAnimation(1, longTime));
            animation->setTransition(create(1, longTime));
            animation->setTimingFunction(SmartPtr<HalfWay>(new HalfWay));
            layer->addAnimation(animation);
            playing = create;
            drawFrame();
        };
        // Untimed preparation. If this effect already plays, it goes on; otherwise it is started
        // and a second frame drawn, so that the step meets a running transition and not its first
        // frame.
        const auto keepPlaying = [this, create, start] {
            // The address of the create function tells the effects apart, so each effect needs a
            // function of its own.
            if (playing == create)
                return;
            start();
            drawFrame();
        };
        rows.push_back({name + ": the frame that starts it", start, [this] { rest(); }});
        rows.push_back({name + ": a running frame", [this] { drawFrame(); }, keepPlaying});

        // Started once, here, so that the row times nothing but update. The step holds a
        // reference, which keeps the effect alive as long as the row. Its argument is 0.45 of an
        // hour, 27 minutes, to match HalfWay.
        const SmartPtr<Transition> alone = create(1, longTime);
        alone->setProgramStorage(&programs);
        alone->start(layer->getVisualLayer().get(), {});
        rows.push_back({name + ": update alone", [alone] { alone->update(longTime * 0.45F); }});
    }

    [[nodiscard]] Row makeRowWithoutTransition() {
        return {"the page alone", [this] { drawFrame(); }, [this] { rest(); }};
    }

private:
    void onFrameEnd() override { drawn = true; }

    void drawFrame() {
        // Cleared before the request, or the end of an earlier frame would end the wait at once.
        // onFrameEnd sets it while runUntil runs.
        drawn = false;
        stage.surface->requestRedraw();
        (void)stage.vm.runUntil([this] { return drawn; });
    }

    void rest() {
        // Clears the mark and tests its old value in one step. With nothing playing no frame is
        // drawn, so repeated calls cost next to nothing.
        if (std::exchange(playing, nullptr) == nullptr)
            return;
        layer->removeAllAnimations();
        drawFrame();
        drawFrame(); // which frees its textures
    }

    // Declared before the stage, so that the virtual machine is there when the window is made and
    // outlives it.
    zel_testing::JavaVm vm{zel_testing::JavaVm::Checks::Off};
    zel_testing::LayerWindow stage{
        {.width = width, .height = height, .drawing = zel_testing::Drawing::OnTimer}};
    const SmartPtr<WidgetLayerImage> layer = stage.add<WidgetLayerImage>({0, 0}, {width, height});
    TransitionProgramPropertyStorage programs;
    CreateEffect playing = nullptr;
    bool drawn = false;
};

const Group group("transitions", "three page transitions: their start, their frames and their steps", [] {
    TransitionWindow window;
    // The rows hold pointers to the window, so it has to stay in place until measure returns.
    std::vector<Row> rows{window.makeRowWithoutTransition()};
    window.addRows(rows, "FadeInOut", &FadeInOutTransition::create);
    window.addRows(rows, "Curve", &CurveTransition::create);
    window.addRows(rows, "Through", &ThroughTransition::create);
    measure("A page of 480 x 300", rows);
});

} // namespace

} // namespace benchmark
