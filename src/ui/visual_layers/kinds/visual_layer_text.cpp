/*
 * Takes the text and its style from the application and brings them to the arranger in one go.
 * Each setter stores a value and raises a flag if it differs; `setText` also shapes the glyphs.
 * `synchronize` passes on the flagged values, rebuilds the text nodes if the layout is no longer
 * valid, and sets the batching groups last. The glyphs are claimed from the atlas of a visual
 * logic and have to be given back to that same atlas.
 */
#include "ui/visual_layers/kinds/visual_layer_text.h"

#include "scene_model/nodes/group.h"
#include "ui/base/layer_property_names.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/materials/ui_material.h"

#include <utility>

namespace Mirath::UIEngine {

VisualLayerText::VisualLayerText() : VisualLayer(false), textGroup(new Group) {}

VisualLayerText::~VisualLayerText() {
    // If the visual logic has ended there is no atlas to give them back to.
    if (const SmartPtr<VisualLogic> logic = visualLogic.lock())
        failures.guard("giving a layer's glyphs back", [&] { glyphs.release(*logic->getGlyphAtlasCache()); });
}

void VisualLayerText::createMaterial() {
    const SmartPtr<VisualLogic> logic = requireVisualLogic();
    material = logic->createMaterial(UIProgramPropertyStorage::Gray);
    // What it may have had lay in the atlas of a visual logic that has ended.
    glyphs = {};
    // The arranger may still have lines from the former atlas, so the emptied text must reach it.
    // The empty lines also make the next `setText` shape again, even for an equal string.
    textChanged = true;
    arranger.setGlyphAtlas(logic->getGlyphAtlasCache());
}

// A rebuild of the text nodes follows from the new atlas.
void VisualLayerText::startAnew() {
    VisualLayer::startAnew();
    // Both are made again on demand by `showSelection` for the new visual logic.
    selectionDrawable.reset();
    selectionMaterial.reset();
}

SmartPtr<VisualLayer::Group>& VisualLayerText::getGroupNode() {
    if (!groupNode) {
        // The text group outlives the group node, so it has to be hung into each new one.
        getContentNode()->addChild(textGroup);
        textGroup->setWorldTransformation(Matrix4f::identity());
        textGroup->setLocalTransformation(Matrix4f::identity()); // the last one given decides
    }
    return VisualLayer::getGroupNode();
}

SmartPtr<VisualLayer::Geometry> VisualLayerText::getDefaultGeometry() {
    return requireVisualLogic()->getDefaultGeometry();
}

bool VisualLayerText::onDefaultPropertyChange(const std::string& name, const SmartPtr<Property>& value) {
    // Only a note for `synchronize`; the base class still handles the property itself. The `|=`
    // keeps a mark that other properties follow.
    batchingDirty |= name == PROPERTY_NAME_BATCHING_GROUP;
    return VisualLayer::onDefaultPropertyChange(name, value);
}

// Values that differ several times before a synchronisation share one flag, and the arranger sees
// only the last of them.
template <typename T>
void VisualLayerText::change(T& field, const T& value, bool& changed) {
    if (field == value)
        return;
    field = value;
    mark(changed);
}

void VisualLayerText::mark(bool& changed) {
    changed = true;
    LayerInvalidator::invalidate();
}

void VisualLayerText::setText(const std::string& newText, const SmartPtr<Typeface>& typeface,
                              const ShadowDescriptor& newShadow, float newTextSize) {
    // These are the inputs of shaping. If just the rest of the shadow differs, the glyphs can stay
    // and only the shadow is stored. Empty lines mean that nothing is shaped for this atlas yet,
    // so equal inputs are no reason to skip it.
    const bool sameGlyphs = !glyphs.getGlyphLines().empty() && text == newText && textSize == newTextSize &&
                            typefaceHandle == typeface->getId() && shadow.effectKey == newShadow.effectKey;
    if (sameGlyphs)
        return change(shadow, newShadow, textChanged);
    const SmartPtr<VisualLogic> logic = visualLogic.lock();
    if (!logic)
        return;

    GlyphAtlasCache& atlas = *logic->getGlyphAtlasCache();
    const GlyphFontMetrics metrics = atlas.getFontMetrics(typeface, newTextSize);
    // The new text is shaped before the exchange and the former one released after it. If shaping
    // throws, the glyphs and the fields stored below are still those of the former text and match
    // each other.
    std::exchange(glyphs, ShapedText(atlas, newText, typeface, newShadow.effectKey, newTextSize))
        .release(atlas);
    text = newText;
    textSize = newTextSize;
    typefaceHandle = typeface->getId();
    fontMetrics = metrics;
    shadow = newShadow;
    mark(textChanged);
}

void VisualLayerText::setTextColor(const Image::Color& color) {
    change(textColor, color, textColorChanged);
}

void VisualLayerText::setMaxLinesCount(uint64_t count) {
    // Zero becomes the largest number before the comparison, so a repeated 0 marks nothing, and 3
    // stays 3.
    change<uint64_t>(maxLinesCount, count != 0 ? count : UINT64_MAX, maxLinesCountChanged);
}

void VisualLayerText::setSelectionTextColor(const Vector4f& color) {
    change(selectionTextColor, color, selectionTextColorChanged);
}

void VisualLayerText::setSelectionBackgroundColor(const Vector4f& color) {
    change(selectionBackgroundColor, color, selectionBackgroundColorChanged);
}

void VisualLayerText::setTextSelection(uint64_t start, uint64_t count) {
    // Both share a flag, so a change of either sends the pair to the arranger.
    change(selectionStart, start, selectionChanged);
    change(selectionCount, count, selectionChanged);
}

void VisualLayerText::setTextGravity(uint32_t newGravity) {
    change(gravity, newGravity, gravityChanged);
}

void VisualLayerText::synchronize() {
    getGroupNode();
    // Comes before the layout is checked, since a rebuild takes its textures from the atlas.
    failures.guard("the glyph atlas", [this] { requireVisualLogic()->getGlyphAtlasCache()->validate(); });
    updateArranger();
    if (!arranger.isLayoutValid()) {
        failures.guard("a layer's text", [this] { rebuildTextNodes(); });
        // New drawables come without a batching group.
        batchingDirty = true;
    }
    VisualLayer::synchronize();
    // After the base class, because the group is read from `material`, and after the rebuild,
    // because it goes to the new drawables.
    if (std::exchange(batchingDirty, false))
        applyBatchingGroups();
}

void VisualLayerText::updateArranger() {
    // This flag is the base class's and is only read here. Those below belong to this class and
    // are cleared as they are used.
    if (sizeChanged)
        arranger.setLayoutSize(size);
    if (std::exchange(textChanged, false)) {
        arranger.setFontMetrics(fontMetrics);
        arranger.setText(glyphs.getGlyphLines(), shadow, glyphs.getEllipsisGlyph());
    }
    if (std::exchange(maxLinesCountChanged, false))
        arranger.setMaxLinesCount(maxLinesCount);
    if (std::exchange(textColorChanged, false))
        arranger.setTextColor(textColor.toVector4f());
    if (std::exchange(selectionTextColorChanged, false))
        arranger.setSelectionTextColor(selectionTextColor);
    if (std::exchange(selectionBackgroundColorChanged, false))
        arranger.setSelectionBackgroundColor(selectionBackgroundColor);
    if (std::exchange(selectionChanged, false))
        arranger.setTextSelection(selectionStart, selectionCount);
    if (std::exchange(gravityChanged, false))
        arranger.setTextGravity(gravity);
}

} // namespace Mirath::UIEngine
