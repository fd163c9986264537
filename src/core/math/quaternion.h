/*
 * Supplies the quaternion arithmetic that the rotation code builds on. `dot` feeds `length`,
 * `length` feeds `normalized`, and `slerp` blends two quaternions with the weights it derives from
 * their `dot`. The operators do not restore unit length, so the rounding error of a long chain of
 * products stays until the caller normalises.
 */
#pragma once

// Rotations as quaternions: x, y, z, w in order, w the scalar part. All zero by default; `identity` is (0, 0,
// 0, 1). A product a * b rotates by b first, then by a.

#include "core/math/vector.h"

namespace Mirath::Math {

template <typename T>
struct Quaternion {
    using value_type = T;

    T x{};
    T y{};
    T z{};
    T w{};

    constexpr Quaternion() = default;
    constexpr Quaternion(T c0, T c1, T c2, T c3) : x(c0), y(c1), z(c2), w(c3) {}

    [[nodiscard]] static constexpr Quaternion identity() { return {0, 0, 0, 1}; }

    [[nodiscard]] static constexpr std::size_t size() { return 4; }
    // Index 0 to 3 means x, y, z, w only because the members are declared in that order; the index
    // is not checked.
    [[nodiscard]] T* data() { return reinterpret_cast<T*>(this); }
    [[nodiscard]] const T* data() const { return reinterpret_cast<const T*>(this); }
    [[nodiscard]] T& operator[](std::size_t index) { return data()[index]; }
    [[nodiscard]] const T& operator[](std::size_t index) const { return data()[index]; }

    [[nodiscard]] friend constexpr Quaternion operator+(const Quaternion& a, const Quaternion& b) {
        return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
    }
    [[nodiscard]] friend constexpr Quaternion operator-(const Quaternion& a) {
        return {-a.x, -a.y, -a.z, -a.w};
    }
    [[nodiscard]] friend constexpr Quaternion operator*(const Quaternion& a, T factor) {
        return {a.x * factor, a.y * factor, a.z * factor, a.w * factor};
    }
    [[nodiscard]] friend constexpr Quaternion operator*(T factor, const Quaternion& a) { return a * factor; }
    [[nodiscard]] friend constexpr Quaternion operator/(const Quaternion& a, T divisor) {
        return {a.x / divisor, a.y / divisor, a.z / divisor, a.w / divisor};
    }
    // The order of the factors matters: (1, 0, 0, 0) * (0, 1, 0, 0) gives (0, 0, 1, 0), the
    // reverse gives (0, 0, -1, 0).
    [[nodiscard]] friend constexpr Quaternion operator*(const Quaternion& a, const Quaternion& b) {
        return {a.w * b.x + b.w * a.x + a.y * b.z - a.z * b.y, a.w * b.y + b.w * a.y + a.z * b.x - a.x * b.z,
                a.w * b.z + b.w * a.z + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
    }
    // Compares components, not rotations: q and -q turn alike but are unequal here.
    [[nodiscard]] friend constexpr bool operator==(const Quaternion& a, const Quaternion& b) {
        return nearlyEqual(a.x, b.x) && nearlyEqual(a.y, b.y) && nearlyEqual(a.z, b.z) &&
               nearlyEqual(a.w, b.w);
    }
};

template <typename T>
[[nodiscard]] constexpr T dot(const Quaternion<T>& a, const Quaternion<T>& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

template <typename T>
[[nodiscard]] T length(const Quaternion<T>& q) {
    return std::sqrt(dot(q, q));
}

template <typename T>
[[nodiscard]] Quaternion<T> normalized(const Quaternion<T>& q) {
    // Close to zero, the division would blow up rounding noise or divide by 0, so `q` comes back
    // unchanged.
    const T l = length(q);
    return l > T(epsilon) ? q / l : q;
}

// Spherical interpolation along the shorter arc. `t` is not clamped, the result is not normalised.
template <typename T>
[[nodiscard]] Quaternion<T> slerp(Quaternion<T> from, const Quaternion<T>& to, T t) {
    T cosine = dot(from, to);
    // q and -q are the same rotation, so flipping one end picks the shorter arc. After a flip, t =
    // 0 yields the negated `from`.
    if (cosine < 0) {
        from = -from;
        cosine = -cosine;
    }
    // For nearly equal ends the sine below tends to 0 and the division would fail; a straight
    // blend is accurate enough here.
    if (T(1) - cosine < T(epsilon))
        return from * (T(1) - t) + to * t;
    // Unnormalised quaternions may exceed 1, but those took the linear way above.
    const T angle = std::acos(cosine);
    const T sine = std::sin(angle);
    // The weights follow the arc: with a cosine of 0 the angle is a quarter turn, and t = 0.5
    // gives both ends 0.7071, where a linear blend would give 0.5.
    return from * (std::sin((T(1) - t) * angle) / sine) + to * (std::sin(t * angle) / sine);
}

using Quaternionf = Quaternion<float>;

} // namespace Mirath::Math
