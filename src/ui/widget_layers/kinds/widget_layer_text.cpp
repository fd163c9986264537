/*
 * Keeps the settings of a text layer on the UI side and passes them to its visual partner when the
 * layer is synchronised. A setter stores a value that differs and raises a flag through `mark`;
 * `syncWithVisualModel` lowers each flag and sends that group of settings. Text, typeface, size
 * and shadow share one flag because they go over in a single call. The selection is kept as it was
 * given and limited to the text only when it is read back, so text and selection may be set in
 * either order.
 */
#include "ui/widget_layers/kinds/widget_layer_text.h"

#include "core/math/saturate.h"
#include "core/system/utf_encoding.h"
#include "ui/base/vi_engine_manager.h"
#include "ui/frame/draw_controller_lock.h"
#include "ui/text/text_factories.h"
#include "ui/visual_layers/kinds/visual_layer_text.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

namespace {

// Both are false for NaN.
bool isShadowRadius(float radius) {
    // A value just below zero passes as rounding error, but the upper bound of 25 is exact.
    return radius >= -Math::epsilon && radius <= 25;
}

bool isShadowThickness(float thickness) {
    return thickness >= -Math::epsilon && thickness <= 1 + Math::epsilon;
}

// As Java and the shaper count them: a character of four bytes has two.
uint64_t countUtf16Units(const std::string& text) {
    // The cast matters where char is signed: there a byte such as 0xF0 is negative and would never
    // pass the comparison.
    const auto isLongLead = [](char byte) { return uint8_t(byte) >= 0xF0; };
    // A letter and one four-byte character are two characters with one long lead, which gives 3
    // units.
    return uint64_t(System::UTFEncoding::getLength(text) + std::ranges::count_if(text, isLongLead));
}

// The low ten bits hold the radius and the upper six the thickness in fiftieths. Radius 4 and
// thickness 0.5 give 25 << 10 | 4 = 25604; the largest pair, 25 and 1, gives 51225 and still fits
// in 16 bits. A radius that converts to 0 makes the whole value 0, whatever the thickness.
uint16_t packShadow(float radius, float thickness) {
    const auto pixels = Math::saturate<uint16_t>(radius);
    const auto fiftieths = Math::saturate<uint16_t>(thickness * 100 * 0.5F);
    return pixels != 0 ? uint16_t(pixels | fiftieths << 10) : 0;
}

} // namespace

WidgetLayerText::WidgetLayerText() : visualLayerText(SmartPtr<VisualLayerText>::make()) {}

WidgetLayerText::~WidgetLayerText() {
    // The partner is shared and may outlive this layer, so its text is emptied under the lock that
    // keeps drawing out meanwhile.
    const DrawControllerLock lock(getSurface());
    if (visualLayerText->getVisualLogic().lock())
        handOver("the end of a layer's text",
                 [this] { visualLayerText->setText({}, typeface, {}, textSize); });
}

SmartPtr<VisualLayer> WidgetLayerText::getVisualLayer() {
    return visualLayerText;
}

// A layer that has outlived a surface left its glyphs in that surface's atlas.
void WidgetLayerText::attachChildrenToGlueLogic() {
    // Raised although no setting has changed, so that the next synchronisation sends the text
    // again.
    mark(textChanged);
    WidgetLayer::attachChildrenToGlueLogic();
}

void WidgetLayerText::mark(bool& changed) {
    changed = true;
    LayerInvalidator::invalidate();
}

SmartPtr<Typeface> WidgetLayerText::getTypefaceDefault() {
    const auto factory = VIEngineManager::getFactory<TypefaceFactory>();
    if (!factory)
        throw Exception("WidgetLayerText: There is no typeface factory for this thread");
    return SmartPtr<Typeface>(factory->create({}, Typeface::Normal));
}

