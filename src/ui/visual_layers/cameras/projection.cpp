/*
 * Converts between a projection matrix and its eight parameters. Element 14 tells perspective from
 * orthographic, and the signs in the depth row tell whether z is mirrored, so a matrix also serves
 * as the description of its kind. The conversions invert each other for centred projections, apart
 * from rounding.
 */
#include "ui/visual_layers/cameras/projection.h"

#include <cmath>
#include <limits>

namespace Mirath::UIEngine {

namespace {

constexpr float unused = std::numeric_limits<float>::quiet_NaN();

// An ordinary orthographic matrix has 2 / (zNear - zFar) here, which is negative while zFar is the
// larger.
bool isMirrored(const Matrix4f& p) {
    return isPerspective(p) ? p[14] == 1 : p[10] > 0;
}

Matrix4f makeOrthographic(const ProjectionParameters& v) {
    Matrix4f p = Matrix4f::identity();
    // Maps left to -1 and right to 1: for 0 and 200 the factor is 0.01 and the shift -1.
    p[0] = 2 / (v.right - v.left);
    p[3] = (v.left + v.right) / (v.left - v.right);
    p[5] = 2 / (v.top - v.bottom);
    p[7] = (v.top + v.bottom) / (v.bottom - v.top);
    p[10] = 2 / (v.zNear - v.zFar);
    p[11] = (v.zNear + v.zFar) / (v.zNear - v.zFar);
    return p;
}

ProjectionParameters getPerspectiveParameters(const Matrix4f& p) {
    // For planes 1 and 3, p[10] is -2 and p[11] is -3, so k is 1 and otherPlane 3. Mirrored, p[10]
    // is 2, and they become -3 and -1: swapped and negated.
    const float k = p[11] / (p[10] - 1);
    const float otherPlane = p[11] / (p[10] + 1);
    // The off-centre term p[6] cancels, which leaves 2 * k / p[5].
    const float height = k * (p[6] + 1) / p[5] - k * (p[6] - 1) / p[5];
    const float width = k * (p[2] + 1) / p[0] - k * (p[2] - 1) / p[0];
    const bool mirrored = isMirrored(p);
    return {2 * std::atan(height / k * 0.5F),
            width / height,
            unused,
            unused,
            unused,
            unused,
            mirrored ? -otherPlane : k,
            mirrored ? -k : otherPlane};
}

ProjectionParameters getOrthographicParameters(const Matrix4f& p) {
    const float sign = isMirrored(p) ? -1 : 1;
    return {
        .fovY = unused,
        .aspect = unused,
        .left = -(p[3] + 1) / p[0],
        .right = (1 - p[3]) / p[0],
        .top = (1 - p[7]) / p[5],
        .bottom = -(p[7] + 1) / p[5],
        .zNear = sign * ((p[11] + 1) / p[10]),
        .zFar = sign * ((p[11] - 1) / p[10]),
    };
}

} // namespace

bool ProjectionParameters::operator==(const ProjectionParameters& other) const {
    // Plain comparison would call two equal orthographic sets different, because their fovY is
    // NaN.
    const auto same = [](float a, float b) { return a == b || (std::isnan(a) && std::isnan(b)); };
    return same(fovY, other.fovY) && same(aspect, other.aspect) && same(left, other.left) &&
           same(right, other.right) && same(top, other.top) && same(bottom, other.bottom) &&
           same(zNear, other.zNear) && same(zFar, other.zFar);
}

Matrix4f makePerspective(float fovY, float aspect, float zNear, float zFar) {
    const auto cotangent = float(1 / std::tan(double(fovY) * 0.5));
    Matrix4f p;
    p[0] = cotangent / aspect;
    p[5] = cotangent;
    p[10] = (zNear + zFar) / (zNear - zFar);
    p[11] = 2 * (zNear * zFar / (zNear - zFar));
    p[14] = -1;
    return p;
}

Matrix4f makeProjection(const ProjectionParameters& v, const Matrix4f& kind) {
    Matrix4f p =
        isPerspective(kind) ? makePerspective(v.fovY, v.aspect, v.zNear, v.zFar) : makeOrthographic(v);
    if (isMirrored(kind)) {
        // The depth factor and the w row change sign together for perspective; for orthographic,
        // element 14 is 0 either way.
        p[10] = -p[10];
        p[14] = kind[14];
    }
    return p;
}

ProjectionParameters getProjectionParameters(const Matrix4f& projection) {
    return isPerspective(projection) ? getPerspectiveParameters(projection)
                                     : getOrthographicParameters(projection);
}

} // namespace Mirath::UIEngine
