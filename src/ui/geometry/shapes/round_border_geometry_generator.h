#pragma once

// A band along the inside of a rounded rectangle; the corners and the band grow with the parameter. Any
// thread may use it.

#include "ui/geometry/geometry_generator.h"
#include "ui/geometry/shapes/rounded_outline.h"

namespace Mirath::UIEngine {

class RoundBorderGeometryGenerator : public GeometryGenerator {
public:
    // `rect` is x1, y1, x2, y2. A corner has 3 to 8,192 points. The roundings are the corners' diameters and
    // the borders twice the band's width, at the parameters 0 and 1, as fractions of the layer's shorter
    // side.
    RoundBorderGeometryGenerator(const float rect[4], int segments, float startRounding, float endRounding,
                                 float startBorder, float endBorder);

    using GeometryGenerator::generate;
    [[nodiscard]] SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current,
                                              float height, float width) override;
    // The hole belongs to it.
    [[nodiscard]] bool isBelongsToGeometry(const Math::Vector2f& point) override {
        return outline.contains(point);
    }

private:
    RoundedOutline outline;
    const int segments;
    const GrowingDiameter border;
};

} // namespace Mirath::UIEngine
