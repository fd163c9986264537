/*
 * Checks refusals of bad input, lookups, geometry and its listeners, inherited flags, and handlers
 * that interfere while widgets are moved or destroyed. Each test starts from a fresh `Family`: a
 * screen holds `parent`, which holds a layer of its own and two children, while `stranger` stands
 * alone. Handlers are planted through `onHook`.
 */
#include "ui/widgets/tests/widget_stage.h"

namespace Mirath::UIEngine {
namespace {

// The order of the members counts: `parent` needs the screen of the stage, and the children need
// `parent`. Though added last, `own` lies at 0 in the root layer of `parent`, behind those of
// `first` at 1 and `second` at 2.
struct Family : testing::Test {
    Family() {
        parent->addLayer(own);
        stranger->setName("stranger");
    }

    WidgetStage stage;
    SmartPtr<Probe<>> parent = addChild(*stage.screen, {10, 20}, {50, 50});
    SmartPtr<Probe<>> first = addFocusable(*parent, {1, 2});
    SmartPtr<Probe<>> second = addFocusable(*parent);
    SmartPtr<WidgetLayer> own{new WidgetLayer};
    SmartPtr<Widget> stranger{new Widget({})};
};

TEST_F(Family, BadInputIsRefusedAndChangesNothing) {
    Widget& w = *parent;
    // It hangs on the root layer of `parent` but belongs to a child, so the methods for own layers
    // must refuse it.
    const SmartPtr<WidgetLayer> ofChild = first->getRootLayer();
    const SmartPtr<WidgetLayer> loose(new WidgetLayer);
    const SmartPtr<Widget> none;
    WidgetStage elsewhere;
    const auto foreign = addChild(*elsewhere.screen, {}, {});
    const SmartPtr<Widget> top(new Widget({}));
    SmartPtr<Widget> deepest = top;
    // 511 rounds below `top` make a chain of 512; `first` under it would be level 513.
    for (int level = 1; level < 512; ++level)
        deepest = addChild<Widget>(*deepest, {}, {});
    // With two children the last index is 1, so a range up to 2 is refused. So is position 2 for
    // `first`: as a child already, it can only move between 0 and 1.
    Surface& surface = *stage.surface;
    // clang-format off
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { w.addWidget(none); }, "You are trying to add null widget"},
        {[&] { w.addWidget(stranger, 3); }, "Widget position is out of range"},
        {[&] { w.addWidget(first, 2); }, "Widget position is out of range"},
        {[&] { w.addWidget(parent); }, "Impossible to insert widget itself to itself"},
        {[&] { first->addWidget(parent); }, "Impossible to insert widget itself to itself"},
        {[&] { deepest->addWidget(first); }, "The tree would be deeper than 512 levels"},
        {[&] { w.addWidget(foreign); }, "GlueLogic already set for glueNode"},
        {[&] { w.bringWidgetToFront(stranger); }, "Widget is not child"},
        {[&] { w.sendWidgetToBack(none); }, "Widget is not child"},
        {[&] { w.removeWidgets(1, 0); }, "Position is out of range"},
        {[&] { w.removeWidgets(0, 2); }, "Position is out of range"},
        {[&] { w.removeWidget(2U); }, "Index is out of bounds"},
        {[&] { w.swapWidgets(first, stranger); }, "You are trying to swap widgets which are not in a list"},
        {[&] { (void)w.getWidgetPosition(none); }, "You are trying to get null widget"},
        {[&] { (void)w.getWidgetPosition(stranger); }, "Widget::getWidgetPosition error, widget is not in the list"},
        {[&] { (void)w.getWidget(stranger.get()); }, "Widget with name 'stranger' is not in a list"},
        {[&] { (void)w.getWidget("", 2, nullptr); }, "Widget with name '' is not in a list"},
        {[&] { w.addLayer(loose, 2); }, "Layer position is out of range"},
        {[&] { w.addLayer(own, 1); }, "Layer position is out of range"},
        {[&] { w.addLayer(ofChild); }, "Layer is not in a list"},
        {[&] { w.bringLayerToFront(ofChild); }, "Layer is not in a list"},
        {[&] { w.sendLayerToBack(ofChild); }, "Layer is not in a list"},
        {[&] { w.removeLayer(ofChild); }, "Layer is not in a list"},
        {[&] { w.swapLayers(own, ofChild); }, "Layer is not in a list"},
        {[&] { w.sendLayerToBack(loose); }, "Layer is not child"},
        {[&] { w.removeLayer(1U); }, "Id is bigger than Layers list size"},
        {[&] { w.removeLayers(0, 1); }, "Position is out of range"},
        {[&] { (void)w.getRelativeTransform(first.get()); },
         "Widget getRelativeTransform error, - requested parent was not found"},
        {[&] { (void)w.getRelativeToAnotherParentTransform(nullptr); },
         "a destination parent widget can not be null"},
        {[&] { stranger->hideMagnifier(); }, "Widget has no Glue logic"},
        {[&] { (void)stranger->getWidgetAtPoint({}); }, "WidgetLayer isn't attached to any surface"},
        {[&] { stranger->makeScreenShot(ScreenShotOptions()); },
         "Can not capture layer, there is no glue logic in this layer."},
        {[&] { surface.addScreen(stage.screen); },
         "Widget::setGlueLogic: try to reset glueLogic or set NULL glueLogic"},
        {[&] { surface.addScreen(elsewhere.screen); }, "Try to set glueLogic to screen, but it`s already set"},
        {[&] { surface.removeScreen(elsewhere.screen); }, "Layer is not in the list"},
    };
    // clang-format on
    for (const auto& [call, text] : cases) {
        EXPECT_EQ(refusalOf(call), text);
        // All cases run on the same tree, so damage done by one would spoil the next. This one
        // asserts because the checks below index into both lists.
        ASSERT_EQ(std::pair(w.getWidgetsCount(), w.getLayersCount()), std::pair(2U, 1U)) << text;
        EXPECT_TRUE(w.getLayer(0) == own && w.getWidget(0U) == first &&
                    w.getRootLayer()->getLayer(1) == ofChild)
            << text;
        EXPECT_TRUE(stage.screen->isParentOf(&w) && elsewhere.screen->isParentOf(foreign)) << text;
        EXPECT_EQ(surface.getEnabledScreens().size(), 1U) << text;
    }
}

