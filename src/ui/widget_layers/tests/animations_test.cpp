// What reaches the partner is read there, while the frames rest.

#include "ui/widget_layers/tests/tinted.h"

#include "ui/base/pass_on.h"
#include "ui/transitions/transition.h"
#include "ui/widget_layers/transition_command.h"

namespace Mirath::UIEngine {
namespace {

using namespace Animations;

// Each test begins with a picture that has been drawn: a window that draws on a timer, a layer of
// 8 by 8, and on it a filter whose pass has the float "amount" at 0. Members are made in the order
// of their declaration, so `stage` must stand before `layer`, and `layer` before `partner`, which
// is taken from it.
struct LayerAnimations : testing::Test {
    LayerAnimations() {
        pass->setProperty("amount", makeProperty(0.0F));
        filter->addFilterPass(pass);
        layer->addFilter(filter);
        // Without this the first change of a test would fall into the same turn as the set-up,
        // with nothing shown yet to start from.
        stage.waitUntilDrawn();
    }

    float getShownOpacity() {
        stage.waitUntilDrawn();
        return partner->getOpacity();
    }

    // For animations that are meant to run out, such as those of ms(1). One that lasts longer than
    // any test is read with getShownOpacity().
    float getFinalOpacity() {
        drawAtRest(stage, {layer});
        return partner->getOpacity();
    }

    // Slot 0 holds the layer's own properties, and the id of a pass or a material those of that
    // one. A property that is missing or of another type fails the test but does not crash it,
    // hence the T() at the end.
    template <typename T = float>
    T getShown(const std::string& name, uint32_t slot) {
        stage.waitUntilDrawn();
        const T* const value = findValue<T>(partner->getProperty(name, slot));
        EXPECT_NE(value, nullptr);
        return value != nullptr ? *value : T();
    }

    // What the renderer has of the pass's amount.
    float getDrawn(const Layer& of) {
        stage.waitUntilDrawn();
        const VisualLayer& shown = *of->getVisualLayer();
        // One step further than getShown(): from the partner's property to its twin on the render
        // side to which that layer belongs.
        return *findValue<float>(getTwin(shown.getProperty("amount", pass->getId()), shown.getRenderSide()));
    }

    // The changes are animated, and stand half-way for the rest of the test.
    void halfWay(const std::function<void()>& change) {
        Animated transaction(longerThanAnyTest, &listener);
        // The curve gives 0.5 at whatever time, so the value shown is start + (end - start) * 0.5:
        // from 0 to 10 it is 5. The number thus tells a test where the animation began.
        transaction.setTimingFunction(make<Curve>([](float) { return 0.5F; }));
        change();
        // Read after the change and while the transaction is open, so it is the id of the last
        // animation that the change has made.
        lastId = transaction.getCurrentAnimationId();
    }

