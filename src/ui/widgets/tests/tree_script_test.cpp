// Random changes of the trees of two surfaces: against plain lists, and with handlers that change them too.

#include "ui/widgets/tests/widget_stage.h"

#include <algorithm>
#include <map>
#include <random>
#include <set>

namespace Mirath::UIEngine {
namespace {

using Layers = std::vector<SmartPtr<WidgetLayer>>;
using Children = std::vector<Widget*>;

Children childrenOf(const Widget& widget) {
    Children children;
    for (unsigned i = 0; i < widget.getWidgetsCount(); ++i)
        children.push_back(widget.getWidget(i).get());
    return children;
}

Layers ownLayersOf(const Widget& widget) {
    Layers layers;
    for (unsigned i = 0; i < widget.getLayersCount(); ++i)
        layers.push_back(widget.getLayer(i));
    return layers;
}

// The cursor layer comes and goes with focus and with showCursor, apart from the layers a test
// adds, so it is left out before lists are compared.
Layers withoutCursor(Layers layers) {
    std::erase_if(layers, [](const auto& layer) { return layer->getName() == "__cursor__"; });
    return layers;
}

// The root layer holds own layers, then those of the children in their order.
bool layersAgree(const Widget& widget) {
    const SmartPtr<WidgetLayer> root = widget.getRootLayer();
    // A child's root layer is recognised by the name "root", so the first such layer ends the
    // widget's own ones. Own layers added by the tests must not carry that name.
    std::size_t position = 0;
    while (position < root->getLayersCount() && root->getLayer(position)->getName() != "root")
        ++position;
    // Both counts have to fit. A widget with 2 own layers and 3 children needs 5 layers in its
    // root, with the first "root" at index 2.
    if (position != widget.getLayersCount() || position + widget.getWidgetsCount() != root->getLayersCount())
        return false;
    // Position now stands at the first child's layer and moves on by one per child, so a wrong
    // order fails just like a missing layer.
    return std::ranges::all_of(childrenOf(widget), [&](const Widget* child) {
        return child->getParent() == &widget && root->getLayer(position++) == child->getRootLayer();
    });
}

struct TwoSurfaces : testing::Test {
    // Gives 0 to limit - 1; the limit must not be 0. The fixed seed below makes the series of
    // numbers the same in each run.
    unsigned below(std::size_t limit) { return unsigned(random() % limit); }

    std::mt19937 random{7};
    WidgetStage stages[2];
};

// Keeps a plain model of parents, children, own layers and surfaces beside the real widgets. Each
// step makes one random change to both, and check then compares them completely. Refusals are
// predicted from the model before the call, so an unexpected exception is a failure too.
struct TreeAgainstLists : TwoSurfaces {
    struct Node {
        Widget* parent = nullptr;
        Children children;
        Layers layers;
        Surface* home = nullptr; // for good, once it has been in a surface's tree
    };

    TreeAgainstLists() {
        for (WidgetStage& stage : stages) {
            all.push_back(stage.screen);
            nodes[stage.screen.get()].home = stage.surface.get();
        }
        for (int i = 0; i < 24; ++i) {
            all.emplace_back(new Widget({10, 10}));
            all.back()->setFocusable(true);
        }
    }

    // Walks the model, not the widgets, starting with top itself, and stops at the first match.
    // With a callback that returns false throughout, it serves as a plain visit of the whole
    // subtree.
    bool anyInSubtree(Widget* top, const std::function<bool(Widget*)>& matches) {
        return matches(top) || std::ranges::any_of(nodes[top].children, [&](Widget* child) {
                   return anyInSubtree(child, matches);
               });
    }

    // The order of the checks matters: when several reasons apply, the first one here must be the
    // one the engine reports.
    std::string predictRefusal(Widget* parent, Widget* child, unsigned position) {
        const Node& node = nodes[parent];
        // A child that already belongs to this parent leaves its place first, so the range is one
        // shorter. Among 3 children a new one may go to 0 through 3, but one of the three only to
        // 0 through 2.
        if (position + (nodes[child].parent == parent) > node.children.size())
            return "Widget position is out of range";
        if (anyInSubtree(child, [&](Widget* widget) { return widget == parent; }))
            return "Impossible to insert widget itself to itself";
        // It is enough that one widget anywhere below the child belongs to the other surface. A
        // parent that has never been in a surface's tree accepts widgets of both.
        if (node.home && anyInSubtree(child, [&](Widget* widget) {
                return nodes[widget].home && nodes[widget].home != node.home;
            }))
            return "GlueLogic already set for glueNode";
        return {};
    }

