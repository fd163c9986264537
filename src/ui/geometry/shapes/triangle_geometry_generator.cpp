/*
 * Builds a flat shape from the three corners and tests points by the side of each edge they lie
 * on.
 */
#include "ui/geometry/shapes/triangle_geometry_generator.h"

#include "ui/geometry/generated_geometry.h"

namespace Mirath::UIEngine {

SmartPtr<EngineModel::Geometry> TriangleGeometryGenerator::generate(float, const SmartPtr<Geometry>&, float,
                                                                    float) {
    FlatShape shape(3, 1);
    shape.addVertex(a);
    shape.addVertex(b);
    shape.addVertex(c);
    shape.addTriangle(0, 1, 2);
    return shape.makeGeometry();
}

bool TriangleGeometryGenerator::isBelongsToGeometry(const Math::Vector2f& point) {
    const auto getSide = [&](const Math::Vector2f& from, const Math::Vector2f& to) {
        return (from.x - point.x) * (to.y - from.y) - (to.x - from.x) * (from.y - point.y);
    };
    const float ab = getSide(a, b);
    const float bc = getSide(b, c);
    const float ca = getSide(c, a);
    // Equal signs put the point on the same side of all three edges, and accepting both signs
    // serves either winding. A 0 lies on an edge's line, so the border counts as inside.
    return (ab >= 0 && bc >= 0 && ca >= 0) || (ab <= 0 && bc <= 0 && ca <= 0);
}

} // namespace Mirath::UIEngine
