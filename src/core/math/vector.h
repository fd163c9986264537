/*
 * Defines one vector template for every supported size and the geometry on top of it. The named
 * members and constructors come from a specialised base for each size, while `Vector` adds
 * indexing and writes the operators once as loops over the index. The binary operators go through
 * the compound ones, and `length` and `normalized` through `dot`. Quaternions use the same
 * `nearlyEqual` and `epsilon` that arrive with this header.
 */
#pragma once

// Vectors of two, three or four components (x, y, z, w in order, packed, zero by default), with the usual
// arithmetic component by component. Float vectors are equal when every component is within `epsilon`.

#include "core/math/nearly_equal.h"

#include <cmath>
#include <cstddef>
#include <type_traits>

namespace Mirath::Math {

// Declared ahead because the larger component sets have constructors that take a smaller vector.
template <typename T, std::size_t N>
struct Vector;

namespace Detail {

// Left undefined on purpose: only the sizes specialised below exist.
template <typename T, std::size_t N>
struct Components;

template <typename T>
struct Components<T, 2> {
    T x{};
    T y{};

    constexpr Components() = default;
    constexpr Components(T c0, T c1) : x(c0), y(c1) {}
};

template <typename T>
struct Components<T, 3> {
    T x{};
    T y{};
    T z{};

    constexpr Components() = default;
    constexpr Components(T c0, T c1, T c2) : x(c0), y(c1), z(c2) {}
    // Extends a smaller vector by one component, as the constructor from `xyz` does for four.
    constexpr Components(const Vector<T, 2>& xy, T c2) : x(xy.x), y(xy.y), z(c2) {}
};

template <typename T>
struct Components<T, 4> {
    T x{};
    T y{};
    T z{};
    T w{};

    constexpr Components() = default;
    constexpr Components(T c0, T c1, T c2, T c3) : x(c0), y(c1), z(c2), w(c3) {}
    constexpr Components(const Vector<T, 3>& xyz, T c3) : x(xyz.x), y(xyz.y), z(xyz.z), w(c3) {}
};

} // namespace Detail

// Adds no data members of its own, so a vector is exactly as large as its components. Inheriting
// the constructors lets {x, y, z} initialise it directly.
template <typename T, std::size_t N>
struct Vector : Detail::Components<T, N> {
    static_assert(N >= 2 && N <= 4);
    using value_type = T;
    using Detail::Components<T, N>::Components;

    [[nodiscard]] static constexpr std::size_t size() { return N; }

    // Relies on the components lying next to each other in declaration order; a member added among
    // them would shift the indices.
    [[nodiscard]] T* data() { return reinterpret_cast<T*>(this); }
    [[nodiscard]] const T* data() const { return reinterpret_cast<const T*>(this); }

    // The index must be below N; nothing checks it.
    [[nodiscard]] constexpr T& operator[](std::size_t index) { return component(*this, index); }
    [[nodiscard]] constexpr const T& operator[](std::size_t index) const { return component(*this, index); }

    constexpr Vector& operator+=(const Vector& other) {
        for (std::size_t i = 0; i < N; ++i)
            (*this)[i] += other[i];
        return *this;
    }
    constexpr Vector& operator-=(const Vector& other) {
        for (std::size_t i = 0; i < N; ++i)
            (*this)[i] -= other[i];
        return *this;
    }
    constexpr Vector& operator*=(const Vector& other) {
        for (std::size_t i = 0; i < N; ++i)
            (*this)[i] *= other[i];
        return *this;
    }
    // Integer components truncate, so 7 / 2 gives 3, and a zero component in an integer divisor is
    // undefined behaviour.
    constexpr Vector& operator/=(const Vector& other) {
        for (std::size_t i = 0; i < N; ++i)
            (*this)[i] /= other[i];
        return *this;
    }
    constexpr Vector& operator*=(T factor) {
        for (std::size_t i = 0; i < N; ++i)
            (*this)[i] *= factor;
        return *this;
    }
    constexpr Vector& operator/=(T divisor) {
        for (std::size_t i = 0; i < N; ++i)
            (*this)[i] /= divisor;
        return *this;
    }