    void unlist(Widget* child) {
        if (Widget* const parent = std::exchange(nodes[child].parent, nullptr))
            std::erase(nodes[parent].children, child);
    }

    void add(Widget* parent, const SmartPtr<Widget>& child) {
        Node& node = nodes[parent];
        // Reaches one past the last valid place, so that refusals for the position occur as well.
        const unsigned position = below(node.children.size() + 2);
        if (const std::string refusal = predictRefusal(parent, child.get(), position); !refusal.empty()) {
            // The model is left alone here, so the check after the step also proves that a refused
            // call changed nothing.
            EXPECT_EQ(refusalOf([&] { parent->addWidget(child, position); }), refusal);
            ++refusals[refusal];
            return;
        }
        // Has to be worked out before the call and before the list changes. Adding a child at the
        // place it already holds returns false.
        const bool isThere = position < node.children.size() && node.children[position] == child.get();
        EXPECT_EQ(parent->addWidget(child, position), !isThere);
        // The position counts without the child, so it is taken out before the insertion. Moving A
        // to 2 in A B C first gives B C and then B C A.
        unlist(child.get());
        node.children.insert(node.children.begin() + position, child.get());
        nodes[child.get()].parent = parent;
        // The whole subtree joins the surface along with the child. The comma makes the callback
        // return false, so the walk doesn't stop early.
        if (node.home != nullptr)
            anyInSubtree(child.get(), [&](Widget* widget) { return nodes[widget].home = node.home, false; });
    }

    void changeChildren(Widget* parent) {
        Children& list = nodes[parent].children;
        if (list.empty())
            return;
        // The inner braces choose the overload of minmax that returns values; with two plain
        // arguments it would return references to temporaries that are already gone. Afterwards i
        // is at most j, and they may be equal.
        const auto [i, j] = std::minmax({below(list.size()), below(list.size())});
        switch (below(6)) {
        case 0:
            parent->removeWidget(i);
            return unlist(list[i]);
        case 1:
            parent->removeWidgets(i, j);
            // The list closes up after each removal, so the next one is again at i. Both ends
            // count: 1 and 3 remove three children.
            for (unsigned k = i; k <= j; ++k)
                unlist(list[i]);
            return;
        case 2:
            parent->bringWidgetToFront(i);
            // Only the chosen child changes places and the others keep their order: with i = 1, A
            // B C D becomes A C D B. The case below does the reverse, and i = 2 gives C A B D.
            return void(std::rotate(list.begin() + i, list.begin() + i + 1, list.end()));
        case 3:
            parent->sendWidgetToBack(i);
            return void(std::rotate(list.begin(), list.begin() + i, list.begin() + i + 1));
        default:
            parent->swapWidgets(parent->getWidget(i), parent->getWidget(j));
            std::swap(list[i], list[j]);
        }
    }

    void changeLayers(Widget* widget) {
        // Read from the widget rather than from the model, because the indexes passed to the
        // engine count the cursor layer too.
        Layers list = ownLayersOf(*widget);
        // The index may be one past the end, where only an insertion makes sense. An empty list
        // therefore always gets a new layer, and the other branches can rely on list[i].
        const unsigned i = below(list.size() + 1);
        const unsigned choice = i == list.size() ? 0 : below(6);
        if (choice == 0) {
            list.emplace(list.begin() + i, new WidgetLayer);
            widget->addLayer(list[i], i);
        } else if (choice == 1) {
            widget->removeLayer(list[i]);
            list.erase(list.begin() + i);
        } else if (choice == 2) {
            widget->bringLayerToFront(i);
            std::rotate(list.begin() + i, list.begin() + i + 1, list.end());
        } else if (choice == 3) {
            widget->sendLayerToBack(i);
            std::rotate(list.begin(), list.begin() + i, list.begin() + i + 1);
        } else if (choice == 4) {
            widget->swapLayers(list[i], list[0]);
            list[i].swap(list[0]);
        } else {
            widget->removeAllLayers();
            list.clear();
        }
        EXPECT_EQ(ownLayersOf(*widget), list);
        nodes[widget].layers = withoutCursor(list);
    }

