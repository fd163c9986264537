#pragma once

// A camera layer has its projection twice, as a matrix and as eight parameters. These are the ways from one
// to the other, for the widget side and the visual side alike.

#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

// What a kind of projection does not use is NaN.
struct ProjectionParameters {
    float fovY = 0;
    float aspect = 0;
    float left = 0;
    float right = 0;
    float top = 0;
    float bottom = 0;
    float zNear = 0;
    float zFar = 0;

    // Exactly, and NaN equals NaN.
    [[nodiscard]] bool operator==(const ProjectionParameters& other) const;
};

[[nodiscard]] inline bool isPerspective(const Matrix4f& projection) {
    return projection[14] != 0;
}

[[nodiscard]] Matrix4f makePerspective(float fovY, float aspect, float zNear, float zFar);
// Perspective or orthographic, and mirrored in z or not, as `kind` is.
[[nodiscard]] Matrix4f makeProjection(const ProjectionParameters& parameters, const Matrix4f& kind);
[[nodiscard]] ProjectionParameters getProjectionParameters(const Matrix4f& projection);

} // namespace Mirath::UIEngine
