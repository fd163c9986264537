#pragma once

// The engine's one conversion from a float to an integer: truncates towards zero, stops at the limits of the
// integer type and gives 0 for NaN. A plain cast is undefined outside these limits.

#include <concepts>
#include <limits>

namespace Mirath::Math {

template <std::integral Integer, std::floating_point Float>
[[nodiscard]] constexpr Integer saturate(Float value) {
    using Limits = std::numeric_limits<Integer>;
    // One above the maximum is a power of two and so exact in every float type; the maximum itself is not.
    constexpr Float end = static_cast<Float>(Integer(1) << (Limits::digits - 1)) * 2;
    constexpr Float begin = Limits::is_signed ? -end : Float(0);

    if (value != value)
        return 0;
    if (value >= end)
        return Limits::max();
    if (value <= begin)
        return Limits::min();
    return static_cast<Integer>(value);
}

} // namespace Mirath::Math
