/*
 * Measures a label's pairs of glyphs once for its size and settings, then sets them in a row at
 * each progress. The constructor pads the shorter text and works out the scale. Placing runs over
 * the pairs twice, since the pen's start depends on the total width: the first run measures boxes
 * and gaps, the second hands out the shifts.
 */
#include "ui/geometry/label/label_layout.h"

#include "ui/geometry/glyphs/white_space.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Mirath::UIEngine {

namespace {

bool isBlank(const GlyphPairKey& pair) {
    return isWhiteSpace(pair.from().code()) && isWhiteSpace(pair.to().code());
}

uint32_t getCode(const std::wstring& text, std::size_t index) {
    return index < text.size() ? uint32_t(text[index]) : ' ';
}

float getWidth(const Morphing::ControlBounds<2>& box) {
    return std::abs(box.size().x);
}

} // namespace

LabelLayout::LabelLayout(GlyphMorphCache& cache, const LabelSettings& settings, int32_t fontId, float width,
                         float height)
    : cache(cache),
      horizontalAlignment(settings.horizontalAlignment),
      verticalAlignment(settings.verticalAlignment),
      sourceInk(findInk(settings.sourceText)),
      targetInk(findInk(settings.targetText)) {
    const auto getKey = [&](uint32_t code) { return GlyphKey(code, settings.glyphStyle, fontId); };
    const std::size_t count = std::max(settings.sourceText.size(), settings.targetText.size());
    if (count == 0)
        return;
    pairs.reserve(count);
    for (std::size_t i = 0; i < count; ++i)
        pairs.emplace_back(getKey(getCode(settings.sourceText, i)), getKey(getCode(settings.targetText, i)),
                           settings.morphVariant);
    measurePairs();

    capHeight = std::abs(cache.staticGlyphBounds(getKey('H')).size().y);
    // A space has no mesh to measure, so the underscore lends its width.
    spaceWidth = getWidth(cache.staticGlyphBounds(getKey('_')));
    // With 64 pixels in a layer of 256 by 128 and an H 0.5 high, scale.y is 64 / 128 / 0.5 = 1 and
    // scale.x is 1 * 128 / 256 = 0.5. A spacing of 5 pixels is then 5 / 256 / 0.5, about 0.039
    // glyph units.
    scale.y = settings.fontSize / height / capHeight;
    scale.x = scale.y * height / width;
    spacing = settings.letterSpacing / width / scale.x;
}

// Without such characters nothing lies between the two.
LabelLayout::Ink LabelLayout::findInk(const std::wstring& text) {
    const auto isInk = [](wchar_t code) { return !isWhiteSpace(uint32_t(code)); };
    const auto first = std::find_if(text.begin(), text.end(), isInk);
    if (first == text.end())
        return {};
    const auto last = std::find_if(text.rbegin(), text.rend(), isInk);
    return {std::size_t(first - text.begin()), std::size_t(text.rend() - last - 1)};
}

// One value serves the whole morph, so the baseline stays put while it runs. It starts just above
// 0, so a text with nothing below the baseline counts as ending there.
void LabelLayout::measurePairs() {
    for (const GlyphPairKey& pair : pairs) {
        for (const float keyTime : {0.0F, 0.5F, 1.0F})
            maxY = std::max(maxY, cache.glyphMorphAt(pair, keyTime).bounds.max.y);
    }
}

// Must hold before place, as getPenStart divides by both. A font size of 0 gives 0, a height of 0
// no finite number.
bool LabelLayout::hasUsableScale() const {
    return std::isfinite(scale.x) && std::isfinite(scale.y) && scale.x != 0 && scale.y != 0;
}

void LabelLayout::place(float progress, std::vector<PlacedGlyph>& glyphs) const {
    glyphs.reserve(pairs.size());
    float totalWidth = 0;
    for (std::size_t i = 0; i < pairs.size(); ++i) {
        PlacedGlyph& glyph = glyphs.emplace_back(measurePair(i, progress));
        // A gap after the last glyph would count as text and shift a centred or end-aligned line.
        if (i + 1 == pairs.size())
            glyph.gap = 0;
        totalWidth += getWidth(glyph.box) + glyph.gap;
    }
    Math::Vector2f pen = getPenStart(totalWidth);
    for (PlacedGlyph& glyph : glyphs) {
        glyph.shift = {pen.x - glyph.box.min.x, pen.y};
        pen.x += getWidth(glyph.box) + glyph.gap;
    }
}

PlacedGlyph LabelLayout::measurePair(std::size_t index, float progress) const {
    const GlyphPairKey& pair = pairs[index];
    const auto getBlendedWidth = [&] {
        const float source = getRestingWidth(pair.from(), sourceInk, index);
        return source + progress * (getRestingWidth(pair.to(), targetInk, index) - source);
    };

    PlacedGlyph glyph;
    // In a centred line, spaces outside the words get no width, so that padding does not push the
    // text off the middle.
    if (isBlank(pair)) {
        glyph.box.max.x = horizontalAlignment == LabelAlignment::Center ? getBlendedWidth() : spaceWidth;
        return glyph;
    }
    glyph.mesh = cache.glyphMorphAt(pair, progress);
    glyph.box = glyph.mesh->bounds;
    glyph.gap = spacing;
    const bool appears = isWhiteSpace(pair.from().code());
    // A glyph of width 4 that appears from padding has at progress 0.25 a width of 1 and a quarter
    // of the gap, so its neighbours make way gradually.
    if (appears || isWhiteSpace(pair.to().code())) {
        glyph.box.max.x = glyph.box.min.x + getBlendedWidth();
        glyph.gap *= appears ? progress : 1 - progress;
    }
    return glyph;
}

// Only the spaces between words take room.
float LabelLayout::getRestingWidth(const GlyphKey& glyph, const Ink& ink, std::size_t index) const {
    if (!isWhiteSpace(glyph.code()))
        return getWidth(cache.staticGlyphBounds(glyph));
    return ink.firstNonSpace < index && index < ink.lastNonSpace ? spaceWidth : 0;
}

Math::Vector2f LabelLayout::getPenStart(float totalWidth) const {
    const Math::Vector2f room(1 / scale.x - totalWidth, 1 / scale.y - maxY);
    Math::Vector2f pen;
    if (horizontalAlignment == LabelAlignment::Center)
        pen.x = room.x / 2;
    else if (horizontalAlignment == LabelAlignment::End)
        pen.x = room.x;

    // The centred case balances the span from the top of a capital to maxY. In a height of 2, with
    // 0.5 above the baseline and 0.1 below, pen.y is (1.9 + 0.5) / 2 = 1.2, which leaves 0.7 on
    // both sides.
    if (verticalAlignment == LabelAlignment::Start)
        pen.y = capHeight;
    else if (verticalAlignment == LabelAlignment::Center)
        pen.y = (room.y + capHeight) / 2;
    else if (verticalAlignment == LabelAlignment::End)
        pen.y = room.y;
    return pen;
}

} // namespace Mirath::UIEngine
