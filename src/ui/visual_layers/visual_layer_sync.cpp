/*
 * Carries the changes gathered on a layer over to its nodes, material and drawable. synchronize()
 * runs the steps in a fixed order and ends by clearing the invalidation mask. Flags read through
 * std::exchange are reset just before their step, while the invalidators stay set until the end,
 * because two steps can depend on the same one: invalid children lead to both the material step
 * and the rebuilt group node.
 */
#include "ui/visual_layers/visual_layer.h"

#include "scene_model/nodes/drawable.h"
#include "ui/base/layer_property_names.h"
#include "ui/base/pass_on.h"
#include "ui/visual_layers/materials/ui_material.h"

#include <utility>

namespace Mirath::UIEngine {

void VisualLayer::synchronize() {
    ensureRootNode();
    if (CustomPropertyInvalidator::isInvalid())
        applyCustomProperties();
    if (GeometryGeneratorInvalidator::isInvalid() || geometryChanged)
        rebuildGeometry();
    applyPlacement();
    if (std::exchange(opacityChanged, false))
        updateAlphaBlending();
    if (TransformationHintInvalidator::isInvalid())
        applyTransformationHint();
    if (FilterInvalidator::isInvalid())
        applyFilterChanges();
    if (MaterialInvalidator::isInvalid() || ChildrenInvalidator::isInvalid())
        applyMaterialChanges();
    if (ChildrenInvalidator::isInvalid())
        rebuildGroupNode();
    applyAppearance();
    finishSynchronization();
}

void VisualLayer::finishSynchronization() {
    setInvalidationMask(0, false);
    needsEnlisting = true;
}

// Waiting entries are dropped even when there is no material to take them, so they do not pile up
// from one synchronization to the next.
void VisualLayer::applyCustomProperties() {
    if (material) {
        customProperties.forEachWaiting([this](const CustomProperties::Entry& entry) {
            failures.guard("a layer's property", [&] { applyCustomProperty(entry); });
        });
    }
    customProperties.dropWaiting();
}

void VisualLayer::applyCustomProperty(const CustomProperties::Entry& entry) {
    const auto& [name, value, change] = entry;
    if (name == PROPERTY_NAME_MATRIXES && skinningRows)
        return; // which stand in front of the layer's own
    if (change == Change::Removed) {
        material->removeCustomProperty(name);
        return;
    }
    // A value that cannot be copied is shared with the material itself. Setting the same object
    // again would not show that its content is new, hence the touch() for a changed one.
    if (!value->isCopyable()) {
        material->setCustomProperty(name, value);
        if (change == Change::Changed)
            value->touch();
        return;
    }
    // A copyable value reaches the material as its render-side twin. If the material already holds
    // that very twin, passing the value on was enough and nothing is set again.
    const SmartPtr<Property> twin = passOn(value, renderSide);
    if (change == Change::Added || material->getProperty(name) != twin)
        material->setCustomProperty(name, twin);
}

void VisualLayer::applyPlacement() {
    if (std::exchange(sizeChanged, false)) {
        contentNode->setLocalTransformation(getContentTransformation());
        // The qualified call takes VisualLayer's own transformation for the clip, even where a
        // subclass gives its content another one.
        if (clipPasses)
            clipPasses->setTransformation(VisualLayer::getContentTransformation());
    }
    if (std::exchange(transformChanged, false))
        rootNode->setLocalTransformation(getFinalTransform());
}

void VisualLayer::applyAppearance() {
    // The exchange stands first in the condition, so the flag is cleared also for a layer without
    // a material.
    if (std::exchange(textureRectChanged, false) && material) {
        material->setTextureRect(getEffectiveTextureRect());
        onTextureRectChanged();
    }
    if (std::exchange(lightReceivingChanged, false))
        applyLightReceiving();
    if (std::exchange(shadowCastingChanged, false))
        applyShadowCasting();
    if (std::exchange(cameraVisibilityMaskChanged, false))
        applyCameraVisibilityMask();
    // Visibility has no setter on the layer's own nodes here; the parent is told that its children
    // changed.
    if (std::exchange(visibilityChanged, false))
        invalidateParentChildren();
}

void VisualLayer::applyLightReceiving() {
    if (drawable)
        drawable->setLightReceiving(lightReceiving);
}

void VisualLayer::applyShadowCasting() {
    if (drawable)
        drawable->setShadowCasting(shadowCasting);
}

void VisualLayer::applyCameraVisibilityMask() {
    if (drawable)
        drawable->setVisibilityMask(cameraVisibilityMask);
}

// Goes down through the children, since a child is drawn with its effective opacity and not just
// its own.
void VisualLayer::updateAlphaBlending() {
    if (!material)
        return;
    material->setOpacity(getEffectiveOpacity());
    for (const SmartPtr<VisualLayer>& child : children)
        child->updateAlphaBlending();
}

} // namespace Mirath::UIEngine
