#pragma once

// One triangle, of either winding. It never changes, so any thread may use it.

#include "ui/geometry/geometry_generator.h"

namespace Mirath::UIEngine {

class TriangleGeometryGenerator : public GeometryGenerator {
public:
    TriangleGeometryGenerator(const Math::Vector2f& a, const Math::Vector2f& b, const Math::Vector2f& c)
        : a(a), b(b), c(c) {}

    using GeometryGenerator::generate;
    [[nodiscard]] SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current,
                                              float height, float width) override;
    [[nodiscard]] bool isBelongsToGeometry(const Math::Vector2f& point) override;

private:
    const Math::Vector2f a;
    const Math::Vector2f b;
    const Math::Vector2f c;
};

} // namespace Mirath::UIEngine
