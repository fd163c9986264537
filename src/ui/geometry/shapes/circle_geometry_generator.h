#pragma once

// A disc that grows with the parameter and is round in pixels. Any thread may use it.

#include "core/runtime/fast_mutex.h"
#include "ui/geometry/geometry_generator.h"
#include "ui/geometry/shapes/aspect_ratio.h"

namespace Mirath::UIEngine {

class CircleGeometryGenerator : public GeometryGenerator {
public:
    // 5 to 65,535 segments.
    CircleGeometryGenerator(const Math::Vector2f& center, int segmentCount, float radius);

    using GeometryGenerator::generate;
    [[nodiscard]] SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current,
                                              float height, float width) override;
    // With the full radius, whatever the parameter was.
    [[nodiscard]] bool isBelongsToGeometry(const Math::Vector2f& point) override;

private:
    [[nodiscard]] AspectRatio updateAspectRatio(float height, float width);

    const Math::Vector2f center;
    const float radius;
    const int segmentCount;
    AspectRatio aspectRatio;  // of the last generation
    Runtime::FastMutex mutex; // for the ratio
};

} // namespace Mirath::UIEngine
