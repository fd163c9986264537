#include "ui/visual_layers/visual_layer.h"

#include "scene_model/nodes/drawable.h"
#include "scene_model/properties/render_state_properties.h"
#include "ui/base/layer_property_names.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/materials/ui_material.h"

namespace Mirath::UIEngine {

using EngineModel::StencilFunction;
using EngineModel::StencilOperation;
using EngineModel::StencilProperty;

namespace {

constexpr uint32_t allBits = ~uint32_t(0);

// The two leave an unchanged test alone: each write would have the renderer draw its users again.
void testFor(StencilProperty& stencil, uint32_t level) {
    if (stencil.getFunction() != StencilFunction::Equal || stencil.getReference() != level)
        stencil.setFunction(StencilFunction::Equal, level, allBits);
}

void enable(StencilProperty& stencil, bool enabled) {
    if (stencil.isStencilPropertyEnabled() != enabled)
        stencil.setStencilPropertyEnabled(enabled);
}

SmartPtr<StencilProperty> makeStencil(uint32_t level, uint32_t operation) {
    SmartPtr<StencilProperty> stencil(new StencilProperty);
    stencil->setStencilPropertyEnabled(true);
    stencil->setGlobalMask(allBits);
    stencil->setFunction(StencilFunction::Equal, level, allBits);
    stencil->setStencilOperation(StencilOperation::Keep, StencilOperation::Keep, operation);
    return stencil;
}

} // namespace

bool VisualLayer::usesSimpleClipping() const {
    const SmartPtr<VisualLogic> logic = visualLogic.lock();
    return logic && logic->isSimpleClipping();
}

SmartPtr<VisualLayer::Drawable>& VisualLayer::getClipMaskDrawable() {
    if (!clipMaskDrawable) {
        clipMaskDrawable = createClipDrawable(clipMaskStencil, stencilLevel - 1, StencilOperation::Increment);
        clipMaskDrawable->setSimpleClipStart(usesSimpleClipping());
    }
    return clipMaskDrawable;
}

SmartPtr<VisualLayer::Drawable>& VisualLayer::getClipUnmaskDrawable() {
    if (!clipUnmaskDrawable) {
        clipUnmaskDrawable = createClipDrawable(clipUnmaskStencil, stencilLevel, StencilOperation::Decrement);
        clipUnmaskDrawable->setSimpleClipEnd(usesSimpleClipping());
    }
    return clipUnmaskDrawable;
}

SmartPtr<VisualLayer::Drawable> VisualLayer::createClipDrawable(Stencil& stencil, uint32_t reference,
                                                                uint32_t operation) {
    const SmartPtr<VisualLogic> logic = requireVisualLogic();
    const SmartPtr<UIMaterial> invisible = logic->createMaterial(UIProgramPropertyStorage::Gray);
    if (!logic->isSimpleClipping()) {
        stencil = makeStencil(reference, operation);
        invisible->setProperty(PROPERTY_NAME_STENCIL_TEST, stencil);
    }
    invisible->setProperty(PROPERTY_NAME_COLOR_MASK, VisualLogic::createColorMaskProperty());

    SmartPtr<Drawable> clip(new Drawable);
    clip->setGeometry(clipGeometry);
    clip->setLocalTransformation(VisualLayer::getContentTransformation());
    clip->addMaterial(invisible);
    return clip;
}

void VisualLayer::updateStencilLevels() {
    if (usesSimpleClipping())
        return;
    const uint32_t reference = parent != nullptr ? parent->stencilLevel : 0;
    // A filtered layer is drawn into a target of its own, with a stencil of its own.
    const bool beginsAnew = parent == nullptr || !filterPasses.empty();
    const uint32_t level = beginsAnew ? 0 : reference + (clipChildren ? 1 : 0);
    const bool changed = level != stencilLevel || reference != parentStencilLevel;
    stencilLevel = level;
    parentStencilLevel = reference;

    updateTransitionStencil();
    updateOutputStencil();
    if (clipMaskStencil)
        testFor(*clipMaskStencil, level - 1);
    if (contentStencil) {
        testFor(*contentStencil, level);
        enable(*contentStencil, level != 0 && reference != 0);
    }
    if (clipUnmaskStencil)
        testFor(*clipUnmaskStencil, level);
    if (!changed)
        return;
    for (const SmartPtr<VisualLayer>& child : children)
        child->updateStencilLevels();
}

void VisualLayer::updateOutputStencil() {
    if (!outputMaterial)
        return;
    if (parentStencilLevel != 0) {
        applyOutputStencil(outputMaterial);
    } else if (outputStencil) {
        removeStencilTest(outputMaterial);
        outputStencil.reset();
    }
}

void VisualLayer::updateTransitionStencil() {
    if (!transitionStencil || !hasTransitionAnimator())
        return;
    enable(*transitionStencil, stencilLevel > 0);
    testFor(*transitionStencil, parentStencilLevel);
}

void VisualLayer::applyContentStencil(const SmartPtr<Material>& content) {
    if (usesSimpleClipping())
        return;
    if (!contentStencil) {
        contentStencil = makeStencil(stencilLevel, StencilOperation::Keep);
        enable(*contentStencil, parentStencilLevel != 0 && stencilLevel != 0);
    }
    content->setProperty(PROPERTY_NAME_STENCIL_TEST, contentStencil);
}

void VisualLayer::applyOutputStencil(const SmartPtr<Material>& output) {
    const uint32_t reference = parent != nullptr ? parent->stencilLevel : 0;
    if (outputStencil)
        testFor(*outputStencil, reference);
    else
        outputStencil = makeStencil(reference, StencilOperation::Keep);
    output->setProperty(PROPERTY_NAME_STENCIL_TEST, outputStencil);
}

void VisualLayer::removeStencilTest(const SmartPtr<Material>& tested) {
    tested->removeProperty(PROPERTY_NAME_STENCIL_TEST);
}

// The level around the layer: its own is reached by its mask.
uint32_t VisualLayer::getStencilReference(bool own) const {
    return own && !filterPasses.empty() ? 0 : parentStencilLevel;
}

} // namespace Mirath::UIEngine
