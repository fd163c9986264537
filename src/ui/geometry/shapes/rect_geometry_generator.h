#pragma once

// A rectangle along the axes that shows a rectangle of the texture. It never changes, so any thread may use
// it.

#include "ui/geometry/geometry_generator.h"

namespace Mirath::UIEngine {

class RectGeometryGenerator : public GeometryGenerator {
public:
    // `textureRect` holds the texture coordinates at the origin and at the opposite corner.
    RectGeometryGenerator(const Math::Vector2f& origin, const Math::Vector4f& textureRect, float width,
                          float height)
        : origin(origin), opposite(origin.x + width, origin.y + height), textureRect(textureRect) {}

    using GeometryGenerator::generate;
    [[nodiscard]] SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current,
                                              float height, float width) override;
    [[nodiscard]] bool isBelongsToGeometry(const Math::Vector2f& point) override;

private:
    const Math::Vector2f origin;
    const Math::Vector2f opposite;
    const Math::Vector4f textureRect;
};

} // namespace Mirath::UIEngine
