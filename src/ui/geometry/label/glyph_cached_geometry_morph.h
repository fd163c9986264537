#pragma once

// The cache's entry for the morph between two glyphs. It keeps the mesh of each step that was shown, and lets
// its morpher go once it has all between the two ends, which the glyphs' own entries show. The cache owns it,
// under its lock.

#include "ui/geometry/glyphs/glyph_key.h"
#include "ui/geometry/label/glyph_cached_geometry.h"
#include "ui/geometry/label/nurbs_morpher.h"

#include <vector>

namespace Mirath::UIEngine {

class GlyphMorphCache;

class GlyphCachedGeometryMorph : public GlyphCachedGeometry {
public:
    // Takes the shapes of both glyphs from the cache, which outlives it.
    GlyphCachedGeometryMorph(GlyphMorphCache& cache, const GlyphPairKey& key);

    // A pair that can't be morphed has no shapes, and meshes without buffers.
    [[nodiscard]] GlyphMesh geometryAt(const MorphStep& step) override;
    bool shapesAt(Morphing::SurfaceList& shapes, float progress) override;
    bool outlinesAt(Morphing::CurveList&, float) override { return false; }
    [[nodiscard]] MorphStep stepFor(float progress) const override { return {stepCount, progress}; }
    [[nodiscard]] uint64_t cachedStepCount() const override { return steps.size(); }

private:
    struct MorphEntry {
        MorphStep step;
        GlyphMesh mesh;
    };

    // Empty for an unknown variant, and where the second finds no reference shape.
    [[nodiscard]] System::SmartPtr<GlyphNurbsMorpher> createMorpher() const;
    [[nodiscard]] Morphing::SurfaceList getReferenceShapes() const;
    [[nodiscard]] GlyphMesh buildMesh(const MorphStep& step);

    GlyphMorphCache& cache;
    const GlyphPairKey key;
    System::SmartPtr<GlyphNurbsMorpher> morpher;
    const bool canMorph;
    const uint64_t stepCount;
    std::vector<MorphEntry> steps; // in their order
};

} // namespace Mirath::UIEngine
