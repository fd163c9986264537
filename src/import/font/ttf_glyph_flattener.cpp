/*
 * Resolves a glyph into simple glyphs whose points are already placed. Going down, each composite
 * adds its components in turn; coming back up, it transforms the parts that the component added,
 * so the innermost transform applies first. The limits on depth, glyphs and points hold for one
 * whole call, and what exceeds them is left out while the rest stays.
 */
#include "import/font/ttf_glyph_flattener.h"

#include <algorithm>
#include <utility>

namespace Mirath::Image {

namespace {

// Cut towards zero, as every coordinate of an outline.
int16_t scale(int16_t coordinate, int16_t factor) {
    // 32 bits hold the product of two 16-bit numbers. 100 by 0x2000 gives 50.
    return int16_t(int32_t(coordinate) * factor / TtfTransform::one);
}

class Flattener {
public:
    explicit Flattener(const TtfFont& font) : font(font) {}

    void add(uint32_t index);

    std::vector<TtfGlyph> outline;

private:
    // Broken files nest without end or name the same glyphs over and over.
    static constexpr size_t deepest = 32;
    static constexpr size_t mostGlyphs = 65536;
    static constexpr size_t mostPoints = 65536;

    void addSimple(const TtfGlyph& glyph);
    void addComposite(const TtfGlyph& glyph);
    static void place(TtfGlyph& part, const TtfGlyph& composite, size_t component);

    const TtfFont& font;
    std::vector<uint32_t> path; // the composite glyphs that are being resolved
    size_t glyphCount = 0;
    size_t pointCount = 0;
};

void Flattener::add(uint32_t index) {
    if (index >= font.glyphs.size() || ++glyphCount > mostGlyphs)
        return;
    const TtfGlyph& glyph = font.glyphs[index];
    if (glyph.numberOfContours > 0)
        addSimple(glyph);
    // Only a glyph inside itself is refused; the same component may stand twice side by side,
    // since `path` drops it in between.
    if (glyph.numberOfContours >= 0 || path.size() == deepest ||
        std::find(path.begin(), path.end(), index) != path.end())
        return;
    path.push_back(index);
    addComposite(glyph);
    path.pop_back();
}

// Appends a copy, so that placing it leaves the font unchanged. The count is not taken back, so
// after the first glyph over the limit no other is added.
void Flattener::addSimple(const TtfGlyph& glyph) {
    pointCount += glyph.xCoordinates.size();
    if (pointCount <= mostPoints)
        outline.push_back(glyph);
}

void Flattener::addComposite(const TtfGlyph& glyph) {
    for (size_t i = 0; i < glyph.componentGlyphs.size(); ++i) {
        const size_t first = outline.size();
        add(glyph.componentGlyphs[i]);
        for (size_t part = first; part < outline.size(); ++part)
            place(outline[part], glyph, i);
    }
}

void Flattener::place(TtfGlyph& part, const TtfGlyph& composite, size_t component) {
    const TtfTransform& transform = composite.componentTransforms[component];
    const bool isMoved = composite.componentFlags[component].has(TtfComponentFlags::ARGS_ARE_XY_VALUES);
    const int16_t offsetX = isMoved ? composite.xCoordinates[component] : int16_t(0);
    const int16_t offsetY = isMoved ? composite.yCoordinates[component] : int16_t(0);
    for (size_t i = 0; i < part.xCoordinates.size(); ++i) {
        // Both old values are kept, because each new coordinate needs both.
        const int16_t x = part.xCoordinates[i];
        const int16_t y = part.yCoordinates[i];
        part.xCoordinates[i] = int16_t(scale(x, transform.xScale) + scale(y, transform.scale10) + offsetX);
        part.yCoordinates[i] = int16_t(scale(x, transform.scale01) + scale(y, transform.yScale) + offsetY);
    }
}

} // namespace

std::vector<TtfGlyph> flattenTtfGlyph(const TtfFont& font, uint32_t index) {
    Flattener flattener(font);
    flattener.add(index);
    for (TtfGlyph& part : flattener.outline) {
        // An index beyond the font leaves the outline empty, so this is not reached with one.
        const TtfGlyph& whole = font.glyphs[index];
        part.xMin = whole.xMin;
        part.yMin = whole.yMin;
        part.xMax = whole.xMax;
        part.yMax = whole.yMax;
    }
    return std::move(flattener.outline);
}

} // namespace Mirath::Image
