/*
 * Turns the arranger's layout into drawables under the text group, and keeps them up to date. A
 * rebuild discards the glyph drawables and makes new ones, for the shadows first, then for the
 * text, with the highlight as the last child. Between rebuilds the other methods walk the two
 * lists to change visibility, stencil or batching group, while the opacity reaches all glyphs
 * through one shared property. The highlight's drawable and material survive a rebuild and are
 * made when first needed.
 */
#include "ui/visual_layers/kinds/visual_layer_text.h"

#include "core/math/transform.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "scene_model/properties/program_property.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/textures/texture_property.h"
#include "ui/base/layer_property_names.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/materials/ui_material.h"

#include <algorithm>
#include <cmath>

namespace Mirath::UIEngine {

using EngineModel::BatchingGroupProperty;

namespace {

// Takes the unit square onto the rectangle.
Matrix4f rectangleToTransformation(const Math::Rectangle& rect) {
    // Scales first, then moves. For left 10, top 20, width 30 and height 5, the corner (0, 0) goes
    // to (10, 20) and (1, 1) to (40, 25). The absolute values keep a negative extent from
    // mirroring the square.
    return Math::translation({rect.left, rect.top, 0}) *
           Math::scaling({std::abs(rect.width()), std::abs(rect.height()), 1});
}

} // namespace

void VisualLayerText::rebuildTextNodes() {
    // Takes the highlight off as well; it returns only if there is content. The two lists must be
    // emptied along with the group, or later updates would go to drawables that are no longer
    // shown.
    textGroup->removeAllChildren();
    shadowDrawables.clear();
    textDrawables.clear();
    // Starts with the present opacity, so `updateAlphaBlending` has to act only on later changes.
    glyphOpacity.reset(new EngineModel::TypedPropertyHolder<float>(getEffectiveOpacity()));
    const SmartPtr<Property> alphaBlend = requireVisualLogic()->getSharedStates().getBlending(false);

    TextArranger::Geometries geometries;
    TextArranger::Textures textures;
    // Shadows go first because the order of the children is shadows, glyphs, highlight.
    arranger.buildShadowGeometry(geometries, textures);
    createGlyphDrawables(geometries, textures, alphaBlend, shadowDrawables);
    arranger.buildTextGeometry(geometries, textures);
    createGlyphDrawables(geometries, textures, alphaBlend, textDrawables);
    if (arranger.hasContent())
        showSelection();
}

void VisualLayerText::createGlyphDrawables(const TextArranger::Geometries& geometries,
                                           const TextArranger::Textures& textures,
                                           const SmartPtr<Property>& alphaBlend, Drawables& list) {
    const SmartPtr<VisualLogic> logic = requireVisualLogic();
    // Geometry and texture belong together by index. Should one list be longer, its surplus is
    // ignored, as is a geometry whose texture is null.
    for (std::size_t i = 0; i < std::min(geometries.size(), textures.size()); ++i) {
        if (!textures[i])
            continue;
        // The program is chosen for each texture by its data format, so one text can use both
        // kinds.
        const bool luminance = textures[i]->getDataFormat() == EngineModel::DataFormat::Luminance;
        const SmartPtr<Material> ink(new Material);
        ink->setProperty(PROPERTY_NAME_PROGRAM, logic->getGlyphAtlasProgram(luminance));
        ink->setProperty(PROPERTY_NAME_TEXTURE, textures[i]); // the atlas is on this side
        ink->setProperty(PROPERTY_NAME_OPACITY, glyphOpacity);
        ink->setProperty(PROPERTY_NAME_ALPHA_BLEND, alphaBlend);
        // Stencil and visibility mask are given at creation, since the methods that apply them
        // later reach only what exists when they run.
        applyContentStencil(*ink);

        const SmartPtr<Drawable> quads(new Drawable);
        quads->setGeometry(geometries[i]);
        quads->addMaterial(ink);
        quads->setVisibilityMask(cameraVisibilityMask);
        textGroup->addChild(quads);
        list.push_back(quads);
    }
}

const SmartPtr<UIMaterial>& VisualLayerText::getSelectionMaterial() {
    if (!selectionMaterial) {
        selectionMaterial = requireVisualLogic()->createMaterial(UIProgramPropertyStorage::Color);
        // `applyContentStencil` passes over a missing material, so a late one has to catch up
        // here.
        applyContentStencil(*selectionMaterial);
    }
    return selectionMaterial;
}

void VisualLayerText::showSelection() {
    const SmartPtr<UIMaterial>& highlight = getSelectionMaterial();
    // The drawable keeps the material it was made with. This holds because `startAnew` drops both
    // together.
    if (!selectionDrawable) {
        selectionDrawable.reset(new Drawable);
        selectionDrawable->setGeometry(getDefaultGeometry());
        selectionDrawable->addMaterial(highlight);
    }
    // Repeated on each call, as a drawable kept from an earlier rebuild may have old values.
    highlight->setColor(selectionBackgroundColor);
    highlight->setOpacity(getEffectiveOpacity());
    selectionDrawable->setVisibilityMask(cameraVisibilityMask);
    selectionDrawable->setLocalTransformation(rectangleToTransformation(arranger.getContentRect()));
    // Needed for a kept drawable too, because the rebuild removed it from the group.
    textGroup->addChild(selectionDrawable);
}

void VisualLayerText::updateAlphaBlending() {
    const float effective = getEffectiveOpacity();
    // The property does not exist before the first rebuild, which then reads the opacity itself.
    if (glyphOpacity && glyphOpacity->get() != effective)
        glyphOpacity->set(effective);
    if (selectionMaterial)
        selectionMaterial->setOpacity(effective);
    VisualLayer::updateAlphaBlending();
}

void VisualLayerText::applyCameraVisibilityMask() {
    for (const Drawables* const list : {&shadowDrawables, &textDrawables}) {
        for (const SmartPtr<Drawable>& quads : *list)
            quads->setVisibilityMask(cameraVisibilityMask);
    }
    // Checked apart from the lists, as the highlight is in neither of them.
    if (selectionDrawable)
        selectionDrawable->setVisibilityMask(cameraVisibilityMask);
}

void VisualLayerText::applyContentStencil() {
    for (const Drawables* const list : {&shadowDrawables, &textDrawables}) {
        // Each glyph drawable has a material of its own, so every one needs the stencil.
        for (const SmartPtr<Drawable>& quads : *list)
            applyContentStencil(*quads->getMaterial());
    }
    if (selectionMaterial)
        applyContentStencil(*selectionMaterial);
}

// The glyphs take the group after their shadows', so that merging keeps them on top.
void VisualLayerText::applyBatchingGroups() {
    const SmartPtr<Property>& ofShadows = material->getProperty(PROPERTY_NAME_BATCHING_GROUP);
    const auto* const own =
        ofShadows ? EngineModel::propertyCast<BatchingGroupProperty>(*ofShadows) : nullptr;
    // Without a group, or with a property of another type, the drawables are left as they are.
    if (own == nullptr)
        return;
    for (const SmartPtr<Drawable>& quads : shadowDrawables)
        quads->getMaterial()->setProperty(PROPERTY_NAME_BATCHING_GROUP, ofShadows);
    if (textDrawables.empty())
        return;
    // If the layer's group is 4, the shadows share that property and the glyphs get 5. It has to
    // be a new object: changing the id in the shared one would move the shadows too.
    const SmartPtr<BatchingGroupProperty> ofGlyphs(new BatchingGroupProperty(own->getId() + 1));
    // The new property must be switched on or off like the layer's, or shadows and glyphs would be
    // batched differently.
    ofGlyphs->setBatchingGroupEnabled(own->isBatchingGroupEnabled());
    for (const SmartPtr<Drawable>& quads : textDrawables)
        quads->getMaterial()->setProperty(PROPERTY_NAME_BATCHING_GROUP, ofGlyphs);
}

} // namespace Mirath::UIEngine