TEST_F(Family, LookupsFindWhatTheyAreAskedFor) {
    const auto grandchild = addChild(*first, {100, 200}, {});
    const auto cousin = addChild(*second, {}, {});
    for (Widget* named : std::initializer_list<Widget*>{stage.screen.get(), grandchild.get(), second.get()})
        named->setName("x");
    // The screen has the name too but no parent, so it does not find itself. The search goes down
    // into `first` before it comes to `second`.
    EXPECT_EQ(stage.screen->findWidgetByName("x"), grandchild);
    EXPECT_EQ(second->findWidgetByName("x"), second);
    unsigned index = 0;
    // Only direct children count here, so `grandchild` is passed over.
    EXPECT_EQ(parent->getWidget("x", 0, &index), second);
    EXPECT_EQ(index, 1U);

    Widget *branchA = nullptr, *branchB = nullptr;
    EXPECT_EQ(Widget::findCommonAncestor(first.get(), cousin.get(), &branchA, &branchB), parent.get());
    // `first` lies directly below the common ancestor, with nothing between them, so neither
    // branch is written.
    EXPECT_EQ(branchA, nullptr);
    EXPECT_EQ(Widget::findCommonAncestor(grandchild.get(), cousin.get(), &branchA, &branchB), parent.get());
    EXPECT_TRUE(branchA == first.get() && branchB == second.get());
    EXPECT_EQ(Widget::findCommonAncestor(first.get(), stranger.get(), &branchA, &branchB), nullptr);

    first->setScale(Vector2f(2, 2));
    // The offset of the grandchild is doubled, then that of `first` is added: 1 + 2 * 100 = 201
    // and 2 + 2 * 200 = 402. Up to null, `parent` adds its (10, 20).
    EXPECT_EQ(grandchild->getRelativeTransform(parent.get()) * Vector4f(0, 0, 0, 1),
              Vector4f(201, 402, 0, 1));
    EXPECT_EQ(grandchild->getRelativeTransform(nullptr) * Vector4f(0, 0, 0, 1), Vector4f(211, 422, 0, 1));
}

