#pragma once

// The small values that the interface layer passes by copy. Those that Java keeps as an array of fixed length
// show their components through `value_type`, `size()` and `data()`.

#include "core/math/matrix.h"
#include "core/math/quaternion.h"
#include "core/math/vector.h"

#include <cstddef>
#include <cstdint>
#include <utility>

namespace Qenx {

using Vector2f = Mirath::Math::Vector2f;
using Vector3f = Mirath::Math::Vector3f;
using Vector4f = Mirath::Math::Vector4f;
using Vector2i = Mirath::Math::Vector2i;
using Vector3i = Mirath::Math::Vector3i;
using Vector4i = Mirath::Math::Vector4i;
using Matrix2f = Mirath::Math::Matrix2f;
using Matrix3f = Mirath::Math::Matrix3f;
using Matrix4f = Mirath::Math::Matrix4f;

// Starts as the identity, where the engine's starts as zeros.
struct Quaternion : Mirath::Math::Quaternionf {
    constexpr Quaternion() : Mirath::Math::Quaternionf(identity()) {}
    constexpr Quaternion(float x, float y, float z, float w) : Mirath::Math::Quaternionf(x, y, z, w) {}
    constexpr Quaternion(const Mirath::Math::Quaternionf& other) : Mirath::Math::Quaternionf(other) {}
};

// An axis-aligned box by two corners.
struct Box3f {
    using value_type = float;

    Vector3f minimum;
    Vector3f maximum;

    [[nodiscard]] static constexpr std::size_t size() { return 6; }
    [[nodiscard]] float* data() { return reinterpret_cast<float*>(this); }
    [[nodiscard]] const float* data() const { return reinterpret_cast<const float*>(this); }
};

// A rectangle by two corners, which need not be in order.
template <typename T>
struct BasicRect {
    using value_type = T;
    using Vector = Mirath::Math::Vector<T, 2>;

    T x1{};
    T y1{};
    T x2{};
    T y2{};

    constexpr BasicRect() = default;
    constexpr BasicRect(T x1, T y1, T x2, T y2) : x1(x1), y1(y1), x2(x2), y2(y2) {}

    // Moves the first corner there and keeps the size.
    constexpr void setPosition(const Vector& p) { *this = {p.x, p.y, x2 + (p.x - x1), y2 + (p.y - y1)}; }
    constexpr void setSize(const Vector& s) { *this = {x1, y1, x1 + s.x, y1 + s.y}; }
    [[nodiscard]] constexpr Vector getSize() const { return {x2 - x1, y2 - y1}; }

    constexpr void normalize() {
        if (x1 > x2)
            std::swap(x1, x2);
        if (y1 > y2)
            std::swap(y1, y2);
    }

    [[nodiscard]] static constexpr std::size_t size() { return 4; }
    [[nodiscard]] T* data() { return reinterpret_cast<T*>(this); }
    [[nodiscard]] const T* data() const { return reinterpret_cast<const T*>(this); }
};

using Rect = BasicRect<float>;
using Recti = BasicRect<int>;

struct Ray {
    Vector3f origin;
    Vector3f direction;
    std::uint64_t visibilityMask = ~std::uint64_t{0};
    bool isGeometryIntersect = false;
};

// A value that is nothing but its components, in order.
template <typename T>
concept FixedValue = sizeof(T) == T::size() * sizeof(typename T::value_type);

static_assert(FixedValue<Quaternion> && FixedValue<Box3f> && FixedValue<Rect> && FixedValue<Matrix4f>);

} // namespace Qenx
