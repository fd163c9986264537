/*
 * Changes a layer tree in quick random succession while the render thread draws it. `Churn` keeps
 * fourteen layers and takes one random step at a time; its listener for discarded animations
 * changes the tree too, so that one change can begin in the middle of another. Most rounds only
 * force a synchronisation, and every fourth waits for a picture. At the end the window has to look
 * as empty as before, the listeners have to have been called, and no renderer may be left alive.
 */
#include "ui/widget_layers/tests/tinted.h"

#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/widget_layers/kinds/widget_layer_bitmap.h"
#include "ui/widget_layers/kinds/widget_layer_ogl.h"
#include "ui/widget_layers/kinds/widget_layer_skeleton.h"
#include "ui/widget_layers/kinds/widget_layer_text.h"
#include "ui/widget_layers/kinds/widget_layer_video.h"

#include <atomic>

namespace Mirath::UIEngine {
namespace {

std::atomic<int> liveRenderers = 0;
std::atomic<int> rendererCalls = 0;

// It ends with its last reference, as the adapter of one that is written in Java does.
class Renderer final : public WidgetLayerOGL::Renderer, public WidgetLayerVideo::Renderer {
public:
    // For the application, which lets go of it at once.
    static SmartPtr<Renderer> create() {
        // The deleter gives back the reference that the constructor counted instead of deleting
        // the object, so a renderer to which a layer holds a reference outlives this pointer.
        return {new Renderer, [](Renderer* renderer, void*) { renderer->dropReference(); }};
    }

    bool needRedraw() override { return references > 0; }
    void draw() override { rendererCalls += references > 0 ? 1 : 0; }
    void onDraw(uint32_t) override { draw(); }
    void takeReference() override { ++references; }
    void dropReference() override {
        // The decrement and its result are one atomic step, so of two threads that let go at the
        // same time just one sees 0 and deletes.
        if (--references == 0)
            delete this;
    }

    ~Renderer() override { --liveRenderers; }

private:
    Renderer() { ++liveRenderers; }

    std::atomic<int> references = 1;
};

// Changes the tree without waiting for the frames, also from within the listeners.
class Churn final : LayerBitmapRedrawListener, WidgetLayer::AnimationStateListener {
public:
    explicit Churn(LayerWindow& stage) : stage(stage) {
        filter->addFilterPass(pass);
        for (Layer& layer : layers)
            layer = makeLayer();
    }

    void step() {
        // A copy, not a reference into `layers`: a listener that runs during the step may replace
        // that entry, and the layer has to live until the step is over.
        const Layer layer = dice.oneOf(layers);
        switch (dice.below(9)) {
        case 0:
            return replaceOne();
        case 1:
        case 2:
            return move(layer);
        case 3:
            return replaceRenderer(*layer);
        case 4:
            return layer->setGeometryGenerator(
                dice.oneIn(2) ? make<CircleGeometryGenerator>(Vector2f(0.5F, 0.5F), 8, 0.5F) : nullptr);
        case 5:
            // The parentheses make this a count and a value: 2 to 201 equal weights, while the
            // shader declares two.
            return weights->setArray(std::vector(2 + dice.below(200), dice.between(0, 1)));
        case 6:
            return look(*layer);
        default:
            return animate(*layer);
        }
    }

    void end() {
        // Comes first, because removing the layers discards their animations, and the old action
        // would put new layers into the tree or pick from an emptied list.
        discards.action = [] {};
        stage.root().removeAllLayers();
        layers.clear();
    }

    OnDiscarded discards{[this] { dice.oneIn(2) ? replaceOne() : move(dice.oneOf(layers)); }};
    int statesHeard = 0;

private:
    void onRedraw(WidgetLayerBitmap*, jobject) override {}
    void onStarted(const Layer&) override { ++statesHeard; }
    void onFinished(const Layer&) override {}

    Layer makeKind(std::size_t kind) {
        switch (kind) {
        case 0:
            return make<WidgetLayer>();
        case 1:
            return make<WidgetLayerImage>();
        case 2:
            // The temporary pointer drops its reference at the end of this statement; from then on
            // the renderer lives by the reference that the layer took.
            return make<WidgetLayerOGL>(Renderer::create().get(), 0U);
        case 3:
            return make<WidgetLayerVideo>(Renderer::create().get());
        case 4: {
            const auto canvas = make<WidgetLayerBitmap>(CanvasFormat::RGBA8888);
            canvas->setRedrawListener(this);
            return canvas;
        }
        case 5: {
            const auto text = make<WidgetLayerText>();
            text->setText("churn " + std::to_string(made));
            return text;
        }
        default: {
            const auto skeleton = make<WidgetLayerSkeleton>();
            skeleton->setSkeleton(make<Bone>(0, "root"));
            return skeleton;
        }
        }
    }

