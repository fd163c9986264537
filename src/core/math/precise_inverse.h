#pragma once

// The inverse for matrices whose determinant is tiny although they are far from singular: a small uniform
// scale, a wide orthographic projection. `Matrix::invert` leaves those as they are.

#include "core/math/matrix.h"

#include <cmath>

namespace Mirath::Math {

// In double precision. Only a matrix whose determinant is 0 or not finite comes back unchanged.
[[nodiscard]] inline Matrix4f preciseInverse(const Matrix4f& matrix) {
    Matrix<double, 4> wide;
    for (std::size_t i = 0; i < wide.size(); ++i)
        wide[i] = matrix[i];
    const double determinant = wide.determinant();
    if (determinant == 0 || !std::isfinite(determinant))
        return matrix;

    // A power of two, which rounds nothing, brings the determinant near 1.
    const double factor = std::ldexp(1.0, -std::ilogb(determinant) / 4);
    for (double& element : wide.elements)
        element *= factor;
    wide.invert();

    Matrix4f result;
    for (std::size_t i = 0; i < wide.size(); ++i)
        result[i] = static_cast<float>(wide[i] * factor);
    return result;
}

} // namespace Mirath::Math
