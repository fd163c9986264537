/*
 * Builds a disc as a fan of triangles around its centre and answers whether a point lies in it.
 * generate stores the layer's ratio and goes on with a copy, so the lock is not held while
 * vertices are made. Hit tests use the stored ratio, which is 1 until a generation brings another.
 */
#include "ui/geometry/shapes/circle_geometry_generator.h"

#include "ui/geometry/generated_geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Mirath::UIEngine {

namespace {

constexpr int fewestSegments = 5;
constexpr int mostSegments = 65535; // with the centre, all that 16-bit indices reach

} // namespace

CircleGeometryGenerator::CircleGeometryGenerator(const Math::Vector2f& center, int segmentCount, float radius)
    : center(center), radius(radius), segmentCount(std::clamp(segmentCount, fewestSegments, mostSegments)) {}

SmartPtr<EngineModel::Geometry> CircleGeometryGenerator::generate(float parameter, const SmartPtr<Geometry>&,
                                                                  float height, float width) {
    const AspectRatio ratio = updateAspectRatio(height, width);
    // A radius of 0.5 shows as 0.75 at parameter 1.5 and stops at 1 from parameter 2 on; a
    // negative product collapses the disc into its centre.
    const float shownRadius = std::clamp(parameter * radius, 0.0F, 1.0F);
    const float degreesPerSegment = 360 / float(segmentCount);

    FlatShape shape(segmentCount + 1, segmentCount);
    shape.addVertex(center);
    // The rim stops one step short of the full turn: 5 segments give 0, 72, 144, 216 and 288
    // degrees, and the fifth triangle closes it.
    for (int i = 0; i < segmentCount; ++i) {
        const double angle = float(i) * degreesPerSegment * std::numbers::pi_v<float> / 180;
        shape.addVertex(center + ratio.toLayer(float(shownRadius * std::cos(angle)),
                                               float(shownRadius * std::sin(angle))));
    }
    shape.addFan();
    return shape.makeGeometry();
}

bool CircleGeometryGenerator::isBelongsToGeometry(const Math::Vector2f& point) {
    const Runtime::LockGuard lock(mutex);
    return aspectRatio.isInCircle(point - center, radius);
}

AspectRatio CircleGeometryGenerator::updateAspectRatio(float height, float width) {
    const Runtime::LockGuard lock(mutex);
    aspectRatio.update(height, width);
    return aspectRatio;
}

} // namespace Mirath::UIEngine
