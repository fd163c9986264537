#pragma once

// The closed contours of a shape, both as short segments and as one curve each. Coordinates are font units
// divided by 100, with y upwards. A plain value inside a patch builder.

#include "import/font/ttf_glyph.h"
#include "ui/geometry/nurbs/nurbs_curve.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace Mirath::UIEngine {

enum class ContourDirection : uint32_t { Clockwise = 0, CounterClockwise = 1 };

// Where a segment ends, seen from its start. Each quadrant begins after an axis and includes the next.
enum class ChordQuadrant : uint32_t { Up = 0, Left = 1, Down = 2, Right = 3, Degenerate = 4 };

[[nodiscard]] ChordQuadrant chordQuadrant(const Morphing::NurbsCurve& curve);

// Positive when `b` lies counter-clockwise of `a`.
[[nodiscard]] inline float cross(const Math::Vector2f& a, const Math::Vector2f& b) {
    return a.x * b.y - a.y * b.x;
}

// A line or a quadratic Bézier curve.
struct ContourSegment {
    static constexpr float noExtremumOfQuadratic = 111.111F;
    static constexpr float noExtremumOfLine = -111.111F;

    // The curve is valid.
    explicit ContourSegment(const Morphing::CurvePtr& curve);

    [[nodiscard]] const Math::Vector2f& start() const { return curve->controlPoints().front(); }
    [[nodiscard]] const Math::Vector2f& end() const { return curve->controlPoints().back(); }

    Morphing::CurvePtr curve;
    ChordQuadrant quadrant;
    float chordLength;
    float extremumParameter; // where y turns; on the segment only when strictly between 0 and 1
};

class GlyphContours {
public:
    static constexpr float unitsPerCoordinate = 100;
    static constexpr float startTolerance = 0.0001F;

    // Reading. Each call makes one group: contours that are filled together, by the even-odd rule.
    void readSimpleGlyph(const Image::TtfGlyph& glyph);
    void splitCurves(const Morphing::CurveList& closedCurves);

    // The analysis of what was read, in this order.
    void computeContourDirections();
    // Each curve runs counter-clockwise from the lowest start of a segment, at the pace of the chords.
    void joinContours();
    // Afterwards no segment turns in y.
    void splitAtExtrema();

    std::vector<ContourSegment> segments;
    std::vector<std::size_t> contourEnds; // the last segment of each contour
    std::vector<std::size_t> groupEnds;   // and of each group
    std::vector<ContourDirection> contourDirections;
    Morphing::CurveList contourCurves;
    Morphing::ControlBounds<2> bounds;

private:
    void readContour(const Image::TtfGlyph& glyph, std::size_t first, std::size_t last);
    void splitCurve(Morphing::NurbsCurve curve);
    void appendSegmentRecord(const Morphing::CurvePtr& curve) { segments.emplace_back(curve); }
};

// The runs of segments that end at these indices.
[[nodiscard]] std::vector<std::span<const ContourSegment>>
getRuns(const std::vector<ContourSegment>& segments, const std::vector<std::size_t>& ends);

} // namespace Mirath::UIEngine
