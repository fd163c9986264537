/*
 * Carries a layer's state over to its visual partner. The first invalidation reports the layer to
 * the glue logic; at the synchronisation syncWithVisualModel goes through the parts in a fixed
 * order, most of them handed over only if their own mark is set, and the marks are cleared
 * together at the end. A partner that outlived its surface is first brought up to date by
 * attachPartner and then exchanges its twins.
 */
#include "ui/widget_layers/widget_layer.h"

#include "core/system/scope_exit.h"
#include "ui/base/pass_on.h"
#include "ui/frame/glue_logic.h"

namespace Mirath::UIEngine {

SmartPtr<VisualLayer> WidgetLayer::getVisualLayer() {
    // The partner is made on first need, here or at the first synchronisation, and is the same one
    // from then on.
    if (!visualLayer)
        visualLayer = SmartPtr<VisualLayer>::make(false);
    return visualLayer;
}

SmartPtr<EngineModel::Group>& WidgetLayer::getGroupNode() {
    return getVisualLayer()->getGroupNode();
}

void WidgetLayer::attachPartner(GlueLogic& logic) {
    // Needs an existing partner. One without a render side has no earlier surface to catch up
    // with, so it is simply added.
    if (visualLayer->getRenderSide() == RenderSideId::None)
        return logic.addVisualLayer(visualLayer);
    // It comes from a surface that has ended. First it hears what is new since, so that its materials and
    // passes are copies of the present ones.
    dropAnimationsOfLostPasses();
    syncFilters(*visualLayer);
    syncMaterials(*visualLayer);
    logic.addVisualLayer(visualLayer);
    handOver("a layer's filters", [this] { filters.exchangeTwins(*visualLayer); });
    handOver("a layer's materials", [this] { materials.exchangeTwins(*visualLayer); });
    for (std::size_t i = 0; i < properties.size(); ++i) {
        const SmartPtr<Property>& object = properties.getObject(i); // a plain value has no twin
        if (object && !properties.hasChanged(getPropertyName(i)))   // or the partner has yet to get it
            visualLayer->exchangeTwin(getPropertyName(i), object);
    }
    invalidate(); // the next synchronisation enlists it
}

void WidgetLayer::onFirstInvalidation() {
    // A layer without living glue logic enlists nowhere; its marks stay set for a later
    // synchronisation.
    if (const SmartPtr<GlueLogic> logic = glueLogic.lock())
        logic->invalidateGlueWidget(weakThis.lock());
}

void WidgetLayer::requestUpdate() {
    if (const SmartPtr<GlueLogic> logic = glueLogic.lock())
        logic->onUIModelChanged();
}

void WidgetLayer::prefetchNotes() const {
    // Either list may have no memory in use and gives null then. Prefetching is a hint to the
    // processor and changes no state.
    for (const void* const list : {properties.getBusyMemory(), customPropertyWrapper.getBusyMemory()}) {
        if (list != nullptr)
            GraphicsEngine::prefetch(list, GraphicsEngine::cacheLineSize);
    }
}

void WidgetLayer::prefetchForSync() const {
    prefetchNotes();
    // A layer that has no partner yet does not get one here; that is left to the synchronisation
    // itself.
    if (visualLayer)
        visualLayer->prefetchForPush();
}

void WidgetLayer::syncAndResetInvalidation() {
    // Also after a failure, or the layer would never enlist again.
    const System::ScopeExit reset([this] { setInvalidationMask(0, false); });
    // The guard above runs when this returns or throws, so the marks are still set while the steps
    // read them.
    syncWithVisualModel();
}

void WidgetLayer::syncWithVisualModel() {
    VisualLayer& visual = visualLayer ? *visualLayer : *getVisualLayer(); // the layer keeps it either way
    // The order matters. Animations of lost passes are superseded first, so that the next line can
    // hand those over in the same synchronisation. Both come before the new values.
    dropAnimationsOfLostPasses();
    animations.handOverSuperseded(visual);
    syncCustomProperties(visual);
    syncFilters(visual);
    syncMaterials(visual);
    syncFilterFrameBufferSize(visual);
    syncFiltersOptions(visual);
    syncLayer(visual);
    syncTransition(visual);
    syncTransformationHint(visual);
    syncGeometryGenerator(visual);
    syncChildren(visual);
    // After the properties, filters and materials, so that an animation meets its targets on the
    // partner already in their new state.
    syncExplicitAnimations(visual);
    visual.setAddedToSurface(addedToSurface);
    // Notes what the partner was last told, as `addedToSurface` may change again before the next
    // synchronisation.
    partnerAddedToSurface = addedToSurface;
    visual.onFirstInvalidation();
}

void WidgetLayer::syncCustomProperties(VisualLayer& visual) {
    if (!CustomPropertyInvalidator::isInvalid())
        return;
    // Zero means that no plain value has changed. Those that have are handed over together, while
    // property objects go one by one below.
    if (const uint32_t changed = properties.takeChangedValues()) {
        handOver("a layer's values", [&] {
            // Before the values are taken, or an animator still running could write over them.
            visual.endAnimatorsOf(changed);
            visual.takeValues(properties.getValues(), properties.findPlain(changed));
        });
    }
    for (const LayerPropertyList::Change& change : properties.getChanges()) {
        // Where an implicit animation has followed, the property holds its end and this is its start.
        const SmartPtr<Property>& remembered = customPropertyWrapper.find(change.name, 0);
        handOver("a layer's property", [&] {
            if (change.code == ChangeCode::Added)
                visual.addCustomProperty(change.name, change.property, remembered);
            else if (change.code == ChangeCode::Changed)
                visual.setCustomProperty(change.name, change.property, remembered);
            else
                visual.removeCustomProperty(change.name);
        });
    }
    // Not earlier: `remembered` refers into this store and `change` into the list of changes, so
    // both are emptied after the loop.
    customPropertyWrapper.forgetOwn();
    properties.clearChanges();
}

void WidgetLayer::syncFilters(VisualLayer& visual) {
    if (!FilterInvalidator::isInvalid())
        return;
    handOver("a layer's filters", [&] { filters.handOver(visual); });
    // The remembered values of the passes have served their purpose now. Those of slot 0 belong to
    // syncCustomProperties, which clears them itself.
    customPropertyWrapper.eraseAllButOwn();
}

void WidgetLayer::syncMaterials(VisualLayer& visual) {
    if (MaterialInvalidator::isInvalid())
        handOver("a layer's materials", [&] { materials.handOver(visual); });
}

void WidgetLayer::syncFilterFrameBufferSize(VisualLayer& visual) {
    // Filters, their buffer size and their options share one mark, so a change of any of them
    // sends all three. No step clears the mark, since the following ones still have to read it.
    if (FilterInvalidator::isInvalid())
        visual.setFilterFrameBufferSize(filterFrameBufferSize);
}

void WidgetLayer::syncFiltersOptions(VisualLayer& visual) {
    if (FilterInvalidator::isInvalid())
        visual.setFiltersOptions(filtersOptions);
}

void WidgetLayer::syncLayer(VisualLayer& visual) {
    if (LayerInvalidator::isInvalid())
        visual.invalidateLayer();
}

void WidgetLayer::syncTransition(VisualLayer& visual) {
    // The transition is taken out of the layer as it is handed over, so it is passed on once.
    if (TransitionInvalidator::isInvalid())
        handOver("a layer's transition", [&] { visual.setTransition(takeTransition()); });
}

void WidgetLayer::syncTransformationHint(VisualLayer& visual) {
    if (!TransformationHintInvalidator::isInvalid())
        return;
    // For Custom the partner gets the modification itself in place of the hint.
    if (transformationHint == TransformationHint::Custom)
        visual.setTransformationModification(transformationModification);
    else
        visual.setTransformationHint(transformationHint);
}

void WidgetLayer::syncGeometryGenerator(VisualLayer& visual) {
    if (GeometryGeneratorInvalidator::isInvalid())
        visual.setGeometrySource(geometryGenerator);
}

void WidgetLayer::syncChildren(VisualLayer& visual) {
    // The whole list goes over, not the single steps, so a child added and removed between two
    // synchronisations leaves no trace on the partner.
    if (ChildrenInvalidator::isInvalid())
        visual.setChildren(children);
}

void WidgetLayer::syncExplicitAnimations(VisualLayer& visual) {
    // Implicit animations travel here too, since animateChange adds them with the same
    // addAnimation.
    if (ExplicitAnimationInvalidator::isInvalid())
        handOver("a layer's animations", [&] { animations.handOver(visual, failures); });
}

} // namespace Mirath::UIEngine
