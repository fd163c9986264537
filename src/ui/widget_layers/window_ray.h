#pragma once

// The ray through a point of the window, and where it meets the planes of layers. That takes no inverse of a
// layer's matrix, so it holds for tiny layers and for flattened ones too. A value, for any thread.

#include "core/math/precise_inverse.h"
#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

struct PlanePoint {
    Vector2f local;        // NaN for a layer without area, and for a parallel ray
    bool parallel = false; // the layer is seen edge-on
    bool inFront = false;  // of the camera
};

class WindowRay {
public:
    // `x` and `y` run from -1 to 1 over the viewport, y upwards.
    WindowRay(const Math::Matrix4d& viewProjection, double x, double y);

    [[nodiscard]] PlanePoint crossLayer(const Matrix4f& world) const;

private:
    // Planes of the world. The ray is where the first two meet.
    Math::Vector4d column; // all that appears above and below the point
    Math::Vector4d row;    // all that appears beside it
    Math::Vector4d front;  // its positive side is in front of the camera
};

} // namespace Mirath::UIEngine
