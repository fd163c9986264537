/*
 * Builds morph objects for pairs of shapes when a result is first asked for, and turns their
 * shapes at a local progress into filled surfaces. The morph objects are built with the path and
 * the approximator set at that time, so setting either one drops them, and the next call of
 * `morph` builds them again from the kept pairs.
 */
#include "ui/geometry/label/nurbs_morph_span.h"

#include "ui/geometry/glyphs/glyph_patch_builder.h"

#include <algorithm>

namespace Mirath::UIEngine {
namespace {

using Morphing::CurveList;
using Morphing::SurfaceList;

// NaN counts as 0.
float clampToUnit(float value) {
    return value > 0 ? std::min(value, 1.0F) : 0;
}

SurfaceList filled(SurfaceList surfaces) {
    return surfaces;
}

SurfaceList filled(const CurveList& outlines) {
    return fillContours(outlines);
}

} // namespace

NurbsMorphSpan::NurbsMorphSpan(float from, float to) : start(clampToUnit(from)), end(clampToUnit(to)) {}

float NurbsMorphSpan::localProgress(float progress) const {
    // The comparison keeps 0 / 0 out. A span from 0.5 to 1 turns 0.75 into 0.5.
    return start == end ? 0 : clampToUnit((progress - start) / (end - start));
}

void NurbsMorphSpan::setPath(const PathPtr& path) {
    morphPath = path;
    resetMorphs();
}

void NurbsMorphSpan::setApproximator(const ApproximatorPtr& approximator) {
    pointApproximator = approximator;
    resetMorphs();
}

template <typename Morph>
NurbsMorphSpanOf<Morph>::NurbsMorphSpanOf(const std::vector<ShapePtr>& sources,
                                          const std::vector<ShapePtr>& targets, float from, float to)
    : NurbsMorphSpan(from, to) {
    for (std::size_t i = 0; i < std::min(sources.size(), targets.size()); ++i)
        pairs.emplace_back(sources[i], targets[i]);
}

template <typename Morph>
bool NurbsMorphSpanOf<Morph>::prepareMorphs() {
    morphs.reserve(pairs.size());
    // The count of morphs built so far is also the index of the next pair. The test for a path and
    // an approximator stands inside the loop, so a span without pairs succeeds without them.
    while (morphs.size() < pairs.size()) {
        if (!path() || !approximator())
            return false;
        const auto& [source, target] = pairs[morphs.size()];
        morphs.emplace_back(*source, *target, *path(), approximator());
    }
    return true;
}

template <typename Morph>
bool NurbsMorphSpanOf<Morph>::morph(SurfaceList& out, float progress) {
    if (!prepareMorphs())
        return false;
    std::vector<ShapePtr> shapes;
    shapes.reserve(morphs.size());
    for (const Morph& pair : morphs)
        shapes.emplace_back(new typename Morph::Shape(pair.morph(progress)));
    // The type of the list picks the overload: surfaces pass through, outlines are filled as one
    // set.
    out = filled(std::move(shapes));
    return true;
}

template class NurbsMorphSpanOf<Morphing::NurbsCurveMorph>;
template class NurbsMorphSpanOf<Morphing::NurbsMorph<float, 2>>;

} // namespace Mirath::UIEngine
