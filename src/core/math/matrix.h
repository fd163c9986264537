#pragma once

// Square matrices stored row by row: row r, column c is element N * r + c. They act on column vectors, so a
// 4x4 transformation holds its translation in elements 3, 7 and 11, and a * b applies b first. All zero by
// default.

#include "core/math/vector.h"

#include <array>

namespace Mirath::Math {

template <typename T, std::size_t N>
struct Matrix {
    using value_type = T;

    std::array<T, N * N> elements{};

    [[nodiscard]] static constexpr Matrix identity() {
        Matrix m;
        for (std::size_t i = 0; i < N; ++i)
            m(i, i) = 1;
        return m;
    }

    [[nodiscard]] static constexpr std::size_t size() { return N * N; }
    [[nodiscard]] constexpr T* data() { return elements.data(); }
    [[nodiscard]] constexpr const T* data() const { return elements.data(); }
    [[nodiscard]] constexpr T& operator[](std::size_t index) { return elements[index]; }
    [[nodiscard]] constexpr const T& operator[](std::size_t index) const { return elements[index]; }
    [[nodiscard]] constexpr T& operator()(std::size_t row, std::size_t column) {
        return elements[N * row + column];
    }
    [[nodiscard]] constexpr const T& operator()(std::size_t row, std::size_t column) const {
        return elements[N * row + column];
    }

    [[nodiscard]] constexpr Matrix transposed() const {
        Matrix result;
#pragma GCC unroll 4
        for (std::size_t r = 0; r < N; ++r)
#pragma GCC unroll 4
            for (std::size_t c = 0; c < N; ++c)
                result(c, r) = (*this)(r, c);
        return result;
    }

    // Expanded along the first column.
    [[nodiscard]] constexpr T determinant() const {
        if constexpr (N == 1) {
            return elements[0];
        } else {
            T sum = elements[0] * minorMatrix(0, 0).determinant();
            for (std::size_t r = 1; r < N; ++r)
                sum += (r % 2 ? -(*this)(r, 0) : (*this)(r, 0)) * minorMatrix(r, 0).determinant();
            return sum;
        }
    }

    // The adjugate over the determinant. A singular matrix (determinant within `epsilon` of zero) stays as it
    // is.
    constexpr Matrix& invert() {
        const T d = determinant();
        if (!(d > T(epsilon) || d < -T(epsilon)))
            return *this;
        const T factor = T(1) / d;
        Matrix result;
        for (std::size_t r = 0; r < N; ++r)
            for (std::size_t c = 0; c < N; ++c)
                result(r, c) = ((r + c) % 2 ? -factor : factor) * minorMatrix(c, r).determinant();
        return *this = result;
    }
    [[nodiscard]] constexpr Matrix inverted() const {
        return Matrix(*this).invert();
    }

    // An affine transformation of a point; the last row is not read and nothing is divided.
    [[nodiscard]] constexpr Vector<T, 3> transformPoint(const Vector<T, 3>& p) const requires(N == 4) {
        const auto& m = elements;
        return {m[0] * p.x + m[1] * p.y + m[2] * p.z + m[3], m[4] * p.x + m[5] * p.y + m[6] * p.z + m[7],
                m[8] * p.x + m[9] * p.y + m[10] * p.z + m[11]};
    }
    // The same without the translation.
    [[nodiscard]] constexpr Vector<T, 3> transformDirection(const Vector<T, 3>& d) const requires(N == 4) {
        const auto& m = elements;
        return {m[0] * d.x + m[1] * d.y + m[2] * d.z, m[4] * d.x + m[5] * d.y + m[6] * d.z,
                m[8] * d.x + m[9] * d.y + m[10] * d.z};
    }

    constexpr Matrix& operator*=(const Matrix& other) {
        return *this = *this * other;
    }

    // Unrolled, the compiler computes a whole row at a time.
    [[nodiscard]] friend constexpr Matrix operator*(const Matrix& a, const Matrix& b) {
        Matrix result;
#pragma GCC unroll 4
        for (std::size_t r = 0; r < N; ++r)
#pragma GCC unroll 4
            for (std::size_t c = 0; c < N; ++c) {
                T sum = a(r, 0) * b(0, c);
#pragma GCC unroll 4
                for (std::size_t k = 1; k < N; ++k)
                    sum += a(r, k) * b(k, c);
                result(r, c) = sum;
            }
        return result;
    }
    [[nodiscard]] friend constexpr Vector<T, N> operator*(const Matrix& m,
                                                          const Vector<T, N>& v) requires(N > 1) {
        Vector<T, N> result;
        for (std::size_t r = 0; r < N; ++r) {
            T sum = m(r, 0) * v[0];
            for (std::size_t c = 1; c < N; ++c)
                sum += m(r, c) * v[c];
            result[r] = sum;
        }
        return result;
    }
    [[nodiscard]] friend constexpr bool operator==(const Matrix& a, const Matrix& b) {
        for (std::size_t i = 0; i < N * N; ++i)
            if (!nearlyEqual(a[i], b[i]))
                return false;
        return true;
    }

private:
    [[nodiscard]] constexpr Matrix<T, N - 1> minorMatrix(std::size_t withoutRow,
                                                         std::size_t withoutColumn) const {
        Matrix<T, N - 1> result;
        for (std::size_t r = 0; r < N - 1; ++r)
            for (std::size_t c = 0; c < N - 1; ++c)
                result(r, c) = (*this)(r + (r >= withoutRow), c + (c >= withoutColumn));
        return result;
    }
};

using Matrix2f = Matrix<float, 2>;
using Matrix3f = Matrix<float, 3>;
using Matrix4f = Matrix<float, 4>;

} // namespace Mirath::Math
