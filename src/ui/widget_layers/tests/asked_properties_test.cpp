// A built-in property becomes an object when it is first asked for. That changes no picture and no event.

#include "scene_model/properties/render_state_properties.h"
#include "ui/widget_layers/tests/random_tree.h"

namespace Mirath::UIEngine {
namespace {

// The parameter is the seed of both trees, and plus 1000 it also seeds the dice that pick what to
// ask.
class AskedProperties : public testing::TestWithParam<unsigned> {};

// Two trees grow from one seed and go through the same changes, but only the first is asked for
// its properties. Whenever both are drawn at rest, their pictures have to match.
TEST_P(AskedProperties, OfARandomTreeLeaveThePictureAlone) {
    // The order of the members matters: the tree is built from the shared objects and therefore
    // comes after them, and it is destroyed before them and before the stage.
    struct Side {
        explicit Side(unsigned seed) : tree(shared, seed) {
            tree.setRoot(stage.root());
            tree.fill();
        }
        Picture draw() {
            tree.settle();
            return drawAtRest(stage, tree.layers);
        }
        SharedObjects shared;
        LayerWindow stage;
        RandomTree tree;
    };
    Side asked(GetParam());
    Side other(GetParam());
    // The questions have dice of their own. If they drew from one side's tree, that tree would go
    // on with other numbers than its twin and the comparison would mean nothing.
    Dice dice(GetParam() + 1000);
    Picture last;
    int otherPictures = 0;
    for (int step = 1; step <= 800; ++step) {
        for (Side* const side : {&asked, &other})
            side->tree.change();
        // The returned object is thrown away, as asking for it is the whole point. The other side
        // is left out on purpose.
        if (dice.oneIn(3)) {
            const WidgetLayer& layer = *dice.oneOf(asked.tree.layers);
            static_cast<void>(layer.getProperty(dice.below(layer.getPropertyCount())));
        }
        // Both sides draw after the same step, so changes gather over an equal number of steps
        // before they are shown.
        if (dice.oneIn(12)) {
            for (Side* const side : {&asked, &other})
                side->stage.waitUntilDrawn();
        }
        if (step % 20 != 0)
            continue;
        const Picture shown = other.draw();
        ASSERT_TRUE(samePicture(asked.draw(), shown)) << "after step " << step;
        // The exchange stores the new picture and hands back the one before. Of the 40
        // comparisons, at steps 20 to 800, more than 20 must bring a new picture, or equal
        // pictures would prove little.
        otherPictures += std::exchange(last, shown) != shown ? 1 : 0;
    }
    EXPECT_GT(otherPictures, 20) << "the tree shows too little";
}

// The end of the range is left out, so the seeds are 1, 2 and 3.
INSTANTIATE_TEST_SUITE_P(Seeds, AskedProperties, testing::Range(1U, 4U));

// One moment after the other, from before the first change to the middle of the animation.
TEST(AskedProperty, BelongsToTheSameAnimationsAtAnyMoment) {
    // This has to equal the number of askAtMoment calls below. Round 0 asks at none of them,
    // because the counter goes up before it is compared, and so shows the behaviour without any
    // question.
    constexpr int moments = 6;
    for (int asked = 0; asked <= moments; ++asked) {
        SCOPED_TRACE(asked);
        LayerWindow stage({.drawing = Drawing::OnTimer});
        const Layer moving = stage.add({}, {8, 8});
        const Layer set = stage.add({}, {8, 8});
        int moment = 0;
        const auto askAtMoment = [&] {
            if (++moment != asked)
                return;
            for (const Layer& layer : {moving, set})
                static_cast<void>(layer->getProperty("QEOpacity"));
        };
        Recorder running;
        Recorder waiting;
        askAtMoment();
        stage.waitUntilDrawn();
        // Added after one draw and replaced by setOpacity before the next, so it is dropped while
        // still waiting.
        const unsigned waitingId =
            set->addAnimation(makeAnimation("QEOpacity", 1, longerThanAnyTest, &waiting));
        askAtMoment();
        for (const Layer& layer : {moving, set})
            layer->setOpacity(0.2F);
        EXPECT_EQ(waiting.heard[waitingId], "D") << "the value has replaced it";
        askAtMoment();
        {
            Animated transaction(longerThanAnyTest, &running);
            // The curve gives 0.5 whatever the time, so the shown value is 0.2 + (0.4 - 0.2) * 0.5
            // = 0.3 however long the test takes.
            transaction.setTimingFunction(make<Animations::Curve>([](float) { return 0.5F; }));
            moving->setOpacity(0.4F);
        }
        askAtMoment();
        stage.waitUntilDrawn();
        askAtMoment();
        EXPECT_FLOAT_EQ(moving->getVisualLayer()->getOpacity(), 0.3F) << "half-way from the plain value";
        EXPECT_EQ(set->getVisualLayer()->getOpacity(), 0.2F);
        // The widget layer already reports the target, while its visual layer is still half-way.
        EXPECT_EQ(moving->getOpacity(), 0.4F);

        moving->setOpacity(0.7F);
        askAtMoment();
        stage.waitUntilDrawn();
        EXPECT_EQ(moving->getVisualLayer()->getOpacity(), 0.7F);
        // The transaction made this animation, so the test has no id to look it up by and takes
        // the first entry.
        EXPECT_TRUE(stage.vm.runUntil([&] { return running.heard.begin()->second.ends_with("C"); }));
    }
}

// The value was written while there was no object yet, and has not left.
TEST(AskedProperty, KeepsTheValueThatEndsARunningAnimation) {
    // All three ways must end alike; the replacing object carries the same 0.2 that was written
    // before.
    const std::pair<const char*, std::function<void(WidgetLayer&)>> ways[] = {
        {"nobody asks", [](WidgetLayer&) {}},
        {"asked for", [](WidgetLayer& layer) { static_cast<void>(layer.getProperty("QEOpacity")); }},
        {"replaced", [](WidgetLayer& layer) { layer.setProperty("QEOpacity", makeProperty(0.2F)); }},
    };
    for (const auto& [way, ask] : ways) {
        SCOPED_TRACE(way);
        Recorder running;
        LayerWindow stage({.drawing = Drawing::OnTimer});
        const Layer layer = stage.add({}, {8, 8});
        const unsigned id = layer->addAnimation(makeAnimation("QEOpacity", 0, longerThanAnyTest, &running));
        stage.waitUntilDrawn();
        layer->setOpacity(0.2F);
        // This falls between writing the value and the draw that takes it over.
        ask(*layer);
        stage.waitUntilDrawn();
        // The second draw shows that the value also stays after the one that brought it.
        stage.waitUntilDrawn();
        EXPECT_EQ(layer->getVisualLayer()->getOpacity(), 0.2F);
        EXPECT_TRUE(stage.vm.runUntil([&] { return running.heard[id].ends_with("C"); }));
    }
}

// Its setters tell nobody, so this is the only moment at which the object itself can be changed.
TEST(AskedProperty, OfANewLayerBringsItsBatchingGroup) {
    LayerWindow stage;
    const Layer layer = stage.add({}, {8, 8});
    using Group = EngineModel::BatchingGroupProperty;
    auto& group = dynamic_cast<Group&>(*layer->getProperty(PROPERTY_NAME_BATCHING_GROUP));
    group.setId(7);
    group.setBatchingGroupEnabled(true);
    // The group has to be changed before this first draw, which carries it to the visual layer.
    stage.waitUntilDrawn();
    const SmartPtr<Property> shown = layer->getVisualLayer()->getProperty(PROPERTY_NAME_BATCHING_GROUP);
    ASSERT_TRUE(shown);
    EXPECT_EQ(dynamic_cast<Group&>(*shown).getId(), 7);
    EXPECT_TRUE(dynamic_cast<Group&>(*shown).isBatchingGroupEnabled());
}

} // namespace
} // namespace Mirath::UIEngine
