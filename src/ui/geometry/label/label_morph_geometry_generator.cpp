/*
 * Keeps a label's geometry in step with its settings, size and progress, and redoes no more than a
 * change calls for. A new size or text drops the layout, a new progress just the placed glyphs.
 * Drawing and hit-testing both go through update, which lays out and builds what is not valid, so
 * both see the same glyphs. While the font is missing there is no layout, and news of fonts makes
 * the label tell its listeners once it can be laid out.
 */
#include "ui/geometry/label/label_morph_geometry_generator.h"

#include "import/font/font_manager_factory.h"
#include "ui/geometry/generated_geometry.h"

#include <algorithm>

namespace Mirath::UIEngine {

using Math::Vector2f;

namespace {

bool isFontLoaded(int32_t fontId) {
    std::string name;
    return FontNameRegistry::getFontName(fontId, name) &&
           Image::FontManagerFactoryTtf().getFontManagerTtf()->isFontLoaded(name);
}

// The texture coordinates are all zero, as those of the glyphs.
SmartPtr<EngineModel::Geometry> mergeMeshes(const std::vector<PlacedGlyph>& glyphs, const Vector2f& scale) {
    std::size_t vertexCount = 0;
    std::size_t triangleCount = 0;
    for (const PlacedGlyph& glyph : glyphs) {
        vertexCount += glyph.mesh ? glyph.mesh->getPositions().size() : 0;
        triangleCount += glyph.mesh ? glyph.mesh->getIndices().size() / 3 : 0;
    }

    GeneratedVertices<2> positions(vertexCount);
    GeneratedTriangles triangles(triangleCount, vertexCount);
    // Counts the vertices of the glyphs before this one. The triangles go first, as the loop over
    // the positions moves it on: after a glyph of 4 vertices, index 0 of the next becomes 4.
    std::size_t next = 0;
    for (const PlacedGlyph& glyph : glyphs) {
        if (!glyph.mesh)
            continue;
        const std::span<const uint16_t> indices = glyph.mesh->getIndices();
        for (std::size_t i = 0; i < indices.size(); i += 3)
            triangles.add(next + indices[i], next + indices[i + 1], next + indices[i + 2]);
        for (const Vector2f& position : glyph.mesh->getPositions())
            positions[next++] = (position + glyph.shift) * scale;
    }
    return makeGeometry(triangles, positions.getBuffer(), GeneratedVertices<2>(vertexCount).getBuffer());
}

} // namespace

void LabelMorphGeometryGenerator::setTexts(const std::wstring& source, const std::wstring& target) {
    const auto lock = cache.lock();
    dropLayout();
    settings.sourceText = source;
    settings.targetText = target;
}

void LabelMorphGeometryGenerator::setGlyphStyle(uint32_t style) {
    const auto lock = cache.lock();
    if (style == GlyphStyle::Filled || style == GlyphStyle::Outlined)
        settings.glyphStyle = style;
}

void LabelMorphGeometryGenerator::setMorphVariant(uint32_t variant) {
    const auto lock = cache.lock();
    if (variant >= MorphVariant::Regions && variant <= MorphVariant::Outlines)
        settings.morphVariant = variant;
}

void LabelMorphGeometryGenerator::invalidate() {
    const auto lock = cache.lock();
    dropLayout();
}

SmartPtr<EngineModel::Geometry>
LabelMorphGeometryGenerator::generate(float parameter, const SmartPtr<Geometry>&, float height, float width) {
    const float progress = parameter > 0 ? std::min(parameter, 1.0F) : 0; // NaN too counts as 0
    const auto lock = cache.lock();
    // Size starts with the width, the parameters with the height.
    update({width, height}, progress);
    // The pointer is copied before the lock goes, so a build in another thread can't get in
    // between.
    return geometry;
}

bool LabelMorphGeometryGenerator::isBelongsToGeometry(const Vector2f& point) {
    if (isInUnitSquare(point))
        return true; // without the lock: a touch must not wait for a tessellation
    const auto lock = cache.lock();
    if (!lastSize)
        return false;
    update(Size(*lastSize), lastProgress);
    // Without a layout or a usable scale the list is empty, so layout is not read. The point goes
    // back the way that mergeMeshes took: with scale 0.5 and shift 1, a vertex at 3 was drawn at
    // 2, and 2 / 0.5 - 1 is 3.
    return std::any_of(placedGlyphs.begin(), placedGlyphs.end(), [&](const PlacedGlyph& glyph) {
        const Vector2f local = point / layout->getScale() - glyph.shift;
        return glyph.box.min.x <= local.x && local.x <= glyph.box.max.x && glyph.box.min.y <= local.y &&
               local.y <= glyph.box.max.y;
    });
}

void LabelMorphGeometryGenerator::update(const Size& size, float progress) {
    if (lastSize != size)
        dropLayout();
    if (lastProgress != progress)
        morphValid = false;
    lastSize = size;
    lastProgress = progress;

    // Tried at each update until the font is there. Until then the empty geometry stays valid for
    // its size and progress, and a new layout clears morphValid.
    if (!layout)
        layOut();
    if (!morphValid)
        build();
    morphValid = true;
}

// Not before the font is there: the cache would keep its glyphs as empty ones for ever.
void LabelMorphGeometryGenerator::layOut() {
    const int32_t fontId = FontNameRegistry::getFontId(settings.fontFamily);
    if (!isFontLoaded(fontId))
        return;
    layout.emplace(cache, settings, fontId, lastSize->width, lastSize->height);
    morphValid = false;
}

// Where nothing is to be drawn, the geometry has no vertices: without one, a layer would keep its old shape.
void LabelMorphGeometryGenerator::build() {
    placedGlyphs.clear();
    if (layout && layout->hasUsableScale())
        layout->place(lastProgress, placedGlyphs);
    geometry = mergeMeshes(placedGlyphs, layout ? layout->getScale() : Vector2f());
}

void LabelMorphGeometryGenerator::addGeometryChangedListener(GeometryChangedListener* listener) {
    // The list must change first, as hasListeners is asked about the result.
    GeometryGenerator::addGeometryChangedListener(listener);
    if (hasListeners())
        FontNews::getInstance().addListener(this);
}

void LabelMorphGeometryGenerator::removeGeometryChangedListener(GeometryChangedListener* listener) {
    GeometryGenerator::removeGeometryChangedListener(listener);
    if (!hasListeners())
        FontNews::getInstance().removeListener(this);
}

void LabelMorphGeometryGenerator::onNotify(FontNews*) {
    // canBeLaidOutNow has let go of the lock, so a listener that calls generate can take it.
    if (canBeLaidOutNow())
        notifyGeometryChanged();
}

bool LabelMorphGeometryGenerator::canBeLaidOutNow() {
    const auto lock = cache.lock();
    // A label that was not generated yet has nothing to renew, and one with a layout is not
    // disturbed by news of other fonts.
    return lastSize && !layout && isFontLoaded(FontNameRegistry::getFontId(settings.fontFamily));
}

} // namespace Mirath::UIEngine
