/*
 * Ties a layer to its visual logic and to its parent and children. Registration takes over the
 * render side and makes a material; from then on the first invalidation enlists the layer with the
 * logic. The logic is held weakly, so each use locks it first and copes with its end. Children are
 * owned through smart pointers, whereas the way back to the parent is a raw pointer that has to be
 * cleared in time.
 */
#include "ui/visual_layers/visual_layer.h"

#include "core/runtime/exception.h"
#include "scene_model/nodes/group.h"
#include "ui/animation/animation_list.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/materials/ui_material.h"
#include "ui/widget_layers/widget_layer.h"

namespace Mirath::UIEngine {

VisualLayer::VisualLayer(bool generatesPrograms) : generatesPrograms(generatesPrograms) {
    LayerInvalidator::attach(this, true);
    TransformationHintInvalidator::attach(this, true);
    TransitionInvalidator::attach(this, true);
    GeometryGeneratorInvalidator::attach(this, true);
    CanvasScaleInvalidator::attach(this, true);
    CustomPropertyInvalidator::attach(this, true);
    ChildrenInvalidator::attach(this, true);
    FilterInvalidator::attach(this, true);
    MaterialInvalidator::attach(this, true);
}

VisualLayer::~VisualLayer() {
    if (const SmartPtr<VisualLogic> logic = visualLogic.lock())
        logic->removeAnimatedLayer(this);
    // Children can outlive this layer, and would be left with a dangling parent.
    clearChildren();
}

// Both checks come before any change, so a refused call leaves the layer as it was. Once the
// former logic has died, the layer may register again.
void VisualLayer::registerInVisualLogic(const WeakPtr<VisualLogic>& logic) {
    if (visualLogic.lock())
        throw Exception("Already registered in visual Logic");
    const SmartPtr<VisualLogic> alive = logic.lock();
    if (!alive)
        throw Runtime::NullPointerException("Visual Logic is dead");
    // The side outlives the logic it came from, and so tells of an earlier registration.
    if (renderSide != EngineModel::RenderSide::Id::None)
        startAnew();
    // Must precede createMaterial, which locks this very pointer and throws if it is empty.
    visualLogic = logic;
    renderSide = alive->getRenderSide();
    createMaterial();
    needsEnlisting = true;
}

void VisualLayer::startAnew() {
    // Replaces only the SurfaceParts base; the layer's own members, such as opacity and children,
    // keep their values.
    static_cast<SurfaceParts&>(*this) = {};
    if (shapeSource)
        shapeSource->forgetDrawables();
    customProperties.dropWaiting();
    markAllDefaultProperties();
    filterPassesChanged = materialsChanged = true;
    setInvalidationMask(~uint64_t(0), false);
}

SmartPtr<VisualLogic> VisualLayer::requireVisualLogic() const {
    SmartPtr<VisualLogic> logic = visualLogic.lock();
    if (!logic)
        throw Runtime::NullPointerException("Visual Logic is dead");
    return logic;
}

LayersSurface* VisualLayer::getLayersSurface() const {
    const SmartPtr<VisualLogic> logic = visualLogic.lock();
    return logic ? logic->getSurface() : nullptr;
}

void VisualLayer::createMaterial() {
    material = requireVisualLogic()->createMaterial(UIProgramPropertyStorage::Texture);
}

void VisualLayer::onFirstInvalidation() {
    if (!needsEnlisting)
        return;
    if (const SmartPtr<VisualLogic> logic = visualLogic.lock()) {
        logic->enlistLayer(this);
        // Cleared only after enlisting, so a dead logic or an exception leaves it to be tried
        // again.
        needsEnlisting = false;
    }
}

void VisualLayer::setAddedToSurface(bool added) {
    if (added == addedToSurface)
        return;
    addedToSurface = added;
    GeometryGeneratorInvalidator::invalidate();
}

void VisualLayer::setChildren(const std::vector<SmartPtr<WidgetLayer>>& widgetLayers) {
    clearChildren();
    for (const SmartPtr<WidgetLayer>& widgetLayer : widgetLayers) {
        children.push_back(widgetLayer->getVisualLayer());
        // A child taken from another layer stays in that one's list too, until that list is
        // cleared.
        children.back()->setParent(this);
    }
    for (const SmartPtr<VisualLayer>& child : children)
        child->ChildrenInvalidator::invalidate();
    ChildrenInvalidator::invalidate();
}

void VisualLayer::clearChildren() {
    for (const SmartPtr<VisualLayer>& child : children) {
        if (child->parent == this) // unless its new parent came first
            child->setParent(nullptr);
    }
    children.clear();
}

void VisualLayer::invalidateParentChildren() {
    if (parent != nullptr)
        parent->ChildrenInvalidator::invalidate();
}

} // namespace Mirath::UIEngine
