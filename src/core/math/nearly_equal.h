#pragma once

// The engine's one comparison of numbers: floats count as equal within `epsilon`, everything else exactly.
// Setters use it to tell whether a value has changed.

#include <concepts>

namespace Mirath::Math {

inline constexpr float epsilon = 1.1920929e-7F; // 2^-23, FLT_EPSILON

template <typename T>
[[nodiscard]] constexpr bool nearlyEqual(const T& stored, const T& value) {
    if constexpr (std::floating_point<T>)
        return value - T(epsilon) <= stored && stored <= value + T(epsilon);
    else
        return stored == value;
}

} // namespace Mirath::Math
