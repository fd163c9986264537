#pragma once

// Where a piece of a page stands. A plain value.

#include "core/math/transform.h"
#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

struct Placement {
    Vector3f position;
    Quaternionf rotation = Quaternionf::identity();
    Vector3f scale{1, 1, 1};
    // The point of the piece that lies at `position`, in fractions of its size. It is built into the
    // vertices.
    Vector3f pivot{0.5F, 0.5F, 0.5F};

    // Scales, turns, then moves. `stretch` widens the scale and the position, but not the turn.
    [[nodiscard]] Matrix4f toMatrix(const Vector3f& stretch = {1, 1, 1}) const {
        Matrix4f matrix = Math::translation(position * stretch);
        Math::setRotation(matrix, rotation);
        for (std::size_t row = 0; row < 3; ++row) {
            for (std::size_t column = 0; column < 3; ++column)
                matrix(row, column) *= scale[column] * stretch[column];
        }
        return matrix;
    }
};

} // namespace Mirath::UIEngine
