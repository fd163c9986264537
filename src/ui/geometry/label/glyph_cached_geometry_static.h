#pragma once

// The cache's entry for one glyph, the same at every progress. A key whose font is not there gives nothing.
// The cache owns it, under its lock.

#include "ui/geometry/glyphs/glyph_key.h"
#include "ui/geometry/label/glyph_cached_geometry.h"

#include <optional>

namespace Mirath::UIEngine {

class GlyphPatchBuilder;

class GlyphCachedGeometryStatic : public GlyphCachedGeometry {
public:
    explicit GlyphCachedGeometryStatic(const GlyphKey& key) : GlyphCachedGeometry(0, 0), key(key) {}

    [[nodiscard]] GlyphMesh geometryAt(const MorphStep& step) override;
    bool shapesAt(Morphing::SurfaceList& shapes, float progress) override;
    bool outlinesAt(Morphing::CurveList& outlines, float progress) override;
    [[nodiscard]] MorphStep stepFor(float) const override { return {MorphStep::fewestSteps, 0}; }
    [[nodiscard]] uint64_t cachedStepCount() const override { return 1; }

private:
    // Empty for white space, which a font may lack, and when the key's font id has no name.
    [[nodiscard]] System::SmartPtr<GlyphPatchBuilder> createPatchBuilder() const;
    void ensurePatches();
    void ensureContourCurves();

    const GlyphKey key;
    std::optional<Morphing::SurfaceList> patches;
    std::optional<Morphing::CurveList> contourCurves;
    std::optional<GlyphMesh> mesh;
};

} // namespace Mirath::UIEngine
