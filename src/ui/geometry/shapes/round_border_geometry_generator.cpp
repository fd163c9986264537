/*
 * Builds the band as a closed strip between two outlines around the same four corner centres. The
 * outline lays out its corners and hands back a copy, from which generate makes pairs of an outer
 * and an inner vertex. addBand relies on that order to join each pair to the next and the last to
 * the first.
 */
#include "ui/geometry/shapes/round_border_geometry_generator.h"

#include "ui/geometry/generated_geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Mirath::UIEngine {

namespace {

constexpr int mostSegments = 8192; // eight times these are within reach of 16-bit indices

// Even vertices are outside, odd ones inside.
void addBand(FlatShape& shape, int vertexCount) {
    const int last = vertexCount - 2;
    // Each step fills the quad between two pairs; the last quad stands apart because its indices
    // return to 0 and 1. With 24 vertices, 11 steps give 22 triangles and the closing two make 24.
    for (int outer = 0; outer < last; outer += 2) {
        shape.addTriangle(outer, outer + 1, outer + 2);
        shape.addTriangle(outer + 2, outer + 1, outer + 3);
    }
    shape.addTriangle(last, last + 1, 1);
    shape.addTriangle(0, last, 1);
}

} // namespace

RoundBorderGeometryGenerator::RoundBorderGeometryGenerator(const float rect[4], int segments,
                                                           float startRounding, float endRounding,
                                                           float startBorder, float endBorder)
    : outline(rect, startRounding, endRounding),
      segments(std::clamp(segments, RoundedOutline::fewestSegments, mostSegments)),
      border(startBorder, endBorder) {}

SmartPtr<EngineModel::Geometry> RoundBorderGeometryGenerator::generate(float parameter,
                                                                       const SmartPtr<Geometry>&,
                                                                       float height, float width) {
    const RoundedOutline::Corners corners = outline.layOut(parameter, height, width);
    // With a corner radius of 0.25 and a border of 0.1, the band is 0.05 wide and the inner radius
    // 0.2.
    const float innerRadius = corners.radius - border.getRadius(parameter);
    // Both ends of a quarter get a point: 3 segments give 0, 45 and 90 degrees. The next corner
    // starts at the same angle around its own centre, so the quad between them is the straight
    // side.
    const float degreesPerSegment = 90 / float(segments - 1);

    FlatShape shape(8 * segments, 8 * segments);
    for (int corner = 0; corner < 4; ++corner) {
        for (int point = 0; point < segments; ++point) {
            const float angle =
                (float(corner) * 90 + float(point) * degreesPerSegment) * std::numbers::pi_v<float> / 180;
            const float cosine = std::cos(angle);
            const float sine = std::sin(angle);
            for (const float radius : {corners.radius, innerRadius})
                shape.addVertex(corners.centers[corner] +
                                corners.aspect.toLayer(radius * cosine, radius * sine));
        }
    }
    addBand(shape, 8 * segments);
    return shape.makeGeometry();
}

} // namespace Mirath::UIEngine