    void step() {
        Widget* const widget = all[below(all.size())].get();
        const unsigned choice = below(12);
        // Starts at 2 because the two screens come first in the list: they serve as parents but
        // are never moved.
        if (choice < 5)
            add(widget, all[2 + below(all.size() - 2)]);
        else if (choice < 7)
            changeChildren(widget);
        else if (choice < 9)
            changeLayers(widget);
        else if (choice < 11)
            focusChanges += widget->setFocus();
        else
            below(3) != 0 ? widget->showCursor({1, 5}, {}, Image::Color()) : widget->hideCursor();
    }

    void check() {
        // Collects each surface's focused widget and all its ancestors. Exactly these must report
        // that they are in focus.
        std::set<Widget*> onPaths;
        for (WidgetStage& stage : stages) {
            for (Widget* widget = stage.surface->findFocus(); widget != nullptr; widget = widget->getParent())
                onPaths.insert(widget);
        }
        for (const SmartPtr<Widget>& widget : all) {
            const Node& node = nodes[widget.get()];
            ASSERT_EQ(childrenOf(*widget), node.children);
            ASSERT_EQ(widget->getParent(), node.parent);
            // The model never clears home, so a widget must keep its surface even after it has
            // been removed from the tree.
            ASSERT_EQ(widget->getSurface(), node.home);
            ASSERT_EQ(withoutCursor(ownLayersOf(*widget)), node.layers);
            ASSERT_TRUE(layersAgree(*widget));
            ASSERT_EQ(widget->isInFocus(), onPaths.contains(widget.get()));
            ASSERT_TRUE(widget->isInFocus() || !widget->findLayerByName("__cursor__"));
        }
    }

    // These references keep removed widgets alive, which is why the model can use raw pointers as
    // keys and list entries.
    Widget::Widgets all; // the screens first
    std::map<Widget*, Node> nodes;
    std::map<std::string, int> refusals;
    int focusChanges = 0;
};

TEST_F(TreeAgainstLists, AgreesAfterEveryStep) {
    for (int i = 0; i < 4000 && !HasFailure(); ++i) {
        SCOPED_TRACE(i);
        step();
        check();
    }
    // Proves that the random steps met all three kinds of refusal; the next line does the same for
    // changes of focus.
    EXPECT_EQ(refusals.size(), 3U);
    EXPECT_GT(focusChanges, 50);
}

// Nothing here holds a widget while the engine runs, unless it calls an override itself.
struct MeddlingHandlers : TwoSurfaces {
    // The weak reference tells whether the widget still lives. The owning one can be dropped,
    // after which only the tree keeps the widget.
    struct Slot {
        WeakPtr<Widget> known;
        SmartPtr<Widget> owned;
    };

    // The hooks capture this fixture, so the widgets are let go while it is still whole. The large
    // depth makes meddle return at once for hooks that run during the cleanup.
    ~MeddlingHandlers() override {
        depth = 100;
        slots.clear();
        for (WidgetStage& stage : stages)
            stage.screen->removeAllWidgets();
    }

    // Fills the slot again when its widget has died. The returned pointer doesn't keep the widget
    // alive, so it holds only as long as the slot or the tree does.
    Widget* widgetOf(std::size_t index) {
        Slot& slot = slots[index];
        if (!slot.known.lock()) {
            const SmartPtr<Probe<>> made(new Probe<>({60, 60}));
            made->setWeakThis(made);
            made->setFocusable(true);
            made->setHoverEnabled(true);
            made->setPosition(Vector2f(float(below(20)), float(below(20))));
            made->onEvent = [this](const TouchEvent&) { return below(3) != 0; };
            // Captures the index instead of the widget, as a captured owning pointer would keep
            // the widget alive through its own hook.
            made->onHook = [this, index](const std::string&) { meddle(index); };
            slot = {made, made};
        }
        return slot.known.lock().get();
    }

