/*
 * Takes a shape from contours to patches. Both constructors read their input into the contours and
 * analyse it at once, so the patches can be built right after. Building clears the old patches and
 * then, by fill mode, sweeps a small curve along the contours or segments, or fills the groups,
 * with walls added first when extruding. Filling finds scan levels, intersects them with the
 * segments, turns the sorted rows into cells and the cells into patches, which are then joined.
 */
#include "ui/geometry/glyphs/glyph_patch_builder.h"

#include "ui/geometry/glyphs/glyph_patches.h"
#include "ui/geometry/nurbs/curve_editing.h"
#include "ui/geometry/nurbs/shape_building.h"

namespace Mirath::UIEngine {

using Morphing::CurvePtr;
using Morphing::Direction;
using Morphing::SurfaceList;

namespace {

constexpr int mostSplitPasses = 64; // real glyphs need fewer than ten

// Upright, of height 1 and about the origin.
CurvePtr makeEdgeOnCircle() {
    const CurvePtr circle = Morphing::makeArc(0.5F, 6.2831855F, 0);
    // Almost a quarter turn about the y axis shrinks the width of the circle to about 0.0001,
    // while its height stays 1.
    Morphing::rotateCurveAboutAxis(*circle, {0, 1, 0}, {}, 1.5707F);
    return circle;
}

SurfaceList shareWholeEdges(SurfaceList patches) {
    // Each pass judges the corners as they were when it began, so a junction made by a split is
    // only seen by the next pass. The limit ends the loop even if passes keep splitting.
    for (int pass = 0; pass < mostSplitPasses; ++pass) {
        if (!splitAtTJunctions(patches))
            break;
    }
    return joinPatchChains(joinPatchChains(patches, Direction::V), Direction::U);
}

} // namespace

GlyphPatchBuilder::GlyphPatchBuilder(const std::vector<Image::TtfGlyph>& outline, uint32_t fillMode)
    : fillMode(fillMode), buildMode(BuildMode::Glyph) {
    // Each glyph becomes a group of its own, so parts that overlap do not cut holes into each
    // other.
    for (const Image::TtfGlyph& glyph : outline)
        contours.readSimpleGlyph(glyph);
    analyze();
}

GlyphPatchBuilder::GlyphPatchBuilder(const Morphing::CurveList& closedCurves)
    : fillMode(GlyphStyle::Filled), buildMode(BuildMode::MorphedCurves) {
    contours.splitCurves(closedCurves);
    analyze();
}

void GlyphPatchBuilder::analyze() {
    contours.computeContourDirections();
    contours.joinContours();
    // Filling depends on this step: a side is cut from a segment by looking only at which end is
    // higher, which needs segments that do not turn in y.
    contours.splitAtExtrema();
}

void GlyphPatchBuilder::buildPatches() {
    patches.clear();
    switch (fillMode) {
    case GlyphStyle::SweptContours:
    case GlyphStyle::Outlined:
        sweepContours();
        break;
    case GlyphStyle::SweptSegments:
        sweepSegments();
        break;
    case GlyphStyle::Extruded:
        addWalls();
        fillGroups();
        break;
    default:
        fillGroups();
    }
}

CurvePtr GlyphPatchBuilder::makeReferenceCurve() const {
    const CurvePtr curve =
        fillMode == GlyphStyle::Outlined ? Morphing::makeLine({0, -0.5F}, {0, 0.5F}) : makeEdgeOnCircle();
    curve->mapPoints([this](const Math::Vector2f& point) { return point * referenceScale; });
    return curve;
}

void GlyphPatchBuilder::sweepContours() {
    const CurvePtr referenceCurve = makeReferenceCurve();
    for (const CurvePtr& contour : contours.contourCurves)
        Morphing::addSweptStroke(patches, *referenceCurve, *contour);
}

void GlyphPatchBuilder::sweepSegments() {
    const CurvePtr referenceCurve = makeReferenceCurve();
    for (const ContourSegment& segment : contours.segments)
        Morphing::addSweptStroke(patches, *referenceCurve, *segment.curve);
}

void GlyphPatchBuilder::addWalls() {
    for (const CurvePtr& contour : contours.contourCurves) {
        // A copy is moved, as the contour itself is still the other edge of the wall.
        Morphing::NurbsCurve shifted = *contour;
        shifted.translate(offset);
        patches.push_back(Morphing::ruledSurface(*contour, shifted, 0));
    }
}

void GlyphPatchBuilder::fillGroups() {
    // Collected over all groups, so that patches of different groups can be joined too.
    SurfaceList cellPatches;
    for (const SegmentGroup group : getRuns(contours.segments, contours.groupEnds)) {
        std::vector<ScanRow> rows = intersectScanLevels(group, collectScanLevels(group), contours.bounds);
        sortRows(group, rows);
        buildCellPatches(group, buildSlabCells(rows), cellPatches);
    }
    SurfaceList filling = joinPatchChains(cellPatches, Direction::V);
    if (buildMode == BuildMode::Glyph)
        filling = shareWholeEdges(filling);
    patches.insert(patches.end(), filling.begin(), filling.end());
}

SurfaceList fillContours(const Morphing::CurveList& closedCurves) {
    GlyphPatchBuilder builder(closedCurves);
    builder.buildPatches();
    return builder.getPatches();
}

} // namespace Mirath::UIEngine
