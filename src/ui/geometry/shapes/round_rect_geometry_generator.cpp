/*
 * Builds the filled shape as a fan around the rectangle's centre, which can cover it because the
 * outline is convex. layOut fixes the corners for this generation and for later calls of contains.
 * The vertices come from the copy it returns, so the outline's lock is not held while they are
 * made.
 */
#include "ui/geometry/shapes/round_rect_geometry_generator.h"

#include "ui/geometry/generated_geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Mirath::UIEngine {

namespace {

constexpr int mostSegments = 16383; // four times these and the centre are within reach of 16-bit indices
constexpr float smallRadius = 0.03F;
constexpr int segmentsOfSmallCorner = 4;

} // namespace

RoundRectGeometryGenerator::RoundRectGeometryGenerator(const float rect[4], int segments, float startRounding,
                                                       float endRounding)
    : outline(rect, startRounding, endRounding),
      segments(std::clamp(segments, RoundedOutline::fewestSegments, mostSegments)) {}

SmartPtr<EngineModel::Geometry>
RoundRectGeometryGenerator::generate(float parameter, const SmartPtr<Geometry>&, float height, float width) {
    const RoundedOutline::Corners corners = outline.layOut(parameter, height, width);
    // A small corner gets 4 points whatever was asked for, so the vertex count can change between
    // generations: with 10 segments, between 41 and 17.
    const int count = corners.radius < smallRadius ? segmentsOfSmallCorner : segments;

    FlatShape shape(4 * count + 1, 4 * count);
    shape.addVertex(outline.getCenter());
    for (int corner = 0; corner < 4; ++corner) {
        const Math::Vector2f& center = corners.centers[corner];
        for (int point = 0; point < count; ++point) {
            // There are at least 3 points, so the divisor is not zero. Four points lie at 0, 30,
            // 60 and 90 degrees.
            const double angle = (corner * 90.0 + point * 90.0 / (count - 1)) * std::numbers::pi / 180;
            const auto offset =
                corners.aspect.toLayer(corners.radius * std::cos(angle), corners.radius * std::sin(angle));
            shape.addVertex({float(center.x + offset.x), float(center.y + offset.y)});
        }
    }
    shape.addFan();
    return shape.makeGeometry();
}

} // namespace Mirath::UIEngine
