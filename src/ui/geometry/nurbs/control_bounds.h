#pragma once

// The box around control points, and so around their curve or surface. A plain value, all zero by default.

#include "core/math/vector.h"

#include <algorithm>
#include <cstddef>

namespace Mirath::Morphing {

template <std::size_t N>
struct ControlBounds {
    using Point = Math::Vector<float, N>;

    Point min;
    Point max;

    [[nodiscard]] Point size() const { return max - min; }
    [[nodiscard]] Point center() const { return (min + max) * 0.5F; }

    void include(const Point& point) {
        for (std::size_t i = 0; i < N; ++i) {
            min[i] = std::min(min[i], point[i]);
            max[i] = std::max(max[i], point[i]);
        }
    }
    void include(const ControlBounds& other) {
        include(other.min);
        include(other.max);
    }
};

} // namespace Mirath::Morphing
