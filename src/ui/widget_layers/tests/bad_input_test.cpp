/*
 * Makes wrong calls on widget layers and checks that each is either refused, with an exact text
 * and exception type, or quietly ignored. Two windows, a few loose layers and some unfitting
 * animations are set up first, then drawn, and their state is written down as text. The calls from
 * two tables run one after another on these same layers, and the state is compared after each
 * entry. The test stops at the first difference, since later entries rely on the same starting
 * point.
 */
#include "ui/widget_layers/tests/layer_kit.h"

#include "core/runtime/exception.h"
#include "testing/engine/refusal.h"
#include "ui/widget_layers/transition_command.h"

#include <sstream>

namespace Mirath::UIEngine {
namespace {

using namespace Animations;

// All that a refused call must leave as it is.
void describe(const WidgetLayer& layer, std::ostream& out) {
    // The three counts stand side by side: no animation, one material and one filter give "lists
    // 011". The mask is included so that a refused call may not even mark a layer as changed.
    out << layer.getId() << " in " << layer.getParent() << " on " << layer.getSurface() << " mask "
        << layer.getInvalidationMask() << " lists " << layer.getAnimationsCount() << layer.getMaterialsCount()
        << layer.getFilterCount();
    // Properties are compared by address, so an object that was swapped for an equal one is
    // noticed too.
    for (std::size_t i = 0; i < layer.getPropertyCount(); ++i)
        out << ' ' << layer.getProperty(i).get();
    out << " (";
    // Children are written in their order, so moving one changes the text just as adding or
    // removing one does.
    for (std::size_t i = 0; i < layer.getLayersCount(); ++i)
        describe(*layer.getLayer(i), out);
    out << ")\n";
}

// A command without a task, enough to get past the check for an empty pointer.
struct Command : TransitionCommand {
    Command() : TransitionCommand(nullptr) {}
    Runtime::Runnable* createTask() override { return nullptr; }
};

// The text is compared as a whole, so a row has to follow every letter of the message. The flag
// tells which of two exception types is expected: NullPointerException if set, otherwise
// UIEngine::Exception.
struct Refusal {
    std::function<void()> call;
    std::string text;
    bool nullPointer = false;
};

// Puts off the call until the table is run. Locals are captured by reference, and a make inside
// the brackets creates a new object at each run.
#define CALL(...) [&] { static_cast<void>(__VA_ARGS__); }

TEST(LayerBadInput, IsRefusedWithItsTextAndChangesNothing) {
    LayerWindow stage;
    LayerWindow elsewhere;
    const Layer none;
    const Layer layer = stage.add({}, {8, 8});
    // The only child of the layer, on which the positions in the table rest: loose can't go in at
    // 2, and the child itself, once taken out, leaves only position 0.
    const Layer child = stage.add({}, {8, 8}, layer.get());
    const Layer edgeOn = stage.add({32, 32}, {8, 8});
    // A quarter turn about the y axis, which stands the layer edge-on to the viewer. A ray
    // straight into the window then runs within the layer's own plane and has no single point
    // where it meets it.
    edgeOn->setLocalTransform({{0, 0, 1, 0, 0, 1, 0, 0, -1, 0, 0, 0, 0, 0, 0, 1}});
    const Layer foreign = elsewhere.add({}, {8, 8});
    // Never added anywhere, so it has neither a parent nor glue logic.
    const Layer loose = make<WidgetLayer>();
    // It has no glue logic itself, but its second child comes from the other window. The refusal
    // must leave the harmless first child as it was, too.
    const Layer smuggler = make<WidgetLayer>();
    smuggler->addLayer(make<WidgetLayer>());
    smuggler->addLayer(elsewhere.add({}, {8, 8}));

    // Its surface has ended, but somebody still holds the glue logic.
    const Layer orphan = make<WidgetLayer>();
    // With its glue logic kept alive, the orphan gets past the check at which loose stops. For
    // getScreenBounds, loose complains about the missing glue logic and the orphan about the
    // missing surface.
    const SmartPtr<GlueLogic> orphanLogic = [&] {
        LayerWindow ended;
        ended.root().addLayer(orphan);
        return ended.surface->getGlueLogic();
    }();

    const auto material = make<Material>();
    const auto pass = make<FilterPass>(false);
    const auto filter = make<Filter>();
    // One material and one filter make index 1 the first that is out of range. The ids of the
    // material and the pass serve as animation targets below.
    filter->addFilterPass(pass);
    layer->addMaterial(material);
    layer->addFilter(filter);

    // The same unknown name is refused with a different text for the layer, a filter pass, a
    // material and an id that belongs to nothing.
    const auto missing = makeAnimation("missing", 1, ms(1));
    const auto ofVectors = make<CustomPropertyAnimation<PropertyAnimationT<Vector2f>>>("QEOpacity");
    // The unfitting animation lies two groups deep, so the check has to go all the way down and
    // give the same text as for the bare animation.
    const auto nested = make<AnimationGroup>();
    nested->addAnimation(ofVectors);
    const auto group = make<AnimationGroup>();
    group->addAnimation(nested);
    const std::string wrongType =
        "Can't add animation on QEOpacity, expected: FloatAnimation passed: Vec2fAnimation";
    const std::string empty = " error: layer's smart pointer is empty, dereference imposible!";
    // Filled by calls that succeed; here they are only needed to make the calls compile.
    Vector3f local;
    PickHits hits;

    const Refusal refusals[] = {
        {CALL(layer->getProperty(20)), "Property index is out of range"},
        {CALL(layer->getPropertyName(20)), "Property index is out of range"},
        {CALL(layer->removeProperty(20)), "Property index is out of range"},
        {CALL(layer->setProperty("QEPosition", makeProperty(Vector2f()))),
         "Replacing default QEPosition property from type Vector3fProperty to Vector2fProperty is forbidden"},

        {CALL(layer->addLayer(none)), "Impossible to insert null into layer", true},
        {CALL(layer->addLayer(loose, 2)), "Layer position is out of range"},
        {CALL(layer->addLayer(child, 1)), "Layer position is out of range"},
        {CALL(layer->addLayer(layer)), "Impossible to insert layer itself to itself"},
        {CALL(child->addLayer(layer)), "Impossible to insert layer itself to itself"},
        {CALL(layer->addLayer(foreign)), "GlueLogic already set for glueNode"},
        {CALL(layer->addLayer(smuggler)), "GlueLogic already set for glueNode"},
        {CALL(layer->setGlueLogic(foreign->getGlueLogic())), "GlueLogic already set for glueNode"},
        {CALL(loose->setGlueLogic({})), "Can`t set NULL glueLogic"},
        {CALL(layer->bringLayerToFront(none)), "Layer is not child"},
        {CALL(layer->sendLayerToBack(loose)), "Layer is not child"},
        {CALL(layer->removeLayer(none)), "WidgetLayer::removeLayer" + empty, true},
        {CALL(layer->removeLayer(loose)), "Layer is not in the list"},
        {CALL(layer->removeLayers(0, 1)), "Position is out of range"},
        {CALL(layer->removeLayers(1, 0)), "Position is out of range"},
        {CALL(layer->swapLayers(child, none)), "WidgetLayer::swapLayers" + empty, true},
        {CALL(layer->swapLayers(loose, loose)), "First Layer layer is not in the list"},
        {CALL(layer->swapLayers(child, loose)), "Second Layer layer is not in the list"},
        {CALL(layer->getLayerPosition(none)), "WidgetLayer::getLayerPosition" + empty, true},
        {CALL(layer->getLayerPosition(loose)), "Layer is not in a list"},
        {CALL(layer->getLayer(1)), "Position is bigger than Layers list size"},

        {CALL(layer->getMaterial(1)), "Can not get material, index is out of range"},
        {CALL(layer->getFilter(1)), "Can not get filter, index is out of range"},

        {CALL(layer->getRelativeTransform(child.get())),
         "WidgetLayer getRelativeTransform error, - requested parent was not found"},
        {CALL(layer->getRelativeTransform2D(child.get())),
         "WidgetLayer getRelativeTransform2D error, - requested parent was not found"},
        {CALL(layer->getRelativeBounds(child.get())), "getRelativeBounds(): not a parent"},
        {CALL(loose->getParentBounds()), "Layer doesn't belong to any parental layer.", true},
        {CALL(loose->getScreenBounds()), "Can not get screen bounds, there is no glue logic in this layer.",
         true},
        {CALL(orphan->getScreenBounds()), "Can not get screen bounds, layer not on any surface.", true},
        {CALL(loose->getLocationInWindow({}, local, false)), "WidgetLayer isn't attached to any surface",
         true},
        {CALL(orphan->getLocationInWindow({}, local, false)), "WidgetLayer isn't attached to any surface",
         true},
        {CALL(edgeOn->getLocationInWindow({32, 9}, local, false)),
         "Hit test impossible! Ray in the z = 0 plain"},
        {CALL(edgeOn->isRawPointOnLayer({32, 9}, false)), "Hit test impossible! Ray in the z = 0 plain"},
        {CALL(loose->traceRay({}, hits)), "There is no glue logic in this layer.", true},
        {CALL(orphan->asyncTraceRay({}, nullptr)), "WidgetLayer is not attached to surface.", true},
        {CALL(loose->makeScreenShot(ScreenShotOptions())),
         "Can not capture layer, there is no glue logic in this layer.", true},
        {CALL(orphan->makeScreenShot(ScreenShotOptions())),
         "Can not capture layer, it is not attached to surface.", true},

        {CALL(layer->addAnimation(makeAnimation("QEOpacity", 0, ms(-1)))),
         "Negative animation duration is not allowed"},
        {CALL(layer->addAnimation(15, missing, 0)), "Invalid property type value"},
        {CALL(layer->addAnimation(ofVectors)), wrongType},
        {CALL(layer->addAnimation(group)), wrongType},
        {CALL(layer->addAnimation(missing)), "Property related to animation 'missing' does not exist"},
        {CALL(layer->addAnimation(missing, pass->getId())),
         "Property 'missing' related to animation on filter pass does not exist"},
        {CALL(layer->addAnimation(missing, material->getId())),
         "Property 'missing' related to animation on materials does not exist"},
        {CALL(layer->addAnimation(missing, 7777777)),
         "Material or filter pass with id '7777777' does not exist"},
        {CALL(loose->executeTransitionCommand(make<Command>(), false)),
         "Widget has no VisualNode, so transition command cant be executed", true},
    };
    // These must return without an exception. Some have a strict counterpart above: getMaterial(1)
    // throws, removeMaterial(1) does nothing. The last two also check the id that comes back.
    const std::function<void()> ignored[] = {
        CALL(layer->setProperty("new", {})),
        CALL(layer->removeProperty("missing")),
        CALL(layer->addMaterial({})),
        CALL(layer->removeMaterial(make<Material>())),
        CALL(layer->removeMaterial(1)),
        CALL(layer->addFilter({})),
        CALL(layer->removeFilter(make<Filter>())),
        CALL(layer->removeFilter(1)),
        CALL(layer->addLayer(child, 0)),
        CALL(child->removeAllLayers()),
        CALL(layer->executeTransitionCommand({}, false)),
        CALL(layer->executeTransitionCommand(make<Command>(), false)),
        [&] { EXPECT_EQ(layer->addAnimation({}), AnimationBase::getInvalidId()); },
        [&] { EXPECT_EQ(layer->addAnimation(make<AnimationGroup>()), AnimationBase::getInvalidId()); },
    };

    // Drawing comes before the first state is taken, because the invalidation mask is part of it.
    // It also gives the layer the visual node that loose lacks when a transition command is
    // executed.
    stage.waitUntilDrawn();
    elsewhere.waitUntilDrawn();
    const auto getState = [&] {
        std::ostringstream out;
        // The loose layer and the smuggler hang below neither root, so they are listed on their
        // own.
        for (const WidgetLayer* top : {&stage.root(), &elsewhere.root(), loose.get(), smuggler.get()})
            describe(*top, out);
        return out.str();
    };
    // Writing the state asks for every property, which creates the built-in objects. From here on
    // their addresses can be compared.
    const std::string before = getState();
    for (const Refusal& refusal : refusals) {
        SCOPED_TRACE(refusal.text);
        // Each call runs twice, here for its text and below for its type, so it also has to be
        // refused the same way again.
        EXPECT_EQ(System::refusalOf(refusal.call), refusal.text);
        if (refusal.nullPointer)
            EXPECT_THROW(refusal.call(), Runtime::NullPointerException);
        else
            EXPECT_THROW(refusal.call(), UIEngine::Exception);
        ASSERT_EQ(getState(), before);
    }
    for (const auto& call : ignored) {
        call();
        // These entries have no text, so the index in the table names the failing one. That needs
        // the loop variable to be a reference, as a copy would have an unrelated address.
        ASSERT_EQ(getState(), before) << &call - ignored;
    }
}

} // namespace
} // namespace Mirath::UIEngine