    Recorder listener;
    unsigned lastId = 0;
    LayerWindow stage{{.drawing = Drawing::OnTimer}};
    Layer layer = stage.add({}, {8, 8});
    SmartPtr<VisualLayer> partner = layer->getVisualLayer();
    SmartPtr<FilterPass> pass = make<FilterPass>(false);
    SmartPtr<Filter> filter = make<Filter>();
};

TEST_F(LayerAnimations, AnImplicitOneStartsAtTheLastPlainValueOrElseWhereThePictureStands) {
    // Two animated values in one turn leave one animation. It runs from the 1 that is shown to 0
    // and stands at 0.5; a start at the 0.9 in between, which was never plain, would give 0.45.
    halfWay([&] {
        layer->setOpacity(0.9F);
        layer->setOpacity(0);
    });
    EXPECT_EQ(layer->getOpacity(), 0);
    EXPECT_EQ(layer->getAnimationsCount(), 1U);
    EXPECT_FLOAT_EQ(getShownOpacity(), 0.5F);
    EXPECT_TRUE(stage.vm.runUntil([&] { return listener.heard[lastId] == "S"; }));

    // A plain value of the same turn is the start, although it has not been shown yet: from 0.2 to
    // 0.4 the middle is 0.3.
    layer->setOpacity(0.2F);
    halfWay([&] { layer->setOpacity(0.4F); });
    EXPECT_FLOAT_EQ(getShownOpacity(), 0.3F);

    // The picture stands at 0.3, so the middle of the way to 0.9 is 0.6. From the plain 0.2 it
    // would be 0.55, and from the last target 0.4 it would be 0.65.
    halfWay([&] { layer->setOpacity(0.9F); }); // the plain value is of an earlier frame
    EXPECT_FLOAT_EQ(getShownOpacity(), 0.6F);
    // Plain again, and so the start of the next: from 0.6 to 1 the middle is 0.8.
    layer->setOpacity(0.6F);
    halfWay([&] { layer->setOpacity(1); });
    EXPECT_FLOAT_EQ(getShownOpacity(), 0.8F);
}

TEST_F(LayerAnimations, APassAnimatesFromItsLastValueAndTakesOtherKindsAtOnce) {
    pass->setProperty("count", makeProperty(1));
    // The pass is now in two filters of the same layer. Hearing a change twice must not start the
    // animation a second time from the value that is already new.
    const auto second = make<Filter>(); // through which each change is heard once more
    second->addFilterPass(pass);
    layer->addFilter(second);
    stage.waitUntilDrawn();
    halfWay([&] {
        write(pass->getProperty("amount"), 8.0F);
        write(pass->getProperty("count"), 2);
    });
    // The float is half-way between 0 and 8, while the int has no values in between here and
    // arrives as 2 at once.
    EXPECT_EQ(getShown("amount", pass->getId()), 4);
    EXPECT_EQ(getShown<int>("count", pass->getId()), 2);
    EXPECT_EQ(*findValue<float>(pass->getProperty("amount")), 8) << "the application's own object";

    // Unlike the opacity above, a pass starts from the value written last: from 20 to 30 the
    // middle is 25. From the 4 in the picture it would be 17.
    halfWay([&] {
        write(pass->getProperty("amount"), 20.0F);
        write(pass->getProperty("amount"), 30.0F);
    });
    EXPECT_EQ(getShown("amount", pass->getId()), 25);
}

TEST_F(LayerAnimations, APassMovesOnWhileFiltersComeAndGoAndEndsWhenItsOwnGoes) {
    const Layer neighbour = stage.add({}, {8, 8});
    // Each of these leaves the pass on the layer by the end of the turn, even the one that takes
    // its filter off for a moment, so the animation has to go on.
    const std::function<void()> changes[] = {
        [&] {
            const auto second = make<Filter>();
            second->addFilterPass(make<FilterPass>(true));
            layer->addFilter(second);
        },
        [&] {
            layer->removeFilter(filter);
            layer->addFilter(filter);
        },
        [&] { neighbour->addFilter(filter); },
        [&] { pass->setProperty("more", makeProperty(1)); },
    };
    for (const auto& change : changes) {
        // Back to 0 by a plain write that is drawn, so that each round glides from 0 to 10 and
        // stands at 5.
        write(pass->getProperty("amount"), 0.0F);
        stage.waitUntilDrawn();
        halfWay([&] { write(pass->getProperty("amount"), 10.0F); });
        // First before any frame has seen the animation, and again below when it is already
        // running.
        change();
        EXPECT_EQ(getShown("amount", pass->getId()), 5)
            << "in the turn in which it begins, " << &change - changes;
        change();
        EXPECT_EQ(getShown("amount", pass->getId()), 5) << "later, " << &change - changes;
    }
    neighbour->removeAllFilters();
    layer->removeAllFilters();
    // Here a frame passes without the filter, unlike in the change above that removes and adds it
    // within one turn. So the animation is over, and the pass comes back with its end value 10.
    stage.waitUntilDrawn();
    layer->addFilter(filter);
    EXPECT_EQ(getShown("amount", pass->getId()), 10);
}

TEST_F(LayerAnimations, APassThatLeavesWithItsLayersAnimationsShowsItsNewestValueNextTime) {
    halfWay([&] { write(pass->getProperty("amount"), 10.0F); });
    EXPECT_EQ(getShown("amount", pass->getId()), 5);
    layer->removeAllFilters();
    // The animations go in the same turn as the filter, so no frame sees the one without the
    // other.
    layer->removeAllAnimationsRecursive();
    stage.waitUntilDrawn();
    // Another layer takes the filter first, and then the old one gets it back. Neither may bring
    // the 5 at which the glide stood.
    stage.add({}, {8, 8})->addFilter(filter);
    layer->addFilter(filter);
    EXPECT_EQ(getShown("amount", pass->getId()), 10);
}

// Two layers, of which the first shows the pass, and ways for the value to get lost between them.
TEST_F(LayerAnimations, WhatATransactionWritesIntoAPassArrivesOnceNoVisibleLayerAnimatesIt) {
    // Filled anew for each way in the loop below. The functions hold both by reference, and so see
    // the layers of their own round.
    Layer first;
    Layer second;
    // Starts the glide from 0 to 10 without waiting for a frame, so a way can still do something
    // in the same turn.
    const auto glide = [&] { halfWay([&] { write(pass->getProperty("amount"), 10.0F); }); };
    // The first layer has begun the glide before the second one gets the filter. The second then
    // shows the half-way 5 too, as some of the ways check.
    const auto glideOnBoth = [&] {
        glide();
        stage.waitUntilDrawn();
        second->addFilter(filter);
        stage.waitUntilDrawn();
    };
    // `layer` is the parameter here, not the member of the fixture. The duration includes the
    // offset: with offset 0 the value is at 3 after 1 ms, and with an offset longer than any test
    // the animation never begins.
    const auto animate = [&](const Layer& layer, Duration offset) {
        const auto animation = makeAnimation("amount", 3, offset + ms(1));
        animation->setOffset(offset);
        const unsigned id = layer->addAnimation(animation, pass->getId());
        stage.waitUntilDrawn();
        return id;
    };
    // Empties the test's own variable as well, so that the test does not keep the removed layer
    // alive. A way must not use that layer afterwards.
    const auto end = [&](Layer& layer) { stage.root().removeLayer(std::exchange(layer, {})); };
    struct Way {
        const char* name;
        std::function<void()> go;
        // What the second layer has to show at the end: the target of the glide, unless a later
        // animation or write has set another value.
        float shown = 10;
    };
    const Way ways[] = {
        {"the layer is hidden, and another one gets the filter",
         [&] {
             glide();
             stage.waitUntilDrawn();
             first->setVisibility(false);
             second->addFilter(filter);
         }},
        {"the filter moves on in the same turn, to a layer that is synchronised first",
         [&] {
             // The change of opacity comes before the filter moves, so that the second layer is
             // the first to have something to synchronise.
             second->setOpacity(0.5F);
             glide();
             first->removeFilter(filter);
             second->addFilter(filter);
         }},
        {"it is taken off while the value glides, and another layer shows it too",
         [&] {
             glideOnBoth();
             first->removeFilter(filter);
         }},
        {"the layer leaves the tree",
         [&] {
             glideOnBoth();
             stage.root().removeLayer(first);
         }},
        {"the layer ends",
         [&] {
             glideOnBoth();
             end(first);
         }},
        {"the layer ends in the same turn",
         [&] {
             // No frame in between: the first layer goes before its animation has been handed
             // over.
             glide();
             second->addFilter(filter);
             end(first);
         }},
        {"the layer leaves after an explicit animation on the other one",
         [&] {
             {
                 // Short enough to run out. The block ends the transaction before the second layer
                 // gets the filter, and the first is drawn to rest before the explicit animation
                 // to 3 begins. Removing the first layer must then not bring back its 10.
                 Animated transaction(ms(1));
                 write(pass->getProperty("amount"), 10.0F);
             }
             second->addFilter(filter);
             drawAtRest(stage, {first});
             animate(second, ms(0));
             drawAtRest(stage, {second});
             stage.root().removeLayer(first);
         },
         3},
        {"the same, while the value still glides on the first",
         [&] {
             glideOnBoth();
             animate(second, ms(0));
             drawAtRest(stage, {second});
             // The later animation has taken the value over for both layers, so the end of the
             // first one has no glide left to finish.
             EXPECT_EQ(getDrawn(second), 3) << "the glide does not go on";
             end(first);
         },
         3},
        {"it takes the place of an animation that shows its end when it is cancelled",
         [&] {
             // With this mode the animation leaves its end value 3 behind when it is cancelled.
             // The glide has come later, so its 10 has to win over that.
             const auto animation = makeAnimation("amount", 3, longerThanAnyTest);
             animation->setFillAfterMode(FillAfterMode::EndValue);
             second->addFilter(filter);
             second->addAnimation(animation, pass->getId());
             stage.waitUntilDrawn();
             glide();
             stage.waitUntilDrawn();
             for (const Layer& gliding : {first, second})
                 gliding->removeAllAnimations();
         }},
        {"an animation that took its place ends before it begins",
         [&] {
             glideOnBoth();
             // The replacement waits for an offset that never passes. Removing it has to bring the
             // 10 of the glide that it pushed out, although it has shown nothing itself.
             first->removeAnimation(animate(first, longerThanAnyTest));
         }},
        {"the layer of such an animation ends",
         [&] {
             glideOnBoth();
             animate(first, longerThanAnyTest);
             end(first);
         }},
        {"the animation is removed half-way",
         [&] {
             glideOnBoth();
             first->removeAnimation(lastId);
         }},
        {"a hidden layer is shown again, and ends half-way",
         [&] {
             // Hiding the first layer gives the second the end value at once. Showing it again
             // puts both back to the half-way 5, and only the end of the layer settles the value
             // at 10.
             glideOnBoth();
             first->setVisibility(false);
             EXPECT_EQ(getDrawn(second), 10);
             first->setVisibility(true);
             EXPECT_EQ(getDrawn(second), 5) << "its animation goes on";
             end(first);
         }},
        {"a layer that has heard of it comes later",
         [&] {
             // This layer holds the filter when the glide begins but is not in the tree. By the
             // time it is added the animations are gone, and it must not start the glide again.
             const auto late = make<WidgetLayer>();
             late->addFilter(filter);
             glideOnBoth();
             for (const Layer& gliding : {first, second})
                 gliding->removeAllAnimations();
             EXPECT_EQ(getDrawn(second), 10);
             stage.root().addLayer(late);
         }},
        {"the pass is new",
         [&] {
             // The property object is replaced in the turn in which its animation begins, so the
             // glide belongs to an object that no frame has seen.
             pass->setProperty("amount", makeProperty(0.0F));
             glideOnBoth();
             EXPECT_EQ(getDrawn(second), 5);
             end(first);
         }},
        {"the value is set once more",
         [&] {
             glideOnBoth();
             // The hidden layer still has its glide to 10, but the plain 7 is newer and has to
             // stay.
             first->setVisibility(false);
             write(pass->getProperty("amount"), 7.0F);
         },
         7},
    };
    // Takes the pass off the fixture's own layer, so that only the two layers of a round show it.
    layer->removeAllFilters();
    for (const Way& way : ways) {
        SCOPED_TRACE(way.name);
        first = stage.add({}, {8, 8});
        second = stage.add({}, {8, 8});
        // Written before the first layer gets the filter, so that no glide of the round before is
        // left and each begins at 0.
        write(pass->getProperty("amount"), 0.0F);
        first->addFilter(filter);
        stage.waitUntilDrawn();
        way.go();
        EXPECT_EQ(getDrawn(second), way.shown);
        stage.root().removeAllLayers();
    }
}

// No layer hears that its animation has ended so, and the render thread draws only when it is asked.
TEST(FailingAnimations, LeaveThePictureOfAPassAtItsNewestValue) {
    LayerWindow stage;
    const auto pass = Tinted().makePass({1, 0, 0, 1});
    const SmartPtr<Property> tint = pass->getProperty("tint");
    const auto filter = make<Filter>();
    filter->addFilterPass(pass);
    stage.add<WidgetLayerImage>({}, {16, 16})->addFilter(filter);
    // The picture with the red tint, to which the test has to come back.
    const Picture newest = stage.draw();

    write(tint, Vector4f(0, 1, 0, 1));
    // Makes sure that green looks different. Otherwise the comparison at the end would hold
    // without any change.
    EXPECT_FALSE(samePicture(newest, stage.draw()));
    Animated transaction(longerThanAnyTest);
    // The first two calls give the middle between green and red, and the third throws. So the
    // animation has been shown before it fails.
    transaction.setTimingFunction(make<Curve>([steps = 0](float) mutable {
        return ++steps < 3 ? 0.5F : throw std::runtime_error("the curve fails");
    }));
    write(tint, Vector4f(1, 0, 0, 1));
    // Looks at the window as it is instead of calling draw(), which would ask for the very frame
    // that has to come by itself.
    EXPECT_TRUE(stage.vm.runUntil([&] { return bool(samePicture(newest, stage.window.picture())); }));
}

TEST_F(LayerAnimations, TheRenderSideDoesNotReadThePassPropertyThatTheApplicationWrites) {
    write(pass->getProperty("amount"), 5.0F);
    // Hands the 5 over. The next line then writes 6 straight into the application's object, past
    // write(), so nobody is told. The partner must have a copy of its own to show 5 still.
    layer->syncAndResetInvalidation(); // no frame follows yet
    *findValue<float>(pass->getProperty("amount")) = 6;
    EXPECT_EQ(getShown("amount", pass->getId()), 5);
}

TEST_F(LayerAnimations, ChangesStayPlainWhereAskedFor) {
    // With this on, a change outside any transaction is animated too, as the second half of the
    // test shows.
    AnimationTransaction::setDefaultEnabled(true);
    {
        // Works for as long as it lives, so the change after the block is animated again.
        const WidgetLayer::PlainChanges plain;
        layer->setOpacity(0.5F);
    }
    EXPECT_EQ(layer->getAnimationsCount(), 0U);
    layer->setOpacity(0.25F);
    EXPECT_EQ(layer->getAnimationsCount(), 1U);
    // The setting is not part of the fixture and would otherwise reach the tests that follow.
    AnimationTransaction::setDefaultEnabled(false);
}

TEST_F(LayerAnimations, WhateverEndsAnImplicitOneThePartnerGetsWhatTheGettersSay) {
    // Leaves the tree and comes back within one turn.
    const auto rejoin = [&] {
        stage.root().removeLayer(layer);
        stage.root().addLayer(layer);
    };
    const auto replace = [&] {
        layer->setProperty("amount", makeProperty(3.0F));
        pass->setProperty("amount", makeProperty(3.0F));
    };
    // The layer's own "amount" and that of the pass go through the same endings, since they reach
    // the partner in different ways.
    const auto writeBoth = [&](float value) {
        write(layer->getProperty("amount"), value);
        write(pass->getProperty("amount"), value);
    };
    // Puts an explicit animation to 5 in the place of the implicit one and removes it at once.
    // With nothing left to bring the value, it has to arrive by itself.
    const auto replaceAndRemove = [&](Recorder* heardBy) {
        for (const uint32_t slot : {0U, pass->getId()})
            layer->removeAnimation(
                layer->addAnimation(makeAnimation("amount", 5, longerThanAnyTest, heardBy), slot));
    };
    const std::function<void()> endings[] = {
        [&] { writeBoth(3); },
        [&] { replaceAndRemove(nullptr); },
        [&] { replaceAndRemove(&listener); },
        rejoin,
        replace,
        [&] {
            layer->removeProperty("amount");
            pass->removeProperty("amount");
            replace();
        },
        [&] {
            layer->removeFilter(filter);
            writeBoth(3);
            layer->addFilter(filter);
        },
    };
    // The fixture gives "amount" to the pass only; this gives the layer one as well, before
    // writeBoth() needs it.
    replace();
    for (const auto& end : endings) {
        // An animation may end in the turn in which it was made, or after a frame has shown it.
        // The two are different cases for what the partner already has.
        for (const bool running : {false, true}) {
            SCOPED_TRACE(testing::Message() << &end - endings << (running ? " running" : " waiting"));
            writeBoth(0);
            stage.waitUntilDrawn();
            {
                // Without a listener, so nobody waits to be told of the end.
                Animated unheard(longerThanAnyTest);
                unheard.setTimingFunction(make<Curve>([](float) { return 0.5F; }));
                writeBoth(10);
            }
            if (running)
                stage.waitUntilDrawn();
            end();
            // Compared with the getters instead of a fixed number, as the endings leave different
            // values: 3 where one is written or replaced, and 10 where the animation is only
            // pushed out or the layer rejoins.
            EXPECT_EQ(getShown("amount", 0), *findValue<float>(layer->getProperty("amount")));
            EXPECT_EQ(getShown("amount", pass->getId()), *findValue<float>(pass->getProperty("amount")));
        }
    }
}

TEST_F(LayerAnimations, AValueArrivesWhenTheAnimationThatWasToBringItNeverBegins) {
    // Adds the same animation `times` times and removes the last one. With 2, the first is itself
    // replaced while it waits, so the value has to survive two replacements.
    const auto replaceAndRemove = [&](int times, Recorder* heardBy) {
        const auto to = [&](const char* name) {
            return makeAnimation(name, 0.5F, longerThanAnyTest, heardBy);
        };
        for (const auto& [name, slot] : {std::pair("QEOpacity", 0U), std::pair("amount", pass->getId())}) {
            unsigned id = 0;
            for (int i = 0; i < times; ++i)
                id = layer->addAnimation(to(name), slot);
            layer->removeAnimation(id);
        }
    };
    // Outside the loops because the endings hold it by reference; each round fills it with its own
    // ids.
    std::vector<unsigned> ids;
    const std::function<void()> endings[] = {
        [&] { layer->removeAllAnimations(); },
        [&] { std::ranges::for_each(ids, [&](unsigned id) { layer->removeAnimation(id); }); },
        [&] { replaceAndRemove(1, nullptr); },
        [&] { replaceAndRemove(1, &listener); },
        [&] { replaceAndRemove(2, &listener); },
    };
    for (const auto& end : endings) {
        for (Recorder* const heardBy : {static_cast<Recorder*>(nullptr), &listener}) {
            SCOPED_TRACE(testing::Message() << &end - endings << (heardBy != nullptr ? " heard" : ""));
            {
                Animated transaction(longerThanAnyTest, heardBy);
                layer->setOpacity(0);
                // Read after each change, since the opacity and the pass get an animation each.
                ids = {transaction.getCurrentAnimationId()};
                write(pass->getProperty("amount"), 7.0F);
                ids.push_back(transaction.getCurrentAnimationId());
            }
            // No frame has passed since the changes, so none of the animations has begun.
            end();
            EXPECT_EQ(getShownOpacity(), 0);
            EXPECT_EQ(getShown("amount", pass->getId()), 7);
            // Back to the start values for the next round, and a check that plain changes still
            // arrive.
            layer->setOpacity(1);
            write(pass->getProperty("amount"), 0.0F);
            EXPECT_EQ(getShownOpacity(), 1);
        }
    }
}

// The animation is replaced once more, and each step comes in the same turn or in a later one.
TEST_F(LayerAnimations, AValueArrivesWhenTheAnimationInItsPlaceEndsBeforeItHasShownAny) {
    const auto delayed = makeAnimation("QEOpacity", 0.7F, longerThanAnyTest + ms(1));
    // The offset alone outlasts the test, so the animation waits and never shows its 0.7.
    delayed->setOffset(longerThanAnyTest);
    using End = void (*)(LayerWindow&, const Layer&, unsigned id);
    // Functions without captures, which get the window and the layer of the round as arguments.
    const End endings[] = {
        [](LayerWindow&, const Layer& moving, unsigned id) { moving->removeAnimation(id); },
        [](LayerWindow&, const Layer& moving, unsigned) { moving->removeAllAnimations(); },
        [](LayerWindow& window, const Layer& moving, unsigned) { window.root().removeLayer(moving); },
        [](LayerWindow& window, const Layer&, unsigned) { window.surface->destroy(); },
    };
    for (const End& end : endings) {
        // Read as two bits: 1 lets a frame pass before the first replacement, and 2 lets one pass
        // between the first and the second. So 0 puts all in one turn, and 3 gives each step its
        // own.
        for (const unsigned turns : {0, 1, 2, 3}) {
            SCOPED_TRACE(testing::Message() << "ending " << &end - endings << ", turns " << turns);
            // A window for each round, because one of the endings destroys the surface.
            LayerWindow window({.drawing = Drawing::OnTimer});
            const Layer moving = window.add({}, {8, 8});
            window.waitUntilDrawn();
            halfWay([&] { moving->setOpacity(0); });
            if ((turns & 1) != 0)
                window.waitUntilDrawn();
            moving->addAnimation(delayed);
            if ((turns & 2) != 0)
                window.waitUntilDrawn();
            const unsigned id = moving->addAnimation(delayed);
            window.waitUntilDrawn();
            // The 0 has not arrived while the replacement waits, so it must be the ending that
            // brings it.
            EXPECT_NE(moving->getVisualLayer()->getOpacity(), 0);
            end(window, moving, id);
            // A destroyed surface has no draw controller, and then there is no frame to wait for.
            if (window.surface->getDrawController())
                window.waitUntilDrawn();
            EXPECT_EQ(moving->getVisualLayer()->getOpacity(), 0);
        }
    }
}

TEST_F(LayerAnimations, WhatAnAnimationHasShownStaysWhenTheNextOneNeverBegins) {
    halfWay([&] { layer->setOpacity(0); });
    stage.waitUntilDrawn();
    // Replaces the implicit animation and is shown, so its value now counts, and not the 0 that
    // the transaction was to bring.
    const auto running = makeAnimation("QEOpacity", 0.7F, longerThanAnyTest);
    layer->addAnimation(running);
    const float shown = getShownOpacity();
    EXPECT_NE(shown, 0);
    // Turns the same description into one that never begins. It is then added again, in the place
    // of the one that has been shown.
    running->setOffset(longerThanAnyTest);
    running->setDuration(longerThanAnyTest + ms(1));
    const unsigned id = layer->addAnimation(running);
    stage.waitUntilDrawn();
    layer->removeAnimation(id);
    // Near and not equal, since the first one may have moved on a little between the two readings.
    EXPECT_NEAR(getShownOpacity(), shown, 0.1F);
}

TEST_F(LayerAnimations, NobodyHearsOfATransactionsAnimationThatIsReplacedBeforeItBegins) {
    halfWay([&] { layer->setOpacity(0); });
    const unsigned id = layer->addAnimation(makeAnimation("QEOpacity", 0.7F, longerThanAnyTest, &listener));
    // The "S" of the replacement proves that the turn is over, so the empty string below is final
    // and not just early.
    EXPECT_TRUE(stage.vm.runUntil([&] { return listener.heard[id] == "S"; }));
    EXPECT_EQ(listener.heard[lastId], "");
}

TEST_F(LayerAnimations, AValueArrivesWhenTheAnimationInItsPlaceFails) {
    halfWay([&] { layer->setOpacity(0); });
    stage.waitUntilDrawn();
    const auto failing = makeAnimation("QEOpacity", 0.7F, longerThanAnyTest);
    // Fails at the first value it is asked for. The 0 of the transaction, which this animation has
    // pushed out, has to arrive nevertheless.
    failing->setTimingFunction(
        make<Curve>([](float) -> float { throw std::runtime_error("the curve fails"); }));
    layer->addAnimation(failing);
    stage.waitUntilDrawn();
    EXPECT_EQ(getShownOpacity(), 0);
}

TEST_F(LayerAnimations, ALaterValueStaysWhenSuchAnAnimationEndsBeforeItHasShownAny) {
    const auto delayed = makeAnimation("QEOpacity", 0.7F, longerThanAnyTest + ms(1));
    delayed->setOffset(longerThanAnyTest);
    // The later value comes once as a write into what is there, and once as a new property object
    // under the same name.
    for (const bool isNewObject : {false, true}) {
        // Two bits again: 1 for a frame after the transaction, and 2 for one after the waiting
        // animation is added.
        for (const unsigned turns : {0, 1, 2, 3}) {
            SCOPED_TRACE(testing::Message() << (isNewObject ? "new object" : "value") << ", turns " << turns);
            layer->setOpacity(1);
            halfWay([&] { layer->setOpacity(0); });
            if ((turns & 1) != 0)
                stage.waitUntilDrawn();
            const unsigned id = layer->addAnimation(delayed);
            if ((turns & 2) != 0)
                stage.waitUntilDrawn();
            if (isNewObject)
                layer->setProperty("QEOpacity", makeProperty(0.8F));
            else
                layer->setOpacity(0.8F);
            // The plain 0.8 shows although the explicit animation still waits. Its removal must
            // then not bring the older 0 of the transaction.
            EXPECT_EQ(getShownOpacity(), 0.8F);
            layer->removeAnimation(id);
            EXPECT_EQ(getShownOpacity(), 0.8F);
        }
    }
}

TEST_F(LayerAnimations, AValueArrivesWhenItsLayerLeavesBeforeAGroupMovesItFurther) {
    const auto group = make<AnimationGroup>();
    // Keeps the whole group waiting, however short the animation in it is.
    group->setOffset(longerThanAnyTest);
    group->addAnimation(makeAnimation("QEOpacity", 0.7F, ms(1)));
    // Destroying the surface has to come last, as no round could draw after it.
    for (const bool surfaceEnds : {false, true}) {
        stage.root().addLayer(layer);
        layer->setOpacity(1);
        halfWay([&] { layer->setOpacity(0); });
        stage.waitUntilDrawn();
        layer->addAnimation(group);
        // The group has not begun, so the glide from 1 to 0 still stands at its middle.
        EXPECT_EQ(getShownOpacity(), 0.5F);
        if (surfaceEnds) {
            stage.surface->destroy();
        } else {
            stage.root().removeLayer(layer);
            stage.waitUntilDrawn();
        }
        // Read directly instead of through getShownOpacity(), which would wait for a frame of a
        // surface that may be gone.
        EXPECT_EQ(partner->getOpacity(), 0);
    }
}

// With a listener, the plain 0.5 discards the waiting animation, which is told as "D". Without one
// the animation stays, and its end value 0 wins over the plain 0.75.
TEST_F(LayerAnimations, APlainChangeDropsAWaitingExplicitOneOnlyIfSomebodyListens) {
    const unsigned id = layer->addAnimation(makeAnimation("QEOpacity", 0, ms(1), &listener));
    layer->setOpacity(0.5F);
    EXPECT_EQ(listener.heard[id], "D");
    EXPECT_EQ(getFinalOpacity(), 0.5F);

    layer->addAnimation(makeAnimation("QEOpacity", 0, ms(1)));
    layer->setOpacity(0.75F);
    EXPECT_EQ(getFinalOpacity(), 0);

    const auto material = make<Material>();
    material->setProperty("amount", makeProperty(0.0F));
    layer->addMaterial(material);
    layer->addAnimation(makeAnimation("amount", 1, ms(1), &listener), material->getId());
    write(material->getProperty("amount"), 0.5F);
    drawAtRest(stage, {layer});
    EXPECT_EQ(getShown("amount", material->getId()), 1) << "that of a material always stays";
}

TEST_F(LayerAnimations, WhatAnExplicitOneLeavesStaysWhenTheLayerIsMoved) {
    const auto fade = make<PropertyAnimationT<float>>();
    fade->setPropertyType(7);
    fade->setEndValue(0.25F);
    fade->setDuration(ms(1));
    // The same fade is tried alone and inside two nested groups, so that the value it leaves is
    // found at any of these depths.
    const auto inner = make<AnimationGroup>();
    inner->addAnimation(fade);
    const auto outer = make<AnimationGroup>();
    outer->addAnimation(inner);

    for (const WidgetLayer::Description& animation :
         {WidgetLayer::Description(fade), WidgetLayer::Description(outer)}) {
        // Leaves the getter at 1, so that the 0.25 of the explicit animation differs from what the
        // layer itself says.
        halfWay([&] { layer->setOpacity(1); });
        stage.waitUntilDrawn();
        layer->addAnimation(animation);
        EXPECT_EQ(getFinalOpacity(), 0.25F);
        // Moving the layer to another parent must not hand over the getter's 1 in place of the
        // 0.25.
        stage.add({}, {})->addLayer(layer);
        EXPECT_EQ(getFinalOpacity(), 0.25F);
    }
}

TEST_F(LayerAnimations, RemovalTellsOfWaitingOnesAtOnceAndOfRunningOnesLater) {
    const auto add = [&](const char* name) {
        return layer->addAnimation(makeAnimation(name, 0, longerThanAnyTest, &listener));
    };
    // Replaced by the next line within the same turn. It hears nothing at all, as the last check
    // confirms.
    const unsigned replaced = add("QEOpacity");
    const unsigned running = add("QEOpacity");
    EXPECT_TRUE(stage.vm.runUntil([&] { return listener.heard[running] == "S"; }));

    // For another property, so that it does not take the place of the running one.
    const unsigned waiting = add("QEGeometryGeneratorParam");
    layer->removeAnimation(waiting);
    layer->removeAnimation(running);
    EXPECT_EQ(listener.heard[waiting], "D");
    // The running one still stands at "S" right after the call; its "C" comes only in a later
    // turn.
    EXPECT_EQ(listener.heard[running], "S");
    EXPECT_TRUE(stage.vm.runUntil([&] { return listener.heard[running] == "SC"; }));

    const unsigned before = add("QEOpacity");
    // Reaches only what was added before it, so `before` is discarded and `after` begins although
    // both are of the same turn.
    layer->removeAllAnimations();
    const unsigned after = add("QEOpacity");
    EXPECT_TRUE(stage.vm.runUntil([&] { return listener.heard[after] == "S"; }));
    EXPECT_EQ(listener.heard[before], "D");
    EXPECT_EQ(listener.heard[replaced], "");
}

TEST_F(LayerAnimations, ASynchronisedOneWaitsForItsHandleWhichOutlivesTheLayer) {
    struct Ready : AnimationBase::AnimationReadyListener {
        void onReady(const SmartPtr<AnimationBase::Handle>& given) override { handle = given; }
        SmartPtr<AnimationBase::Handle> handle;
    } ready;
    const auto animation = makeAnimation("QEOpacity", 0, ms(1));
    animation->setSynchronizedStartListener(&ready);
    layer->addAnimation(animation);
    ASSERT_TRUE(stage.vm.runUntil([&] { return bool(ready.handle); }));
    // With the listener set, the animation has been handed over but does not begin by itself, so
    // the opacity is still 1.
    EXPECT_EQ(getShownOpacity(), 1);
    ready.handle->start();
    EXPECT_EQ(getFinalOpacity(), 0);

    // Drops the test's reference too. The calls below check that the handle can still be used when
    // its layer is gone.
    stage.root().removeLayer(std::exchange(layer, {}));
    ready.handle->start();
    ready.handle->discard();
}

TEST_F(LayerAnimations, ASpriteShowsItsFirstFrameBeforeItBegins) {
    const auto sprite = make<SpriteAnimation>();
    // Frames of 1 by 1 in a source of 4 by 2 make four columns and two rows. Index 5 is column 1
    // of row 1, which covers 0.25 to 0.5 across and 0.5 to 1 down.
    sprite->setSourceSize(4, 2);
    sprite->setFrameSize(1, 1);
    sprite->setStartIndex(5);
    const auto group = make<AnimationGroup>();
    // The sprite comes after an opacity animation that does not end during the test, so what is
    // shown is the frame of a sprite that has not begun.
    group->setGroupMode(GroupMode::Sequential);
    group->addAnimation(makeAnimation("QEOpacity", 0, longerThanAnyTest));
    group->addAnimation(sprite);
    layer->addAnimation(group);
    stage.waitUntilDrawn();
    EXPECT_EQ(partner->getBaseRect(), Vector4f(0.25F, 0.5F, 0.5F, 1));
}

TEST_F(LayerAnimations, TheApplicationOrElseAWidgetHearsWhenTheyBeginAndEnd) {
    // Listens in both roles and writes into one string, so the order of start and end can be
    // compared at once.
    struct States final : WidgetLayer::AnimationStateListener, VisualLayer::AnimationStateListener {
        void onStarted(const Layer& layer) override { heard += "+" + layer->getName(); }
        void onFinished(const Layer& layer) override { heard += "-" + layer->getName(); }
        void onVisualLayerAnimationsStateChanged(bool running) override { heard += running ? "+w" : "-w"; }
        std::string heard;
    } states;
    // Has the listener on the layer itself, while the next one has it on the visual layer, as a
    // widget would.
    const Layer own = make<WidgetLayer>();
    own->setName("a");
    own->setAnimationStateListener(&states);
    const Layer ofWidget = make<WidgetLayer>();
    ofWidget->getVisualLayer()->setAnimationStateListener(&states);

    for (const auto& test : {std::pair(own, "+a-a"), std::pair(ofWidget, "+w-w")}) {
        states.heard.clear();
        stage.root().addLayer(test.first);
        test.first->addAnimation(makeAnimation("QEOpacity", 0, ms(1)));
        EXPECT_TRUE(stage.vm.runUntil([&] { return states.heard == test.second; })) << states.heard;
    }
}

TEST_F(LayerAnimations, AFloatMayBecomeAnIntWithinOneFrame) {
    layer->setProperty("value", makeProperty(1.0F));
    // The name keeps its place but gets an object of another kind before the partner has seen the
    // first.
    layer->setProperty("value", makeProperty(2));
    EXPECT_EQ(getShown<int>("value", 0), 2);
}

TEST_F(LayerAnimations, AHandOverThatFailsCostsNoOtherChange) {
    struct Broken : EngineModel::TypedPropertyHolder<int> {
        // Throws whenever the value is to be copied to another property, which is what a hand-over
        // does.
        void copyTo(Property&) const override { throw std::runtime_error("broken"); }
    };
    const auto material = make<Material>();
    material->setProperty("broken", make<Broken>());
    // The layer, its pass and its material each get a broken property. The opacity and the new
    // child have to arrive despite all of them.
    layer->setProperty("broken", make<Broken>());
    pass->setProperty("broken", make<Broken>());
    layer->addMaterial(material);
    layer->setOpacity(0.5F);
    const Layer child = stage.add({}, {}, layer.get());
    EXPECT_EQ(getShownOpacity(), 0.5F);
    EXPECT_EQ(child->getVisualLayer()->getParent(), partner.get());
    // The mask is cleared although parts have failed, so the layer does not count as changed any
    // longer.
    EXPECT_EQ(layer->getInvalidationMask(), 0U);
}

struct CountingCommand : TransitionCommand, Runtime::Runnable {
    using TransitionCommand::TransitionCommand;
    // The command is its own task, so `runs` counts how often it was carried out.
    Runtime::Runnable* createTask() override { return this; }
    void run() override { ++runs; }
    int runs = 0;
};

TEST_F(LayerAnimations, ThePartnerKeepsOneTransitionAndCommandsReachOnlyThatOnceItIsPrepared) {
    struct Effect : Transition {
        Effect() : Transition(1, ms(1), false) {}
        void setUp(VisualLayer*, const Duration&) override {}
        void createElements() override {}
        bool isPrepared() const override { return ready; }
        bool ready = false;
    };
    const auto dropped = make<Effect>();
    const auto kept = make<Effect>();
    layer->setTransition(dropped);
    // Set twice before any frame, so only the second one reaches the partner.
    layer->setTransition(kept);
    EXPECT_FALSE(layer->hasActiveTransition());
    stage.waitUntilDrawn();
    EXPECT_TRUE(layer->hasActiveTransition());
    // The partner has `kept` already. The layer does not take another one in its place, and
    // reports none that waits.
    layer->setTransition(dropped);
    EXPECT_FALSE(layer->getTransition());

    const auto command = make<CountingCommand>(kept.get());
    const auto stray = make<CountingCommand>(dropped.get());
    // The transition is not prepared yet, so the command is not run.
    layer->executeTransitionCommand(command, false);
    EXPECT_EQ(command->runs, 0);
    kept->ready = true;
    layer->setOpacity(0.5F);
    // Belongs to the transition that was dropped. It does not run, and although it asks for a
    // synchronisation the partner's opacity stays at 1.
    layer->executeTransitionCommand(stray, true);
    layer->executeTransitionCommand(command, false);
    EXPECT_EQ(partner->getOpacity(), 1);
    // Only with true are the layer's changes handed over along with the command, which is how 0.5
    // gets there without a frame.
    layer->executeTransitionCommand(command, true);
    EXPECT_EQ(partner->getOpacity(), 0.5F);
    // Once with false and once with true; the call before the transition was prepared does not
    // count and is not made up for.
    EXPECT_EQ(command->runs, 2);
    EXPECT_EQ(stray->runs, 0);
}

} // namespace
} // namespace Mirath::UIEngine
