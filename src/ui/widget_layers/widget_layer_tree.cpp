// Dropping a layer's animations tells their listeners, which may change the tree. So the lists are in order
// before that happens, and walks go over copies of them.

#include "core/system/first_failure.h"
#include "ui/widget_layers/widget_layer.h"

#include "core/runtime/exception.h"
#include "core/system/scope_exit.h"
#include "ui/base/tree_levels.h"
#include "ui/frame/draw_controller_lock.h"
#include "ui/frame/glue_logic.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

using Runtime::NullPointerException;
using Layers = std::vector<SmartPtr<WidgetLayer>>;

namespace {

void requireLayer(const SmartPtr<WidgetLayer>& layer, const char* operation) {
    if (!layer)
        throw NullPointerException(std::string("WidgetLayer::") + operation +
                                   " error: layer's smart pointer is empty, dereference imposible!");
}

// A listener that throws does not keep the animations of the other layers running.
void removeAnimationsOf(const Layers& subtrees) {
    System::FirstFailure failure;
    for (const SmartPtr<WidgetLayer>& layer : subtrees)
        failure.run([&] { layer->removeAllAnimationsRecursive(); });
    failure.rethrow();
}

} // namespace

// Compares pointers, not contents, and returns `children.size()` if the layer is not found.
std::size_t WidgetLayer::indexOf(const SmartPtr<WidgetLayer>& layer) const {
    return std::size_t(std::ranges::find(children, layer) - children.begin());
}

// Changes nothing itself, so `addLayer` can refuse a layer before it has touched either tree.
void WidgetLayer::checkInsertion(const SmartPtr<WidgetLayer>& layer, std::size_t position) const {
    if (!layer)
        throw NullPointerException("Impossible to insert null into layer");
    // A child is taken out before it is put back: one of 3 children can go to 0, 1 or 2, a new
    // layer to 3 as well.
    if (position > children.size() || (position == children.size() && hasLayer(layer)))
        throw Exception("Layer position is out of range");
    // Counts this layer and all above it: 1 for a root, 3 for a root's grandchild. The same climb
    // finds a layer that would end up below itself.
    std::size_t levels = 0;
    for (const WidgetLayer* above = this; above != nullptr; above = above->parent, ++levels) {
        if (above == layer.get())
            throw Exception("Impossible to insert layer itself to itself");
    }
    // A move under the same parent leaves the depth as it was, so only a newcomer is measured.
    if (layer->parent != this)
        checkTreeLevels(
            *layer, levels, [](const WidgetLayer& each) -> auto& { return each.children; });
    if (const SmartPtr<GlueLogic> logic = glueLogic.lock())
        layer->requireGlueLogic(logic.get());
}

// Throws if this layer or one below it belongs to another GlueLogic. A layer without one passes,
// but its children are still asked, because they may have their own.
void WidgetLayer::requireGlueLogic(const GlueLogic* logic) const {
    const SmartPtr<GlueLogic> own = glueLogic.lock();
    if (own.get() == logic)
        return; // and so do all below it
    if (own)
        throw Exception("GlueLogic already set for glueNode");
    for (const SmartPtr<WidgetLayer>& child : children)
        child->requireGlueLogic(logic);
}

// Needs a layer that has a parent. Another parent removes it in the usual way, which also stops
// its animations; a child of this layer keeps them.
void WidgetLayer::takeFromParent(const SmartPtr<WidgetLayer>& layer) {
    if (!hasLayer(layer))
        layer->parent->removeLayer(layer);
    // It only changes its position, or a listener has just given it another parent and is not asked again.
    if (layer->parent != nullptr)
        layer->parent->removeKeepingAnimations(layer);
}

void WidgetLayer::removeKeepingAnimations(const SmartPtr<WidgetLayer>& layer) {
    // Set up before the flag changes, so the flag comes back even if `removeLayer` throws.
    const System::ScopeExit restore([this] { stopAnimationsOnRemove = true; });
    stopAnimationsOnRemove = false;
    removeLayer(layer);
}

