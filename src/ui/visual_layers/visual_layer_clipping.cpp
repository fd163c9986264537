#include "ui/visual_layers/visual_layer.h"

#include "scene_model/properties/render_state_properties.h"
#include "ui/base/layer_property_names.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/materials/ui_material.h"

namespace Mirath::UIEngine {

bool VisualLayer::usesSimpleClipping() const {
    const SmartPtr<VisualLogic> logic = visualLogic.lock();
    return logic && logic->isSimpleClipping();
}

ClipPasses& VisualLayer::getClipPasses() {
    if (!clipPasses) {
        auto made = std::make_unique<ClipPasses>(*requireVisualLogic());
        made->setShape(getShape());
        made->setTransformation(VisualLayer::getContentTransformation());
        made->setLevel(stencilLevel);
        clipPasses = std::move(made);
    }
    return *clipPasses;
}

void VisualLayer::updateStencilLevels() {
    if (usesSimpleClipping())
        return;
    const uint32_t reference = parent != nullptr ? parent->stencilLevel : 0;
    // A filtered layer is drawn into a target of its own, with a stencil of its own.
    const bool beginsAnew = parent == nullptr || !getFilterPasses().empty();
    const uint32_t level = beginsAnew ? 0 : reference + (clipChildren ? 1 : 0);
    const bool changed = level != stencilLevel || reference != parentStencilLevel;
    stencilLevel = level;
    parentStencilLevel = reference;

    updateTransitionStencil();
    if (filterChain)
        filterChain->setOutputLevel(reference);
    if (clipPasses)
        clipPasses->setLevel(level);
    if (!changed)
        return;
    applyContentStencil();
    for (const SmartPtr<VisualLayer>& child : children)
        child->updateStencilLevels();
}

void VisualLayer::applyContentStencil() {
    if (drawable)
        applyContentStencil(*material);
}

void VisualLayer::applyContentStencil(Material& content) const {
    const SmartPtr<VisualLogic> logic = visualLogic.lock();
    if (!logic || parentStencilLevel == 0 || stencilLevel == 0)
        content.removeProperty(PROPERTY_NAME_STENCIL_TEST);
    else
        content.setProperty(PROPERTY_NAME_STENCIL_TEST, logic->getSharedStates().getStencil(stencilLevel));
}

// The level around the layer: its own is reached by its mask.
uint32_t VisualLayer::getStencilReference(bool own) const {
    return own && !getFilterPasses().empty() ? 0 : parentStencilLevel;
}

} // namespace Mirath::UIEngine
