// How outlines and curves become segments.

#include "ui/geometry/glyphs/glyph_contours.h"
#include "ui/geometry/nurbs/shape_building.h"

#include <cmath>
#include <optional>

namespace Mirath::UIEngine {

using Math::Vector2f;
using Morphing::CurvePtr;
using Morphing::NurbsCurve;

namespace {

// A run without segments gets no entry.
void endRun(std::vector<std::size_t>& ends, std::size_t segmentCount) {
    // The last entry plus one is how many segments earlier runs cover. With ends {3}, a count of 4
    // adds nothing, while a count of 6 adds index 5.
    if (segmentCount > (ends.empty() ? 0 : ends.back() + 1))
        ends.push_back(segmentCount - 1);
}

// In font units.
CurvePtr makeSegment(const Vector2f& start, const std::optional<Vector2f>& control, const Vector2f& end) {
    constexpr float units = GlyphContours::unitsPerCoordinate;
    return control ? Morphing::makeQuadraticSegment(start / units, *control / units, end / units)
                   : Morphing::makeLine(start / units, end / units);
}

// With each inner knot as often as the degree, every span is a Bézier curve of its own.
void decompose(NurbsCurve& curve) {
    const Morphing::NurbsBasisFunc& basis = curve.basis();
    std::vector<float> missing;
    for (const float knot : basis.distinctKnots()) {
        // Knots that already reach the degree are left out, which also keeps the unsigned
        // subtraction from wrapping. A simple inner knot of a quadratic curve is inserted once
        // more.
        if (const std::size_t present = basis.multiplicity(knot); present < basis.degree())
            missing.insert(missing.end(), basis.degree() - present, knot);
    }
    curve.insertKnots(missing);
}

// A quadratic piece that is straight becomes a line.
CurvePtr takePiece(const NurbsCurve& curve, std::size_t first) {
    const std::size_t order = curve.order();
    const Vector2f* const points = &curve.controlPoints()[first];
    const float* const weights = &curve.weights()[first];
    // The cross product is twice the area of the triangle of the three control points, so near
    // zero the middle point adds no bend and is dropped.
    if (order == 3 && std::abs(cross(points[1] - points[0], points[2] - points[0])) < 0.0001F)
        return Morphing::makeLine(points[0], points[2]);
    return CurvePtr(new NurbsCurve({points, points + order}, {weights, weights + order}, order));
}

} // namespace

void GlyphContours::readSimpleGlyph(const Image::TtfGlyph& glyph) {
    bounds = {Vector2f(glyph.xMin, glyph.yMin) / unitsPerCoordinate,
              Vector2f(glyph.xMax, glyph.yMax) / unitsPerCoordinate};
    std::size_t first = 0;
    for (const std::size_t last : glyph.endPtsOfContours) {
        // A contour of a single point has no segment to draw, but the next one must still begin
        // behind it.
        if (first < last)
            readContour(glyph, first, last);
        endRun(contourEnds, segments.size());
        first = last + 1;
    }
    endRun(groupEnds, segments.size());
}

// Between two points off the curve, their middle lies on it.
void GlyphContours::readContour(const Image::TtfGlyph& glyph, std::size_t first, std::size_t last) {
    const auto getPoint = [&](std::size_t i) {
        return Vector2f(glyph.xCoordinates[i], glyph.yCoordinates[i]);
    };
    const auto isOnCurve = [&](std::size_t i) {
        return glyph.flags[i].has(Image::TtfPointFlags::ON_CURVE_POINT);
    };
    // When only the last point is on the curve, the loop ends by drawing to it, so the pen is back
    // at the start and nothing is left to close.
    const Vector2f start = isOnCurve(first)  ? getPoint(first)
                           : isOnCurve(last) ? getPoint(last)
                                             : (getPoint(first) + getPoint(last)) * 0.5F;
    Vector2f pen = start;
    std::optional<Vector2f> control;
    const auto drawTo = [&](const Vector2f& end) {
        appendSegmentRecord(makeSegment(pen, control, end));
        pen = end;
        control.reset();
    };

    // A first point on the curve is already the pen; one off the curve still has to be read as a
    // control point.
    for (std::size_t i = isOnCurve(first) ? first + 1 : first; i <= last; ++i) {
        if (isOnCurve(i)) {
            drawTo(getPoint(i));
            continue;
        }
        // Controls at (0, 100) and (100, 100) end a segment at (50, 100), and the second then
        // bends the next segment.
        if (control)
            drawTo((*control + getPoint(i)) * 0.5F);
        control = getPoint(i);
    }
    // A control still waiting bends the closing segment; otherwise a line closes the contour,
    // unless the pen is already at the start.
    if (control || pen != start)
        drawTo(start);
}

void GlyphContours::splitCurves(const Morphing::CurveList& closedCurves) {
    for (const CurvePtr& curve : closedCurves) {
        if (!curve->isValid())
            continue;
        // Starting from the first curve's own bounds keeps the previous value of the bounds out of
        // the result.
        if (segments.empty())
            bounds = curve->controlBounds();
        bounds.include(curve->controlBounds());
        splitCurve(*curve);
        endRun(contourEnds, segments.size());
    }
    endRun(groupEnds, segments.size());
}

// Not by splitting one piece off after the other: each split scales the knots, and close ones would merge.
void GlyphContours::splitCurve(NurbsCurve curve) {
    decompose(curve);
    const std::vector<float>& knots = curve.knots();
    const std::size_t degree = curve.basis().degree();
    // Quadratic knots 0 0 0 1 1 2 2 2 give pieces at control points 0 and 2; the empty span
    // between the two equal inner knots is skipped.
    for (std::size_t span = degree; span < curve.controlPoints().size(); ++span) {
        if (knots[span] < knots[span + 1])
            appendSegmentRecord(takePiece(curve, span - degree));
    }
}

} // namespace Mirath::UIEngine
