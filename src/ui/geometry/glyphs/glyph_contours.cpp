/*
 * Works on glyph outlines stored as one flat list of curve segments, with contours and groups
 * marked by the index of their last segment. It finds which way each contour turns, joins its
 * segments into one counter-clockwise curve, and splits segments at their vertical extrema.
 * computeContourDirections must run before joinContours, which reads its results by contour index.
 */
#include "ui/geometry/glyphs/glyph_contours.h"

#include "ui/geometry/nurbs/curve_editing.h"

#include <utility>

namespace Mirath::UIEngine {

using Math::Vector2f;
using Morphing::CurvePtr;
using Morphing::NurbsCurve;

namespace {

using Contour = std::span<const ContourSegment>;

float findExtremum(const std::vector<Vector2f>& points) {
    if (points.size() != 3)
        return ContourSegment::noExtremumOfLine;
    // The parameter where the y derivative of a quadratic Bézier curve is zero. Heights 0, 3, 2
    // give a bend of -4 and -3 / -4 = 0.75. It can lie outside 0 to 1: heights 0, 1, 3 give -1.
    const float bend = points[0].y - 2 * points[1].y + points[2].y;
    return bend == 0 ? ContourSegment::noExtremumOfQuadratic : (points[0].y - points[1].y) / bend;
}

// Twice the signed area of the polygon of all control points.
float measureArea(Contour contour) {
    // Measuring from the first point keeps the products small, and an edge back to that point
    // would add nothing.
    const Vector2f origin = contour.front().start();
    float area = 0;
    for (const ContourSegment& segment : contour) {
        const std::vector<Vector2f>& points = segment.curve->controlPoints();
        for (std::size_t i = 1; i < points.size(); ++i)
            area += cross(points[i - 1] - origin, points[i] - origin);
    }
    return area;
}

std::size_t findLowestStart(Contour contour) {
    std::size_t lowest = 0;
    for (std::size_t i = 1; i < contour.size(); ++i) {
        // A later start must be lower by more than the tolerance, so among nearly equal ones the
        // earlier stays.
        if (contour[lowest].start().y - contour[i].start().y > GlyphContours::startTolerance)
            lowest = i;
    }
    return lowest;
}

CurvePtr joinSegments(Contour contour) {
    const std::size_t lowest = findLowestStart(contour);
    CurvePtr joined(new NurbsCurve(*contour[lowest].curve));
    float length = contour[lowest].chordLength;
    for (std::size_t i = 1; i < contour.size(); ++i) {
        const ContourSegment& next = contour[(lowest + i) % contour.size()];
        // Each part gets a share of the parameter by chord length: chords of 3 and 1 meet at 0.75.
        const float joint = length / (length + next.chordLength);
        // Where one of the two is too short to get a share of the parameter, the other stands for both.
        if (!Morphing::joinCurves(*joined, *next.curve, joined, joint) && next.chordLength > length)
            *joined = *next.curve;
        length += next.chordLength;
    }
    return joined;
}

} // namespace

// Each quadrant includes just one of its two axes, so no chord fits two: (0, 3) is Up and (3, 0)
// is Right. A chord of zero length is Degenerate.
ChordQuadrant chordQuadrant(const NurbsCurve& curve) {
    if (!curve.isValid())
        return ChordQuadrant::Degenerate;
    const Vector2f chord = curve.controlPoints().back() - curve.controlPoints().front();
    if (chord.x >= 0 && chord.y > 0)
        return ChordQuadrant::Up;
    if (chord.x < 0 && chord.y >= 0)
        return ChordQuadrant::Left;
    if (chord.x <= 0 && chord.y < 0)
        return ChordQuadrant::Down;
    return chord.x > 0 && chord.y <= 0 ? ChordQuadrant::Right : ChordQuadrant::Degenerate;
}

ContourSegment::ContourSegment(const CurvePtr& curve)
    : curve(curve),
      quadrant(chordQuadrant(*curve)),
      chordLength(Math::length(end() - start())),
      extremumParameter(findExtremum(curve->controlPoints())) {}

// `ends` holds inclusive indices: {3, 7} gives segments 0 to 3 and 4 to 7. The runs are views into
// `segments` and end with any change to it.
std::vector<Contour> getRuns(const std::vector<ContourSegment>& segments,
                             const std::vector<std::size_t>& ends) {
    std::vector<Contour> runs;
    std::size_t first = 0;
    for (const std::size_t last : ends) {
        runs.push_back(Contour(segments).subspan(first, last + 1 - first));
        first = last + 1;
    }
    return runs;
}

void GlyphContours::computeContourDirections() {
    for (const Contour contour : getRuns(segments, contourEnds))
        contourDirections.push_back(measureArea(contour) < 0 ? ContourDirection::Clockwise
                                                             : ContourDirection::CounterClockwise);
}

void GlyphContours::joinContours() {
    const std::vector<Contour> contours = getRuns(segments, contourEnds);
    for (std::size_t i = 0; i < contours.size(); ++i) {
        contourCurves.push_back(joinSegments(contours[i]));
        if (contourDirections[i] != ContourDirection::CounterClockwise)
            contourCurves.back()->reverse();
    }
}

void GlyphContours::splitAtExtrema() {
    std::vector<std::size_t> lastPieces; // of each segment as it was
    CurvePtr before;
    CurvePtr after;
    // The old list is moved out, so `segments` can be refilled during the loop.
    for (const ContourSegment& segment : std::exchange(segments, {})) {
        if (Morphing::splitCurve(*segment.curve, before, after, segment.extremumParameter)) {
            appendSegmentRecord(before);
            appendSegmentRecord(after);
        } else {
            segments.push_back(segment);
        }
        lastPieces.push_back(segments.size() - 1);
    }
    // Both lists hold segment indices and must follow the split. If the second of three segments
    // is split, `lastPieces` is {0, 2, 3}, and an end of 1 becomes 2.
    for (std::vector<std::size_t>* ends : {&contourEnds, &groupEnds}) {
        for (std::size_t& end : *ends)
            end = lastPieces[end];
    }
}

} // namespace Mirath::UIEngine
