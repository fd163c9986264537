/*
 * Makes the shapes, the outlines and the mesh of one glyph at the first call that needs them, and
 * keeps them for the calls after it. The mesh is tessellated from the patches, so asking for it
 * fills them too, while the outlines come from a builder of their own.
 */
#include "ui/geometry/label/glyph_cached_geometry_static.h"

#include "import/font/font_manager_factory.h"
#include "ui/geometry/glyphs/glyph_patch_builder.h"
#include "ui/geometry/glyphs/white_space.h"

namespace Mirath::UIEngine {

using System::SmartPtr;

GlyphMesh GlyphCachedGeometryStatic::geometryAt(const MorphStep&) {
    if (!mesh) {
        ensurePatches();
        mesh = tessellate(*patches);
    }
    return *mesh;
}

bool GlyphCachedGeometryStatic::shapesAt(Morphing::SurfaceList& shapes, float) {
    ensurePatches();
    shapes = *patches;
    return true;
}

bool GlyphCachedGeometryStatic::outlinesAt(Morphing::CurveList& outlines, float) {
    ensureContourCurves();
    outlines = *contourCurves;
    return true;
}

SmartPtr<GlyphPatchBuilder> GlyphCachedGeometryStatic::createPatchBuilder() const {
    std::string fontName;
    if (isWhiteSpace(key.code()) || !FontNameRegistry::getFontName(key.fontId(), fontName))
        return {};
    const auto outline =
        Image::FontManagerFactoryTtf().getFontManagerTtf()->getFlattenedGlyphOutline(fontName, key.code());
    return SmartPtr<GlyphPatchBuilder>(new GlyphPatchBuilder(*outline, key.referenceShape()));
}

// Without a builder an empty list is kept, so a filled optional means that the work is done, not
// that there are shapes.
void GlyphCachedGeometryStatic::ensurePatches() {
    if (patches)
        return;
    const SmartPtr<GlyphPatchBuilder> builder = createPatchBuilder();
    if (builder)
        builder->buildPatches();
    patches = builder ? builder->getPatches() : Morphing::SurfaceList();
}

void GlyphCachedGeometryStatic::ensureContourCurves() {
    if (contourCurves)
        return;
    const SmartPtr<GlyphPatchBuilder> builder = createPatchBuilder();
    // Needs no buildPatches before it, unlike the patches.
    contourCurves = builder ? builder->getContours().contourCurves : Morphing::CurveList();
}

} // namespace Mirath::UIEngine
