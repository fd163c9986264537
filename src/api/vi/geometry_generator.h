#pragma once

// What gives a layer its shape. The proxy owns it, and its body shares the engine's generator with the layers
// that use it. It is made, invalidated and ended on the UI thread; the thread that draws asks it too.

#include "api/base/base.h"
#include "api/render/geometry/geometry.h"
#include "ui/base/fwd.h"
#include "ui/geometry/geometry_generator.h"

namespace Qenx {

class GeometryGenerator : public Base {
public:
    using Native = Mirath::UIEngine::GeometryGenerator;

    // For a generator of the application's, which the engine reaches through a bridge.
    GeometryGenerator();

    // `current` is null for a layer that has no geometry yet. The result is empty for none.
    [[nodiscard]] virtual Geometry generate(float param, Geometry* current, float height, float width) = 0;
    [[nodiscard]] virtual Geometry generate(float param, Geometry* current, float height, float width,
                                            const Native::Parameters& /*parameters*/) {
        return generate(param, current, height, width);
    }
    [[nodiscard]] virtual bool isBelongsToGeometry(const Vector2f& point) = 0;

    void invalidate() const { SmartPtr<Native>(getNative())->notifyGeometryChanged(); }

    [[nodiscard]] const SmartPtr<Native>& getNative() const {
        return static_cast<EngineBody<Native>*>(getBody())->shared;
    }

protected:
    explicit GeometryGenerator(const SmartPtr<Native>& generator) {
        setBody(new EngineBody<Native>(generator));
    }
};

using GeneratorParameters = GeometryGenerator::Native::Parameters;

// One of the engine's own generators, as Java sees it.
class GeometryGeneratorHolder final : public GeometryGenerator {
public:
    explicit GeometryGeneratorHolder(const SmartPtr<Native>& generator) : GeometryGenerator(generator) {}

    [[nodiscard]] Geometry generate(float param, Geometry* current, float height, float width) override;
    [[nodiscard]] Geometry generate(float param, Geometry* current, float height, float width,
                                    const GeneratorParameters& parameters) override;
    [[nodiscard]] bool isBelongsToGeometry(const Vector2f& point) override {
        return getNative()->isBelongsToGeometry(point);
    }
};

// Empty for null.
[[nodiscard]] inline SmartPtr<GeometryGenerator::Native> toNative(const GeometryGenerator* generator) {
    return generator != nullptr ? generator->getNative() : nullptr;
}

} // namespace Qenx
