#pragma once

// A surface in space that bends into another as the parameter goes from 0 to 1, and further outside. Any
// thread may use it.

#include "core/runtime/fast_mutex.h"
#include "ui/geometry/geometry_generator.h"
#include "ui/geometry/morph/nurbs_morph.h"

namespace Mirath::UIEngine {

class NurbsMorphingGeometryGenerator : public GeometryGenerator {
public:
    using Surface = Morphing::NurbsSurface<float, 3>;

    // Copies both; neither pointer may be empty.
    NurbsMorphingGeometryGenerator(const SmartPtr<Surface>& source, const SmartPtr<Surface>& target);

    using GeometryGenerator::generate;
    // The texture coordinates are x and y of the positions. An invalid surface has no vertices.
    [[nodiscard]] SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current,
                                              float height, float width) override;
    // The whole layer hits.
    [[nodiscard]] bool isBelongsToGeometry(const Math::Vector2f& point) override;

private:
    void setSize(const Math::Vector2f& layerSize);
    [[nodiscard]] Math::Vector2f getSize();

    const Morphing::NurbsMorph<float, 3> morph;
    Math::Vector2f size;      // of the last generation, for the log
    Runtime::FastMutex mutex; // for the size
};

} // namespace Mirath::UIEngine