    Layer makeLayer() {
        // The kinds take turns, so the first fourteen layers are two of each of the seven kinds.
        const Layer layer = makeKind(made++ % 7);
        layer->setSize({12, 12});
        layer->setAnimationStateListener(this);
        // The layers that get the filter share this one object, so a change of `weights` concerns
        // several of them at once.
        if (dice.oneIn(4))
            layer->addFilter(filter);
        stage.root().addLayer(layer);
        return layer;
    }

    void replaceOne() {
        const Layer fresh = makeLayer();
        // The new layer takes the slot before the old one leaves the tree. Removal may discard an
        // animation and so come back here or into `move`, which then find a complete list; `old`
        // keeps the removed layer alive meanwhile.
        const Layer old = std::exchange(layers[dice.below(layers.size())], fresh);
        if (old->getParent() != nullptr)
            old->getParent()->removeLayer(old);
    }

    // Taken by value, since a listener may replace the entry that the caller chose while the layer
    // changes its parent.
    void move(Layer layer) {
        const Layer target = dice.oneOf(layers);
        try {
            (dice.oneIn(2) ? stage.root() : *target).addLayer(layer);
        } catch (const Exception& refusal) {
            // The random target can be the layer itself or lie below it. The tree has to refuse
            // that, and with no other message than this.
            EXPECT_EQ(refusal.getAdditionalInformation(), "Impossible to insert layer itself to itself");
        }
    }

    void replaceRenderer(WidgetLayer& layer) {
        // Null in some cases, which takes the renderer away from the layer. For a kind that is
        // neither of the two below, a new renderer ends unused with this pointer.
        const SmartPtr<Renderer> renderer = dice.oneIn(4) ? nullptr : Renderer::create();
        if (auto* const drawn = dynamic_cast<WidgetLayerOGL*>(&layer))
            drawn->setRenderer(renderer.get());
        if (auto* const video = dynamic_cast<WidgetLayerVideo*>(&layer)) {
            video->setRenderer(renderer.get());
            video->updateTextureMatrix(Matrix4f::identity());
            // Qualified, because the layer inherits several functions of this name.
            video->FrameInvalidator::invalidate();
        }
    }

    void look(WidgetLayer& layer) {
        layer.invalidateTransformCache();
        static_cast<void>(layer.getBoundingBox());
        static_cast<void>(layer.hasActiveTransition());
        static_cast<void>(stage.root().getLayerAtPoint({10, 10}));
        // Switches the listener while the render thread may be reporting a state.
        layer.setAnimationStateListener(dice.oneIn(3) ? nullptr : this);
    }

    void animate(WidgetLayer& layer) {
        // Lasts 0 to 29 ms, so some animations end by themselves and others are still running when
        // a later step replaces or removes them.
        const Animated transaction(ms(std::int64_t(dice.below(30))), &discards);
        layer.setPosition(Vector2f(dice.between(0, 20), dice.between(0, 20)));
        layer.setGeometryGeneratorParam(dice.between(0, 1));
        if (dice.oneIn(4))
            weights->setArray({dice.between(0, 1), 0.5F});
    }

    LayerWindow& stage;
    Dice dice{5};
    std::size_t made = 0;
    Tinted tinted;
    SmartPtr<FilterPass> pass = tinted.makePass({1, 0, 0, 1});
    SmartPtr<Weights> weights{pass->getProperty("weights")};
    SmartPtr<Filter> filter = make<Filter>();
    // Fourteen null pointers until the constructor fills them; 14 is a count here, as it can't be
    // converted to a layer.
    std::vector<Layer> layers{14};
};

TEST(LayerThreads, LayersOfEveryKindComeMoveAndEndWhileFramesAreDrawn) {
    {
        LayerWindow stage;
        const Picture empty = stage.draw();
        // Keeps the render thread drawing.
        stage.root().addAnimation(makeAnimation("QEGeometryGeneratorParam", 1, longerThanAnyTest));
        Churn churn(stage);
        // 200 rounds of 8 steps make 1600 changes, with 50 waits for a drawn frame and 150 mere
        // synchronisations.
        for (int round = 0; round < 200; ++round) {
            for (int step = 0; step < 8; ++step)
                churn.step();
            if (round % 4 == 0)
                stage.waitUntilDrawn();
            else
                stage.surface->forceSynchronization();
        }
        churn.end();
        EXPECT_TRUE(samePicture(empty, stage.draw()));
        EXPECT_TRUE(
            std::ranges::any_of(churn.discards.order, [](const auto& event) { return event.second == 'D'; }));
        EXPECT_GT(churn.statesHeard, 0);
        EXPECT_GT(rendererCalls, 0);
        stage.surface->destroy(); // until then `churn` has to listen
    }
    // Checked outside the block, after the stage and the layers have ended and given back their
    // references.
    EXPECT_EQ(liveRenderers, 0);
}

} // namespace
} // namespace Mirath::UIEngine