struct Changes : WidgetTransformationListener {
    void onSizeChanged(Widget*, const Vector2f& size) override { note("size", size.x); }
    void onPositionChanged(Widget*, const Vector3f& position) override { note("position", position.x); }
    void onRotationChanged(Widget*, const Quaternionf& rotation) override {
        // A turn of 1 radian about z gives z = sin(0.5), about 0.479, and `note` cuts 47.9 down to
        // 47.
        note("rotation", rotation.z * 100);
    }
    void onScaleChanged(Widget*, const Vector3f& scale) override { note("scale", scale.z); }
    void onLocalTransformChanged(Widget*, const Matrix4f&) override { note("transform", 0); }
    void onOpacityChanged(Widget*, float opacity) override { note("opacity", opacity); }
    void note(const std::string& what, float value) {
        heard.push_back(what + " " + std::to_string(int(value)));
    }

    Texts heard;
};

TEST_F(Family, ChangesOfGeometryReachTheListenerAndThenTheHook) {
    Changes changes;
    first->setWidgetTransformationListener(&changes);
    first->onHook = [&](const std::string& hook) { changes.heard.push_back(hook); };
    // The negative width becomes 0, so the next call changes nothing and is not heard.
    first->setSize({-5, 10});
    first->setSize({0, 10});
    first->setPosition(Vector3f(3, 4, 5));
    first->setScale(Vector2f(2, 2));
    first->setRotation(1.0F);
    first->setOpacity(1.5F);
    second->setVisibility(Visibility::Gone);
    // `second` is gone and stays where it is. `first` goes from (3, 4) to (13, 24), and `offsetX`
    // takes it on to 14; the listener hears of neither move.
    parent->offsetChildren(10, 20);
    EXPECT_TRUE(first->offsetX(1));
    EXPECT_FALSE(first->offsetY(0));
    // The hook writes to the local `changes`, but `first` lives on in the fixture and is told of
    // its detachment only at teardown.
    first->onHook = {};

    EXPECT_EQ(changes.heard,
              (Texts{"size 0", "size", "position 3", "scale 1", "scale", "rotation 47", "opacity 1"}));
    EXPECT_EQ(first->getPosition3f(), Vector3f(14, 24, 5));
    EXPECT_EQ(second->getPosition(), Vector2f());
    EXPECT_NEAR(first->getRotationAngleZ(), 1, 1e-6);
    EXPECT_EQ(first->getRotationPivot(), Vector2f(0.5F, 0.5F));
}

TEST_F(Family, InheritedFlagsGoDownAndOnlyASingleRemovalClearsTheFirst) {
    stage.screen->setInheritedFlag1(true);
    stage.screen->setInheritedFlag2(true);
    parent->removeWidget(first);
    parent->removeAllWidgets();
    EXPECT_TRUE(!first->isInheritedFlag1() && first->isInheritedFlag2() && second->isInheritedFlag1());
}

TEST_F(Family, AWidgetIsTakenAlsoFromTheParentsThatItsHandlerFinds) {
    first->onHook = [&](const std::string& hook) {
        // Puts `first` back under its old parent in the middle of the move, so `second` has to
        // take it away once more.
        if (hook == "detached")
            parent->addWidget(first);
    };
    EXPECT_TRUE(second->addWidget(first));
    first->onHook = {};
    EXPECT_TRUE(second->isParentOf(first) && second->isChildLayer(first->getRootLayer()));
    EXPECT_EQ(parent->getWidgetsCount(), 1U);
}

TEST_F(Family, ADyingParentDetachesChildrenThatThrow) {
    stranger->addWidget(first);
    stranger->addWidget(second);
    // Throws on all hooks, so both steps of the destructor fail for this child: releasing its
    // input, which asks `isInFocus`, and detaching it.
    first->onHook = [](const std::string& hook) { throw std::runtime_error(hook); };
    // An int is no `std::exception` and carries no text, hence `undefined` in the log.
    second->onHook = [](const std::string& hook) {
        if (hook == "detached")
            throw 1;
    };
    EXPECT_EQ(recordsOf("Widget", [&] { stranger.reset(); }),
              (Texts{"Exception in ~Widget: isInFocus", "Exception in ~Widget: detached",
                     "Exception in ~Widget: undefined"}));
    // A parent pointer left behind would lead to the destroyed widget.
    EXPECT_TRUE(first->getParent() == nullptr && second->getParent() == nullptr);
}

} // namespace
} // namespace Mirath::UIEngine