// `position` is where the layer ends up. With children A, B and C, moving A to 2 first leaves B, C
// and then gives B, C, A.
void WidgetLayer::addLayer(SmartPtr<WidgetLayer> layer, std::size_t position) {
    checkInsertion(layer, position);
    if (hasLayer(layer) && indexOf(layer) == position)
        return;
    const SmartPtr<WidgetLayer> self = getWeakThis().lock(); // a listener may let it go
    if (layer->parent != nullptr) {
        takeFromParent(layer);
        // Listeners may have removed children meanwhile, or put this layer below the new one, so
        // the position is capped and the checks run again.
        position = std::min(position, children.size());
        checkInsertion(layer, position);
    }

    // `setGlueLogic` registers the layer through this pointer, so it has to be set first.
    layer->setWeakThis(layer);
    if (glueLogic.lock())
        layer->setGlueLogic(glueLogic);
    // Comes after `setGlueLogic`, so a layer that fails to attach does not get into the list.
    children.insert(children.begin() + std::ptrdiff_t(position), layer);
    ChildrenInvalidator::invalidate();
    layer->GeometryGeneratorInvalidator::invalidate();
    layer->setParent(this);
    layer->reapplyInheritOpacity();
    // The steps above may have led to its removal, and then it is not told of a parent it has
    // lost.
    if (hasLayer(layer))
        layer->onAttachedToParent();
}

// For a layer that is already a child, the last position is one less, since it leaves its old
// place first: 2 among 3 children.
void WidgetLayer::addLayer(const SmartPtr<WidgetLayer>& layer) {
    addLayer(layer, children.size() - (hasLayer(layer) ? 1 : 0));
}

void WidgetLayer::moveLayer(const SmartPtr<WidgetLayer>& layer, std::size_t position) {
    if (!hasLayer(layer))
        throw Exception("Layer is not child");
    ChildrenInvalidator::invalidate();
    addLayer(layer, position);
}

// The layer and those below it take over the surface state of the new parent; without a parent
// they count as off the surface.
void WidgetLayer::setParent(WidgetLayer* newParent) {
    if (std::exchange(parent, newParent) != newParent)
        setAddedToSurface(parent != nullptr && parent->addedToSurface);
}

void WidgetLayer::removeLayer(const SmartPtr<WidgetLayer>& layer) {
    requireLayer(layer, "removeLayer");
    const std::size_t index = indexOf(layer);
    if (index == children.size())
        throw Exception("Layer is not in the list");
    removeLayers(index, index);
}

// Both ends are included: `removeLayers(1, 2)` on A, B, C, D leaves A, D.
void WidgetLayer::removeLayers(std::size_t first, std::size_t last) {
    if (last >= children.size() || first > last)
        throw Exception("Position is out of range");
    const auto begin = children.begin() + std::ptrdiff_t(first);
    const auto end = children.begin() + std::ptrdiff_t(last) + 1;
    // The copy keeps the layers alive after `erase`, for the calls that follow.
    const Layers removed(begin, end);
    children.erase(begin, end);
    for (const SmartPtr<WidgetLayer>& child : removed) {
        child->setParent(nullptr);
        child->onDetachedFromParent();
    }
    ChildrenInvalidator::invalidate();
    // Off during `removeKeepingAnimations`, whose layer only changes its place.
    if (stopAnimationsOnRemove)
        removeAnimationsOf(removed);
}

void WidgetLayer::removeAllLayers() {
    // An empty list has no last position: `size() - 1` would wrap round to a huge number, and
    // `removeLayers` would throw.
    if (!children.empty())
        removeLayers(0, children.size() - 1);
}

// Only the order changes. Both layers keep their parent, surface state and animations, and nobody
// is told of a removal.
void WidgetLayer::swapLayers(const SmartPtr<WidgetLayer>& first, const SmartPtr<WidgetLayer>& second) {
    requireLayer(first, "swapLayers");
    requireLayer(second, "swapLayers");
    if (!hasLayer(first))
        throw Exception("First Layer layer is not in the list");
    if (!hasLayer(second))
        throw Exception("Second Layer layer is not in the list");
    children[indexOf(first)].swap(children[indexOf(second)]);
    ChildrenInvalidator::invalidate();
}

std::size_t WidgetLayer::getLayerPosition(const SmartPtr<WidgetLayer>& layer) const {
    requireLayer(layer, "getLayerPosition");
    if (!hasLayer(layer))
        throw Exception("Layer is not in a list");
    return indexOf(layer);
}

SmartPtr<WidgetLayer> WidgetLayer::getLayer(std::size_t position) const {
    if (position >= children.size())
        throw Exception("Position is bigger than Layers list size");
    return children[position];
}