    void meddle(std::size_t index) {
        // Each nested step raises the depth, so handlers can start further steps only until three
        // are running at once.
        if (depth > 2)
            return;
        // Runs in the middle of an engine call, so lists and layers must agree whenever a hook is
        // called, not just at the end.
        check();
        const unsigned choice = below(40);
        if (choice == 0)
            throw std::runtime_error("from a handler");
        // Of 40 draws, 0 throws, 1 and 2 act on the widget whose hook is running, 3 to 5 on a
        // random one, and the rest do nothing.
        if (choice < 6) {
            ++meddlings;
            step(choice < 3 ? index : below(slots.size()));
        }
    }

    void letGo(std::size_t index) {
        Widget* const widget = widgetOf(index);
        const bool hasLiveParent = std::ranges::any_of(slots, [&](const Slot& slot) {
            return slot.known.lock() && slot.known.lock()->isParentOf(widget);
        });
        if (hasLiveParent || stages[0].screen->isParentOf(widget) || stages[1].screen->isParentOf(widget)) {
            // The slot's reference goes first, while the parent still holds the widget, so that
            // the removal itself can drop the last one. The condition above ensures that there is
            // a parent to call.
            slots[index].owned.reset();
            widget->getParent()->removeWidget(widget);
        }
    }

    void act(std::size_t index) {
        Widget* const other = widgetOf(below(slots.size()));
        Widget* const widget = widgetOf(index);
        // Slots 0 and 8 use the second stage and the other fourteen the first.
        WidgetStage& stage = stages[index % 8 == 0];
        const uint32_t actions[] = {down, move, up, hoverMove, hoverMove, TouchAction::HoverExit};
        // clang-format off
        switch (below(16)) {
        case 0: case 1: case 2: other->addWidget(slots[index].known.lock()); break;
        case 3: case 4: stage.screen->addWidget(slots[index].known.lock()); break;
        case 5: slots[index].owned.reset(); break;
        case 6: widget->removeAllWidgets(); break;
        case 7: letGo(index); break;
        case 8: case 9: widget->setFocus(); break;
        case 10: widget->showCursor({1, 5}, {}, Image::Color()); break;
        case 11: widget->setInheritedFlag1(below(2) == 0); break;
        case 12: stage.surface->onKeyEvent(key(KeyCode::Up + below(4))); break;
        case 13: widget->addLayer(SmartPtr<WidgetLayer>(new WidgetLayer)); break;
        default: stage.surface->onTouchEvent(touch(actions[below(6)], float(below(90)), float(below(90))));
        }
        // clang-format on
    }

    void step(std::size_t index) {
        ++depth;
        try {
            act(index);
        } catch (const std::exception&) { // a refusal, or a handler's
        }
        // Reached after an exception too, so a throwing handler can't leave the depth raised.
        --depth;
        check();
    }

    // With handlers interfering, the outcome of a step can't be predicted, so there is no model
    // here, just the rule that children and layers match.
    void check() {
        for (WidgetStage& stage : stages)
            ASSERT_TRUE(layersAgree(*stage.screen));
        for (const Slot& slot : slots) {
            const SmartPtr<Widget> widget = slot.known.lock();
            ASSERT_TRUE(!widget || layersAgree(*widget));
        }
    }

    // An int doesn't convert to a Slot, so the braces give sixteen empty slots, which widgetOf
    // fills when they are first used.
    std::vector<Slot> slots{16};
    int depth = 0;
    int meddlings = 0;
};

TEST_F(MeddlingHandlers, LeaveListsAndLayersInAgreement) {
    for (int i = 0; i < 8000 && !HasFailure(); ++i)
        step(below(slots.size()));
    // Makes sure that handlers really did interfere often, as a run without them would pass too
    // easily.
    EXPECT_GT(meddlings, 1000);
}

} // namespace
} // namespace Mirath::UIEngine
