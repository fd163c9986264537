/*
 * Holds the settings of a text layer and turns them first into quads, then into vertex buffers.
 * change() clears layoutValid when a setting gets a new value, and ensureLayout() runs layOut()
 * only while that flag is false. layOut() lets LineBreaker cut the paragraphs into lines;
 * placeLine() then moves a pen along each line and files quads by atlas chunk, while placeShadow()
 * and extendSelection() fill the shadow quads and the selection rectangle. buildGeometry() makes
 * geometries of these lists and reads the text colours only then. Both steps use the atlas, so it
 * must still exist when geometry is built.
 */
#include "ui/text/layout/text_arranger.h"

#include "core/math/saturate.h"
#include "core/system/color.h"
#include "scene_model/geometry/generated_buffers.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/properties/property_names.h"
#include "scene_model/textures/texture_property.h"
#include "ui/text/atlas/glyph_key.h"
#include "ui/text/layout/line_breaker.h"
#include "ui/text/layout/paragraph_direction.h"

#include <algorithm>
#include <initializer_list>

namespace Mirath::UIEngine {

using namespace EngineModel;

namespace {

// As many as 16-bit indices reach.
constexpr std::size_t maxQuadsOfGeometry = GeneratedTriangles::mostShortIndexedVertices / 4;

// The result fits 32 bits but is held in 64, which leaves room for sums and differences of
// positions.
int64_t toWholePixels(float value) {
    return Math::saturate<int32_t>(value);
}

Math::Rectangle getTextureCoords(const GlyphAtlasCache::Glyph& glyph) {
    return {glyph.texLeft, glyph.texTop, glyph.texRight, glyph.texBottom};
}

// Edges are summed as integers and become floats last, so boxes that touch get exactly the same
// edge.
Math::Rectangle makeRectangle(int64_t left, int64_t top, int64_t width, int64_t height) {
    return {float(left), float(top), float(left + width), float(top + height)};
}

// Vertices are expected in the order of writeCorners(). The second quad gets the triangles 4, 5, 6
// and 5, 7, 6: they share the diagonal from 5 to 6 and wind the same way.
SmartPtr<IndexBuffer> makeQuadIndices(std::size_t quadCount) {
    GeneratedTriangles triangles(2 * quadCount, 4 * quadCount);
    for (std::size_t first = 0; first < 4 * quadCount; first += 4) {
        triangles.add(first, first + 1, first + 2);
        triangles.add(first + 1, first + 3, first + 2);
    }
    return triangles.getBuffer();
}

// Returns where the caller writes the vertices.
template <typename Vertex>
Vertex* addVertices(GeometryHolder& geometry, const std::string& name, std::size_t count) {
    GeneratedVertices<Vertex::size()> vertices(count);
    geometry.addBuffer(name, vertices.getBuffer());
    return vertices.getVertices().data();
}

// Goes top left, top right, bottom left, bottom right, as makeQuadIndices() expects. The result
// points behind the fourth corner, so the next quad can go on from there.
Math::Vector2f* writeCorners(const Math::Rectangle& rect, const Math::Vector2f& scale, Math::Vector2f* out) {
    for (const float y : {rect.top, rect.bottom}) {
        for (const float x : {rect.left, rect.right})
            *out++ = {x * scale.x, y * scale.y};
    }
    return out;
}

} // namespace

// Settings

template <typename T>
void TextArranger::change(T& setting, const T& value) {
    if (setting == value)
        return;
    // Cleared before the assignment, so that the text is laid out again even if copying the value
    // throws.
    layoutValid = false;
    setting = value;
}

// Without a selection no glyph takes these colours, so the layout stays valid. Once
// setTextSelection() sets a length, it invalidates the layout itself, and the colour stored here
// is used.
void TextArranger::changeSelectionColor(Math::Vector4f& setting, const Math::Vector4f& color) {
    if (selectionLength != 0)
        change(setting, color);
    else if (setting != color)
        setting = color;
}

void TextArranger::setLayoutSize(const Math::Vector2f& size) {
    change(layoutSize, size);
}

void TextArranger::setFontMetrics(const GlyphFontMetrics& metrics) {
    // The metrics are not compared with the old ones, so every call costs a new layout.
    fontMetrics = metrics;
    layoutValid = false;
}

void TextArranger::setText(const std::vector<GlyphParagraph>& paragraphs, const ShadowDescriptor& newShadow,
                           uint64_t newTruncationKey) {
    change(lines, paragraphs);
    change(shadow, newShadow);
    change(truncationKey, newTruncationKey);
}

void TextArranger::setMaxLinesCount(uint64_t count) {
    change(maxLinesCount, count);
}

void TextArranger::setTextColor(const Math::Vector4f& color) {
    // No glyph moves, but the vertices carry the colour, so geometry built before is out of date.
    change(textColor, color);
}

void TextArranger::setTextSelection(uint64_t start, uint64_t length) {
    change(selectionStart, start);
    change(selectionLength, length);
}

void TextArranger::setSelectionTextColor(const Math::Vector4f& color) {
    changeSelectionColor(selectionTextColor, color);
}

void TextArranger::setSelectionBackgroundColor(const Math::Vector4f& color) {
    changeSelectionColor(selectionBackgroundColor, color);
}

void TextArranger::setTextGravity(uint32_t newGravity) {
    change(gravity, newGravity);
}

// Layout

void TextArranger::ensureLayout() {
    if (layoutValid)
        return;
    layOut();
    // Reached only if layOut() did not throw. Otherwise half-filled lists stay behind, and the
    // next query clears them and starts again.
    layoutValid = true;
}

void TextArranger::layOut() {
    // Emptied before the checks below, so that a layer without area, lines or atlas gets an empty
    // layout instead of keeping the last one.
    textQuads.clear();
    shadowQuads.clear();
    selectionRect.reset();
    const bool hasArea = layoutSize.x > 0 && layoutSize.y > 0;
    if (!hasArea || maxLinesCount == 0 || glyphAtlas == nullptr)
        return;

    const std::vector<TextLine> textLines =
        LineBreaker(*glyphAtlas, toWholePixels(layoutSize.x), maxLinesCount, truncationKey).breakLines(lines);
    // All lines begin on one side, whatever their own directions.
    const bool rightToLeft = std::ranges::any_of(lines, isRightToLeft);
    int64_t baseline = getFirstBaseline(int64_t(textLines.size()));
    for (const TextLine& line : textLines) {
        placeLine(line, baseline, rightToLeft);
        baseline += fontMetrics.lineSpacing;
    }
}

// Metrics count downwards from the baseline, so top is negative for ink above it. With top -20,
// bottom 5, spacing 30 and two lines, the text is 25 + 30 = 55 high. In a layer of 100 that leaves
// 45: the first baseline is at 20 for the top, 22 + 20 = 42 for the centre and 45 + 20 = 65 for
// the bottom. Text higher than the layer makes the room negative and sticks out above unless it is
// aligned to the top.
int64_t TextArranger::getFirstBaseline(int64_t lineCount) const {
    const int64_t textHeight =
        fontMetrics.bottom - fontMetrics.top + fontMetrics.lineSpacing * (lineCount - 1);
    const int64_t room = toWholePixels(layoutSize.y) - textHeight;
    switch (gravity & CenterVertical) {
    case Bottom:
        return room - fontMetrics.top;
    case CenterVertical:
        return room / 2 - fontMetrics.top;
    default:
        return -fontMetrics.top;
    }
}

// A line of 60 in a layer of 100 leaves 40 and starts at 0, 20 or 40 for left, centre and right.
// With neither horizontal bit set, the reading direction picks 0 or 40.
int64_t TextArranger::getLineStart(int64_t lineWidth, bool rightToLeft) const {
    const int64_t room = toWholePixels(layoutSize.x) - lineWidth;
    switch (gravity & CenterHorizontal) {
    case Left:
        return 0;
    case Right:
        return room;
    case CenterHorizontal:
        return room / 2;
    default:
        return rightToLeft ? room : 0;
    }
}

void TextArranger::placeLine(const TextLine& line, int64_t baseline, bool rightToLeft) {
    if (line.elements.empty())
        return;
    // Ink that reaches left of the first pen position would leave the layer.
    const int64_t overhang = std::max(-line.elements.front().glyph->metrics.left, 0);
    int64_t pen = getLineStart(line.width, rightToLeft) + overhang;
    for (const LineElement& element : line.elements) {
        const GlyphAtlasCache::Glyph& glyph = *element.glyph;
        const GlyphMetrics& metrics = glyph.metrics;
        const Math::Rectangle pixels = makeRectangle(pen + metrics.left, baseline + metrics.top,
                                                     metrics.getBoundsWidth(), metrics.getBoundsHeight());
        // A glyph without pixels gets no quad, yet it still moves the pen and can extend the
        // selection.
        if (glyph.hasPixels()) {
            textQuads[glyph.chunkId].push_back({pixels, getTextureCoords(glyph), element.clusterValue});
            placeShadow(element.key, pixels);
        }
        // The cell spans the advance and the font's ascent to descent, not the ink, so
        // neighbouring selected glyphs leave no gaps.
        if (isSelected(element.clusterValue))
            extendSelection(makeRectangle(pen, baseline + fontMetrics.ascent, metrics.advance,
                                          fontMetrics.descent - fontMetrics.ascent));
        pen += metrics.advance;
    }
}

void TextArranger::placeShadow(uint64_t key, const Math::Rectangle& glyphPixels) {
    if (shadow.effectKey == 0)
        return;
    const GlyphAtlasCache::Glyph& glyph = *glyphAtlas->getGlyph(makeShadowKey(key, shadow.effectKey));
    if (!glyph.hasPixels())
        return;
    // The shadow's image is larger than the glyph by the radius on each side. A glyph from 10 to
    // 20 with radius 3 and offset 2 gets a shadow from 9 to 25.
    const auto radius = float(getShadowRadius(glyph.shadowCode));
    const auto x = float(toWholePixels(shadow.shadowOffsetX));
    const auto y = float(toWholePixels(shadow.shadowOffsetY));
    const Math::Rectangle pixels{glyphPixels.left - radius + x, glyphPixels.top - radius + y,
                                 glyphPixels.right + radius + x, glyphPixels.bottom + radius + y};
    shadowQuads[glyph.chunkId].push_back({pixels, getTextureCoords(glyph)});
}

// Selection

bool TextArranger::isSelected(uint64_t selectionValue) const {
    // The start is compared first, so the subtraction cannot wrap, and no sum of start and length
    // can overflow. Start 5 and length 3 select 5, 6 and 7; for 8 the difference is 3, which is
    // too much.
    return selectionValue != GlyphQuad::neverSelected && selectionValue >= selectionStart &&
           selectionValue - selectionStart < selectionLength;
}

// The first cell is merged with itself. A selection over several lines becomes one rectangle
// around all its cells, including unselected glyphs in between.
void TextArranger::extendSelection(const Math::Rectangle& cell) {
    const Math::Rectangle before = selectionRect.value_or(cell);
    selectionRect = {std::min(before.left, cell.left), std::min(before.top, cell.top),
                     std::max(before.right, cell.right), std::max(before.bottom, cell.bottom)};
}

// Answers from the setting alone, so it can be true while no selected glyph is laid out and
// getContentRect() returns a default rectangle.
bool TextArranger::hasContent() {
    ensureLayout();
    return selectionLength != 0;
}

Math::Rectangle TextArranger::getContentRect() {
    ensureLayout();
    if (!selectionRect || layoutSize.x < 1 || layoutSize.y < 1)
        return {};
    return {selectionRect->left / layoutSize.x, selectionRect->top / layoutSize.y,
            selectionRect->right / layoutSize.x, selectionRect->bottom / layoutSize.y};
}

// Geometry

bool TextArranger::buildTextGeometry(Geometries& geometries, Textures& textures) {
    ensureLayout();
    buildGeometry(textQuads, textColor, geometries, textures);
    return true;
}

bool TextArranger::buildShadowGeometry(Geometries& geometries, Textures& textures) {
    if (shadow.effectKey == 0)
        return true;
    ensureLayout();
    buildGeometry(shadowQuads, Image::Color(shadow.shadowColor).toVector4f(), geometries, textures);
    return true;
}

// Both lists grow by one entry in each turn, which keeps geometry and texture at the same index. A
// chunk with too many quads is split and its texture repeated: with a limit of 2, five quads would
// give geometries of 2, 2 and 1.
void TextArranger::buildGeometry(const GlyphQuadsByChunk& quads, const Math::Vector4f& color,
                                 Geometries& geometries, Textures& textures) const {
    geometries.clear();
    textures.clear();
    for (const auto& [chunkId, quadsOfChunk] : quads) {
        for (std::span<const GlyphQuad> rest = quadsOfChunk; !rest.empty();) {
            const std::size_t count = std::min(rest.size(), maxQuadsOfGeometry);
            geometries.push_back(makeGeometry(rest.first(count), color));
            textures.push_back(glyphAtlas->getChunkTexture(chunkId));
            rest = rest.subspan(count);
        }
    }
}

SmartPtr<Geometry> TextArranger::makeGeometry(std::span<const GlyphQuad> quads,
                                              const Math::Vector4f& color) const {
    const SmartPtr<GeometryHolder> geometry(new GeometryHolder(makeQuadIndices(quads.size())));
    const std::size_t vertexCount = 4 * quads.size();
    auto* positions = addVertices<Math::Vector2f>(*geometry, PROPERTY_NAME_POSITIONS, vertexCount);
    auto* textureCoords = addVertices<Math::Vector2f>(*geometry, PROPERTY_NAME_TEXTURE_COORDS, vertexCount);
    auto* colors = addVertices<Math::Vector4f>(*geometry, PROPERTY_NAME_COLORS, vertexCount);

    // Never a division by zero: a layer without area has no quads, so buildGeometry() does not get
    // here. In a layer 200 wide, x = 50 becomes 0.25.
    const Math::Vector2f toUnitSquare(1 / layoutSize.x, 1 / layoutSize.y);
    for (const GlyphQuad& quad : quads) {
        // The three pointers advance by four vertices for each quad, so position, texture and
        // colour of a vertex stay at the same index.
        positions = writeCorners(quad.pixels, toUnitSquare, positions);
        textureCoords = writeCorners(quad.textureCoords, {1, 1}, textureCoords);
        colors = std::fill_n(colors, 4, isSelected(quad.selectionValue) ? selectionTextColor : color);
    }
    return geometry;
}

} // namespace Mirath::UIEngine