// Looks at direct children only. The first match wins when names repeat, and null means that there
// is none.
SmartPtr<WidgetLayer> WidgetLayer::findLayerByName(const std::string& wanted) const {
    const auto found = std::ranges::find(children, wanted, &WidgetLayer::name);
    return found != children.end() ? *found : nullptr;
}

void WidgetLayer::setWeakThis(const WeakPtr<WidgetLayer>& self) {
    // Keeps this write from overlapping with the copy made in `getWeakThis`.
    const Runtime::LockGuard lock(mutex);
    weakThis = self;
}

WeakPtr<WidgetLayer> WidgetLayer::getWeakThis() const {
    const Runtime::LockGuard lock(mutex);
    return weakThis;
}

// Attaches this layer and then all below it. `weakThis` has to be set by then.
void WidgetLayer::setGlueLogic(const WeakPtr<GlueLogic>& newLogic) {
    const SmartPtr<GlueLogic> logic = newLogic.lock();
    if (!logic)
        throw Exception("Can`t set NULL glueLogic");
    // Attaching again to the same GlueLogic does nothing; another one throws.
    if (glueLogic.lock())
        return requireGlueLogic(logic.get());
    logic->addGlueWidget(weakThis.lock());
    glueLogic = newLogic;
    {
        // The visual layer is set up under the lock of the surface, which is released before the
        // children take it in their turn.
        const DrawControllerLock lock(logic->getSurface());
        visualLayer = getVisualLayer();
        if (visualLayer->getAnimationStateListener() == nullptr) // else a widget listens
            visualLayer->setAnimationStateListener(&partnerRelay);
        attachPartner(*logic);
    }
    attachChildrenToGlueLogic();
}

void WidgetLayer::attachChildrenToGlueLogic() {
    for (const SmartPtr<WidgetLayer>& child : children)
        child->setGlueLogic(glueLogic);
}

void WidgetLayer::detachFromGlueLogic() {
    if (const SmartPtr<GlueLogic> logic = glueLogic.lock())
        logic->kill(weakThis.lock());
}

// Null both without a GlueLogic and with one that has no surface; `requireSurface` tells the two
// cases apart by its message.
LayersSurface* WidgetLayer::getSurface() const {
    const SmartPtr<GlueLogic> logic = glueLogic.lock();
    return logic ? logic->getSurface() : nullptr;
}

LayersSurface& WidgetLayer::requireSurface(const char* withoutGlueLogic, const char* withoutSurface) const {
    const SmartPtr<GlueLogic> logic = glueLogic.lock();
    if (!logic || logic->getSurface() == nullptr)
        throw NullPointerException(logic ? withoutSurface : withoutGlueLogic);
    return *logic->getSurface();
}

LayersSurface* WidgetLayer::getSurfaceChecked() const {
    constexpr auto text = "WidgetLayer isn't attached to any surface";
    return &requireSurface(text, text);
}

// A layer that already has this state ends the walk, and the layers below it are not visited.
void WidgetLayer::setAddedToSurface(bool added) {
    if (std::exchange(addedToSurface, added) == added)
        return;
    // The partner builds no geometry until it hears of this, and may have no other reason to be synchronised.
    if (added && !partnerAddedToSurface)
        invalidate();
    // Passes on the field instead of `added`, so that a nested call which has changed it meanwhile
    // is not undone. Children that have left since the copy was made are skipped.
    for (const SmartPtr<WidgetLayer>& child : Layers(children)) {
        if (hasLayer(child))
            child->setAddedToSurface(addedToSurface);
    }
}

// Calls itself down the tree through `redrawIfDetached`. A child with a live GlueLogic is passed
// over together with all below it.
void WidgetLayer::redrawImmediately() {
    for (const SmartPtr<WidgetLayer>& child : Layers(children))
        child->redrawIfDetached();
}

void WidgetLayer::redrawIfDetached() {
    if (!glueLogic.lock())
        redrawImmediately();
}

void WidgetLayer::removeAllAnimationsRecursive() {
    // Copied before listeners can run, so the layers that were children at the start all get their
    // turn.
    const Layers subtrees = children;
    settleImplicitAnimations();
    System::FirstFailure failure;
    // If the layer's own animations fail to go, those of its children are still removed, and the
    // failure is thrown afterwards.
    failure.run([this] { removeAllAnimations(); });
    failure.run([&] { removeAnimationsOf(subtrees); });
    failure.rethrow();
}

} // namespace Mirath::UIEngine
