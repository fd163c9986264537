/*
 * Implements how a layer begins and ends, and the setters for its transformation hint and geometry
 * generator. These setters store the value and raise the matching invalidator, so that a later
 * synchronisation passes it to the partner. The destructor first cuts the tie to the partner and
 * then those to the objects that may outlive the layer.
 */
#include "ui/widget_layers/widget_layer.h"

#include "ui/frame/draw_controller_lock.h"
#include "ui/frame/glue_logic.h"

#include <atomic>
#include <utility>

namespace Mirath::UIEngine {

namespace {

std::atomic<uint32_t> lastId = 0;

} // namespace

WidgetLayer::WidgetLayer() : id(++lastId) {
    LayerInvalidator::attach(this, true);
    TransformationHintInvalidator::attach(this, true);
    TransitionInvalidator::attach(this, true);
    GeometryGeneratorInvalidator::attach(this, true);
    CustomPropertyInvalidator::attach(this, false);
    ChildrenInvalidator::attach(this, true);
    ExplicitAnimationInvalidator::attach(this, true);
    FilterInvalidator::attach(this, false);
    MaterialInvalidator::attach(this, false);
    CustomPropertyInvalidator::invalidate();
}

WidgetLayer::~WidgetLayer() {
    // Has to come first: the thread that draws may call the layer until this returns, so its
    // members must still be whole.
    leavePartner();
    if (const SmartPtr<GlueLogic> logic = glueLogic.lock())
        failures.guard("ending a layer", [&] { logic->remove(this); });
    // The generator can be shared and live on, and would keep a pointer to a layer that is gone.
    if (geometryGenerator)
        geometryGenerator->removeGeometryChangedListener(this);
    properties.clear();
    // Children that somebody else holds survive and must not point to this layer. The list is
    // emptied before the walk.
    for (const SmartPtr<WidgetLayer>& child : std::exchange(children, {}))
        child->setParent(nullptr);
}

void WidgetLayer::leavePartner() noexcept {
    if (!visualLayer)
        return;
    // Held until the partner is released, so the listener isn't taken away in the middle of a
    // frame.
    const DrawControllerLock lock(getSurface());
    visualLayer->setAnimationStateListener(nullptr);
    if (const SmartPtr<GlueLogic> logic = glueLogic.lock())
        failures.guard("ending a layer's partner", [&] { logic->releaseVisualLayer(visualLayer); });
    visualLayer.reset(); // it ends here, unless somebody else still holds it
}

void WidgetLayer::setTransformationHint(uint32_t hint) {
    // Custom needs a modification to apply; without one it becomes None.
    if (hint == TransformationHint::Custom && !transformationModification)
        hint = TransformationHint::None;
    if (std::exchange(transformationHint, hint) != hint)
        TransformationHintInvalidator::invalidate();
}

void WidgetLayer::setTransformationModification(
    const SmartPtr<EngineModel::TransformationModification>& modification) {
    // Invalidates without comparing, since a different modification can come with the same hint.
    transformationModification = modification;
    transformationHint = modification ? TransformationHint::Custom : TransformationHint::None;
    TransformationHintInvalidator::invalidate();
}

void WidgetLayer::setGeometryGenerator(const SmartPtr<GeometryGenerator>& generator) {
    // Leaving the old generator before joining the new one keeps a single registration even when
    // both are the same.
    if (geometryGenerator)
        geometryGenerator->removeGeometryChangedListener(this);
    geometryGenerator = generator;
    if (geometryGenerator)
        geometryGenerator->addGeometryChangedListener(this);
    GeometryGeneratorInvalidator::invalidate();
}

} // namespace Mirath::UIEngine
