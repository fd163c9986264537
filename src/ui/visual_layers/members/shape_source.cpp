/*
 * Gets the layer's geometry from its generator, with the pose weights where there are any, and
 * turns a null result into an exception.
 */
#include "ui/visual_layers/members/shape_source.h"

#include "ui/base/exception.h"
#include "ui/geometry/geometry_generator.h"

namespace Mirath::UIEngine {

SmartPtr<EngineModel::Geometry> ShapeSource::generate(float parameter, const SmartPtr<Geometry>& current,
                                                      const Vector2f& size) const {
    // The generator must be set by now, and it takes the height before the width.
    SmartPtr<Geometry> generated = poseParams
                                       ? generator->generate(parameter, current, size.y, size.x, *poseParams)
                                       : generator->generate(parameter, current, size.y, size.x);
    if (!generated)
        throw Exception("VisualLayer: Generated geometry is null");
    return generated;
}

} // namespace Mirath::UIEngine
