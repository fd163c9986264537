/*
 * Builds the same quad of two triangles whatever the parameter and the layer's size, and tests
 * points against the same two corners.
 */
#include "ui/geometry/shapes/rect_geometry_generator.h"

#include "core/logging/log_always.h"
#include "ui/geometry/generated_geometry.h"

namespace Mirath::UIEngine {

SmartPtr<EngineModel::Geometry> RectGeometryGenerator::generate(float, const SmartPtr<Geometry>&, float,
                                                                float) {
    FlatShape shape(4, 2);
    shape.addVertex(origin, {textureRect.x, textureRect.y});
    shape.addVertex({origin.x, opposite.y}, {textureRect.x, textureRect.w});
    shape.addVertex(opposite, {textureRect.z, textureRect.w});
    shape.addVertex({opposite.x, origin.y}, {textureRect.z, textureRect.y});
    // The vertices go round the rectangle, so the triangles share the diagonal from 0 to 2 and
    // have the same winding.
    shape.addTriangle(0, 1, 2);
    shape.addTriangle(0, 2, 3);
    return shape.makeGeometry();
}

bool RectGeometryGenerator::isBelongsToGeometry(const Math::Vector2f& point) {
    Logging::logAlways(Logging::Priority::Information, "Rect Geometry generator ", "x = %f   y = %f  ",
                       double(point.x), double(point.y));
    // All four edges belong to the rectangle. A negative width or height leaves no point inside.
    return point.x >= origin.x && point.y >= origin.y && point.x <= opposite.x && point.y <= opposite.y;
}

} // namespace Mirath::UIEngine
