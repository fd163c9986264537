/*
 * Reduces a pair of glyphs and a progress to one key and one step, so that requests for the same
 * picture share one mesh. The key finds its entry in the map or makes it, and the entry gives the
 * mesh. Nothing here takes the lock: the caller holds it over the whole call, in which a new morph
 * may come back to get.
 */
#include "ui/geometry/label/glyph_morph_cache.h"

#include "ui/geometry/label/glyph_cached_geometry_morph.h"
#include "ui/geometry/label/glyph_cached_geometry_static.h"

namespace Mirath::UIEngine {

using EntryPtr = System::SmartPtr<GlyphCachedGeometry>;

GlyphPairKey canonicalPairKey(const GlyphKey& from, const GlyphKey& to, int32_t variant, MorphStep& step) {
    GlyphPairKey key(from, to, variant);
    // For glyphs A < B, a quarter of the way from B to A is kept as three quarters of the way from
    // A to B.
    if (step.isInner() && !key.isStatic()) {
        if (from > to) {
            key.swapKeys();
            step.mirror();
        }
        return key;
    }
    // At an end the variant makes no difference, and left in the key it would give each variant
    // its own copy of the glyph.
    key.clearMode();
    if (step.isFirst())
        key.collapseToFrom();
    else
        key.collapseToTo();
    step.toFirst();
    return key;
}

GlyphMorphCache& GlyphMorphCache::getInstance() {
    static GlyphMorphCache& glyphMorphCache = *new GlyphMorphCache;
    return glyphMorphCache;
}

EntryPtr GlyphMorphCache::get(const GlyphPairKey& key) {
    if (const auto known = entries.find(key); known != entries.end())
        return known->second;
    // Made before it is entered: a morph asks for other entries, and may throw.
    const EntryPtr entry = key.isStatic() ? EntryPtr(new GlyphCachedGeometryStatic(key.from()))
                                          : EntryPtr(new GlyphCachedGeometryMorph(*this, key));
    entries.emplace(key, entry);
    return entry;
}

// The finest grid tells whether a morph is needed at all. The morph's own grid may still put the progress on
// an end.
GlyphMesh GlyphMorphCache::glyphMorphAt(const GlyphPairKey& pair, float progress) {
    MorphStep step(MorphStep::mostSteps, progress);
    const GlyphPairKey key = canonicalPairKey(pair.from(), pair.to(), pair.mode(), step);
    EntryPtr entry = get(key);
    if (step.isInner()) {
        // Counted in the pair's own direction, so the step must pass through canonicalPairKey
        // again to be mirrored along with the key.
        step = entry->stepFor(progress);
        if (const GlyphPairKey shown = canonicalPairKey(pair.from(), pair.to(), pair.mode(), step);
            shown != key)
            entry = get(shown);
    }
    return entry->geometryAt(step);
}

Morphing::ControlBounds<2> GlyphMorphCache::staticGlyphBounds(const GlyphKey& glyph) {
    return glyphMorphAt(GlyphPairKey(glyph), 0).bounds;
}

Morphing::SurfaceList GlyphMorphCache::glyphShapes(const GlyphKey& glyph) {
    Morphing::SurfaceList shapes;
    get(GlyphPairKey(glyph))->shapesAt(shapes, 0);
    return shapes;
}

Morphing::CurveList GlyphMorphCache::glyphOutlines(const GlyphKey& glyph) {
    Morphing::CurveList outlines;
    get(GlyphPairKey(glyph))->outlinesAt(outlines, 0);
    return outlines;
}

} // namespace Mirath::UIEngine
