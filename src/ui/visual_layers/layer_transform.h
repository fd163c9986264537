#pragma once

// How a layer's properties become its matrix. Widget layers and visual layers both compose it here, so that
// hit tests and the picture cannot differ. Plain values.

#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

// Scales about one pivot, turns about another, then moves. The pivots are points of the layer.
struct LayerTransform {
    Vector3f position;
    Vector3f scale{1, 1, 1};
    Vector3f scalePivot;
    Quaternionf rotation = Quaternionf::identity(); // of any length
    Vector3f rotationPivot;
    Matrix4f matrix = Matrix4f::identity();

    // Makes `matrix` from the other five.
    void compose();
};

// The point that a pivot stands for: its x and y are fractions of the layer's size.
[[nodiscard]] inline Vector3f getPivotOffset(const Vector3f& pivot, const Vector2f& size) {
    return {pivot.x * size.x, pivot.y * size.y, pivot.z};
}

} // namespace Mirath::UIEngine
