#pragma once

// Turns the outline of a glyph, or the closed curves of one step of a morph, into planar patches: the
// material that labels morph and tessellate. A short-lived object of one thread.

#include "core/system/non_copyable.h"
#include "ui/geometry/glyphs/glyph_contours.h"
#include "ui/geometry/glyphs/glyph_key.h"
#include "ui/geometry/nurbs/nurbs_surface.h"

namespace Mirath::UIEngine {

class GlyphPatchBuilder : private System::NonCopyable {
public:
    // The simple glyphs of a character, each in its place. `fillMode` is a GlyphStyle.
    GlyphPatchBuilder(const std::vector<Image::TtfGlyph>& outline, uint32_t fillMode);
    // Fills what the curves enclose together, by the even-odd rule.
    explicit GlyphPatchBuilder(const Morphing::CurveList& closedCurves);

    [[nodiscard]] const GlyphContours& getContours() const { return contours; }

    void buildPatches();
    [[nodiscard]] const Morphing::SurfaceList& getPatches() const { return patches; }

private:
    enum class BuildMode {
        Glyph,        // made once and morphed later: worth making neighbours share whole edges
        MorphedCurves // drawn as they are
    };

    void analyze();
    [[nodiscard]] Morphing::CurvePtr makeReferenceCurve() const;
    void sweepContours();
    void sweepSegments();
    void addWalls();
    void fillGroups();

    const uint32_t fillMode;
    const BuildMode buildMode;
    const Math::Vector2f offset{0, 0};         // from a contour to the far end of its wall
    const Math::Vector2f referenceScale{1, 1}; // of what is swept
    GlyphContours contours;
    Morphing::SurfaceList patches;
};

// The patches of a builder for these curves.
[[nodiscard]] Morphing::SurfaceList fillContours(const Morphing::CurveList& closedCurves);

} // namespace Mirath::UIEngine
