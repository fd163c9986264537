// What animations made of a uniform of a filter pass or of a material stays in the picture, whatever else the
// application changes.

#include "ui/widget_layers/tests/tinted.h"

namespace Mirath::UIEngine {
namespace {

using Animations::CustomPropertyAnimation;
using Animations::PropertyAnimationT;
using ColorAnimation = CustomPropertyAnimation<PropertyAnimationT<Vector4f>>;

constexpr Pixel green{0, 255, 0, 255};
constexpr Pixel cyan{0, 255, 255, 255};
constexpr Pixel red{255, 0, 0, 255};

enum class Kind { Pass, Material };

void PrintTo(Kind kind, std::ostream* out) {
    *out << (kind == Kind::Pass ? "pass" : "material");
}

// A layer in the left half of the window that shows the sum of two uniforms. The application has set "tint"
// to black, and an animation has made it green.
class AnimatedUniform : public testing::TestWithParam<Kind> {
protected:
    AnimatedUniform() {
        stage.surface->setPartialUpdateEnabled(true);
        stage.surface->suspend(); // the set-up runs again after it
        stage.surface->resume();
        holder->setProperty("QEProgram", makeProgram("uniform vec4 more;", "tint + more"));
        holder->setProperty("tint", makeProperty(Vector4f(0, 0, 0, 1)));
        holder->setProperty("more", makeProperty(Vector4f()));
        addTo(*layer);
        // Without a start value it leaves from the black just set. The 1 ms is over by the time
        // drawAtRest returns, so the tests begin with the animation done.
        layer->addAnimation(makeColorAnimation({0, 1, 0, 1}, ms(1)), holder->getId());
        EXPECT_EQ(drawAtRest(stage, {layer}).at(16, 16), green);
    }

    static SmartPtr<ColorAnimation> makeColorAnimation(const Vector4f& end, Duration duration) {
        const auto animation = make<ColorAnimation>("tint");
        animation->setEndValue(end);
        animation->setDuration(duration);
        return animation;
    }

    static SmartPtr<Filter> makeFilter(const SmartPtr<FilterPass>& pass) {
        const auto filter = make<Filter>();
        filter->addFilterPass(pass);
        return filter;
    }

    void addTo(WidgetLayer& target) const {
        if (filter)
            target.addFilter(filter);
        else
            target.addMaterial(holder);
    }

    // One of the two is attached: with a material there is no filter, and a pass was never added
    // as a material. So both kinds can go through the same calls.
    void removeFrom(WidgetLayer& target) const {
        target.removeFilter(filter);
        target.removeMaterial(holder);
    }

    // Another one, which lets the picture through.
    void addAnother() const {
        if (filter) {
            const auto pass = make<FilterPass>(false);
            pass->setProperty("QEProgram",
                              makeProgram("uniform sampler2D QETexture;", "texture2D(QETexture, at)"));
            layer->addFilter(makeFilter(pass));
        } else {
            // Transparent black that is blended leaves the pixels below as they are. The filter's
            // pass above copies the picture instead.
            const auto invisible = make<Material>();
            invisible->setProperty("QEProgram", makeProgram("", "vec4(0.0)"));
            invisible->setProperty(PROPERTY_NAME_ALPHA_BLEND, make<EngineModel::AlphaBlendProperty>());
            layer->addMaterial(invisible);
        }
    }