    // The first operand is taken by value, so the compound operator changes a copy and the
    // caller's vector stays as it was.
    [[nodiscard]] friend constexpr Vector operator+(Vector a, const Vector& b) { return a += b; }
    [[nodiscard]] friend constexpr Vector operator-(Vector a, const Vector& b) { return a -= b; }
    [[nodiscard]] friend constexpr Vector operator*(Vector a, const Vector& b) { return a *= b; }
    [[nodiscard]] friend constexpr Vector operator/(Vector a, const Vector& b) { return a /= b; }
    [[nodiscard]] friend constexpr Vector operator*(Vector a, T factor) { return a *= factor; }
    [[nodiscard]] friend constexpr Vector operator*(T factor, Vector a) { return a *= factor; }
    [[nodiscard]] friend constexpr Vector operator/(Vector a, T divisor) { return a /= divisor; }
    // Multiplying by -1 turns a float component of 0 into -0, which still compares equal to 0.
    [[nodiscard]] friend constexpr Vector operator-(Vector a) { return a *= T(-1); }

    // Not transitive for floats: 0 equals 1e-7 and 1e-7 equals 2e-7, but 0 does not equal 2e-7. A
    // vector with a NaN component differs even from itself. The tolerance is absolute, so large
    // components must match exactly.
    [[nodiscard]] friend constexpr bool operator==(const Vector& a, const Vector& b) {
        for (std::size_t i = 0; i < N; ++i)
            if (!nearlyEqual(a[i], b[i]))
                return false;
        return true;
    }

private:
    // `Self` is deduced as const or not, so one body serves both index operators and the reference
    // keeps the constness.
    template <typename Self>
    static constexpr auto& component(Self& self, std::size_t index) {
        // Constant evaluation cannot step from one member to the next; at run time that is one indexed load.
        if (!std::is_constant_evaluated())
            return self.data()[index];
        // The `if constexpr` checks keep z and w from being named in vectors that lack them. Index
        // 1 falls through to the last line.
        if (index == 0)
            return self.x;
        if constexpr (N > 2)
            if (index == 2)
                return self.z;
        if constexpr (N > 3)
            if (index == 3)
                return self.w;
        return self.y;
    }
};

template <typename T, std::size_t N>
[[nodiscard]] constexpr T dot(const Vector<T, N>& a, const Vector<T, N>& b) {
    // Starting from the first product spares a neutral element. For (1, 2, 3) and (4, 5, 6) the
    // sum runs 4, 14, 32.
    T sum = a.x * b.x;
    for (std::size_t i = 1; i < N; ++i)
        sum += a[i] * b[i];
    return sum;
}

// Perpendicular to both arguments, with x cross y giving z; swapping the arguments flips the sign.
// Parallel vectors give zero.
template <typename T>
[[nodiscard]] constexpr Vector<T, 3> cross(const Vector<T, 3>& a, const Vector<T, 3>& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

// Floating point only, since an integer type would cut off the root's fraction.
template <std::floating_point T, std::size_t N>
[[nodiscard]] T length(const Vector<T, N>& v) {
    return std::sqrt(dot(v, v));
}

// A vector whose length is within `epsilon` of zero has no direction and stays as it is.
template <std::floating_point T, std::size_t N>
[[nodiscard]] Vector<T, N> normalized(const Vector<T, N>& v) {
    // A NaN length fails the comparison as well, so such a vector is also returned undivided.
    const T l = length(v);
    return l > T(epsilon) ? v / l : v;
}

using Vector2f = Vector<float, 2>;
using Vector3f = Vector<float, 3>;
using Vector4f = Vector<float, 4>;
using Vector2i = Vector<int, 2>;
using Vector3i = Vector<int, 3>;
using Vector4i = Vector<int, 4>;

// Padding would break `data`, which steps through the object as an array.
static_assert(sizeof(Vector3f) == 3 * sizeof(float) && std::is_trivially_copyable_v<Vector3f>);

} // namespace Mirath::Math
