#pragma once

// The inverse for matrices whose determinant is tiny although they are far from singular: a small uniform
// scale, a wide orthographic projection. `Matrix::invert` leaves those as they are.

#include "core/math/matrix.h"

#include <cmath>

namespace Mirath::Math {

using Matrix4d = Matrix<double, 4>;
using Vector4d = Vector<double, 4>;

template <typename To, typename From>
[[nodiscard]] constexpr Matrix<To, 4> matrixCast(const Matrix<From, 4>& matrix) {
    Matrix<To, 4> result;
    for (std::size_t i = 0; i < matrix.size(); ++i)
        result[i] = static_cast<To>(matrix[i]);
    return result;
}

// Only a matrix whose determinant is 0 or not finite comes back unchanged.
[[nodiscard]] inline Matrix4d preciseInverse(Matrix4d matrix) {
    const double determinant = matrix.determinant();
    if (determinant == 0 || !std::isfinite(determinant))
        return matrix;

    // A power of two, which rounds nothing, brings the determinant near 1.
    const double factor = std::ldexp(1.0, -std::ilogb(determinant) / 4);
    for (double& element : matrix.elements)
        element *= factor;
    for (double& element : matrix.invert().elements)
        element *= factor;
    return matrix;
}

[[nodiscard]] inline Matrix4f preciseInverse(const Matrix4f& matrix) {
    return matrixCast<float>(preciseInverse(matrixCast<double>(matrix)));
}

} // namespace Mirath::Math
