#pragma once

// Hands out one geometry, which it shares with the application that built it. No point lies on it. It never
// changes, so any thread may use it.

#include "ui/geometry/geometry_generator.h"

namespace Mirath::UIEngine {

class StaticGeometryGenerator : public GeometryGenerator {
public:
    explicit StaticGeometryGenerator(const SmartPtr<Geometry>& geometry) : geometry(geometry) {}

    using GeometryGenerator::generate;
    [[nodiscard]] SmartPtr<Geometry> generate(float, const SmartPtr<Geometry>&, float, float) override {
        return geometry;
    }
    [[nodiscard]] bool isBelongsToGeometry(const Math::Vector2f&) override { return false; }

private:
    const SmartPtr<Geometry> geometry;
};

} // namespace Mirath::UIEngine