    LayerWindow stage;
    const Layer layer = stage.add<WidgetLayerImage>({0, 0}, {32, 64});
    const Layer neighbour = stage.add<WidgetLayerImage>({32, 0}, {32, 64});
    // These three are built from each other in the order of declaration: the holder refers to the
    // pass if there is one, and the filter wraps it. Pass and holder then lead to the same object,
    // which is how the tests can treat a pass as a material.
    const SmartPtr<FilterPass> pass = GetParam() == Kind::Pass ? make<FilterPass>(false) : nullptr;
    const SmartPtr<Material> holder = pass ? SmartPtr<Material>(pass) : make<Material>();
    const SmartPtr<Filter> filter = pass ? makeFilter(pass) : nullptr;
};

TEST_P(AnimatedUniform, StaysUntilTheApplicationWritesIt) {
    // The changes build on each other and run in this order: "unused" has to be there before it
    // can be removed, and the neighbour that joins at the end is needed by the checks of the right
    // half below.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"another one comes", [&] { addAnother(); }},
        {"it gets one more property", [&] { holder->setProperty("unused", makeProperty(1)); }},
        {"it loses a property", [&] { holder->removeProperty("unused"); }},
        {"it changes its place",
         [&] {
             removeFrom(*layer);
             addTo(*layer);
         }},
        {"it joins a second layer", [&] { addTo(*neighbour); }},
    };
    for (const auto& [what, change] : changes) {
        change();
        EXPECT_EQ(stage.draw().at(16, 16), green) << what;
    }
    // No animation was given to the neighbour. It shows green because it shares the pass or the
    // material.
    EXPECT_EQ(stage.draw().at(48, 16), green);

    write(holder->getProperty("more"), Vector4f(0, 0, 1, 0));
    EXPECT_EQ(stage.draw().at(16, 16), cyan) << "its other uniform changes";
    EXPECT_EQ(stage.draw().at(48, 16), cyan);

    // The blue of "more" is still there and the -1 cancels it: (1, 0, -1) + (0, 0, 1) is red.
    write(holder->getProperty("tint"), Vector4f(1, 0, -1, 1));
    EXPECT_EQ(stage.draw().at(16, 16), red);
    EXPECT_EQ(stage.draw().at(48, 16), red);

    layer->addAnimation(makeColorAnimation({0, 1, -1, 1}, ms(1)), holder->getId());
    EXPECT_EQ(drawAtRest(stage, {layer}).at(48, 16), green) << "all who show it see it move";
}

TEST_P(AnimatedUniform, MovesOnWhileOthersAreChanged) {
    const auto animation = makeColorAnimation({1, 0, 0, 1}, longerThanAnyTest);
    // The curve answers 0.5 at any time, so the picture does not depend on when it is drawn.
    // Halfway from green to red is (0.5, 0.5, 0), and "more" adds the blue. A start from the black
    // that the application set would have no green in it.
    animation->setTimingFunction(make<Animations::Curve>([](float) { return 0.5F; }));
    layer->addAnimation(animation, holder->getId());
    addAnother();
    write(holder->getProperty("more"), Vector4f(0, 0, 1, 0));
    const Pixel halfWay{128, 128, 255, 255};
    EXPECT_EQ(stage.draw().at(16, 16), halfWay) << "begun in the same turn";
    write(holder->getProperty("more"), Vector4f(0, 0, 1, 0));
    EXPECT_EQ(stage.draw().at(16, 16), halfWay);
    write(holder->getProperty("tint"), Vector4f(0, 1, 0, 1));
    EXPECT_EQ(stage.draw().at(16, 16), cyan) << "its own value ends it";
}

// Nobody hears of it meanwhile.
TEST_P(AnimatedUniform, TakesWhatWasWrittenWhileItWasAway) {
    // First out and in again without a frame between, then with one. Each round writes a colour
    // that the picture before did not have, so an old value cannot pass for the new one.
    for (const bool drawnMeanwhile : {false, true}) {
        removeFrom(*layer);
        if (drawnMeanwhile)
            stage.waitUntilDrawn();
        const Vector4f color = drawnMeanwhile ? Vector4f(1, 0, 0, 1) : Vector4f(0, 1, 1, 1);
        write(holder->getProperty("tint"), color);
        addTo(*layer);
        EXPECT_EQ(stage.draw().at(16, 16), drawnMeanwhile ? red : cyan);
    }
}

INSTANTIATE_TEST_SUITE_P(Of, AnimatedUniform, testing::Values(Kind::Pass, Kind::Material));

} // namespace
} // namespace Mirath::UIEngine
