/*
 * Checks how the tree keeps its order, parents, surface and animations while layers are added,
 * moved and removed. The fixture starts each test with a, b and c below `root`, and `other` apart
 * from them. The later tests let animation listeners change the same tree, or throw, in the middle
 * of an operation, and then check what is left of it.
 */
#include "ui/widget_layers/tests/layer_kit.h"

namespace Mirath::UIEngine {
namespace {

struct LayerTree : testing::Test {
    static Layer named(const std::string& name, const Layer& parent = {}) {
        const Layer layer = make<WidgetLayer>();
        layer->setName(name);
        // `addLayer` sets it for children, but a layer without a parent depends on this call.
        layer->setWeakThis(layer);
        if (parent)
            parent->addLayer(layer);
        return layer;
    }

    // Gives the names from back to front and checks on the way that the children point back to
    // this parent.
    static std::string list(const Layer& parent) {
        std::string names;
        for (std::size_t i = 0; i < parent->getLayersCount(); ++i) {
            names += parent->getLayer(i)->getName();
            EXPECT_EQ(parent->getLayer(i)->getParent(), parent.get());
        }
        return names;
    }

    static void animate(const Layer& layer, Recorder& listener) {
        layer->addAnimation(makeAnimation("QEOpacity", 0, longerThanAnyTest, &listener));
    }

    Layer root = named("r");
    Layer a = named("a", root);
    Layer b = named("b", root);
    Layer c = named("c", root);
    Layer other = named("o");
};

TEST_F(LayerTree, PositionsCountTheListWithoutTheLayerThatMoves) {
    // The steps build on each other. The first takes a out of "abc" and inserts it at 2 in "bc",
    // giving "bca"; `removeLayers(1, 2)` takes o and a out of "coab".
    const std::pair<std::function<void()>, const char*> steps[] = {
        {[&] { root->addLayer(a, 2); }, "bca"},       {[&] { root->sendLayerToBack(c); }, "cba"},
        {[&] { root->bringLayerToFront(b); }, "cab"}, {[&] { root->addLayer(c); }, "abc"},
        {[&] { root->swapLayers(a, c); }, "cba"},     {[&] { root->addLayer(other, 1); }, "coba"},
        {[&] { other->addLayer(b); }, "coa"},         {[&] { root->addLayer(b, 3); }, "coab"},
        {[&] { root->removeLayers(1, 2); }, "cb"},    {[&] { root->removeAllLayers(); }, ""},
    };
    for (const auto& [step, expected] : steps) {
        step();
        EXPECT_EQ(list(root), expected);
    }
}

TEST_F(LayerTree, OnlyChildrenAreFoundByName) {
    named("x", a);
    // A second b, in front of the first; the search has to return the one further back.
    named("b", root);
    EXPECT_EQ(root->findLayerByName("b"), b);
    EXPECT_FALSE(root->findLayerByName("x"));
}

TEST_F(LayerTree, ClippingIsCountedUpToTheTopOrAFilter) {
    const Layer leaf = named("l", named("m", a));
    for (WidgetLayer* layer : {root.get(), a.get(), leaf.get()})
        layer->setChildrenClipping(true);
    // The layer that ends the count is left out: leaf and a count, m does not clip, and `root` has
    // no parent. With a filter on a, only leaf remains.
    EXPECT_EQ(leaf->getClippingDepth(), 2U);
    a->addFilter(make<Filter>());
    EXPECT_EQ(leaf->getClippingDepth(), 1U);
}

TEST_F(LayerTree, ASubtreeIsOnTheSurfaceAsLongAsItsParentIs) {
    LayerWindow stage;
    const Layer leaf = named("l", a);
    stage.root().addLayer(root);
    EXPECT_TRUE(leaf->isAddedToSurface());
    EXPECT_EQ(leaf->getSurface(), stage.surface.get());

    root->removeLayer(a);
    EXPECT_FALSE(leaf->isAddedToSurface());
    // Leaving the tree doesn't untie a subtree from its surface.
    EXPECT_EQ(leaf->getSurface(), stage.surface.get());

    stage.root().removeLayer(root);
    // Drops the last reference; the destructor of `root` clears the parent of b, which the fixture
    // keeps alive.
    root.reset();
    EXPECT_EQ(b->getParent(), nullptr);
    EXPECT_FALSE(b->isAddedToSurface());
}

TEST_F(LayerTree, AnimationsSurviveANewPositionButNoNewParent) {
    Recorder listener;
    const Layer leaf = named("l", a);
    animate(leaf, listener);
    // The parent stays the same, so the animation does too; the new parent below ends it and the
    // listener hears of it once.
    root->bringLayerToFront(a);
    EXPECT_EQ(leaf->getAnimationsCount(), 1U);
    other->addLayer(a);
    EXPECT_EQ(leaf->getAnimationsCount(), 0U);
    EXPECT_EQ(listener.order.size(), 1U);
}

TEST_F(LayerTree, AMoveEndsWellWhateverTheListenerDoesMeanwhile) {
    const Layer x = named("x", other);
    named("y", other);
    // Runs while a is being taken from `root`, and puts it back there with a new animation. The
    // move still has to finish, at the end of the now empty list of `other`.
    OnDiscarded stubborn([&] {
        other->removeAllLayers(); // the position asked for is gone
        root->addLayer(a);
        animate(a, stubborn);
    });
    animate(a, stubborn);
    other->addLayer(a, 2);
    EXPECT_EQ(list(other), "a");
    EXPECT_EQ(list(root), "bc");

    // Puts x below b while b is on its way into x. Going on would close a circle, so the insertion
    // has to throw and leave x where the listener put it.
    OnDiscarded inverting([&] { b->addLayer(x); });
    animate(b, inverting);
    EXPECT_THROW(x->addLayer(b), Exception);
    EXPECT_EQ(list(b), "x");
    EXPECT_EQ(list(x), "");
}

TEST_F(LayerTree, ListenersMayEmptyTheListsThatAreWalkedOrThrow) {
    // Empties the list of a and drops the fixture's reference to `root` while both are being
    // worked on.
    OnDiscarded clearing([&] {
        a->removeAllLayers();
        root.reset();
    });
    Recorder failing;
    failing.throws = true;
    for (int i = 0; i < 3; ++i)
        animate(named("l", a), clearing);
    animate(a, failing);
    animate(b, failing);
    animate(c, failing);

    // One exception comes out, but only after the listeners of all six animations were called.
    EXPECT_THROW(root->removeAllLayers(), std::runtime_error);
    EXPECT_EQ(clearing.order.size(), 3U);
    EXPECT_EQ(failing.order.size(), 3U);
}

} // namespace
} // namespace Mirath::UIEngine