void WidgetLayerText::setTypeface(const SmartPtr<Typeface>& value) {
    // Typefaces are compared by id, so another object with the same id is not taken over. Null
    // skips the comparison: it fetches the default and marks the text even if the default was in
    // use. If that throws, the old typeface stays.
    if (value && value->getId() == typeface->getId())
        return;
    typeface = value ? value : getTypefaceDefault();
    mark(textChanged);
}

void WidgetLayerText::setTextSelection(uint64_t start, uint64_t length) {
    change(selectionStart, start, selectionChanged);
    change(selectionLength, length, selectionChanged);
}

uint64_t WidgetLayerText::limitToText(uint64_t position) const {
    const uint64_t count = countUtf16Units(text);
    // An empty text gives 0, as count - 1 would wrap around. With 5 units, position 9 becomes 4.
    return count != 0 ? std::min(position, count - 1) : 0;
}

uint64_t WidgetLayerText::getSelectionStart() const {
    return limitToText(selectionStart);
}

uint64_t WidgetLayerText::getSelectionEnd() const {
    // The end is inclusive: start 2 and length 3 end at 4. Lengths 0 and 1 both end at the start.
    const uint64_t following = selectionLength > 1 ? selectionLength - 1 : 0;
    // Capping the addend keeps the sum from wrapping, so a length of UINT64_MAX reaches the last
    // character from any start.
    return limitToText(selectionStart + std::min(following, UINT64_MAX - selectionStart));
}

void WidgetLayerText::setShadow(const Vector2f& offset, const Color& color, float radius, float thickness) {
    if (!isShadowRadius(radius))
        throw Exception(
            "WidgetLayerText::setShadow: Invalid shadow radius. The radius should be in the range [0; 25].");
    // Both values are checked before the first setter runs; otherwise a bad thickness would throw
    // with the new radius already stored.
    if (!isShadowThickness(thickness))
        throw Exception(
            "WidgetLayerText::setShadow: Invalid thickness. The thickness should be in the range [0; 1].");
    setShadowRadius(radius);
    setShadowThickness(thickness);
    setShadowOffset(offset);
    setShadowColor(color);
}

void WidgetLayerText::setShadowRadius(float value) {
    if (!isShadowRadius(value))
        throw Exception("WidgetLayerText::setShadowRadius: The radius should be in the range [0; 25].");
    change(shadowRadius, value, textChanged);
}

void WidgetLayerText::setShadowThickness(float value) {
    if (!isShadowThickness(value))
        throw Exception("WidgetLayerText::setShadowThickness: The thickness should be in the range [0; 1].");
    if (Math::nearlyEqual(shadowThickness, std::clamp(value, 0.0F, 1.0F)))
        return;
    shadowThickness = value;
    mark(textChanged);
}

void WidgetLayerText::syncWithVisualModel() {
    VisualLayerText& partner = *visualLayerText;
    if (std::exchange(textChanged, false)) {
        const ShadowDescriptor shadow{packShadow(shadowRadius, shadowThickness), shadowColor.getValue(),
                                      shadowOffset.x, shadowOffset.y};
        handOver("a layer's text", [&] { partner.setText(text, typeface, shadow, textSize); });
    }
    if (std::exchange(textColorChanged, false))
        partner.setTextColor(textColor);
    if (std::exchange(maxLinesCountChanged, false))
        partner.setMaxLinesCount(maxLinesCount);
    if (std::exchange(selectionTextColorChanged, false))
        partner.setSelectionTextColor(selectionTextColor.toVector4f());
    if (std::exchange(selectionBackgroundColorChanged, false))
        partner.setSelectionBackgroundColor(selectionBackgroundColor.toVector4f());
    // These go over as they were set, not limited as the getters limit them.
    if (std::exchange(selectionChanged, false))
        partner.setTextSelection(selectionStart, selectionLength);
    if (std::exchange(gravityChanged, false))
        partner.setTextGravity(uint32_t(gravity));
    WidgetLayer::syncWithVisualModel();
}

} // namespace Mirath::UIEngine
