/*
 * Picks one span from each group for the given progress, gives it a path and an approximator if it
 * lacks them, and joins the surfaces of the picked spans into one list. The groups come from the
 * match strategy, in order or through a reference. They stay with the morpher, so a span's morph
 * objects serve later calls too.
 */
#include "ui/geometry/label/nurbs_morpher.h"

#include "ui/geometry/label/nurbs_morph_match_strategy.h"

#include <algorithm>

namespace Mirath::UIEngine {

using Morphing::CurveList;
using Morphing::SurfaceList;

SurfaceList NurbsMorpher::morph(float progress) {
    SurfaceList result;
    SurfaceList shapes;
    for (const MorphGroup& group : groups) {
        if (group.empty())
            continue;
        // The search leaves out the last span, so a miss ends on that span and not past the end;
        // this needs a group that isn't empty. Where two spans meet, as [0, 0.5] and [0.5, 1] do
        // at 0.5, the earlier one wins.
        NurbsMorphSpan& span = **std::find_if(
            group.begin(), group.end() - 1, [progress](const auto& each) { return each->covers(progress); });
        // Set only when missing, since setting a path drops the span's morph objects.
        if (!span.path())
            span.setPath(defaultInterpolators());
        if (!span.approximator())
            span.setApproximator(defaultApproximator());
        if (span.morph(shapes, span.localProgress(progress)))
            result.insert(result.end(), shapes.begin(), shapes.end());
    }
    return result;
}

// The defaults are never destroyed: a render thread may still be morphing while the process exits.
NurbsMorphSpan::PathPtr NurbsMorpher::defaultInterpolators() const {
    using Path = Morphing::MorphPath<float, 2>;
    static const auto* const path = new NurbsMorphSpan::PathPtr(new Path(Path::linear()));
    return *path;
}

NurbsMorphSpan::ApproximatorPtr NurbsMorpher::defaultApproximator() const {
    static const auto* const approximator =
        new NurbsMorphSpan::ApproximatorPtr(new Morphing::OnePathApproximator<float, 2>);
    return *approximator;
}

GlyphNurbsMorpher::GlyphNurbsMorpher(const SurfaceList& from, const SurfaceList& to)
    : NurbsMorpher(NurbsMorphMatchStrategy(from, to).matchInOrder()) {}

GlyphNurbsMorpher::GlyphNurbsMorpher(const SurfaceList& from, const SurfaceList& to,
                                     const Morphing::SurfacePtr& reference, float split)
    : NurbsMorpher(NurbsMorphMatchStrategy(from, to).match(reference, split)) {}

GlyphNurbsMorpher::GlyphNurbsMorpher(const CurveList& from, const CurveList& to)
    : NurbsMorpher(NurbsMorphMatchStrategy(from, to).matchInOrder()) {}

} // namespace Mirath::UIEngine
