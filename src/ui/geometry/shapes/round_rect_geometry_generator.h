#pragma once

// A filled rectangle whose corners get rounder with the parameter. Any thread may use it.

#include "ui/geometry/geometry_generator.h"
#include "ui/geometry/shapes/rounded_outline.h"

namespace Mirath::UIEngine {

class RoundRectGeometryGenerator : public GeometryGenerator {
public:
    // `rect` is x1, y1, x2, y2. A corner has 3 to 16,383 points. The roundings are the corners' diameters at
    // the parameters 0 and 1, as fractions of the layer's shorter side.
    RoundRectGeometryGenerator(const float rect[4], int segments, float startRounding, float endRounding);

    using GeometryGenerator::generate;
    [[nodiscard]] SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current,
                                              float height, float width) override;
    [[nodiscard]] bool isBelongsToGeometry(const Math::Vector2f& point) override {
        return outline.contains(point);
    }

private:
    RoundedOutline outline;
    const int segments;
};

} // namespace Mirath::UIEngine
