/*
 * Counts how deeply a layer is nested in clipping layers and turns that level into stencil tests.
 * The level comes from the parent's and is handed to the clip passes, the filter output, the
 * transition and the content, and then down to the children. Materials take their test from states
 * that the visual logic shares by level. Simple clipping does without these levels.
 */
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
        // The qualified name fixes the call to this class's own scaling by size.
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
    // Under a parent at level 1, a clipping layer gets 2 and another one 1. With filter passes it
    // gets 0, while parentStencilLevel still becomes 1.
    const uint32_t level = beginsAnew ? 0 : reference + (clipChildren ? 1 : 0);
    const bool changed = level != stencilLevel || reference != parentStencilLevel;
    stencilLevel = level;
    parentStencilLevel = reference;

    // These steps come before the early return because a new filter output or transition needs its
    // test even when the levels have stayed the same.
    updateTransitionStencil();
    applyOutputStencil();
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
    // Content is tested only inside a clipping parent. A clipping layer at level 1 under a parent
    // at level 0 draws its own content untested, while its children are tested at 1.
    testStencil(content, parentStencilLevel != 0 ? stencilLevel : 0);
}

// The last filter pass shows where the layer's content would have been.
void VisualLayer::applyOutputStencil() {
    if (filterChain && filterChain->getOutput())
        testStencil(*filterChain->getOutput(), parent != nullptr ? parent->stencilLevel : 0);
}

void VisualLayer::testStencil(Material& drawn, uint32_t level) const {
    const SmartPtr<VisualLogic> logic = visualLogic.lock();
    if (!logic || level == 0) {
        drawn.removeProperty(PROPERTY_NAME_STENCIL_TEST);
        return;
    }
    const SmartPtr<EngineModel::StencilProperty>& stencil = logic->getSharedStates().getStencil(level);
    if (drawn.getProperty(PROPERTY_NAME_STENCIL_TEST) != stencil) // or its users would be recorded anew
        drawn.setProperty(PROPERTY_NAME_STENCIL_TEST, stencil);
}

// The level around the layer: its own is reached by its mask.
uint32_t VisualLayer::getStencilReference(bool own) const {
    return own && !getFilterPasses().empty() ? 0 : parentStencilLevel;
}

} // namespace Mirath::UIEngine
