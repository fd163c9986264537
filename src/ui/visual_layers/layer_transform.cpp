/*
 * Writes the product of the scaling, the turn and the move straight into one matrix, with a
 * shorter way for layers that are not turned.
 */
#include "ui/visual_layers/layer_transform.h"

#include "core/math/transform.h"

#include <cmath>

namespace Mirath::UIEngine {

namespace {

// A quaternion of length zero describes no rotation and counts as none.
bool turnsNothing(const Quaternionf& q) {
    constexpr float tolerance = 0.0001F;
    const bool nearIdentity = std::abs(q.x) <= tolerance && std::abs(q.y) <= tolerance &&
                              std::abs(q.z) <= tolerance && 1 - tolerance <= q.w && q.w <= 1 + tolerance;
    return nearIdentity || dot(q, q) == 0;
}

Vector3f eachTimes(const Vector3f& a, const Vector3f& b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}

} // namespace

void LayerTransform::compose() {
    Vector3f translation;
    if (turnsNothing(rotation)) {
        matrix = Math::scaling(scale);
        // Keeps the pivot in place: with scale 2 and pivot 10 this adds -10, so 10 goes to 20 and
        // back to 10.
        translation = position + eachTimes(scalePivot, Vector3f(1, 1, 1) - scale);
    } else {
        matrix = Math::rotation(rotation);
        // What remains of both pivots when the origin is scaled about one and turned about the
        // other.
        translation = position + rotationPivot +
                      matrix.transformDirection(scalePivot - rotationPivot - eachTimes(scale, scalePivot));
        // Scaling comes before the turn, so it multiplies columns, not rows.
        for (std::size_t row = 0; row < 3; ++row)
            for (std::size_t column = 0; column < 3; ++column)
                matrix(row, column) *= scale[column];
    }
    for (std::size_t row = 0; row < 3; ++row)
        matrix(row, 3) = translation[row];
}

} // namespace Mirath::UIEngine
