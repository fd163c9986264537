/*
 * Tests where the focus goes on arrows, on Tab and on direct requests, and how it is given up.
 * Arrows are compared with a plain search by angle over random layouts, then with hand-made cases
 * for the border of 45 degrees, explicit neighbours and widgets that take keys themselves. Tab is
 * followed inside a screen and round the screens. The last tests deal with requests that are
 * refused and with widgets that cling to the focus.
 */
#include "ui/widgets/tests/widget_stage.h"

#include <numbers>
#include <random>

namespace Mirath::UIEngine {
namespace {

struct Focus : testing::Test {
    // Sends the key and returns the widget that has the focus afterwards; whether the key was
    // consumed stays in the field.
    Widget* press(uint32_t code) {
        consumed = surface.onKeyEvent(key(code));
        return surface.findFocus();
    }

    WidgetStage stage;
    Surface& surface = *stage.surface;
    Screen& screen = *stage.screen;
    bool consumed = false;
};

// Where an arrow leads by the angles; nothing when a sibling lies too near the border to tell.
std::optional<Widget*> searchByAngle(const Widget::Widgets& all, Widget& from, double keyAngle) {
    // Starting with the widget itself means that the focus stays where it is when no sibling
    // qualifies.
    Widget* nearest = &from;
    double least = INFINITY;
    for (const SmartPtr<Widget>& other : all) {
        if (other.get() == &from || !other->isVisible())
            continue;
        // From centre to centre, so the sizes count as well as the positions.
        const Vector2f way =
            other->getPosition() + other->getSize() * 0.5F - from.getPosition() - from.getSize() * 0.5F;
        // The remainder folds the difference into half a turn either way. For Left, at pi, a
        // sibling at -3.0 differs by -6.14, which becomes 0.14.
        const double off = std::abs(
            std::remainder(std::atan2(double(way.y), double(way.x)) - keyAngle, 2 * std::numbers::pi));
        const double distance = std::hypot(double(way.x), double(way.y));
        if (std::abs(off - std::numbers::pi / 4) < 1e-4)
            return std::nullopt;
        if (off < std::numbers::pi / 4 && distance < least) {
            least = distance;
            nearest = other.get();
        }
    }
    return nearest;
}

TEST_F(Focus, ArrowsLeadToTheNearestSiblingWithinFortyFiveDegrees) {
    std::mt19937 random(3);
    const auto any = [&](float limit) { return std::uniform_real_distribution(1.0F, limit)(random); };
    // In the order of the angles 0, 90, 180 and 270 degrees. They run clockwise because y grows
    // downwards.
    const uint32_t clockwise[] = {KeyCode::Right, KeyCode::Down, KeyCode::Left, KeyCode::Up};
    for (int layout = 0; layout < 10; ++layout) {
        screen.removeAllWidgets();
        Widget::Widgets all;
        for (int i = 0; i < 20; ++i)
            all.push_back(addFocusable(screen, {any(500), any(500)}, {any(80), any(80)}));
        // Never focused below, but it lies among the candidates and has to be passed over.
        all.back()->setVisibility(Visibility::Invisible);
        // Four arrows for each of the 19 visible widgets: round 6 presses Left on the widget with
        // index 1.
        for (int i = 0; i < 19 * 4; ++i) {
            ASSERT_TRUE(all[i / 4]->setFocus());
            if (const auto expected = searchByAngle(all, *all[i / 4], i % 4 * std::numbers::pi / 2)) {
                ASSERT_EQ(press(clockwise[i % 4]), *expected) << layout << ", " << i;
                // An arrow that finds no sibling must be left unconsumed.
                ASSERT_EQ(consumed, *expected != all[i / 4].get());
            }
        }
    }
}

TEST_F(Focus, TheDiagonalNeighbourOfAGridIsEligible) {
    const auto corner = addFocusable(screen);
    const auto diagonal = addFocusable(screen);
    // Equal steps in x and y lie exactly on 45 degrees. The pitches vary so that rounding cannot
    // shut the neighbour out at some of them.
    for (const float pitch : {10, 16, 20, 25, 32, 40, 48, 50, 64, 100, 120, 200}) {
        diagonal->setPosition(Vector2f(pitch, pitch));
        corner->setFocus();
        EXPECT_EQ(press(KeyCode::Right), diagonal.get()) << pitch;
        EXPECT_EQ(press(KeyCode::Up), corner.get()) << pitch;
    }
}

TEST_F(Focus, KeysGoToTheFocusedWidgetBeforeTheyMoveTheFocus) {
    const auto group = addChild(screen, {0, 50}, {10, 10});
    const auto nested = addFocusable(*group);
    const auto right = addFocusable(screen, {50, 0});
    const auto sameRight = addFocusable(screen, {50, 0});
    const auto first = addFocusable(screen);
    EXPECT_EQ(press(29), nullptr);
    EXPECT_EQ(press(KeyCode::Left), first.get()); // the front-most
    first->takesKeys = true;
    EXPECT_EQ(press(KeyCode::Right), first.get());
    // A disabled widget no longer takes the key, so Right moves the focus at last, to the front
    // one of two in the same place.
    first->setEnabled(false);
    EXPECT_EQ(press(KeyCode::Right), sameRight.get());
    EXPECT_EQ(press(KeyCode::Left), right.get()); // at no distance
    // The named neighbour wins over the geometry: nested lies below, yet Up leads to it.
    right->setNextFocusUpId(int32_t(nested->getId()));
    EXPECT_EQ(press(KeyCode::Up), nested.get());
    EXPECT_EQ(first->findFocus(), nested.get());

    first->setFocus();
    EXPECT_EQ(press(KeyCode::Tab), group.get()); // only to siblings with children, which take it themselves
    // The only listed screen has found no further receiver, has cleared its focus and could not
    // set it again.
    EXPECT_EQ(press(KeyCode::Tab), nullptr);
    EXPECT_FALSE(consumed);
}

TEST_F(Focus, TabGoesRoundTheScreensBackwards) {
    const auto onBack = addFocusable(screen);
    const auto middle = stage.addScreen({}, {10, 10});
    const auto onMiddle = addFocusable(*middle);
    const auto onFront = addFocusable(*stage.addScreen({}, {10, 10}));
    const auto onDefault = addFocusable(*surface.getDefaultScreen());
    // Without a focus the first Tab is offered from the front; the fourth has gone round and is
    // there again.
    for (const auto& expected : {onFront, onMiddle, onBack, onFront})
        EXPECT_EQ(press(KeyCode::Tab), expected.get());
    middle->setEnabled(false);
    EXPECT_EQ(press(KeyCode::Tab), onBack.get());
    EXPECT_TRUE(onDefault->setFocus());
    EXPECT_FALSE(screen.isInFocus());
    // The default screen is not in the list that Tab goes round.
    EXPECT_EQ(refusalOf([&] { press(KeyCode::Tab); }), "Focused screen is not in Surface");
}

TEST_F(Focus, ARefusedRequestAsksEachAncestorOnce) {
    const SmartPtr<Widget> top(new Widget({}));
    Widget* deepest = top.get();
    int requests = 0;
    for (int level = 0; level < 40; ++level) {
        const auto child = addFocusable(*deepest);
        child->onHook = [&](const std::string& hook) {
            // Were each level to ask its parent twice, the requests would double 40 times over;
            // the limit ends such a run early.
            if (hook == "request" && ++requests > 1000)
                throw std::runtime_error("asked again and again");
        };
        deepest = child.get();
    }
    EXPECT_FALSE(deepest->setFocus());
    // Of the 40 widgets with a hook, the one that makes the request is not asked itself. The top
    // one has no hook.
    EXPECT_EQ(requests, 39);
}

TEST_F(Focus, AWidgetThatWillNotLetGoKeepsTheFocusUntilItIsRemoved) {
    const auto other = addFocusable(screen);
    // The remainder by 3 picks the way of clinging, the quotient the way of removal. Variant 5
    // takes the focus back in its hook and goes by removeAllWidgets.
    for (int variant = 0; variant < 9; ++variant) {
        SCOPED_TRACE(variant);
        const auto itsScreen = stage.addScreen({}, {10, 10});
        const auto group = addChild(*itsScreen, {}, {10, 10});
        const auto stubborn = addFocusable(*group);
        ASSERT_TRUE(stubborn->setFocus());
        stubborn->showCursor({1, 5}, {}, Image::Color());
        stubborn->ignoresClearFocus = variant % 3 == 0;
        stubborn->claimsFocus = variant % 3 == 1;
        // The hook gets a plain pointer: a smart one, stored in the widget itself, would keep that
        // widget alive.
        stubborn->onHook = [&, widget = stubborn.get()](const std::string& hook) {
            if (variant % 3 == 2 && hook == "focusChanged")
                widget->setFocus();
        };
        surface.clearFocus();
        EXPECT_FALSE(other->setFocus());
        EXPECT_TRUE(itsScreen->isInFocus());

        if (variant / 3 == 0)
            group->removeWidget(stubborn);
        else if (variant / 3 == 1)
            itsScreen->removeAllWidgets();
        else
            surface.removeScreen(itsScreen);
        stubborn->onHook = {};
        // The qualified call asks the base class, past whatever the test's own class would claim.
        EXPECT_FALSE(itsScreen->isInFocus() || group->isInFocus() || stubborn->Widget::isInFocus());
        // The cursor shown above must have gone with the focus.
        EXPECT_EQ(stubborn->getLayersCount(), 0U);
        EXPECT_TRUE(other->setFocus());
    }
}

} // namespace
} // namespace Mirath::UIEngine
