#pragma once

// An entry of the glyph cache: one glyph at rest, or the morph between two. It makes its shapes and meshes
// when they are first asked for and keeps them. The cache owns it, and the cache's lock guards it.

#include "core/system/non_copyable.h"
#include "ui/geometry/glyphs/glyph_mesh.h"
#include "ui/geometry/glyphs/morph_step.h"
#include "ui/geometry/nurbs/nurbs_curve.h"

namespace Mirath::UIEngine {

class GlyphCachedGeometry : private System::NonCopyable {
public:
    virtual ~GlyphCachedGeometry() = default;

    [[nodiscard]] virtual GlyphMesh geometryAt(const MorphStep& step) = 0;
    // Both replace the list, or answer false and leave it alone.
    virtual bool shapesAt(Morphing::SurfaceList& shapes, float progress) = 0;
    virtual bool outlinesAt(Morphing::CurveList& outlines, float progress) = 0;
    [[nodiscard]] virtual MorphStep stepFor(float progress) const = 0;
    [[nodiscard]] virtual uint64_t cachedStepCount() const = 0;

protected:
    // The levels 0, 1 and 2 stand for 1, 2 and 4 steps.
    GlyphCachedGeometry(uint32_t tessellationLevelU, uint32_t tessellationLevelV)
        : stepsU(tessellationLevelU <= 2 ? 1U << tessellationLevelU : 2),
          stepsV(tessellationLevelV <= 2 ? 1U << tessellationLevelV : 1) {}

    [[nodiscard]] GlyphMesh tessellate(const Morphing::SurfaceList& shapes) const {
        return tessellateGlyphSurfaces(shapes, stepsU, stepsV);
    }

private:
    const unsigned stepsU;
    const unsigned stepsV;
};

} // namespace Mirath::UIEngine
