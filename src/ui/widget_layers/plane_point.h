#pragma once

// Where the ray through a point of the window meets the plane of a layer. It needs no inverse of the layer's
// matrix, so it holds for tiny layers and for flattened ones too.

#include "core/math/precise_inverse.h"
#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

struct PlanePoint {
    Vector2f local;        // NaN for a layer without area, and for a parallel ray
    bool parallel = false; // the layer is seen edge-on
    bool inFront = false;  // of the camera
};

// `point` runs from -1 to 1 over the viewport, y upwards.
[[nodiscard]] PlanePoint findPlanePoint(const Math::Matrix4d& viewProjection, const Matrix4f& world,
                                        const Math::Vector<double, 2>& point);

} // namespace Mirath::UIEngine
